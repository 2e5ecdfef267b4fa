/*
 * Events only set `_isOutOfDate`, and the next LateUpdate() rebuilds `_marks`, so many changes in
 * one frame cost a single search.
 */
#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/DrawList.h"
#include "presentation/ViewComponent.h"

#include <string>
#include <vector>

namespace warren {

class LevelEntity;
class LevelView;
struct Sprite;

// Draws the same mark on a switch and on everything that it drives.
class LinkMarks final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& levelView);

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Mark {
        // An id instead of a pointer, because the entity can leave the level while its mark
        // remains; Draw() skips ids without a shown entity.
        std::string objectId;
        const Sprite* sprite;
    };

    void FindMarks();
    DrawOrder OrderAt(Vector2 center) const;

    LevelView* _view = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<Mark> _marks;
    bool _isOutOfDate = false;
};

} // namespace warren
