/*
 * Paints the edited level behind the interface layer and converts between screen, level and canvas
 * positions. The constructor attaches the overlay to the level view and adds the stage to the
 * program's layers. BeginLevel() then fits the camera to the window and places it, after which
 * Arrange() moves the camera and Draw() paints. The conversions read the camera at the moment of
 * the call, so their results go stale when the view moves.
 */
#include "workshop/builder/BuilderStage.h"

#include "builder/BuilderContext.h"
#include "core/Device.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/tilesets/TilesetComponent.h"
#include "presentation/tilesets/TilesetSystem.h"
#include "shell/Program.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Canvas.h"

#include <SDL2/SDL_events.h>
#include <algorithm>

namespace warren {

namespace {

constexpr float TilesHeight = 12;
constexpr float TilesWidthOnUprightScreen = 7;

} // namespace

// Members are initialized in the order of their declaration in the header: the stage needs the
// game, and the overlay and camera need the stage.
BuilderStage::BuilderStage(Program& program, BuilderContext& context, const Layer& front)
    : _program(program), _context(context), _game(program.GetScene()),
      _stage(_game, program.GetMedia(),
             {.hasMessages = false, .isOnPhone = Device::IsPhone(program.GetWindow().GetScreen())}),
      _overlay(&_stage.GetView().Owner().AddComponent<BuilderOverlay>()), _camera(_stage.Camera(), context) {
    _overlay->Watch(_stage.GetView());
    _stage.Camera().autoPanCamera = false;
    _program.AddBehind(*this, front);
}

BuilderStage::~BuilderStage() {
    _program.Remove(*this);
}

void BuilderStage::FitTo(int width, int height) {
    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    // A 1600 x 800 window has aspect 2, and 7 / 2 = 3.5, so 12 tiles win. At 500 x 1000, 7 / 0.5 =
    // 14 tiles fit in the height, which keeps 7 in the width.
    _stage.Camera().tilesHeight = std::max(TilesHeight, TilesWidthOnUprightScreen / aspect);
}

void BuilderStage::BeginLevel() {
    const Screen& screen = _program.GetWindow().GetScreen();
    FitTo(screen.width, screen.height);
    _stage.BeginLevel();
    _camera.RestoreZoom();
    const Coordinate size = _context.definition->gridSize;
    constexpr float Rim = 0.5f;
    // Extends half a unit past the grid on each side: a 10 x 8 grid gives -0.5, -0.5, 11, 9.
    GetView().GetComponent<EnvironmentBackground>()->fogMask =
        Rect{-Rim, -Rim, static_cast<float>(size.x) + 2 * Rim, static_cast<float>(size.y) + 2 * Rim};
    // Both scenes share the visit, so a return to the builder keeps the earlier position instead
    // of centering again.
    if (_context.lastBuilderCameraPosition)
        return;
    _context.definition->UpdateCachedData();
    _camera.MoveTo(LevelEnvironment::CenterForCoordinate(_context.definition->Bounds().mid));
}

void BuilderStage::SaveLook() {
    const LevelView& view = GetView();
    view.GetComponent<TilesetSystem>()->Refresh();
    // Works on a clone, so the tileset data ends up in the level's JSON but not in the definition
    // being edited. Objects without an entity, view or tileset keep the data they have.
    const std::unique_ptr<LevelDefinition> drawn = _context.definition->Clone();
    for (const auto& [object, container] : drawn->TileObjects(false)) {
        const LevelEntity* entity = view.Environment().EntityWithObjectId(object->id);
        const EntityView* entityView = entity ? view.FindView(*entity) : nullptr;
        if (const auto* tileset = entityView ? entityView->Owner().GetComponent<TilesetComponent>() : nullptr)
            object->tilesetInfo = tileset->GetTilesetInfo();
    }
    drawn->sandSpriteNameCoordinates = view.GetComponent<EnvironmentBackground>()->GetSandSpriteNameCoordinates();
    _context.level->jsonDefinition = drawn->ToJson();
}

Vector2 BuilderStage::PlaceInLevel(Vector2 onScreen) const {
    const View view = _stage.Camera().GetView();
    return view.center + onScreen * view.halfHeight;
}

Vector2 BuilderStage::OnScreen(Vector2 placeInLevel) const {
    const View view = _stage.Camera().GetView();
    return (placeInLevel - view.center) * (1 / view.halfHeight);
}

Vector2 BuilderStage::OnCanvas(Vector2 placeInLevel, const Canvas& canvas) const {
    const Vector2 size = canvas.Root().Size();
    // Both axes scale by the height, because a screen unit is half the screen's height. On a 1600
    // x 900 canvas, (1, 0) on screen becomes (1250, 450).
    return (size + OnScreen(placeInLevel) * size.y) * 0.5f;
}

float BuilderStage::UnitsPerTile(const Canvas& canvas) const {
    return OnCanvas({0, 1}, canvas).y - OnCanvas({0, 0}, canvas).y;
}

void BuilderStage::Arrange(float seconds) {
    // The camera moves first, so that listeners of onViewMoved compute their positions from this
    // frame's view.
    _camera.Advance(seconds);
    onViewMoved.Raise();
}

bool BuilderStage::HandleEvent(const SDL_Event& event) {
    const bool isFocusLost = event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_LOST;
    if (isFocusLost || event.type == SDL_APP_WILLENTERBACKGROUND)
        onWindowLeft.Raise();
    return false;
}

void BuilderStage::Draw(Renderer& renderer, const RenderTexture* target, int width, int height) {
    if (!_game.Manager().gameState)
        return;
    FitTo(width, height);
    _stage.Draw(renderer, target, width, height);
}

} // namespace warren
