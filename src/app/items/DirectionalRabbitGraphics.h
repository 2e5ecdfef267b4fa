#pragma once

#include "app/items/ItemSkeletonGraphic.h"

namespace warren {

// One rabbit that turns and runs, made of three graphics of which one is seen at a time.
class DirectionalRabbitGraphics {
public:
    DirectionalRabbitGraphics(ItemSkeletonGraphic& front, ItemSkeletonGraphic& side, ItemSkeletonGraphic& back)
        : _front(&front), _side(&side), _back(&back) {}

    // The one that is seen; null when none is.
    ItemSkeletonGraphic* Active() const;

    void Configure(const ItemInfo& rabbit);
    void UpdateActiveSkeleton(Direction direction);

    // One round each. Null when the figure lacks the animation.
    std::shared_ptr<TrackEntry> PlayIdleAnimation(Direction direction, std::function<void()> onComplete = {});
    std::shared_ptr<TrackEntry> PlayRunAnimation(Direction direction, std::function<void()> onComplete = {});
    // Idles to the east over and over, and tells of each end. This object must live as long.
    std::shared_ptr<TrackEntry> PlaySaleAnimations(const std::function<void()>& onLoopComplete = {});

private:
    ItemSkeletonGraphic* _front;
    ItemSkeletonGraphic* _side;
    ItemSkeletonGraphic* _back;
};

} // namespace warren
