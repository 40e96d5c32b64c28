/*
 * Hands two settings on to the shaders as global values, a keyword and a number. The Get functions
 * return nothing; they read the setting and send it on. Reset changes only what the shaders see,
 * not the stored setting.
 */
#include "text/settings/Accessibility.h"

#include "engine/render/ShaderValues.h"
#include "text/settings/SettingsManager.h"

void ColorBlindController::SetColorBlindMode(bool val)
{
    ShaderValues::global().SetKeyword("COLORBLIND_MODE", val);
}

void ColorBlindController::GetColorContrast()
{
    if (SettingsManager::isInitialised())
        SetColorBlindMode(SettingsManager::useColorBlind);
}

void ColorBlindController::Reset()
{
    SetColorBlindMode(false);
}

void ColorContrastController::AdjustColorContrast(float val)
{
    ShaderValues::global().SetFloat("_Adjust_Color_Contrast", val);
}

void ColorContrastController::GetColorContrast()
{
    if (SettingsManager::isInitialised())
        AdjustColorContrast(SettingsManager::colorContrast);
}

void ColorContrastController::Reset()
{
    AdjustColorContrast(0);
}
