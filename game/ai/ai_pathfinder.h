#pragma once
#include "engine/engine.h"
#include "engine/navigation/navigation.h"

class CharacterMovementControl;

/// Leads its character along a path to a point, or straight there when nothing is in the way. A
/// brain may call MoveToPoint in every step: a new path is only looked for once the goal has moved.
class AI_Pathfinder : public Component {
public:
    // --- Set by the scene
    float trackingDistanceTolerance = 1;  // how far a near goal moves before there is a new path
    bool needsToBeNearTarget = true;      // no path that ends away from the goal
    Vec3 posOffset{0};                    // from the object's position to where it walks
    float maxPathLength = 150;            // longer paths are refused
    bool overridePathIfCanSeeTarget = false;  // goes straight while it sees the goal

    float moveToRange = 2;  // stops so close to the goal
    Vec3 currentDestinationPoint{0};

    void MoveToPoint(Vec3 p, float minRange);
    /// Only looks for the path: the brain follows it by itself, see GetNextWayPoint.
    void CreatePathToPoint(Vec3 p, float minRange);
    /// Follows a path that somebody else has found.
    void SetPath(const NavPath& path);
    void StopMovement();

    bool HasPath() const { return !thePath.failed; }
    bool HasDestination() const { return canMove; }
    bool IsMoving() const { return canMove; }
    bool IsCreatingPath() const { return creatingPath; }
    /// The last request has led to nothing.
    bool PathFailed() const { return !creatingPath && !HasPath(); }
    /// The place to walk to now; its own without a path.
    Vec3 GetNextWayPoint();
    float DistanceToDestination() const;
    bool CanSeePoint(Vec3 p) const;

    void onStart() override;
    void onStep() override;

protected:
    virtual void move(Vec3 targetPoint);

private:
    Vec3 place() const { return object().position() + posOffset; }
    void request(Vec3 p);
    bool hasReached(std::size_t corner) const;
    void watchProgress();
    void accept(const NavPath& path);
    bool isUsable(const NavPath& path) const;

    Ref<CharacterMovementControl> characterMovementControl;
    NavPath thePath;
    std::size_t wayPointCount = 0;
    bool creatingPath = false;
    bool canMove = false;

    Vec3 stoodAt{0};           // since he last made a step
    float stoodFor = 0;        // seconds
    bool keepsToPath = false;  // cutting a corner has led him into a wall's end
};

/// Knows where the player is, for those who chase him.
class AI_Hunter : public Component {
public:
    bool isHunting = false;

    Vec3 GetLastKnownPlayerPosition();
    void StartHunting() { isHunting = true; }
    void EndHunting() { isHunting = false; }
};
