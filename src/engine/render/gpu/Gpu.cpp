/*
 * Draws through OpenGL and keeps the device's copies of textures, meshes and programs. A picture
 * starts with Begin, which clears a target's first picture; Finish paints that through the
 * "Finish" shader into a second one, which Read copies back or Show puts in the window. OnGpu
 * brings textures and meshes to the device when they are first needed and leaves the ids in the
 * objects themselves, until Forget gives them up. `current` is null before the start and after the
 * end, and destructors look at it so as to leave a device alone that is gone.
 */
#include "engine/object/SceneObject.h"
#include "engine/render/Mesh.h"
#include "engine/render/PictureAtlas.h"
#include "engine/render/gpu/GpuThings.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/window/Window.h"

static Gpu* current = nullptr;

// ---- Start and end ----

static GLuint Compile(GLenum stage, const std::string& source)
{
    GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isSound = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isSound);
    // A shader that fails is logged and returned all the same. ProgramFor keeps the program made
    // from it, so the error isn't logged again at each draw.
    if (!isSound) {
        char reason[2000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        Log::Error(std::string("a shader can't be compiled: ") + reason);
    }
    return shader;
}

/// Soft blotches that repeat without a seam: the trace of the brush on all painted things, and the clouds.
static std::unique_ptr<Texture> MakeBrush()
{
    constexpr int size = 128;
    // A number from 0 to 1 that depends on the grid point alone. The remainder makes the pattern
    // repeat: with period 4, the point right of column 3 is column 0 again, so the right edge runs
    // into the left one.
    auto chance = [](int x, int y, int period) {
        uint32_t h =
            uint32_t(x % period) * 374761393u + uint32_t(y % period) * 668265263u + uint32_t(period) * 69069u;
        h = (h ^ h >> 13) * 1274126177;
        return float((h ^ h >> 16) & 0xffff) / 65535.0f;
    };
    std::vector<uint8_t> pixels(size * size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            float sum = 0, weight = 0.5f;
            // Four layers, each twice as fine and half as strong as the one before. Their weights
            // 0.5, 0.25, 0.125 and 0.0625 add up to 0.9375, by which the sum is divided below.
            for (int period = 4; period <= 32; period *= 2, weight /= 2) {
                float u = float(x * period) / size, v = float(y * period) / size;
                int left = int(u), low = int(v);
                float s = u - float(left), t = v - float(low);
                // Eases the way between grid points, so that the slope is 0 at each of them and
                // the grid doesn't show as creases.
                s = s * s * (3 - 2 * s);
                t = t * t * (3 - 2 * t);
                sum += weight *
                       glm::mix(glm::mix(chance(left, low, period), chance(left + 1, low, period), s),
                                glm::mix(chance(left, low + 1, period), chance(left + 1, low + 1, period), s),
                                t);
            }
            // Stretches the contrast around the middle: shares up to 0.1875 become 0, those from
            // 0.8125 become 255, and 0.5 stays in the middle at 127.
            pixels[size_t(y) * size + x] =
                uint8_t(std::clamp((sum / 0.9375f - 0.5f) * 1.6f + 0.5f, 0.0f, 1.0f) * 255);
        }
    auto brush = std::make_unique<Texture>(size, size, Texture::Format::Alpha);
    brush->SetPixels(0, 0, size, size, pixels.data());
    brush->SetSampling(Texture::Filter::Smooth, Texture::Wrap::Repeat);
    return brush;
}

Gpu* Gpu::Use()
{
    static PerRun<Gpu> gpu;
    static PerRun<bool> hasFailed;
    // A failed start is remembered, so that later calls return null without trying and logging
    // again.
    if (current || *hasFailed)
        return current;
    std::string problem;
    if (!Window::StartGraphics(problem)) {
        *hasFailed = true;
        Log::Error("nothing can be drawn: " + problem);
        return nullptr;
    }
    // `current` is still null while the constructor runs, and set once the Gpu is complete.
    return current = &*gpu;
}

