/*
 * Searches a grid by repeatedly closing the best open node and opening its unknown neighbours,
 * until the target is closed or no open node remains. Nodes stay in one list and refer to each
 * other by index, so the list can grow without breaking links. The closed flags run parallel to
 * it, the open list sorts its indexes, and the hash table finds the index for a cell. The path
 * results from following the parents back from the target.
 */
#include "core/Pathfinder.h"

#include "core/ListExtensions.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace warren {

namespace {

constexpr int Free = -1;
constexpr size_t FirstSlotCount = 256; // must be a power of two; enough for enemies, which search 11 by 11 cells

} // namespace

std::string PathfinderNode::Description() const {
    using FloatExtensions::ToString;
    return "H: " + ToString(hValue) + " | G: " + ToString(gCost) + " | F: " + ToString(FValue()) +
           " | Loc: " + coordinate.Description();
}

bool Pathfinder::FindPath(Coordinate start, Coordinate target, std::vector<PathfinderNode>& path) {
    path.clear();
    if (start == target || !_delegate->CanWalkToCoordinate(*this, target))
        return false;

    _target = target;
    _nodes.clear();
    _isClosed.clear();
    _open.clear();
    // Keeps the size the table has grown to, but must free every slot: old indexes would point
    // into the cleared node list.
    _slots.assign(std::max(_slots.size(), FirstSlotCount), Free);

    Open({start});
    while (!_open.empty()) {
        const int taken = ListExtensions::Pop(_open);
        _isClosed[taken] = true;
        const Coordinate coordinate = _nodes[taken].coordinate;
        if (coordinate == target) {
            GeneratePath(taken, path);
            break;
        }

        Coordinate neighbours[4];
        int count = 0;
        for (const Direction direction : DirectionHelper::Enumerator()) {
            const Coordinate neighbour = coordinate.CoordinateInDirection(direction);
            if (_delegate->CanWalkToCoordinate(*this, neighbour))
                neighbours[count++] = neighbour;
        }
        // Costs are requested only after all neighbours have been checked, which fixes the order
        // of calls to the delegate.
        for (int i = 0; i < count; ++i)
            DetermineNodeValues(neighbours[i], taken);
    }
    // Also reached when the open nodes run out, with an empty path.
    return true;
}

void Pathfinder::DetermineNodeValues(Coordinate coordinate, int parent) {
    // A copy, not a reference, because Open() may reallocate the slots.
    const int known = SlotOf(coordinate);
    if (known != Free && _isClosed[known])
        return;

    // Requests the cost of open nodes, too, although it isn't needed: the delegate records which cells a search depends
    // on.
    const int32_t cost = _delegate->CostForCoordinate(*this, coordinate);
    if (known == Free)
        Open({coordinate, CalculateHeuristic(coordinate), _nodes[parent].gCost + static_cast<float>(cost), parent});
}

float Pathfinder::CalculateHeuristic(Coordinate coordinate) const {
    // For a way of (3, -4), the three estimates are 7, 5 and 4.
    const Coordinate way = coordinate - _target;
    const int32_t x = std::abs(way.x);
    const int32_t y = std::abs(way.y);
    switch (distanceType) {
    case DistanceType::Manhattan:
        return static_cast<float>(x + y);
    case DistanceType::Euclidean:
        return std::sqrt(static_cast<float>(x * x + y * y));
    case DistanceType::Chebyshev:
        return static_cast<float>(std::max(x, y));
    }
    return 0;
}

void Pathfinder::Open(const PathfinderNode& node) {
    // Keeps the table at most half full, so that SlotOf() always meets a free slot and ends. With
    // 256 slots, the 129th node doubles it.
    if (_slots.size() < 2 * (_nodes.size() + 1))
        GrowSlots();

    const int index = static_cast<int>(_nodes.size());
    SlotOf(node.coordinate) = index;
    _nodes.push_back(node);
    _isClosed.push_back(false);

    const float fValue = node.FValue();
    auto place = _open.end();
    // FValues fall towards the end. Adding a 7 to 9, 7, 5 passes the 5 and stops behind the old 7,
    // so the new one is taken first.
    while (place != _open.begin() && _nodes[*(place - 1)].FValue() < fValue)
        --place;
    _open.insert(place, index);
}

void Pathfinder::GeneratePath(int last, std::vector<PathfinderNode>& path) const {
    for (int i = last; i >= 0; i = _nodes[i].parent)
        path.push_back(_nodes[i]);
    std::ranges::reverse(path);
    // The parents were indexes into _nodes and now have to refer to the path.
    for (int i = 0; i < static_cast<int>(path.size()); ++i)
        path[i].parent = i - 1;

    // Sets the costs of the target to 0. Enemies recognise blocked cells by their cost, and the target must never count
    // as blocked.
    path.back().hValue = path.back().gCost = 0;
}

int& Pathfinder::SlotOf(Coordinate coordinate) {
    const uint32_t hash = static_cast<uint32_t>(coordinate.x) * 31 + static_cast<uint32_t>(coordinate.y);
    const size_t mask = _slots.size() - 1;
    // The mask replaces a modulo, as the size is a power of two. With 256 slots, (2, 3) and (10,
    // 11) both hash to slot 65, and the later one moves on to 66.
    size_t slot = hash & mask;
    while (_slots[slot] != Free && _nodes[_slots[slot]].coordinate != coordinate)
        slot = (slot + 1) & mask;
    return _slots[slot];
}

void Pathfinder::GrowSlots() {
    // A new size changes the mask, so all nodes must be entered again.
    _slots.assign(2 * _slots.size(), Free);
    for (int i = 0; i < static_cast<int>(_nodes.size()); ++i)
        SlotOf(_nodes[i].coordinate) = i;
}

} // namespace warren
