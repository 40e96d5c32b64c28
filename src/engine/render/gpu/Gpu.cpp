#include "engine/render/gpu/Gpu.h"

#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/PictureAtlas.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"
#include "engine/window/Window.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <glm/gtc/matrix_inverse.hpp>

static constexpr int shadowSize = 1536;

// Where pictures are bound; those of materials come behind.
enum Unit { MainPicture, Brush, Shadows, Letters, Additional, FirstFree };

static Gpu* current = nullptr;

/// The values that every shader of a view sees, as it stands in the shaders' common part.
struct SceneValues {
    Matrix4 toClip{1}, fromClip{1}, toShadow{1};
    Vector4 eye{0}, toSun{0}, sunColor{0}, skyTop{0}, skyHorizon{0}, skyLight{0}, groundLight{0}, weather{0};
    int lampCount[4] = {};
    Vector4 lamps[8] = {}, lampColors[8] = {};
};

struct Gpu::Instance {
    Vector4 toWorld[3]; // rows
    Color tint;
};

struct Gpu::FlatVertex {
    Vector3 position;
    Vector2 uv;
    uint8_t color[4];
    Vector2 local; // where a clipping rectangle is looked at
    uint8_t isHazy, isLetter, unused[2] = {};
};

/// Triangles that differ in nothing but their vertices. Some can show parts of a picture, others letters.
struct Gpu::FlatBatch {
    Texture* picture = nullptr; // the material's own when none
    Texture* letters = nullptr;
    bool hasPicture = false; // some show it
    const Material* material = nullptr;
    const ShaderValues* overrides = nullptr;
    Color tint; // of a part's own material
    Vector4 clip{-1e30f, -1e30f, 1e30f, 1e30f};
    uint32_t firstIndex = 0, indexCount = 0;

    /// False when they can't be drawn in one go.
    bool Join(const FlatBatch& other)
    {
        if (material != other.material || overrides != other.overrides || clip != other.clip ||
            (hasPicture && other.hasPicture && picture != other.picture) ||
            (letters && other.letters && letters != other.letters))
            return false;
        if (other.hasPicture) {
            hasPicture = true;
            picture = other.picture;
        }
        if (other.letters)
            letters = other.letters;
        indexCount += other.indexCount;
        return true;
    }
};

/// A linked program and the values that it wants.
struct Gpu::Program {
    struct Wanted {
        ValueName name;
        GLint place;
        GLenum type;
        int count; // of an array
    };

    GLuint id = 0;
    GLint pictureFormat = -1, haziness = -1, clip = -1, tint = -1;
    std::vector<Wanted> wanted;

    ~Program() { glDeleteProgram(id); }
};

// ---- Start and end ----

static GLuint Compile(GLenum stage, const std::string& source)
{
    GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isSound = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isSound);
    if (!isSound) {
        char reason[2000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        Log::Error(std::string("a shader can't be compiled: ") + reason);
    }
    return shader;
}

/// Numbers that aren't floats stand for shares of one.
template <class Vertex>
static void SetAttribute(GLuint index, int count, GLenum type, size_t offset)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

static void SetColor(uint8_t (&bytes)[4], Color color)
{
    const float shares[] = {color.r, color.g, color.b, color.a};
    for (int i = 0; i < 4; ++i)
        bytes[i] = uint8_t(std::clamp(shares[i], 0.0f, 1.0f) * 255 + 0.5f);
}

struct Gpu::MeshVertex {
    MeshVertex(Vector3 position, Vector3 normal, Vector2 uv, Color color) : position(position), uv(uv)
    {
        for (int i = 0; i < 3; ++i)
            this->normal[i] = int8_t(std::lround(normal[i] * 127));
        SetColor(this->color, color);
    }

    static void SetAttributes()
    {
        SetAttribute<MeshVertex>(0, 3, GL_FLOAT, offsetof(MeshVertex, position));
        SetAttribute<MeshVertex>(1, 4, GL_BYTE, offsetof(MeshVertex, normal));
        SetAttribute<MeshVertex>(2, 2, GL_FLOAT, offsetof(MeshVertex, uv));
        SetAttribute<MeshVertex>(3, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, color));
    }

    Vector3 position;
    int8_t normal[4] = {};
    Vector2 uv;
    uint8_t color[4];
};

