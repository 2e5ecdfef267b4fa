/*
 * Draws a second, half transparent picture of things behind the local player's hat, on top of the
 * hat. Draw looks up the wearer, picks the views just behind it, and collects each picture in
 * _figure before it goes to the list with an order of its own. The views are still drawn normally
 * elsewhere, so their color must be the same afterwards.
 */
#include "presentation/signs/HatTransparency.h"

#include "engine/SceneObject.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <cmath>

namespace warren {

namespace {

// Fits the tile directly above the wearer: (0, 1) passes, while its own tile (0, 0) and the one
// two above (0, 2) don't.
bool IsBehind(const EntityView& view, const EntityView& wearer) {
    const Vector2 way = view.Center() - wearer.Center();
    return std::abs(way.x) < 0.7f && way.y > 0.3f && way.y < 1.2f;
}

// Whether the hat could hide the object completely. Objects that fill their tile, like spikes or a burrow, stay visible
// beside it.
bool MustBeSeen(const LevelEntity& entity) {
    return entity.itemComponent || entity.characterComponent ||
           (entity.containerComponent && !entity.containerComponent->SeenContents().empty());
}

} // namespace

// Null without a local player, without a hat, or while the player has no view.
const EntityView* HatTransparency::HatWearer() const {
    const LevelEntity* player = _view->Environment().localPlayer;
    return player && !_view->outfit.rabbit.empty() ? _view->FindView(*player) : nullptr;
}

void HatTransparency::Draw(DrawList& list) {
    constexpr float Softness = 0.5f;
    const EntityView* wearer = HatWearer();
    if (!wearer)
        return;
    for (EntityView* view : _view->Views()) {
        if (view->layer || !MustBeSeen(*view->entity) || !IsBehind(*view, *wearer))
            continue;
        // The color is shared with the view's normal drawing, so it is changed only for the calls
        // below and then put back.
        const Color color = view->color;
        view->color.a *= Softness;
        if (auto* contents = view->Owner().GetComponent<ContainerItemDisplay>())
            contents->DrawItem(_figure);
        else
            view->Draw(_figure);
        view->color = color;
        // Sorted as if it stood one tile lower, which is about where the wearer is, and one step
        // further, to come out above the hat.
        list.Add(_figure, OrderIn(SortingLayer::Middle, SortingOrderForY(view->Center().y - 1) + 1));
        _figure.Clear();
    }
}

} // namespace warren
