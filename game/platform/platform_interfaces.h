#pragma once
#include <string>

/// What the game asks of the platform it runs on.
class PlatformInterface {
public:
    virtual ~PlatformInterface() = default;
    virtual bool InitializedAndReady() const = 0;  // and there is a player
    virtual void Init() = 0;
    virtual void Update() = 0;  // once a frame
    virtual std::string GetUserID() const = 0;
    virtual std::string GetUserName() const = 0;
};

/// A platform that is always ready and has nothing to do.
class StubPlatformInterface : public PlatformInterface {
public:
    bool InitializedAndReady() const override { return true; }
    void Init() override {}
    void Update() override {}
    std::string GetUserID() const override { return ""; }
    std::string GetUserName() const override { return ""; }
};

/// The games service.
class HalvanePlatformInterface : public PlatformInterface {
public:
    bool InitializedAndReady() const override;
    void Init() override;
    void Update() override;
    std::string GetUserID() const override { return ""; }
    std::string GetUserName() const override { return ""; }
};
