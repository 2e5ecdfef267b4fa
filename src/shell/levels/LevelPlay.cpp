/*
 * Runs a level on the screen. Begin loads it behind a closed curtain, and Reveal opens the curtain
 * and lets time run. Arrange moves zoom, coins and curtain on; Draw paints the stage, then the
 * coins, and the curtain over both. When the game ends a round, sounds and coins react here first,
 * and then onRoundEnded lets the owner decide what follows. Pauses from the owner and from the
 * program are combined in PauseOrResume.
 */
#include "shell/levels/LevelPlay.h"

#include "backend/accounts/UserPreferences.h"
#include "backend/records/UserData.h"
#include "core/Benchmark.h"
#include "core/Device.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/messages/FirstHints.h"
#include "presentation/messages/LevelMessages.h"
#include "presentation/wear/EquipperComponent.h"
#include "presentation/wear/SkinComponent.h"
#include "shell/Program.h"
#include "shell/levels/LevelSight.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "ui/Canvas.h"
#include "ui/SafeArea.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

namespace {

float AspectOf(const Screen& screen) {
    return static_cast<float>(screen.width) / static_cast<float>(screen.height);
}

} // namespace

LevelPlay::LevelPlay(Program& program, const Layer* front)
    : _program(program), _game(program.GetScene()),
      _stage(_game, program.GetMedia(), {.isOnPhone = Device::IsPhone(program.GetWindow().GetScreen())}),
      _coins(program.GetMedia().Sprites()) {
    _stage.Camera().onImpact.AddForever([this](Impact impact) { _program.Devices().Play(impact); });
    _game.Manager().onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    _game.Manager().slowTimeModule.onChanged.AddForever([this](bool isSlow) { ShowTimeScale(isSlow); });
    // Both handlers ask IsPaused() again instead of pausing or resuming directly. So a player who
    // comes back to the window doesn't resume a level that a menu still holds.
    _playerLeft = _program.OnPause().Add([this] { PauseOrResume(); });
    _playerBack = _program.OnResume().Add([this] { PauseOrResume(); });
    _stage.GetView().GetComponent<FirstHints>()->isNew = [](std::string_view term) {
        Preferences stored;
        return UserPreferences(stored).RememberHint(term);
    };
    // Comes last, so that the handlers are in place before the program knows this layer.
    if (front)
        _program.AddBehind(*this, *front);
    else
        _program.Add(*this);
}

LevelPlay::~LevelPlay() {
    _program.Remove(*this);
}

std::optional<Failure> LevelPlay::Begin(std::shared_ptr<Level> level, FoundItems found) {
    // Kept for later rounds too, because NewRound() passes the masks to each restart.
    _found = found;
    std::optional<Failure> failure;
    Benchmark::Time("Created environment", [&] { failure = _game.Load(std::move(level), NewRound()); });
    if (failure)
        return failure;
    // Time stands still until Reveal(): while the curtain is closed, PauseOrResume() doesn't
    // resume the level.
    _game.Manager().Pause();
    _curtain.CloseAtOnce();
    ShowLevel();
    return {};
}

// Options for the next round, with a new random seed each time. BeginHint() replaces the replay
// before it uses them.
GameplayManager::Options LevelPlay::NewRound() const {
    return {.replay = _replay.get(),
            .randomSeed = SharedRandom::NewSeed(),
            .goldFoundMask = _found.goldMask,
            .gemFoundMask = _found.gemMask};
}

void LevelPlay::Reveal() {
    if (!HasLevel())
        return;
    _curtain.Open();
    // Must follow Open(), because behind a closed curtain the level would stay paused.
    PauseOrResume();
}

void LevelPlay::SetPaused(bool isPaused) {
    // The scene calls this in each update, so only a change is passed on.
    if (std::exchange(_isPaused, isPaused) != isPaused)
        PauseOrResume();
}

// The level also pauses while the player uses another window. Otherwise the rabbit could be destroyed unnoticed.
bool LevelPlay::IsPaused() const {
    return _isPaused || _program.IsPaused();
}

// Has three outcomes: a held level pauses, a visible one resumes, and one behind a closed curtain
// is left as it is.
void LevelPlay::PauseOrResume() {
    if (IsPaused())
        _game.Manager().Pause();
    else if (!_curtain.IsClosed())
        _game.Manager().Resume();
}

void LevelPlay::EndRound(EndResult result) {
    // A round ends only once, so a late request can't replace its result.
    if (_game.Manager().gameState->HasEnded())
        return;
    // Stopped first, so that the handlers of the round's end don't run in the middle of a replay.
    if (_game.Manager().replayModule.IsPlaying())
        _game.Manager().replayModule.Stop();
    _game.Manager().gameState->End(result);
}

