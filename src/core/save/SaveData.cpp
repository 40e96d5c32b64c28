/*
 * Gives typed access to one JSON record. Each getter hands Read a test for its type, and Read
 * passes on a sound value or reports the damage and gives none, which the conversion turns into
 * the fallback. Writing goes through Set, where CanSet of the derived class decides whether the
 * value is stored or silently dropped.
 */
#include "core/save/SaveData.h"

#include "core/save/PersistentDataManager.h"

#include <algorithm>
#include <cmath>

// Only a damaged save tells of more. What is counted on from there, or put there, does no harm.
static constexpr double highestCount = 1e9;
static constexpr double worldEdge = 1e5;

Json SaveData::Read(std::string_view id, bool (*isSound)(const Json&)) const
{
    Json value = _data[id];
    // A missing value is passed on as none without a report, since a record needn't have every
    // key.
    if (!value || isSound(value))
        return value;
    PersistentDataManager::ReportDamage("\"" + std::string(id) + "\" can't be " +
                                        value.ToText(0).substr(0, 40));
    return {};
}

std::string SaveData::GetString(std::string_view id, std::string_view fallback) const
{
    return Read(id, [](const Json& value) { return value.isText(); }).AsText(fallback);
}

int SaveData::GetInt(std::string_view id, int fallback) const
{
    return Read(id,
                [](const Json& value) {
                    // The limit is tested before the conversion, and 1e9 still fits a 32-bit int.
                    // A stored 3e9 wouldn't, so it is reported and gives the fallback.
                    return value.isNumber() && std::abs(value.AsDouble()) <= highestCount;
                })
        .AsInt(fallback);
}

float SaveData::GetFloat(std::string_view id, float fallback) const
{
    return Read(id, [](const Json& value) { return value.isNumber(); }).AsFloat(fallback);
}

bool SaveData::GetBool(std::string_view id, bool fallback) const
{
    return Read(id, [](const Json& value) { return value.kind() == Json::Kind::Boolean; }).AsBool(fallback);
}

template <size_t count>
static bool AreNumbers(const Json& value)
{
    // For a place, [1, 2] fails by its count and [1, 2, 200000] by its last number, which is
    // beyond 1e5. One bad number makes the whole value unusable.
    return value.size() == count &&
           std::all_of(value.items().begin(), value.items().end(), [](const Json& each) {
               return each.isNumber() && std::abs(each.AsDouble()) <= worldEdge;
           });
}

bool SaveData::IsPlace(const Json& json)
{
    return AreNumbers<3>(json);
}

Vector3 SaveData::GetVector3(std::string_view id, Vector3 fallback) const
{
    Json value = Read(id, IsPlace);
    // ToVector3 would make zeros of a missing value, so the fallback has to be chosen here.
    return value ? ToVector3(value) : fallback;
}

Quaternion SaveData::GetQuaternion(std::string_view id) const
{
    return ToQuaternion(Read(id, AreNumbers<4>));
}

void SaveData::Set(std::string_view id, Json value)
{
    if (CanSet(id))
        _data.Set(id, std::move(value));
}

Json SaveData::ToJson(Vector3 v)
{
    return Json::Array({v.x, v.y, v.z});
}

Json SaveData::ToJson(Quaternion q)
{
    return Json::Array({q.x, q.y, q.z, q.w});
}

Vector3 SaveData::ToVector3(const Json& json)
{
    return {json.At(0).AsFloat(), json.At(1).AsFloat(), json.At(2).AsFloat()};
}

Quaternion SaveData::ToQuaternion(const Json& json)
{
    // The record has w last, while the constructor takes it first: [0, 0, 0, 1] is the identity.
    Quaternion q(json.At(3).AsFloat(), json.At(0).AsFloat(), json.At(1).AsFloat(), json.At(2).AsFloat());
    float length = glm::length(q);
    // Brings the length back to 1, so [0, 0, 0, 2] is the identity too. A missing rotation reads
    // as four zeros, and the test keeps it from being divided by zero.
    return length > 1e-5f ? q / length : Math::identity;
}
