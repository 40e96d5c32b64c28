#pragma once

#include "engine/input/InputDevice.h"

#include <cstdint>
#include <vector>

/// A finger on the screen, from the frame in which it comes down to the one in which it has lifted.
struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Canceled };

    int id = 0; // 0 for the first finger down; free for another one in the frame after it lifted
    Phase phase = Phase::Began;
    Vector2 startPosition{0};
    Vector2 position{0};
    double startTime = 0; // real
};

/// Its controls are "touch0" to "touch9", and "primaryTouch", the finger that came down first, with its
/// "position" and "press" at the top as well.
class Touchscreen final : public InputDevice {
public:
    static constexpr int maximumTouches = 10;

    /// In the order in which they began.
    static const std::vector<Touch>& touches();

    // Fingers may have any number; those beyond the tenth are not felt.
    void PutDown(int64_t finger, Vector2 position); // or moves it
    void Lift(int64_t finger);

private:
    struct Slot {
        InputControl* position;
        InputControl* press;
        InputControl* tap;
        int64_t finger = 0;
        bool isTaken = false;
        int64_t liftedIn = -1; // frame
    };

    void FinishSetup() override;
    void OnWritten(InputControl& control) override;
    void OnNewFrame() override;

    Touch* Find(int id);
    void Press(int id);
    void Release(int id);
    void WritePrimary(std::string_view part, Vector2 value);

    std::vector<Slot> _slots;
    std::vector<Touch> _touches;
    int _primary = -1;
};
