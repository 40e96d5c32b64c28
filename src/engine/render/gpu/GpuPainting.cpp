#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/PictureAtlas.h"
#include "engine/render/gpu/GpuThings.h"
#include "engine/run/Time.h"

#include <glm/gtc/matrix_inverse.hpp>

// How the device paints a view.

/// The values that every shader of a view sees, as it stands in the shaders' common part.
struct SceneValues {
    Matrix4 toClip{1}, fromClip{1}, toShadow{1};
    Vector4 eye{0}, toSun{0}, sunColor{0}, skyTop{0}, skyHorizon{0}, skyLight{0}, groundLight{0}, weather{0};
    int lampCount[4] = {};
    Vector4 lamps[8] = {}, lampColors[8] = {};
};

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
    if (!target._additional)
        target.MakeAdditional();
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
