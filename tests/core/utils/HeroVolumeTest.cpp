/*
 * Moves a hero in and out of a trigger volume, switches either of them off and on, and destroys
 * him, checking each time that every entering is matched by one leaving. A duck stays in the
 * volume throughout and must not count.
 */
#include "core/utils/HeroVolume.h"
#include "engine/World.h"

struct Doormat : HeroVolume<> {
    int came = 0, left = 0;
    void OnHeroEnter() override { ++came; }
    void OnHeroExit() override { ++left; }
};

using HeroVolumeTest = World;

TEST_F(HeroVolumeTest, EachComingHasItsLeaving)
{
    auto& mat = SceneObject::Create("Mat").Add<Doormat>();
    mat.object().Add<BoxCollider>().SetTrigger(true);
    SceneObject &hero = SceneObject::Create("Hero"), &duck = SceneObject::Create("Duck");
    // The layer is all that tells the hero from the duck.
    hero.SetLayer(Layers::Named("Player"));
    for (SceneObject* each : {&hero, &duck})
        each->Add<SphereCollider>();

    int times = 0;
    auto expect = [&](bool isHere, const char* what) {
        Frames(2);
        // Counts arrivals. While he is here one leaving is still owed: at first came is 1 and left
        // 0, and after he goes both are 1.
        times += isHere;
        EXPECT_EQ(mat.isHeroHere(), isHere) << what;
        EXPECT_EQ(mat.came, times) << what;
        EXPECT_EQ(mat.left, times - isHere) << what;
    };
    expect(true, "he stands there");
    hero.transform().SetPosition({9, 0, 0});
    expect(false, "only the duck is left");
    hero.transform().SetPosition({0, 0, 0});
    expect(true, "he is back");
    hero.SetActive(false);
    expect(false, "he is switched off");
    hero.SetActive(true);
    expect(true, "and on");
    mat.object().SetActive(false);
    // He moves while the volume is already off, and his leaving must still be counted, once.
    hero.transform().SetPosition({9, 0, 0});
    expect(false, "the volume is switched off, and he goes");
    mat.object().SetActive(true);
    expect(false, "it is on again");
    hero.transform().SetPosition({0, 0, 0});
    expect(true, "he is back once more");
    DestroyNow(&hero);
    expect(false, "he is gone");
}
