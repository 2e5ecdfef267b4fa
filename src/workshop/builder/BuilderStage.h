#pragma once

#include "engine/Event.h"
#include "presentation/LevelStage.h"
#include "shell/Layer.h"
#include "workshop/builder/BuilderCamera.h"
#include "workshop/builder/BuilderOverlay.h"

namespace warren {

class Canvas;
class Program;

// Shows the edited level, as a layer of the program. Animations play, but the simulation doesn't advance.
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

    // Raised when the window loses the focus, or the app goes to the background.
    Event<> onWindowLeft;

    // Call after the entities have been built or rebuilt.
    void BeginLevel();

    // Stores in the level how its ground is drawn, for clients that don't work that out themselves.
    void SaveLook();

    // `onScreen` is relative to the center of the screen; 1 is half the screen's height.
    Vector2 PlaceInLevel(Vector2 onScreen) const;
    Vector2 OnScreen(Vector2 placeInLevel) const;

    // Position and size of a tile on the canvas, for interface elements that are attached to the level.
    Vector2 OnCanvas(Vector2 placeInLevel, const Canvas& canvas) const;
    float UnitsPerTile(const Canvas& canvas) const;
    Event<> onViewMoved; // raised every frame before drawing, even if the view hasn't moved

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
