/*
 * Gives tests a game whose managers talk to a server with the kingdom loaded, and helpers that
 * bring a level from template to publication. Publish creates a draft, passes it through Finished
 * so that it has content, a matching hash and a winning round, and then publishes it. These
 * requests run for the player who is currently logged in, so a test must log in before it calls
 * Publish.
 */
#pragma once

#include "AccountFixture.h"

#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "engine/Reproducible.h"
#include "level/LevelFactory.h"

namespace warren {

// A game that has loaded the kingdom. Nobody is logged in yet.
struct KingdomTest : AccountTest {
    ZBPRemoteLevelManager& levels = server.AddComponent<ZBPRemoteLevelManager>();
    RemoteKingdomManager& kingdoms = server.AddComponent<RemoteKingdomManager>();
    RemoteRealmManager& realms = server.AddComponent<RemoteRealmManager>();
    RemoteLevelPackManager& levelPacks = server.AddComponent<RemoteLevelPackManager>();
    RemoteUserLevelDataManager& levelData = server.AddComponent<RemoteUserLevelDataManager>();
    RemoteUserLevelSessionManager& sessions = server.AddComponent<RemoteUserLevelSessionManager>();
    RemoteUserLevelReplayManager& replays = server.AddComponent<RemoteUserLevelReplayManager>();
    KingdomContext& context = KingdomContext::Instance();

    KingdomTest() {
        // The context is a singleton and would carry its content from one test into the next, so
        // it is emptied before anything is loaded.
        context = {};
        Get(referenceData.GetReferenceData(nullptr));
    }

    static Level Template() {
        // Each call starts from the same seed, so the template doesn't vary between calls.
        Random random(1);
        return LevelFactory::TemplateLevel(random);
    }

    // Gives the level the content of a shipped level, and a win by its author.
    Level Finished(Level level) {
        const Level shipped = Get(levels.GetLevel("forest_1", nullptr));
        level.jsonDefinition = shipped.jsonDefinition;
        level.gridSize = shipped.gridSize;
        level.definitionHash = shipped.definitionHash;
        UserLevelReplay win;
        win.jsonReplay = R"({"randomSeed":7,"inputs":[{"direction":1,"tick":20}]})";
        // The validation repeats the level's hash, which ties the win to exactly this content.
        // Tests that forge or change a level must keep the two in step.
        level.validation = {.groundIds = {}, .definitionHash = level.definitionHash, .replay = win};
        return level;
    }

    Level Publish() {
        return Get(levels.PublishLevel(Finished(Get(levels.CreateLevel(Template(), nullptr))), nullptr)).level;
    }
};

} // namespace warren
