#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "presentation/ViewComponent.h"

#include <functional>
#include <set>
#include <string_view>
#include <vector>

namespace warren {

class EntityView;
class LevelEntity;
class LevelView;
struct Sprite;

// Who comes near something that explodes sees which ground it would hit, with all that goes off at the same time. What
// a piston would squeeze shows it from afar, since that is done from afar. Once a fuse burns, that ground glows red,
// wherever he is.
class BlastReach final : public Component, public LevelDrawable {
public:
    void Watch(const LevelView& levelView) { _view = &levelView; }
    void Draw(DrawList& list) override;

private:
    using Test = std::function<bool(const LevelEntity&)>;

    void DrawBlasts(DrawList& list, std::string_view sign, const Test& begins);
    void TakeExploding(const Test& explodes);
    const EntityView* FindVictim(Vector2 place, const LevelEntity& explosive) const;
    void DrawBlast(DrawList& list, const Sprite& sign, const LevelEntity& explosive);

    const LevelView* _view = nullptr;

    // In the picture that is drawn.
    std::vector<const LevelEntity*> _waiting;
    std::vector<const LevelEntity*> _exploding;
    std::vector<const LevelEntity*> _squeezed; // by the next stroke of a piston
    std::set<Coordinate> _marked;
};

} // namespace warren
