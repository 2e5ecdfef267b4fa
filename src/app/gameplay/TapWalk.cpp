/*
 * Turns a tap into a walk: GoTo works out a goal from what is drawn at the pixel, and the routine
 * Walk plans the cells and hops along them one by one. The way is planned once, after the rabbit
 * has come to rest, so each cell is checked again just before the hop into it. Update runs beside
 * the routine and stops it as soon as a touch, a direction or a pause comes in. Guide has to come
 * before GoTo and Update, which use the play without a check.
 */
#include "app/gameplay/TapWalk.h"

#include "core/Pathfinder.h"
#include "core/VectorExtensions.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/signs/Foothold.h"
#include "shell/levels/LevelPlay.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>
#include <vector>

namespace warren {

namespace {

// Where the rabbit can stand, and go on. A web only holds it for a while.
bool IsSafe(Coordinate cell, const LevelEntity& rabbit) {
    const Vector2 center = LevelEnvironment::CenterForCoordinate(cell);
    const LevelEntity* ground = Foothold::At(center, rabbit);
    return ground && !ground->groundComponent->isSlippery && !Foothold::ObstacleAt(center, rabbit);
}

// Whatever awaits the rabbit at the end is its player's wish, unless it would fall or slide off.
bool MayEnter(Coordinate cell, Coordinate end, const LevelEntity& rabbit) {
    // Only the end cell is spared the obstacle check, since hopping against what stands there may
    // be the very purpose of the tap.
    if (cell != end)
        return IsSafe(cell, rabbit);
    const LevelEntity* ground = Foothold::At(LevelEnvironment::CenterForCoordinate(cell), rabbit);
    return ground && !ground->groundComponent->isSlippery;
}

class SafeCells final : public IPathfinderDelegate {
public:
    SafeCells(const LevelEntity& rabbit, Coordinate end) : _rabbit(rabbit), _end(end) {}

