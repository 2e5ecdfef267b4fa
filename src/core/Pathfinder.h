#pragma once

#include "core/Coordinate.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

class Pathfinder;

// Tells the path finder which cells can be entered, and at what cost. The reachable area must be finite, because the
// search for an unreachable target visits all of it.
class IPathfinderDelegate {
public:
    virtual ~IPathfinderDelegate() = default;
    virtual bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) = 0;
    // The cost of entering the cell; must not be negative.
    virtual int32_t CostForCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) = 0;
};

struct PathfinderNode {
    Coordinate coordinate;
    float hValue = 0; // estimated cost of the remaining path
    float gCost = 0;  // cost of the path so far
    int parent = -1;  // index of the previous node on the path, in the list that contains this node; -1 for the start

    float FValue() const { return hValue + gCost; }
    std::string Description() const;
};

// An A* search over the four neighbours of each cell.
//
// Enemies follow these paths, and replays must reproduce them, so the order of all steps is fixed:
// - neighbours are visited in the order north, east, south, west;
// - if several open nodes have the lowest FValue, the one that was found last is taken first;
// - a node keeps its first parent and cost, even if a cheaper path to it is found later. A textbook search would update
//   it, but existing puzzles depend on enemies that don't.
//
// Reuse the object for many searches: once its lists have grown, it allocates no memory.
class Pathfinder {
public:
    enum class DistanceType : int32_t { Manhattan, Euclidean, Chebyshev };

    DistanceType distanceType = DistanceType::Manhattan;

    explicit Pathfinder(IPathfinderDelegate& pathfinderDelegate) : _delegate(&pathfinderDelegate) {}

    // Fills `path` from the start to the target, including both. It is empty if the target can't be reached. The costs
    // of the last node are 0. Returns false, with an empty path, if there is nothing to search: the target is the start
    // or can't be entered.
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

    // All nodes of this search, in the order in which they were found. Each cell has at most one.
    std::vector<PathfinderNode> _nodes;
    std::vector<bool> _isClosed;
    // Indexes of the open nodes, sorted so that the next one to visit is the last.
    std::vector<int> _open;
    // A hash table with open addressing that maps cells to node indexes; -1 marks a free slot. Never iterate over it:
    // its order isn't defined.
    std::vector<int> _slots;
};

} // namespace warren
