#include "server/Turns.h"

#include "server/Exchange.h"
#include "server/Refusal.h"

#include <atomic>
#include <gtest/gtest.h>
#include <latch>
#include <list>
#include <mutex>
#include <optional>
#include <set>
#include <thread>
#include <vector>

namespace warren {
namespace {

using Of = Turns::Of;

// Somebody has the data, and others come one after the other.
struct TurnsTest : testing::Test {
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
        std::atomic<bool> hasLeft = false;
        Turns::Asker asker;
    };

    Guest& Come(const std::string& network, const std::string& token) {
        return guests.emplace_back(turns, network, token);
    }

    void Wait(Guest& guest, const std::string& name) {
        std::latch isThere(1); // a busy machine may take its time to begin a thread
        waiting.emplace_back([this, &guest, name, &isThere] {
            isThere.count_down();
            try {
                const Turns::Turn turn(guest.asker, Of::Data);
                order += name;
            } catch (const Refusal&) {
                const std::lock_guard lock(mutex);
                refused.insert(name);
            }
        });
        isThere.wait();
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
    }

    void End() {
        busy.reset();
        for (std::thread& each : waiting)
            each.join();
    }

    void Use(Guest& guest) {
        const Turns::Turn turn(guest.asker, Of::Data);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }

    Turns turns;
    std::list<Guest> guests;
    std::optional<Turns::Turn> busy;
    std::vector<std::thread> waiting;
    std::string order; // of those who had it
    std::mutex mutex;
    std::set<std::string> refused;
};

TEST_F(TurnsTest, WhoeverHasHadMuchWaitsBehindOthersAndSoDoesHisNetwork) {
    Use(Come("near", "greedy"));
    busy.emplace(Come("elsewhere", "somebody").asker, Of::Data);
    Wait(Come("near", "greedy"), "G");
    Wait(Come("near", "neighbour"), "N");
    Wait(Come("far", "Ada"), "A");
    Wait(Come("farther", "Bob"), "B");
    End();
    EXPECT_EQ(order, "ABNG");
}

// The thread that he waits on is needed. What has begun comes to its end.
TEST_F(TurnsTest, WhoeverIsSentAwayOrHasLeftGivesUpHisPlace) {
    Guest& first = Come("near", "first");
    std::optional<Turns::Turn> begun(std::in_place, first.asker, Of::Data);
    Guest& next = Come("elsewhere", "somebody");
    waiting.emplace_back([&] {
        begun->Pause([&] { busy.emplace(next.asker, Of::Data); });
        order += "1";
        begun.reset();
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    Guest& gone = Come("far", "gone");
    Wait(gone, "2");
    Wait(Come("far", "Ada"), "3");
    Wait(Come("near", "last"), "4");
    gone.hasLeft = true;
    turns.SendAway("near");
    turns.SendAway("near");
    End();
    EXPECT_TRUE(order == "13" || order == "31") << order;
    EXPECT_EQ(refused, std::set<std::string>({"2", "4"}));
}

// Each is told when there is something for him, also when two become free at once.
TEST_F(TurnsTest, ManyShareTwoPlaces) {
    std::atomic<int> inside = 0;
    std::atomic<int> most = 0;
    std::atomic<int> served = 0;
    for (int i = 0; i < 16; ++i) {
        waiting.emplace_back([&, &guest = Come("near", std::to_string(i))] {
            for (int round = 0; round < 200; ++round) {
                const Turns::Turn turn(guest.asker, Of::LongTexts);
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
    EXPECT_EQ(served, 3200);
    EXPECT_EQ(most, 2);
}

} // namespace
} // namespace warren
