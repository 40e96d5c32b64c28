/*
 * Declares buttons that add a label, a level or a replaceable callback to StandardButton, which
 * does all the work of input, locking and looks. Their references are filled through the
 * descriptions in the source file.
 */
#pragma once

#include "ui/buttons/StandardButton.h"

#include <string>

class Label;
class LevelSettings;
class RicherTextfield;

/// Loads a level.
class LevelButton : public StandardButton {
public:
    void Initialise() override;

private:
    friend struct Description<LevelButton>;

    Ref<LevelSettings> _levelSettings;
    Ref<Label> _textfield;
};

class TextButton : public StandardButton {
public:
    const std::string& text() const;
    void SetText(const std::string& text);

private:
    friend struct Description<TextButton>;

    Ref<Label> _txtLabel;
};

/// With a text that can be revealed.
class RicherTextButton : public StandardButton {
public:
    RicherTextfield* textfield() const { return _txtLabel; }
    const std::string& text() const;
    void SetText(const std::string& text);

private:
    friend struct Description<RicherTextButton>;

    Ref<RicherTextfield> _txtLabel;
};

/// An entry of a list that is made at run time.
class SaveStateButton : public StandardButton {
public:
    // Run by the handler that Initialise adds to onClickDirect, so at the end of the frame of the
    // click.
    Delegate<> onClick;

    // Replaces the former callback; for several listeners use onClickDirect.
    void SetOnClick(Delegate<> callback) { onClick = std::move(callback); }
    void SetText(const std::string& text);

    void Initialise() override;

private:
    friend struct Description<SaveStateButton>;

    Ref<Label> _textfield;
};
