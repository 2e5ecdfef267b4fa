// Presses random buttons and keys in the whole game, while the backend responds late, twice or not at all. Now and then
// does what a player would: wins a level, enters a gate, or builds and publishes a level. Nothing may block the player
// for ten seconds. WARREN_WALKS is the number of walks, and WARREN_WALK_SEED the seed of the first one. Long walks
// print what they saw, and the memory in use.

#include "AdminFixture.h"
#include "InProject.h"
#include "app/BlockedPlayer.h"

#include "backend/records/User.h"
#include "core/LanguageHelper.h"
#include "engine/RecordFile.h"
#include "server/HttpServer.h"
#include "shell/BuilderNavigator.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/Control.h"
#include "ui/keys/KeyListenerLayer.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/publishing/ValidationScene.h"

#include <atomic>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <mutex>
#include <set>

namespace warren {
namespace {

int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

int MegabytesInUse() {
    std::ifstream file("/proc/self/statm");
    int64_t pages = 0;
    file >> pages >> pages;
    return static_cast<int>(pages * 4096 / 1'000'000);
}

// A backend with an unreliable connection.
class MoodyBackend {
public:
    MoodyBackend(const std::filesystem::path& folder, const std::string& admin)
        : _backend({.folder = folder, .admins = {admin}}) {
        Come();
    }

    std::atomic<bool> isMoody = false;
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }

    // Stops responding until Come() is called.
    void Go() { _http.reset(); }
    void Come() {
        if (_http)
            return;
        _http = std::make_unique<HttpServer>(HttpServer::Settings{.port = _port},
                                             [this](const IncomingRequest& request) { return Answer(request); });
        _port = _http->Port();
    }

private:
    OutgoingResponse Answer(const IncomingRequest& sent) {
        const int mood = isMoody ? NextMood() : 0;
        IncomingRequest request = sent;
        if (sent.bodySize > 0)
            request.SetBody(sent.readBody()); // keeps the body, because some requests are answered twice
        OutgoingResponse response = _backend.Answer(request);
        if (mood == 1)
            return _backend.Answer(request);
        if (mood == 2)
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
        if (mood == 4)
            std::this_thread::sleep_for(std::chrono::seconds(3));
        if (mood == 3)
            return {.status = 502, .json = "<html>Bad gateway", .file = {}, .eTag = {}, .cookie = {}};
        return response;
    }
    int NextMood() {
        const std::scoped_lock lock(_mutex);
        return _random.Next(6);
    }

    std::mutex _mutex;
    Random _random{1};
    Backend _backend;
    int _port = 0;
    std::unique_ptr<HttpServer> _http;
};

struct WalkTest : AdminTest {
    MoodyBackend server{FolderOfNobodyElse(), Admin};
    Random random{Setting("WARREN_WALK_SEED", 1)};
    std::set<std::string> seen;
    std::map<std::string, Replay> rounds;
    HeldTime held;

    WalkTest() {
        patience = PatienceOfPlayer;
        for (const auto& file : std::filesystem::directory_iterator(InProject("content/levels"))) {
            if (file.path().extension() != ".json")
                continue;
            if (const auto level = ReadRecord<Level>(file.path()))
                rounds.emplace(level->id, *level->validation->replay->GetReplay());
        }
    }

    std::filesystem::path FolderOfNobodyElse() {
        backend.reset();
        return serverFolder.Path();
    }

    // Logs in as an administrator, who can open every screen.
    void StayAdmin() {
        if (!User::Current().isAdmin)
            (void)Await(app->Client<RemoteUserManager>().Login(Admin, Password, nullptr));
    }

    // Returns false if the game has restarted.
    bool Step() {
        constexpr float Patience = 10;
        if (!RunFrame()) {
            Close(); // the button that quits the game may have been pressed
            Start(server.Url());
            held = {};
            return false;
        }
        const bool wasPatient = held.Seconds() < Patience;
        held.Advance(*app, MainLoop::FixedDelta);
        if (wasPatient && held.Seconds() >= Patience)
            ADD_FAILURE() << "the player was blocked for too long: " << held.Describe() << "in " << WhatIsOpen();
        return true;
    }
    void Steps(int count) {
        while (count-- > 0)
            (void)Step();
    }

