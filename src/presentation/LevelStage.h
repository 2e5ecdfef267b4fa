#pragma once

#include "engine/MainLoop.h"
#include "engine/graphics/Renderer.h"
#include "play/LevelGame.h"

#include <memory>

namespace warren {

class AudioSystem;
class EnvironmentBackground;
class LevelView;
class Media;
class WeatherManager;
class ZBCamera;

// Shows a game. Made before its first level is loaded, and gone before the window is.
class LevelStage {
public:
    LevelStage(LevelGame& game, Media& media);
    LevelStage(const LevelStage&) = delete;
    LevelStage& operator=(const LevelStage&) = delete;
    ~LevelStage();

    ZBCamera& Camera() { return *_camera; }

    // When a level has been loaded.
    void BeginLevel();

    // Advances the game by the time that has passed, and what is seen of it.
    void RunFrame(float seconds) { _loop.RunFrame(seconds); }

    // What the camera sees, into a picture of that size.
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height);

    // From edge to edge.
    void DrawWholeLevel(Renderer& renderer, const RenderTexture& target);

private:
    View WholeLevel(float aspect) const;
    void DrawLevel(Renderer& renderer, const View& view);

    LevelGame& _game;
    MainLoop _loop;
    LevelView* _view;
    AudioSystem* _audio;
    ZBCamera* _camera;
    EnvironmentBackground* _background;
    WeatherManager* _weather;
    DrawList _pictures;
    std::unique_ptr<DrawBuffer> _stillGround;
    std::unique_ptr<RenderTexture> _unsaturated; // only while the colours change
};

} // namespace warren
