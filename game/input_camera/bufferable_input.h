#pragma once
#include "engine/engine.h"

/// An action that can wait until it is allowed.
class BufferableInput : public Component {
public:
    bool buffered = false;

    void Buffer() { buffered = true; }
    virtual void ClearBuffer() { clearBuffer(); }
    void clearBuffer() { buffered = false; }
    bool IsBuffered() const { return buffered; }
};
