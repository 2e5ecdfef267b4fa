#pragma once

#include "builder/tools/EraseTool.h"
#include "builder/tools/MoveAndEditTool.h"
#include "ui/InputListener.h"
#include "workshop/builder/EntityToolbox.h"

#include <optional>
#include <string>

namespace warren {

class BuilderHud;
class PulloutMenuScene;

// The player's tools: the default one, which also takes objects out of the toolbox, and the eraser.
class BuilderTools final : public IToolboxDelegate {
public:
    // Call BuilderControls::Watch() first.
    BuilderTools(PulloutMenuScene& scene, BuilderHud& hud, BuilderManager& manager);

    MoveAndEditTool& Hand() { return _hand; }

    void SetErasing(bool isErasing);
    void EndEditing(); // closes the tile editor, and puts back the held object
    // Cancels the current action. Returns false if there is none.
    bool Back();
    // Call once a frame: moves an object that a finger drags from the toolbox into the level.
    void UpdateDraggedCard(float seconds);

    void PrepareForEntityMove() override;
    void TakeOut(EntityToolboxItem& item) override;
    void Carry(const PointerEvent& event) override;
    void LetGo(EntityToolboxItem& item, const PointerEvent& event, bool isDragged) override;
    void Refuse(EntityToolboxItem& item) override;

private:
    PulloutMenuScene& _scene;
    BuilderHud& _hud;
    BuilderManager& _manager;
    MoveAndEditTool _hand;
    EraseTool _eraser;
    std::optional<PointerEvent> _draggingFinger; // last event of a finger that drags a card
    Ref<EntityToolboxItem> _card; // the dragged card, which passes on the finger's movements; null if its page closed
    std::string _thrownAway;      // name of the object that the last press removed from the hand
};

} // namespace warren
