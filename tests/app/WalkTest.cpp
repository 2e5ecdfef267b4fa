// Somebody presses whatever there is, while the backend answers late, twice or never. WARREN_WALKS says how often; the
// seed of the first walk is WARREN_WALK_SEED.

#include "AppFixture.h"
#include "AuthorsMoves.h"

#include "core/LanguageHelper.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "ui/Control.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/ActivityView.h"

#include <atomic>
#include <cstdlib>
#include <mutex>

namespace warren {
namespace {

// Text that isn't a number counts as 0, not as the usual value.
int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

// A backend on a bad line.
class MoodyBackend {
public:
    explicit MoodyBackend(const std::filesystem::path& folder)
        : _backend({.folder = folder, .admins = {}}),
          _http({}, [this](const IncomingRequest& request) { return Answer(request); }) {}

    // Written by the test while the server's handler reads it.
    std::atomic<bool> isMoody = false;
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(_http.Port()); }

private:
    OutgoingAnswer Answer(const IncomingRequest& request) {
        // Of the six moods, 0 and 5 answer normally.
        const int mood = isMoody ? NextMood() : 0;
        // The request is carried out before the mood shows. With mood 3 the work is done, although
        // the game hears of a failure.
        OutgoingAnswer answer = _backend.Answer(request);
        // Carries out the request a second time, as if it had arrived twice. The game sees the
        // second answer, which may differ from the first.
        if (mood == 1)
            return _backend.Answer(request);
        if (mood == 2)
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
        if (mood == 4)
            std::this_thread::sleep_for(std::chrono::seconds(3));
        if (mood == 3)
            return {.status = 502, .json = "<html>Bad gateway", .file = {}, .eTag = {}, .cookie = {}};
        return answer;
    }
    // The lock covers only the draw, not the waiting in Answer(), so a slow answer doesn't keep
    // other requests from getting their mood.
    int NextMood() {
        const std::scoped_lock lock(_mutex);
        return _random.Next(6);
    }

    // The order matters: _http calls the handler, which uses the three members before it. It is
    // therefore created last and destroyed first.
    std::mutex _mutex;
    Random _random{1};
    Backend _backend;
    HttpServer _http;
};

struct WalkTest : AppTest {
    MoodyBackend backend{folder.Path() / "theirs"};
    // Later walks go on with the same generator. A seed repeats the choices, but not the moments
    // at which answers arrive.
    Random random{Setting("WARREN_WALK_SEED", 1)};

    // A frame runs between press and release, so that the game sees the key held down. The release
    // waits for the next frame.
    void Tap(SDL_Scancode key) {
        PushKey(key, true);
        (void)program->RunFrame(MainLoop::FixedDelta);
        PushKey(key, false);
    }

