/*
 * Turns a standing character towards the player within reach and switches its talking gesture
 * while its own words are revealed. Messages about speech push a deadline ahead, and the late
 * update ends the gesture once that has passed. The same update damps the heading, kept relative
 * to the parent, towards the player or back to where it began.
 */
#include "figures/Bystander.h"

#include "core/messages/DialogueMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/camera/CameraState.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "figures/BaseCharacterAnimation.h"

COMPONENT(Bystander)
    .needs("anim", &Bystander::_anim)
    .field("nearDistance", &Bystander::nearDistance)
    .field("turnTime", &Bystander::turnTime);

static constexpr double pauseInSpeech = 0.6; // seconds without a letter, after which the hands rest

void Bystander::OnEnable()
{
    _restingHeading = _heading = transform().localEuler().y;
    _whileEnabled.To<NDialogueSpeechCharactersRevealed, &Bystander::OnSpeak>(this);
}

void Bystander::OnDisable()
{
    _whileEnabled.End();
    SetTalking(false);
    // Put back exactly, because the next OnEnable takes the heading it finds as the resting one.
    transform().SetLocalEuler({0, _restingHeading, 0});
}

void Bystander::OnSpeak(NDialogueSpeechCharactersRevealed& message)
{
    if (!_anim || message.characterId != _anim->characterId())
        return;
    // Every message moves the end: letters at 10.0 and 10.4 keep the hands going until 11.0.
    _talksUntil = Time::now() + pauseInSpeech;
    SetTalking(true);
}

void Bystander::SetTalking(bool isTalking)
{
    // Letters arrive often, but the animators hear of changes only.
    if (isTalking == _isTalking || !_anim)
        return;
    _isTalking = isTalking;
    _anim->SetState("isTalking", isTalking);
}

void Bystander::OnLateUpdate()
{
    if (_isTalking && Time::now() > _talksUntil)
        SetTalking(false);

    float turned = Damped(Math::DeltaAngle(_heading, WantedHeading()), turnTime, Time::delta());
    if (std::abs(turned) < 1e-3f)
        return;
    _heading += turned;
    transform().SetLocalEuler({0, _heading, 0});
}

float Bystander::WantedHeading() const
{
    // Stays in the question if nobody answers it, and is far beyond nearDistance, so the character
    // rests.
    static constexpr Vector3 nowhere{1e6f};

    Vector3 way = Messenger::Ask(QPlayerPosition{.position = nowhere}).position - transform().position();
    way.y = 0;
    float distance = glm::length(way);
    // Closer than 0.1 the direction is too uncertain to follow.
    if (distance > nearDistance || distance < 0.1f)
        return _restingHeading;
    float above = object().parent() ? object().parent()->transform().euler().y : 0;
    // With the hero at 90 degrees in the world and a parent at 30, the local heading is 60.
    return Math::ToEuler(Math::LookRotation(way)).y - above;
}