// Unlike Begin(), this leaves the curtain and the pause as they are.
void LevelPlay::BeginAgain() {
    Benchmark::Time("Reset environment", [this] { _game.Manager().ResetEnvironment(NewRound()); });
    ShowLevel();
}

void LevelPlay::BeginHint(const Replay& solution) {
    GameplayManager::Options round = NewRound();
    round.replay = &solution;
    round.isHint = true;
    _game.Manager().ResetEnvironment(round);
    ShowLevel();
}

void LevelPlay::ShowTimeScale(bool isSlow) {
    constexpr float SlowTimeSaturation = -25; // slight, because slow time may last as long as the level
    constexpr float SlowTimeFadeSeconds = 0.5f;
    _stage.Camera().FadeColorSaturation(isSlow ? SlowTimeSaturation : 0, SlowTimeFadeSeconds);
    _program.Sound().Play(isSlow ? "slow_time_start" : "slow_time_stop", {.group = SoundGroup::UI});
}

LevelView::Outfit LevelPlay::OutfitOf(const Item& rabbit) {
    return {rabbit.skinName, rabbit.equippedRing ? rabbit.equippedRing->skinName : std::string()};
}

void LevelPlay::SetOutfit(const LevelView::Outfit& outfit) {
    LevelView& view = _stage.GetView();
    // The view keeps the new outfit even if there is no rabbit yet. A rabbit that is already shown
    // changes only the parts that differ, so setting the same outfit twice causes no particles.
    const LevelView::Outfit before = std::exchange(view.outfit, outfit);
    const LevelEntity* player = _game.Environment().localPlayer;
    const EntityView* rabbit = player ? view.FindView(*player) : nullptr;
    if (rabbit && outfit.rabbit != before.rabbit)
        rabbit->Owner().GetComponent<SkinComponent>()->SetDefaultSkin();
    if (rabbit && outfit.ring != before.ring)
        rabbit->Owner().GetComponent<EquipperComponent>()->EquipItem("ring", outfit.ring);
    if (rabbit && outfit != before) {
        rabbit->Owner().GetComponent<FigureComponent>()->ShowItself();
        Cues::SpawnParticles(*player, "GiftRabbitParticles");
    }
}

// Waits a single step if the destroyer is of type OffGround, and 15 steps otherwise, also when
// there is no destroyer.
FixedSteps LevelPlay::StepsToSeeALoss(const TileObject* destroyer) {
    return destroyer && destroyer->type == TileObjectType::OffGround ? 1 : 15;
}

void LevelPlay::ShowLevel() {
    LogInfo(*this, "Set random seed: " + std::to_string(_game.Manager().replayModule.replay.randomSeed));
    // This runs for each round and relies on a new game state every time; on the same one, an
    // impact would be played once per subscription. The camera stays, so the constructor
    // subscribes to it just once.
    _game.Manager().gameState->onImpact.AddForever([this](Impact impact) { _program.Devices().Play(impact); });
    FitScreen(AspectOf(_program.GetWindow().GetScreen()));
    _stage.BeginLevel();
    // If the player still holds the zoom, FollowZoom() then zooms out again in the new round.
    _isZoomedOut = false;
    // Gold that counts as found from the start is placed in the row at once, so CountGold()
    // doesn't make it fly again.
    _coins.Reset(_game.Environment().Definition().GoldObjectIds().size(),
                 _game.Manager().gameState->goldIndexesFound.size());
}

void LevelPlay::ReadDevices(const InputDevices& devices) {
    if (!HasLevel())
        return;
    _input.Read(devices, _game.Controls());
}

// Called when a level is shown and again in each Draw(), so a resized window needs no event of its
// own.
void LevelPlay::FitScreen(float aspect) {
    constexpr float LeastTextSize = 14; // in canvas units
    const Screen screen = _program.GetWindow().GetScreen();
    ZBCamera& camera = _stage.Camera();
    LevelSight::FitCamera(camera, _game.Environment().Definition(), screen, aspect);
    // When the player drags a zoomed-out level, it moves as fast as the finger.
    _game.Controls().pixelsPerUnit =
        static_cast<int>(static_cast<float>(screen.height) / (ZBCamera::ZoomOutScale * camera.tilesHeight));
    _stage.GetView().GetComponent<LevelMessages>()->leastTextPixels = LeastTextSize * Canvas::PixelsPerUnitOn(screen);
}

void LevelPlay::FollowZoom() {
    constexpr float ZoomSeconds = 0.15f;
    const bool isZooming = _game.Controls().IsZooming();
    // Starts the animation only when the state changes, not in each frame.
    if (std::exchange(_isZoomedOut, isZooming) != isZooming)
        _stage.Camera().Zoom(isZooming, ZoomSeconds);
}

