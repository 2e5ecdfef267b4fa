/*
 * Runs message bubbles through hand-fed frames and checks when they can be seen, where they lie
 * and what replaces them. The first two tests step a lone MessageDisplay. The later ones use a
 * level stage with loaded media, and except for the overlap test they build a small level, send a
 * message to one of its entities, let time pass with Wait and then look at what LevelMessages
 * draws. Visibility is judged by the drawn vertices and not by a flag, so a bubble that draws
 * nothing counts as hidden.
 */
#include "core/RectExtensions.h"
#include "engine/MainLoop.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "presentation/EntityView.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/messages/FirstHints.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/destruction/DestroyComponent.h"

#include <algorithm>
#include <array>
#include <set>
#include <tuple>

namespace warren {
namespace {

constexpr float Frame = 0.02f;

// At 0.02 s per frame, 5 frames (0.1 s) reach half opacity. After 49 frames (0.98 s) the message
// is still opaque, just before the delay of 1 s ends. At 55 frames (1.1 s) it is fading, and at 62
// frames (1.24 s) it is gone.
TEST(MessageDisplayTest, AMessageFadesInStaysAndFadesOut) {
    SpriteCache sprites;
    Fonts fonts(sprites);
    const Terms terms;
    MessageDisplay display(fonts, terms);
    const auto wait = [&display](int frames) {
        for (; frames > 0; --frames)
            display.Update(Frame);
    };
    display.DisplayMessage("Effects/FROZEN");
    display.FadeOutAfterDelay(1);
    wait(5);
    EXPECT_NEAR(display.Alpha(), 0.5f, 0.01f);
    wait(44);
    EXPECT_EQ(display.Alpha(), 1);
    wait(6);
    EXPECT_LT(display.Alpha(), 0.7f);
    wait(7);
    EXPECT_FALSE(display.IsShown());
}

TEST(MessageDisplayTest, ItBobsAboveItsBase) {
    SpriteCache sprites;
    Fonts fonts(sprites);
    const Terms terms;
    MessageDisplay display(fonts, terms);
    // The two points are the ends of the swing: 25 fixed steps lead from y = 1 to 0.95, and 25
    // more lead back.
    display.Bounce({0, 1}, {0, 0.95f});
    EXPECT_EQ(display.Position(), (Vector2{0, 1}));
    for (int i = 0; i < 25; ++i)
        display.FixedStep();
    EXPECT_FLOAT_EQ(display.Position().y, 0.95f);
    // The base is added when the position is read, so it counts at once, without a step: 0.95 -
    // 0.4 = 0.55. Back at the upper end, the result is 1 - 0.4 = 0.6.
    display.baseYPosition = -0.4f;
    EXPECT_FLOAT_EQ(display.Position().y, 0.55f);
    for (int i = 0; i < 25; ++i)
        display.FixedStep();
    EXPECT_FLOAT_EQ(display.Position().y, 0.6f);
}

// The order of the members matters: the stage takes the loaded media, and the messages are looked
// up in the scene after the stage has been constructed.
struct LevelMessagesTest : LevelFixture {
    std::unique_ptr<Media> media = std::move(*Media::Load());
    LevelStage stage{game, *media};
    MainLoop loop{scene};
    LevelMessages& messages = *game.GetScene().Find<LevelMessages>();

    // Runs whole frames until the time is used up, so a remainder costs a full frame: 0.05 s takes
    // 3 frames. Zero runs none.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= Frame)
            loop.RunFrame(Frame);
    }

