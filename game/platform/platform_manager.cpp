#include "game/platform/platform_manager.h"

#include "game/platform/halvane_plugin_manager.h"

COMPONENT(PlatformManager, Component)

PlatformManager& PlatformManager::Instance() {
    if (!m_instance) m_instance = world().first<PlatformManager>(true);
    if (!m_instance) {
        SceneObject& object = createObject("PlatformManager");
        m_instance = &object.add<PlatformManager>();
        object.keepAcrossLoads();
    }
    return *m_instance;
}

void PlatformManager::onCreate() {
    logInfo("[BRQX] PlatfromManager Awake - About to call PlatformManager.Init();");
    Init();
}

bool HalvanePlatformInterface::InitializedAndReady() const {
    return HalvanePluginManager::InitializedAndReady();
}
void HalvanePlatformInterface::Init() { HalvanePluginManager::Init(); }
void HalvanePlatformInterface::Update() { HalvanePluginManager::OnUpdate(); }
