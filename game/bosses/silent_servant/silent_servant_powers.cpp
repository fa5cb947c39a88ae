// The player's own powers in the silent servant's hands: hookshot, bombs and fire.
#include "engine/physics/body.h"
#include "engine/physics/collision.h"
#include "engine/render/line_renderer.h"
#include "engine/render/particle_system.h"
#include "game/actors/damageable.h"
#include "game/actors/game_tools.h"
#include "game/actors/player_global.h"
#include "game/ai/character_move_root_anim.h"
#include "game/ai/game_node.h"
#include "game/bosses/silent_servant/ai_silent_servant.h"
#include "game/bosses/silent_servant/silent_fireball.h"
#include "game/core/spawn_part.h"
#include "game/input_camera/screen_shake.h"

// --- The hookshot: he pulls himself from post to post

void AI_SilentServant::choosePost() {
    constexpr float searchAngle = 90, farthest = 100;
    // With all powers he takes the second nearest post, since the nearest is as a rule the one he
    // is at. With fewer than two the former target stays.
    if (hasAllPowers) {
        const Vec3 here = object().position();
        std::vector<Ref<SceneObject>> posts = hookshotPosts;
        // Must come before the sort, which asks each post for its position.
        std::erase_if(posts, [](const Ref<SceneObject>& one) { return !one; });
        std::ranges::sort(posts, {}, [&](const Ref<SceneObject>& one) {
            return distance(one->position(), here);
        });
        if (posts.size() < 2) return logInfo("Pink - failed to find hookshotpost");
        targetHookshotPost = posts[1];
        logInfo("Pink: ", targetHookshotPost->name);
        return;
    }
    const Damageable* towardsPlayer =
        GameTools::GetHomingObject(object().position() + axis::up, unit(flat(toPlayer())),
                                   homingLayer, searchAngle, farthest, 0, nullptr);
    // One beyond his arena would hold him at its edge for good.
    const bool isHis = std::ranges::any_of(hookshotPosts, [&](const Ref<SceneObject>& one) {
        return towardsPlayer && one == &towardsPlayer->object();
    });
    logInfo(isHis ? "HOMING WORKED" : "HOMING FAILED");
    if (isHis)
        targetHookshotPost = &towardsPlayer->object();
    else if (hookIndex < hookshotPosts.size())
        targetHookshotPost = hookshotPosts[hookIndex];
    // Moves on even when the search found a post. With four posts it goes 0, 1, 2, 3 and back to
    // 0; with none it stays 0.
    if (++hookIndex >= hookshotPosts.size()) hookIndex = 0;
}

Vec3 AI_SilentServant::hookshotTarget() const {
    constexpr float aboveGround = 3;
    // Without a post he aims above his own place. On level ground that is 3 units away, within the
    // arrival distance of pull(), so the pull ends at its first step.
    const Vec3 post = targetHookshotPost ? targetHookshotPost->position() : object().position();
    return {post.x, (midPos ? midPos->position().y : post.y) + aboveGround, post.z};
}

void AI_SilentServant::showChain(float length) {
    const Vec3 hand = bombSpawnTransform->position();
    chain->setEnabled(true);
    // The far end slides from the hand to the target as length goes from 0 to 1, while the near
    // end stays in the hand.
    chain->points = {blend(hand, hookshotTarget(), length), hand};
}

Move AI_SilentServant::aimHookshot() {
    constexpr float turning = 5, seconds = 0.2f;
    choosePost();
    animLocked = true;
    // Counted from the aiming, not from the landing; pull() raises it to 14 if he has all powers.
    hookshotCooldown = 8;
    trigger("hookshot");
    standAndTurn(false);
    sound("ServantReleaseHookshotSpecial");
    const Vec3 way = hookshotTarget() - object().position();
    float aim = 1.5f;
    const auto turn = [&] {
        countDown(aim, Clock::stepTime);
        slowDown();
        if (aim > 0) movement->UpdateRotation(turning * Clock::stepTime * aim, -unit(way), 180);
    };
    co_await clip("Anim_StartDash", turn);
    // The chain flies for 0.2 seconds however far the post is, and he goes on turning meanwhile.
    // It stays visible into the pull, until arrive() hides it.
    for (float thrown = 0; thrown < 1;) {
        co_await nextStep;
        turn();
        thrown += Clock::stepTime / seconds;
        if (thrown >= 1) sound("ServantHookshotConnect");
        showChain(thrown);
    }
    co_await nextStep;
    turn();
    sound("ServantHookshotDash");
    trigger("hookshot_fire");
    SetState(PullToPost);
}

