#pragma once

#include "level/TileObject.h"
#include "ui/Graphic.h"

#include <string>
#include <string_view>

namespace warren {

class NotificationPanel;
class ZBPBuilderScene;

// Teaches new players to place, edit and move an object. Each lesson shows a hint, and an animated hand or mouse where
// the player should act. The lesson ends when the player has done so.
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
    Vector2 PlaceToAct() const; // where the player must act, on the canvas

    ZBPBuilderScene* _scene = nullptr;
    Step _step = Step::None;
    std::string _placedId;  // the object placed in the first lesson
    double _seconds = 0;    // time since the lesson began
    std::string_view _term; // term of the current hint
};

} // namespace warren