/// Soft blotches that repeat without a seam: the trace of the brush on all painted things, and the clouds.
static std::unique_ptr<Texture> MakeBrush()
{
    constexpr int size = 128;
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
            for (int period = 4; period <= 32; period *= 2, weight /= 2) {
                float u = float(x * period) / size, v = float(y * period) / size;
                int left = int(u), low = int(v);
                float s = u - float(left), t = v - float(low);
                s = s * s * (3 - 2 * s);
                t = t * t * (3 - 2 * t);
                sum += weight *
                       glm::mix(glm::mix(chance(left, low, period), chance(left + 1, low, period), s),
                                glm::mix(chance(left, low + 1, period), chance(left + 1, low + 1, period), s),
                                t);
            }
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
    if (current || *hasFailed)
        return current;
    std::string problem;
    if (!Window::StartGraphics(problem)) {
        *hasFailed = true;
        Log::Error("nothing can be drawn: " + problem);
        return nullptr;
    }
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
    _clear = std::make_unique<Texture>(1, 1);
    _brush = MakeBrush();

    _atlas = PictureAtlas::Load();
    if (_atlas) {
        _whiteInAtlas = PictureAtlas::PlaceOf("");
        OnGpu(*_atlas);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, PictureAtlas::smallerOnes);
    }
}

Gpu::~Gpu()
{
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
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum each : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, each, GL_CLAMP_TO_EDGE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, id, 0);
    return id;
}

Gpu::Target::Target(int width, int height) : width(width), height(height)
{
    glGenFramebuffers(1, &_seen);
    glBindFramebuffer(GL_FRAMEBUFFER, _seen);
    _seenColor = MakePicture(width, height, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    _seenDepth = MakePicture(width, height, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    glGenFramebuffers(1, &_finished);
    glBindFramebuffer(GL_FRAMEBUFFER, _finished);
    _finishedColor = MakePicture(width, height, GL_RGBA8, GL_COLOR_ATTACHMENT0);
}

Gpu::Target::~Target()
{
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
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    target._hasAdditional = false;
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
    glActiveTexture(GL_TEXTURE0 + MainPicture);
    glBindTexture(GL_TEXTURE_2D, target._seenColor);
    glActiveTexture(GL_TEXTURE0 + Additional);
    if (target._hasAdditional) {
        glBindTexture(GL_TEXTURE_2D, target._additionalColor);
        glGenerateMipmap(GL_TEXTURE_2D);
    } else {
        glBindTexture(GL_TEXTURE_2D, OnGpu(*_clear));
    }
    PaintWhole();
}

void Gpu::PaintWhole()
{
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
    std::vector<uint8_t> pixels(size_t(target.width) * target.height * 4);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target._finished);
    glReadPixels(0, 0, target.width, target.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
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
    bool fits = window == Vector2(target.width, target.height);
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, int(window.x), int(window.y),
                      GL_COLOR_BUFFER_BIT, fits ? GL_NEAREST : GL_LINEAR);
    Window::Present();
}

// ---- Things on the device ----

void Gpu::Forget(const Texture& texture)
{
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
    bool isColor = texture._format == Texture::Format::Color;
    bool isNew = !texture._onGpu;
    if (isNew)
        glGenTextures(1, &texture._onGpu);
    glBindTexture(GL_TEXTURE_2D, texture._onGpu);
    if (isNew)
        glTexImage2D(GL_TEXTURE_2D, 0, isColor ? GL_RGBA8 : GL_R8, texture._width, texture._height, 0,
                     isColor ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, nullptr);

    bool hasSmallerOnes = isColor && texture._filter == Texture::Filter::Smooth;
    if (texture._firstChanged < texture._endChanged) {
        size_t rowBytes = size_t(texture._width) * texture.bytesPerPixel();
        const uint8_t* rows = &texture._pixels[texture._firstChanged * rowBytes];
        int count = texture._endChanged - texture._firstChanged;
        std::vector<uint8_t> multiplied;
        // So that see-through pixels give no colour to their neighbours.
        if (isColor && !texture._holdsNumbers) {
            multiplied.assign(rows, rows + count * rowBytes);
            for (size_t i = 0; i < multiplied.size(); i += 4)
                if (uint32_t alpha = multiplied[i + 3]; alpha < 255)
                    for (size_t c = i; c < i + 3; ++c)
                        multiplied[c] = uint8_t((multiplied[c] * alpha + 127) / 255);
            rows = multiplied.data();
        }
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._firstChanged, texture._width, count,
                        isColor ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, rows);
        if (hasSmallerOnes)
            glGenerateMipmap(GL_TEXTURE_2D);
        texture._firstChanged = texture._endChanged = 0;
    }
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
        size_t offset = 0;
        for (int channel = Mesh::firstUvs; channel <= Mesh::lastUvs; ++channel)
            if (!mesh.uvs(channel).empty()) {
                SetAttribute<Vector2>(GLuint(8 + channel - Mesh::firstUvs), 2, GL_FLOAT, offset);
                offset += mesh.uvs(channel).size() * sizeof(Vector2);
            }
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, known.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.indices().size() * sizeof(uint32_t)),
                 mesh.indices().data(), GL_STATIC_DRAW);
    known.indexCount = int(mesh.indices().size());
    return known;
}

