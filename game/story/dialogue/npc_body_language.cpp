/*
 * Steps a speaker through two lists, one of cameras and one of animator triggers, by an entry a
 * call. A camera goes live with priority 100 and is put back with 0, so the one shown before has
 * to be lowered when the next is raised. A camera's step also moves on the focus list that sits on
 * the same object.
 */
#include "game/story/dialogue/npc_body_language.h"

#include "engine/animation/animator.h"
#include "engine/core/characters.h"
#include "engine/render/virtual_camera.h"
#include "game/actors/player_global.h"
#include "game/input_camera/picture/dof_focus_list.h"
#include "game/story/dialogue/npc_ik_control.h"

COMPONENT(NPCCameraControl, Component, FIELDS(camList, playerForcePos) CALLS(NextCamera, Reset))
COMPONENT(NPCAnimator, Component,
          FIELDS(anim, animationList, ikControl, single) CALLS(NextAnimation))

// --- NPCCameraControl

void NPCCameraControl::show(std::size_t camera, bool live) const {
    constexpr int aboveAll = 100;
    if (camera >= camList.size() || !camList[camera]) return;
    camList[camera]->priority = live ? aboveAll : 0;
}

void NPCCameraControl::NextCamera() {
    const auto isOff = [this] {
        const Ref<VirtualCamera>& camera = camList[currentIndex];
        return camera && !camera->object().isOnInScene();
    };
    // The entry just before this place is the one shown last, even if the loop now passes over
    // some. With entry 1 off, the second call starts at 1, lowers 0 and shows 2; the third starts
    // at 3 and lowers 2.
    const std::size_t last = currentIndex;
    while (currentIndex < camList.size() && isOff()) ++currentIndex;
    // Past the end nothing is lowered, so the last camera stays live until Reset.
    if (currentIndex >= camList.size()) return;
    if (const Ref<PlayerGlobal>& player = PlayerGlobal::instance; player && playerForcePos) {
        player->SetPosition(playerForcePos->position());
        player->SetRotation(playerForcePos->rotation());
    }
    if (last > 0) show(last - 1, false);
    show(currentIndex, true);
    if (const Ref<VirtualCamera>& camera = camList[currentIndex]) {
        if (auto* animator = camera->object().get<Animator>()) animator->setTrigger("play");
        logInfo("NEXT CAM: ", camera->object().name, "index: ", int(currentIndex));
    }
    ++currentIndex;
    if (auto* list = object().get<DofFocusList>()) list->NextDofFocus();
}

void NPCCameraControl::Reset() {
    logInfo("Reset NPCCameraControl");
    currentIndex = 0;
    for (std::size_t i = 0; i < camList.size(); ++i) show(i, false);
}

// --- NPCAnimator

void NPCAnimator::NextAnimation() {
    if (!anim || index >= animationList.size()) return;
    const std::string& name = animationList[index];
    logInfo("PLAY: ", name);
    if (ikControl) ikControl->on = characters::upper(name) == "IDLE";
    anim->setTrigger(name);
    if (!single) ++index;
}
