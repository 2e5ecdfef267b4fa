#pragma once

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

// Draws the level of a game. Adds its objects to the scene of that game. Create it before the first level is loaded,
// and destroy it before the game and the window.
class LevelStage {
public:
    // What can be left out if the level is only a preview.
    struct Options {
        bool hasSound = true;
        bool hasWeather = true;
        bool hasMessages = true;
        bool isOnPhone = false; // shows fewer fish, because less of the liquid is visible
    };

    LevelStage(LevelGame& game, Media& media, const Options& options);
    LevelStage(LevelGame& game, Media& media) : LevelStage(game, media, Options()) {}
    LevelStage(const LevelStage&) = delete;
    LevelStage& operator=(const LevelStage&) = delete;
    ~LevelStage();

    ZBCamera& Camera() const { return *_camera; }
    LevelView& GetView() const { return *_view; }

    // Call this when a level has been loaded.
    void BeginLevel();
    // Lets the rabbit step out of a portal. Call it after BeginLevel().
    void OpenPortal() const;

    // Draws what the camera sees into the target, whose size is `width` by `height` pixels.
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height);

    // A view of the whole level.
    View WholeLevel(float aspect) const;
    void DrawWholeLevel(Renderer& renderer, const RenderTexture& target);

private:
    void DrawLevel(Renderer& renderer, const View& view);

    LevelGame& _game;
    const Options _options;
    LevelView* _view;
    Ref<SceneObject> _object;
    Ref<AudioSystem> _audio;
    ZBCamera* _camera;
    EnvironmentBackground* _background;
    WeatherManager* _weather;
    DrawList _pictures;
    std::unique_ptr<DrawBuffer> _stillGround;
    std::unique_ptr<RenderTexture> _unsaturated; // null unless the camera changes the saturation
};

} // namespace warren
