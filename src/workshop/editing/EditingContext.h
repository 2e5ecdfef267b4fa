#pragma once

namespace warren {

class BuilderHud;
class BuilderManager;
class BuilderStage;
class KindPictures;
class MoveAndEditTool;

// What the editors of objects use. Everything here outlives them.
struct EditingContext {
    BuilderManager* manager = nullptr;
    BuilderStage* stage = nullptr;
    const BuilderHud* hud = nullptr;
    MoveAndEditTool* hand = nullptr; // the default tool
    const KindPictures* pictures = nullptr;
};

} // namespace warren
