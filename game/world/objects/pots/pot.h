#pragma once
#include "game/actors/damageable_variants.h"

class PotChess;
class TimedDelete;

/// A clay pot. A blow, or a hard knock in flight, smashes it into shards; what it holds comes free.
class Pot : public DamageSingle {
public:
    /// Each that breaks, with its shards.
    static inline Event<SceneObject&> broke;

    // --- Set by the scene.
    Ref<SceneObject> smashTemplate;  // its shards, each with a body; may have a BrokenHealPot
    float smashPower = 1;            // how fast they fly apart
    std::vector<Ref<SceneObject>> contentsTemplate;  // appear one unit above it
    bool explosive = false;  // bursts from its own middle, and as fast as it likes
    bool canDieFromImpact = true;
    bool destroyContainer = true;  // the smashed form goes once its shards belong to the room
    SoundName smashEventId{"PotSmash"};
    std::vector<Ref<Drawable>> respawnMesh;  // glows when the pot has been put together again
    float maxRespawnGlow = 5;

    // --- State
    Vec3 startPos{0};  // where it is put together again
    Quat startRot = noTurn;
    bool smashed = false;
    bool thrown = false;
    Ref<PotChess> chessBoardMaster;  // the board on which it stands

    /// Always true: nothing protects a pot.
    bool ReceiveDamage(const Hit& blow) override;
    bool FeelsElements() const override { return false; }
    /// The shards fly away from `origin`.
    void Smash(Vec3 origin);
    /// Flies straight at this velocity until it breaks.
    void ThrowPot(Vec3 velocity);
    /// From now on it belongs where it is.
    void UpdateStartPos();
    /// After it was put elsewhere: that was no knock.
    void ResetPosition();
    void SetSoundId(std::string id) { smashEventId.assign(std::move(id)); }
    /// It has just been put together again.
    void Respawned();
    void SetChessBoard(PotChess* board);

    void onStart() override;
    void onStep() override;
    void onFrame() override;
    void onCollisionEnter(const Collision& collision) override;

protected:
    // What its kinds add.
    virtual void smashedPot() {}
    virtual void checkHealer(SceneObject& smashedForm);
    virtual void spawnContents(Vec3 origin);
    /// After every hit, the smashing one included; `direction` is where it leads.
    virtual void hit(Vec3 /*direction*/) {}

    /// The shards stay with the smashed form; else the room has them.
    bool dissolveShrapnel = true;

private:
    void burst(const std::vector<Body*>& shards, Vec3 centre) const;
    void handOverShards(SceneObject& smashedForm, const std::vector<Body*>& shards) const;
    void releaseEffects();

    std::vector<Ref<TimedDelete>> deletables;  // effects below it that outlive it for a while
    Vec3 oldPos{0}, posDelta{0};               // at the last step, and since then
    Vec3 throwVector{0};
    float respawnGlowTween = 0;
};
