#include "engine/app/application.h"
#include "game/core/mobile_setup.h"
#include "game/platform/halvane_save_game.h"

int main(int count, char** words) {
    int status = 0;
    const auto options = readOptions(count, words, status);
    if (!options) return status;
    Application application(*options);
    MobileSetup::FirstTimeInitialisation();
    status = application.run("_Setup_scene");
    HalvaneSaveGame::FinishPendingSlots(2);  // nothing that was played is lost
    return status;
}
