/*
 * Checks in which order Turns serves those who wait, and whom it refuses. Typically, some guests
 * first use up time, then busy occupies what the others want, and each of these waits in a thread
 * of his own until End lets them through. Wait and Begin note the names of those served in order
 * and of those refused in refused, so a result reads like "ABNG". The tests run in real time:
 * short sleeps make sure that one guest stands in line before the next one comes.
 */
#include "server/Turns.h"

#include "server/Exchange.h"
#include "server/Refusal.h"

#include <atomic>
#include <ctime>
#include <gtest/gtest.h>
#include <latch>
#include <list>
#include <mutex>
#include <optional>
#include <set>
#include <thread>
#include <utility>
#include <vector>

namespace warren {
namespace {

using Of = Turns::Of;

// Different networks, of which the tests need up to four. Where more are needed, they use plain
// numbers as names.
constexpr const char* Near = "192.0.2.1";
constexpr const char* Elsewhere = "192.0.2.2";
constexpr const char* Far = "192.0.2.3";
constexpr const char* Farther = "192.0.2.4";

// Somebody has the data, and others come one after the other.
struct TurnsTest : testing::Test {
    // Has to agree with the limit that Turns keeps: two tests fill the line to just this length,
    // so that one more is too many.
    static constexpr int LongestLineForPasswords = 128;

    // One request and its place in the line. The callback holds a pointer to this object, so a
    // guest must not move; that is why the guests are kept in a list, which leaves its elements in
    // place when it grows.
    struct Guest {
        Guest(Turns& turns, const std::string& network, const std::string& token)
            : request(From(network)), asker(turns, request, token) {
            asker.Is(token);
            request.hasLeft = [this] { return hasLeft.load(); };
        }
        static IncomingRequest From(const std::string& network) {
            IncomingRequest request;
            request.network = network;
            return request;
        }
        IncomingRequest request;
        // A test sets it while the guest's own thread may be asking for it.
        std::atomic<bool> hasLeft = false;
        Turns::Asker asker;
    };

    // Makes a new guest each time, also for a network and token that came before: that is another
    // request by the same player. To go on with the same request, a test keeps the reference.
    Guest& Come(const std::string& network, const std::string& token) {
        return guests.emplace_back(turns, network, token);
    }

    // Strangers who give passwords.
    void WaitAsMany(int count) {
        for (int i = 1; i < count; ++i)
            Begin(Come(Near, ""), "g", Of::Passwords);
        Wait(Come(Near, ""), "g", Of::Passwords);
    }

    // Begin returns once the thread runs, which may be before it stands in line. The pause gives
    // it time to get there, so that guests come in the order of the calls.
    void Wait(Guest& guest, const std::string& name, Of what = Of::Data, size_t size = 0) {
        Begin(guest, name, what, size);
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
    }

    // Waits for a turn in a new thread, notes the name and gives the turn back at once. The name
    // is noted while the turn is still held, so where one is served at a time, the order of names
    // is the order of turns.
    void Begin(Guest& guest, const std::string& name, Of what, size_t size = 0) {
        std::latch isThere(1); // a busy machine may take its time to begin a thread
        waiting.emplace_back([this, &guest, name, what, size, &isThere] {
            isThere.count_down();
            try {
                const Turns::Turn turn(guest.asker, what, size);
                const std::lock_guard lock(mutex); // several can have texts at a time
                order += name;
            } catch (const Refusal&) {
                const std::lock_guard lock(mutex);
                refused.insert(name);
            }
        });
        isThere.wait();
    }

    // Frees what was occupied and waits until everybody is through. Each test with waiting threads
    // has to come here: a thread that isn't joined would end the whole program when it is
    // destroyed, and the results may only be read once nobody writes to them.
    void End() {
        busy.reset();
        for (std::thread& each : waiting)
            each.join();
    }

    // Holds a turn and keeps the processor busy for the given time. Sleeping would not do, because
    // the clock used here counts processor time: with a million ticks per second, 100 ms are 100 *
    // 1000000 / 1000 = 100000 ticks.
    void Use(Guest& guest, std::chrono::milliseconds length = std::chrono::milliseconds(100), Of what = Of::Data) {
        const Turns::Turn turn(guest.asker, what);
        const std::clock_t end = std::clock() + length.count() * CLOCKS_PER_SEC / 1000;
        while (std::clock() < end) {
        }
    }