Move AI_SilentServant::pull() {
    constexpr float turning = 5, arrived = 8;
    constexpr float longest = 4;  // seconds, more than any way takes; then something holds him
    if (invisibleWalls) invisibleWalls->setOn(false);
    if (hasAllPowers) hookshotCooldown = 14;
    standAndTurn(false);
    dashStart = object().position();
    for (float left = longest;;) {
        co_await nextStep;
        countDown(left, Clock::stepTime);
        const Vec3 way = hookshotTarget() - object().position();
        // The way includes the 3 units of height, so on level ground he stops about 7.4 units from
        // the post. At dashSpeed 10 the four seconds allow for 40 units.
        if (length(way) < arrived || left <= 0) break;
        // By his velocity, so that he strikes whom he meets at any speed.
        body->setVelocity(unit(flat(way)) * dashSpeed);
        showChain(1);
        movement->UpdateRotation(turning * Clock::stepTime, way, 0);
    }
    arrive();
}

void AI_SilentServant::arrive() {
    chain->setEnabled(false);
    // pull() sets the velocity anew at each step; without this he would glide on past the post.
    body->setVelocity(Vec3(0));
    animLocked = false;
    movement->AbsorbCurrentAngle();
    ++hookshotCharges;
    logInfo("hookshotCharges: ", hookshotCharges, " maxShotDashes: ", maxShotDashes);
    sound("ServantHookshotLand");
    if (hasAllPowers && missileCooldown <= 0) {
        // Only a note for later: landAtPost() starts the volley, or chooseAfterSlash() does if a
        // spin comes between.
        doBigBombPhase = true;
    } else if (!hasAllPowers && hookshotCharges < maxShotDashes) {
        // Leaves before the count is cleared, so that it lasts from pull to pull. With
        // maxShotDashes 3 the first and second arrival lead to another pull, and the third to a
        // leap to the middle.
        SetState(AimHookshot);
        return;
    } else {
        jumpMid = true;
    }
    hookshotCharges = 0;
    // A player close behind him is struck first. The leap or the volley noted above is not lost,
    // as chooseAfterSlash() looks for both.
    if (!isInFront() && playerDistance() < attackRange) {
        SetState(Spin);
        return;
    }
    SetState(AfterPull);
}

Move AI_SilentServant::landAtPost() {
    trigger("end_hookshot");
    setBool("hookshot", false);
    setBool("hookshot_fire", false);
    co_await clip("Anim_EndDash");
    if (invisibleWalls) invisibleWalls->setOn(true);
    if (jumpMid)
        SetState(AIState::Jump);
    else
        SetState(std::exchange(doBigBombPhase, false) ? Volley : AIState::DecideAttack);
}

void AI_SilentServant::onCollisionEnter(const Collision& collision) {
    // Touching him hurts only during a pull; at other times his blows do the damage.
    if (state != PullToPost || collision.object().tag != "Player") return;
    Damageable* player = Damageable::of(&collision.other);
    if (!player) return;
    player->ReceiveDamage({.from = object().position(), .at = collision.contacts.front().point});
    logInfo("DMG HIT");
}

// --- Bombs

void AI_SilentServant::shootBomb() {
    logInfo("SHOOT BOMB: ", enumName(state));
    // Only starts the clip; the missile leaves in Anim_ShootBomb(). A volley throws its missiles
    // itself and needs no clip for each.
    if (state == Volley) return;
    trigger("shoot");
    headFireParticles->stop();
}

