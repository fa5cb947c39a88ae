#pragma once
#include <memory>

#include "engine/engine.h"
#include "game/platform/platform_interfaces.h"

/// Drives the platform's work in the background, from start-up to the end, in every scene.
class PlatformManager : public Component {
public:
    static inline Ref<PlatformManager> m_instance;

    std::unique_ptr<PlatformInterface> m_platformInterface =
        std::make_unique<HalvanePlatformInterface>();

    /// Made when it is first asked for.
    static PlatformManager& Instance();

    bool InitializedAndReady() const { return m_platformInterface->InitializedAndReady(); }
    void Init() { m_platformInterface->Init(); }
    std::string GetUserID() const { return m_platformInterface->GetUserID(); }
    std::string GetUserName() const { return m_platformInterface->GetUserName(); }

    void onCreate() override;
    void onFrame() override { m_platformInterface->Update(); }
};
