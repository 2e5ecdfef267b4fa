#pragma once

#include "core/Coordinate.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

class Pathfinder;

// Knows what the path finder does not: where one can go, and how hard that is. It must bound the area; an unreachable
// target is given up only after every reachable cell was looked at.
class IPathfinderDelegate {
public:
    virtual ~IPathfinderDelegate() = default;
    virtual bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) = 0;
    // The cost of entering the cell, 0 or more.
    virtual int32_t CostForCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) = 0;
};

struct PathfinderNode {
    Coordinate coordinate;
    float hValue = 0; // estimate of the way left
    float gCost = 0;  // of the way so far
    int parent = -1;  // index of the node it was reached from, in the same list

    float FValue() const { return hValue + gCost; }
    std::string Description() const;
};

// A* over the four neighbours of each cell.
//
// Enemies follow these paths, and replays follow the enemies, so every order is fixed:
// - neighbours are looked at north, east, south, west;
// - of the open nodes with the least FValue, the one found last is taken first;
// - a node keeps the parent and the cost of the way that found it first, even when a cheaper way turns up while it is
//   still open. A textbook search would update it; puzzles are built on enemies that don't.
//
// Keep a finder for many searches: once its lists have grown, it allocates nothing.
class Pathfinder {
public:
    enum class DistanceType : int32_t { Manhattan, Euclidean, Chebyshev };

    DistanceType distanceType = DistanceType::Manhattan;

    explicit Pathfinder(IPathfinderDelegate& pathfinderDelegate) : _delegate(&pathfinderDelegate) {}

    // Fills the path from start to target, both included. It stays empty when the target cannot be reached. The last
    // node carries no costs. False, and an empty path, when there is nothing to search: the target is the start or
    // may not be entered.
    bool FindPath(Coordinate start, Coordinate target, std::vector<PathfinderNode>& path);

private:
    void DetermineNodeValues(Coordinate coordinate, int parent);
    float CalculateHeuristic(Coordinate coordinate) const;
    void Open(const PathfinderNode& node);
    void GeneratePath(int last, std::vector<PathfinderNode>& path) const;

    int& SlotOf(Coordinate coordinate);
    void GrowSlots();

    IPathfinderDelegate* _delegate;
    Coordinate _target;

    // Every node of this search, in the order they were found. No cell has two.
    std::vector<PathfinderNode> _nodes;
    std::vector<bool> _isClosed;
    // Indexes of the open nodes, the next one to take at the back.
    std::vector<int> _open;
    // Open-addressed table from a cell to its node; -1 is free. Only looked up, never walked.
    std::vector<int> _slots;
};

} // namespace warren
