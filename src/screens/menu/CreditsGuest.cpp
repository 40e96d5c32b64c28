#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "progress/quests/TaskCompletion.h"

/// Somebody who passes in the credits. Whom the hero has helped is seen, anybody else is only heard.
struct CreditsGuest : Component {
    void OnCreate() override
    {
        bool isSeen = IsDone(_helpedBy);
        _seen->SetActive(isSeen);
        _heard->SetActive(!isSeen);
    }

    QuestAndTaskReference _helpedBy;
    Ref<SceneObject> _seen;
    Ref<SceneObject> _heard;
};

COMPONENT(CreditsGuest)
    .field("helpedBy", &CreditsGuest::_helpedBy)
    .needs("seen", &CreditsGuest::_seen)
    .needs("heard", &CreditsGuest::_heard);
