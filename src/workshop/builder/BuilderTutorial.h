#pragma once

#include "level/TileObject.h"
#include "ui/Graphic.h"

#include <string>
#include <string_view>

namespace warren {

class NotificationPanel;
class ZBPBuilderScene;

// Shows somebody who has never built how to place something, how to change it, and how to move it: with a hand or a
// mouse where he is to act, and a hint. Each step goes once he has done it.
//
// Made from the template "builder_tutorial", which fills the canvas.
class BuilderTutorial final : public Graphic {
public:
    void Teach(ZBPBuilderScene& scene);

    void ShowHint(NotificationPanel& panel) const;

    void Update() override;
    void Draw(const Painter& painter) override;

private:
    enum class Step { None, PlaceItem, EditItem, MoveItem };

    Routine TeachAll();
    void Show(Step step);
    TileObjectPtr PlacedObject() const;
    bool IsPlacedObjectThere() const;
    bool IsErasing() const;
    Vector2 PlaceToAct() const; // on the canvas

    ZBPBuilderScene* _scene = nullptr;
    Step _step = Step::None;
    std::string _placedId;  // in the first step
    double _seconds = 0;    // of the step
    std::string_view _term; // that is read there
};

} // namespace warren
