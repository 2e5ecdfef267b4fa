/*
 * Feeds synthetic SDL events straight into the canvas and checks the stored text, the displayed
 * text and the callbacks of a text field. Make builds the field from JSON, connects the callbacks
 * to the two recording vectors, runs a frame and clicks the field so that it has the selection.
 * After that, Type and Key report whether the canvas used the event, which tells a test whether a
 * key would still reach shortcuts elsewhere. Clipboard tests call OpenWindow before Make. The test
 * of several lines builds its own text area instead of calling Make, so the vectors stay empty
 * there.
 */
#include "GraphicsDriver.h"
#include "Interface.h"

#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/TextField.h"
#include "ui/panels/ModalDisplayer.h"

#include <cstring>

namespace warren {
namespace {

struct TextFieldTest : Interface {
    TextField* field = nullptr;
    // One entry per onValueChanged call, in order, so both the number of calls and the text that
    // each one passed can be checked.
    std::vector<std::string> changes;
    std::vector<std::string> ends;

    // The clipboard needs a window.
    std::unique_ptr<Window> window;

    void OpenWindow() {
        window = std::move(*Window::Open({.title = "Test", .width = 64, .height = 64, .isOffscreen = true}));
        KeepGraphicsDriverLoaded();
    }

    // `settings` is spliced into the JSON as the whole value of "TextField", so it must be a
    // complete object with its braces.
    void Make(const char* settings = "{}") {
        Read(std::string(R"({"field": {"is": "text_field", "Element": {"width": 120}, "TextField": )") + settings +
             "}}");
        Open();
        field = &canvas->Make<TextField>("field");
        field->onValueChanged.AddForever([this](const std::string& text) { changes.push_back(text); });
        field->onEndEdit.AddForever([this](const std::string& text) { ends.push_back(text); });
        RunFrame();
        Click(*field);
    }

    bool Type(const char* text) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_TEXTINPUT;
        // SDL's buffer holds 32 bytes including the terminator, so a longer text is cut and at
        // most 31 bytes arrive per call.
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        return canvas->Handle(event);
    }
    // `key` is the symbol that the keyboard layout yields, and `place` is the physical key.
    // They're separate so that a test can press a key whose symbol isn't Latin.
    bool Key(SDL_Keycode key, int modifiers = 0, SDL_Scancode place = SDL_SCANCODE_UNKNOWN) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        event.key.keysym.scancode = place;
        event.key.keysym.mod = static_cast<uint16_t>(modifiers);
        return canvas->Handle(event);
    }
    std::string Shown() const { return Child<Label>(*field, "text").Shown(); }
};

TEST_F(TextFieldTest, TypedTextReachesOnlyTheField) {
    // The limit counts characters, not bytes: "häse n" has 6 characters but 7 bytes. The line
    // break becomes a space, and the emoji would be the seventh character, so it's dropped.
    Make(R"({"maxLength": 6})");
    EXPECT_TRUE(Type("häs"));
    // A key press that adds no text itself must still count as used, or the letter would also
    // trigger a shortcut.
    EXPECT_TRUE(Key(SDLK_s));
    EXPECT_TRUE(Key(SDLK_SPACE));
    EXPECT_TRUE(Type("e\nn👍"));
    EXPECT_EQ(field->Text(), "häse n");
    // The caret moves between the space and the "n", so Backspace removes the space.
    EXPECT_TRUE(Key(SDLK_LEFT));
    EXPECT_TRUE(Key(SDLK_BACKSPACE));
    EXPECT_EQ(field->Text(), "häsen");
    EXPECT_EQ(changes, (std::vector<std::string>{"häs", "häse n", "häsen"}));
    // A field with a single line has no use for these keys and leaves them to others.
    for (const SDL_Keycode key : {SDLK_UP, SDLK_TAB, SDLK_RETURN})
        EXPECT_FALSE(Key(key)) << SDL_GetKeyName(key);

    // Setting the text that is already there reports nothing. Only "Fuchs" does, which makes 4
    // changes after the 3 above.
    field->SetText("häsen");
    field->SetText("Fuchs");
    EXPECT_EQ(changes.size(), 4u);
    EXPECT_TRUE(ends.empty());
    // This point lies outside the field. The press takes the selection away, and that ends the
    // edit; neither Return nor SetText did. Typed text is then no longer used.
    Press({5, 5});
    EXPECT_EQ(ends, std::vector<std::string>{"Fuchs"});
    EXPECT_FALSE(Type("x"));
}

