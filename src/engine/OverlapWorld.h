#pragma once

#include "engine/Shape.h"

#include <array>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace warren {

class Component;

// Names one collider for as long as it exists. Afterwards nothing is found under the id, and nothing it is passed to
// does anything.
struct ColliderId {
    uint32_t slot = UINT32_MAX;
    uint32_t generation = 0;

    friend bool operator==(ColliderId, ColliderId) = default;
};

// Two colliders never touch when one is of a kind that the other ignores. What the bits mean is up to their owner.
struct ColliderKinds {
    uint32_t own = 0;
    uint32_t ignored = 0;

    bool Ignores(ColliderKinds other) const { return ((own & other.ignored) | (ignored & other.own)) != 0; }
};

struct Collider {
    Shape shape; // relative to `position`
    Vector2 position;
    uint32_t rank = 0;  // its place in every order the world gives; no two enabled colliders share one
    uint32_t layer = 0; // 0 to 31, for queries to choose by
    ColliderKinds kinds = {};
    bool isEnabled = true;
    Component* owner = nullptr;
};

struct Contact {
    ColliderId first; // of lower rank
    ColliderId second;
    bool isNew = true; // began in the last step
};

struct SegmentHit {
    ColliderId collider;
    float fraction; // of the way along the segment
};

// Tells which colliders overlap, and what began and ended since the step before. Nothing is pushed apart.
//
// The answers depend only on shapes, positions and ranks, never on the order of calls or on what was here before. So a
// level replays exactly when its owner ranks the colliders by something that belongs to the level.
class OverlapWorld {
public:
    static constexpr uint32_t AllLayers = UINT32_MAX;

    OverlapWorld();

    // Takes part in queries at once, in contacts from the next step on.
    ColliderId Add(const Collider& collider);
    void Remove(ColliderId id);
    const Collider* Find(ColliderId id) const {
        const Slot* slot = Get(id);
        return slot ? &slot->collider : nullptr;
    }

    // Disabling ends every contact, even if the collider is enabled again before the next step.
    void SetEnabled(ColliderId id, bool isEnabled);
    void SetRank(ColliderId id, uint32_t rank);

    // Queries see a collider where it was in the last step, until the next one or until `Settle`.
    void SetPosition(ColliderId id, Vector2 position);
    void Settle(ColliderId id);

    // A contact of two colliders that ignore each other ends in the next step.
    void Ignore(ColliderId a, ColliderId b);
    void StopIgnoring(ColliderId a, ColliderId b);
    void StopIgnoringAll(ColliderId id);

    void Step();

    // Ordered by the ranks of first and second (ended contacts by those of the step before), and untouched until the
    // next step: whoever walks them may change the world meanwhile. A removed collider still appears among the ended
    // contacts, by an id that finds nothing.
    std::span<const Contact> Contacts() const { return _contacts; }
    std::span<const Contact> EndedContacts() const { return _endedContacts; }

    // Each query replaces what is in `found`, in order of rank (a segment's hits: of distance, then rank).
    void FindAt(Vector2 point, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    void FindOverlapping(const Shape& area, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    void FindAlong(Vector2 from, Vector2 to, std::vector<SegmentHit>& found, uint32_t layers = AllLayers) const;

    // What touches a collider as queries see it now; unlike the queries above, these leave out what it ignores.
    void FindTouching(ColliderId id, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    bool AreTouching(ColliderId a, ColliderId b) const;

    // Whether FindAlong would find the collider.
    bool IsAlong(ColliderId id, Vector2 from, Vector2 to) const;

    Rect Bounds(ColliderId id) const;

private:
    static constexpr uint32_t None = UINT32_MAX;
    static constexpr int GridSize = 160;
    static constexpr int GridOrigin = -16;

    // Any number of short unordered lists of slots in one block of memory.
    class SlotLists {
    public:
        struct Node {
            uint32_t slot;
            uint32_t next;
            ColliderKinds kinds; // of the collider, where a search passes it over by them
        };

        void Add(uint32_t& list, uint32_t slot, ColliderKinds kinds = {});
        void Remove(uint32_t& list, uint32_t slot);
        void Clear(uint32_t& list);
        bool Contains(uint32_t list, uint32_t slot) const;
        const Node& operator[](uint32_t node) const { return _nodes[node]; }

    private:
        std::vector<Node> _nodes;
        uint32_t _free = None;
    };

    struct CellRange {
        uint8_t left = 0, bottom = 0, right = 0, top = 0; // all inside

        friend bool operator==(CellRange, CellRange) = default;
    };

    struct Slot {
        Shape placed;            // in the world, as queries see it
        CellRange cells;         // of `placed`, and listed there while enabled
        uint32_t change = None;  // index in `_changed`
        uint32_t ignored = None; // a list, mirrored by those in it
        uint32_t known = None;   // a list, only within a step: partners that it need not search for
        uint32_t generation = 0;
        bool wasDisabled = false; // since the last step
        bool isRemoved = false;
        bool isNew = false; // no step has seen it, so no contact names it
        Collider collider;
    };

    const Slot* Get(ColliderId id) const {
        if (id.slot >= _slots.size())
            return nullptr;
        const Slot& slot = _slots[id.slot];
        return slot.generation == id.generation && !slot.isRemoved ? &slot : nullptr;
    }
    Slot* Get(ColliderId id) { return const_cast<Slot*>(std::as_const(*this).Get(id)); }
    void MarkChanged(uint32_t slot);
    void Free(uint32_t slot);
    uint32_t RankOf(ColliderId id) const { return _slots[id.slot].collider.rank; }
    bool AreTouching(uint32_t a, uint32_t b) const;
    bool IsIgnored(uint32_t a, uint32_t b) const;

    static CellRange CellsBetween(Vector2 low, Vector2 high);
    static CellRange CellsAround(Vector2 a, Vector2 b);
    static CellRange CellsOf(const Shape& shape);
    void Place(uint32_t slot);
    void List(uint32_t slot);
    void Unlist(uint32_t slot);
    template<class Visit> void ForEachIn(CellRange cells, ColliderKinds kinds, Visit visit) const;
    template<class Test>
    void Find(CellRange cells, ColliderKinds kinds, uint32_t layers, std::vector<ColliderId>& found, Test test) const;

    void EndContacts();
    void SortContacts();
    void BeginContacts();
    void ForgetChanges();
    bool IsBefore(const Contact& a, const Contact& b) const;

    std::vector<Slot> _slots;
    std::vector<uint32_t> _freeSlots;
    std::array<uint32_t, GridSize * GridSize> _cells; // lists of the colliders in each
    SlotLists _lists;

    std::vector<Contact> _contacts;
    std::vector<Contact> _endedContacts;

    // Since the last step.
    std::vector<uint32_t> _changed;
    bool _hasNewRanks = false;

    // Only used within a step.
    std::vector<Contact> _begun;
};

} // namespace warren
