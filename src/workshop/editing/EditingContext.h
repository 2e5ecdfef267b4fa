#pragma once

namespace warren {

class BuilderHud;
class BuilderManager;
class BuilderStage;
class KindPictures;
class MoveAndEditTool;

// What the editors of objects work with. All of it outlives them.
struct EditingContext {
    BuilderManager* manager = nullptr;
    BuilderStage* stage = nullptr;
    const BuilderHud* hud = nullptr;
    MoveAndEditTool* hand = nullptr; // the tool whenever no other is needed
    const KindPictures* pictures = nullptr;
};

} // namespace warren