    // One whole attempt by a guest who is gone afterwards. With an owner the password was right
    // and belonged to that account; without one it stays unproved, like a mistyped one.
    void GivePassword(const std::string& network, const std::string& player, const std::string& owner = {}) {
        Guest guest(turns, network, player);
        Use(guest, std::chrono::milliseconds(20), Of::Passwords);
        if (!owner.empty())
            guest.asker.HasProved(owner);
    }

    void GivePasswords(int count, const std::string& network, const std::string& player) {
        for (int i = 0; i < count; ++i)
            GivePassword(network, player);
    }

    // Declared before the guests and busy, and so destroyed after them, since they were made with
    // it.
    Turns turns;
    std::list<Guest> guests;
    std::optional<Turns::Turn> busy;
    std::vector<std::thread> waiting;
    std::string order; // of those who had it
    std::mutex mutex;
    std::set<std::string> refused;
};

// Ada and Bob come last, but from networks that have used nothing, so they are served first and in
// the order they came. The neighbour has used nothing himself but shares the network of the greedy
// one, so he is third.
TEST_F(TurnsTest, WhoeverHasHadMuchWaitsBehindOthersAndSoDoesHisNetwork) {
    Use(Come(Near, "greedy"));
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Data);
    Wait(Come(Near, "greedy"), "G");
    Wait(Come(Near, "neighbour"), "N");
    Wait(Come(Far, "Ada"), "A");
    Wait(Come(Farther, "Bob"), "B");
    End();
    EXPECT_EQ(order, "ABNG");
}

// Sets a hundred turns of 1 ms against a single one of 60 ms, for two greedy players in different
// networks.
TEST_F(TurnsTest, WhoeverTakesLittleAgainAndAgainIsBehindOneWhoHasTakenMuchOnce) {
    const auto ask = [this](Guest& guest) {
        for (int i = 0; i < 100; ++i)
            Use(guest, std::chrono::milliseconds(1));
    };
    Guest& ada = Come(Far, "Ada"); // has sent a picture
    Use(ada, std::chrono::milliseconds(60));
    ask(Come(Near, "greedy"));
    ask(Come(Elsewhere, "greedy, too"));
    busy.emplace(Come(Farther, "somebody").asker, Of::Data);
    Wait(Come(Elsewhere, "greedy, too"), "G");
    Wait(Come(Near, "greedy"), "g");
    Wait(ada, "A");
    Wait(Come(Near, "neighbour"), "N");
    End();
    // Ada and the neighbour may come in either order. What counts is that they take the places 0
    // and 1, so that the first greedy one is at 2.
    EXPECT_EQ(order.find_first_of("gG"), 2U) << order;
}

// It has taken its time, but not the data.
TEST_F(TurnsTest, WhoeverHasGivenHisPasswordIsServedAsHeComes) {
    // If these 100 ms counted for data as well, Bob would be served first and the order would be
    // "BA".
    Use(Come(Near, "Ada"), std::chrono::milliseconds(100), Of::Passwords);
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Data);
    Wait(Come(Near, "Ada"), "A");
    Wait(Come(Far, "Bob"), "B");
    End();
    EXPECT_EQ(order, "AB");
}

// The greedy one has used much and holds all the room for texts. As long as nobody wants that
// room, he waits behind his neighbour. Once an author waits for it, holding him up would hold up
// the author, too, so he goes first.
TEST_F(TurnsTest, WhoeverHasATextComesWhenThoseWouldWhoWaitForIt) {
    for (const bool isTextAwaited : {false, true}) {
        Guest& greedy = Come(Near, "greedy");
        Use(greedy);
        std::optional<Turns::Turn> text(std::in_place, greedy.asker, Of::Texts, Turns::MostOfTexts);
        busy.emplace(Come(Elsewhere, "somebody").asker, Of::Data);
        Wait(greedy, "G");
        Wait(Come(Near, "neighbour"), "N");
        if (isTextAwaited)
            waiting.emplace_back(
                [&, &author = Come(Far, "author")] { const Turns::Turn his(author.asker, Of::Texts); });
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        busy.reset();
        // The two who wait for data are joined while the text is still held, so that their order
        // is settled before the author can go on. The author is left to End, after the text is
        // freed.
        waiting[0].join();
        waiting[1].join();
        waiting.erase(waiting.begin(), waiting.begin() + 2);
        text.reset();
        End();
        waiting.clear();
        // Both rounds use the same fixture, so the names are taken out for the next one.
        EXPECT_EQ(std::exchange(order, {}), isTextAwaited ? "GN" : "NG");
    }
}

