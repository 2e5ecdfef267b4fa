// Players must be able to leave the gates of a lobby, whatever stands in front of them.

#include "server/KingdomFixture.h"

#include "app/lobbies/PortalExit.h"
#include "builder/BuilderManager.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/tools/EntityMover.h"
#include "play/LevelGame.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <set>

namespace warren {
namespace {

// All entities that an administrator can place in a lobby.
std::set<std::string> KindsForLobbies() {
    using namespace LocalBuilderItemManager;
    // A set, because the same name can turn up in more than one group.
    std::set<std::string> kinds;
    // Returns the names as well as collecting them, so that the loop below can look up the family
    // of each card. A missing group gives no names.
    const auto add = [&kinds](const Group& group) {
        const std::vector<std::string> names = group ? group->GetBuilderItemNames() : std::vector<std::string>();
        kinds.insert(names.begin(), names.end());
        return names;
    };
    for (const char* toolbox : {"main", "lobby"}) {
        for (const std::string& card : add(GetBuilderGroup(toolbox)))
            add(GetFamilyBuilderGroup(card));
    }
    return kinds;
}

// The caller owns the content and may change it. The tests write it back with
// StoreLevelDefinition.
std::unique_ptr<LevelDefinition> ContentOf(const Level& lobby) {
    return std::move(*lobby.LoadLevelDefinition());
}

// Returns clones, because Build erases and places the gates while it goes through this list.
std::vector<TileObjectPtr> GatesOf(const LevelDefinition& lobby) {
    std::vector<TileObjectPtr> gates;
    for (const auto& found : lobby.TileObjectsWithObstacleType(ObstacleType::PortalWall))
        gates.push_back(found.object->Clone());
    return gates;
}

// The rabbit leaves a gate to the south, so this is the cell that must not hold it up.
Coordinate DoorstepOf(const TileObject& gate) {
    return gate.startCoordinate.CoordinateInDirection(Direction::South);
}

// Keeps two games: Build edits a lobby in `builder`, while ComeIn and CanWalkOn play it in `game`.
// CanWalkOn goes on from where ComeIn has left the rabbit, so ComeIn must run first.
struct LobbyGatesTest : KingdomTest {
    LevelGame builder{scene};
    LevelGame game{scene};

    // Places `kind` in front of each gate, once before the gate is placed and once after.
    Level Build(const Level& lobby, const std::string& kind) {
        // Works on a copy, so the caller can build the next lobby from the same unchanged one.
        BuilderContext visit(std::make_shared<Level>(lobby), ContentOf(lobby));
        BuilderManager manager(visit, builder, 1);
        manager.BuildEntities();
        manager.GetEditedLevel().requiredEntityNames.clear();
        EntityMover hand(manager);
        for (const TileObjectPtr& gate : GatesOf(*visit.definition)) {
            const auto putBefore = [&] {
                BuilderPointer pointer;
                pointer.cell = DoorstepOf(*gate);
                hand.TakeNew(kind);
                hand.PutDown(pointer);
                // Ends the attempt whether or not the object was put down, so that the next one
                // starts with an empty hand.
                hand.Cancel();
            };
            // The first attempt finds the cell without its gate, the second with the gate back in
            // place. The builder has to cope with both orders.
            manager.Do(std::make_unique<EraseOperation>(*gate));
            putBefore();
            manager.Do(std::make_unique<PlaceOperation>(*gate));
            putBefore();
        }
        // A result that converts to true would be an error. The level is returned only after this
        // step, as the tests read its definition and hash.
        EXPECT_FALSE(manager.FinalizeLevelDefinition());
        return *visit.level;
    }

    void RunTicks(int count) {
        for (int i = 0; i < count; ++i)
            game.Tick();
    }

