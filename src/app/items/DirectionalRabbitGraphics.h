#pragma once

#include "app/items/ItemSkeletonGraphic.h"

namespace warren {

// A rabbit that can turn and run. It consists of three graphics, of which one is visible at a time.
class DirectionalRabbitGraphics {
public:
    DirectionalRabbitGraphics(ItemSkeletonGraphic& front, ItemSkeletonGraphic& side, ItemSkeletonGraphic& back)
        : _front(&front), _side(&side), _back(&back) {}

    // The visible graphic, or null.
    ItemSkeletonGraphic* Active() const;

    void Configure(const ItemInfo& rabbit);
    void UpdateActiveSkeleton(Direction direction);

    // Play the animation once. Null if the rig lacks it.
    std::shared_ptr<TrackEntry> PlayIdleAnimation(Direction direction, std::function<void()> onComplete = {});
    std::shared_ptr<TrackEntry> PlayRunAnimation(Direction direction, std::function<void()> onComplete = {});
    // Repeats the idle animation to the east, and calls `onLoopComplete` after each repetition. This object must
    // outlive the graphics.
    std::shared_ptr<TrackEntry> PlaySaleAnimations(const std::function<void()>& onLoopComplete = {});

private:
    ItemSkeletonGraphic* _front;
    ItemSkeletonGraphic* _side;
    ItemSkeletonGraphic* _back;
};

} // namespace warren
