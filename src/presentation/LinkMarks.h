#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"

#include <string>
#include <vector>

namespace warren {

class LevelView;
struct Sprite;

// A switch and all that it drives carry the same mark, which jumps on each of them that changes. Nothing that stands
// still covers it, so that also a plate under a crate, or behind one, is found.
class LinkMarks final : public Component, public LevelDrawable {
public:
    void Watch(LevelView& levelView);

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Mark {
        std::string objectId;
        const Sprite* sprite = nullptr;
        bool wasOn = false;
        float size = 0; // from 0, until the object has landed, to 1
        float joy = 0;  // 1 when it is switched, then less and less
    };

    void FindMarks();
    void Animate(Mark& mark, float seconds) const;
    DrawOrder OrderAt(Vector2 center) const;

    LevelView* _view = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<Mark> _marks;
    bool _isOutOfDate = false;
};

} // namespace warren
