#pragma once

#include "engine/Event.h"
#include "presentation/LevelStage.h"
#include "shell/Layer.h"
#include "workshop/builder/BuilderCamera.h"
#include "workshop/builder/BuilderOverlay.h"

namespace warren {

class Canvas;
class Program;

// The level that is built, as a layer of the program: alive, though no time passes in it.
class BuilderStage final : public Layer {
public:
    BuilderStage(Program& program, BuilderContext& context, const Layer& front);
    BuilderStage(const BuilderStage&) = delete;
    BuilderStage& operator=(const BuilderStage&) = delete;
    ~BuilderStage() override;

    LevelGame& Game() { return _game; }
    LevelView& GetView() const { return _stage.GetView(); }
    BuilderCamera& Camera() { return _camera; }
    BuilderOverlay& Overlay() const { return *_overlay; }

    // For another one, or for something else altogether.
    Event<> onWindowLeft;

    // Once its entities have been built, also for another theme.
    void BeginLevel();

    // Stores with the level how it is drawn, for games that show it as it is.
    void SaveLook();

    // From the middle of the screen, in halves of its height.
    Vector2 PlaceInLevel(Vector2 onScreen) const;
    Vector2 OnScreen(Vector2 placeInLevel) const;

    // For what hangs over the level in the interface.
    Vector2 OnCanvas(Vector2 placeInLevel, const Canvas& canvas) const;
    float UnitsPerTile(const Canvas& canvas) const;
    Event<> onViewMoved; // perhaps; once a frame, before anything is drawn

    bool HandleEvent(const SDL_Event& event) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    void FitTo(int width, int height);

    Program& _program;
    BuilderContext& _context;
    LevelGame _game;
    LevelStage _stage;
    BuilderOverlay* _overlay;
    BuilderCamera _camera;
};

} // namespace warren