    // SDL counts y from the top, `pixel` from the bottom: with a height of 700, y = 100 becomes
    // 600. The motion comes first, so that the pointer is in place before the button goes down.
    void PushClick(Vector2 pixel) {
        for (const Uint32 type : {SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
            PushMouse(type, {pixel.x, static_cast<float>(height) - pixel.y});
    }

    // Sends mouse events to the middle of a random control instead of calling Click(), so the
    // click takes the same way through the game as a player's.
    void ClickSomething() {
        const std::vector<Control*> controls = program->GetScene().FindAll<Control>();
        if (controls.empty())
            return;
        const Element& element =
            *controls[static_cast<size_t>(random.Next(static_cast<int>(controls.size())))]->GetComponent<Element>();
        const Rect rect = element.RectOnCanvas();
        PushClick(Vector2{rect.x + rect.width / 2, rect.y + rect.height / 2} * element.GetCanvas()->PixelsPerUnit());
    }

    void DoSomething() {
        // Escape is listed twice, which gives it two chances in nine.
        constexpr std::array Keys = {SDL_SCANCODE_UP,     SDL_SCANCODE_DOWN,   SDL_SCANCODE_LEFT,
                                     SDL_SCANCODE_RIGHT,  SDL_SCANCODE_RETURN, SDL_SCANCODE_ESCAPE,
                                     SDL_SCANCODE_ESCAPE, SDL_SCANCODE_R,      SDL_SCANCODE_TAB};
        constexpr std::array Links = {"warren://kingdomLobby",  "warren://kingdomPlay", "warren://realmLobby",
                                      "warren://communityPlay", "warren://play/nobody", "warren://redeemCode/nothing"};
        const auto any = [this](const auto& list) { return list[static_cast<size_t>(random.Next(std::size(list)))]; };
        // One case in twelve opens a link, one changes the language, four click and the remaining
        // six press a key.
        switch (random.Next(12)) {
        case 0:
            return app->Links().OnDeepLinkActivated(any(Links));
        case 1:
            return app->SetLanguageCode(any(LanguageCode::All));
        case 2:
        case 3:
        case 4:
        case 5:
            return ClickSomething();
        default:
            return Tap(any(Keys));
        }
    }

    // Whatever is open is closed by its own means.
    bool ComesToRest() {
        return WaitUntil([this] {
            if (Message() == "LevelRemovedModal") // the others go by themselves
                app->Modals().Displayer().DisplayedModal()->ActionButton().Click();
            if (app->Transitioner().IsTransitioning() || !Message().empty() ||
                !program->GetScene().Find<GameplayScene>())
                return false;
            // At rest, the keys belong to the lowest layer and no activity is displayed.
            const bool isFree = interface->Keys().IsActive(KeyListenerLayer::Base) && !ActivityCount();
            // Presses Escape in frames 40, 80 and so on, and releases it in frames 20, 60 and so
            // on. Each press closes at most what is open at that time, so this goes on until
            // nothing is left.
            if (!isFree && program->GetScene().clock.frame % 20 == 0)
                PushKey(SDL_SCANCODE_ESCAPE, program->GetScene().clock.frame % 40 == 0);
            return isFree;
        });
    }
    // Text for the failure message: the scene, then the modals by name, then what else keeps the
    // game from resting.
    std::string WhatIsOpen() {
        std::string open = app->Transitioner().SceneName();
        for (const Modal* modal : program->GetScene().FindAll<Modal>())
            open += " " + modal->Owner().name;
        for (const PulloutMenuScene* scene : program->GetScene().FindAll<PulloutMenuScene>())
            open += scene->IsPulloutMenuDisplayed() ? " menu" : "";
        return open + (app->Transitioner().IsTransitioning() ? " transition" : "") + (ActivityCount() ? " busy" : "");
    }
    size_t ActivityCount() { return program->GetScene().FindAll<ActivityView>().size(); }
};

TEST_F(WalkTest, WhateverIsPressedTheGameIsThereInTheEnd) {
    Start(backend.Url());
    // The first start has a good line, since the walk needs a game that can be played.
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    const int walks = Setting("WARREN_WALKS", 2);
    for (int walk = 0; walk < walks; ++walk) {
        backend.isMoody = true;
        for (int step = 0; step < 25; ++step) {
            DoSomething();
            // Runs 1 to 12 frames, so that the next move can fall into the middle of a transition
            // or a request.
            for (int i = random.Next(12); i >= 0; --i) {
                // False means that the game has ended. It is started again, and the rest of the
                // walk takes place in the new one.
                if (program->RunFrame(MainLoop::FixedDelta))
                    continue;
                Close(); // the button that leaves the game is there to be pressed, too
                Start(backend.Url());
            }
            // Lets real time pass, in which the answers of the server can arrive.
            std::this_thread::sleep_for(std::chrono::milliseconds(random.Next(20)));
        }
        // From here on requests are answered normally. Answers already delayed may still take up
        // to three seconds.
        backend.isMoody = false;
        ASSERT_TRUE(ComesToRest()) << "walk " << walk << ": " << WhatIsOpen();
        // Restarts and scene changes must not leave a second menu scene behind.
        EXPECT_EQ(program->GetScene().FindAll<PulloutMenuScene>(true).size(), 1U);
    }
}

} // namespace
} // namespace warren
