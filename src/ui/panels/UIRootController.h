#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "ui/panels/UIRoot.h"

/// The root of one UI, found as `T::instance()`: `class UIController : public
/// UIRootController<UIController>`.
template <class T, class Root = UIRoot>
class UIRootController : public SceneSingleton<T, Root> {
public:
    /// It stays over the unloading of scenes only when it is set up so.
    void Initialise() override
    {
        if (this->_setup == UIControllerSetupType::DontDestroyOnLoad)
            SceneSingleton<T, Root>::Initialise();
        Root::Initialise();
    }
};
