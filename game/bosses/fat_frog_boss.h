#pragma once
#include "engine/engine.h"

/// The frog king, as those know him who throw things at him.
class FatFrogBoss : public Component {
public:
    /// He swallows what comes near.
    virtual bool IsSucking() const = 0;
    /// A bomb has reached his mouth.
    virtual void SuckUpBomb() = 0;
};