// Here, too, somebody waits for the author's text, but the author has already used 400 ms. That is
// too much for the one behind him to carry him past a newcomer.
TEST_F(TurnsTest, WhoeverHasATextAndMuchToDoHoldsUpNobodyWhoComesMeanwhile) {
    Guest& author = Come(Near, "author");
    std::optional<Turns::Turn> text(std::in_place, author.asker, Of::Texts, Turns::MostOfTexts);
    Use(author, std::chrono::milliseconds(400));
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Data);
    // Kept apart from the other threads, because End joins those while the text is still held.
    // This one could not finish by then, and End would wait for ever.
    std::thread next([&, &guest = Come(Far, "next")] { const Turns::Turn his(guest.asker, Of::Texts); });
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    Wait(author, "A");
    Wait(Come(Farther, "newcomer"), "N");
    End();
    text.reset();
    next.join();
    EXPECT_EQ(order, "NA");
}

TEST_F(TurnsTest, WhoeverSendsLittleIsBeforeThoseWhoSendMuch) {
    busy.emplace(Come(Near, "first").asker, Of::Texts, Turns::MostOfTexts);
    // Each comes from a network of its own, so they are not behind merely because they share one.
    for (int i = 0; i < 3; ++i)
        Wait(Come(std::to_string(i), "greedy"), "G", Of::Texts, Turns::MostOfTexts);
    Wait(Come(Far, "Ada"), "A", Of::Texts, 10'000);
    End();
    EXPECT_EQ(order, "AGGG");
}

TEST_F(TurnsTest, WhoeverSaysLittleIsBeforeThoseWhoseLongTextsAreRead) {
    // Three texts of a third each, held until the test is over, while their owners wait for data
    // as well.
    std::list<Turns::Turn> texts;
    for (int i = 0; i < 3; ++i)
        texts.emplace_back(Come(std::to_string(i), "greedy " + std::to_string(i)).asker, Of::Texts,
                           Turns::MostOfTexts / 3);
    busy.emplace(Come(Near, "first").asker, Of::Data);
    for (Guest& guest : guests) {
        // The last guest is the one who occupies the data, so he must not wait for it himself.
        if (&guest != &guests.back())
            Wait(guest, "G");
    }
    Wait(Come(Far, "Ada"), "A");
    End();
    EXPECT_EQ(order, "AGGG");
}

// Ada's text is as large as one can be, but her network has sent only that. The eight others send
// half as much each and far more together, so it is they who have to go.
TEST_F(TurnsTest, WhoeverHasSentMostMakesWayOnceTheLineIsLong) {
    busy.emplace(Come(Near, "first").asker, Of::Texts, Turns::MostOfTexts);
    Wait(Come(Far, "Ada"), "A", Of::Texts, Turns::MostOfTexts);
    for (int i = 0; i < 8; ++i)
        Wait(Come(Near, std::to_string(i)), "G", Of::Texts, Turns::MostOfTexts / 2);
    End();
    EXPECT_EQ(refused, std::set<std::string>({"G"}));
    // Ada and four of the eight are served; the other four were refused.
    EXPECT_EQ(order.size(), 1 + 4);
}

// They are sent as they are then.
TEST_F(TurnsTest, AnswersThatWaitTakeLittleMemory) {
    busy.emplace(Come(Near, "first").asker, Of::Answers, 1);
    Wait(Come(Far, "Ada"), "A", Of::Answers, 1 << 20);
    // Each asks for twice as much as Ada, all from one network. Three of them are served beside
    // her, and five are refused.
    for (int i = 0; i < 8; ++i)
        Wait(Come(Near, std::to_string(i)), "G", Of::Answers, 2 << 20);
    End();
    EXPECT_EQ(refused, std::set<std::string>({"G"}));
    EXPECT_EQ(order.size(), 1 + 3);
}

// Others need its threads, but each will have left his in a moment.
TEST_F(TurnsTest, NobodyOfASchoolThatSavesAtOnceIsRefused) {
    constexpr size_t Level = 40'000;
    busy.emplace(Come(Near, "first").asker, Of::Texts, Turns::MostOfTexts);
    // Forty small texts from one network come to 1.6 million in all, and still none of them may be
    // refused.
    for (int i = 0; i < 40; ++i)
        Wait(Come(Near, std::to_string(i)), "P", Of::Texts, Level);
    Wait(Come(Near, "with much"), "M", Of::Texts, Turns::MostOfTexts);
    // Five calls, but only the one with the large text has to go. The pupils keep their places.
    for (int i = 0; i < 5; ++i)
        turns.SendAway(Near);
    End();
    EXPECT_EQ(refused, std::set<std::string>({"M"}));
    EXPECT_EQ(order, std::string(40, 'P'));
}

// Nobody there has been known since the server began, and all have mistyped theirs.
TEST_F(TurnsTest, AClassLogsInBeforeThoseWhoNeverStop) {
    GivePasswords(12, Near, "greedy");
    GivePasswords(12, Far, "");
    for (int i = 0; i < 12; ++i)
        GivePassword(Far, "", "pupil " + std::to_string(i));
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Passwords);
    Wait(Come(Near, "greedy"), "G", Of::Passwords);
    Wait(Come(Far, ""), "C", Of::Passwords);
    End();
    EXPECT_EQ(order, "CG");
}

