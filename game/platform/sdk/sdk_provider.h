#pragma once
#include <memory>
#include <mutex>
#include <thread>

#include "engine/engine.h"
#include "game/platform/sdk/sdk_api.h"

namespace Halvane {

/// Chooses the implementation of the service, once, and lets what the service has to say reach
/// the game once a frame. One lives from the first scene to the end of the program.
class SdkProvider : public Component {
public:
    static bool IsInitialized() { return bool(sdkImpl); }
    /// Makes the choice when nobody has yet. Any thread.
    static SdkApi& GetSdk();
    static std::thread::id GetMainThread() { return mainThread; }
    /// For tests and other platforms; before anything else asks for it.
    static void UseImplementation(std::unique_ptr<SdkApi> implementation);

    /// The device's side sends service events to this object by name.
    void OnHvEvent(const std::string& eventMessage);

    void onCreate() override;
    void onFrame() override;

private:
    static void InitializeSdkImpl();
    static inline Ref<SdkProvider> first;
    static inline std::mutex initializationLock;
    static inline std::unique_ptr<SdkApi> sdkImpl;
    static inline std::thread::id mainThread;
};

class SdkHolder {
public:
    static SdkApi& hvsdk() { return SdkProvider::GetSdk(); }
};

}  // namespace Halvane

class HvLog {
public:
    template <class... Values>
    static void Log(const Values&... message) {
        logInfo(message...);
    }
};
