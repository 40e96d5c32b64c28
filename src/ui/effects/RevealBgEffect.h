#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "engine/tween/TweenSlot.h"

class Graphic;
class Material;

/// How painted backgrounds come and go: curves from 0 to 1, as long as it takes in seconds.
class RevealBgCurveSettings : public Asset {
public:
    const Curve& revealCurveIn() const { return _revealCurveIn; }
    const Curve& revealCurveOut() const { return _revealCurveOut; }

private:
    friend struct Description<RevealBgCurveSettings>;

    Curve _revealCurveIn;
    Curve _revealCurveOut;
};

/// Paints the blob behind a text, and its arrow, onto the screen and wipes them off again, in real time.
class RevealBgEffect : public Component {
public:
    RevealBgEffect();
    ~RevealBgEffect() override;

    /// While it is still moving, or with `doSkipFadeBg`, both jump to the end and call back at once. With
    /// `setRevealOnKill` whatever stops a later move brings it to its end, too.
    void ShowBg(float delay, Delegate<> callback = {}, bool doSkipFadeBg = false,
                bool setRevealOnKill = false);
    void HideBg(float delay, Delegate<> callback = {}, bool doSkipFadeBg = false);

    void Init() { HideWithNoTween(); }
    void ShowWithNoTween();
    void HideWithNoTween();
    /// Stops where it is, without calling back.
    void KillBgTween();

    bool isFading() const { return bool(_bgTween); }
    float revealDuration() const { return _revealDuration; }

    void OnCreate() override;
    void OnDisable() override;

private:
    friend struct Description<RevealBgEffect>;

    void Reveal(const Curve& curve, bool isHiding, float delay, Delegate<> callback, bool doSkipFadeBg);
    void SetReveal(float value);

    Ref<Graphic> _blobImage;
    Ref<Graphic> _arrowImage;
    Ref<RevealBgCurveSettings> _settings;
    bool _useCustomCurves = false; // the next two in place of the shared ones
    Curve _revealCurveIn;
    Curve _revealCurveOut;

    std::vector<std::unique_ptr<Material>> _materials; // of the two images
    TweenSlot _bgTween;
    float _endValue = 0;
    float _revealDuration = 0;
    bool _setRevealOnKill = false;
};
