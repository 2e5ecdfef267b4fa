// An administrator uses the console by keyboard, in the running game.

#include "app/WithAdministrator.h"

#include "admin/Admin.h"
#include "admin/console/ClientConsoleComponent.h"
#include "backend/LevelFileManager.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/TextField.h"

namespace warren {
namespace {

// A console module that only records the arguments it gets, so that a test can see how a line was
// split.
struct Reset final : Component, IClientConsoleModule {
    std::vector<std::string> arguments;

    std::vector<std::string> Commands() const override { return {"reset"}; }
    void HandleCommand(const std::string&, const std::vector<std::string>& given) override { arguments = given; }
};

struct ClientConsoleTest : WithAdministrator<AppTest> {
    ClientConsoleTest() {
        width = 640;
        height = 360;
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
    }

    void AddModules(App& game) override {
        AppTest::AddModules(game);
        AddAdmin(game);
    }

    ClientConsoleComponent& Console() { return *program->GetScene().Find<ClientConsoleComponent>(); }
    const std::string& Line() { return Console().Owner().GetComponentsInChildren<TextField>(true).front()->Text(); }

    void Write(const std::string& text) {
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        // Leaves the last byte of the event's buffer for the terminating null. Longer text is cut
        // off.
        text.copy(event.text.text, sizeof event.text.text - 1);
        SDL_PushEvent(&event);
        RunTicks(1);
    }
    // Presses the key for the console. Like on a real keyboard, the key also types its character.
    void PressBackQuote() {
        // The character follows while the key is still down, and only if the console counts as
        // open at that moment.
        PushKey(SDL_SCANCODE_GRAVE, true);
        if (Console().IsOpen())
            Write("`");
        RunTicks(2);
        PushKey(SDL_SCANCODE_GRAVE, false);
        RunTicks(2);
    }
    // The console must be closed before this call, because the key would otherwise close it. The
    // line must not be empty, because Return then leaves the console open.
    void RunCommand(const std::string& line) {
        PressBackQuote();
        ASSERT_TRUE(Console().IsOpen());
        Write(line);
        PressKey(SDL_SCANCODE_RETURN);
        EXPECT_FALSE(Console().IsOpen());
    }
    Vector2 RabbitsPlace() { return PlayScene()->Manager().Environment().localPlayer->WorldCenter(); }
    const std::string& WornSkin() { return UserData::Current().equippedRabbit.skinName; }
};

TEST_F(ClientConsoleTest, SkinCommandChangesTheRabbit) {
    Play();
    PressBackQuote();
    EXPECT_FALSE(Console().IsOpen()) << "guests must not be able to open the console";
    BecomeAdmin();

    PressBackQuote();
    EXPECT_TRUE(Console().IsOpen());
    // The name is in capitals on purpose: the skin worn must become "luna", while the history must
    // keep the line as it was typed.
    Write("skin LUNA");
    const Vector2 place = RabbitsPlace();
    PressKey(SDL_SCANCODE_D, 10);
    EXPECT_EQ(RabbitsPlace(), place) << "keys typed into the console must not move the rabbit";
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_FALSE(Console().IsOpen());
    EXPECT_EQ(WornSkin(), "luna");
    // The Return key that sends the command must not also open the menu.
    EXPECT_FALSE(PlayScene()->IsPulloutMenuDisplayed());
    // The same key press moves the rabbit once the console is closed. Without this, the check
    // above could pass just because the rabbit can't move.
    PressKey(SDL_SCANCODE_D, 10);
    EXPECT_NE(RabbitsPlace(), place);

    PressBackQuote();
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_TRUE(Console().IsOpen()) << "an empty line must not close the console";
    PressKey(SDL_SCANCODE_UP);
    EXPECT_EQ(Line(), "skin LUNA");
    PressBackQuote();
    EXPECT_FALSE(Console().IsOpen());
    // Reopens the console to see whether the closing key left its character behind, either in the
    // line or in the history.
    PressBackQuote();
    PressKey(SDL_SCANCODE_UP);
    EXPECT_EQ(Line(), "skin LUNA") << "the key that closed the console must not be added to the line";
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(Console().IsOpen());
    // Gives the menu time to appear, in case the Escape key also reached the game.
    RunTicks(20);
    EXPECT_FALSE(PlayScene()->IsPulloutMenuDisplayed());
}

TEST_F(ClientConsoleTest, CommandsFindTheirModulesAndReportErrors) {
    Play();
    BecomeAdmin();
    // Each wrong line and the message it must cause. "nan" must be refused as a number of seconds,
    // and "Fly" is reported in lower case.
    struct {
        const char* line;
        const char* toast;
    } const mistakes[] = {
        {"skin", R"(Usage: skin <skin_name | "cycle <seconds|stop>">)"},
        {"skin cycle", R"(Usage: skin cycle <seconds|"stop">)"},
        {"skin cycle nan", R"(Usage: skin cycle <seconds|"stop">)"},
        {"Fly high", "Unknown command: fly"},
        {"play", "Usage: play <level_id>"},
    };
    for (const auto& [line, toast] : mistakes) {
        RunCommand(line);
        // Waits for the exact text, because the message of the previous line may still be on the
        // screen.
        EXPECT_TRUE(WaitUntil([&] { return ToastText() == toast; })) << line << ": " << ToastText();
    }

    // Stores the level being played, forest_1, in the data folder, and shows its address as a
    // toast.
    RunCommand("keep");
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "warren://build/forest_1"; })) << ToastText();
    EXPECT_TRUE(LevelFileManager::Load(folder.Path() / "levels" / "forest_1"));

    RunCommand("play sink_or_swim");
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "sink_or_swim"; })) << ToastText();

    auto& reset = program->GetScene().Create("reset").AddComponent<Reset>();
    // The two spaces enclose an empty argument, which must be kept, and the line is put in lower
    // case: "RESET  Now" gives the command "reset" with the arguments "" and "now".
    RunCommand("RESET  Now");
    EXPECT_EQ(reset.arguments, (std::vector<std::string>{"", "now"}));
    // A second module with the same command. The warning must come as soon as the console opens,
    // before a command is typed.
    program->GetScene().Create("other").AddComponent<Reset>();
    PressBackQuote();
    EXPECT_EQ(ToastText(), "Warning: Conflicting command handlers: reset");
    PressKey(SDL_SCANCODE_ESCAPE);
}

TEST_F(ClientConsoleTest, SkinsCycleUntilTheyAreStopped) {
    Play();
    BecomeAdmin();
    // Returns true as soon as the worn skin differs from the one at the call, and false if it
    // stays the same for 30 ticks.
    const auto changes = [this] {
        const std::string before = WornSkin();
        for (int i = 0; i < 30 && WornSkin() == before; ++i)
            RunTicks(1);
        return WornSkin() != before;
    };
    // Zero seconds is a valid interval, unlike "nan" in the test above.
    RunCommand("skin cycle 0");
    EXPECT_TRUE(changes());
    RunCommand("skin cycle 0,1");
    EXPECT_TRUE(changes());
    RunCommand("skin cycle stop");
    // Here the whole 30 ticks must pass without a change.
    EXPECT_FALSE(changes());
}

} // namespace
} // namespace warren