// ---- Programs and their values ----

Gpu::Program& Gpu::ProgramFor(Shaders::Form form, const std::string& shader)
{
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
        glDeleteShader(stage);
    }
    glLinkProgram(id);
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
        if ((name[0] != '_' && !(name[0] >= 'A' && name[0] <= 'Z')) ||
            name == std::string_view("_AdditionalBuffer"))
            continue;
        GLint place = glGetUniformLocation(id, name);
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
    int unit = FirstFree;
    for (const Program::Wanted& each : program.wanted) {
        const ShaderValues::Value* value = FindValue(each.name, material, overrides);
        if (each.type == GL_SAMPLER_2D) {
            Texture* texture = value ? value->texture.get() : nullptr;
            bool isMain = each.name == mainTexture;
            if (isMain && picture)
                texture = picture;
            if (!texture)
                texture = _white.get();
            int at = isMain ? int(MainPicture) : unit++;
            glActiveTexture(GL_TEXTURE0 + GLenum(at));
            glBindTexture(GL_TEXTURE_2D, OnGpu(*texture));
            glUniform1i(each.place, at);
            if (isMain)
                glUniform1i(program.pictureFormat, int(texture->format()));
            continue;
        }
        std::vector<Vector4>& numbers = _numbers;
        numbers.assign(size_t(each.count), Vector4(0));
        if (value)
            std::copy_n(value->numbers.begin(), std::min(numbers.size(), value->numbers.size()),
                        numbers.begin());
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

static Vector4 Pack(Color color, float last)
{
    return {color.r, color.g, color.b, last};
}

void Gpu::SetScene(const View& view)
{
    const Atmosphere& air = Atmosphere::current();
    SceneValues scene;
    scene.toClip = view.toClip;
    scene.fromClip = glm::inverse(view.toClip);
    scene.toShadow = view.toShadow;
    scene.eye = Vector4(view.eye, float(std::fmod(Time::now(), 3600)));
    scene.skyTop = Pack(air.skyTop, air.clouds);
    scene.skyHorizon = Pack(air.skyHorizon, air.haze);
    scene.skyLight = Pack(air.skyLight, air.hazeStart);
    scene.groundLight = Pack(air.groundLight, std::max(air.hazeEnd, air.hazeStart + 0.01f));
    scene.weather = {air.wind, air.rain, air.sunshine, 0};

    std::vector<const Light*> lamps;
    for (const Light* each : Light::all()) {
        if (each->kind == Light::Kind::Lamp) {
            lamps.push_back(each);
            continue;
        }
        scene.toSun = Vector4(-each->transform().forward(), view.hasShadows);
        scene.sunColor = Pack(each->color, 0) * (each->intensity * air.sunshine);
    }
    std::sort(lamps.begin(), lamps.end(), [&](const Light* a, const Light* b) {
        return glm::distance(a->transform().position(), view.eye) <
               glm::distance(b->transform().position(), view.eye);
    });
    scene.lampCount[0] = int(std::min(lamps.size(), std::size(scene.lamps)));
    for (size_t i = 0; i < size_t(scene.lampCount[0]); ++i) {
        scene.lamps[i] = Vector4(lamps[i]->transform().position(), std::max(lamps[i]->range, 0.01f));
        scene.lampColors[i] = Pack(lamps[i]->color, 0) * lamps[i]->intensity;
    }

    glBindBuffer(GL_UNIFORM_BUFFER, _scene);
    glBufferData(GL_UNIFORM_BUFFER, sizeof scene, &scene, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _scene);
}

// ---- Painting ----

void Gpu::Paint(Target& target, const View& view)
{
    SetScene(view);
    glFrontFace(GL_CW);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL); // a mesh can be painted over
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glActiveTexture(GL_TEXTURE0 + Shadows);
    glBindTexture(GL_TEXTURE_2D, _shadowPicture);
    if (view.hasShadows)
        PaintShadows(view);

    glBindFramebuffer(GL_FRAMEBUFFER, target._seen);
    const Rect& part = view.camera->viewport;
    int x = int(std::lround(part.x * float(target.width))),
        y = int(std::lround(part.y * float(target.height)));
    int width = int(std::lround(part.xMax() * float(target.width))) - x;
    int height = int(std::lround(part.yMax() * float(target.height))) - y;
    if (width <= 0 || height <= 0)
        return;
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
    glEnable(GL_SCISSOR_TEST);

    if (view.camera->background != Camera::Background::KeepAll)
        glClear(GL_DEPTH_BUFFER_BIT);
    if (view.camera->background == Camera::Background::Color) {
        Color color = view.camera->backgroundColor;
        glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    PaintMeshes(view.solid, false);
    if (view.camera->background == Camera::Background::Sky) {
        // Behind all that is solid, so that no pixel is painted twice.
        UseProgram(ProgramFor(Shaders::Form::Whole, "Sky"), nullptr, nullptr, nullptr);
        PaintWhole();
    }
    PaintTransparent(view.transparent);
    PaintAdditional(target, view);
}

/// A second picture beside the first one, with the same things in the way. The last step makes halos of it.
void Gpu::PaintAdditional(Target& target, const View& view)
{
    if (view.additionalSolid.empty() && view.additional.empty())
        return;
    if (!target._additional) {
        constexpr int levels = 7;
        int possible = int(std::log2(std::max(target.width, target.height))) + 1;
        glGenFramebuffers(1, &target._additional);
        glBindFramebuffer(GL_FRAMEBUFFER, target._additional);
        target._additionalColor = MakePicture(target.width, target.height, GL_RGBA8, GL_COLOR_ATTACHMENT0,
                                              std::min(levels, possible));
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, target._seenDepth, 0);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, target._additional);
    if (!std::exchange(target._hasAdditional, true)) {
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
    }
    glDisable(GL_BLEND);
    PaintMeshes(view.additionalSolid, false);
    PaintTransparent(view.additional);
}