TEST_F(TextFieldTest, TheCaretMovesByVisibleCharacters) {
    Make();
    // The family is one visible character made of five code points: three people and two joiners.
    // One Backspace must remove all 18 bytes of it, or a broken emoji would remain.
    Type("a👨‍👩‍👧é");
    Key(SDLK_BACKSPACE);
    EXPECT_EQ(field->Text(), "a👨‍👩‍👧");
    Key(SDLK_BACKSPACE);
    EXPECT_EQ(field->Text(), "a");
}

TEST_F(TextFieldTest, SelectsCopiesAndPastes) {
    OpenWindow();
    Make();
    Type("one two");
    // Selects the last word, so the cut puts "two" on the clipboard. The later pastes in this test
    // rely on it still being there.
    Key(SDLK_LEFT, KMOD_LSHIFT | KMOD_LCTRL);
    Key(SDLK_x, KMOD_LCTRL);
    EXPECT_EQ(field->Text(), "one ");
    Key(SDLK_HOME);
    Key(SDLK_v, KMOD_LCTRL);
    EXPECT_EQ(field->Text(), "twoone ");
    Key(SDLK_a, KMOD_LCTRL);
    Type("x");
    EXPECT_EQ(field->Text(), "x");

    constexpr SDL_Keycode Em = 0x43C; // a Cyrillic character, on the key that has the V on Latin keyboards
    // The symbol isn't a Latin V, so the shortcut must be recognized by the scancode. Only the
    // first text event after it is swallowed; the second one is typed.
    Key(Em, KMOD_LCTRL, SDL_SCANCODE_V);
    Type("м");
    EXPECT_EQ(field->Text(), "xtwo") << "the character that belongs to the shortcut must not be typed";
    Type("м");
    EXPECT_EQ(field->Text(), "xtwoм");
    SDL_SetClipboardText("");
}

// The first typed text replaces the old one, no matter how the field was selected. The next click sets the caret.
TEST_F(TextFieldTest, TypingReplacesTheOldTextOfASelectedField) {
    Make(R"({"text": "New realm"})");
    const Rect frame = field->GetComponent<Element>()->RectOnCanvas();
    // Takes the selection away with a press outside, restores the old text, lets `come` select the
    // field in its own way, and returns what typing makes of it.
    const auto comeAgain = [&](auto come) {
        Press({5, 5});
        Release({5, 5});
        field->SetText("New realm");
        come();
        Type("Meadow");
        return field->Text();
    };
    Type("Meadow");
    EXPECT_EQ(field->Text(), "Meadow");
    Click(*field);
    EXPECT_EQ(comeAgain([&] { canvas->Select(&field->Owner()); }), "Meadow");
    EXPECT_EQ(comeAgain([&] {
                  // A click on a field that code has selected still counts as the first click, so
                  // typing replaces the text.
                  canvas->Select(&field->Owner());
                  Click(*field);
              }),
              "Meadow");
    EXPECT_EQ(comeAgain([&] {
                  Click(*field);
                  // This is the second click. It lands to the right of the text, so the caret goes
                  // to the end and the typed word is appended.
                  Press({frame.XMax() - 5, frame.y + 20});
                  Release({frame.XMax() - 5, frame.y + 20});
              }),
              "New realmMeadow");
}

TEST_F(TextFieldTest, TypingContinuesAfterAModal) {
    Make();
    Type("Home ");
    auto& messages = *canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
    messages.DisplayModal(messages.Create("modal"));
    RunFrame();
    // While the modal is open, the field must not get text. Once it's dismissed, the field
    // continues at the old caret without a click, and "Home " isn't replaced.
    EXPECT_FALSE(Type("x"));
    messages.DismissModal();
    RunFrame();
    EXPECT_TRUE(Type("sweet home"));
    EXPECT_EQ(field->Text(), "Home sweet home");
}

TEST_F(TextFieldTest, ShowsUnconfirmedTextWithoutStoringIt) {
    Make();
    Type("ab");
    Key(SDLK_LEFT);
    SDL_Event event;
    SDL_zero(event);
    // An input method sends this event while the player is still composing. The caret is between
    // "a" and "b", so the label shows "anib", but the stored text changes only with the confirmed
    // input.
    event.type = SDL_TEXTEDITING;
    std::strcpy(event.edit.text, "ni");
    EXPECT_TRUE(canvas->Handle(event));
    EXPECT_EQ(Shown(), "anib");
    EXPECT_EQ(field->Text(), "ab");
    Type("に");
    EXPECT_EQ(field->Text(), "aにb");
}

