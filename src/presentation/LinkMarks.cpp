#include "presentation/LinkMarks.h"

#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/RunningLights.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>
#include <utility>

namespace warren {

namespace {

// The colours of burrows, those first that a level with few burrows leaves free.
constexpr std::array<size_t, 6> Colors = {2, 0, 4, 5, 1, 3};

using Group = std::set<std::string>;

// Switches that have something in common are one group, with all that they drive.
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

bool IsOn(const LevelEntity& entity) {
    return entity.switchComponent ? entity.switchComponent->isOn
                                  : entity.toggleComponent && entity.toggleComponent->isOn;
}

bool StandsUndriven(const LevelEntity& entity) {
    return PositionalMovementComponentExtensions::HasPositionalMovement(&entity) &&
           !PositionalMovementComponentExtensions::HasActivePositionalMovement(&entity);
}

// A switch that drives nothing any more, or what no switch reaches: the other has gone, or is broken.
bool HasLostItsLinks(const LevelEntity& entity) {
    using namespace LinkableComponentExtensions;
    if (entity.switchComponent)
        return entity.switchComponent->IsSpent();
    return entity.toggleComponent &&
           std::ranges::none_of(entity.toggleComponent->linkedSwitches,
                                [&](const LevelEntity* driver) { return IsLinkedTo(driver, &entity); });
}

// Its mark is a lamp then that has gone out.
bool IsOutOfUse(const LevelEntity& entity) {
    return !entity.environment->isEdited && (StandsUndriven(entity) || HasLostItsLinks(entity));
}

// What lies on a plate holds all that it drives; a lever only gives them a push.
float GlowOf(const LevelEntity& entity, float joy) {
    if (!entity.switchComponent || entity.environment->isEdited)
        return 0;
    return !entity.kind.IsObstacleType(ObstacleType::Plate) ? joy : entity.switchComponent->isOn ? 1.f : 0.f;
}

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
    const std::vector<Mark> former = std::exchange(_marks, {});
    _switches.clear();
    for (const auto& [switchId, drivenIds] : definition.GetLinkedObjectIdsBySwitchId()) {
        if (const TileObjectPtr object = definition.TileObjectWithId(switchId, false))
            _switches.push_back(LevelEnvironment::CenterForCoordinate(object->startCoordinate));
    }
    size_t index = 0;
    for (const Group& group : FindGroups(definition)) {
        const std::string color = std::to_string(colors[index++ % colors.size()]);
        const Sprite* sprite = _view->GetMedia().Sprites().Find("rigs/hole_pair_" + color, "mark");
        const Sprite* light = _view->GetMedia().Sprites().Find("rigs/hole_pair_" + color, "light");
        const Sprite* rim = _view->GetMedia().Sprites().Find("rigs/hole_pair_" + color, "rim");
        for (const std::string& id : group) {
            const TileObjectPtr object = definition.TileObjectWithId(id, false);
            if (!object || !sprite)
                continue;
            const auto same = std::ranges::find(former, id, &Mark::objectId);
            Mark& mark = _marks.emplace_back(same == former.end() ? Mark{.objectId = id} : *same);
            mark.sprite = sprite;
            mark.light = light;
            mark.rim = rim;
        }
    }
}

void LinkMarks::LateUpdate() {
    if (std::exchange(_isOutOfDate, false))
        FindMarks();
    for (Mark& mark : _marks)
        Animate(mark, _view->FrameSeconds());
}

void LinkMarks::Animate(Mark& mark, float seconds) const {
    constexpr float UnfoldSeconds = 0.2f;
    constexpr float JoySeconds = 0.5f;
    const LevelEntity* entity = _view->Environment().EntityWithObjectId(mark.objectId);
    const bool isOn = entity && IsOn(*entity);
    const bool hasChanged = std::exchange(mark.wasOn, isOn) != isOn;
    if (!entity || IsFalling(*entity)) {
        mark.size = mark.joy = mark.glow = 0;
        return;
    }
    const float way = DestroyComponentExtensions::IsDestroyed(entity) ? -seconds : seconds;
    mark.size = std::clamp(mark.size + way / UnfoldSeconds, 0.f, 1.f);
    mark.joy = hasChanged ? 1 : std::max(mark.joy - seconds / JoySeconds, 0.f);
    const float step = seconds / UnfoldSeconds;
    mark.glow = std::clamp(GlowOf(*entity, mark.joy), mark.glow - step, mark.glow + step);
    mark.run += seconds * mark.glow;
}

// Over the crate or the tree in the next row, but not over the head of whoever is there.
DrawOrder LinkMarks::OrderAt(Vector2 center) const {
    constexpr int32_t BeforeItsRow = SortingOrderSeparation * 2 / 5;
    const bool isSomebodyBefore = std::ranges::any_of(_view->Views(), [center](const EntityView* view) {
        if (!view->entity->characterComponent)
            return false;
        const Vector2 way = view->Center() - center;
        return std::abs(way.x) < 0.8f && way.y < -0.4f && way.y > -1.6f;
    });
    return OrderIn(SortingLayer::Middle, SortingOrderForY(center.y - (isSomebodyBefore ? 0.f : 1.f)) + BeforeItsRow);
}

void LinkMarks::Draw(DrawList& list) {
    constexpr Vector2 FrontEdge = {0, -0.4f};
    constexpr float JoySize = 0.45f;
    constexpr Color Out = {0.5f, 0.5f, 0.62f, 1};
    for (const Mark& mark : _marks) {
        const LevelEntity* entity = _view->Environment().EntityWithObjectId(mark.objectId);
        const EntityView* view = entity ? _view->FindView(*entity) : nullptr;
        if (!view || mark.size <= 0)
            continue;
        const float size = mark.size * (1 + JoySize * mark.joy);
        const Vector2 center = view->Center();
        list.Add(*mark.sprite, Transform2D::Of(center + FrontEdge, 0, {size, size}), OrderAt(center),
                 IsOutOfUse(*entity) ? view->tint * Out : view->tint);
        if (mark.glow > 0 && mark.rim)
            list.Add(*mark.rim, Transform2D::Of(center), SignOrder, {1, 1, 1, mark.glow});
        if (entity->switchComponent && mark.light)
            DrawCords(list, mark, *entity);
    }
}

// Strings of lamps, which light up and run while they drive something.
void LinkMarks::DrawCords(DrawList& list, const Mark& mark, const LevelEntity& driver) const {
    constexpr float Margin = 0.35f;
    constexpr float SizeWhenOff = 0.74f;
    constexpr Color Off = {0.95f, 0.95f, 0.98f, 1};
    const Vector2 start = _view->FindView(driver)->Center();
    const float size = mark.size * std::lerp(SizeWhenOff, 1.f, mark.glow);
    for (const LevelEntity* driven : driver.linkableComponent->LinkedEntities()) {
        if (const EntityView* view = _view->FindView(*driven))
            RunningLights::Draw(list, *mark.light, {start, view->Center(), Margin, _switches},
                                {mark.run, size, Mix(Off, White, mark.glow)});
    }
}

} // namespace warren