void Gpu::PaintShadows(const View& view)
{
    glBindFramebuffer(GL_FRAMEBUFFER, _shadowTarget);
    glViewport(0, 0, shadowSize, shadowSize);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 4);
    PaintMeshes(view.shadows, true);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void Gpu::PaintMeshes(std::span<const View::Item> items, bool isShadow)
{
    if (items.empty())
        return;
    std::vector<Instance>& instances = _instanceValues;
    instances.clear();
    for (const View::Item& item : items) {
        Matrix4 rows = glm::transpose(*item.toWorld);
        instances.push_back({{rows[0], rows[1], rows[2]}, item.tint});
    }
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(instances.size() * sizeof(Instance)), instances.data(),
                 GL_STREAM_DRAW);

    for (size_t first = 0, end; first < items.size(); first = end) {
        const View::Item& item = items[first];
        for (end = first + 1; end < items.size(); ++end) {
            const View::Item& next = items[end];
            if (next.mesh != item.mesh || next.isMirrored != item.isMirrored ||
                (!isShadow && (next.material != item.material || next.overrides != item.overrides)))
                break;
        }
        // A few small ones cost less when they are moved here and drawn with others.
        constexpr size_t few = 1000; // vertices
        std::span<const View::Item> alike = items.subspan(first, end - first);
        if (alike.size() < items.size() && item.mesh->vertices().size() * alike.size() <= few &&
            (isShadow ||
             std::all_of(alike.begin(), alike.end(), [](const View::Item& each) { return each.isBare; })))
            for (const View::Item& each : alike)
                Gather(each, isShadow);
        else
            PaintInstances(item, first, end - first, isShadow);
    }
    PaintGathered(isShadow);
}

/// Adds the mesh, moved to its place, to those that are drawn in one go.
void Gpu::Gather(const View::Item& item, bool isShadow)
{
    auto first = uint32_t(_gatheredVertices.size());
    const Matrix4& toWorld = *item.toWorld;
    if (isShadow) {
        for (const Mesh::Vertex& each : item.mesh->vertices())
            _gatheredVertices.push_back(MeshVertex(Math::Transform(toWorld, each.position), {}, {}, {}));
    } else {
        // Normals keep square to surfaces that are scaled unevenly.
        glm::mat3 turn = glm::inverseTranspose(glm::mat3(toWorld));
        for (const Mesh::Vertex& each : item.mesh->vertices())
            _gatheredVertices.push_back(MeshVertex(Math::Transform(toWorld, each.position),
                                                   Math::Normalize(turn * each.normal), each.uv,
                                                   each.color * item.tint));
    }
    const std::vector<uint32_t>& corners = item.mesh->indices();
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        uint32_t second = corners[i + 1], third = corners[i + 2];
        if (item.isMirrored) // it is not inside out
            std::swap(second, third);
        for (uint32_t corner : {corners[i], second, third})
            _gatheredCorners.push_back(first + corner);
    }
}

