#pragma once

#include "engine/assets/Asset.h"
#include "engine/json/Json.h"
#include "text/localisation/LocalisedText.h"

#include <vector>

class CopyMap;
class FieldReader;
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
    static constexpr const char* assetPath = "settings/Instructions";

    /// None when there is no such number.
    const NavigationInfo* Find(int idNumber) const;

private:
    friend struct Description<InstructionSet>;

    std::vector<NavigationInfo> _dataByIdNumber;
};

/// The number by which content names an instruction. `check` reports those that nobody has written.
struct InstructionNumber {
    int value = -1;
    operator int() const { return value; }

    static bool IsKnown(int number);
};

namespace Value {
template <class T>
struct Kind;

template <>
struct Kind<InstructionNumber> {
    static constexpr const char* form = "number of an instruction";
    static void Read(const Json& json, InstructionNumber& value, FieldReader& reader);
    static Json Write(InstructionNumber value) { return value.value; }
    static void Copy(InstructionNumber from, InstructionNumber& to, const CopyMap&) { to = from; }
};
} // namespace Value