Gpu::Gpu()
{
    glGenBuffers(1, &_scene);
    glGenBuffers(1, &_instances);
    glGenBuffers(1, &_flatVertexBuffer);
    glGenBuffers(1, &_flatIndexBuffer);
    glGenVertexArrays(1, &_empty);
    glGenVertexArrays(1, &_flats);
    // The vertex array must be bound first, since it records the index buffer bound after it. Each
    // attribute in turn records the vertex buffer that is bound when it is set.
    glBindVertexArray(_flats);
    glBindBuffer(GL_ARRAY_BUFFER, _flatVertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _flatIndexBuffer);
    SetAttribute<FlatVertex>(0, 3, GL_FLOAT, offsetof(FlatVertex, position));
    SetAttribute<FlatVertex>(1, 2, GL_FLOAT, offsetof(FlatVertex, uv));
    SetAttribute<FlatVertex>(2, 4, GL_UNSIGNED_BYTE, offsetof(FlatVertex, color));
    SetAttribute<FlatVertex>(3, 2, GL_FLOAT, offsetof(FlatVertex, local));
    SetAttribute<FlatVertex>(4, 2, GL_UNSIGNED_BYTE, offsetof(FlatVertex, isHazy));

    glGenBuffers(1, &_gatheredVertexBuffer);
    glGenBuffers(1, &_gatheredCornerBuffer);
    glGenVertexArrays(1, &_gathered);
    glBindVertexArray(_gathered);
    glBindBuffer(GL_ARRAY_BUFFER, _gatheredVertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _gatheredCornerBuffer);
    MeshVertex::SetAttributes();

    glGenTextures(1, &_shadowPicture);
    glBindTexture(GL_TEXTURE_2D, _shadowPicture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, shadowSize, shadowSize);
    // Sampling compares a given depth with the stored one and returns the outcome instead of the
    // depth.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glGenFramebuffers(1, &_shadowTarget);
    glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _shadowPicture, 0);

    _white = std::make_unique<Texture>(1, 1);
    _white->SetPixel(0, 0, {});
    _white->SetSampling(Texture::Filter::Sharp, Texture::Wrap::Clamp);
    // Its pixel stays 0, see-through black. Finish binds it for targets that have no additional
    // picture.
    _clear = std::make_unique<Texture>(1, 1);
    _brush = MakeBrush();

    _atlas = PictureAtlas::Load();
    if (_atlas) {
        _whiteInAtlas = PictureAtlas::PlaceOf("");
        // OnGpu leaves the atlas bound, so the next line applies to it. The limit on levels keeps
        // the device from reading copies so small that neighbouring pictures run together.
        OnGpu(*_atlas);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, PictureAtlas::smallerOnes);
    }
}

Gpu::~Gpu()
{
    // The order counts: the textures' destructors call Forget, which deletes their ids only while
    // `current` is set and needs the graphics to be running still. Once `current` is null,
    // textures, meshes and targets that outlive the Gpu make no more calls to the device.
    _white.reset();
    _clear.reset();
    _brush.reset();
    _atlas.reset();
    _programs.clear();
    current = nullptr;
    Window::StopGraphics(); // all else goes with it
}

// ---- The picture ----