// Each account is a new one, and gone at once.
TEST_F(TurnsTest, WhoeverSignsUpAgainAndAgainWaitsBehindAClass) {
    for (int i = 0; i < 60; ++i) {
        GivePassword(Near, "");
        GivePassword(Near, "", "account " + std::to_string(i));
    }
    // The other network has proved sixty accounts by now, more than any class here. Even so, eight
    // mistyped passwords must weigh less than its hundred and twenty attempts.
    GivePasswords(8, Far, "");
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Passwords);
    Wait(Come(Near, ""), "G", Of::Passwords);
    Wait(Come(Far, ""), "C", Of::Passwords);
    End();
    EXPECT_EQ(order, "CG");
}

// All passwords are right this time, so only their number per account differs: twelve against
// three.
TEST_F(TurnsTest, WhoeverGivesHisOwnPasswordAgainAndAgainWaitsBehindThoseWhoLogIn) {
    for (int i = 0; i < 12; ++i)
        GivePassword(Near, "", "greedy");
    for (int i = 0; i < 3; ++i)
        GivePassword(Far, "", "on three devices");
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Passwords);
    Wait(Come(Near, ""), "G", Of::Passwords);
    Wait(Come(Far, ""), "L", Of::Passwords);
    End();
    EXPECT_EQ(order, "LG");
}

// Whoever logs in on his own device, while others of his school guess.
TEST_F(TurnsTest, WhoeverReturnsIsBeforeHisNeighboursWhoGivePasswords) {
    GivePasswords(10, Near, "");
    busy.emplace(Come(Far, "somebody").asker, Of::Passwords);
    WaitAsMany(LongestLineForPasswords);
    Guest& ada = Come(Near, "");
    // She comes from the same busy network, and the line is already full. Being known as a
    // returning player puts her at its front, and one of the strangers is refused in her place.
    ada.asker.ReturnsTo("Ada");
    Wait(ada, "A", Of::Passwords);
    End();
    EXPECT_EQ(order.front(), 'A');
    EXPECT_EQ(refused, std::set<std::string>{"g"});
}

// A player who has sent a long report, and then saves his win.
TEST_F(TurnsTest, NobodyIsHeldUpForLong) {
    Guest& ada = Come(Far, "Ada");
    Use(ada, std::chrono::milliseconds(50));
    const auto begin = std::chrono::steady_clock::now();
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Data);
    Wait(ada, "A");
    // Counted from before she began to wait, so the time that Wait itself takes is included.
    std::this_thread::sleep_until(begin + std::chrono::milliseconds(3200));
    Wait(Come(Near, "Bob"), "B");
    End();
    EXPECT_EQ(order, "AB");
}

TEST_F(TurnsTest, AClassThatMistypesIsHeldUpForSecondsOnly) {
    GivePasswords(12, Near, "");
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Passwords);
    Wait(Come(Near, ""), "C", Of::Passwords);
    // Twelve mistyped passwords weigh more than Ada's 50 ms in the test above, so it takes longer,
    // about ten seconds, until a newcomer no longer gets ahead.
    std::this_thread::sleep_for(std::chrono::milliseconds(10200));
    Wait(Come(Far, ""), "F", Of::Passwords);
    End();
    EXPECT_EQ(order, "CF");
}

