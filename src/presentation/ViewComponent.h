#pragma once

#include "engine/Component.h"

#include <span>

namespace warren {

class DrawList;
struct DrawOrder;
class EntityView;
class LevelEntity;

// One part of what is seen of an entity. Views are used again and again, so what belongs to one entity begins with
// OnShow and ends with OnHide.
class ViewComponent : public Component {
public:
    // Set before OnCreate.
    EntityView* view = nullptr;

    const LevelEntity& Entity() const;

    // The entity is in its level and set up.
    virtual void OnShow() {}
    virtual void OnHide() {}

    // Every frame in which the view is on the screen, before Draw.
    virtual void Animate(float /*seconds*/) {}
    virtual void Draw(DrawList&) {}

    // Called before a figure with several parts is drawn. May change their drawing orders, which begin at the back.
    virtual void OnSortedRenderersDidUpdate(std::span<DrawOrder> /*parts*/) {}
};

// A part of a level that belongs to no entity: the background, the decals, the weather. They are components beside the
// LevelView and are drawn with it.
class LevelDrawable {
public:
    virtual ~LevelDrawable() = default;
    virtual void Draw(DrawList& list) = 0;
};

} // namespace warren
