#include "core/VectorExtensions.h"
#include "engine/MainLoop.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/PortalSpawnComponent.h"
#include "presentation/messages/FirstHints.h"
#include "presentation/messages/LevelMessages.h"
#include "simulation/LevelFixture.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

#include <array>
#include <cmath>
#include <set>

namespace warren {
namespace {

constexpr float Frame = 0.02f;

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
    display.Bounce({0, 1}, {0, 0.95f});
    EXPECT_EQ(display.Position(), (Vector2{0, 1}));
    for (int i = 0; i < 25; ++i)
        display.FixedStep();
    EXPECT_FLOAT_EQ(display.Position().y, 0.95f);
    display.baseYPosition = -0.4f;
    EXPECT_FLOAT_EQ(display.Position().y, 0.55f);
    for (int i = 0; i < 25; ++i)
        display.FixedStep();
    EXPECT_FLOAT_EQ(display.Position().y, 0.6f);
}

struct LevelMessagesTest : LevelFixture {
    std::unique_ptr<Media> media = std::move(*Media::Load());
    LevelStage stage{game, *media};
    MainLoop loop{scene};
    LevelMessages& messages = *game.GetScene().Find<LevelMessages>();

    bool IsAnyShown() {
        DrawList list;
        messages.Draw(list);
        return !list.Entries().empty();
    }
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= Frame)
            loop.RunFrame(Frame);
    }
    void PickUp(const char* item) { Entity("R")->itemInventoryComponent->PickUpItem(*Entity(item)->itemComponent); }
};

