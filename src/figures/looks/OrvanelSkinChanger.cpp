/*
 * Dresses a figure in skins and puts things into its hands. Skins are put together from the
 * settings, once with and once without the lantern, and rebuilt when a message says that the
 * settings changed. Carried things get a body in the carry slot, which is kept in _carried and
 * shown again later instead of being built anew. Both public paths call Initialize first, so the
 * skins exist before they are needed.
 */
#include "figures/looks/OrvanelSkinChanger.h"

#include "core/messages/StoryMessages.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"
#include "levels/scenery/FixedRotation.h"
#include "text/settings/SettingsManager.h"

COMPONENT(OrvanelSkinChanger)
    .needs("skeletonAnimation", &OrvanelSkinChanger::_skeletonAnimation)
    .field("carrySlot", &OrvanelSkinChanger::_carrySlot);

void OrvanelSkinChanger::Initialize()
{
    // The flag is raised on the first call, so later ones neither rebuild the skins nor add the
    // listener again.
    if (std::exchange(_skinsInitialized, true))
        return;
    UpdateDeluxeSkin();
    Messenger::AddPersistentListener<CUpdateDeluxeSkins, &OrvanelSkinChanger::UpdateDeluxeSkin>(this);
}

bool OrvanelSkinChanger::SetBaseSkin(const Skin* skin)
{
    if (skin)
        _skeletonAnimation->SetSkin(*skin);
    return skin;
}

void OrvanelSkinChanger::UpdateDeluxeSkin()
{
    // A skin that the skeleton does not have is left out, and the rest still applies.
    auto add = [&](Skin& skin, const char* name) {
        if (const Skin* chosen = _skeletonAnimation->FindSkin(name))
            skin.Add(*chosen);
    };
    _currentBaseSkin = Skin{Skeleton::defaultName, {}};
    add(_currentBaseSkin, SettingsManager::useMouthPipe ? "Mouth Pipe" : "Mouth Straw");
    add(_currentBaseSkin, SettingsManager::useHatFruit ? "Hat Deco Fruit" : "Hat Deco Flower");
    // Copied only after mouth and hat were added, so the lantern skin has the same ones. Changes
    // to the base skin below this line would not reach it.
    _currentLanternSkin = _currentBaseSkin;
    _currentLanternSkin.name = "Lantern Skin";
    add(_currentLanternSkin, "Lantern");
    // Puts the rebuilt skin on at once; _hasLantern keeps the lantern in place through a change of
    // settings.
    SetBaseSkin(_hasLantern ? &_currentLanternSkin : &_currentBaseSkin);
}

void OrvanelSkinChanger::SetLanternSkin(bool enabled)
{
    Initialize();
    _hasLantern = enabled;
    ShaderValues::global().SetKeyword("ORVANEL_HAS_LANTERN", enabled);
    SetBaseSkin(enabled ? &_currentLanternSkin : &_currentBaseSkin);
}

// ---- What he carries ----

void OrvanelSkinChanger::SetCarryItem(Sprite& sprite, const SceneObject* thing)
{
    Initialize();
    // The sprite alone is the key: a second call with the same sprite shows the first body,
    // whatever thing it brings. Entries whose body is empty are passed over and a new one is made.
    for (const Carried& each : _carried)
        if (each.sprite == &sprite && each.body)
            return ShowCarried(each.body);
    if (!_skeletonAnimation->FindSlot(_carrySlot))
        return;
    SceneObject& body = MakeBody(sprite, thing);
    _carried.push_back({&sprite, &body});
    ShowCarried(&body);
}

void OrvanelSkinChanger::ShowCarried(const SceneObject* body)
{
    // Shows one body and hides the others, so he carries one thing at a time. A null body hides
    // them all.
    for (const Carried& each : _carried)
        if (each.body)
            each.body->SetActive(each.body == body);
}

/// Leaves of a copy only what is seen.
static void StripToLooks(SceneObject& object)
{
    // Goes through a copy of the list, since destroying a component changes the original during
    // the loop.
    for (Component* each : std::vector(object.components()))
        if (!dynamic_cast<MeshRenderer*>(each) && !dynamic_cast<SpriteRenderer*>(each) &&
            !dynamic_cast<Light*>(each) && !dynamic_cast<Animator*>(each))
            DestroyNow(each);
    for (SceneObject* child : object.children())
        StripToLooks(*child);
}

SceneObject& OrvanelSkinChanger::MakeBody(Sprite& sprite, const SceneObject* thing) const
{
    SceneObject* slot = _skeletonAnimation->FindSlot(_carrySlot);
    // Without a mesh to copy, the sprite itself is held up as a flat picture.
    if (!thing || !thing->GetInChildren<MeshRenderer>(true)) {
        SceneObject& picture = SceneObject::Create(sprite.name(), slot);
        picture.Add<SpriteRenderer>().sprite = &sprite;
        picture.transform().SetLocalScale(Vector3(0.44f));
        picture.Add<FixedWorldRotation>().SetFixedAngle({15, 0, 0}); // as the camera looks down
        return picture;
    }
    SceneObject& body = thing->CopyAsleep(slot);
    // Done while the copy still sleeps, so that the parts taken off are gone before it is
    // awakened.
    StripToLooks(body);
    body.SetName("Carried " + thing->name());
    // He holds it by its grip; otherwise it stands on his hands.
    if (const SceneObject* grip = body.Find("Grip")) {
        // Undoes the grip's own turn and offset, which brings the grip to the slot's origin: an
        // unturned grip at (0, 1, 0) puts the body at (0, -1, 0). The values are local, so the
        // grip has to lie directly under the body.
        Quaternion turn = glm::inverse(grip->transform().localRotation());
        body.transform().SetLocalRotation(turn);
        body.transform().SetLocalPosition(turn * -grip->transform().localPosition());
    } else {
        body.transform().SetLocalRotation(Math::identity);
        body.transform().SetLocalPosition(Math::zero);
    }
    body.SetActive(true);
    body.Awaken();
    return body;
}
