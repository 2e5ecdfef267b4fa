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

// What is seen of one entity. The entity moves from tick to tick; its view glides in between.
class EntityView final : public Component {
public:
    LevelView* level = nullptr;

    // Null while the view is not in use.
    const LevelEntity* entity = nullptr;

    // Set by whoever dims, highlights or hides the entity, whatever its state.
    Color tint = White;

    // Multiplied with the colours of all parts: the tint on that of its state.
    Color color = White;

    // Instead of those of the entity: what is carried hovers over the others, in one piece, wherever the pointer is.
    std::optional<SortingLayer> layer;
    std::optional<Vector2> place;
    float lean = 0; // degrees, clockwise

    // Of its figure, for whoever points at it.
    float size = 1;

    // From where it stands.
    Vector2 aside;

    // Moved in front as if the entity stood so many tiles further south.
    float sortFudge = 0;

    // Lies on the ground, under all that stands there, wherever that stands.
    bool isTerrainDecoration = false;

    // Tiles from its centre within which everything of it is drawn.
    float reach = 1.5f;

    bool animateOffscreen = false;
    bool ignorePause = false; // goes on while the level is paused

    // The pool to which the view returns.
    std::string poolName;

    static const Record<EntityView>& Settings();

    void OnCreate() override;

    void Show(const LevelEntity& shown);
    void Hide();
    // After its tile object was changed, for example turned.
    void Redraw();

    // Remembers where the entity was, once a tick.
    void FollowTick();

    // Where the entity is seen now.
    Vector2 Center() const;
    // In degrees, clockwise from north, for what turns.
    float Rotation() const;

    DrawOrder Order() const;
    void OnSortedRenderersDidUpdate(std::span<DrawOrder> parts) const;

    // What a floating turret shoots flies just above the surface.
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
