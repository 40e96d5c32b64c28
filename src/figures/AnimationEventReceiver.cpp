/*
 * Turns the marks that clips and animator states reach into NAnimationEvent messages. A clip calls
 * a mark by its name, which offerEvents has registered as a call that leads to StateEvent; a
 * StateBehaviourEvent gets there through Tell. StateEvent drops what comes while the renderer is
 * disabled or twice in a frame, and dispatches the rest to the message target. Since it is
 * virtual, an AnimationEventKiller silences both ways.
 */
#include "figures/AnimationEventReceiver.h"

#include "core/messages/CharacterMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"

/// The marks that clips can call.
static constexpr const char* eventNames[] = {"PICKUP_VISIBILITY_TOGGLE",
                                             "CLIMB_ATTACHED",
                                             "CLIMB_DETACHED",
                                             "JUMP_LIFTOFF",
                                             "SLEEP_EXIT",
                                             "DRUM_IMPACT",
                                             "DIG",
                                             "AudioFootstep",
                                             "AudioJump",
                                             "AudioLand",
                                             "AudioClimbStart",
                                             "AudioClimb",
                                             "AudioClimbSideways",
                                             "AudioClimbEnd",
                                             "AudioWingFlap",
                                             "AudioSettle",
                                             "AudioAttack",
                                             "AudioSnore",
                                             "AudioWakeUp",
                                             "AudioAlert",
                                             "AudioConfused",
                                             "AudioWalkBack",
                                             "AudioFallAsleep",
                                             "AudioStartled",
                                             "AudioBeLadder",
                                             "AudioPushStart",
                                             "AudioPush",
                                             "AudioEatFly",
                                             "AudioGasp",
                                             "AudioSplash",
                                             "AudioJumpBushStart",
                                             "AudioJumpBushEnd",
                                             "AudioSeagull",
                                             "AudioPeck",
                                             "AudioJumpVoice",
                                             "AudioCroak",
                                             "AudioMouthOpen",
                                             "AudioMouthClose",
                                             "AudioSubmerge",
                                             "AudioEmerge",
                                             "AudioBeat",
                                             "AudioDig",
                                             "AudioEating",
                                             "AudioScared",
                                             "AudioScare",
                                             "AudioGrowSM",
                                             "AudioGrowML",
                                             "AudioSleep",
                                             "AudioHammer",
                                             "AudioSnap",
                                             "AudioLogCutOff",
                                             "AudioLogHitGround",
                                             "AudioLogMove",
                                             "ParticleSleep",
                                             "ParticleFlutter",
                                             "ParticleSing"};

// Adds a call for each name to the type's own list, so that a clip can find it without a method of
// that name. A mark missing from eventNames gets no such call, though StateEvent itself takes any
// name.
static constexpr auto offerEvents = [](auto&) {
    for (const char* name : eventNames)
        Type::Of<AnimationEventReceiver>().calls.push_back(
            {name, [name](void* self, const Json&) {
                 // Goes back to Object first and from there down to the receiver, because a void
                 // pointer says nothing of how the classes lie in memory. The call is virtual, so
                 // a derived receiver answers in its own way.
                 static_cast<AnimationEventReceiver&>(*static_cast<Object*>(self)).StateEvent(name);
             }});
};

COMPONENT(AnimationEventReceiver)
    .field("messageTarget", &AnimationEventReceiver::_messageTarget)
    .field("source", &AnimationEventReceiver::_source)
    .field("renderer", &AnimationEventReceiver::_renderer)
    .call("StateEvent", &AnimationEventReceiver::StateEvent)
    .with(offerEvents);

COMPONENT(AnimationEventKiller).base<AnimationEventReceiver>();

RECORD(StateBehaviourEvent)
    .base<StateBehaviour>()
    .field("triggerType", &StateBehaviourEvent::_triggerType)
    .field("eventName", &StateBehaviourEvent::_eventName)
    .field("receiver", &StateBehaviourEvent::_receiver);

// Takes the name by value, so that it can be moved into the message at the end.
void AnimationEventReceiver::StateEvent(std::string eventName)
{
    // Comes before the frame is noted, so a mark dropped here doesn't use up its turn: if the
    // renderer is enabled later in the same frame, the mark can still be told.
    if (_renderer && !_renderer->enabled())
        return;
    // A new name starts at -1, which no counted frame equals, so its first call goes through. The
    // reference stays good until the exchange below.
    int64_t& lastFrame = _animationEventPerFrameLookup.try_emplace(eventName, -1).first->second;
    // Notes this frame and compares the one before it. In frame 100 the first "AudioFootstep"
    // finds -1 or an older frame and goes on; a second finds 100 and stops. Other names have
    // entries of their own and aren't held back.
    if (std::exchange(lastFrame, Time::frame()) == Time::frame())
        return;
    NAnimationEvent message;
    message.target = _messageTarget;
    // The lookup has its own copy of the name, so the string can be given away here.
    message.eventName = std::move(eventName);
    // Without a source the message carries null; the target's place isn't put in instead.
    message.source = _source ? &_source->transform() : nullptr;
    // The target is also the object to which listeners tie themselves, as
    // AnimationTriggerFromAnimationEvent does with its receiver object.
    Messenger::Dispatch(message, _messageTarget.get());
}

void StateBehaviourEvent::Tell(TriggerType moment, Animator& animator)
{
    // The type is a set of flags: 5 is StateEnter and StateMove, so a StateExit, which is 2,
    // shares no bit with it and is left out. Disabled is 0 and matches nothing.
    if (!(int(_triggerType) & int(moment)))
        return;
    // Looked up at the first moment that matters and then kept. If the animator's object has no
    // receiver, each later moment looks again, so one added afterwards is found.
    if (!_receiver)
        _receiver = animator.object().Get<AnimationEventReceiver>();
    if (_receiver)
        _receiver->StateEvent(_eventName);
}
