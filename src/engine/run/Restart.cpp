#include "engine/run/Restart.h"

#include "engine/object/Scene.h"
#include "engine/run/Files.h"
#include "engine/run/PerRun.h"

void Restart()
{
    Files::Path data = Files::persistentData(), content = Files::content();
    Scenes::Quit();
    PerRunBase::ResetAll();
    Files::SetPersistentData(data);
    Files::SetContent(content);
}
