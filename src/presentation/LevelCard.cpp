/*
 * Runs a level in a game and a stage of its own, and draws it into a texture that a sprite shows.
 * Open() loads the level and begins the stage, and Update() draws the present state into the same
 * texture. DrawStill() does all of this once, in a temporary scene, and keeps only the sprite.
 */
#include "presentation/LevelCard.h"

#include "engine/MainLoop.h"

namespace warren {

namespace {

// The width is always 1. A texture of 256 by 128 pixels gets a height of 0.5, from -0.25 to 0.25.
Rect BoundsOf(int width, int height) {
    const float share = static_cast<float>(height) / static_cast<float>(width);
    return {-0.5f, -share / 2, 1, share};
}

} // namespace

LevelCard::LevelCard(Scene& scene, Media& media, const Options& options)
    : _game(scene),
      _stage(_game, media, {.hasSound = false, .hasWeather = options.hasWeather, .hasMessages = options.hasMessages}),
      _texture(options.width, options.height), _picture(_texture.AsSprite(BoundsOf(options.width, options.height))) {}

Result<std::unique_ptr<LevelCard>> LevelCard::Open(Scene& scene, Media& media, const std::shared_ptr<Level>& level,
                                                   const Options& options) {
    // The constructor is private, so std::make_unique can't call it.
    std::unique_ptr<LevelCard> card(new LevelCard(scene, media, options));
    if (const auto failure = card->_game.Load(level, {}))
        return *failure;
    // Must follow Load(), because the stage reads the theme and the size of the grid from the
    // loaded level.
    card->_stage.BeginLevel();
    return card;
}

Result<Sprite> LevelCard::DrawStill(Renderer& renderer, Media& media, const std::shared_ptr<Level>& level, int width,
                                    int height) {
    // In a scene of its own, so that nobody else's time passes.
    Scene scene;
    Result<std::unique_ptr<LevelCard>> card = Open(scene, media, level, {.width = width, .height = height});
    if (!card)
        return Failure{card.Error()};
    MainLoop loop(scene);
    // The bound is included, so this runs one frame more than the number of the tick, each of the
    // same fixed length.
    for (int tick = 0; tick <= LevelEnvironment::SpawnCompleteTick; ++tick)
        loop.RunFrame(MainLoop::FixedDelta);
    (*card)->Update(renderer);
    // Returns a copy of the sprite. The card is destroyed next, before the scene that it is a
    // guest in.
    return (*card)->Picture();
}

void LevelCard::Update(Renderer& renderer) {
    _stage.DrawWholeLevel(renderer, _texture);
}

} // namespace warren
