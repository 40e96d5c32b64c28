/*
 * Answers the query for the editor's spawn point with itself, and turns its position into text and
 * back.
 */
#include "levels/doors/LevelEditorSpawnPoint.h"

#include "core/levels/LevelStart.h"
#include "engine/object/Describe.h"

#include <iomanip>
#include <sstream>

COMPONENT(LevelEditorSpawnPoint);

void LevelEditorSpawnPoint::OnCreate()
{
    Messenger::AddListener<QGetEditorSpawnPoint, &LevelEditorSpawnPoint::OnGetEditorSpawnPoint>(this);
}

void LevelEditorSpawnPoint::OnGetEditorSpawnPoint(QGetEditorSpawnPoint& query)
{
    query.result = this;
}

std::string LevelEditorSpawnPoint::parsePosition() const
{
    Vector3 place = transform().position();
    std::ostringstream text;
    // Another locale could write a decimal comma, which would mix with the commas between the
    // numbers. Nine digits bring a float back exactly.
    text.imbue(std::locale::classic());
    text << std::setprecision(9) << place.x << ", " << place.y << ", " << place.z;
    return text.str();
}

void LevelEditorSpawnPoint::SetParsePosition(const std::string& position)
{
    std::istringstream text(position);
    text.imbue(std::locale::classic());
    Vector3 place;
    char comma[2]{};
    text >> place.x >> comma[0] >> place.y >> comma[1] >> place.z;
    // "1, 2, 3" with spaces after it is taken; "1, 2" or "1, 2, 3 x" leaves the place as it was.
    if (text && comma[0] == ',' && comma[1] == ',' && (text >> std::ws).eof())
        transform().SetPosition(place);
}