// Some have to give two passwords to log in.
TEST_F(TurnsTest, WhoeverHasGivenAPasswordGoesOnBeforeThoseWhoHaveComeSince) {
    Guest& ada = Come(Far, "Ada");
    Use(ada, std::chrono::milliseconds(50), Of::Passwords);
    busy.emplace(Come(Elsewhere, "somebody").asker, Of::Passwords);
    Wait(Come(Near, "Bob"), "B", Of::Passwords);
    Wait(ada, "A", Of::Passwords);
    Wait(Come(Far, "Ada"), "N", Of::Passwords); // a request of its own
    End();
    EXPECT_EQ(order, "ABN");
}

// The thread that he waits on is needed. What has begun comes to its end, and what is done in a moment is done.
TEST_F(TurnsTest, WhoeverIsSentAwayOrHasLeftGivesUpHisPlace) {
    Guest& first = Come(Near, "first");
    std::optional<Turns::Turn> begun(std::in_place, first.asker, Of::Data);
    Guest& next = Come(Elsewhere, "somebody");
    // Pause gives the data back while its function runs, and there the next guest takes it and
    // keeps it in busy. The first one then has to wait to get it back, as somebody whose work has
    // already begun.
    waiting.emplace_back([&] {
        begun->Pause([&] { busy.emplace(next.asker, Of::Data); });
        order += "1";
        begun.reset();
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    Guest& gone = Come(Far, "gone");
    Wait(gone, "2");
    Wait(Come(Far, "Ada"), "3");
    std::optional<Turns::Turn> text(std::in_place, next.asker, Of::Texts, Turns::MostOfTexts);
    Wait(Come(Near, "with much"), "4", Of::Texts, Turns::MostOfTexts);
    Wait(Come(Near, "last"), "5");
    // Two from this network are waiting, but a single call sends one away. It must be the one who
    // has left, not Ada.
    gone.hasLeft = true;
    turns.SendAway(Far);
    // Three from this network are waiting, and two calls come for them. Only the large text may
    // go: "1" has already begun, and "5" is done in a moment.
    turns.SendAway(Near);
    turns.SendAway(Near);
    // Freed before End, so that "4" would show up among those served if he had not been refused.
    text.reset();
    End();
    EXPECT_EQ(refused, std::set<std::string>({"2", "4"}));
    // Compared as sets, because the order among these three is not what is tested.
    EXPECT_EQ(std::set(order.begin(), order.end()), std::set({'1', '3', '5'}));
}

// Otherwise it would stay free, and everybody would wait for ever.
TEST_F(TurnsTest, WhoeverIsRefusedWhenHeHasJustBeenCalledCallsTheNext) {
    Guest& ada = Come(Near, "");
    Use(ada, std::chrono::milliseconds(100), Of::Passwords);
    busy.emplace(Come(Far, "somebody").asker, Of::Passwords);
    // These 127 and Ada fill the line to its limit, so the next one to come is one too many.
    WaitAsMany(LongestLineForPasswords - 1);
    Wait(ada, "A", Of::Passwords);
    busy.reset(); // calls her, and before she is awake the line gets too long
    Use(Come(Elsewhere, ""), std::chrono::milliseconds(1), Of::Passwords);
    End();
    // Whether she is awake in time depends on the machine, so one of the 128 may be missing. If
    // the call were lost with her, End would not return at all.
    EXPECT_GE(order.size(), LongestLineForPasswords - 1u);
}

// Each is told when there is something for him, also when two become free at once.
TEST_F(TurnsTest, ManyShareTwoPlaces) {
    std::atomic<int> inside = 0;
    std::atomic<int> most = 0;
    std::atomic<int> served = 0;
    for (int i = 0; i < 6; ++i) {
        // The guest is made here, before the thread starts, so the list is only changed by the
        // test's own thread.
        waiting.emplace_back([&, &guest = Come(Near, std::to_string(i))] {
            for (int round = 0; round < 500; ++round) {
                const Turns::Turn turn(guest.asker, Of::Texts, Turns::MostOfTexts / 2);
                const int now = ++inside;
                if (now > most)
                    most = now;
                std::this_thread::yield();
                --inside;
                ++served;
            }
        });
    }
    End();
    EXPECT_EQ(served, 3000);
    // More than two would break the limit, and fewer would mean that the room was never shared.
    EXPECT_EQ(most, 2);
}

} // namespace
} // namespace warren
