#pragma once
#include "engine/engine.h"

class Text;

/// A line that the player types. One at a time hears the keyboard: the one that was activated last.
class TextField : public Component {
public:
    std::string text;
    Ref<Text> shown;  // the text with its caret
    int caret = 0;    // in characters, from the left

    static inline Ref<TextField> active;

    void Activate() { active = this; }
    bool isActivated() const { return active == this; }
    /// With the caret at its end.
    void SetText(std::string newText);

    void onFrame() override;
    void onStep() override;

private:
    void insert(const std::string& typed);
    void erase(int position);
    void show() const;
    float repeatTimer = 0;  // until a held key acts again
};