    // Returns true if the rabbit comes out of the gate, and false if it starts where the lobby begins.
    bool ComeIn(const Level& lobby, const TileObject& gate) {
        EXPECT_FALSE(game.Load(std::make_shared<Level>(lobby), {}));
        const bool comesOut = BeginInPortal(game.Environment(), gate.startCoordinate, Direction::South);
        LevelEntity& player = *game.Environment().localPlayer;
        RunTicks(20);
        // A rabbit that starts in the gate has to take this step to leave it. One that starts
        // elsewhere stays where it is.
        if (comesOut)
            MovementComponentExtensions::QueueMoveByEntity(player, Direction::South, &player);
        RunTicks(30); // waits until the rabbit can move
        return comesOut;
    }
    bool CanWalkOn() {
        const auto here = [this] { return NearestCoordinate(game.Environment().localPlayer); };
        const std::optional<Coordinate> from = here();
        // North is left out, because it leads back into the gate. A direction counts only if the
        // move is accepted and the rabbit then stands on another cell, and the first that does
        // ends the search.
        return std::ranges::any_of(std::array{Direction::South, Direction::West, Direction::East}, [&](Direction way) {
            const bool takesMove = game.Move(way);
            RunTicks(20);
            return takesMove && here() != from;
        });
    }
    void ExpectPlayersToWalkOn(const Level& lobby) {
        // Where the rabbit starts doesn't matter here, so the result is dropped. It must be able
        // to walk on from either place.
        for (const TileObjectPtr& gate : GatesOf(*ContentOf(lobby))) {
            (void)ComeIn(lobby, *gate);
            EXPECT_TRUE(CanWalkOn()) << gate->id;
        }
    }
};

} // namespace

TEST_F(LobbyGatesTest, LetPlayersOutWhateverIsPlacedInFront) {
    SignUp(Admin);
    // The lobby is updated and published below as this administrator.
    Get(users->Login(Admin, "correct horse", nullptr));
    const Level shipped = Get(levels.GetLevel(Get(kingdoms.Get(KingdomId)).level, nullptr));
    std::set<std::string> built;
    for (const std::string& kind : KindsForLobbies()) {
        SCOPED_TRACE(kind);
        const Level lobby = Build(shipped, kind);
        // Kinds that the builder refuses leave the same definition, so the first of them is played
        // and the others are skipped.
        if (!built.insert(lobby.jsonDefinition).second)
            continue; // the builder refuses to place this object there
        Get(levels.UpdateLevelContent(lobby, nullptr));
        Get(kingdoms.Publish({}));
        // Fetches the lobby the way players get it. The hash shows that it is the one just
        // published, not that of the kind before.
        const auto played = raw.Send("GET", "/kingdoms/warren/lobbyPlay").As<PlayLevelResponse>();
        EXPECT_EQ(played.level.definitionHash, lobby.definitionHash);
        ExpectPlayersToWalkOn(played.level);
    }
    // If the builder refused everything, the set would hold a single definition and the test would
    // have proved almost nothing.
    EXPECT_GT(built.size(), 10u);
}

// Older versions of the builder allowed objects in front of a gate. Players must still be able to leave it.
TEST_F(LobbyGatesTest, LetPlayersOutOfLobbiesOfOlderVersions) {
    Level lobby = RemoteKingdomManager::ShippedLobby()->level;
    const auto shipped = ContentOf(lobby);
    for (const std::string& kind : KindsForLobbies()) {
        SCOPED_TRACE(kind);
        const auto older = shipped->Clone();
        // Inserts the objects directly into the definition, past the builder's rules and without
        // the server.
        for (const TileObjectPtr& gate : GatesOf(*older)) {
            const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(kind);
            object->id = "before " + gate->id;
            object->startCoordinate = DoorstepOf(*gate);
            // The cell already has a ground, which must make room for the new one. Other objects
            // are added on top of it.
            if (object->IsGround())
                older->Remove(*older->TileAtCoordinate(object->startCoordinate)->GroundObject());
            older->Insert(object);
        }
        lobby.StoreLevelDefinition(*older);
        ExpectPlayersToWalkOn(lobby);
    }
}

// If the way from a gate is blocked, for example by a ring of trees, the rabbit could only hop back into the gate.
TEST_F(LobbyGatesTest, StartPlayersInTheMiddleIfTheWayIsBlocked) {
    for (const char* id : {"kingdom_lobby", "forest_lobby", "hell_lobby", "snow_lobby", "community_lobby"}) {
        SCOPED_TRACE(id);
        Level lobby = Get(levels.GetLevel(id, nullptr));
        const auto content = ContentOf(lobby);
        const std::vector<TileObjectPtr> gates = GatesOf(*content);
        // Shows that the gates work before the trees are there. Otherwise the failure expected
        // below could have another cause.
        for (const TileObjectPtr& gate : gates)
            EXPECT_TRUE(ComeIn(lobby, *gate)) << gate->id;

        const Coordinate middle = DoorstepOf(*gates.front());
        for (const std::shared_ptr<Tile>& tile : content->Tiles()) {
            const Coordinate way = tile->coordinate - middle;
            // Picks the edge of a square of five by five cells around the doorstep: an offset of
            // (2, 1) gets a tree, (1, 1) doesn't. The gate is one cell away and so lies inside the
            // ring.
            if (std::max(std::abs(way.x), std::abs(way.y)) == 2) {
                const TileObjectPtr tree = LocalBuilderItemManager::GetTileObject("tree");
                tree->startCoordinate = tile->coordinate;
                content->Insert(tree);
            }
        }
        lobby.StoreLevelDefinition(*content);
        EXPECT_FALSE(ComeIn(lobby, *gates.front()));
        // Starting elsewhere is no help if the rabbit is stuck there too, so it must be able to
        // move.
        EXPECT_TRUE(CanWalkOn());
    }
}

} // namespace warren