/// Joins it to the target that is bound. `levels` are smaller and smaller copies of it.
static GLuint MakePicture(int width, int height, GLenum format, GLenum place, int levels = 1)
{
    GLuint id = 0;
    glGenTextures(1, &id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
    // The smaller copies have room but no content yet; glGenerateMipmap has to fill them before
    // the picture is sampled, as Finish does.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum each : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, each, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, id, 0);
    return id;
}

Gpu::Target::Target(int width, int height) : width(width), height(height)
{
    // MakePicture attaches to whichever framebuffer is bound, so each one is bound before its
    // pictures are made. The second needs no depth, because Finish paints it with the depth test
    // off.
    glGenFramebuffers(1, &_seen);
    glBindFramebuffer(GL_FRAMEBUFFER, _seen);
    _seenColor = MakePicture(width, height, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    _seenDepth = MakePicture(width, height, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    glGenFramebuffers(1, &_finished);
    glBindFramebuffer(GL_FRAMEBUFFER, _finished);
    _finishedColor = MakePicture(width, height, GL_RGBA8, GL_COLOR_ATTACHMENT0);
}

void Gpu::Target::MakeAdditional()
{
    constexpr int levels = 7;
    // The storage may have no more levels than halving the longer side down to 1 allows: 40 by 20
    // gives int(5.3) + 1 = 6, so 6 are made rather than 7.
    int possible = int(std::log2(std::max(width, height))) + 1;
    glGenFramebuffers(1, &_additional);
    glBindFramebuffer(GL_FRAMEBUFFER, _additional);
    _additionalColor = MakePicture(width, height, GL_RGBA8, GL_COLOR_ATTACHMENT0, std::min(levels, possible));
    // Shares the depth of the first picture, so what is drawn here can be hidden by what stands in
    // front of it there.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _seenDepth, 0);
}

Gpu::Target::~Target()
{
    // Without a current Gpu the ids have already gone with the graphics.
    if (!current)
        return;
    for (uint32_t each : {_seenColor, _seenDepth, _additionalColor, _finishedColor})
        glDeleteTextures(1, &each);
    for (uint32_t each : {_seen, _additional, _finished})
        glDeleteFramebuffers(1, &each);
}

void Gpu::Begin(Target& target)
{
    glBindFramebuffer(GL_FRAMEBUFFER, target._seen);
    // glClear keeps to the scissor rectangle, so one left over from earlier drawing would leave
    // the rest of the picture uncleared. The depth isn't cleared here.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    // An additional picture from the last time no longer counts; Finish takes the clear one unless
    // this is set again.
    target._hasAdditional = false;
    // OnGpu binds to the active unit, so the unit must be chosen first.
    glActiveTexture(GL_TEXTURE0 + Brush);
    glBindTexture(GL_TEXTURE_2D, OnGpu(*_brush));
}

void Gpu::Finish(Target& target, const Material* material)
{
    glBindFramebuffer(GL_FRAMEBUFFER, target._finished);
    glViewport(0, 0, target.width, target.height);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    UseProgram(ProgramFor(Shaders::Form::Whole, "Finish"), material, nullptr, nullptr);
    // Comes after UseProgram, which may itself bind a picture to this unit for "_MainTex".
    glActiveTexture(GL_TEXTURE0 + MainPicture);
    glBindTexture(GL_TEXTURE_2D, target._seenColor);
    glActiveTexture(GL_TEXTURE0 + Additional);
    if (target._hasAdditional) {
        glBindTexture(GL_TEXTURE_2D, target._additionalColor);
        // Made here because the copies must come from the additional picture as it is once all of
        // it has been drawn.
        glGenerateMipmap(GL_TEXTURE_2D);
    } else {
        glBindTexture(GL_TEXTURE_2D, OnGpu(*_clear));
    }
    PaintWhole();
}

void Gpu::PaintWhole()
{
    // One triangle without vertex data: the array has no attributes, so the vertex shader has to
    // place the three corners by itself. With culling off, it doesn't matter which way round they
    // run.
    glDisable(GL_CULL_FACE);
    glBindVertexArray(_empty);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    Count(3);
}

void Gpu::Count(int64_t corners)
{
    ++_cost.calls;
    _cost.triangles += corners / 3;
}

void Gpu::Read(Target& target, Texture& into)
{
    // `into` must be of Format::Color, as SetPixels takes the rows in the texture's own pixel
    // size. If it is smaller than the target, it gets the lower left part.
    std::vector<uint8_t> pixels(size_t(target.width) * target.height * 4);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target._finished);
    glReadPixels(0, 0, target.width, target.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Divides the alpha back out of the colours, as textures keep them unmultiplied: 64 at alpha
    // 128 becomes 64 * 255 / 128 = 127. Alpha 0 would divide by zero and 255 changes nothing, so
    // both are passed over. A colour above its alpha is capped at 255 instead of wrapping round.
    for (uint8_t* pixel = pixels.data(); pixel < pixels.data() + pixels.size(); pixel += 4)
        if (uint32_t alpha = pixel[3]; alpha > 0 && alpha < 255)
            for (int i = 0; i < 3; ++i)
                pixel[i] = uint8_t(std::min(255u, pixel[i] * 255 / alpha));
    into.SetPixels(0, 0, target.width, target.height, pixels.data());
}

void Gpu::Show(Target& target)
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target._finished);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    Vector2 window = Window::pixels();
    // At equal size each pixel is copied as it is; otherwise the picture is stretched over the
    // window, whatever its proportions, and smoothed.
    bool fits = window == Vector2(target.width, target.height);
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, int(window.x), int(window.y),
                      GL_COLOR_BUFFER_BIT, fits ? GL_NEAREST : GL_LINEAR);
    Window::Present();
}

