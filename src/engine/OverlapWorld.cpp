// The cost of a step depends on how many colliders have changed. A uniform grid, with cells of one tile, lists the
// colliders that cover each cell. A step first checks the existing contacts of changed colliders, then searches their
// cells for new ones, and merges these into the sorted list.
//
// This is fast if most colliders rest and are about as large as a tile. Colliders outside the grid count towards the
// cells at its border, which is correct but slower.
//
// The internal lists are unordered, so results must be sorted by rank before they are returned.
#include "engine/OverlapWorld.h"

#include <algorithm>
#include <cassert>
#include <functional>

namespace warren {

// --- Lists of slots

void OverlapWorld::SlotLists::Add(uint32_t& list, uint32_t slot, ColliderKinds kinds) {
    uint32_t node = _free;
    if (node == None) {
        node = static_cast<uint32_t>(_nodes.size());
        _nodes.emplace_back();
    } else {
        _free = _nodes[node].next;
    }
    _nodes[node] = {slot, list, kinds};
    list = node;
}

void OverlapWorld::SlotLists::Remove(uint32_t& list, uint32_t slot) {
    uint32_t* link = &list;
    while (_nodes[*link].slot != slot)
        link = &_nodes[*link].next;
    const uint32_t node = *link;
    *link = _nodes[node].next;
    _nodes[node].next = _free;
    _free = node;
}

void OverlapWorld::SlotLists::Clear(uint32_t& list) {
    while (list != None) {
        const uint32_t node = list;
        list = _nodes[node].next;
        _nodes[node].next = _free;
        _free = node;
    }
}

bool OverlapWorld::SlotLists::Contains(uint32_t list, uint32_t slot) const {
    while (list != None && _nodes[list].slot != slot)
        list = _nodes[list].next;
    return list != None;
}

// --- Colliders

OverlapWorld::OverlapWorld() {
    _cells.fill(None);
}

ColliderId OverlapWorld::Add(const Collider& collider) {
    assert(collider.layer < 32);
    if (_freeSlots.empty()) {
        _freeSlots.push_back(static_cast<uint32_t>(_slots.size()));
        _slots.emplace_back();
    }
    const uint32_t slot = _freeSlots.back();
    _freeSlots.pop_back();

    const ColliderId id = {slot, _slots[slot].generation};
    _slots[slot].collider = collider;
    _slots[slot].collider.isEnabled = false;
    _slots[slot].isNew = true;
    Place(slot);
    SetEnabled(id, collider.isEnabled);
    return id;
}

void OverlapWorld::Remove(ColliderId id) {
    StopIgnoringAll(id);
    SetEnabled(id, false);
    Slot* slot = Get(id);
    if (!slot)
        return;
    if (slot->isNew)
        return Free(id.slot);
    slot->isRemoved = true;
    MarkChanged(id.slot); // the next step ends the collider's contacts and frees the slot
}

void OverlapWorld::Free(uint32_t slot) {
    ++_slots[slot].generation;
    _freeSlots.push_back(slot);
}

void OverlapWorld::SetEnabled(ColliderId id, bool isEnabled) {
    Slot* slot = Get(id);
    if (!slot || slot->collider.isEnabled == isEnabled)
        return;
    if (isEnabled) {
        Place(id.slot);
        List(id.slot);
    } else {
        Unlist(id.slot);
        slot->wasDisabled = true;
    }
    slot->collider.isEnabled = isEnabled;
    MarkChanged(id.slot);
}

void OverlapWorld::SetRank(ColliderId id, uint32_t rank) {
    Slot* slot = Get(id);
    if (!slot || slot->collider.rank == rank)
        return;
    slot->collider.rank = rank;
    _hasNewRanks = true;
}

void OverlapWorld::SetPosition(ColliderId id, Vector2 position) {
    Slot* slot = Get(id);
    if (!slot || slot->collider.position == position)
        return;
    slot->collider.position = position;
    MarkChanged(id.slot);
}

void OverlapWorld::Settle(ColliderId id) {
    if (Get(id))
        Place(id.slot);
}

Rect OverlapWorld::Bounds(ColliderId id) const {
    const Slot* slot = Get(id);
    return slot ? slot->placed.Bounds() : Rect{};
}

void OverlapWorld::MarkChanged(uint32_t slot) {
    if (_slots[slot].change != None)
        return;
    _slots[slot].change = static_cast<uint32_t>(_changed.size());
    _changed.push_back(slot);
}

// --- Pairs of colliders that ignore each other

void OverlapWorld::Ignore(ColliderId a, ColliderId b) {
    if (a == b || !Get(a) || !Get(b) || IsIgnored(a.slot, b.slot))
        return;
    _lists.Add(_slots[a.slot].ignored, b.slot);
    _lists.Add(_slots[b.slot].ignored, a.slot);
    MarkChanged(a.slot);
}

void OverlapWorld::StopIgnoring(ColliderId a, ColliderId b) {
    if (!Get(a) || !Get(b) || !IsIgnored(a.slot, b.slot))
        return;
    _lists.Remove(_slots[a.slot].ignored, b.slot);
    _lists.Remove(_slots[b.slot].ignored, a.slot);
    MarkChanged(a.slot);
}

void OverlapWorld::StopIgnoringAll(ColliderId id) {
    while (Get(id) && _slots[id.slot].ignored != None) {
        const uint32_t other = _lists[_slots[id.slot].ignored].slot;
        StopIgnoring(id, {other, _slots[other].generation});
    }
}

bool OverlapWorld::IsIgnored(uint32_t a, uint32_t b) const {
    return _slots[b].ignored != None && _lists.Contains(_slots[a].ignored, b);
}

// --- The grid

OverlapWorld::CellRange OverlapWorld::CellsBetween(Vector2 low, Vector2 high) {
    const auto cell = [](float coordinate) {
        const float inGrid = coordinate - GridOrigin;
        return inGrid > 0 ? static_cast<uint8_t>(std::min(inGrid, GridSize - 1.0f)) : uint8_t{0};
    };
    return {cell(low.x), cell(low.y), cell(high.x), cell(high.y)};
}

// Returns the cells that the shape covers. Shrinks it first, by less than the tolerance for overlaps, so that a
// collider that fills a tile exactly lies in one cell instead of touching its neighbours.
OverlapWorld::CellRange OverlapWorld::CellsOf(const Shape& shape) {
    constexpr float Inset = ShapeTolerance / 2;
    const Vector2 half = {std::max(shape.halfCore.x + shape.rim - Inset, 0.0f),
                          std::max(shape.halfCore.y + shape.rim - Inset, 0.0f)};
    return CellsBetween(shape.center - half, shape.center + half);
}

// Adds a margin, because points and lines also hit shapes that they only touch.
OverlapWorld::CellRange OverlapWorld::CellsAround(Vector2 a, Vector2 b) {
    constexpr Vector2 Margin = {2 * ShapeTolerance, 2 * ShapeTolerance};
    return CellsBetween(Vector2{std::min(a.x, b.x), std::min(a.y, b.y)} - Margin,
                        Vector2{std::max(a.x, b.x), std::max(a.y, b.y)} + Margin);
}

void OverlapWorld::Place(uint32_t index) {
    Slot& slot = _slots[index];
    slot.placed = slot.collider.shape.MovedBy(slot.collider.position);
    const CellRange cells = CellsOf(slot.placed);
    if (cells == slot.cells)
        return;
    if (slot.collider.isEnabled)
        Unlist(index);
    slot.cells = cells;
    if (slot.collider.isEnabled)
        List(index);
}

void OverlapWorld::List(uint32_t slot) {
    const CellRange cells = _slots[slot].cells;
    for (int y = cells.bottom; y <= cells.top; ++y) {
        for (int x = cells.left; x <= cells.right; ++x)
            _lists.Add(_cells[y * GridSize + x], slot, _slots[slot].collider.kinds);
    }
}

void OverlapWorld::Unlist(uint32_t slot) {
    const CellRange cells = _slots[slot].cells;
    for (int y = cells.bottom; y <= cells.top; ++y) {
        for (int x = cells.left; x <= cells.right; ++x)
            _lists.Remove(_cells[y * GridSize + x], slot);
    }
}

// Visits each collider once, although it may be listed in several cells: only in the first cell that it shares with the
// range. Skips colliders that `kinds` ignores.
template<class Visit> void OverlapWorld::ForEachIn(CellRange cells, ColliderKinds kinds, Visit visit) const {
    for (int y = cells.bottom; y <= cells.top; ++y) {
        for (int x = cells.left; x <= cells.right; ++x) {
            for (uint32_t node = _cells[y * GridSize + x]; node != None; node = _lists[node].next) {
                if (kinds.Ignores(_lists[node].kinds))
                    continue;
                const uint32_t index = _lists[node].slot;
                const Slot& slot = _slots[index];
                if (x == std::max(cells.left, slot.cells.left) && y == std::max(cells.bottom, slot.cells.bottom))
                    visit(index, slot);
            }
        }
    }
}

// --- The step

void OverlapWorld::Step() {
    for (const uint32_t slot : _changed)
        Place(slot);
    EndContacts();
    if (_hasNewRanks)
        SortContacts();
    BeginContacts();
    ForgetChanges();
}

// Removes contacts that have ended, and lists for each changed collider which others it still touches.
void OverlapWorld::EndContacts() {
    _endedContacts.clear();

    auto kept = _contacts.begin();
    for (const Contact& contact : _contacts) {
        Slot& a = _slots[contact.first.slot];
        Slot& b = _slots[contact.second.slot];
        if (a.change != None || b.change != None) {
            const bool isCut = a.wasDisabled || b.wasDisabled || IsIgnored(contact.first.slot, contact.second.slot);
            if (isCut || !Overlaps(a.placed, b.placed)) {
                _endedContacts.push_back(contact);
                continue;
            }
            // Prevents BeginContacts from adding this contact again. It only reads the `known` list of the collider
            // that changed first.
            if (a.change < b.change)
                _lists.Add(a.known, contact.second.slot);
            else
                _lists.Add(b.known, contact.first.slot);
        }
        *kept = contact;
        kept->isNew = false;
        ++kept;
    }
    _contacts.erase(kept, _contacts.end());
}

void OverlapWorld::BeginContacts() {
    _begun.clear();
    for (uint32_t change = 0; change < _changed.size(); ++change) {
        const uint32_t index = _changed[change];
        const Slot& slot = _slots[index];
        if (!slot.collider.isEnabled)
            continue;
        ForEachIn(slot.cells, slot.collider.kinds, [&](uint32_t otherIndex, const Slot& other) {
            if (other.change <= change || !Overlaps(slot.placed, other.placed) ||
                _lists.Contains(slot.known, otherIndex) || IsIgnored(index, otherIndex))
                return;
            _begun.push_back({{index, slot.generation}, {otherIndex, other.generation}});
            if (other.collider.rank < slot.collider.rank)
                std::swap(_begun.back().first, _begun.back().second);
        });
    }
    const auto isBefore = [this](const Contact& a, const Contact& b) { return IsBefore(a, b); };
    std::sort(_begun.begin(), _begun.end(), isBefore);

    // Merges the new contacts into the sorted list. Begins at the back, so that each existing contact is moved only
    // once.
    auto end = _contacts.insert(_contacts.end(), _begun.size(), Contact{});
    for (size_t left = _begun.size(); left > 0; --left) {
        const auto place = std::upper_bound(_contacts.begin(), end, _begun[left - 1], isBefore);
        std::move_backward(place, end, end + static_cast<ptrdiff_t>(left));
        place[static_cast<ptrdiff_t>(left) - 1] = _begun[left - 1];
        end = place;
    }
    assert(std::adjacent_find(_contacts.begin(), _contacts.end(), std::not_fn(isBefore)) == _contacts.end() &&
           "two enabled colliders share a rank");
}

void OverlapWorld::SortContacts() {
    for (Contact& contact : _contacts) {
        if (RankOf(contact.second) < RankOf(contact.first))
            std::swap(contact.first, contact.second);
    }
    std::sort(_contacts.begin(), _contacts.end(),
              [this](const Contact& a, const Contact& b) { return IsBefore(a, b); });
    _hasNewRanks = false;
}

void OverlapWorld::ForgetChanges() {
    for (const uint32_t index : _changed) {
        Slot& slot = _slots[index];
        slot.change = None;
        _lists.Clear(slot.known);
        slot.wasDisabled = false;
        slot.isNew = false;
        if (std::exchange(slot.isRemoved, false))
            Free(index);
    }
    _changed.clear();
}

bool OverlapWorld::IsBefore(const Contact& a, const Contact& b) const {
    const uint32_t firstA = RankOf(a.first);
    const uint32_t firstB = RankOf(b.first);
    return firstA != firstB ? firstA < firstB : RankOf(a.second) < RankOf(b.second);
}

// --- Queries

template<class Test>
void OverlapWorld::Find(CellRange cells, ColliderKinds kinds, uint32_t layers, std::vector<ColliderId>& found,
                        Test test) const {
    found.clear();
    ForEachIn(cells, kinds, [&](uint32_t index, const Slot& slot) {
        if ((layers >> slot.collider.layer & 1) != 0 && test(index, slot))
            found.push_back({index, slot.generation});
    });
    std::sort(found.begin(), found.end(), [this](ColliderId a, ColliderId b) { return RankOf(a) < RankOf(b); });
}

void OverlapWorld::FindAt(Vector2 point, std::vector<ColliderId>& found, uint32_t layers) const {
    Find(CellsAround(point, point), {}, layers, found,
         [&](uint32_t, const Slot& slot) { return Contains(slot.placed, point); });
}

void OverlapWorld::FindOverlapping(const Shape& area, std::vector<ColliderId>& found, uint32_t layers) const {
    Find(CellsOf(area), {}, layers, found, [&](uint32_t, const Slot& slot) { return Overlaps(slot.placed, area); });
}

void OverlapWorld::FindTouching(ColliderId id, std::vector<ColliderId>& found, uint32_t layers) const {
    found.clear();
    const Slot* slot = Get(id);
    if (!slot || !slot->collider.isEnabled)
        return;
    Find(slot->cells, slot->collider.kinds, layers, found,
         [&](uint32_t other, const Slot&) { return AreTouching(id.slot, other); });
}

bool OverlapWorld::AreTouching(ColliderId a, ColliderId b) const {
    return Get(a) && Get(b) && AreTouching(a.slot, b.slot);
}

bool OverlapWorld::AreTouching(uint32_t a, uint32_t b) const {
    const Collider& first = _slots[a].collider;
    const Collider& second = _slots[b].collider;
    return a != b && first.isEnabled && second.isEnabled && !first.kinds.Ignores(second.kinds) &&
           Overlaps(_slots[a].placed, _slots[b].placed) && !IsIgnored(a, b);
}

bool OverlapWorld::IsAlong(ColliderId id, Vector2 from, Vector2 to) const {
    const Slot* slot = Get(id);
    return slot && slot->collider.isEnabled && Intersection(slot->placed, from, to);
}

void OverlapWorld::FindAlong(Vector2 from, Vector2 to, std::vector<SegmentHit>& found, uint32_t layers) const {
    found.clear();
    ForEachIn(CellsAround(from, to), {}, [&](uint32_t index, const Slot& slot) {
        if ((layers >> slot.collider.layer & 1) == 0)
            return;
        if (const auto fraction = Intersection(slot.placed, from, to))
            found.push_back({{index, slot.generation}, *fraction});
    });
    std::sort(found.begin(), found.end(), [this](const SegmentHit& a, const SegmentHit& b) {
        return a.fraction != b.fraction ? a.fraction < b.fraction : RankOf(a.collider) < RankOf(b.collider);
    });
}

} // namespace warren
