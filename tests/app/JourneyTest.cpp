// The whole kingdom, through its lobbies, portals and levels, won by the rounds that the hints show.

#include "InProject.h"
#include "LobbyFixture.h"

#include "app/community/EncounterScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/UserData.h"
#include "core/DateTimeExtensions.h"
#include "engine/RecordFile.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Button.h"

namespace warren {
namespace {

struct JourneyTest : LobbyTest {
    const KingdomContext& context = KingdomContext::Instance();
    std::map<std::string, Replay> rounds;

    JourneyTest() {
        width = 64;
        height = 36;
        for (const auto& file : std::filesystem::directory_iterator(InProject("content/levels"))) {
            if (file.path().extension() != ".json")
                continue;
            const auto level = ReadRecord<Level>(file.path());
            EXPECT_TRUE(level) << level.Error();
            rounds.emplace(level->id, *level->validation->replay->GetReplay());
        }
    }

    // Opens the presents and leaves the markets that lie on the way.
    bool GoOnUntil(const std::function<bool()>& isThere) {
        constexpr float Haste = 4; // nobody looks at what happens between
        return WaitUntil([&] {
            (void)program->RunFrame(Haste * MainLoop::FixedDelta);
            if (isThere())
                return true;
            for (const GameplayScene* scene : program->GetScene().FindAll<GameplayScene>()) {
                const Modal* modal = scene->Modals().DisplayedModal();
                if (modal && modal->ActionButton().IsInteractable())
                    modal->ActionButton().Click();
            }
            if (program->GetScene().Find<EncounterScene>() && !app->Transitioner().IsTransitioning())
                Press(SDL_SCANCODE_K);
            return false;
        });
    }

    bool GoOnTo(const std::string& levelId) {
        return GoOnUntil([&] { return CanPlay() && PlayScene()->LevelId() == levelId; });
    }

    template<class T> T* GoOnToLobby() {
        GoOnUntil([this] { return Lobby<T>() != nullptr; });
        return Lobby<T>();
    }

    void LeaveFirstLevel() {
        Press(SDL_SCANCODE_K);
        auto* realm = GoOnToLobby<RealmLobbyScene>();
        ASSERT_TRUE(realm);
        ASSERT_TRUE(WalkInto(*realm, realm->Manager().Environment().EntityWithName("portal_ground_kingdom")->Id()));
    }

    // The game leads from pack to pack by itself, and to the door of a new realm; this walks there.
    void EnterPack(const std::string& packId, const std::string& realmId, bool isNewRealm) {
        if (isNewRealm) {
            auto* kingdom = GoOnToLobby<KingdomLobbyScene>();
            ASSERT_TRUE(kingdom) << Message();
            ASSERT_TRUE(WalkInto(*kingdom, "realm." + realmId));
        } else {
            ASSERT_TRUE(GoOnTo(context.levelPackIndexById.Find(packId)->levels.front())) << Message();
            Press(SDL_SCANCODE_K);
        }
        auto* realm = GoOnToLobby<RealmLobbyScene>();
        ASSERT_TRUE(realm);
        ASSERT_TRUE(WalkInto(*realm, "level_pack." + packId));
    }

    void Win(const std::string& levelId) {
        ASSERT_TRUE(GoOnTo(levelId)) << Message();
        const GameplayManager& manager = PlayScene()->Manager();
        ASSERT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), rounds.at(levelId), [this] { return program->RunFrame(MainLoop::FixedDelta); },
            [&manager] { return manager.gameState->HasEnded(); }));
        ASSERT_EQ(manager.gameState->roundResult.endResult, EndResult::Win);
        ASSERT_EQ(manager.gameState->goldIndexesFound.size(), 3u);
    }
};

TEST_F(JourneyTest, LeadsThroughTheWholeKingdomByItsRecordedRounds) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    ZBPUserAppData::Current().createAccountModalDisplayedAt = DateTimeHelper::NowISO8601String(); // stays a guest
    ASSERT_NO_FATAL_FAILURE(LeaveFirstLevel());
    for (const std::string& realmId : context.kingdomIndex.realms) {
        const std::vector<std::string> packs = context.realmIndexById.Find(realmId)->levelPacks;
        for (const std::string& packId : packs) {
            ASSERT_NO_FATAL_FAILURE(EnterPack(packId, realmId, packId == packs.front())) << packId;
            const std::vector<std::string> levels = context.levelPackIndexById.Find(packId)->levels;
            for (const std::string& levelId : levels) {
                ASSERT_NO_FATAL_FAILURE(Win(levelId)) << levelId;
                const auto& things = PlayScene()->Manager().Environment().Definition().ObjectCountByName();
                EXPECT_EQ(things.Find("gem_portal") != nullptr, levelId == levels.back()) << levelId;
            }
        }
    }
    EXPECT_TRUE(GoOnUntil([this] {
        const Modal* modal = PlayScene() ? PlayScene()->Modals().DisplayedModal() : nullptr;
        return modal && modal->HeaderText().Shown() == "The whole kingdom!";
    }));
    for (const auto& [packId, pack] : context.levelPackProgressById)
        EXPECT_EQ(pack->progressState, ProgressState::GoldCompleted) << packId;
}

} // namespace
} // namespace warren