TEST_F(TextFieldTest, HidesPasswordsAndKeepsThemFromTheClipboard) {
    OpenWindow();
    SDL_SetClipboardText("before");
    Make(R"({"isPassword": true})");
    Type("geheim");
    EXPECT_EQ(Shown(), "••••••");
    Key(SDLK_a, KMOD_LCTRL);
    Key(SDLK_c, KMOD_LCTRL);
    // SDL allocates the returned string, and the caller must free it with SDL_free.
    char* text = SDL_GetClipboardText();
    EXPECT_STREQ(text, "before");
    SDL_free(text);
}

TEST_F(TextFieldTest, AReadOnlyFieldCannotBeChanged) {
    Make(R"({"isReadOnly": true, "text": "link"})");
    // The event counts as used although the text stays the same, so typing into a read-only field
    // can't trigger anything else.
    EXPECT_TRUE(Type("x"));
    Key(SDLK_BACKSPACE);
    EXPECT_EQ(field->Text(), "link");
}

// The caret is always visible, and a click finds the right position.
TEST_F(TextFieldTest, ALongTextScrollsWithTheCaret) {
    Make();
    Type("a text that is much longer than its field");
    RunFrame();
    RunFrame();
    const Rect caret = Child<Element>(*field, "caret").RectOnCanvas();
    const Rect frame = field->GetComponent<Element>()->RectOnCanvas();
    EXPECT_GT(caret.x, frame.x + frame.width / 2);
    EXPECT_LT(caret.XMax(), frame.XMax());
    // Presses near the left edge, where the scrolled text shows one of its later characters. If
    // the click ignored the scrolling, the bar would land near the start of the text.
    Press({frame.x + 12, frame.y + 20});
    Release({frame.x + 12, frame.y + 20});
    Type("|");
    EXPECT_GT(field->Text().find('|'), 10u);
}

TEST_F(TextFieldTest, SeveralLinesCanBeEdited) {
    Read(R"({"area": {"is": "text_area", "Element": {"width": 160, "height": 80}}})");
    Open();
    field = &canvas->Make<TextField>("area");
    RunFrame();
    Click(*field);
    Type("one");
    // Unlike in a field with a single line, Return is used here and inserts a line break.
    EXPECT_TRUE(Key(SDLK_RETURN));
    Type("two");
    // The caret keeps its column: from the end of "two" it goes to the end of "one".
    Key(SDLK_UP);
    Type("|");
    EXPECT_EQ(field->Text(), "one|\ntwo");
    Key(SDLK_DOWN);
    Key(SDLK_HOME);
    Type(">");
    EXPECT_EQ(field->Text(), "one|\n>two");
    Key(SDLK_END);
    Type("\n\nthen much more than there is room for, and averyveryverylongwordwithoutanyend in it");
    RunFrame();

    // Every line can be clicked, the caret is visible, and the text hasn't shrunk.
    DrawList list;
    canvas->Draw(list);
    EXPECT_EQ(Child<Label>(*field, "text").ShrunkTo(), 1);
    const Rect frame = field->GetComponent<Element>()->RectOnCanvas();
    const auto caret = [&] { return Child<Element>(*field, "caret").RectOnCanvas(); };
    EXPECT_GT(caret().y, frame.y);
    EXPECT_LT(caret().YMax(), frame.YMax());
    SDL_Event wheel;
    SDL_zero(wheel);
    wheel.type = SDL_MOUSEWHEEL;
    // Scrolls far enough to show the first line. Vertical positions grow upwards, so a caret below
    // the frame has a smaller y than the frame.
    wheel.wheel.preciseY = 100;
    canvas->Handle(wheel);
    EXPECT_GT(frame.y, caret().y) << "the player must be able to scroll away from the caret";
    // The press is near the top right corner, beside the first line, so "!" goes to the end of
    // "one|".
    Press({frame.XMax() - 5, frame.YMax() - 20});
    Release({frame.XMax() - 5, frame.YMax() - 20});
    Type("!");
    EXPECT_EQ(field->Text().substr(0, 6), "one|!\n");
    EXPECT_FALSE(Key(SDLK_TAB));

    // The field loses the selection and gets it back, as after a message.
    const std::string written = field->Text();
    canvas->Select(nullptr);
    canvas->Select(&field->Owner());
    Type("?");
    EXPECT_EQ(field->Text().size(), written.size() + 1)
        << "typing must not replace the text after the field is selected again";
}

} // namespace
} // namespace warren
