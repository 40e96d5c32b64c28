/*
 * Winds a bucket up a well and lets it fall again, with a tween for each way. TriggerAction
 * chooses the way from _isRaised, SetState changes the animation and calls WindUp or KickDown, and
 * the end of the tween calls OnBucketAtTop or OnBucketAtBottom, which settle the state. Whether
 * the task is done is asked from the quests each time, not stored. The two saved flags tell where
 * the bucket belongs when the level begins.
 */
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/save/Guid.h"
#include "dialogue/DialogueManager.h"
#include "engine/camera/CameraImpulse.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "interactables/grabbing/GrabOnOffSpot.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "progress/quests/TaskCompletion.h"

// A local height, like the top in WindUp. The depth in ResetBucket is a world height, so the two
// can't be compared directly.
static constexpr float bottom = -10; // below the well, where a kicked bucket lies
// More than an animation name: SetState compares _wellAnimBool with it to choose between winding
// and falling.
static const std::string windingAnimBool = "isWindingUp";
static const std::string fallingAnimBool = "isBucketFalling";

/// A well with a crank. The hero winds its bucket up; once the task that belongs to it is done, he may kick it down again, and
/// so on. Complete is what the task is.
struct WellQuest : GrabOnOffSpot, ISaveable, ICompleteStateProvider {
    std::string identifier() const override { return GuidOf(object()); }

    // ---- Its task ----

    Event<>& OnComplete() override { return _onComplete; } // the first time that the bucket is up
    Event<>& OnCompleteChanged() override { return _onCompleteChanged; }
    bool isComplete() const override { return IsDone(_questId); }

    void OnTaskChanged(NQuestTaskStatusChanged& message)
    {
        if (TellsCompletion(message, _questId))
            _onCompleteChanged();
    }

    // ---- The level begins ----

    Routine ManualAwake() override
    {
        Messenger::AddListener<NQuestTaskStatusChanged, &WellQuest::OnTaskChanged>(this);
        if (!_hasBeenRaisedOnce && _characterDialogues)
            _characterDialogues->SetActive(false);
        // Three cases: a bucket never raised is hidden deep down, one that was kicked down is put
        // at the bottom, and one that is up stays where the level has it.
        ResetBucket();
        if (_hasBeenRaisedOnce && !_isRaised)
            SetBucketHeight(bottom);
        return GrabOnOffSpot::ManualAwake();
    }

    Routine ManualStart() override
    {
        // Without animation both values of the first argument end the same way: the animations are
        // stopped and no bucket moves.
        SetState(_hasBeenRaisedOnce, false);
        return GrabOnOffSpot::ManualStart();
    }

    void ResetBucket()
    {
        // After the first time the bucket stays visible, and a new winding starts from where it
        // is. Before that, a winding that was broken off begins again from the depth.
        if (_hasBeenRaisedOnce)
            return;
        constexpr float depth = -15;
        Vector3 place = _bucket->transform().position();
        _bucket->SetActive(false);
        _bucket->transform().SetPosition({place.x, depth, place.z});
    }

    // ---- The crank ----

    bool CanInteract(IInteractor& interactor) override
    {
        if (_isBucketFalling || !GrabOnOffSpot::CanInteract(interactor))
            return false;
        // Before the first success he may try as often as he likes. Then the crank rests until the
        // task is done, and after that it works both ways.
        return (!_hasBeenRaisedOnce && !_isRaised) || isComplete();
    }

    void TriggerAction() override
    {
        GrabOnOffSpot::TriggerAction();
        KillTweens();
        // Kept in a copy, because KickDown clears _isRaised inside SetState and the sound is
        // chosen afterwards.
        bool wasRaised = _isRaised;
        _wellAnimBool = wasRaised ? fallingAnimBool : windingAnimBool;
        SetState(true, true);
        AudioUtils::StartSound(wasRaised ? _fallingSound : _windingSound);
        // Only now, since SetState has to stop the animation of the previous action first.
        _lastWellAnimBool = _wellAnimBool;
    }

    void SetState(bool state, bool animate)
    {
        StopAnim(_lastWellAnimBool);
        if (!state || !animate) {
            StopAnim(_wellAnimBool);
            return ResetAnim();
        }
        StartAnim(_wellAnimBool);
        if (_wellAnimBool == windingAnimBool)
            WindUp();
        else
            KickDown();
    }

    void WindUp()
    {
        constexpr float top = -0.25f;
        ResetBucket();
        _bucket->SetActive(true);
        _windingUpTween = MoveBucket(top, _windingTime).OnComplete(this, &WellQuest::OnBucketAtTop);
    }

    void KickDown()
    {
        // Must come before the flags below: breaking off a winding clears _isBucketFalling.
        KillTweens();
        _isRaised = false;
        _isBucketFalling = true;
        // Without a hero, or without his animation, there is no kick and no sound, but the bucket
        // falls all the same.
        if (IInteractor* hero = curentInteractor(); hero && hero->Anim()) {
            hero->Anim()->SetTrigger("kick");
            AudioUtils::StartSound(_kickSound);
        }
        // A full fall takes 3 seconds. After a winding broken off at a quarter it takes 3 * 0.25 =
        // 0.75.
        _fallingTween = MoveBucket(bottom, _fallingTime * _windingPercent)
                            .SetEase(Ease::InQuad)
                            .OnComplete(this, &WellQuest::OnBucketAtBottom);
        // The counterpart is in OnBucketAtBottom, which releases him only when the task isn't
        // done.
        if (isComplete())
            ReleasePlayer();
    }

