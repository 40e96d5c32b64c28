#pragma once

#include "engine/assets/Assets.h"
#include "engine/run/PerRun.h"

/// Settings that designers keep in one file: `struct TuneSettings : SettingsAssetSingleton<TuneSettings>`
/// with `static constexpr const char* assetPath`. Loaded at first use.
template <class T>
class SettingsAssetSingleton : public Asset {
public:
    /// None when the file is missing.
    static T* instance()
    {
        if (!*_instance) {
            *_instance = Assets::Load<T>(T::assetPath);
            if (*_instance)
                (*_instance)->Init();
        }
        return *_instance;
    }

    /// Loads it now rather than in the middle of the game.
    static void EnsureInitializing() { instance(); }

    bool hasInitialized() const { return _hasInitialized; }

    /// Runs once after loading, for tables made of the fields.
    virtual void Init() { _hasInitialized = true; }

private:
    static inline PerRun<Ref<T>> _instance;
    bool _hasInitialized = false;
};
