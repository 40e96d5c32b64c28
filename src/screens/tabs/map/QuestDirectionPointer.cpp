#include "core/messages/LevelMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/utils/CameraUtils.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

/// An arrow on the screen that leads to the quest which the player follows, as long as its place is out of sight.
struct QuestDirectionPointer : Component {
    void OnCreate() override { Hide(); }

    void OnStart() override
    {
        Messenger::AddPersistentListener<CTriggerQuestDirection, &QuestDirectionPointer::OnTrigger>(this);
        Messenger::AddListener<NLevelUnloading, &QuestDirectionPointer::Hide>(this);
    }

    void OnTrigger(CTriggerQuestDirection& message)
    {
        _doUpdate = message.show;
        _questWorldPos = message.worldPos;
        _pointer->SetActive(message.show);
    }

    void Hide()
    {
        _doUpdate = false;
        _pointer->SetActive(false);
    }

    void OnUpdate() override
    {
        const Camera* camera = Camera::main();
        if (!_doUpdate || !camera)
            return;
        Vector3 target = camera->WorldToScreen(_questWorldPos);
        bool isBehind = target.z < 0;
        _pointer->SetActive(isBehind || !CameraUtils::IsOnScreen(_questWorldPos));
        Vector2 way = Vector2(target) - Vector2(_pointer->transform().position());
        if (isBehind)
            way = -way; // seen as in a mirror
        _pointer->transform().SetRotation(Math::Euler({0, 0, -glm::degrees(std::atan2(way.x, way.y))}));
    }

    Ref<SceneObject> _pointer; // points up as it is drawn
    bool _doUpdate = false;
    Vector3 _questWorldPos{0};
};

COMPONENT(QuestDirectionPointer).needs("pointer", &QuestDirectionPointer::_pointer);