// ---- Things on the device ----

void Gpu::Forget(const Texture& texture)
{
    // The id is cleared even when there is no device to delete it from, so the next OnGpu makes a
    // new texture.
    if (current && texture._onGpu)
        glDeleteTextures(1, &texture._onGpu);
    texture._onGpu = 0;
}

void Gpu::Forget(const Mesh& mesh)
{
    if (current && mesh._onGpu.arrays) {
        glDeleteVertexArrays(1, &mesh._onGpu.arrays);
        glDeleteBuffers(1, &mesh._onGpu.vertices);
        glDeleteBuffers(1, &mesh._onGpu.indices);
        glDeleteBuffers(1, &mesh._onGpu.uvs); // 0 is ignored
    }
    mesh._onGpu = {};
}

uint32_t Gpu::OnGpu(Texture& texture)
{
    // Binds the texture to whichever unit is active and leaves it there; callers rely on that and
    // choose the unit beforehand.
    bool isColor = texture._format == Texture::Format::Color;
    bool isNew = !texture._onGpu;
    if (isNew)
        glGenTextures(1, &texture._onGpu);
    glBindTexture(GL_TEXTURE_2D, texture._onGpu);
    if (isNew)
        glTexImage2D(GL_TEXTURE_2D, 0, isColor ? GL_RGBA8 : GL_R8, texture._width, texture._height, 0,
                     isColor ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, nullptr);

    // Smaller copies are for smooth colour pictures; the one-byte formats and sharp pictures do
    // without.
    bool hasSmallerOnes = isColor && texture._filter == Texture::Filter::Smooth;
    if (texture._firstChanged < texture._endChanged) {
        size_t rowBytes = size_t(texture._width) * texture.bytesPerPixel();
        const uint8_t* rows = &texture._pixels[texture._firstChanged * rowBytes];
        int count = texture._endChanged - texture._firstChanged;
        std::vector<uint8_t> multiplied;
        // So that see-through pixels give no colour to their neighbours.
        if (isColor && !texture._holdsNumbers) {
            // Works on a copy, so the texture's own pixels stay unmultiplied. Adding 127 rounds to
            // the nearest: 200 at alpha 128 becomes 25727 / 255 = 100.
            multiplied.assign(rows, rows + count * rowBytes);
            for (size_t i = 0; i < multiplied.size(); i += 4)
                if (uint32_t alpha = multiplied[i + 3]; alpha < 255)
                    for (size_t c = i; c < i + 3; ++c)
                        multiplied[c] = uint8_t((multiplied[c] * alpha + 127) / 255);
            rows = multiplied.data();
        }
        // Rows follow each other without gaps. By default OpenGL expects each to start at a
        // multiple of 4 bytes and would step 8 bytes for a one-byte picture 5 pixels wide.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._firstChanged, texture._width, count,
                        isColor ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, rows);
        if (hasSmallerOnes)
            glGenerateMipmap(GL_TEXTURE_2D);
        // SetPixels takes 0 to 0 as the mark of an empty range.
        texture._firstChanged = texture._endChanged = 0;
    }
    // A new texture needs this even if its sampling was set long ago: OpenGL's default filter
    // expects smaller copies, and without them the picture can't be sampled.
    if (isNew || texture._isResampled) {
        bool isSharp = texture._filter == Texture::Filter::Sharp;
        GLint wrap = texture._wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                        isSharp          ? GL_NEAREST
                        : hasSmallerOnes ? GL_LINEAR_MIPMAP_LINEAR
                                         : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isSharp ? GL_NEAREST : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
        texture._isResampled = false;
    }
    return texture._onGpu;
}

