#include "core/save/SaveData.h"

std::string SaveData::GetString(std::string_view id, std::string_view fallback) const
{
    return _data[id].AsText(fallback);
}

Vector3 SaveData::GetVector3(std::string_view id) const
{
    return ToVector3(_data[id]);
}

Quaternion SaveData::GetQuaternion(std::string_view id) const
{
    return ToQuaternion(_data[id]);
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
    Quaternion q(json.At(3).AsFloat(), json.At(0).AsFloat(), json.At(1).AsFloat(), json.At(2).AsFloat());
    float length = glm::length(q);
    return length > 1e-5f ? q / length : Math::identity;
}
