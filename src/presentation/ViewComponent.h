#pragma once

#include "engine/Component.h"

#include <span>

namespace warren {

class DrawList;
struct DrawOrder;
class EntityView;
class LevelEntity;

// Draws one aspect of an entity. Views are reused, so everything that belongs to a certain entity must be set up in
// OnShow() and released in OnHide().
class ViewComponent : public Component {
public:
    // Set before OnCreate() is called.
    EntityView* view = nullptr;

    const LevelEntity& Entity() const;

    // Called when the entity is in its level and set up.
    virtual void OnShow() {}
    virtual void OnHide() {}

    // Called before Draw() in every frame in which the view is on the screen.
    virtual void Animate(float /*seconds*/) {}
    virtual void Draw(DrawList&) {}

    // Called before a figure with several parts is drawn. May change their drawing orders, which are
    // listed from back to front.
    virtual void OnSortedRenderersDidUpdate(std::span<DrawOrder> /*parts*/) {}
};

// A part of a level's image that belongs to no entity, such as the background or the weather. Must be on the same
// object as the LevelView, which draws it.
class LevelDrawable {
public:
    virtual ~LevelDrawable() = default;
    virtual void Draw(DrawList& list) = 0;
};

} // namespace warren