void Gpu::PaintGathered(bool isShadow)
{
    if (_gatheredCorners.empty())
        return;
    UseMeshProgram({}, isShadow);
    glBindVertexArray(_gathered);
    glBindBuffer(GL_ARRAY_BUFFER, _gatheredVertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_gatheredVertices.size() * sizeof(MeshVertex)),
                 _gatheredVertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(_gatheredCorners.size() * sizeof(uint32_t)),
                 _gatheredCorners.data(), GL_STREAM_DRAW);
    // They stand in their places already, and in their tints.
    for (GLuint row = 0; row < 3; ++row)
        glVertexAttrib4f(4 + row, row == 0, row == 1, row == 2, 0);
    glVertexAttrib4f(7, 1, 1, 1, 1);
    glDrawElements(GL_TRIANGLES, GLsizei(_gatheredCorners.size()), GL_UNSIGNED_INT, nullptr);
    Count(int64_t(_gatheredCorners.size()));
    _gatheredVertices.clear();
    _gatheredCorners.clear();
}

void Gpu::UseMeshProgram(const View::Item& item, bool isShadow)
{
    if (isShadow) {
        glUseProgram(ProgramFor(Shaders::Form::Shadow, "").id);
        glDisable(GL_CULL_FACE);
        return;
    }
    Program& program = ProgramFor(Shaders::Form::Mesh, item.material ? item.material->shader : "Painted");
    UseProgram(program, item.material, item.overrides, nullptr);
    glUniform1f(program.haziness, item.isHazy);
    glEnable(GL_CULL_FACE);
    glCullFace(item.isMirrored ? GL_FRONT : GL_BACK);
}

void Gpu::PaintInstances(const View::Item& item, size_t first, size_t count, bool isShadow)
{
    UseMeshProgram(item, isShadow);
    const GpuMesh& mesh = OnGpu(*item.mesh);
    glBindVertexArray(mesh.arrays);
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    for (size_t i = 0; i < 4; ++i)
        glVertexAttribPointer(GLuint(4 + i), 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                              reinterpret_cast<const void*>(first * sizeof(Instance) + i * sizeof(Vector4)));
    glDrawElementsInstanced(GL_TRIANGLES, mesh.indexCount, GL_UNSIGNED_INT, nullptr, GLsizei(count));
    Count(int64_t(count) * mesh.indexCount);
}

/// A solid thing in a pale tint.
static bool IsPale(const View::Item& item)
{
    return item.mesh && !(item.material && item.material->transparent);
}

/// As one: what is inside them and behind them doesn't shine through their nearest surface.
void Gpu::PaintPale()
{
    glDepthMask(GL_TRUE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    PaintMeshes(_pale, false);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_FALSE);
    PaintMeshes(_pale, false);
    _pale.clear();
}

void Gpu::PaintTransparent(const std::vector<View::Item>& items)
{
    if (items.empty())
        return;
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);

    // Lists that follow each other go together; a mesh between them keeps its place. Pale things wait for the nearest.
    auto pale = size_t(std::count_if(items.begin(), items.end(), IsPale));
    for (size_t i = 0; i < items.size(); ++i) {
        if (IsPale(items[i])) {
            if (items[i].tint.a > 0)
                _pale.push_back(items[i]);
            if (--pale == 0)
                PaintPale();
            continue;
        }
        if (items[i].list) {
            AddFlat(items[i]);
            if (i + 1 == items.size() || !items[i + 1].list)
                PaintFlats();
        } else {
            PaintMeshes({&items[i], 1}, false);
        }
    }
    glDepthMask(GL_TRUE);
}