// Portals and what is for sale stand side by side, names are long in some languages, and from afar all are large.
TEST_F(LevelMessagesTest, NoBubbleLiesOverAnother) {
    struct Sign {
        std::string_view text;
        Vector2 place;
    };
    const auto areApart = [](const Rect& a, const Rect& b) {
        constexpr float Touch = 0.05f;
        return a.XMax() < b.x + Touch || b.XMax() < a.x + Touch || a.YMax() < b.y + Touch || b.YMax() < a.y + Touch;
    };
    const auto expectApart = [&](float leastTextSize, const std::vector<Sign>& signs) {
        std::vector<Rect> places;
        for (const Sign& sign : signs) {
            MessageDisplay display(media->GetFonts(), media->GetTerms());
            display.leastTextSize = leastTextSize;
            display.DisplayMessage(sign.text, {}, false);
            display.Update(1);
            DrawList list;
            display.Draw(list, sign.place, {}, 64, places);
        }
        for (size_t i = 0; i < signs.size(); ++i) {
            for (size_t j = 0; j < i; ++j)
                EXPECT_TRUE(areApart(places[i], places[j])) << signs[i].text << " and " << signs[j].text;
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

TEST_F(LevelMessagesTest, TheTailGoesToWhoSpeaksWhereverTheBubbleLies) {
    const auto distanceOfTail = [this](Vector2 bubble, std::optional<Vector2> speaker) {
        MessageDisplay display(media->GetFonts(), media->GetTerms());
        display.DisplayMessage("Whatever I touch explodes!", {}, false);
        display.Update(1);
        display.Bounce(bubble, bubble);
        display.speaker = speaker;
        DrawList list;
        std::vector<Rect> places;
        display.Draw(list, {5, 5}, {}, 64, places);
        float nearest = 100;
        for (const DrawVertex& vertex : list.Vertices())
            nearest = std::min(nearest, std::hypot(vertex.position.x - 5, vertex.position.y - 5));
        return nearest;
    };
    for (const Vector2 bubble :
         {Vector2{0, 1.5f}, {0, -1.5f}, {2.5f, 0}, {-2.5f, 0}, {2, 1}, {-2, 1}, {2.5f, -1}, {-2.5f, -1}})
        EXPECT_NEAR(distanceOfTail(bubble, Vector2()), 0.5f, 0.2f) << bubble.x << ' ' << bubble.y;
    for (const Vector2 bubble : {Vector2{0, 3}, {0, -3}, {4, 0}, {-4, 0}, {3, 2}, {-3, 2}, {4, -2}, {-4, -2}})
        EXPECT_LT(distanceOfTail(bubble, Vector2()), distanceOfTail(bubble, {}) - 0.7f) << "a sign keeps its short one";
}

TEST_F(LevelMessagesTest, WhatTheSimulationTellsIsShownForAWhile) {
    Build({"R.."});
    Wait(0.1f);
    EXPECT_FALSE(IsAnyShown());
    Cues::ShowMessage(*Entity("R"), "Effects/FROZEN");
    Wait(0.9f);
    EXPECT_TRUE(IsAnyShown());
    Wait(0.4f);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, NothingSaidHidesFromWhoHasLostWhatItWas) {
    Build({"R.b"}, {{'b', "bomb"}});
    Wait(0.1f);
    messages.DisplayMessage(*Entity("b"), "Boom!", 9, {}, false);
    Wait(0.5f);
    EXPECT_TRUE(IsAnyShown());
    Entity("R")->destroyComponent->DestroyByEntity(*Entity("b"));
    Wait(0.5f);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, WhatIsPickedUpIsExplainedOnceItIsNoLongerHeldUp) {
    Build({"R..", "..k"}, {{'k', "key_metal"}});
    Wait(0.1f);
    Cues::ShowMessage(*Entity("R"), "Effects/FROZEN");
    Wait(0.5f);
    PickUp("k");
    Wait(0.3f);
    EXPECT_FALSE(IsAnyShown()) << "what was said before is in its way too";
    Wait(2.8f);
    EXPECT_TRUE(IsAnyShown());
    Wait(1);
    EXPECT_FALSE(IsAnyShown());

    PickUp("k");
    Entity("R")->destroyComponent->DestroyByEntity(*Entity("R"));
    Wait(0.6f);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, WhoHopsOnReadsInACaptionWhatHeHasPickedUpUntilHeUsesIt) {
    Build({"R...", "..ck"}, {{'k', "key_metal"}, {'c', "crown_fire"}});
    Wait(0.1f);
    scene.Find<LevelView>()->view = {.center = {0, 0}, .halfHeight = 5, .aspect = 2};
    messages.captionPlace = {0.1f, 0.2f, 1.8f, 0};
    const auto lowerLeftCorner = [this] {
        DrawList list;
        messages.Draw(list);
        Vector2 corner{100, 100};
        for (const DrawVertex& vertex : list.Vertices())
            corner = {std::min(corner.x, vertex.position.x), std::min(corner.y, vertex.position.y)};
        return corner;
    };
    PickUp("k");
    Wait(0.7f);
    EXPECT_GT(lowerLeftCorner().y, Entity("R")->WorldCenter().y);
    Move("E");
    Wait(0.4f);
    EXPECT_NEAR(lowerLeftCorner().x, -9, 0.1f);
    EXPECT_NEAR(lowerLeftCorner().y, -3, 0.1f);
    Wait(1.5f);
    EXPECT_TRUE(IsAnyShown());
    ItemInventoryComponent& inventory = *Entity("R")->itemInventoryComponent;
    inventory.UseItem(*inventory.ItemWithName("key_metal"), {});
    Wait(0.3f);
    EXPECT_FALSE(IsAnyShown());

    PickUp("c");
    Wait(0.7f);
    Move("E");
    Wait(0.4f);
    EXPECT_GT(lowerLeftCorner().x, -3) << "in the middle, for no picture of it lies in the corner";
}

TEST_F(LevelMessagesTest, WhatIsHardlySeenYetDoesNotCrossThePictureToItsCaption) {
    Build({"R..."});
    Wait(0.1f);
    scene.Find<LevelView>()->view = {.center = {0, 0}, .halfHeight = 5, .aspect = 2};
    messages.captionPlace = {0.1f, 0.2f, 1.8f, 0};
    MessageDisplay* words = messages.DisplayMessage(*Entity("R"), "It opens a lock!", 9, {}, false);
    words->BecomeCaption(TextAlign::Left);
    Wait(0.05f);
    ASSERT_TRUE(IsAnyShown());
    EXPECT_NEAR(words->drawnAt.y, -3, 0.1f);
}

TEST_F(LevelMessagesTest, ThePortalItselfSaysThatItIsOpenWhereItIsSeen) {
    for (const bool isSeen : {true, false}) {
        Build({"R.g.......p"}, {{'g', "gem_portal"}, {'p', "portal_ground"}});
        Wait(0.1f);
        const Vector2 rabbit = Entity("R")->WorldCenter();
        const Vector2 portal = Entity("p")->WorldCenter();
        scene.Find<LevelView>()->view = {.center = isSeen ? portal : rabbit, .halfHeight = 5, .aspect = 1};
        PickUp("g");
        Wait(1);
        DrawList list;
        messages.Draw(list);
        ASSERT_FALSE(list.Vertices().empty());
        EXPECT_NEAR(list.Vertices().front().position.x, isSeen ? portal.x : rabbit.x, 3);
    }
}

TEST_F(LevelMessagesTest, ImmuneHasTheColorOfTheEffect) {
    Build({"R.."});
    Wait(0.1f);
    const auto colors = [this] {
        DrawList list;
        messages.Draw(list);
        std::set<std::array<uint8_t, 4>> found;
        for (const DrawVertex& vertex : list.Vertices())
            found.insert(std::to_array(vertex.color));
        return found;
    };
    std::set<std::set<std::array<uint8_t, 4>>> looks;
    for (const ElementalType element : {ElementalType::Fire, ElementalType::Ice, ElementalType::Poison}) {
        Cues::ShowMessage(*Entity("R"), "Effects/FROZEN", element);
        Wait(0.5f);
        looks.insert(colors());
    }
    EXPECT_EQ(looks.size(), 3);
}

TEST_F(LevelMessagesTest, AnEntityHasOneBubbleForAllThatPasses) {
    Build({"R.."});
    Wait(0.1f);
    const LevelEntity& rabbit = *Entity("R");
    MessageDisplay* display = messages.DisplayMessage(rabbit, "Effects/FROZEN", 1);
    ASSERT_TRUE(display);
    Wait(0.9f);
    EXPECT_EQ(messages.DisplayMessage(rabbit, "2/3", 1, {}, false), display);
    EXPECT_EQ(display->Message(), "2/3");
    Wait(0.9f); // its own second counts
    EXPECT_EQ(display->Alpha(), 1);

    messages.DisplayPermanentMessage(rabbit, "Warren", false, {}, false);
    Wait(5);
    EXPECT_TRUE(IsAnyShown());
    messages.RemovePermanentMessageDisplay(rabbit);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, ASignDoesNotInterruptWhatIsExplained) {
    Build({"R.."});
    Wait(0.1f);
    const LevelEntity& rabbit = *Entity("R");
    const MessageDisplay* display = messages.DisplayMessage(rabbit, "2/3", 1, {}, false);
    messages.Explain(rabbit, "Guard/CHASES");
    Cues::ShowMessage(rabbit, "!");
    EXPECT_EQ(display->Message(), "Guard/CHASES");
    messages.RemoveMessageDisplay(rabbit);
    Cues::ShowMessage(rabbit, "!");
    Wait(0.1f);
    EXPECT_TRUE(IsAnyShown());
}

TEST_F(LevelMessagesTest, WhatOthersSayHidesNeitherTheRabbitNorItsNextTile) {
    Build({".......", ".......", "..Rt...", ".......", "......."}, {{'t', "tree"}});
    Wait(0.6f);
    const MessageDisplay* words = messages.DisplayMessage(*Entity("t"), "Whatever I touch explodes!", 60, {}, false);
    Vector2 place = Entity("R")->WorldCenter();
    for (const Direction way : {Direction::North, Direction::East, Direction::East, Direction::South, Direction::South,
                                Direction::West, Direction::West, Direction::North}) {
        ASSERT_TRUE(game.Move(way));
        place = place + DirectionExtensions::ToVector2(way);
        Wait(0.6f);
        ASSERT_TRUE(IsAnyShown());
        EXPECT_FALSE(words->drawnAt.Contains(place)) << DirectionExtensions::ToChar(way);
        EXPECT_FALSE(words->drawnAt.Contains(place + DirectionExtensions::ToVector2(way)));
        EXPECT_FALSE(words->drawnAt.Contains(Entity("t")->WorldCenter()));
    }
}

TEST_F(LevelMessagesTest, WhatIsSaidHidesNothingElse) {
    for (const auto& rows : {std::vector<std::string>{".......", "..gst..", "R..f...", "..gst..", "......."},
                             {".......", "...g...", "R..f.s.", "..cs...", "......."}}) {
        Build(rows, {{'g', "gold"}, {'s', "spikes_metal"}, {'t', "tree"}, {'f', "tree"}, {'c', "crate_wood"}});
        Wait(0.6f);
        const MessageDisplay* words = messages.DisplayMessage(*Entity("f"), "I push what's in my way!", 9, {}, false);
        Wait(0.3f);
        ASSERT_TRUE(IsAnyShown());
        for (const LevelEntity* entity : game.Environment().AllEntities()) {
            if (!entity->kind.IsGround())
                EXPECT_FALSE(words->drawnAt.Contains(entity->WorldCenter())) << entity->Id();
        }
    }
}

TEST_F(LevelMessagesTest, WhatGroundSaysHidesNoOtherThatBreaks) {
    scene.Find<FirstHints>()->isKnown = [](std::string_view) { return true; }; // else two speak at once
    Build({".......", ".bbbb..", ".bbbs..", "....R.."}, {{'b', "ground_breakable"}, {'s', "ground_breakable"}});
    Wait(0.6f);
    const MessageDisplay* words = messages.DisplayMessage(*Entity("s"), "Don't stop on me, I crumble!", 9, {}, false);
    Wait(0.3f);
    ASSERT_TRUE(IsAnyShown());
    for (const LevelEntity* entity : game.Environment().AllEntities()) {
        if (entity->entityName == "ground_breakable")
            EXPECT_FALSE(words->drawnAt.Contains(entity->WorldCenter())) << entity->Id();
    }
}

TEST_F(LevelMessagesTest, OnWideIceABubbleStaysWithWhoSpeaks) {
    Build({"R......", ".iiiii.", ".iifii.", ".iiiii.", "......."}, {{'i', "ground_ice"}, {'f', "goat"}});
    Wait(0.6f);
    const Vector2 goat = Entity("f")->WorldCenter();
    scene.Find<LevelView>()->view = {.center = goat, .halfHeight = 8, .aspect = 1};
    const MessageDisplay* words = messages.DisplayMessage(*Entity("f"), "I push what's in my way!", 9, {}, false);
    EXPECT_LT(VectorExtensions::DistanceTo(words->Position(), {}), 1.5f);
}

TEST_F(LevelMessagesTest, WhatACrateSaysDoesNotHideWhatBreaksItThoughItSlidesThere) {
    Build({"....e.", "Rciii#"}, {{'e', "element_pit_fire"}, {'c', "crate_wood"}, {'i', "ground_ice"}});
    Wait(0.6f);
    const MessageDisplay* words = messages.DisplayMessage(*Entity("c"), "Break it!", 9, {}, false);
    game.Move(Direction::East);
    Wait(2);
    ASSERT_TRUE(IsAnyShown());
    ASSERT_NEAR(Entity("c")->WorldCenter().x, Entity("e")->WorldCenter().x, 0.1f);
    EXPECT_FALSE(words->drawnAt.Contains(Entity("e")->WorldCenter() + Vector2{0, 0.2f}));
}

TEST_F(LevelMessagesTest, NoNameLiesOverAnotherGate) {
    Build({".g.", "h.i"},
          {{'g', "portal_wall_community"}, {'h', "portal_wall_community"}, {'i', "portal_wall_community"}});
    Wait(0.1f);
    const std::vector<std::string> gates = {"g", "h", "i"};
    for (const std::string& gate : gates)
        messages.DisplayPermanentMessage(*Entity(gate), "The Land Beyond", false, {}, false);
    Wait(0.3f);
    DrawList list;
    messages.Draw(list);
    for (const std::string& gate : gates) {
        const Rect sign = messages.FindPermanentMessageDisplay(*Entity(gate))->drawnAt;
        for (const std::string& other : gates)
            EXPECT_TRUE(gate == other || !sign.Contains(Entity(other)->WorldCenter())) << gate << other;
    }
}

TEST_F(LevelMessagesTest, ASignStaysInThePictureAndClearOfTheButtonsInItsCorners) {
    Build({"R.."});
    Wait(0.1f);
    LevelView& level = *scene.Find<LevelView>();
    const MessageDisplay* display = messages.DisplayPermanentMessage(*Entity("R"), "Warren", false, {}, false);
    Wait(0.3f);
    const Vector2 sign = level.FindView(*Entity("R"))->Center() + display->Position();
    const auto upperEdge = [&] {
        DrawList list;
        messages.Draw(list);
        float highest = -100;
        for (const DrawVertex& vertex : list.Vertices())
            highest = std::max(highest, vertex.position.y);
        return highest;
    };
    level.view = {.center = sign - Vector2{0, 5}, .halfHeight = 5, .aspect = 2};
    EXPECT_LT(upperEdge(), sign.y);
    messages.coveredCorners = {.left = {0.5f, 0.1f}, .right = {0.1f, 0.1f}};
    EXPECT_GT(upperEdge(), sign.y - 0.5f) << "in the middle no button is in its way";
    for (const float side : {-9.5f, 9.5f}) {
        level.view.center.x = sign.x + side;
        EXPECT_LT(upperEdge(), sign.y - 1) << side;
    }
    level.view.center.x = sign.x + 4.7f;
    EXPECT_GT(upperEdge(), sign.y - 0.5f) << "it goes aside";
    EXPECT_GT(display->drawnAt.x, level.view.center.x - 5);
    messages.coveredCorners.left.y = 0.3f;
    level.view.center.x = sign.x + 9.5f;
    EXPECT_LT(upperEdge(), sign.y - 2.5f) << "one corner reaches lower than the other";
    messages.coveredCorners = {.left = {0.5f, 0.3f}, .right = {1.6f, 0.1f}};
    level.view.center.x = sign.x + 4.7f;
    EXPECT_LT(upperEdge(), sign.y - 1);
    EXPECT_GT(display->drawnAt.x, level.view.center.x - 5) << "under a row of buttons it keeps clear of the coins, too";
}

TEST_F(LevelMessagesTest, ASignAtTheEdgeIsSeenWholeOrNotAtAll) {
    Build({"R.."});
    Wait(0.1f);
    LevelView& level = *scene.Find<LevelView>();
    MessageDisplay& sign = *messages.DisplayPermanentMessage(*Entity("R"), "The Land Beyond", false, {}, false);
    Wait(0.3f);
    const Vector2 bearer = level.FindView(*Entity("R"))->Center();
    constexpr float HalfWidth = 10;
    for (const float side : {-1.f, 1.f}) {
        const auto farthest = [&](float fromEdge) {
            level.view = {bearer - Vector2{side * (HalfWidth - fromEdge), 0}, HalfWidth / 2, 2};
            DrawList list;
            messages.Draw(list);
            sign.Update(1);
            list.Clear();
            messages.Draw(list);
            float most = -HalfWidth;
            for (const DrawVertex& vertex : list.Vertices())
                most = std::max(most, side * (vertex.position.x - level.view.center.x));
            return most;
        };
        EXPECT_LT(farthest(0.2f), HalfWidth) << "it leans inwards";
        EXPECT_GT(farthest(0.2f), HalfWidth - 1);
        EXPECT_EQ(farthest(-0.5f), -HalfWidth) << "it has gone";
        sign.pointsThere = true;
        EXPECT_LT(farthest(-9), HalfWidth) << "it says where to go";
        EXPECT_GT(farthest(-9), HalfWidth - 1);
        sign.pointsThere = false;
    }
}

TEST_F(LevelMessagesTest, ALongMessageGrowsAwayFromWhoSaysIt) {
    Build({"R.."});
    Wait(0.1f);
    const auto lowerEdgeOf = [this](const char* text) {
        messages.DisplayMessage(*Entity("R"), text, 1, {}, false);
        Wait(0.3f);
        DrawList list;
        messages.Draw(list);
        float lowest = 100;
        for (const DrawVertex& vertex : list.Vertices())
            lowest = std::min(lowest, vertex.position.y);
        return lowest;
    };
    EXPECT_NEAR(lowerEdgeOf("Ouch!"), lowerEdgeOf("Whatever I touch explodes, whatever I touch"), 0.01f);
}

TEST_F(LevelMessagesTest, TheRabbitIsSeenThroughTheSignInFrontOfIt) {
    Build({"R....", "..t.."}, {{'t', "tree"}});
    Wait(0.1f);
    const std::pair<const char*, std::array<bool, 5>> signs[] = {
        {"Oak", {false, false, true, false, false}},
        {"A tall old oak", {false, true, true, true, false}},
    };
    for (const auto& [name, covers] : signs) {
        const MessageDisplay& sign = *messages.DisplayPermanentMessage(*Entity("t"), name, false, {}, false);
        const Direction way = name == signs[0].first ? Direction::East : Direction::West; // there and back
        for (size_t x = 0; x < covers.size(); ++x) {
            if (x > 0)
                ASSERT_TRUE(game.Move(way));
            Wait(0.5f);
            ASSERT_TRUE(IsAnyShown());
            Wait(0.5f);
            EXPECT_EQ(sign.Alpha() < 0.5f, covers[x]) << name << x;
        }
    }
}

TEST_F(LevelMessagesTest, WhatAFigureDoesIsToldWhenItMattersToThoseWhoDoNotKnow) {
    const auto isTold = [this](const char* figure, bool isCharmed) {
        Build({"Rf.."}, {{'f', figure}}, [&](LevelDefinition&) {
            if (isCharmed)
                Object("f")->startFeatureMask = static_cast<uint32_t>(StartFeature::Charmed);
        });
        Wait(0.6f);
        game.Move(Direction::East);
        Wait(2);
        const bool told = IsAnyShown();
        Wait(5);
        return told;
    };
    EXPECT_FALSE(isTold("tree", false));
    for (const bool isNew : {true, false}) {
        scene.Find<FirstHints>()->isKnown = [isNew](std::string_view) { return !isNew; };
        EXPECT_EQ(isTold("skeleton", false), isNew);
        EXPECT_EQ(isTold("spiderweb", false), isNew);
        EXPECT_EQ(isTold("goat", true), isNew);
    }
}

TEST_F(LevelMessagesTest, ANameVanishesWithItsBearerIntoAPortal) {
    Build({"RP"}, {{'P', "portal_ground_kingdom"}});
    Wait(0.6f);
    const MessageDisplay* name = messages.DisplayPermanentMessage(*Entity("R"), "Clover", false, {}, false);
    Wait(0.5f);
    EXPECT_EQ(name->Alpha(), 1);
    ASSERT_TRUE(game.Move(Direction::East));
    Wait(0.8f);
    ASSERT_TRUE(Entity("R")) << "who waits there for another scene";
    EXPECT_EQ(name->Alpha(), 0);
}

TEST_F(LevelMessagesTest, WhoHasVanishedInAPortalSaysNoMore) {
    Build({"RP"}, {{'P', "portal_ground_kingdom"}});
    Wait(0.6f);
    messages.DisplayMessage(*Entity("R"), "Effects/FROZEN", 5);
    ASSERT_TRUE(game.Move(Direction::East));
    Wait(0.1f);
    EXPECT_TRUE(IsAnyShown());
    Wait(0.7f);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, WhoHasANameOverTheHeadSpeaksAboveIt) {
    Build({"R.."});
    Wait(0.1f);
    const LevelEntity& rabbit = *Entity("R");
    const MessageDisplay* name = messages.DisplayPermanentMessage(rabbit, "Clover", false, {}, false);
    const MessageDisplay* words = messages.DisplayMessage(rabbit, "Effects/FROZEN", 1);
    EXPECT_GT(words->Position().y, name->Position().y + 0.5f);
}

TEST_F(LevelMessagesTest, WhoDiesSaysNoMore) {
    Build({"R.."});
    Wait(0.1f);
    LevelEntity& rabbit = *Entity("R");
    messages.DisplayMessage(rabbit, "Effects/FROZEN", 1);
    Wait(0.3f);
    EXPECT_TRUE(IsAnyShown());
    rabbit.destroyComponent->DestroyByEntity(rabbit);
    EXPECT_FALSE(IsAnyShown());
}

TEST_F(LevelMessagesTest, ABubbleLeavesWithItsEntity) {
    Build({"R.."});
    Wait(0.1f);
    messages.DisplayPermanentMessage(*Entity("R"), "Warren", true, {}, false);
    Wait(0.3f);
    EXPECT_TRUE(IsAnyShown());
    game.Environment().RemoveEntity(*Entity("R"));
    EXPECT_FALSE(IsAnyShown());
}

struct FirstHintsTest : LevelMessagesTest {
    std::vector<std::string> read;

    FirstHintsTest() {
        scene.Find<FirstHints>()->onRead.AddForever([this](std::string_view term) { read.emplace_back(term); });
    }
};

TEST_F(FirstHintsTest, ACrateSaysWhatOpensItBeforeAnybodyPushesIt) {
    const auto begin = [this](const char* row, const char* contents, const char* crown = "") {
        Build({row}, {{'c', "crate_wood"}, {'s', "spikes_metal"}}, [&](LevelDefinition& built) {
            if (*contents)
                built.SetContainedObject(Object("c"), ContainedTileObject{"inner", contents, {}});
        });
        if (*crown)
            Entity("R")->itemInventoryComponent->GiveItem(crown);
        Wait(1.5f);
        return IsAnyShown();
    };
    EXPECT_FALSE(begin("R..c", ""));
    EXPECT_FALSE(begin("R..c", "gold", "crown_fire")) << "his touch burns it open";
    EXPECT_FALSE(begin("R..c", "gold", "crown_bomb"));
    EXPECT_FALSE(begin("R.......c", "gold")) << "there is time";
    EXPECT_TRUE(begin("R..c", "gold"));
    EXPECT_TRUE(begin("R..c..s", "gold")) << "who had no time to read it hears it again";
    EXPECT_TRUE(read.empty());
    Wait(6);
    EXPECT_EQ(read, std::vector<std::string>{"Items/SPIKES_BREAK"});
    EXPECT_TRUE(begin("R..c", "gold")) << "he may not have understood";
}

TEST_F(FirstHintsTest, WhoeverIsAskedSaysWhatThereIsToKnowAlsoToThoseWhoKnowIt) {
    scene.Find<FirstHints>()->isKnown = [](std::string_view) { return true; };
    Build({"R......s.", ".........", "........k"}, {{'s', "skeleton"}, {'k', "key_metal"}});
    Wait(1.5f);
    const auto answers = [this](Vector2 place) {
        scene.Find<FirstHints>()->Ask(place);
        Wait(0.3f);
        const bool isAnswer = IsAnyShown();
        Wait(8);
        return isAnswer;
    };
    EXPECT_TRUE(answers(Entity("s")->WorldCenter()));
    EXPECT_TRUE(answers(Entity("k")->WorldCenter()));
    EXPECT_FALSE(answers(Entity("R")->WorldCenter()));
    EXPECT_EQ(read, std::vector<std::string>{"Skeleton/PUSHES"});
}

TEST_F(FirstHintsTest, ACrateSpeaksOfSpikesOnlyWhereNothingElseOpensIt) {
    Build({"R..c..sf"}, {{'c', "crate_wood"}, {'s', "spikes_metal"}, {'f', "crown_fire"}}, [&](LevelDefinition& built) {
        built.SetContainedObject(Object("c"), ContainedTileObject{"inner", "gold", {}});
    });
    Wait(6);
    EXPECT_EQ(read, std::vector<std::string>{"Items/BREAK_OPEN"});
}

TEST_F(FirstHintsTest, ABiscuitSaysThatItBreaksBeforeAnybodyStepsOnIt) {
    Build({"R..b"}, {{'b', "ground_breakable"}});
    Wait(1);
    EXPECT_FALSE(IsAnyShown());
    Move("E");
    Wait(0.5f);
    EXPECT_TRUE(IsAnyShown());
    Wait(8);
    EXPECT_EQ(read, std::vector<std::string>{"Ground/BREAKS"});
}

TEST_F(FirstHintsTest, ABombSaysWhatKillsAtOnceAndThenWhatLightsItBeforeACrateSaysAnything) {
    theme = Theme::Hell;
    Build({"R.b", "c  "}, {{'c', "crate_wood"}, {'b', "bomb"}}, [&](LevelDefinition& built) {
        built.SetContainedObject(Object("c"), ContainedTileObject{"inner", "gold", {}});
    });
    Wait(12);
    EXPECT_EQ(read, (std::vector<std::string>{"Bomb/BLOWS_UP_IN_LAVA", "Bomb/BUMP_LIGHTS"}));
}

TEST_F(FirstHintsTest, AnExplosiveCrateSaysWhatLavaDoesToItWhereItCanBePushedThere) {
    const auto isTold = [this](Theme land, const std::vector<std::string>& rows) {
        theme = land;
        Build(rows, {{'b', "crate_tnt"}});
        Wait(1);
        return IsAnyShown();
    };
    EXPECT_FALSE(isTold(Theme::Forest, {"R.b"}));
    EXPECT_FALSE(isTold(Theme::Hell, {"....", "R.b.", "...."}));
    EXPECT_FALSE(isTold(Theme::Hell, {"R.#b"})) << "nobody can stand behind it";
    EXPECT_TRUE(isTold(Theme::Hell, {"R.b"}));
}

TEST_F(FirstHintsTest, WhereAPistonSqueezesTntItSaysSoAndNobodySpeaksOfLava) {
    theme = Theme::Hell;
    Build({"Ptt.", " R..", "  l "}, {{'P', "piston"}, {'t', "crate_tnt"}, {'l', "lever_metal"}},
          [this](LevelDefinition& built) {
              Object("P")->startRotation = 90;
              Object("P")->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
              built.SetLinkedObjectIds(Object("l"), {"P"});
          });
    Wait(12);
    EXPECT_EQ(read, std::vector<std::string>{"Piston/SQUEEZES_TNT"});
}

TEST_F(FirstHintsTest, ASnowmanSaysWhatHeDoesAndOnceHeIsFrozenWhatToDoWithHim) {
    Build({".........", "...R...s.", "........."}, {{'s', "snowman"}});
    Entity("R")->itemInventoryComponent->GiveItem("crown_ice");
    Wait(10);
    Move("E"); // the round begins
    Wait(8);
    EXPECT_EQ(read, (std::vector<std::string>{"Guard/CHASES", "Snowman/CHARGES", "Effects/PUSH_ME"}));
}

TEST_F(FirstHintsTest, AWoodenLockWarnsWhoCouldBurnItThatATouchCostsHisKey) {
    const auto readWith = [this](std::initializer_list<std::string_view> items) {
        read.clear();
        Build({"R...w", ".....", "....m"}, {{'w', "lock_wood"}, {'m', "lock_metal"}});
        for (const std::string_view item : items)
            Entity("R")->itemInventoryComponent->GiveItem(item);
        Wait(6);
        return read;
    };
    EXPECT_TRUE(readWith({"key_metal"}).empty());
    EXPECT_TRUE(readWith({"crown_fire"}).empty());
    EXPECT_EQ(readWith({"crown_fire", "key_metal"}), std::vector<std::string>{"Lock/TAKES_KEY"});
}

TEST_F(FirstHintsTest, WhoIsABombHearsWhatBreaksTheStoneBesideHim) {
    const auto readBeside = [this](const char* wall, const char* crown) {
        read.clear();
        Build({"Rw."}, {{'w', wall}});
        Entity("R")->itemInventoryComponent->GiveItem(crown);
        Wait(8);
        return read;
    };
    EXPECT_TRUE(readBeside("wall_stone", "crown_fire").empty());
    EXPECT_TRUE(readBeside("crate_stone", "crown_bomb").empty()) << "that he breaks himself";
    EXPECT_EQ(readBeside("wall_stone", "crown_bomb"), std::vector<std::string>{"Wall/TNT_BREAKS_STONE"});
}

TEST_F(FirstHintsTest, ASawSaysWhatBreaksItWhereAnotherOneCanReachIt) {
    const auto readWith = [this](const char* other, int tiles) {
        read.clear();
        Build({".....", "s..o.", "R...."}, {{'s', "saw_wood"}, {'o', other}}, [&](LevelDefinition&) {
            Object("s")->positionalMovement = PositionalMovement(Coordinate{tiles, 0});
            Object("s")->positionalMovement->startsOff = true;
        });
        Wait(8);
        return read;
    };
    EXPECT_TRUE(readWith("saw_wood", 2).empty());
    EXPECT_TRUE(readWith("saw_metal", 3).empty());
    EXPECT_EQ(readWith("saw_wood", 3), std::vector<std::string>{"Saw/BREAKS_SAW"});
}

TEST_F(FirstHintsTest, WhatThePlayerKnowsIsNotSaid) {
    scene.Find<FirstHints>()->isKnown = [](std::string_view) { return true; };
    Build({"R.S"}, {{'S', "skeleton"}});
    Wait(8);
    EXPECT_TRUE(read.empty());
    EXPECT_FALSE(IsAnyShown());
}

} // namespace
} // namespace warren
