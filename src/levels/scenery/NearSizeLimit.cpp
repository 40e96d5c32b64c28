#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

/// Signs that float over things: the camera can come close to them without their filling the picture.
struct NearSizeLimit : Component {
    void OnCreate() override { _scale = transform().localScale(); }

    void OnLateUpdate() override
    {
        const Camera* camera = Camera::main();
        if (!camera)
            return;
        const Transform& eye = camera->transform();
        float depth = glm::dot(transform().position() - eye.position(), eye.forward());
        transform().SetLocalScale(_scale * std::clamp(depth / _distance, 0.f, 1.f));
    }

    float _distance = 9; // nearer than this it looks no larger

private:
    Vector3 _scale{1};
};

COMPONENT(NearSizeLimit)
    .order(10001) // when the camera is in its place
    .field("distance", &NearSizeLimit::_distance);
