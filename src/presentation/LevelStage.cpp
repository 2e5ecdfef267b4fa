/*
 * Builds what is seen and heard of one game, and draws it. The constructor adds the view first, so
 * that later components can watch it, and BeginLevel() prepares them once a level has been loaded.
 * Draw() shows what the camera sees, by way of a second texture while the colours are altered;
 * DrawWholeLevel() ignores the camera and fits in the entire grid. Both end in DrawLevel(), which
 * collects the pictures of all components in one list and gives it to the renderer.
 */
#include "presentation/LevelStage.h"

#include "level/GameState.h"
#include "level/LevelDefinition.h"
#include "presentation/ContainerSystem.h"
#include "presentation/EntityDisplays.h"
#include "presentation/EntityView.h"
#include "presentation/LevelParticles.h"
#include "presentation/LevelView.h"
#include "presentation/LinkMarks.h"
#include "presentation/LossHighlight.h"
#include "presentation/PickedUpItems.h"
#include "presentation/PortalSpawnComponent.h"
#include "presentation/VictoryDance.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/decals/DecalApplicator.h"
#include "presentation/messages/FirstHints.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/signs/BlastRangeMarker.h"
#include "presentation/signs/CostLabels.h"
#include "presentation/signs/FerryStepMarker.h"
#include "presentation/signs/GuardRangeMarker.h"
#include "presentation/signs/HatTransparency.h"
#include "presentation/signs/Tracks.h"
#include "presentation/sound/AudioSystem.h"
#include "presentation/tilesets/TilesetSystem.h"
#include "presentation/weather/BugPopulation.h"
#include "presentation/weather/LightningAnimator.h"
#include "presentation/weather/Shore.h"
#include "presentation/weather/Undergrowth.h"
#include "presentation/weather/WeatherManager.h"

#include <algorithm>

