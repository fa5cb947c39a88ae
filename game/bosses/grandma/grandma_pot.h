#pragma once
#include "engine/engine.h"

class Body;

/// The shards that lie about in the grandmother's room. What lands or dashes there sweeps them
/// aside. Without one in the level, its operations do nothing.
class GrandmaPot : public Component {
public:
    static inline Ref<GrandmaPot> instance;

    // Set by the scene.
    float gravity = 1;    // units a second, with every `Push`
    float pushPower = 1;  // factor on both

    std::vector<Ref<Body>> bodies;

    static void AddPot(SceneObject& smashedPot);
    /// Away from the source.
    static void Pulse(Vec3 source, float power);
    /// To both sides of a way that leads through the source along `dir`; the player, too.
    static void Push(Vec3 source, Vec3 dir, float power);
    static void DestroyAll();

    void onCreate() override;

private:
    template <class Run>
    void forEachNear(Vec3 source, Run run);
    static void pushPlayer(Vec3 source, Vec3 side, float strength);
};
