#include "engine/app/application.h"
#include "game/places/game_scene_manager.h"
#include "game/platform/halvane_plugin_manager.h"
#include "game/platform/halvane_save_game.h"
#include "game/platform/mobile_setup.h"
#include "game/ui/title/setup_scene.h"

int main(int count, char** words) {
    int status = 0;
    const auto options = readOptions(count, words, status);
    if (!options) return status;
    Application application(*options);
    if (options->tools) spawn(templates::find("tools/tools"));
    // The start-up leads everywhere: also a level to try needs the player's settings and slots.
    const std::string wanted = application.wantedScene();
    const bool isThere = scenes::exists(wanted);
    if (isThere) {
        SetupScene::nextScene = wanted;
        Arrival::next.door = Arrival::anyDoor;
    }
    HalvanePluginManager::startAnew = GameSceneManager::ResetGameCompletelyForProfileChange;
    application.firstWork = MobileSetup::FirstTimeInitialisation;
    // Nothing that was played is lost.
    application.lastWork = [] { return HalvaneSaveGame::FinishPendingSlots(2); };
    return application.run(isThere || wanted.empty() ? "_Setup_scene" : wanted);
}