    void SetBucketHeight(float height)
    {
        Vector3 place = _bucket->transform().localPosition();
        _bucket->transform().SetLocalPosition({place.x, height, place.z});
    }

    Tween MoveBucket(float height, float duration)
    {
        // Only the Y axis is moved, so the zeros beside the height aren't goals.
        return Tween::MoveLocal(_bucket->transform(), {0, height, 0}, duration, Tween::Y).SetOwner(this);
    }

    /// A winding that is broken off shortens every later fall.
    void KillTweens()
    {
        if (_windingUpTween.active()) {
            // The share is read while the tween still runs, before it is killed.
            _windingPercent = _windingUpTween.elapsedShare();
            _windingUpTween.Kill();
            _isBucketFalling = false;
        }
        _fallingTween.Kill();
    }

    // ---- The bucket arrives ----

    /// It only counts when somebody still holds the crank.
    void OnBucketAtTop()
    {
        IInteractor* hero = curentInteractor();
        // _isRaised stays false here, so the bucket has to be wound up again.
        if (!hero)
            return OnAnimEnd(); // the crank would turn for ever
        bool hasMover = CharacterMover::FetchComponent(&hero->sceneObject());
        if (!hasMover)
            return ReleasePlayer();
        AudioUtils::StartSound(releaseSound());
        ReleasePlayer();
        OnAnimEnd();
        _isRaised = true;
        // The flag is set only after this question, or the first time would never be told.
        if (!_hasBeenRaisedOnce)
            _onComplete();
        _hasBeenRaisedOnce = true;
        // Asked after _onComplete, whose listeners may have finished the task just now. Then the
        // closing dialogue comes instead of the visitors' dialogues.
        if (isComplete())
            DialogueManager::TryTriggerDialogue(_endDialogueRaised, &object());
        else if (_characterDialogues)
            _characterDialogues->SetActive(true);
    }

    void OnBucketAtBottom()
    {
        constexpr float thud = 0.2f;
        AudioUtils::StopSound(_fallingSound);
        AudioUtils::PlaySound(_hitBottomSound);
        if (_impactSource)
            _impactSource->Generate(thud);
        OnAnimEnd();
        if (isComplete())
            DialogueManager::TryTriggerDialogue(_endDialogueHitBottom, &object());
        else
            ReleasePlayer();
    }

    // The common end of both ways. Both animations are stopped, as the last one and the current
    // one may differ.
    void OnAnimEnd()
    {
        StopAnim(_lastWellAnimBool);
        StopAnim(_wellAnimBool);
        ResetAnim();
        _isBucketFalling = false;
        EndAnimMode();
    }

    float _fallingTime = 3; // seconds
    float _windingTime = 6;
    Ref<SceneObject> _bucket;
    Ref<SceneObject> _characterDialogues; // of those who come when it is up
    Ref<CameraImpulse> _impactSource;
    QuestAndTaskReference _questId;
    DialogueReference _endDialogueHitBottom;
    DialogueReference _endDialogueRaised;
    Ref<SoundEventEmitter> _windingSound, _fallingSound, _hitBottomSound, _kickSound;

    // Never goes back to false.
    bool _hasBeenRaisedOnce = false;
    bool _isRaised = false;
    // Not saved. A game saved during a fall has _isRaised false already, so it loads with the
    // bucket at the bottom.
    bool _isBucketFalling = false;
    float _windingPercent = 1; // of the last winding that was broken off
    std::string _wellAnimBool = windingAnimBool;
    std::string _lastWellAnimBool;
    Tween _windingUpTween, _fallingTween;
    Event<> _onComplete, _onCompleteChanged;
};

COMPONENT(WellQuest)
    .base<GrabOnOffSpot>()
    .field("fallingTime", &WellQuest::_fallingTime)
    .field("windingTime", &WellQuest::_windingTime)
    .needs("bucket", &WellQuest::_bucket)
    .field("characterDialogues", &WellQuest::_characterDialogues)
    .field("impactSource", &WellQuest::_impactSource)
    .field("questId", &WellQuest::_questId)
    .field("endDialogueHitBottom", &WellQuest::_endDialogueHitBottom)
    .field("endDialogueRaised", &WellQuest::_endDialogueRaised)
    .field("windingSound", &WellQuest::_windingSound)
    .field("fallingSound", &WellQuest::_fallingSound)
    .field("hitBottomSound", &WellQuest::_hitBottomSound)
    .field("kickSound", &WellQuest::_kickSound)
    .saved("isRaised", &WellQuest::_isRaised)
    .saved("hasBeenRaisedOnce", &WellQuest::_hasBeenRaisedOnce);
