#include "core/save/Guid.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"

/// A cloth that swings when the hero walks through it, and is dirtier after the first three times. Code never asks for
/// it, so it has no header.
struct ClothDirt : HeroVolume<Saver> {
    void OnHeroEnter() override
    {
        constexpr float fromBehind = 70; // degrees between his way and the cloth's front, at most
        Vector3 way = transform().position() - HeroPosition();
        way.y = 0;
        bool comesFromBehind = Math::Angle(transform().forward(), way) <= fromBehind;
        _clothAnimator->SetTrigger(comesFromBehind ? "hitS" : "hitN");

        constexpr int dirtiest = 3;
        if (_dirtAmount < dirtiest)
            SetDirt(_dirtAmount + 1);
    }

    void SetDirt(int amount)
    {
        _dirtAmount = amount;
        _clothAnimator->SetInteger("dirtState", amount);
    }

    void Save(SaveData& data) override { data.SetInt("dirtAmount", _dirtAmount); }
    void Load(const SaveData& data) override { SetDirt(data.GetInt("dirtAmount")); }

    Ref<Animator> _clothAnimator;
    int _dirtAmount = 0;
};

COMPONENT(ClothDirt).base<Saver>().needs("clothAnimator", &ClothDirt::_clothAnimator);