void LevelPlay::Arrange(float seconds) {
    if (!HasLevel())
        return;
    FollowZoom();
    // Read in each frame, so that a changed setting takes effect immediately.
    _stage.Camera().screenShakeEnabled = UserData::Current().screenShakeEnabled;
    // Before Advance(), so that the time of a coin found in this frame starts running right away.
    CountGold();
    _coins.Advance(seconds);
    // Lets an opening curtain continue even during a pause. Otherwise a menu that opens early would leave the screen
    // dark.
    const bool isHeld = IsPaused() && !_curtain.IsOpening();
    // Advance() returns true only in the frame in which the curtain closes, so the event is raised
    // once. A handler may load the next level here, so it is the last step. A closing curtain,
    // unlike an opening one, stops during a pause.
    if (!isHeld && _curtain.Advance(seconds))
        onCurtainClosed.Raise();
}

void LevelPlay::OnRoundEnded(const RoundResult& result) {
    _coins.LetGo();
    if (result.endResult == EndResult::Lose) {
        _program.Sound().Play("level_lose", {.group = SoundGroup::UI});
        _program.Sound().HushMusic(1);
    }
    if (result.endResult == EndResult::Win || result.endResult == EndResult::UseHint) {
        _program.Sound().Play("level_win", {.group = SoundGroup::UI});
        _program.Sound().HushMusic(1.5f);
        _coins.Rise();
    }
    // Raised last, because a handler may restart the level at once, which resets the coins.
    onRoundEnded.Raise(result);
}

void LevelPlay::CloseCurtain(float delay) {
    // Without a level, Arrange() returns early, so onCurtainClosed isn't raised for that closing.
    if (HasLevel())
        _curtain.Close(delay);
    else
        _curtain.CloseAtOnce(); // closes the curtain without animation, which only runs while there is a level
}

Color LevelPlay::CurtainColor() const {
    return _stage.GetView().GetComponent<EnvironmentBackground>()->ClearColor();
}

void LevelPlay::CountGold() {
    constexpr Vector2 OverRabbitsEars = {0, 1.1f};
    // Catches up one coin at a time, since several may have been found since the last call.
    while (_coins.FilledCount() < _game.Manager().gameState->goldIndexesFound.size())
        _coins.Fill();
    // Repeated in each frame, so that held coins follow the rabbit. Coins already in flight keep
    // their starting point.
    _coins.HoldAt(OnScreen(_stage.Camera().PlaceOfRabbit() + OverRabbitsEars));
}

// Converts a place in the level to the overlay's units. With the view's center at (3, 5) and a
// half height of 4, the place (5, 7) becomes (0.5, 0.5).
Vector2 LevelPlay::OnScreen(Vector2 place) const {
    const View view = _stage.Camera().GetView();
    return (place - view.center) * (1 / view.halfHeight);
}

void LevelPlay::Draw(Renderer& renderer, const RenderTexture* target, int width, int height) {
    if (!HasLevel())
        return;
    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    // The target's shape may differ from the window's, so the camera is fitted to it before the
    // stage is drawn.
    FitScreen(aspect);
    _stage.Draw(renderer, target, width, height);

    // The overlay reaches from -1 to 1 vertically and from -aspect to aspect horizontally.
    const View screen = {{}, 1, aspect};
    _overlay.Clear();
    const Screen& device = _program.GetWindow().GetScreen();
    const Rect free = SafeArea::DeviceSafeArea(device);
    // The overlay is 2 units high. On a screen of 1000 pixels the scale is 0.002, so a safe area
    // that begins at y = 100 begins at 0.2 - 1 = -0.8 here.
    const float scale = 2 / static_cast<float>(device.height);
    _coins.Draw(_overlay, {free.x * scale - aspect, free.y * scale - 1, free.width * scale, free.height * scale},
                Canvas::PixelsPerUnitOn(device) * scale);
    renderer.Draw(_overlay, screen);

    constexpr Vector2 RabbitsFace = {0, 0.25f}; // in tiles, relative to the rabbit's feet
    // The coins have been drawn by now, so the list can be used again. The separate second pass
    // puts the curtain over them.
    _overlay.Clear();
    // The center is computed anew for each frame, so the hole follows the rabbit while it opens or
    // closes.
    _curtain.Draw(_overlay, OnScreen(_stage.Camera().PlaceOfRabbit() + RabbitsFace), aspect, CurtainColor(),
                  EnvironmentBackground::FoamColor(_game.Manager().gameState->level->theme));
    renderer.Draw(_overlay, screen);
}

} // namespace warren
