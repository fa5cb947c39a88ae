#pragma once
#include "engine/engine.h"

class Text;

/// The bar that tells which buttons do what on the open page, with the pictures of the player's
/// device.
class ContextSensitiveMenu : public Component {
public:
    Ref<Text> text;
    int deviceType = 0;
    int deviceClass = 0;
    bool done = false;
    std::string contentString;
    int currentLanguage = 0;

    void UpdateText(std::string content);
    void Refresh() { updateText(); }
    void updateText();
    /// Keyboard and mouse count as one.
    bool classStayedTheSame() const;

    void onStart() override;
    void onFrame() override;
};