const GpuMesh& Gpu::OnGpu(const Mesh& mesh)
{
    // A mesh that is on the device is not compared with its source again, so a change shows only
    // after Forget.
    GpuMesh& known = mesh._onGpu;
    if (known.arrays)
        return known;

    std::vector<MeshVertex> vertices;
    vertices.reserve(mesh.vertices().size());
    for (const Mesh::Vertex& each : mesh.vertices())
        vertices.push_back(MeshVertex(each.position, each.normal, each.uv, each.color));

    glGenVertexArrays(1, &known.arrays);
    glGenBuffers(1, &known.vertices);
    glGenBuffers(1, &known.indices);
    glBindVertexArray(known.arrays);
    glBindBuffer(GL_ARRAY_BUFFER, known.vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(MeshVertex)), vertices.data(),
                 GL_STATIC_DRAW);
    MeshVertex::SetAttributes();
    // Attributes 4 to 7 move on once per instance, not per vertex. No buffer is set for them here,
    // so that has to happen before the mesh is drawn.
    for (GLuint index = 4; index < 8; ++index) {
        glEnableVertexAttribArray(index);
        glVertexAttribDivisor(index, 1);
    }
    // Further uvs have their places behind those, and are 0 where a mesh has none.
    std::vector<Vector2> uvs;
    for (int channel = Mesh::firstUvs; channel <= Mesh::lastUvs; ++channel)
        uvs.insert(uvs.end(), mesh.uvs(channel).begin(), mesh.uvs(channel).end());
    if (!uvs.empty()) {
        glGenBuffers(1, &known.uvs);
        glBindBuffer(GL_ARRAY_BUFFER, known.uvs);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(uvs.size() * sizeof(Vector2)), uvs.data(), GL_STATIC_DRAW);
        // The channels lie one after the other, not interleaved. With 100 vertices and two
        // channels in use, the first starts at byte 0 and the second at 100 * 8 = 800. An empty
        // channel takes no room, but the attribute numbers still go by channel, with firstUvs at
        // 8.
        size_t offset = 0;
        for (int channel = Mesh::firstUvs; channel <= Mesh::lastUvs; ++channel)
            if (!mesh.uvs(channel).empty()) {
                SetAttribute<Vector2>(GLuint(8 + channel - Mesh::firstUvs), 2, GL_FLOAT, offset);
                offset += mesh.uvs(channel).size() * sizeof(Vector2);
            }
    }
    // The mesh's vertex array is still bound and records this as its index buffer.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, known.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.indices().size() * sizeof(uint32_t)),
                 mesh.indices().data(), GL_STATIC_DRAW);
    known.indexCount = int(mesh.indices().size());
    return known;
}

// ---- Programs and their values ----

Gpu::Program& Gpu::ProgramFor(Shaders::Form form, const std::string& shader)
{
    // The slot is taken by reference and filled below. A name without a shader gets "Plain" under
    // its own key, so it is reported once for each form instead of at each draw.
    std::unique_ptr<Program>& known = _programs[{form, shader}];
    if (known)
        return *known;
    std::string fragment = Shaders::Fragment(form, shader);
    if (fragment.empty()) {
        Log::Content("materials", "there is no shader \"" + shader + "\"");
        fragment = Shaders::Fragment(form, "Plain");
    }

    known = std::make_unique<Program>();
    GLuint id = known->id = glCreateProgram();
    for (GLuint stage :
         {Compile(GL_VERTEX_SHADER, Shaders::Vertex(form)), Compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(id, stage);
        // This only marks the shader for deletion; it lives on as long as it is attached to the
        // program.
        glDeleteShader(stage);
    }
    glLinkProgram(id);
    // glUniform1i writes to the program in use, so this comes first. A program keeps its values,
    // so these units are set once, and a uniform that the shader lacks has place -1, which is
    // ignored.
    glUseProgram(id);
    glUniformBlockBinding(id, glGetUniformBlockIndex(id, "Scene"), 0);
    glUniform1i(glGetUniformLocation(id, "brush"), Brush);
    glUniform1i(glGetUniformLocation(id, "shadows"), Shadows);
    glUniform1i(glGetUniformLocation(id, "letters"), Letters);
    glUniform1i(glGetUniformLocation(id, "_AdditionalBuffer"), Additional);
    known->pictureFormat = glGetUniformLocation(id, "pictureFormat");
    known->haziness = glGetUniformLocation(id, "haziness");
    known->clip = glGetUniformLocation(id, "clip");
    known->tint = glGetUniformLocation(id, "tint");

    GLint count = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[100];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(id, GLuint(i), sizeof name, nullptr, &size, &type, name);
        // The first letter tells whose a uniform is: "_Color" and "WINDY" are looked up among the
        // ShaderValues, while "tint" and others in lower case are the engine's own.
        // "_AdditionalBuffer" already has its fixed unit.
        if ((name[0] != '_' && !(name[0] >= 'A' && name[0] <= 'Z')) ||
            name == std::string_view("_AdditionalBuffer"))
            continue;
        GLint place = glGetUniformLocation(id, name);
        // OpenGL reports an array as "_Points[0]" with its length in `size`, so the name is cut at
        // the bracket to match the one that the values are set under.
        if (place >= 0) // those of blocks have none
            known->wanted.push_back(
                {std::string_view(name).substr(0, std::string_view(name).find('[')), place, type, size});
    }
    return *known;
}

