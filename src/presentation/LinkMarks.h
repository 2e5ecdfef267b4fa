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

// A switch and all that it drives carry the same mark, which jumps on each of them that changes. Nothing that stands
// still covers it, so that also a plate under a crate, or behind one, is found. Lamps lead from the switch to each of
// them, under other switches; while a plate is pressed they glow and run, and so does its rim.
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
        const Sprite* light = nullptr;
        const Sprite* rim = nullptr;
        bool wasOn = false;
        float size = 0; // from 0, until the object has landed, to 1
        float joy = 0;  // 1 when it is switched, then less and less
        float glow = 0; // of the lamps on the way to what it drives
        double run = 0; // for how long they have run
    };

    void FindMarks();
    void Animate(Mark& mark, float seconds) const;
    void DrawCords(DrawList& list, const Mark& mark, const LevelEntity& driver) const;
    DrawOrder OrderAt(Vector2 center) const;

    LevelView* _view = nullptr;
    std::vector<Subscription> _subscriptions;
    std::vector<Mark> _marks;
    std::vector<Vector2> _switches; // their middles
    bool _isOutOfDate = false;
};

} // namespace warren
