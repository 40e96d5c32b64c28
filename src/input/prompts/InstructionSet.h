#pragma once

#include "engine/assets/Asset.h"
#include "text/localisation/LocalisedText.h"

#include <vector>

class SceneObject;

/// Tells the player how something is done.
struct NavigationInfo {
    int idNumber = 0;
    Ref<SceneObject> inputTemplate; // the picture of the control, if there is any
    LocalisedText title;
    LocalisedText description; // "<input Jump>" in it becomes the button of the device in hand
};

/// All instructions, which popups and hints know by their numbers.
class InstructionSet : public Asset {
public:
    /// None when there is no such number.
    const NavigationInfo* Find(int idNumber) const;

private:
    friend struct Description<InstructionSet>;

    std::vector<NavigationInfo> _dataByIdNumber;
};
