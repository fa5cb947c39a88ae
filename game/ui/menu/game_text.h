#pragma once
#include "engine/engine.h"
#include "game/core/text_id.h"

class Text;

/// A text that names buttons by tags, such as "BUTTON:ROLL", and shows the pictures of whatever
/// the player has in hand.
class GameText : public Component {
public:
    TextId textId;  // the text with its tags; empty: the text component's own
    Ref<Text> text;
    int deviceType = 0, deviceClass = 0;  // that it was last drawn for
    bool done = false;

    void UpdateText(const std::string& s);
    /// After a change of the bindings.
    void Refresh();
    void waitForChange();
    /// Keyboard and mouse count as one.
    bool classStayedTheSame() const;

    void onStart() override;
    void onFrame() override;
};
