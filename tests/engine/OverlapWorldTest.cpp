/*
 * Runs the overlap world next to a plain model that compares every pair of colliders, and requires
 * the same contacts and query results after each of many random steps. Both sides receive the same
 * changes, and both report in rank order, so their results can be compared as text or lists
 * without sorting. Further tests pin down single rules: changes during iteration, restarted
 * contacts, queries between steps and the order of hits along a segment.
 */
#include "engine/OverlapWorld.h"

#include "engine/Component.h"
#include "engine/Reproducible.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

namespace warren {

// GoogleTest finds this function through the namespace of its argument, so it must stay outside
// the unnamed namespace below.
static void PrintTo(ColliderId id, std::ostream* out) {
    *out << id.slot << '.' << id.generation;
}

namespace {

using Ids = std::vector<ColliderId>;

Collider CircleAt(Vector2 position, uint32_t rank) {
    return {.shape = Shape::Circle({}, 0.4f), .position = position, .rank = rank};
}

// A simple reference implementation that tests every pair of colliders in every step.
class BruteForce {
public:
    struct Body {
        ColliderId id;
        Collider collider;
        // Set when the body was switched off since the last step, even if it is on again by now.
        // Its contacts then count as new.
        bool wasDisabled = false;
    };
    struct Pair {
        // After Step(), first is the collider with the lower rank.
        ColliderId first, second;
        bool isNew;
    };

    std::vector<Body> bodies;
    std::vector<std::pair<ColliderId, ColliderId>> ignored;
    std::vector<Pair> contacts, ended;

    bool AreTouching(const Body& a, const Body& b) const {
        // The comparison of ids matters for queries, where a body is tested against a list that
        // contains itself. The cheap tests come before the geometry.
        return a.id != b.id && a.collider.isEnabled && b.collider.isEnabled && !IsIgnored(a.id, b.id) &&
               Overlaps(ShapeOf(a), ShapeOf(b)) && !AreIgnoredKinds(a.collider.layer, b.collider.layer);
    }

    // Colliders in layer 3 ignore each other and the colliders in layer 1.
    static constexpr ColliderKinds KindsOf(uint32_t layer) {
        // Layer 3 gets own = 8 and ignored = 8 | 2 = 10. Layer 1 ignores nothing itself, so one
        // side's wish must be enough to prevent a contact.
        return {.own = 1u << layer, .ignored = layer == 3 ? 1u << 3 | 1u << 1 : 0};
    }
    static bool AreIgnoredKinds(uint32_t a, uint32_t b) { return (a == 3 && (b == 3 || b == 1)) || (b == 3 && a == 1); }

    bool IsIgnored(ColliderId a, ColliderId b) const {
        return std::ranges::count(ignored, std::pair(a, b)) + std::ranges::count(ignored, std::pair(b, a)) > 0;
    }

    void Step() {
        // Sorting first puts the lower rank first in each pair and orders the pairs by their first
        // and then their second rank. Find() relies on this order too.
        std::ranges::sort(bodies, {}, [](const Body& body) { return body.collider.rank; });
        // Takes the contacts of the last step and leaves an empty list to fill.
        const std::vector<Pair> before = std::exchange(contacts, {});
        for (size_t i = 0; i < bodies.size(); ++i) {
            for (size_t j = i + 1; j < bodies.size(); ++j) {
                const Body &a = bodies[i], &b = bodies[j];
                if (AreTouching(a, b))
                    contacts.push_back({a.id, b.id, a.wasDisabled || b.wasDisabled || !Has(before, a.id, b.id)});
            }
        }
        ended.clear();
        // A contact that restarted is in the new list with isNew set, so it doesn't count as
        // continued. It is reported both as ended and as new in the same step.
        std::ranges::copy_if(before, std::back_inserter(ended), [&](const Pair& pair) {
            return std::ranges::none_of(contacts, [&](const Pair& now) { return !now.isNew && IsSame(now, pair); });
        });
        // The flags may be cleared only after the contacts are built, because isNew depends on
        // them.
        for (Body& body : bodies)
            body.wasDisabled = false;
    }

    template<class Test> Ids Find(Test test) const {
        Ids found;
        for (const Body& body : bodies) {
            if (body.collider.isEnabled && test(body))
                found.push_back(body.id);
        }
        return found;
    }

