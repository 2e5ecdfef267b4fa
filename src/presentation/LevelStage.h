#pragma once

#include "engine/MainLoop.h"
#include "engine/graphics/Renderer.h"
#include "play/HeadlessGame.h"

#include <memory>

namespace warren {

class LevelView;
class Media;

// Shows a game. Made before its first level is loaded.
class LevelStage {
public:
    LevelStage(HeadlessGame& game, Media& media);

    LevelView& GetView() { return *_view; }

    // Advances the game by the time that has passed, and what is seen of it.
    void RunFrame(float seconds) { _loop.RunFrame(seconds); }

    // Into the renderer's target, which has that shape (width by height).
    void Draw(Renderer& renderer, float aspect);

private:
    HeadlessGame& _game;
    MainLoop _loop;
    LevelView* _view;
    DrawList _pictures;
    std::unique_ptr<DrawBuffer> _stillGround;
};

} // namespace warren
