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

// What the player builds with: his hand, which also brings things out of the toolbox into the level, or an eraser.
class BuilderTools final : public IToolboxDelegate {
public:
    // The controls know their stage.
    BuilderTools(PulloutMenuScene& scene, BuilderHud& hud, BuilderManager& manager);

    MoveAndEditTool& Hand() { return _hand; }

    void SetErasing(bool isErasing);
    void EndEditing(); // of a tile, or of whatever is in his hand
    // Out of what is under way. False when there is nothing.
    bool Back();
    // What a finger drags into the level, once a frame.
    void KeepBringing(float seconds);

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
    std::optional<PointerEvent> _bringing; // a finger, something from a toolbox into the level
    Ref<EntityToolboxItem> _card;          // that tells of the finger, as long as its page is shown
    std::string _thrownAway;               // the name of what the last press took out of the hand
};

} // namespace warren