    // The bounding box of everything that was drawn. Empty if nothing was.
    static Rect BoxOf(const DrawList& list) {
        if (list.Vertices().empty())
            return {};
        // minmax must not be called with an empty range, hence the early return above. It compares
        // by the projected coordinate but returns whole vertices, so the coordinate has to be
        // taken from them again below.
        const auto [left, right] =
            std::ranges::minmax(list.Vertices(), {}, [](const DrawVertex& vertex) { return vertex.position.x; });
        const auto [bottom, top] =
            std::ranges::minmax(list.Vertices(), {}, [](const DrawVertex& vertex) { return vertex.position.y; });
        return {left.position.x, bottom.position.y, right.position.x - left.position.x,
                top.position.y - bottom.position.y};
    }
    // Draws into a fresh list without advancing time, so it can be called right after a change to
    // see whether that change works before the next frame.
    Rect ShownAt() {
        DrawList list;
        messages.Draw(list);
        return BoxOf(list);
    }
    bool IsAnyShown() { return ShownAt() != Rect(); }
};

// Bubbles could overlap if entities with names stand side by side, if a translation is long, or if small text is
// enlarged.
TEST_F(LevelMessagesTest, BubblesDoNotOverlap) {
    struct Sign {
        std::string_view text;
        Vector2 place;
    };
    // Draws the signs one after the other with a shared list of places. Draw has to add one
    // rectangle per sign, in order, because places[i] is read as the place of signs[i] afterwards.
    const auto expectApart = [&](float leastTextSize, const std::vector<Sign>& signs) {
        std::vector<Rect> places;
        for (const Sign& sign : signs) {
            MessageDisplay display(media->GetFonts(), media->GetTerms());
            display.leastTextSize = leastTextSize;
            display.DisplayMessage(sign.text, {}, false);
            // One second is enough to finish fading in before the bubble is drawn.
            display.Update(1);
            DrawList list;
            display.Draw(list, sign.place, {}, 64, places);
        }
        for (size_t i = 0; i < signs.size(); ++i) {
            for (size_t j = 0; j < i; ++j) {
                const Rect both = RectExtensions::Intersection(places[i], places[j]);
                // Only an overlap that is large in both directions counts. Two bubbles that share
                // a strip 0.5 wide and 0.03 high pass, since the smaller side is below 0.05.
                EXPECT_LT(std::min(both.width, both.height), 0.05f) << signs[i].text << " and " << signs[j].text;
            }
        }
    };
    expectApart(0, {{"Nächstes Level", {0, 0}}, {"Goldfischring", {1, 0}}, {"Garten", {1.5f, 0.1f}}});
    expectApart(0.66f, {{"Market", {13, 0.4f}},
                        {"Recommended", {3, 1.24f}},
                        {"Hardest", {13, 1.24f}},
                        {"Create a level", {5, 2.24f}},
                        {"Newest", {8, 2.24f}},
                        {"Watch", {11, 2.24f}}});
}

TEST_F(LevelMessagesTest, TheDurationOfAMessageDependsOnItsKind) {
    const std::tuple<const char*, Cue::MessageKind, float> rows[] = {
        {"Effects/FROZEN", Cue::MessageKind::Plain, 1},
        {"Items/Pickup/KEY", Cue::MessageKind::PickUp, 1.5f},
        {"2/3", Cue::MessageKind::Count, 2}};
    for (const auto& [message, kind, seconds] : rows) {
        // A new level for each row keeps the bubble of the previous row from being mistaken for
        // this one.
        Build({"R.."});
        Wait(0.1f);
        EXPECT_FALSE(IsAnyShown());
        Cues::ShowMessage(*Entity("R"), message, kind);
        // The bubble is checked shortly before and after its end. With a duration of 1 s it must
        // be visible after 0.9 s and gone after 1.3 s, which leaves time to fade out.
        Wait(seconds - 0.1f);
        EXPECT_TRUE(IsAnyShown()) << message;
        Wait(0.4f);
        EXPECT_FALSE(IsAnyShown()) << message;
    }
}

TEST_F(LevelMessagesTest, BubblesAreHiddenAfterALoss) {
    Build({"R.b"}, {{'b', "bomb"}});
    Wait(0.1f);
    // Nine seconds are far more than the test runs, so the bubble can't vanish because its time is
    // up. Only the destruction of the rabbit is left as the reason.
    messages.DisplayMessage(*Entity("b"), "Boom!", 9, {}, false);
    Wait(0.5f);
    EXPECT_TRUE(IsAnyShown());
    Entity("R")->destroyComponent->DestroyByEntity(*Entity("b"));
    Wait(0.5f);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, ImmuneHasTheColorOfTheEffect) {
    Build({"R.."});
    Wait(0.1f);
    // Holds one set of vertex colors per element. Equal sets collapse into one, so a size of 3
    // proves that the looks differ from each other, but not which color belongs to which element.
    std::set<std::set<std::array<uint8_t, 4>>> looks;
    for (const ElementalType element : {ElementalType::Fire, ElementalType::Ice, ElementalType::Poison}) {
        Cues::ShowMessage(*Entity("R"), "IMMUNE", element);
        // The wait is longer than the fade-in, so a half-faded bubble doesn't pass for a different
        // color.
        Wait(0.5f);
        DrawList list;
        messages.Draw(list);
        std::set<std::array<uint8_t, 4>> colors;
        for (const DrawVertex& vertex : list.Vertices())
            colors.insert(std::to_array(vertex.color));
        looks.insert(colors);
    }
    EXPECT_EQ(looks.size(), 3);
}

TEST_F(LevelMessagesTest, TemporaryMessagesReplaceEachOther) {
    Build({"R.."});
    Wait(0.1f);
    const LevelEntity& rabbit = *Entity("R");
    MessageDisplay* display = messages.DisplayMessage(rabbit, "Effects/FROZEN", 1);
    ASSERT_TRUE(display);
    Wait(0.9f);
    // The same pointer means that the bubble of the rabbit is reused and no second one is placed
    // beside it.
    EXPECT_EQ(messages.DisplayMessage(rabbit, "2/3", 1, {}, false), display);
    EXPECT_EQ(display->Message(), "2/3");
    Wait(0.9f); // the new message has its own duration of one second
    EXPECT_EQ(display->Alpha(), 1);

    messages.DisplayPermanentMessage(rabbit, "Warren", false, {}, false);
    Wait(5);
    EXPECT_TRUE(IsAnyShown());
    // No frame runs between the removal and the check, so a permanent message has to go at once
    // instead of fading out.
    messages.RemovePermanentMessageDisplay(rabbit);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, NamesDoNotCoverOtherGates) {
    Build({".g.", "h.i"},
          {{'g', "portal_wall_community"}, {'h', "portal_wall_community"}, {'i', "portal_wall_community"}});
    Wait(0.1f);
    for (const char* gate : {"h", "i"})
        messages.DisplayPermanentMessage(*Entity(gate), "The Land Beyond", false, {}, false);
    Wait(0.3f);
    // ShownAt encloses all bubbles, so its y is the lower edge of the lowest one. It can rise by
    // more than 0.3 only if both lower names move up once the gate in the row above them has a
    // name.
    const float below = ShownAt().y;
    messages.DisplayPermanentMessage(*Entity("g"), "G", false, {}, false);
    Wait(0.3f);
    EXPECT_GT(ShownAt().y, below + 0.3f) << "the lower names must not cover a gate that has a name, too";
}

TEST_F(LevelMessagesTest, BubblesStayOnTheScreen) {
    Build({"R.."});
    Wait(0.1f);
    LevelView& level = *scene.Find<LevelView>();
    messages.DisplayMessage(*Entity("R"), "The Land Beyond", 9, {}, false);
    Wait(0.3f);
    const Vector2 rabbit = level.FindView(*Entity("R"))->Center();
    for (const Vector2 place : {Vector2{-9.5f, 0}, {9.5f, 0}, {0, 4.6f}, {9.5f, 4.6f}}) {
        // Moves the camera so that the rabbit appears at the given place relative to the middle.
        // The view is 20 wide and 10 high, so {9.5, 0} puts the rabbit half a unit from the right
        // edge, where a centred bubble would stick out.
        level.view = {.center = rabbit - place, .halfHeight = 5, .aspect = 2};
        const Rect seen = {level.view.center.x - 10, level.view.center.y - 5, 20, 10};
        EXPECT_TRUE(RectExtensions::Contains(seen, ShownAt())) << place.x << ' ' << place.y;
    }
}

TEST_F(LevelMessagesTest, ALongMessageGrowsUpwards) {
    Build({"R.."});
    Wait(0.1f);
    const auto lowerEdgeOf = [this](const char* text) {
        messages.DisplayMessage(*Entity("R"), text, 1, {}, false);
        Wait(0.3f);
        return ShownAt().y;
    };
    // The calls may run in either order. That doesn't matter, as each message replaces the one
    // before and is measured after the same wait.
    EXPECT_NEAR(lowerEdgeOf("Ouch!"), lowerEdgeOf("Whatever I touch explodes, whatever I touch"), 0.01f);
}

TEST_F(LevelMessagesTest, ANameIsHiddenInsideAPortal) {
    Build({"RP"}, {{'P', "portal_ground_kingdom"}});
    Wait(0.6f);
    messages.DisplayPermanentMessage(*Entity("R"), "Clover", false, {}, false);
    Wait(0.5f);
    EXPECT_TRUE(IsAnyShown());
    ASSERT_TRUE(game.Move(Direction::East));
    Wait(0.8f);
    // Without the rabbit its bubble would vanish anyway, as BubblesDisappearWithTheirEntity shows,
    // and the next check would prove nothing about portals.
    ASSERT_TRUE(Entity("R")) << "the rabbit must still exist inside the portal";
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, BubblesDisappearWithTheirEntity) {
    Build({"R.."});
    Wait(0.1f);
    messages.DisplayPermanentMessage(*Entity("R"), "Warren", true, {}, false);
    Wait(0.3f);
    EXPECT_TRUE(IsAnyShown());
    // The check follows without a frame in between, so drawing must already leave out an entity
    // that has been removed.
    game.Environment().RemoveEntity(*Entity("R"));
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, AHintIsShownOnceNearItsObject) {
    std::vector<std::string> asked;
    // Stands in for the memory of hints that the player has seen: it logs each question and calls
    // every term new except the one about the web.
    scene.Find<FirstHints>()->isNew = [&asked](std::string_view term) {
        asked.emplace_back(term);
        return term != "Web/HOP_AGAIN";
    };
    Build({"R....b", "......", ".....b"}, {{'b', "ground_breakable"}});
    Wait(1);
    EXPECT_FALSE(IsAnyShown());
    // The breakable ground is 5 tiles away at first, which is too far for the hint. Two steps
    // reduce that to 3.
    Move("EE");
    Wait(1);
    EXPECT_TRUE(IsAnyShown());
    Wait(8);
    EXPECT_FALSE(IsAnyShown()) << "the hint must not be repeated";
    Build({"R.w"}, {{'w', "spiderweb"}});
    Wait(1);
    EXPECT_FALSE(IsAnyShown()) << "the player has already seen this hint";
    // Two breakable tiles and many frames still lead to a single question per term.
    EXPECT_EQ(asked, (std::vector<std::string>{"Ground/BREAKS", "Web/HOP_AGAIN"}));
}

} // namespace
} // namespace warren
