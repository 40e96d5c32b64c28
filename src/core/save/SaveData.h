#pragma once

#include "engine/json/Json.h"
#include "engine/math/Math.h"

#include <string>
#include <string_view>

/// The typed record that a saving object writes and a loading one reads, over one object of the save tree.
/// What is missing or damaged reads as 0, false, no text, the zero vector or the identity; damage is told.
class SaveData {
public:
    virtual ~SaveData() = default;

    const Json& data() const { return _data; }
    bool hasAny() const { return _data.size() > 0; }
    bool HasKey(std::string_view id) const { return _data.Has(id); }

    std::string GetString(std::string_view id, std::string_view fallback = "") const;
    Json GetJsonNode(std::string_view id) const { return _data[id]; }
    int GetInt(std::string_view id, int fallback = 0) const;
    float GetFloat(std::string_view id, float fallback = 0) const;
    bool GetBool(std::string_view id, bool fallback = false) const;
    Vector3 GetVector3(std::string_view id, Vector3 fallback = Math::zero) const;
    Quaternion GetQuaternion(std::string_view id) const;

    void SetString(std::string_view id, std::string data) { Set(id, std::move(data)); }
    void SetJsonNode(std::string_view id, Json data) { Set(id, std::move(data)); }
    void SetInt(std::string_view id, int data) { Set(id, data); }
    void SetFloat(std::string_view id, float data) { Set(id, data); }
    void SetBool(std::string_view id, bool data) { Set(id, data); }
    void SetVector3(std::string_view id, Vector3 data) { Set(id, ToJson(data)); }
    void SetQuaternion(std::string_view id, Quaternion data) { Set(id, ToJson(data)); }

    // The forms that vectors and rotations have everywhere in a save.
    static Json ToJson(Vector3 vector);
    static Json ToJson(Quaternion rotation);
    static Vector3 ToVector3(const Json& json);
    static bool IsPlace(const Json& json); // three numbers, and within the world
    static Quaternion ToQuaternion(const Json& json);

protected:
    /// Works on the given object itself, or on a new one when it is none.
    explicit SaveData(Json data) : _data(data.isObject() ? std::move(data) : Json::Object()) {}

    virtual bool CanSet(std::string_view id) const = 0;

private:
    /// The value there; none, and a report of damage, when it isn't as it should be.
    Json Read(std::string_view id, bool (*isSound)(const Json&)) const;
    void Set(std::string_view id, Json value);

    Json _data;
};

class JSONSaveData : public SaveData {
public:
    explicit JSONSaveData(Json data = {}) : SaveData(std::move(data)) {}

protected:
    bool CanSet(std::string_view) const override { return true; }
};

/// Keeps the first value that is written for a key.
class CollisionSafeJSONSaveData : public JSONSaveData {
protected:
    bool CanSet(std::string_view id) const override { return !HasKey(id); }
};

/// Ignores what is written, so that loading can't change the save tree.
class ImmutableJSONSaveData : public JSONSaveData {
public:
    using JSONSaveData::JSONSaveData;

protected:
    bool CanSet(std::string_view) const override { return false; }
};