    Vector2 AnyPixel() { return {static_cast<float>(random.Next(width)), static_cast<float>(random.Next(height))}; }
    void PushClick(Vector2 pixel) {
        for (const Uint32 type : {SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
            PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y});
    }
    void Drag(Vector2 from, Vector2 to) {
        const auto push = [this](Uint32 type, Vector2 pixel) {
            PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y});
            (void)Step();
        };
        push(SDL_MOUSEMOTION, from);
        push(SDL_MOUSEBUTTONDOWN, from);
        for (int step = 1; step <= 4; ++step)
            push(SDL_MOUSEMOTION, from + (to - from) * (static_cast<float>(step) / 4));
        push(SDL_MOUSEBUTTONUP, to);
    }
    void TouchSomewhere() {
        const Vector2 pixel = AnyPixel();
        for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            SDL_Event event = EventOf(type);
            event.tfinger.x = pixel.x / static_cast<float>(width);
            event.tfinger.y = pixel.y / static_cast<float>(height);
            SDL_PushEvent(&event);
            Steps(random.Next(20));
        }
    }
    void TypeSomething() {
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        constexpr std::array<std::string_view, 5> Texts = {"7", "-1", "ada", "ada@example.org", "für 兎"};
        Texts[static_cast<size_t>(random.Next(std::size(Texts)))].copy(event.text.text, sizeof(event.text.text) - 1);
        SDL_PushEvent(&event);
    }

    void ClickSomething() {
        const std::vector<Control*> controls = program->GetScene().FindAll<Control>();
        if (controls.empty())
            return;
        const Element& element =
            *controls[static_cast<size_t>(random.Next(static_cast<int>(controls.size())))]->GetComponent<Element>();
        PushClick(element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit());
    }

    // -- What players usually do

    GameplayScene* Play() { return program->GetScene().Find<GameplayScene>(); }

    // Restarts the level, and repeats the moves of its hint.
    void WinLevel() {
        GameplayScene* play = Play();
        const auto round = rounds.find(play->LevelId());
        if (round == rounds.end())
            return;
        play->Play().EndRound(EndResult::Restart);
        Steps(2);
        if (Play() != play)
            return;
        (void)PlayLikeItsAuthor(
            play->Play().Game(), round->second, [this] { return Step(); },
            [&] { return Play() != play || play->Manager().gameState->HasEnded() || play->Manager().IsPaused(); });
    }

    void WalkTo(const std::string& id) {
        constexpr int LongestWay = 40;
        constexpr int TicksOfHop = 12;
        const GameplayScene* play = Play();
        for (int hop = 0; hop < LongestWay && Play() == play && CanHop(); ++hop) {
            const LevelEnvironment& environment = play->Manager().Environment();
            const LevelEntity* end = environment.EntityWithObjectId(id);
            const std::vector<Direction> way =
                end && environment.localPlayer ? WayInto(environment, *end) : std::vector<Direction>();
            if (way.empty())
                return;
            PushKey(ArrowFor(way.front()), true);
            Steps(2);
            PushKey(ArrowFor(way.front()), false);
            Steps(TicksOfHop);
        }
    }
    void WalkToSomething(const std::function<bool(const LevelEntity&)>& isWanted) {
        std::vector<std::string> ids;
        for (const LevelEntity* entity : Play()->Manager().Environment().AllEntities()) {
            if (isWanted(*entity))
                ids.push_back(entity->Id());
        }
        if (!ids.empty())
            WalkTo(ids[static_cast<size_t>(random.Next(static_cast<int>(ids.size())))]);
    }

    // Places gold beside the rabbit. Does nothing if an earlier press has closed the builder.
    void PlaceGold(int cellsFromRabbit) {
        const ZBPBuilderScene* builder = program->GetScene().Find<ZBPBuilderScene>();
        const TileObjectPtr rabbit =
            builder ? builder->Manager().Definition().TileObjectWithName("rabbit").object : nullptr;
        const EntityToolboxItem* card = rabbit ? builder->Hud().toolbox->Toolbox().GetToolboxItem("gold") : nullptr;
        if (!card)
            return;
        const Element& element = *card->GetComponent<Element>();
        const Vector2 screen = {static_cast<float>(width), static_cast<float>(height)};
        const Coordinate cell = rabbit->startCoordinate + Coordinate(cellsFromRabbit, 0);
        const Vector2 place = builder->Stage().OnScreen(LevelEnvironment::CenterForCoordinate(cell));
        Drag(element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit(), screen * 0.5f + place * (screen.y / 2));
    }
    void BuildLevel() {
        for (int i = 1; i <= 3; ++i)
            PlaceGold(i);
        PressKey(SDL_SCANCODE_P);
    }
    void WinOwnLevel() {
        for (int i = 0; i < 3; ++i)
            WalkToSomething([](const LevelEntity& entity) { return entity.itemComponent != nullptr; });
        WalkToSomething([](const LevelEntity& entity) { return entity.entityName == "portal_ground"; });
    }

    void PublishLevel(const Modal& question) {
        const Ref<const Modal> stillAsked = &question;
        Click(*Child<ToggleGroup>(question, "tags").Toggles().front());
        if (stillAsked)
            Click(question.ActionButton());
    }

    void DoNextThing() {
        const Scene& scene = program->GetScene();
        const ModalDisplayer* displayer = ModalDisplayer::TopMostDisplayer(scene);
        const Modal* question = displayer ? displayer->DisplayedModal() : nullptr;
        if (question && question->Owner().name == "TagLevelModal")
            return PublishLevel(*question);
        if (question || ModalDisplayer::AnyModalDisplayed(scene))
            return;
        if (scene.Find<ZBPBuilderScene>())
            return BuildLevel();
        if (!Play() || !Play()->Manager().gameState || !CanHop() || random.Next(8) == 0)
            return (void)app->Builder()->CreateLevel();
        if (scene.Find<ValidationScene>())
            return WinOwnLevel();
        if (scene.Find<LobbyScene>())
            return WalkToSomething([](const LevelEntity& entity) { return entity.portalComponent != nullptr; });
        WinLevel();
    }
    // Does four things in a row, because some are only possible in the scene that the previous one has opened.
    void PlayForAWhile() {
        for (int things = 4; things > 0; --things) {
            for (int ticks = 0; ticks < 200 && (ticks < 10 || !FindBlocker(*app).empty()); ++ticks) {
                (void)Step();
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
            }
            DoNextThing();
        }
    }

    void DoSomething() {
        constexpr std::array Keys = {SDL_SCANCODE_UP,     SDL_SCANCODE_DOWN,   SDL_SCANCODE_LEFT,   SDL_SCANCODE_RIGHT,
                                     SDL_SCANCODE_RETURN, SDL_SCANCODE_ESCAPE, SDL_SCANCODE_ESCAPE, SDL_SCANCODE_R,
                                     SDL_SCANCODE_TAB,    SDL_SCANCODE_DELETE, SDL_SCANCODE_SPACE,  SDL_SCANCODE_GRAVE};
        constexpr std::array Links = {"warren://kingdomLobby",
                                      "warren://kingdomPlay",
                                      "warren://realmLobby",
                                      "warren://communityPlay",
                                      "warren://play/nobody",
                                      "warren://redeemCode/nothing",
                                      "warren://build",
                                      "warren://build/walk",
                                      "warren://admin/KingdomManagerScene",
                                      "warren://admin/StoreManagerScene",
                                      "warren://admin/RewardManagerScene",
                                      "warren://admin/BuilderItemManagerScene",
                                      "warren://admin/BuilderGroupManagerScene"};
        const auto any = [this](const auto& list) { return list[static_cast<size_t>(random.Next(std::size(list)))]; };
        const bool isAsked = ModalDisplayer::AnyModalDisplayed(program->GetScene());
        if (isAsked && random.Next(4) == 0) // opens a link or closes the window, which mustn't remove the question
            return random.Next(2) ? app->Links().OnDeepLinkActivated(any(Links)) : program->Close();
        switch (random.Next(25)) {
        case 24:
            return PlayForAWhile();
        case 0:
            return app->Links().OnDeepLinkActivated(any(Links));
        case 1:
            return app->SetLanguageCode(any(LanguageCode::All));
        case 2:
        case 3:
            return Drag(AnyPixel(), AnyPixel());
        case 4:
            return TouchSomewhere();
        case 5:
            return TypeSomething();
        case 6:
        case 7:
        case 8:
        case 9:
        case 10:
            return PressKey(any(Keys));
        default:
            return ClickSomething();
        }
    }

    // Closes all messages and menus by their own buttons and keys, until the player can go on.
    bool ComesToRest() {
        return WaitUntil([this] {
            AnswerWhatStays();
            const PulloutMenuScene* scene = program->GetScene().Find<PulloutMenuScene>();
            if (app->Transitioner().IsTransitioning() || !Message().empty() || !scene)
                return false;
            const bool isFree = interface->Keys().IsActive(KeyListenerLayer::Base) && !ActivityCount();
            if (isFree && !CanHop())
                return false; // presses no key, because the level must continue by itself
            if (!isFree && program->GetScene().clock.frame % 20 == 0)
                PushKey(SDL_SCANCODE_ESCAPE, program->GetScene().clock.frame % 40 == 0);
            return isFree;
        });
    }
    // Whether the rabbit accepts moves. Also true if there is no level, or while a hint is playing.
    bool CanHop() {
        const GameplayScene* play = program->GetScene().Find<GameplayScene>();
        if (!play || !play->Manager().gameState)
            return true;
        const GameplayManager& manager = play->Manager();
        return manager.replayModule.IsPlaying() ||
               (manager.ShouldAcceptPlayerInput() && play->Play().Game().Controls().actionSet.isEnabled);
    }
    // Answers the messages that disappear neither by themselves nor with Escape.
    void AnswerWhatStays() {
        for (const ModalDisplayer* displayer : program->GetScene().FindAll<ModalDisplayer>()) {
            Modal* modal = displayer->DisplayedModal();
            if (modal && (modal->Owner().name == "LevelRemovedModal" || modal->Owner().name == "UnsavedEditsModal"))
                modal->ActionButton().Click();
        }
    }
    std::string WhatIsOpen() {
        std::string open = app->Transitioner().SceneName();
        for (const Modal* modal : program->GetScene().FindAll<Modal>())
            open += " " + modal->Owner().name;
        for (const PulloutMenuScene* scene : program->GetScene().FindAll<PulloutMenuScene>())
            open += scene->IsPulloutMenuDisplayed() ? " menu" : "";
        return open + (app->Transitioner().IsTransitioning() ? " transition" : "") + (ActivityCount() ? " busy" : "") +
               ", keys " + std::to_string(interface->Keys().CurrentActiveLayer());
    }
    size_t ActivityCount() { return program->GetScene().FindAll<ActivityView>().size(); }
};