    static Shape ShapeOf(const Body& body) { return body.collider.shape.MovedBy(body.collider.position); }

private:
    static bool IsSame(const Pair& a, const Pair& b) {
        return (a.first == b.first && a.second == b.second) || (a.first == b.second && a.second == b.first);
    }
    static bool Has(const std::vector<Pair>& pairs, ColliderId a, ColliderId b) {
        // The false only fills the third field, as IsSame() compares nothing but the ids, in
        // either order.
        return std::ranges::any_of(pairs, [&](const Pair& pair) { return IsSame(pair, {a, b, false}); });
    }
};

// Accepts the contacts of both implementations, which have different types but the same field
// names. Ended contacts are described without the mark for new ones.
std::string Describe(const auto& contacts, bool tellsNew) {
    std::ostringstream text;
    for (const auto& contact : contacts) {
        PrintTo(contact.first, &text);
        text << (tellsNew && contact.isNew ? " + " : " = ");
        PrintTo(contact.second, &text);
        text << '\n';
    }
    return text.str();
}

// Changes colliders at random, in every possible way. Some are outside the grid.
TEST(OverlapWorld, AgreesWithBruteForce) {
    // The fixed seed repeats the same changes in every run, so a failing step can be reproduced.
    Random random(7);
    const auto below = [&](int bound) { return random.Next(bound); };
    // Gives x from -15 to -5.125 and y from -1 to 8.875. Steps of 1/8 are exact in a float and
    // make shapes meet at their edges now and then.
    const auto anyPosition = [&] { return Vector2{below(80) * 0.125f - 15, below(80) * 0.125f - 1}; };
    const auto anyShape = [&] {
        const Vector2 offset = {below(3) * 0.25f, 0};
        // About one shape in twenty is much larger than the others.
        if (below(20) == 0)
            return Shape::Circle(offset, 3);
        return below(2) ? Shape::Circle(offset, 0.375f) : Shape::Box(offset, {1, 0.5f + below(2) * 0.5f});
    };

    OverlapWorld world;
    BruteForce expected;
    std::vector<BruteForce::Body>& bodies = expected.bodies;
    uint32_t nextRank = 0;
    size_t begun = 0, ended = 0;

    for (int step = 0; step < 600; ++step) {
        // Replaces the colliders that the last step removed, so the world stays crowded and slots
        // are used again.
        while (bodies.size() < 120) {
            Collider collider = {anyShape(), anyPosition(), nextRank++, uint32_t(below(5))};
            collider.kinds = BruteForce::KindsOf(collider.layer);
            collider.isEnabled = below(8) != 0;
            bodies.push_back({world.Add(collider), collider});
        }
        for (int change = below(25); change > 0; --change) {
            const size_t index = size_t(below(int(bodies.size())));
            BruteForce::Body& body = bodies[index];
            const ColliderId other = bodies[size_t(below(int(bodies.size())))].id;
            switch (below(8)) {
            case 0:
                // Reads the state before it is flipped: switching off sets the flag, switching on
                // leaves it as it was.
                body.wasDisabled |= body.collider.isEnabled;
                body.collider.isEnabled = !body.collider.isEnabled;
                world.SetEnabled(body.id, body.collider.isEnabled);
                break;
            case 1:
                // The other body can be the same one or already ignored. The model skips both
                // cases, but the world is still called and must cope with them.
                if (!expected.IsIgnored(body.id, other) && body.id != other)
                    expected.ignored.emplace_back(body.id, other);
                world.Ignore(body.id, other);
                break;
            case 2:
                std::erase(expected.ignored, std::pair(body.id, other));
                std::erase(expected.ignored, std::pair(other, body.id));
                world.StopIgnoring(body.id, other);
                break;
            case 3:
                std::erase_if(expected.ignored,
                              [&](auto pair) { return pair.first == body.id || pair.second == body.id; });
                world.StopIgnoringAll(body.id);
                break;
            case 4:
                if (below(3) == 0) {
                    // Pairs to ignore that name this body stay in the model's list. They do no
                    // harm, since a new collider in the same slot has another generation. The
                    // reference to the body is invalid after the erase and isn't used again.
                    world.Remove(body.id);
                    bodies.erase(bodies.begin() + ptrdiff_t(index));
                }
                break;
            default:
                body.collider.position = anyPosition();
                world.SetPosition(body.id, body.collider.position);
            }
        }
        if (below(10) == 0) {
            // Shuffles the bodies, then numbers them from 0. Ranks stay unique because later
            // colliders continue from nextRank.
            for (size_t i = bodies.size(); i > 1; --i)
                std::swap(bodies[i - 1], bodies[size_t(below(int(i)))]);
            nextRank = 0;
            for (BruteForce::Body& body : bodies)
                world.SetRank(body.id, body.collider.rank = nextRank++);
        }

        world.Step();
        expected.Step();
        ASSERT_EQ(Describe(world.Contacts(), true), Describe(expected.contacts, true)) << "in step " << step;
        ASSERT_EQ(Describe(world.EndedContacts(), false), Describe(expected.ended, false)) << "in step " << step;
        begun += size_t(std::ranges::count(expected.contacts, true, &BruteForce::Pair::isNew));
        ended += expected.ended.size();

        Ids found;
        const Vector2 point = anyPosition();
        world.FindAt(point, found);
        ASSERT_EQ(found, expected.Find([&](const auto& body) { return Contains(BruteForce::ShapeOf(body), point); }));
        const Shape area = Shape::Box({point.x, point.y, 2.5f, 1});
        // The mask selects layers 1 and 4, giving 2 | 16 = 18. Which kinds the colliders ignore
        // plays no part in this query.
        world.FindOverlapping(area, found, 1u << 1 | 1u << 4);
        ASSERT_EQ(found, expected.Find([&](const auto& body) {
            return Overlaps(BruteForce::ShapeOf(body), area) && (body.collider.layer == 1 || body.collider.layer == 4);
        }));
        // This body may be disabled, and then nothing touches it.
        const BruteForce::Body& one = bodies.front();
        world.FindTouching(one.id, found);
        ASSERT_EQ(found, expected.Find([&](const auto& body) { return expected.AreTouching(one, body); }));
    }
    // Guards against a run in which hardly anything touches and the comparisons prove little.
    EXPECT_GT(begun, 1000u);
    EXPECT_GT(ended, 1000u);
}

TEST(OverlapWorld, MayBeChangedWhileIteratingOverContacts) {
    OverlapWorld world;
    Component owner;
    const ColliderId a = world.Add(CircleAt({0, 0}, 0));
    const ColliderId b = world.Add(CircleAt({0.5f, 0}, 1));
    Collider owned = CircleAt({0.2f, 0.2f}, 2);
    owned.owner = &owner;
    const ColliderId c = world.Add(owned);
    world.Step();

    int walked = 0;
    for (const Contact& contact : world.Contacts()) {
        ++walked;
        // The pairs are a-b, a-c and b-c, so a is removed twice and the second call gets an id
        // that is no longer valid. Adding and removing a hundred colliders inside the loop must
        // not disturb the iteration. Only c survives, as it is never first.
        world.Remove(contact.first);
        for (int i = 0; i < 100; ++i)
            world.Remove(world.Add(CircleAt({0, 0}, 100 + uint32_t(i))));
    }
    EXPECT_EQ(walked, 3);
    EXPECT_EQ(world.Find(a), nullptr);
    EXPECT_EQ(world.Find(b), nullptr);

    // The ended contacts still name the removed colliders. New colliders reuse the slots, but must not be found by the
    // old ids.
    world.Step();
    EXPECT_TRUE(world.Contacts().empty());
    EXPECT_EQ(Describe(world.EndedContacts(), false), "0.0 = 1.0\n0.0 = 2.0\n1.0 = 2.0\n");
    for (uint32_t rank = 200; rank < 400; ++rank)
        world.Add(CircleAt({9, 9}, rank));
    EXPECT_EQ(world.Find(a), nullptr);
    EXPECT_EQ(world.Find(c)->owner, &owner);
}

TEST(OverlapWorld, DisablingAColliderRestartsItsContacts) {
    OverlapWorld world;
    const ColliderId a = world.Add(CircleAt({0, 0}, 0));
    world.Add(CircleAt({0.5f, 0}, 1));
    world.Step();
    // The second step makes the contact an old one, so that the restart below can be noticed.
    world.Step();
    EXPECT_FALSE(world.Contacts().front().isNew);

    world.SetEnabled(a, false);
    world.SetEnabled(a, true);
    world.Step();
    EXPECT_EQ(world.EndedContacts().size(), 1u);
    ASSERT_EQ(world.Contacts().size(), 1u);
    EXPECT_TRUE(world.Contacts().front().isNew);
}

TEST(OverlapWorld, QueriesSeeAMovedColliderAfterSettle) {
    OverlapWorld world;
    const ColliderId sensor = world.Add(CircleAt({0, 0}, 0));
    const ColliderId target = world.Add(CircleAt({5, 5}, 1));
    world.Step();

    Ids found;
    world.SetPosition(sensor, {5.5f, 5});
    // Until Settle() or the next step, queries still use the old place. Settling updates the
    // queries but leaves the list of contacts to Step().
    world.FindTouching(sensor, found);
    EXPECT_EQ(found, Ids{});
    world.Settle(sensor);
    world.FindTouching(sensor, found);
    EXPECT_EQ(found, Ids{target});
    EXPECT_TRUE(world.Contacts().empty());

    world.Step();
    ASSERT_EQ(world.Contacts().size(), 1u);
    EXPECT_TRUE(world.Contacts().front().isNew);
}

TEST(OverlapWorld, SortsSegmentHitsByDistanceThenRank) {
    OverlapWorld world;
    // Has the lowest rank but the greatest distance, so it must come last. The next two share one
    // place and are added against their rank, which has to decide between them.
    const ColliderId far = world.Add(CircleAt({6, 0}, 0));
    const ColliderId second = world.Add(CircleAt({3, 0}, 2));
    const ColliderId first = world.Add(CircleAt({3, 0}, 1));
    // Lies 2 above the segment with a radius of 0.4, so it must not be hit.
    world.Add(CircleAt({4, 2}, 3));

    std::vector<SegmentHit> hits;
    world.FindAlong({0, 0}, {8, 0}, hits);
    Ids found;
    for (const SegmentHit& hit : hits)
        found.push_back(hit.collider);
    EXPECT_EQ(found, (Ids{first, second, far}));
}

} // namespace
} // namespace warren
