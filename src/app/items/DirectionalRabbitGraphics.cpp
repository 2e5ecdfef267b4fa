/*
 * Shows a rabbit in four directions with three skeleton graphics, the side one serving both east
 * and west. The play methods first switch to the graphic for the direction and then start the
 * animation on the active one, so the order of these steps matters. Without an active graphic they
 * return null, and the callback is never called.
 */
#include "app/items/DirectionalRabbitGraphics.h"

#include "core/SharedRandom.h"
#include "engine/SceneObject.h"

#include <string>
#include <utility>

namespace warren {

ItemSkeletonGraphic* DirectionalRabbitGraphics::Active() const {
    for (ItemSkeletonGraphic* graphic : {_front, _side, _back}) {
        if (graphic->Owner().IsActive())
            return graphic;
    }
    return nullptr;
}

void DirectionalRabbitGraphics::Configure(const ItemInfo& rabbit) {
    _front->Configure(rabbit, "front");
    _side->Configure(rabbit, "side");
    _back->Configure(rabbit, "back");
}

void DirectionalRabbitGraphics::UpdateActiveSkeleton(Direction direction) {
    _front->Owner().SetActive(direction == Direction::South);
    _side->Owner().SetActive(direction == Direction::East || direction == Direction::West);
    _back->Owner().SetActive(direction == Direction::North);
    // The side graphic faces east, and the negative scale mirrors it for west.
    _side->Owner().scale.x = direction == Direction::West ? -1 : 1;
}

std::shared_ptr<TrackEntry> DirectionalRabbitGraphics::PlayIdleAnimation(Direction direction,
                                                                         std::function<void()> onComplete) {
    UpdateActiveSkeleton(direction);
    ItemSkeletonGraphic* graphic = Active();
    const auto entry = graphic ? graphic->PlayIdle(direction, std::move(onComplete)) : nullptr;
    // A slightly different speed each time: an idle of 2 seconds takes about 1.9 to 2.1, so
    // rabbits that start together drift apart.
    if (entry)
        entry->timeScale = SharedRandom::Between(0.95f, 1.05f);
    return entry;
}

std::shared_ptr<TrackEntry> DirectionalRabbitGraphics::PlayRunAnimation(Direction direction,
                                                                        std::function<void()> onComplete) {
    UpdateActiveSkeleton(direction);
    ItemSkeletonGraphic* graphic = Active();
    // West plays run_east, because the side graphic is already mirrored.
    const Direction drawn = direction == Direction::West ? Direction::East : direction;
    return graphic ? graphic->PlayOnce("run_" + std::string(DirectionExtensions::ToStringLower(drawn)),
                                       std::move(onComplete))
                   : nullptr;
}

std::shared_ptr<TrackEntry> DirectionalRabbitGraphics::PlaySaleAnimations(const std::function<void()>& onLoopComplete) {
    // Each completion starts the next round by calling this method again, so the returned entry is
    // only that of the first round.
    const auto entry = PlayIdleAnimation(Direction::East, [this, onLoopComplete] {
        if (onLoopComplete)
            onLoopComplete();
        PlaySaleAnimations(onLoopComplete);
    });
    if (entry)
        entry->SetTime(SharedRandom::Between(0, entry->Duration()));
    return entry;
}

} // namespace warren