TEST_F(WalkTest, GameStaysUsableWhateverIsPressed) {
    Start(server.Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    ASSERT_NO_FATAL_FAILURE(SignUp(Admin));
    const int walks = Setting("WARREN_WALKS", 3);
    constexpr std::array<std::pair<int, int>, 3> Sizes = {{{195, 422}, {422, 195}, {320, 240}}}; // phones and a tablet
    for (int walk = 0; walk < walks; ++walk) {
        StayAdmin();
        std::tie(width, height) = Sizes[static_cast<size_t>(walk) % Sizes.size()];
        program->GetWindow().SetResolution({width, height, 0});
        server.isMoody = true;
        for (int step = 0; step < 25; ++step) {
            if (random.Next(40) == 0)
                server.Go();
            DoSomething();
            Steps(1 + random.Next(12));
            seen.insert(WhatIsOpen());
            std::this_thread::sleep_for(std::chrono::milliseconds(random.Next(20)));
        }
        server.isMoody = false;
        server.Come();
        ASSERT_TRUE(ComesToRest()) << "walk " << walk << ": " << WhatIsOpen();
        EXPECT_EQ(program->GetScene().FindAll<PulloutMenuScene>(true).size(), 1U);
        if (walk % 100 == 99)
            std::cout << "walk " << walk + 1 << ": " << MegabytesInUse() << " MB" << std::endl;
    }
    for (const std::string& what : walks >= 100 ? seen : std::set<std::string>())
        std::cout << "saw " << what << std::endl;
}

} // namespace
} // namespace warren
