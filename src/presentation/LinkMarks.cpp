#include "presentation/LinkMarks.h"

#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>
#include <utility>

namespace warren {

namespace {

// Indices of the burrow colours, in the order in which marks use them. FreeColors() leaves out those
// of the level's burrows.
constexpr std::array<size_t, 6> Colors = {2, 0, 4, 5, 1, 3};

using Group = std::set<std::string>;

// A group is a switch and everything that it drives. Switches that drive the same object share a group.
std::vector<Group> FindGroups(const LevelDefinition& definition) {
    std::vector<Group> groups;
    for (const auto& [switchId, drivenIds] : definition.GetLinkedObjectIdsBySwitchId()) {
        Group group(drivenIds.begin(), drivenIds.end());
        group.insert(switchId);
        const auto isApart = [&](const Group& other) {
            return std::ranges::none_of(other, [&](const std::string& id) { return group.contains(id); });
        };
        const auto joined = std::ranges::stable_partition(groups, isApart);
        for (Group& other : joined)
            group.merge(other);
        groups.erase(joined.begin(), joined.end());
        groups.push_back(std::move(group));
    }
    return groups;
}

std::vector<size_t> FreeColors(size_t holePairs) {
    std::vector<size_t> colors(Colors.begin(), Colors.end());
    if (holePairs < Colors.size())
        std::erase_if(colors, [&](size_t color) { return color < holePairs; });
    return colors;
}

// Whether the entity still falls into place at the beginning of a level.
bool IsFalling(const LevelEntity& entity) {
    return entity.skeletonAnimationComponent && entity.skeletonAnimationComponent->isSpawning;
}

} // namespace

void LinkMarks::Watch(LevelView& levelView) {
    _view = &levelView;
    const auto look = [this](const LevelEntity& entity) {
        _isOutOfDate = _isOutOfDate || entity.switchComponent || entity.toggleComponent;
    };
    _subscriptions.push_back(levelView.Environment().onEntityAdded.Add(look));
    _subscriptions.push_back(levelView.Environment().onEntityRemoved.Add(look));
}

void LinkMarks::FindMarks() {
    const LevelDefinition& definition = _view->Environment().Definition();
    const std::vector<size_t> colors = FreeColors(definition.LinkedHoleIdPairs().size());
    _marks.clear();
    size_t index = 0;
    for (const Group& group : FindGroups(definition)) {
        const std::string color = std::to_string(colors[index++ % colors.size()]);
        const Sprite* sprite = _view->GetMedia().Sprites().Find("rigs/hole_pair_" + color, "mark");
        for (const std::string& id : group) {
            if (sprite)
                _marks.push_back({id, sprite});
        }
    }
}

void LinkMarks::LateUpdate() {
    if (std::exchange(_isOutOfDate, false))
        FindMarks();
}

// Draws the mark in front of a crate or a tree on the tile to the south, which would otherwise cover the mark. A
// character on that tile is drawn in front of the mark.
DrawOrder LinkMarks::OrderAt(Vector2 center) const {
    constexpr int32_t BeforeItsRow = SortingOrderSeparation * 2 / 5;
    const bool isCharacterBefore = std::ranges::any_of(_view->Views(), [center](const EntityView* view) {
        const Vector2 way = view->Center() - center;
        return view->entity->characterComponent && std::abs(way.x) < 0.8f && way.y < -0.4f && way.y > -1.6f;
    });
    return OrderIn(SortingLayer::Middle, SortingOrderForY(center.y - (isCharacterBefore ? 0.f : 1.f)) + BeforeItsRow);
}

void LinkMarks::Draw(DrawList& list) {
    constexpr Vector2 FrontEdge = {0, -0.4f};
    for (const Mark& mark : _marks) {
        const LevelEntity* entity = _view->Environment().EntityWithObjectId(mark.objectId);
        const EntityView* view = entity ? _view->FindView(*entity) : nullptr;
        if (view && !IsFalling(*entity))
            list.Add(*mark.sprite, Transform2D::Of(view->Center() + FrontEdge), OrderAt(view->Center()), view->tint);
    }
}

} // namespace warren
