#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/Renderer.h"
#include "presentation/ViewComponent.h"

#include <set>
#include <string_view>
#include <vector>

namespace warren {

class LevelView;
struct Sprite;
struct SpriteAtlas;

// What grows where nobody can go: on the far side of the land and over its edge, in the shallows, and on islets in the
// open. It keeps away from all tiles that something stands on or moves over, and from the gaps between land, which
// belong to the game.
class Shore final : public Component, public LevelDrawable {
public:
    // Before the first level is built.
    void Watch(LevelView& levelView);

    // It never moves: from now on it is kept there, as long as it is drawn.
    void KeepIn(DrawBuffer& buffer);

    // Whether something grows there that a fish would be seen to swim through.
    bool Touches(const Rect& area) const;

    void OnDestroy() override { _setUps.End(); }
    void Draw(DrawList& list) override;

private:
    struct Growth {
        const Sprite* sprite;
        Vector2 place;
        float side; // -1 when it is mirrored
    };

    void Grow();
    void ChoosePictures(const SpriteAtlas& atlas);
    void GrowAroundLand();
    void GrowIslets();
    void Add(std::string_view kind, Vector2 place);
    void FindTiles();
    bool IsInTheOpen(Coordinate tile) const;
    bool HasFreeEdge(Coordinate land) const;

    LevelView* _levelView = nullptr;
    Subscription _setUps;
    std::set<Coordinate> _land;      // that stands still
    std::set<Coordinate> _used;      // by anything, the land too
    std::set<Coordinate> _obstacles; // but trees
    std::vector<const Sprite*> _pictures;
    std::vector<Growth> _growths; // from north to south
    DrawBuffer* _buffer = nullptr;
    bool _isBufferOld = false;
};

} // namespace warren
