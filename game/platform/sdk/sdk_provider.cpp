#include "game/platform/sdk/sdk_provider.h"

#include "game/platform/sdk/halvane_sdk_dummy_impl.h"
#include "game/platform/sdk/service_events.h"

namespace Halvane {

COMPONENT(SdkProvider, Component, CALLS(OnHvEvent))

SdkApi& SdkProvider::GetSdk() {
    InitializeSdkImpl();
    return *sdkImpl;
}

void SdkProvider::InitializeSdkImpl() {
    const std::lock_guard lock(initializationLock);
    if (sdkImpl) return;
    sdkImpl = std::make_unique<HalvaneSdkDummyImpl>();
    sdkImpl->SetupCrashReporter();
}

void SdkProvider::UseImplementation(std::unique_ptr<SdkApi> implementation) {
    const std::lock_guard lock(initializationLock);
    sdkImpl = std::move(implementation);
}

void SdkProvider::onCreate() {
    // The first scene comes again after a change of profile; the provider from the first time
    // has lived on.
    if (first) return object().destroy();
    first = this;
    mainThread = std::this_thread::get_id();
    InitializeSdkImpl();
    HvLog::Log("SdkBridge my gameObject is ", object().name);
    object().keepAcrossLoads();
}

void SdkProvider::onFrame() {
    ResponseManager::DispatchResponseOnUiThread();
    HalvaneEventSenderImpl::DispatchEventsToGameApp();
}

void SdkProvider::OnHvEvent(const std::string& eventMessage) {
    HvLog::Log("SdkBridge OnHvEvent msg=", HalvaneEventSenderImpl::AddHalvaneEvent(eventMessage));
}

}  // namespace Halvane
