/*
 * Turns the wish to enter a portal into single key presses. WalkInto plans the shortest way once,
 * then hops step by step and waits after each until the rabbit has arrived, so something that
 * blocks the way later makes the walk fail. A test first gets its scene from Lobby, which holds it
 * back until the player can move.
 */
#pragma once

#include "AppFixture.h"
#include "AuthorsMoves.h"

#include "app/lobbies/KingdomLobbyScene.h"
#include "app/lobbies/RealmLobbyScene.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/loading/SceneTransitioner.h"
#include "simulation/LevelEnvironment.h"

#include <algorithm>
#include <deque>
#include <map>

namespace warren {

// Walks through the lobbies like a player.
struct LobbyTest : AppTest {
    static constexpr std::array<Direction, 4> Ways = {Direction::North, Direction::East, Direction::South,
                                                      Direction::West};

    // Null if another scene is shown, during a transition, and while a cutscene is queued, so it
    // can serve as the condition of WaitUntil.
    template<class T> T* Lobby() {
        T* lobby = program->GetScene().Find<T>();
        return lobby && !lobby->queuedCutscene && !app->Transitioner().IsTransitioning() ? lobby : nullptr;
    }

    void Press(SDL_Scancode key) {
        PushKey(key, true);
        RunTicks(1);
        PushKey(key, false);
        RunTicks(1);
    }

    // Virtual, so that a derived fixture can steer by another device and still use WalkInto.
    virtual void Hop(Direction direction) { Press(ArrowFor(direction)); }

    // Walks into the portal from the south. Returns false if there is no way.
    bool WalkInto(LobbyScene& lobby, std::string_view portalId) {
        LevelEnvironment& environment = lobby.Manager().Environment();
        const LevelEntity* portal = environment.EntityWithObjectId(portalId);
        if (!portal)
            return false;
        const Coordinate end = portal->tileObject->startCoordinate;
        for (const Direction step : WayInto(environment, *portal)) {
            // Worked out before the hop, while the rabbit is still on the old cell.
            const Coordinate next = NearestCoordinate(environment.localPlayer)->CoordinateInDirection(step);
            Hop(step);
            // At the end, the rabbit need not come to rest, because the portal may take it away at
            // once. Before that it must, or the next key could come too early.
            const auto isThere = [&] {
                return NearestCoordinate(environment.localPlayer) == next &&
                       (next == end || lobby.Play().Game().IsPlayerAtRest());
            };
            if (!WaitUntil(isThere))
                return false;
        }
        // Without a way the loop does nothing, and this is true just if the rabbit already stands
        // there.
        return NearestCoordinate(environment.localPlayer) == end;
    }

    static std::vector<Direction> WayInto(const LevelEnvironment& environment, const LevelEntity& portal) {
        return FindWay(environment, portal.tileObject->startCoordinate,
                       portal.kind.IsObstacleType(ObstacleType::PortalWall));
    }

private:
    // A cell needs ground, and on it nothing but ground, the rabbit or items, which can be walked
    // over.
    static bool IsFree(const LevelEnvironment& environment, Coordinate cell) {
        const auto& entities = environment.EntitiesWithStartCoordinate(cell);
        return environment.GroundEntityAtStartCoordinate(cell) &&
               std::ranges::all_of(entities, [](const LevelEntity* entity) {
                   return entity->kind.IsGround() || entity->GetSpecialType() == SpecialType::Rabbit ||
                          entity->itemComponent;
               });
    }

    static std::vector<Direction> FindWay(const LevelEnvironment& environment, Coordinate to, bool fromSouth) {
        const Coordinate from = *NearestCoordinate(environment.localPlayer);
        // Holds the step by which each cell was first reached, and so also marks the visited
        // cells. The start gets None, so the search can't enter it again.
        std::map<Coordinate, Direction> cameBy = {{from, Direction::None}};
        std::deque<Coordinate> next = {from};
        // Searches in rings around the start, so the first way found is a shortest one.
        for (; !next.empty() && !cameBy.contains(to); next.pop_front()) {
            for (const Direction way : Ways) {
                const Coordinate cell = next.front().CoordinateInDirection(way);
                // The target is exempt from IsFree, because the portal stands there. With
                // fromSouth, only a step to the north may enter it.
                const bool isFree = cell == to ? !fromSouth || way == Direction::North : IsFree(environment, cell);
                if (isFree && cameBy.emplace(cell, way).second)
                    next.push_back(cell);
            }
        }
        std::vector<Direction> way;
        // The way is empty if the target can't be reached, and also if the rabbit is already on
        // it.
        if (!cameBy.contains(to))
            return way;
        // Goes back from the target, undoing the step just stored. A way of east, then north is
        // collected as north, east, and must be reversed.
        for (Coordinate cell = to; cell != from;
             cell = cell.CoordinateInDirection(DirectionExtensions::Opposite(way.back())))
            way.push_back(cameBy.at(cell));
        std::ranges::reverse(way);
        return way;
    }
};

} // namespace warren