void Gpu::AddFlat(const View::Item& item)
{
    const DrawList& list = *item.list;
    for (const DrawList::Part& part : list.parts) {
        if (part.indexCount == 0 || part.firstIndex + part.indexCount > list.indices.size())
            continue;
        FlatBatch batch;
        batch.material = part.material ? part.material.get() : item.material;
        if (part.material)
            batch.tint = part.material->values.GetColor("_Color");
        batch.overrides = item.overrides;
        if (part.isClipped)
            batch.clip = {part.clip.x, part.clip.y, part.clip.xMax(), part.clip.yMax()};
        batch.firstIndex = uint32_t(_flatIndices.size());
        batch.indexCount = part.indexCount;

        std::span indices(&list.indices[part.firstIndex], part.indexCount);
        auto [low, high] = std::minmax_element(indices.begin(), indices.end());
        std::span vertices(&list.vertices[*low], *high - *low + 1);
        bool isLetter = part.texture && part.texture->format() == Texture::Format::Distance;
        batch.letters = isLetter ? part.texture.get() : nullptr;
        batch.hasPicture = !isLetter;
        std::optional<Rect> inAtlas = isLetter ? std::nullopt : PlaceInAtlas(part, batch, vertices);
        if (!isLetter)
            batch.picture = inAtlas ? _atlas.get() : part.texture.get();

        uint32_t firstVertex = uint32_t(_flatVertices.size()) - *low;
        for (const DrawList::Vertex& each : vertices) {
            FlatVertex& vertex = _flatVertices.emplace_back();
            vertex.position = Math::Transform(*item.toWorld, each.position);
            vertex.uv = inAtlas ? Vector2(inAtlas->x, inAtlas->y) + each.uv * inAtlas->size() : each.uv;
            vertex.local = Vector2(each.position);
            SetColor(vertex.color, each.color * item.tint);
            vertex.isHazy = item.isHazy ? 255 : 0;
            vertex.isLetter = isLetter ? 255 : 0;
        }
        for (uint32_t index : indices)
            _flatIndices.push_back(firstVertex + index);
        if (_flatBatches.empty() || !_flatBatches.back().Join(batch))
            _flatBatches.push_back(batch);
    }
}

/// Of what is shown by a part of a list: there it can be drawn together with others.
std::optional<Rect> Gpu::PlaceInAtlas(const DrawList::Part& part, const FlatBatch& batch,
                                      std::span<const DrawList::Vertex> vertices) const
{
    if (!_atlas)
        return {};
    if (!part.texture)
        return batch.material || batch.overrides ? std::nullopt : _whiteInAtlas;
    constexpr float tiny = 1e-4f;
    bool isInside = std::all_of(vertices.begin(), vertices.end(), [](const DrawList::Vertex& each) {
        return each.uv.x >= -tiny && each.uv.y >= -tiny && each.uv.x <= 1 + tiny && each.uv.y <= 1 + tiny;
    });
    return isInside ? part.texture->inAtlas() : std::nullopt;
}

void Gpu::PaintFlats()
{
    glDisable(GL_CULL_FACE);
    glBindVertexArray(_flats);
    glBindBuffer(GL_ARRAY_BUFFER, _flatVertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_flatVertices.size() * sizeof(FlatVertex)), _flatVertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(_flatIndices.size() * sizeof(uint32_t)),
                 _flatIndices.data(), GL_STREAM_DRAW);
    for (const FlatBatch& batch : _flatBatches) {
        Program& program = ProgramFor(Shaders::Form::Flat, batch.material ? batch.material->shader : "Plain");
        UseProgram(program, batch.material, batch.overrides, batch.picture);
        if (batch.letters) {
            glActiveTexture(GL_TEXTURE0 + Letters);
            glBindTexture(GL_TEXTURE_2D, OnGpu(*batch.letters));
        }
        glUniform4fv(program.clip, 1, &batch.clip.x);
        glUniform4fv(program.tint, 1, &batch.tint.r);
        glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
        Count(batch.indexCount);
    }
    _flatVertices.clear();
    _flatIndices.clear();
    _flatBatches.clear();
}

void Gpu::PaintOver(Target& target, const std::vector<View::Flat>& flats)
{
    if (flats.empty())
        return;
    SceneValues scene;
    scene.toClip[0][0] = 2 / float(target.width);
    scene.toClip[1][1] = 2 / float(target.height);
    scene.toClip[2][2] = 0; // depth has no meaning here
    scene.toClip[3] = {-1, -1, 0, 1};
    glBindBuffer(GL_UNIFORM_BUFFER, _scene);
    glBufferData(GL_UNIFORM_BUFFER, sizeof scene, &scene, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _scene);

    glBindFramebuffer(GL_FRAMEBUFFER, target._finished);
    glViewport(0, 0, target.width, target.height);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const View::Flat& each : flats) {
        View::Item item;
        item.list = each.list;
        item.toWorld = &each.toWorld;
        item.isHazy = false;
        AddFlat(item);
    }
    PaintFlats();
}
