#pragma once
#include "engine/engine.h"

class HurlPot;

/// The frog king, as those know him who throw things at him.
class FatFrogBoss : public Component {
public:
    /// He swallows what comes near.
    virtual bool IsSucking() const = 0;
    /// A bomb has reached his mouth.
    virtual void SuckUpBomb() = 0;
    /// A pot that he has thrown is gone.
    virtual void DestroyBomb(HurlPot& pot) = 0;
};
