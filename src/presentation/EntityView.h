#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"
#include "presentation/SortingLayer.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace warren {

class LevelView;

// Draws one entity. The entity moves once per tick, and its view moves smoothly in between.
class EntityView final : public Component {
public:
    LevelView* level = nullptr;

    // Null while the view is not in use.
    const LevelEntity* entity = nullptr;

    // Dims, highlights or hides the entity. Set by other classes, and independent of the entity's state.
    Color tint = White;

    // The colour of all parts: the tint, multiplied by the colour for the entity's state.
    Color color = White;

    // These values replace the entity's layer and position while the player drags the entity in the builder. It is then
    // drawn in one piece, in front of all others.
    std::optional<SortingLayer> layer;
    std::optional<Vector2> place;
    float lean = 0; // degrees, clockwise

    // Offset from the entity's position.
    Vector2 aside;

    // Draws the entity in front of others, as if it stood this many tiles further south.
    float sortFudge = 0;

    // Whether it lies flat on the ground, below everything that stands there.
    bool isTerrainDecoration = false;

    // Distance from the centre within which everything of the entity is drawn, in tiles.
    float reach = 1.5f;

    bool animateOffscreen = false;
    bool ignorePause = false; // whether the entity is animated while the level is paused

    // The pool to which the view returns.
    std::string poolName;

    static const Record<EntityView>& Settings();

    void OnCreate() override;

    void Show(const LevelEntity& shown);
    void Hide();
    // Call this after the tile object has changed, for example its direction.
    void Redraw();

    // Call this once per tick: stores the entity's previous and current position.
    void FollowTick();

    // The position at which the entity is drawn now.
    Vector2 Center() const;
    // The rotation of a turning machine, in degrees, clockwise from north.
    float Rotation() const;

    DrawOrder Order() const;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) const;

    // Whether this is a shot of a floating turret, which flies just above the surface.
    bool FliesLow() const;

    void Animate(float seconds);
    void Draw(DrawList& list);

private:
    void Begin();
    SortingLayer Layer() const;

    std::vector<ViewComponent*> _components;
    Vector2 _formerCenter;
    Vector2 _center;
    float _formerRotation = 0;
    float _rotation = 0;
};

} // namespace warren
