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

// Shows a game, as a guest in the same scene. Made before its first level is loaded, and gone before the game and the
// window are.
class LevelStage {
public:
    // What a level does without where it is only a picture among others.
    struct Options {
        bool hasSound = true;
        bool hasWeather = true;
        bool hasMessages = true;
        bool isOnPhone = false; // where less of the liquid is seen, and fewer fish swim in it
    };

    LevelStage(LevelGame& game, Media& media, const Options& options);
    LevelStage(LevelGame& game, Media& media) : LevelStage(game, media, Options()) {}
    LevelStage(const LevelStage&) = delete;
    LevelStage& operator=(const LevelStage&) = delete;
    ~LevelStage();

    ZBCamera& Camera() const { return *_camera; }
    LevelView& GetView() const { return *_view; }

    // When a level has been loaded.
    void BeginLevel();
    // Then the rabbit may step out of one.
    void OpenPortal() const;

    // What the camera sees, into a picture of that size.
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height);

    // From edge to edge.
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
    std::unique_ptr<RenderTexture> _unsaturated; // only while the colours change
};

} // namespace warren
