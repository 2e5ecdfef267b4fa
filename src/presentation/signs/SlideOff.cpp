/*
 * Warns of hops that would end in a slide off the ice. In each tick, PlaceOfFall follows the slide
 * in each of the four directions, and FixedUpdate lets the cross of that direction fade in or out.
 * Draw only places the crosses in the current picture. Threatens asks the same question without an
 * instance or any fading.
 */
#include "presentation/signs/SlideOff.h"

#include "engine/MainLoop.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/Foothold.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/MovementComponentExtensions.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace warren {

namespace {

// Requires a rabbit that is in an environment. With the ice crown, or when it brings its own land,
// there is nothing to warn of.
bool CanSlide(const LevelEntity& rabbit) {
    return rabbit.environment->IsSpawnComplete() && !DestroyComponentExtensions::IsDestroyed(&rabbit) &&
           !ItemInventoryComponentExtensions::HasCrown(&rabbit, ElementalType::Ice) && !Foothold::BringsLand(rabbit);
}

bool SlidesOn(const LevelEntity* ground) {
    return ground && ground->groundComponent->isSlippery && !GroundComponentExtensions::ContainsHole(ground);
}

// By what lies on the ice: land grows before whoever takes the potion along, and nobody slides on with the crown.
bool IsSavedOnTheWay(const LevelEntity& rabbit, Vector2 from, Vector2 to) {
    constexpr float HalfWidth = 0.1f;
    // Taking the smaller coordinates makes this work for slides in all directions. From (5, 3) to
    // (2, 3) the area starts at (1.9, 2.9) and is 3.2 wide and 0.2 high.
    const Rect way = {std::min(from.x, to.x) - HalfWidth, std::min(from.y, to.y) - HalfWidth,
                      std::abs(to.x - from.x) + 2 * HalfWidth, std::abs(to.y - from.y) + 2 * HalfWidth};
    const auto found = rabbit.environment->EntitiesWithinRect(way, [](const LevelEntity& other) {
        return other.kind.IsItemType(ItemType::PotionLand) ||
               (other.kind.IsItemType(ItemType::Crown) && other.kind.elementalType == ElementalType::Ice);
    });
    return !found.empty();
}

// Starts one step beyond where the current movement will land and goes on tile by tile. With ice
// on the first two tiles and nothing on the third, the result is the third. It is empty if the
// first tile isn't slippery.
std::optional<Vector2> PlaceOfFall(const LevelEntity& rabbit, Direction direction) {
    const Vector2 step = DirectionExtensions::ToVector2(direction);
    const Vector2 first = MovementComponentExtensions::ProjectedLandingPosition(&rabbit) + step;
    Vector2 place = first;
    const LevelEntity* ground = Foothold::At(place, rabbit);
    if (!SlidesOn(ground)) // the edge at its feet is no surprise
        return {};
    while (SlidesOn(ground) && !Foothold::ObstacleAt(place, rabbit)) {
        place = place + step;
        ground = Foothold::At(place, rabbit);
    }
    // Ground under the last place means that the slide was stopped by firm land, a hole or an
    // obstacle, so nobody falls there.
    return ground || IsSavedOnTheWay(rabbit, first, place) ? std::nullopt : std::optional(place);
}

// At its edge when he would fall beyond it.
Vector2 WithinPicture(Vector2 place, const View& picture) {
    constexpr float HalfCross = 0.5f;
    // Keeps the whole cross visible: with a half height of 5, its middle stays within 4.5 of the
    // center. The picture must be at least one tile high and wide, as clamp needs a lower bound
    // that isn't above the upper one.
    const float height = picture.halfHeight - HalfCross;
    const float width = picture.halfHeight * picture.aspect - HalfCross;
    return {std::clamp(place.x, picture.center.x - width, picture.center.x + width),
            std::clamp(place.y, picture.center.y - height, picture.center.y + height)};
}

} // namespace

bool SlideOff::Threatens(const LevelEntity& rabbit) {
    return CanSlide(rabbit) && std::ranges::any_of(DirectionHelper::Enumerator(), [&rabbit](Direction way) {
               return PlaceOfFall(rabbit, way).has_value();
           });
}

void SlideOff::FixedUpdate() {
    constexpr std::array Ways = DirectionHelper::Enumerator();
    constexpr float FadeSeconds = 0.2f;
    constexpr float Change = MainLoop::FixedDelta / FadeSeconds;
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    const bool canSlide = rabbit && CanSlide(*rabbit);
    // The index ties each cross to its direction, so Ways must keep the same order from tick to
    // tick.
    for (size_t i = 0; i < _crosses.size(); ++i) {
        Cross& cross = _crosses[i];
        const std::optional<Vector2> place = canSlide ? PlaceOfFall(*rabbit, Ways[i]) : std::nullopt;
        // A new place starts again at strength 0, so the cross fades in there instead of jumping.
        // Without a place, the old one is kept to fade out where it was.
        if (place && *place != cross.place)
            cross = {.place = *place};
        cross.strength = std::clamp(cross.strength + (place ? Change : -Change), 0.f, 1.f);
    }
}

void SlideOff::Draw(DrawList& list) {
    const Sprite* fall = _view->GetMedia().Sprites().Find("signs", "fall");
    for (const Cross& cross : _crosses) {
        if (fall && cross.strength > 0)
            list.Add(*fall, Transform2D::Of(WithinPicture(cross.place, _view->view)), SignOrder,
                     {1, 1, 1, cross.strength});
    }
}

} // namespace warren