    bool CanWalkToCoordinate(const Pathfinder&, Coordinate cell) override { return MayEnter(cell, _end, _rabbit); }
    int32_t CostForCoordinate(const Pathfinder&, Coordinate cell) override {
        constexpr int32_t HopsInTimeOfStruggle = 5;
        // A sticky cell costs 6 instead of 1, so the rabbit goes round a web while that is
        // cheaper. Three cells with a web in the middle cost 1 + 6 + 1 = 8, so a clean detour of
        // seven cells wins, and one of nine loses.
        const LevelEntity* ground = Foothold::At(LevelEnvironment::CenterForCoordinate(cell), _rabbit);
        return GroundComponentExtensions::ContainsStickyEntity(ground) ? 1 + HopsInTimeOfStruggle : 1;
    }

private:
    const LevelEntity& _rabbit;
    const Coordinate _end;
};

// A rabbit that is still tearing itself loose doesn't count as resting, even if the game says that
// the player is at rest. Without a rabbit the game's answer alone decides.
bool IsAtRest(LevelGame& game) {
    const LevelEntity* rabbit = game.Environment().localPlayer;
    return game.IsPlayerAtRest() && !(rabbit && rabbit->groundedComponent->IsAttemptingToUnstick());
}

bool IsGate(const LevelEntity* entity) {
    return entity->kind.IsObstacleType(ObstacleType::PortalWall);
}

// Without the cell where it begins.
std::vector<Coordinate> WayTo(TapGoal goal, const LevelEntity& rabbit) {
    const Coordinate start = *NearestCoordinate(&rabbit);
    // A goal with a front is planned only as far as the cell south of it. The goal itself is
    // appended below as the last hop, so that it is entered from the south.
    const Coordinate front = goal.hasFront ? goal.place.CoordinateInDirection(Direction::South) : goal.place;
    SafeCells cells(rabbit, front);
    std::vector<PathfinderNode> path;
    Pathfinder(cells).FindPath(start, front, path);
    std::vector<Coordinate> way;
    // Starts at 1 because the path's first node is the cell where the rabbit already is.
    for (size_t i = 1; i < path.size(); ++i)
        way.push_back(path[i].coordinate);
    // An empty way can mean two things: the front can't be reached, or the rabbit stands on it
    // already. Comparing start and front tells them apart, so from the front cell the way is just
    // the one hop into the goal, while an unreachable goal stays empty and lets Walk look for a
    // nearer place.
    if (goal.hasFront && (start == front || !way.empty()))
        way.push_back(goal.place);
    return way;
}

// Of all places where it can go and stand.
Coordinate NearestTo(Coordinate goal, const LevelEntity& rabbit) {
    std::vector<Coordinate> reached = {*NearestCoordinate(&rabbit)};
    // Spreads out over safe cells in rings around the rabbit. The list is both the queue and the
    // record of what was visited, and it grows while it is walked through, hence the index: an
    // iterator could become invalid with push_back.
    for (size_t i = 0; i < reached.size(); ++i) {
        for (const Coordinate next : reached[i].AdjacentCoordinates()) {
            if (std::ranges::count(reached, next) == 0 && IsSafe(next, rabbit))
                reached.push_back(next);
        }
    }
    // The list holds at least the rabbit's own cell, so there is always a minimum. Of equally near
    // cells the first one found wins, which needs no more hops than the others.
    return *std::ranges::min_element(reached, {}, [goal](Coordinate cell) {
        return VectorExtensions::DistanceTo(cell.ToVector2(), goal.ToVector2());
    });
}

// What is so tall that nobody is seen behind it: a house, say.
const LevelEntity* FindHouseAt(Vector2 place, LevelPlay& play) {
    constexpr int Tallest = 3;
    const Coordinate touched = LevelEnvironment::CoordinateAt(place);
    // A tall picture reaches over the cells north of its base, so the base is sought from the
    // touched cell southwards, and in each row in the middle before the sides. For a touch at (4,
    // 7) that is (4, 7), (3, 7), (5, 7), then (4, 6) and so on down to row 5.
    for (int south = 0; south < Tallest; ++south) {
        for (const int east : {0, -1, 1}) {
            const Coordinate cell = touched + Coordinate(east, -south);
            const Vector2 behind = LevelEnvironment::CenterForCoordinate(cell.CoordinateInDirection(Direction::North));
            for (const LevelEntity* entity : play.Game().Environment().EntitiesWithStartCoordinate(cell)) {
                // Ground never counts as a house. Anything else has to be drawn at the touched
                // place and also over the centre of the cell north of its base; the second test
                // leaves out low things that hide nobody.
                EntityView* view = entity->groundComponent ? nullptr : play.Stage().GetView().FindView(*entity);
                if (view && view->IsDrawnAt(place) && view->IsDrawnAt(behind))
                    return entity;
            }
        }
    }
    return nullptr;
}

// What has a sign at that place comes before a house, and a house before the bare cell. A house
// always has a front; for the other two it depends on whether a gate stands in the cell.
TapGoal GoalAt(Vector2 place, LevelPlay& play) {
    const auto& signs = *play.Stage().GetView().GetComponent<LevelMessages>();
    const LevelEntity* named = signs.FindNamedAt(place);
    const LevelEntity* house = named ? nullptr : FindHouseAt(place, play);
    if (house)
        return {*NearestCoordinate(house), true};
    const Coordinate end = named ? *NearestCoordinate(named) : LevelEnvironment::CoordinateAt(place);
    return {end, std::ranges::any_of(play.Game().Environment().EntitiesWithStartCoordinate(end), IsGate)};
}

} // namespace

// The former walk ends with any new tap, even if the tap leads to no new walk because the controls
// are disabled or there is no rabbit.
void TapWalk::GoTo(Vector2 pixel) {
    _walking.Stop();
    LevelGame& game = _play->Game();
    if (!game.Controls().actionSet.isEnabled || !game.Environment().localPlayer)
        return;
    // The goal is settled at the moment of the tap, while the way to it is planned only when Walk
    // finds the rabbit at rest.
    _walking = StartRoutine(Walk(GoalAt(_play->PlaceAt(pixel), *_play)));
}

void TapWalk::Update() {
    if (!_walking.IsRunning())
        return;
    const GameplayControls& controls = _play->Game().Controls();
    if (controls.primaryTouchInfo.isActive || controls.CurrentMoveDirection() != Direction::None ||
        _play->Game().Manager().IsPaused())
        _walking.Stop();
}

// Whoever is thrown back or led elsewhere has arrived.
Routine TapWalk::Walk(TapGoal goal) {
    constexpr Seconds ToSeeEachHop = 0.06f;
    constexpr int HopsOutOfWeb = 2; // the first only tears it off
    LevelGame& game = _play->Game();
    // A hop may still be under way from before, and the way has to begin where the rabbit lands.
    // Whether input is accepted is asked after this wait, since that can change meanwhile.
    while (!IsAtRest(game))
        co_await NextFrame();
    if (!game.Manager().ShouldAcceptPlayerInput())
        co_return;
    std::vector<Coordinate> way = WayTo(goal, *game.Environment().localPlayer);
    if (way.empty()) {
        // Replaces the whole goal, so hasFront falls back to false: the rabbit just goes and
        // stands on the nearest cell. If that is the cell it is on, the way stays empty and the
        // walk ends without a hop.
        goal = {NearestTo(goal.place, *game.Environment().localPlayer)};
        way = WayTo(goal, *game.Environment().localPlayer);
    }
    for (const Coordinate next : way) {
        const LevelEntity& rabbit = *game.Environment().localPlayer;
        // The level may have changed since the way was planned, so the cell is judged anew. Here
        // the end is the goal itself, so a front cell on the way to it has to pass the full check,
        // obstacles included.
        if (!MayEnter(next, goal.place, rabbit))
            co_return;
        const Direction direction = NearestCoordinate(&rabbit)->DirectionTowards(next);
        // The count is taken once, before the first hop. A stuck rabbit hops twice in the same
        // direction, and each hop has to come to rest before the next.
        for (int hops = rabbit.groundedComponent->isStuck ? HopsOutOfWeb : 1; hops > 0; --hops) {
            if (!game.Move(direction))
                co_return;
            while (!IsAtRest(game))
                co_await NextFrame();
        }
        if (NearestCoordinate(game.Environment().localPlayer) != next)
            co_return;
        co_await ToSeeEachHop;
    }
}

} // namespace warren
