#pragma once
#include <span>

#include "engine/core/random.h"
#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/scene/layers.h"

/// A number that chance picks; in scene data [1, 2], or one number.
struct Range {
    float min = 1, max = 1;
};
template <>
struct FieldTraits<Range> {
    static void read(Range& field, const Json& from, FieldSource& source);
    static void print(const Range& field, std::string& to);
};

/// Many small things that are born, fly and vanish. It lives the same way whether it is drawn or
/// not, and a seed makes it repeat exactly.
class ParticleSystem : public Drawable {
public:
    // --- Birth
    bool playsAtOnce = true;
    bool loops = true;
    bool startsFull = false;  // as if it had been running for a lifetime
    float duration = 1;       // seconds of emission when it doesn't loop, and of one round
    float startDelay = 0;
    float rate = 10;        // a second
    float ratePerUnit = 0;  // for each unit that the object moves
    struct Burst {
        float time = 0;
        int count = 10;
    };
    std::vector<Burst> bursts;
    int maxParticles = 1000;
    float simulationSpeed = 1;  // its time runs so many times as fast
    int seed = 0;               // 0: another one each time, drawn from the game's chances

    enum class Shape { point, sphere, hemisphere, cone, box, circle };
    Shape shape = Shape::cone;  // flies along the object's forward axis, from a sphere outwards
    float shapeRadius = 0.2f;
    float shapeAngle = 20;  // half the opening of the cone
    Vec3 shapeSize{1};

    // --- Each particle at its start
    Range lifetime{1, 1}, speed{1, 2}, size{0.1f, 0.2f}, angle{0, 0}, spin{0, 0};  // degrees
    Colour startColour = Colour::white, otherStartColour = Colour::white;  // between these two

    // --- and over its life
    Curve sizeOverLife = Curve::constant(1);
    Curve alphaOverLife = Curve::constant(1);
    Colour endColour = Colour::white;  // times the start colour, reached at its end
    float gravity = 0;                 // 1: falls like a body
    float drag = 0;                    // part of its speed lost a second
    Vec3 wind{0};                      // added to the velocity, in the world
    float turbulence = 0;              // random pushes, in units a second
    Ref<SceneObject> attractor;
    float attraction = 0;  // units a second towards it, straight

    bool inWorld = true;  // else they move with the object
    enum class Facing { camera, velocity, level, own };
    Facing facing = Facing::camera;
    float stretch = 0;  // with `velocity`: longer by so many seconds of flight
    Mesh mesh;          // none: a square with the material's texture

    // --- Contacts. Each one calls onParticleCollision on the system's object and on the one hit.
    LayerMask collidesWith;
    /// Planes through these objects, up is the free side.
    std::vector<Ref<SceneObject>> collisionPlanes;
    float bounce = 0.3f;
    bool diesOnCollision = false;
    float collisionRadius = 0.5f;  // part of its size

    // --- Operations
    void play();
    /// No more births; those that fly live on, unless they are cleared, too.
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
    /// One particle exactly like this.
    void emit(const Particle& particle);
    /// One at a place in the world with a velocity; the rest as its fields say.
    void emitAt(Vec3 place, Vec3 velocity);

    bool isPlaying() const { return playing; }
    /// Some still fly or are to come.
    bool isAlive() const { return playing || !particles.empty(); }
    int count() const { return int(particles.size()); }
    /// May be read and overwritten, for pools of marks that stay.
    std::vector<Particle> particles;

    struct Contact {
        Ref<SceneObject> with;  // the plane's object or that of the collider
        Vec3 place{0}, normal{0}, velocity{0};
    };
    /// Inside onParticleCollision: what has just been hit.
    const std::vector<Contact>& contacts() const { return newContacts; }

    ParticleSystem() { shadowCasting = ShadowCasting::off; }
    void onEnable() override;
    void onLateFrame() override;
    Bounds bounds() const override;
    void draw(DrawList& to) const override;

private:
    void advance(float seconds);
    void bear(float seconds);
    Random& chances();
    Particle born();
    void move(Particle& particle, float seconds);
    bool collide(Particle& particle, Vec3 from);
    void report();
    float ownScale() const;
    /// Times the own scale.
    float widthNow(const Particle& particle) const;

    Random own;
    bool playing = false, paused = false, seeded = false;
    float time = 0, owed = 0;
    Vec3 lastPlace{0};
    std::vector<Contact> allContacts, newContacts;
};

/// Pulls at every particle around it.
class ParticleForceField : public Component {
public:
    float range = 5;
    float gravity = 5;  // towards its middle, in units a second squared; below 0: away

protected:
    void joinWorld() override;
    void leaveWorld() override;
};
ENUM_NAMES(ParticleSystem::Shape, "point", "sphere", "hemisphere", "cone", "box", "circle")
ENUM_NAMES(ParticleSystem::Facing, "camera", "velocity", "level", "own")