void AI_SilentServant::Anim_ShootBomb() {
    // While he throws fire, shootFire() sees to the flames and the ball, and no bomb may leave his
    // hand.
    if (state == ThrowFire) return;
    headFireParticles->play();
    if (hasBombs) fireMissile(true);
}

void AI_SilentServant::fireMissile(bool direct) {
    constexpr float around = 8;
    logInfo("FIRE MISSILE");
    Vec3 aim = playerPosition();
    // Aims at his own height, whatever height the player is at.
    aim.y = object().position().y;
    if (!direct) {
        // A missile that is not direct goes to a node near the player, picked in two ways by turns
        // as volley() flips side. If no node is found it goes for the player himself.
        GameNode* node =
            side ? GameNode::GrabNode(aim, around, false) : GameNode::GrabClosestNode(aim, around);
        if (node) aim = node->GetPosition();
    }
    if (const Ref<RedeemerMissile> missile = spawn(missilePrefab, spawnBombsPos))
        missile->ThrowAt(aim);
    sound("ServantReleaseBombSpecial");
}

Move AI_SilentServant::volley() {
    setBool("end_missiles", false);
    // Counted from the start. With 24 missiles, the first after one second and the others 0.15
    // apart, the volley takes about 4.45 of these 12 seconds.
    missileCooldown = 12;
    standAndTurn(false);
    trigger("start_missiles");
    float aim = 1, untilNext = 1;
    for (missileCount = 0; missileCount < maxMissileCount;) {
        co_await nextStep;
        countDown(aim, Clock::stepTime);
        if (aim > 0) turnToPlayer(5 * Clock::stepTime * aim);
        untilNext -= Clock::stepTime;
        if (untilNext > 0) continue;
        // Added, not set: what a step overshoots is taken off the next wait, so the pace does not
        // depend on the length of a step. At most one missile leaves in a step.
        untilNext += timeBetweenMissiles;
        ++missileCount;
        side = !side;
        fireMissile(false);
    }
    trigger("end_missiles");
    // Must be set before the change of state, because leap() reads it to choose where to land.
    jumpMid = hasAllPowers;
    SetState(hasAllPowers ? AIState::Jump : AIState::DecideAttack);
}

// --- Fire

Move AI_SilentServant::throwFire() {
    standAndTurn(false);
    trigger("start_fireball");
    co_await clip("Anim_ShootFire");
    shootFire();
    SetState(AIState::DecideAttack);
}

void AI_SilentServant::shootFire() {
    // The flames return even if his circle is full and no ball is thrown.
    headFireParticles->play();
    if (hasFire && int(theFireballs.size()) < maxFireballCount) spawnFireball();
    ScreenShake::ShakeXY(4, 12, 6, 0);
}

void AI_SilentServant::spawnFireball() {
    constexpr float roomForEach = 2;
    auto* fireball = spawnPart<SilentFireball>(fireballPrefab, spawnBombsPos);
    if (!fireball) return;
    theFireballs.push_back(fireball);
    // The ring widens with the number allowed: for three balls a radius of 4 becomes 8. This has
    // to come before the throw, which aims at a point on that ring.
    fireball->orbitRadius += float(maxFireballCount - 1) * roomForEach;
    fireball->ThrowAt(object().position() + unit(flat(toPlayer())) * fireball->orbitRadius);
    // Must be set before the ball comes down, as its landing reads whom it circles.
    fireball->orbit = &object();
    fireball->masterServant = this;
    // Shares the circle out anew among all in the list: three balls get 0, 120 and 240 degrees. An
    // empty entry still takes up its share.
    for (std::size_t i = 0; i < theFireballs.size(); ++i)
        if (theFireballs[i])
            theFireballs[i]->orbitAngle = float(i) * 360 / float(theFireballs.size());
    sound("ServantReleaseFireSpecial");
}
