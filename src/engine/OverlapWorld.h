#pragma once

#include "engine/Shape.h"

#include <array>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace warren {

class Component;

// Identifies a collider. Once the collider has been removed, Find returns null for its id, and other calls ignore it.
struct ColliderId {
    uint32_t slot = UINT32_MAX;
    uint32_t generation = 0;

    friend bool operator==(ColliderId, ColliderId) = default;
};

// The kinds of a collider, and the kinds that it ignores, as bit masks. Two colliders never touch if one has a kind
// that the other ignores. The owner gives the bits their meaning.
struct ColliderKinds {
    uint32_t own = 0;
    uint32_t ignored = 0;

    bool Ignores(ColliderKinds other) const { return ((own & other.ignored) | (ignored & other.own)) != 0; }
};

struct Collider {
    Shape shape; // relative to `position`
    Vector2 position;
    uint32_t rank = 0;  // sort key for all results; unique among enabled colliders
    uint32_t layer = 0; // 0 to 31, for filtering queries
    ColliderKinds kinds = {};
    bool isEnabled = true;
    Component* owner = nullptr;
};

struct Contact {
    ColliderId first; // the collider with the lower rank
    ColliderId second;
    bool isNew = true; // whether the contact began in the last step
};

struct SegmentHit {
    ColliderId collider;
    float fraction; // position of the hit along the segment, from 0 to 1
};

// Detects which colliders overlap, and which overlaps began or ended in the last step. Doesn't push colliders apart.
//
// Results depend only on the colliders' shapes, positions and ranks (sort keys), never on the order of calls or on
// removed colliders. For exact replays, the owner must derive the ranks from the level's data.
class OverlapWorld {
public:
    static constexpr uint32_t AllLayers = UINT32_MAX;

    OverlapWorld();

    // Queries find a new collider immediately; contacts include it from the next step on.
    ColliderId Add(const Collider& collider);
    void Remove(ColliderId id);
    const Collider* Find(ColliderId id) const {
        const Slot* slot = Get(id);
        return slot ? &slot->collider : nullptr;
    }

    // Disabling ends every contact, even if the collider is enabled again before the next step.
    void SetEnabled(ColliderId id, bool isEnabled);
    void SetRank(ColliderId id, uint32_t rank);

    // Queries use the old position until the next step, or until `Settle` is called.
    void SetPosition(ColliderId id, Vector2 position);
    void Settle(ColliderId id);

    // After Ignore(), the next step ends the contact of the two colliders, and they get no new one.
    void Ignore(ColliderId a, ColliderId b);
    void StopIgnoring(ColliderId a, ColliderId b);
    void StopIgnoringAll(ColliderId id);

    void Step();

    // Sorted by the rank of the first collider, then of the second; ended contacts by the ranks of the previous step.
    // Both lists change only in Step(), so the caller may change colliders while it iterates. A removed collider still
    // appears in the ended contacts, but Find returns null for its id.
    std::span<const Contact> Contacts() const { return _contacts; }
    std::span<const Contact> EndedContacts() const { return _endedContacts; }

    // Each query replaces the content of `found` and sorts it by rank; FindAlong sorts by distance first.
    void FindAt(Vector2 point, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    void FindOverlapping(const Shape& area, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    void FindAlong(Vector2 from, Vector2 to, std::vector<SegmentHit>& found, uint32_t layers = AllLayers) const;

    // Finds the colliders that touch this one. Skips those that it ignores.
    void FindTouching(ColliderId id, std::vector<ColliderId>& found, uint32_t layers = AllLayers) const;
    bool AreTouching(ColliderId a, ColliderId b) const;

    // Whether FindAlong would find this collider, in any layer.
    bool IsAlong(ColliderId id, Vector2 from, Vector2 to) const;

    Rect Bounds(ColliderId id) const;

private:
    static constexpr uint32_t None = UINT32_MAX;
    static constexpr int GridSize = 160;
    static constexpr int GridOrigin = -16;

    // Many short unordered lists of slots, stored in a single vector.
    class SlotLists {
    public:
        struct Node {
            uint32_t slot;
            uint32_t next;
            ColliderKinds kinds; // copy of the collider's kinds, so that searches can skip it without reading its slot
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
        uint8_t left = 0, bottom = 0, right = 0, top = 0; // inclusive

        friend bool operator==(CellRange, CellRange) = default;
    };

    struct Slot {
        Shape placed;            // the shape in world coordinates, as queries see it
        CellRange cells;         // the cells that `placed` covers; they list the collider while it is enabled
        uint32_t change = None;  // index in `_changed`; None if the collider hasn't changed
        uint32_t ignored = None; // list of the slots that this one ignores; they ignore this one, too
        uint32_t known = None;   // list of the slots with which this one already has a contact; used only during a step
        uint32_t generation = 0;
        bool wasDisabled = false; // disabled since the last step, so it loses its contacts even if it is enabled again
        bool isRemoved = false;
        bool isNew = false; // added since the last step, so no contact refers to it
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
    std::array<uint32_t, GridSize * GridSize> _cells; // for each cell, the list of its colliders
    SlotLists _lists;

    std::vector<Contact> _contacts;
    std::vector<Contact> _endedContacts;

    // Slots that have changed since the last step.
    std::vector<uint32_t> _changed;
    bool _hasNewRanks = false;

    // New contacts; used only during a step.
    std::vector<Contact> _begun;
};

} // namespace warren
