/*
 * Lets things behind the local player's hat show through it at half strength. Draw filters the
 * views by kind, by place relative to the wearer and by whether something stands on them, then
 * adds a soft copy of each above the hat. The copy is built in _figure, which is emptied after
 * each view so that the next copy doesn't contain the previous one.
 */
#include "presentation/signs/SeenThrough.h"

#include "engine/SceneObject.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace warren {

namespace {

bool IsBehind(const EntityView& view, const EntityView& wearer) {
    const Vector2 way = view.Center() - wearer.Center();
    return std::abs(way.x) < 0.7f && way.y > 0.3f && way.y < 1.2f;
}

// A container only counts while it shows contents. Plain ground and decorations are left out.
bool MustBeSeen(const LevelEntity& entity) {
    return entity.itemComponent || entity.switchComponent || entity.holeComponent || entity.portalComponent ||
           entity.attackComponent || entity.GetSpecialType() == SpecialType::Rabbit ||
           (entity.containerComponent && !entity.containerComponent->SeenContents().empty());
}

} // namespace

const EntityView* SeenThrough::HatWearer() const {
    const LevelEntity* player = _view->Environment().localPlayer;
    return player && !_view->outfit.rabbit.empty() ? _view->FindView(*player) : nullptr;
}

void SeenThrough::Draw(DrawList& list) {
    constexpr float Softness = 0.5f;
    const EntityView* wearer = HatWearer();
    if (!wearer)
        return;
    for (EntityView* view : _view->Views()) {
        // IsStoodOn comes last because it goes through all views again, and few views get past the
        // tests before it.
        if (view->layer || !MustBeSeen(*view->entity) || !IsBehind(*view, *wearer) || IsStoodOn(*view))
            continue;
        const Color color = view->color;
        view->color.a *= Softness;
        // Of a container with such a display only the item is drawn, not the container around it.
        if (auto* contents = view->Owner().GetComponent<ContainerItemDisplay>())
            contents->DrawItem(_figure);
        else
            view->Draw(_figure);
        view->color = color;
        list.Add(_figure, OrderIn(SortingLayer::Middle, SortingOrderForY(view->Center().y - 1) + 1));
        _figure.Clear();
    }
}

// Looks for a view that overlaps this one and is drawn above it. A wearer one tile below is not
// within 0.9 and so doesn't count.
bool SeenThrough::IsStoodOn(const EntityView& ground) const {
    constexpr float Reach = 0.9f; // tiles; who covers it stands further away
    const DrawOrder order = ground.Order();
    return std::ranges::any_of(_view->Views(), [&](const EntityView* other) {
        const Vector2 way = other->Center() - ground.Center();
        const DrawOrder above = other->Order();
        return std::abs(way.x) < Reach && std::abs(way.y) < Reach &&
               std::tie(above.layer, above.order) > std::tie(order.layer, order.order);
    });
}

} // namespace warren
