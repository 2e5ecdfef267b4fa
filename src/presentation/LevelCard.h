#pragma once

#include "engine/graphics/Renderer.h"
#include "play/LevelGame.h"
#include "presentation/LevelStage.h"

#include <memory>

namespace warren {

// A level as a picture in the interface, silent and small, whose rabbit nobody steers. Several can live side by side,
// and beside the level that is played: each is a guest in the scene, which advances it.
class LevelCard {
public:
    struct Options {
        int width = 256; // in pixels
        int height = 256;
        bool hasWeather = false;
        bool hasMessages = false;
    };

    static Result<std::unique_ptr<LevelCard>> Open(Scene& scene, Media& media, const std::shared_ptr<Level>& level,
                                                   const Options& options);

    // As it looks once everything has come to rest. It costs nothing afterwards, and lives as long as a sprite of it.
    static Result<Sprite> DrawStill(Renderer& renderer, Media& media, const std::shared_ptr<Level>& level, int width,
                                    int height);

    // Draws the level as it is now, when it is seen in this frame.
    void Update(Renderer& renderer);

    // One unit wide, its middle at the origin.
    const Sprite& Picture() const { return _picture; }

private:
    LevelCard(Scene& scene, Media& media, const Options& options);

    LevelGame _game;
    LevelStage _stage;
    RenderTexture _texture;
    Sprite _picture;
};

} // namespace warren
