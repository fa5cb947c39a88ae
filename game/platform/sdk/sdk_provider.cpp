#include "game/platform/sdk/sdk_provider.h"

#include "engine/core/assets.h"
#include "engine/core/json.h"
#include "engine/java/java.h"
#include "game/platform/sdk/android/halvane_sdk_android_impl.h"
#include "game/platform/sdk/halvane_sdk_dummy_impl.h"
#include "game/platform/sdk/service_events.h"

namespace Halvane {

COMPONENT(SdkProvider, Component, CALLS(OnHvEvent))

namespace {

/// A phone has the service. So has a desktop for which settings/service.json names the service's
/// Java library, as seen from the program.
bool hasService() {
#ifdef __ANDROID__
    return true;
#else
    const Json settings = assets::readJson(assets::find("settings", "service"));
    const std::string library = settings["javaLibrary"].toText();
    if (library.empty()) return false;
    if (java::addLibrary(assets::programFolder() / library)) return true;
    logError("settings/service.json: the Java library ", library,
             java::isAvailable() ? " is missing" : " needs a build with a Java development kit");
    return false;
#endif
}

std::unique_ptr<SdkApi> chooseImplementation() {
    if (!hasService()) return std::make_unique<HalvaneSdkDummyImpl>();
    auto service = std::make_unique<HalvaneSdkAndroidImpl>();
#ifndef __ANDROID__
    // Nobody would ever sign in, and the start waits for that.
    if (!service->IsUsable()) return std::make_unique<HalvaneSdkDummyImpl>();
#endif
    return service;
}

}  // namespace

SdkApi& SdkProvider::GetSdk() {
    InitializeSdkImpl();
    return *sdkImpl;
}

void SdkProvider::InitializeSdkImpl() {
    const std::lock_guard lock(initializationLock);
    if (sdkImpl) return;
    sdkImpl = chooseImplementation();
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
    object().keepAcrossLoads();
    InitializeSdkImpl();
    HvLog::Log("SdkBridge my gameObject is ", object().name);
}

void SdkProvider::onFrame() {
    ResponseManager::DispatchResponseOnUiThread();
    HalvaneEventSenderImpl::DispatchEventsToGameApp();
}

void SdkProvider::OnHvEvent(const std::string& eventMessage) {
    HvLog::Log("SdkBridge OnHvEvent msg=", HalvaneEventSenderImpl::AddHalvaneEvent(eventMessage));
}

}  // namespace Halvane