/// Overrides first, then the material's, then the global ones.
static const ShaderValues::Value* FindValue(ValueName name, const Material* material,
                                            const ShaderValues* overrides)
{
    // The first source that has the name wins as a whole, even if its value is 0. Nothing is
    // merged: an override that holds only numbers hides the material's texture of the same name.
    const ShaderValues::Value* value = overrides ? overrides->Find(name) : nullptr;
    if (!value && material)
        value = material->values.Find(name);
    return value ? value : ShaderValues::global().Find(name);
}

void Gpu::UseProgram(Program& program, const Material* material, const ShaderValues* overrides,
                     Texture* picture)
{
    static const ValueName mainTexture("_MainTex");
    glUseProgram(program.id);
    // "_MainTex" has a unit of its own; the other pictures take the free ones in the order in
    // which the program lists them.
    int unit = FirstFree;
    for (const Program::Wanted& each : program.wanted) {
        const ShaderValues::Value* value = FindValue(each.name, material, overrides);
        if (each.type == GL_SAMPLER_2D) {
            Texture* texture = value ? value->texture.get() : nullptr;
            bool isMain = each.name == mainTexture;
            // A picture given by the caller goes before all three sources.
            if (isMain && picture)
                texture = picture;
            if (!texture)
                texture = _white.get();
            int at = isMain ? int(MainPicture) : unit++;
            glActiveTexture(GL_TEXTURE0 + GLenum(at));
            glBindTexture(GL_TEXTURE_2D, OnGpu(*texture));
            glUniform1i(each.place, at);
            // Lets the shader tell the formats apart: 0 for Color, 1 for Alpha, 2 for Distance.
            if (isMain)
                glUniform1i(program.pictureFormat, int(texture->format()));
            continue;
        }
        std::vector<Vector4>& numbers = _numbers;
        // A program keeps its uniforms from one draw to the next, so values that nobody set must
        // be written as 0 too. An array of 2 for a uniform of 4 leaves the last two at 0, and a
        // longer one is cut.
        numbers.assign(size_t(each.count), Vector4(0));
        if (value)
            std::copy_n(value->numbers.begin(), std::min(numbers.size(), value->numbers.size()),
                        numbers.begin());
        // The numbers lie four floats apart, which suits arrays of vec4; the smaller types
        // therefore take the first entry alone. Uniforms of other types are left as they are.
        if (each.type == GL_FLOAT)
            glUniform1f(each.place, numbers[0].x);
        else if (each.type == GL_FLOAT_VEC2)
            glUniform2fv(each.place, 1, &numbers[0].x);
        else if (each.type == GL_FLOAT_VEC3)
            glUniform3fv(each.place, 1, &numbers[0].x);
        else if (each.type == GL_FLOAT_VEC4)
            glUniform4fv(each.place, each.count, &numbers[0].x);
    }
}
