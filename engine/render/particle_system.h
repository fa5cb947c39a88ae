#pragma once
#include <span>

#include "engine/core/random.h"
#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/scene/layers.h"

/// A random number between two; in scene data [1, 2], or one number.
struct Range {
    float min = 1, max = 1;
};
template <>
struct FieldTraits<Range> {
    static void read(Range& field, const Json& from, FieldSource& source);
    static void print(const Range& field, std::string& to);
};

/// Emits and moves particles. The simulation also runs when nothing is drawn, and is deterministic
/// with a seed.
class ParticleSystem : public Drawable {
public:
    // --- Emission
    bool playsAtOnce = true;
    bool loops = true;
    bool startsFull = false;  // prewarmed by one lifetime
    float duration = 1;       // seconds of emission; of one loop when it loops
    float startDelay = 0;
    float rate = 10;        // a second
    float ratePerUnit = 0;  // for each unit that the object moves
    struct Burst {
        float time = 0;
        int count = 10;
    };
    std::vector<Burst> bursts;
    int maxParticles = 1000;
    float simulationSpeed = 1;  // times the game's time
    int seed = 0;               // 0: a random one

    enum class Shape { point, sphere, hemisphere, cone, box, circle };
    Shape shape = Shape::cone;  // flies along the object's forward axis, from a sphere outwards
    float shapeRadius = 0.2f;
    float shapeAngle = 20;  // half the opening of the cone
    Vec3 shapeSize{1};

    // --- Start values
    Range lifetime{1, 1}, speed{1, 2}, size{0.1f, 0.2f}, angle{0, 0}, spin{0, 0};  // degrees
    Colour startColour = Colour::white, otherStartColour = Colour::white;  // between these two

    // --- Over the lifetime
    Curve sizeOverLife = Curve::constant(1);
    Curve alphaOverLife = Curve::constant(1);
    Colour endColour = Colour::white;  // at the end of its life, times the start colour
    float gravity = 0;                 // times the physics' gravity
    float drag = 0;                    // part of the velocity lost a second
    Vec3 wind{0};                      // added to the velocity, in the world
    float turbulence = 0;              // random pushes, in units a second
    Ref<SceneObject> attractor;
    float attraction = 0;  // speed towards it, in units a second

    bool inWorld = true;  // false: particles move with the object
    enum class Facing { camera, velocity, level, own };
    Facing facing = Facing::camera;
    float stretch = 0;  // with `velocity`: longer by velocity times this
    Mesh mesh;          // none: a quad

    // --- Collisions. They call onParticleCollision on the system's object and on the object hit.
    LayerMask collidesWith;
    /// Planes through these objects; particles stay on the side of their up axis.
    std::vector<Ref<SceneObject>> collisionPlanes;
    float bounce = 0.3f;
    bool diesOnCollision = false;
    float collisionRadius = 0.5f;  // times its size

    // --- Operations
    void play();
    /// Stops the emission. Living particles stay, unless they are cleared as well.
    void stop(bool alsoClear = false);
    void pause();
    void clear() { particles.clear(); }
    void emit(int count);

    struct Particle {
        Vec3 place{0}, velocity{0};
        Vec3 angles{0};  // with Facing::own all three count, else only z
        float spin = 0;
        float size = 1;
        Colour colour = Colour::white;
        float lifetime = 1, age = 0;
    };
    /// Exactly this particle.
    void emit(const Particle& particle);
    /// One particle with this place and velocity in the world; all else as the fields say.
    void emitAt(Vec3 place, Vec3 velocity);

    bool isPlaying() const { return playing; }
    /// Emits or has living particles.
    bool isAlive() const { return playing || !particles.empty(); }
    int count() const { return int(particles.size()); }
    /// May be changed, as pools of decals do.
    std::vector<Particle> particles;

    struct Contact {
        Ref<SceneObject> with;  // of the plane or the collider
        Vec3 place{0}, normal{0}, velocity{0};
    };
    /// Inside onParticleCollision: the contacts with the other object.
    const std::vector<Contact>& contacts() const { return newContacts; }

    ParticleSystem() { shadowCasting = ShadowCasting::off; }
    void onEnable() override;
    void onLateFrame() override;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    void advance(float seconds);
    void emitFor(float seconds);
    Random& chances();
    Particle makeParticle();
    void move(Particle& particle, float seconds);
    bool collide(Particle& particle, Vec3 from);
    void report();
    float ownScale() const;
    /// Without the object's scale.
    float widthNow(const Particle& particle) const;

    Random own;
    bool playing = false, paused = false, seeded = false;
    float time = 0, owed = 0;
    Vec3 lastPlace{0};
    std::vector<Contact> allContacts, newContacts;
};

/// Accelerates all particles in its range.
class ParticleForceField : public Component {
public:
    float range = 5;
    float gravity = 5;  // acceleration towards its centre; negative: away from it

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
ENUM_NAMES(ParticleSystem::Shape, "point", "sphere", "hemisphere", "cone", "box", "circle")
ENUM_NAMES(ParticleSystem::Facing, "camera", "velocity", "level", "own")
