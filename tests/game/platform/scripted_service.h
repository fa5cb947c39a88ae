/*
 * Plays the games service for tests and builds the world they run in. A request is noted, queued
 * as a closure and answered in the order asked, at once or when the test says so. Its outcome is
 * settled at answer time: a scripted failure comes first, then a conflict with the other device's
 * copy, then the slots in memory. Changes of player take another way: they enter the event queue
 * as JSON and reach the game when events are dispatched. The world resets static state of the game
 * before a test begins.
 */
#pragma once
#include <deque>
#include <map>

#include "game/core/game_save.h"
#include "game/core/platform_save_game.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/sdk/halvane_sdk_dummy_impl.h"
#include "game/platform/sdk/sdk_provider.h"
#include "game/platform/sdk/service_events.h"
#include "tests/game/core/memory_store.h"

/// A games service in the test's hands: it keeps slots in memory, and answers late, badly or with
/// the copies of another device.
class ScriptedService : public Halvane::HalvaneSdkDummyImpl {
public:
    using Cloud = HalvaneCloudSave;
    using Status = Cloud::CloudSaveStatus;

    std::map<std::string, Bytes> slots;
    std::map<std::string, Bytes> otherDevice;  // in conflict with the slot until resolved
    // The key is the exact text ask() notes down, so reading and saving the same slot fail
    // separately. An entry is not used up: the request keeps failing until the test removes it.
    std::map<std::string, Status> failures;    // by request: "read SLOT1"
    std::vector<std::string> asked;            // every request but listings
    std::vector<std::pair<std::string, std::string>> progress;  // events by name, with their JSON
    bool isSlow = false;                                        // answers only when told

    void answer() {
        // The queue is swapped out before the first answer runs, so a request made meanwhile goes
        // into a fresh queue and does not disturb this loop.
        for (auto ready = std::exchange(waiting, {}); const auto& one : ready) one();
    }
    // Whole requests are compared: "read SLOT1" is counted, "read" alone finds nothing.
    int count(std::string_view request) const {
        return int(std::count(asked.begin(), asked.end(), request));
    }

    /// As the device's side reports it: who plays now, and who did before.
    static void report(const std::string& player, const std::string& before,
                       const std::string& language = "en") {
        // An empty id means nobody, yet the profile is still written, with an empty playerId.
        const auto profile = [&](const std::string& id) {
            Json json, locale;
            locale.set("language", language);
            json.set("playerId", id);
            json.set("locale", locale);
            return json;
        };
        Json state, event;
        state.set("currentProfile", profile(player));
        state.set("previousProfile", profile(before));
        event.set("eventId", "onUserStateChange");
        // The state travels as text: eventMsg is a string that holds JSON, not a nested object,
        // hence the second dump.
        event.set("eventMsg", state.dump());
        Halvane::HalvaneEventSenderImpl::AddHalvaneEvent(event.dump());
    }

