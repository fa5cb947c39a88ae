#pragma once
#include "engine/engine.h"

/// The one place through which the game touches the effects over the whole picture. It sits on the
/// camera's object, beside the effects.
class PostprocessingControl : public Component {
public:
    static inline Ref<PostprocessingControl> instance;

    void SetAAState(bool on);
    bool GetAAState() const;
    void SetAOState(bool on);
    bool GetAOState() const;
    /// Depth of field stays off.
    void SetDofState(bool /*on*/) {}
    bool GetDofState() const;
    void SetChromatic(bool on);
    /// Switches it off, whatever the value.
    void SetChromaticValue(float /*value*/) { SetChromatic(false); }

    void onCreate() override;
};