namespace warren {

LevelStage::LevelStage(LevelGame& game, Media& media, const Options& options) : _game(game), _options(options) {
    SceneObject& object = game.GetScene().Create("LevelView", &game.Root());
    _object = &object;
    // Components are updated and drawn in this order. The camera, for example, follows views that have already moved.
    _view = &object.AddComponent<LevelView>();
    _view->Watch(game.Manager(), media, EntityDisplays());
    // Belongs to the owner of the environment and not to the view's object, so the destructor has
    // to destroy it separately. Without sound it is null, and is passed on as null.
    AudioSystem* audio = options.hasSound ? &game.Environment().Owner().AddComponent<AudioSystem>() : nullptr;
    _audio = audio;
    _camera = &object.AddComponent<ZBCamera>();
    _camera->Watch(*_view, audio);
    _background = &object.AddComponent<EnvironmentBackground>();
    _background->Watch(*_view);
    object.AddComponent<TilesetSystem>().Watch(*_view);
    DecalApplicator& decals = object.AddComponent<DecalApplicator>();
    decals.Watch(*_view, *_camera, audio);
    if (options.isOnPhone)
        decals.maxOffGroundAnimatedDecals /= 2;
    object.AddComponent<ContainerSystem>();
    object.AddComponent<LevelParticles>().Watch(*_view);
    object.AddComponent<LinkMarks>().Watch(*_view);
    object.AddComponent<Tracks>().Watch(*_view);
    object.AddComponent<FerryStepMarker>().Watch(*_view);
    object.AddComponent<BlastRangeMarker>().Watch(*_view);
    object.AddComponent<GuardRangeMarker>().Watch(*_view);
    object.AddComponent<CostLabels>().Watch(*_view);
    object.AddComponent<HatTransparency>().Watch(*_view);
    object.AddComponent<PickedUpItems>().Watch(*_view);
    object.AddComponent<VictoryDance>().Watch(*_view, *_camera);
    object.AddComponent<LossHighlight>().Watch(*_view);
    object.AddComponent<Undergrowth>().Watch(*_view);
    object.AddComponent<Shore>().Watch(*_view);
    object.AddComponent<BugPopulation>().Watch(*_view, audio);
    // Added even if the options exclude weather. BeginLevel() decides whether any is displayed.
    _weather = &object.AddComponent<WeatherManager>();
    _weather->Watch(*_view, *_camera);
    if (options.hasWeather)
        object.AddComponent<LightningAnimator>().Watch(*_view);
    if (options.hasMessages) {
        object.AddComponent<LevelMessages>();
        object.AddComponent<FirstHints>();
    }
}

LevelStage::~LevelStage() {
    // Both objects are null if the scene has been replaced, because that has already destroyed them.
    if (_object)
        _object->GetScene().DestroyImmediately(*_object);
    // Goes after the view's object, because components there were given a pointer to it.
    if (_audio)
        _audio->GetScene().DestroyImmediately(*_audio);
}

void LevelStage::BeginLevel() {
    _view->view = WholeLevel(16.f / 9); // until the first frame is drawn
    _background->Configure(_game.Environment().GetTheme());
    _camera->JumpToTarget();
    // Further attempts at a level don't ask for its weather again.
    if (_options.hasWeather && _game.Environment().gameState->roundResult.attempt == 1)
        _weather->DisplayWeatherForLevel(_game.Environment().GetTheme());
}

// Does nothing if there is no local player, or no view of it. A player's view must have a
// PortalSpawnComponent.
void LevelStage::OpenPortal() const {
    const LevelEntity* player = _game.Environment().localPlayer;
    if (const EntityView* playerView = player ? _view->FindView(*player) : nullptr)
        playerView->Owner().GetComponent<PortalSpawnComponent>()->PlaySpawnAnimation();
}

void LevelStage::Draw(Renderer& renderer, const RenderTexture* target, int width, int height) {
    // Must come before GetView(), so that the view has the proportions of this target.
    _camera->SetAspect(static_cast<float>(width) / static_cast<float>(height));
    // At zero the level is drawn straight to the target, and the extra texture is released, so it
    // takes up memory only while the colours are altered.
    if (_camera->GetColorSaturation() == 0) {
        _unsaturated.reset();
        renderer.SetTarget(target, width, height);
        DrawLevel(renderer, _camera->GetView());
        return;
    }
    // The texture is kept from frame to frame, and made anew only when the size of the target has
    // changed.
    if (!_unsaturated || _unsaturated->Width() != width || _unsaturated->Height() != height)
        _unsaturated = std::make_unique<RenderTexture>(width, height);
    // Two passes: the level goes into the texture first, and the texture is then drawn over the
    // whole target with the saturation applied.
    renderer.SetTarget(_unsaturated.get());
    DrawLevel(renderer, _camera->GetView());
    renderer.SetTarget(target, width, height);
    renderer.DrawWhole(*_unsaturated, _camera->GetColorSaturation());
}

void LevelStage::DrawWholeLevel(Renderer& renderer, const RenderTexture& target) {
    renderer.SetTarget(&target);
    DrawLevel(renderer, WholeLevel(static_cast<float>(target.Width()) / static_cast<float>(target.Height())));
}

View LevelStage::WholeLevel(float aspect) const {
    constexpr float Margin = 1;
    const Coordinate size = _game.Environment().Definition().gridSize;
    const Vector2 half = {static_cast<float>(size.x) / 2, static_cast<float>(size.y) / 2};
    // Uses whichever of height and width needs more room, plus the margin. A grid of 24 by 10 with
    // an aspect of 2 needs max(5, 12 / 2) + 1 = 7, so the view is centred at (12, 5) and shows 28
    // by 14 tiles.
    return {half, std::max(half.y, half.x / aspect) + Margin, aspect};
}

void LevelStage::DrawLevel(Renderer& renderer, const View& view) {
    // Set before the components draw, so that they find the view that is being drawn and not that
    // of an earlier call.
    _view->view = view;
    // Happens once, at the first drawing. The buffer then stays for as long as the stage.
    if (!_stillGround) {
        _stillGround = std::make_unique<DrawBuffer>();
        _view->Owner().GetComponent<TilesetSystem>()->KeepStillGroundIn(*_stillGround);
    }
    // A target 720 pixels high with a half height of 9 tiles gives 720 / 18 = 40 pixels per tile.
    _view->pixelsPerTile = static_cast<float>(renderer.TargetHeight()) / (2 * view.halfHeight);
    // The list is reused, and would otherwise still hold the pictures of the previous drawing.
    _pictures.Clear();
    _view->Draw(_pictures);
    renderer.Clear(_background->ClearColor());
    renderer.Draw(_pictures, view);
}

} // namespace warren