    // --- The service's side
    void OnEventReceiverRegistered() override {}  // signing in is the test's business
    void SendCLEvent(const std::string& name, const std::string& json) override {
        progress.emplace_back(name, json);
    }
    Halvane::SdkTask<Cloud::ReadSlotResult> ReadSlot(const std::string& id) override {
        return ask<Cloud::ReadSlotResult>("read " + id, [this, id](auto& result) {
            // The conflict goes first, so a slot that is empty here still reports the other
            // device's copy. Looking up an unknown id leaves an empty entry behind, which does no
            // harm because empty counts as unknown.
            if (addConflict(id, slots[id], result)) return;
            if (slots[id].empty())
                result.status = Status::ErrorUnknownSlotId;
            else
                result.slotInfo.data = slots[id];
        });
    }
    Halvane::SdkTask<Cloud::SaveSlotResult> SaveSlot(const std::string& id,
                                                     Cloud::SlotInfo info) override {
        // Copied out now, because a late answer runs when info is long gone.
        const Bytes bytes = info.data.value();
        return ask<Cloud::SaveSlotResult>("save " + id, [this, id, bytes](auto& result) {
            // In a conflict the slot keeps its old bytes, and the new ones wait in deviceCopies
            // for ResolveConflict.
            if (!addConflict(id, bytes, result)) slots[id] = bytes;
        });
    }
    Halvane::SdkTask<Cloud::DeleteSlotResult> DeleteSlot(const std::string& id) override {
        // A pending conflict outlives the slot: a read after the delete still answers
        // SlotConflict.
        return ask<Cloud::DeleteSlotResult>("delete " + id, [this, id](auto&) { slots.erase(id); });
    }
    Halvane::SdkTask<Cloud::ResolveConflictResult> ResolveConflict(
        const std::string& id, Cloud::CloudSaveResolution resolution) override {
        const bool remote = resolution == Cloud::CloudSaveResolution::KeepRemote;
        return ask<Cloud::ResolveConflictResult>(
            text::join("keep ", remote ? "remote " : "local ", id), [this, id, remote](auto&) {
                // If {2} was being saved while the other device held {3}, keeping remote stores
                // {3} and keeping local stores {2}. Erasing the other copy ends the conflict, so
                // the next read or save goes through.
                if (remote) slots[id] = otherDevice[id];
                if (!remote) slots[id] = deviceCopies[id];
                otherDevice.erase(id);
            });
    }
    Halvane::SdkTask<Cloud::GetSlotIdsResult> GetSlotIds() override {
        Halvane::SdkTask<Cloud::GetSlotIdsResult> task;
        // Listings are complete at once even when isSlow is set, and they name both ids whether or
        // not the slots hold anything.
        task.Complete({Status::Ok, std::vector<std::string>{"SLOT1", "CONFIG"}});
        return task;
    }

private:
    template <class Result, class Work>
    Halvane::SdkTask<Result> ask(const std::string& request, Work work) {
        // Noted when asked, not when answered, so count() also sees requests that wait or fail.
        asked.push_back(request);
        Halvane::SdkTask<Result> task;
        // The caller and this closure hold copies of one task, so completing this one has to show
        // in the other.
        waiting.push_back([this, request, task, work] {
            Result result;
            // Looked up when answering, so a test can still script the failure of a request that
            // is waiting. The work is skipped then, and the slots stay as they were.
            if (const auto failure = failures.find(request); failure != failures.end())
                result.status = failure->second;
            else
                work(result);
            task.Complete(std::move(result));
        });
        // Also releases what was left waiting if isSlow has been turned off since, older requests
        // first.
        if (!isSlow) answer();
        return task;
    }
    template <class Result>
    bool addConflict(const std::string& id, const Bytes& local, Result& result) {
        if (!otherDevice.contains(id)) return false;
        deviceCopies[id] = local;
        result.status = Status::SlotConflict;
        result.conflictResolution.emplace();
        result.conflictResolution->local.data = local;
        result.conflictResolution->remote.data = otherDevice[id];
        return true;
    }

    // The bytes this device last brought into a conflict, by slot; ResolveConflict takes them when
    // local is kept.
    std::map<std::string, Bytes> deviceCopies;
    std::deque<std::function<void()>> waiting;
};

/// A world in which the scripted service is the one of the game, and nothing is left of the runs
/// before.
class ServiceWorld {
public:
    ServiceWorld() {
        data::setFolder(folder.path);
        auto made = std::make_unique<ScriptedService>();
        // Taken before the provider becomes the owner; the pointer is good only while the provider
        // keeps this implementation.
        service = made.get();
        Halvane::SdkProvider::UseImplementation(std::move(made));
        forgetEvents();
        PlatformSaveGame::m_interface.reset();
        // These statics outlive a world, so a player signed in by one test would still be there in
        // the next.
        HalvanePluginManager::isInitialized = HalvanePluginManager::hasProfile = false;
        HalvaneSaveGame::Uninitialize();
        // Lets a change of player run the scene manager's reset, which tests recognise by
        // IsChangingProfile.
        HalvanePluginManager::startAnew = GameSceneManager::ResetGameCompletelyForProfileChange;
        GameSceneManager::IsChangingProfile = false;
        // Made last, so that its objects come up after the resets above.
        world = std::make_unique<TestWorld>();
    }
    ~ServiceWorld() {
        // The world goes first, while its objects still have a service to talk to.
        world.reset();
        HalvaneSaveGame::Uninitialize();
        Halvane::SdkProvider::UseImplementation(nullptr);
    }

    TemporaryFolder folder;
    ScriptedService* service;
    std::unique_ptr<TestWorld> world;

private:
    /// Of the test before.
    static void forgetEvents() {
        // Takes queued events and does nothing with them, so that they do not reach the receiver
        // of the next test.
        struct Deaf : Halvane::HalvaneEventReceiver {
            void OnHalvaneUIVisible() override {}
            void OnHalvaneUIHidden() override {}
            void OnUserStateChange(const Halvane::HalvaneSdk::HalvaneSdkState&) override {}
        };
        Halvane::Event::RegisterEventReceiver(std::make_shared<Deaf>());
        Halvane::HalvaneEventSenderImpl::DispatchEventsToGameApp();
        Halvane::Event::RegisterEventReceiver(nullptr);
    }
};
