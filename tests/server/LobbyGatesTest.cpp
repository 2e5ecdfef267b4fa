#include "server/LobbyGates.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr auto Lobby = R"({"tiles":[
    {"coordinate":{"x":2,"y":0},"objects":[{"id":"realm..1","name":"portal_wall"}]},
    {"coordinate":{"x":1,"y":0},"objects":[{"id":"realm..2","name":"portal_wall"}]},
    {"coordinate":{"x":0,"y":0},"objects":[{"id":"lever","name":"lever_metal","linkedObjectIds":["realm..2"]}]}]})";

// Connect() numbers unused gates from west to east. Those of this lobby are in the wrong order, so they swap their ids.
TEST(LobbyGates, KeepTheirLinksWhenTheirIdsChange) {
    Level lobby;
    lobby.jsonDefinition = Lobby;
    EXPECT_TRUE(LobbyGates::Connect(lobby, LobbyGates::ToRealm, {}));
    EXPECT_NE(lobby.jsonDefinition.find(R"("linkedObjectIds":["realm..1"])"), std::string::npos)
        << lobby.jsonDefinition;
    EXPECT_FALSE(LobbyGates::Connect(lobby, LobbyGates::ToRealm, {}));

    EXPECT_TRUE(LobbyGates::Connect(lobby, LobbyGates::ToRealm, {"moon"}));
    EXPECT_EQ(LobbyGates::Targets(lobby, LobbyGates::ToRealm), (std::vector<std::string>{"moon", ".2"}));
    EXPECT_NE(lobby.jsonDefinition.find(R"("linkedObjectIds":["realm.moon"])"), std::string::npos);
}

} // namespace
} // namespace warren
