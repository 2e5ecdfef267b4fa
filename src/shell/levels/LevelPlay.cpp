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
#include "shell/levels/Iris.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "ui/Canvas.h"
#include "ui/SafeArea.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

namespace {

constexpr float CurtainSeconds = 0.5f;
constexpr Vector2 RabbitsFace = {0, 0.25f}; // from its feet
constexpr Vector2 OverRabbitsEars = {0, 1.1f};
constexpr float LeastTextSize = 14;            // in units of the buttons, as the next
constexpr Vector2 OverCarriedItems = {12, 74}; // from the edges
constexpr float ZoomSeconds = 0.25f;
constexpr float SecondsToLookAround = 1.5f; // while the level falls into place
constexpr float SecondsToComeNear = 0.8f;
constexpr float SlowTimeSaturation = -25; // it may last as long as the level: all keeps its colour
constexpr float SlowTimeFadeSeconds = 0.5f;
constexpr float ZoomOnWinnerSeconds = 0.8f;

float AspectOf(const Screen& screen) {
    return static_cast<float>(screen.width) / static_cast<float>(screen.height);
}

// A level fills the middle of a wide screen from top to bottom: there it begins at the left.
Rect CaptionPlace(const Screen& screen) {
    const Rect free = SafeArea::DeviceSafeArea(screen);
    const Vector2 margin = OverCarriedItems * Canvas::PixelsPerUnitOn(screen);
    const float width = Device::IsPortrait(screen) ? free.width - 2 * margin.x : 0;
    const float share = 1 / static_cast<float>(screen.height);
    return {(free.x + margin.x) * share, (free.y + margin.y) * share, width * share, 0};
}

// Players build on a grid that is larger than what they leave there.
Rect LandOf(const LevelDefinition& definition) {
    const CoordinateBounds& bounds = definition.Bounds();
    const Vector2 corner = bounds.min.ToVector2();
    const Vector2 size = bounds.max.ToVector2() - corner;
    return {corner.x, corner.y, size.x, size.y};
}

} // namespace

LevelPlay::LevelPlay(Program& program, const Layer* front)
    : _program(program), _game(program.GetScene()),
      _stage(_game, program.GetMedia(), {.isOnPhone = Device::IsPhone(program.GetWindow().GetScreen())}),
      _coins(program.GetMedia().Sprites()) {
    _stage.Camera().onImpact.AddForever([this](Impact impact) { _program.Devices().Play(impact); });
    _game.Manager().onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    _game.Manager().slowTimeModule.onChanged.AddForever([this](bool isSlow) { ShowTimeScale(isSlow); });
    _playerLeft = _program.OnPause().Add([this] { StopOrGoOn(); });
    _playerBack = _program.OnResume().Add([this] { StopOrGoOn(); });
    ListenToHints();
    if (front)
        _program.AddBehind(*this, *front);
    else
        _program.Add(*this);
}

LevelPlay::~LevelPlay() {
    _program.Remove(*this);
}

void LevelPlay::ListenToHints() {
    auto& hints = *_stage.GetView().GetComponent<FirstHints>();
    hints.isKnown = [](std::string_view term) {
        Preferences stored;
        return UserPreferences(stored).KnowsHint(term);
    };
    hints.onRead.AddForever([this](std::string_view term) { _readHints.emplace(term); });
    _game.Controls().onPrimaryTap.AddForever([this, &hints](Vector2 pixel) { hints.Ask(PlaceAt(pixel)); });
}

// Who has won with them has understood them.
void LevelPlay::RememberHints() {
    Preferences stored;
    for (const std::string& term : std::exchange(_readHints, {}))
        UserPreferences(stored).RememberHint(term);
}

std::optional<Failure> LevelPlay::Begin(std::shared_ptr<Level> level, FoundItems found) {
    _found = found;
    _readHints.clear();
    std::optional<Failure> failure;
    Benchmark::Time("Created environment", [&] { failure = _game.Load(std::move(level), NewRound()); });
    if (failure)
        return failure;
    _game.Manager().Pause();
    _curtain = Curtain::Closed;
    ShowLevel();
    return {};
}

GameplayManager::Options LevelPlay::NewRound() const {
    return {.replay = _replay.get(),
            .randomSeed = SharedRandom::NewSeed(),
            .goldFoundMask = _found.goldMask,
            .gemFoundMask = _found.gemMask};
}

void LevelPlay::Reveal() {
    if (!HasLevel())
        return;
    _curtain = Curtain::Opens;
    _curtainTime = CurtainSeconds;
    StopOrGoOn();
}

void LevelPlay::RevealWithWayOut() {
    Reveal();
    if (!HasLevel() || IsWayOutInSight())
        return;
    _timeToLookAround = SecondsToLookAround;
    Zoom(0);
    ZBCamera& camera = _stage.Camera();
    camera.MoveCameraTo(camera.PlaceOfRabbit(), 0);
    camera.FollowRabbit();
}

bool LevelPlay::IsWayOutInSight() const {
    constexpr float WholeTile = 0.5f; // a mere edge of it looks like something else
    const ZBCamera& camera = _stage.Camera();
    const View view = camera.GetView();
    const Vector2 wayOut =
        LevelEnvironment::CenterForCoordinate(_game.Environment().Definition().EndCoordinate()) - view.center;
    return std::abs(wayOut.x) + WholeTile < view.halfHeight * view.aspect &&
           std::abs(wayOut.y) + WholeTile < view.halfHeight * (1 - 2 * camera.covered);
}

void LevelPlay::SetPaused(bool isPaused) {
    if (std::exchange(_isPaused, isPaused) != isPaused)
        StopOrGoOn();
}

// Nobody sees what comes for the rabbit while its player is in another window.
bool LevelPlay::StandsStill() const {
    return _isPaused || _program.IsPaused();
}

void LevelPlay::StopOrGoOn() {
    if (StandsStill())
        _game.Manager().Pause();
    else if (_curtain != Curtain::Closed)
        _game.Manager().Resume();
}

void LevelPlay::EndRound(EndResult result) {
    if (_game.Manager().gameState->HasEnded())
        return;
    if (_game.Manager().replayModule.IsPlaying())
        _game.Manager().replayModule.Stop();
    _game.Manager().gameState->End(result);
}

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
    _stage.Camera().FadeColorSaturation(isSlow ? SlowTimeSaturation : 0, SlowTimeFadeSeconds);
    _program.Sound().Play(isSlow ? "slow_time_start" : "slow_time_stop", {.group = SoundGroup::UI});
}

LevelView::Outfit LevelPlay::OutfitOf(const Item& rabbit) {
    return {rabbit.skinName, rabbit.equippedRing ? rabbit.equippedRing->skinName : std::string()};
}

void LevelPlay::SetOutfit(const LevelView::Outfit& outfit) {
    LevelView& view = _stage.GetView();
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

FixedSteps LevelPlay::StepsToSeeALoss(const TileObject* destroyer) {
    return destroyer && destroyer->type == TileObjectType::OffGround ? 1 : 15;
}

void LevelPlay::ShowLevel() {
    LogInfo(*this, "Set random seed: " + std::to_string(_game.Manager().replayModule.replay.randomSeed));
    _game.Manager().gameState->onImpact.AddForever([this](Impact impact) { _program.Devices().Play(impact); });
    FitCamera(AspectOf(_program.GetWindow().GetScreen()));
    _stage.BeginLevel();
    Zoom(ZoomSeconds); // back from the winner, or out for whoever still looks from afar
    _coins.Reset(_game.Environment().Definition().GoldObjectIds().size(),
                 _game.Manager().gameState->goldIndexesFound.size());
}

void LevelPlay::ReadDevices(const InputDevices& devices) {
    if (!HasLevel())
        return;
    _input.Read(devices, _game.Controls());
}

// It shows the land instead of the water around it, and nothing of it under the buttons.
void LevelPlay::FitCamera(float aspect) {
    ZBCamera& camera = _stage.Camera();
    const Rect land = LandOf(_game.Environment().Definition());
    const Rect room = {land.x - shore.x, land.y - shore.y, land.width + 2 * shore.x, land.height + 2 * shore.y};
    const Screen screen = _program.GetWindow().GetScreen();
    _sight = LevelSight::Of({room.width, room.height}, screen, aspect);
    camera.tilesHeight = _sight.usual;
    camera.zoomOutScale = _sight.fromAfar / _sight.usual;
    camera.covered = _sight.covered;
    camera.room = room;
    camera.SetAspect(aspect);
    KeepSignsClear();
}

void LevelPlay::KeepSignsClear() {
    const Screen screen = _program.GetWindow().GetScreen();
    const Vector2 coins = ReachOfCoins();
    auto& messages = *_stage.GetView().GetComponent<LevelMessages>();
    messages.leastTextPixels = LeastTextSize * Canvas::PixelsPerUnitOn(screen);
    messages.captionPlace = CaptionPlace(screen);
    messages.coveredCorners = coveredCorners;
    messages.coveredCorners.left = {std::max(coveredCorners.left.x, coins.x), std::max(coveredCorners.left.y, coins.y)};
}

bool LevelPlay::LooksFromAfar() {
    return _game.Controls().IsZooming() || _timeToLookAround > 0;
}

void LevelPlay::Zoom(float seconds) {
    _looksFromAfar = LooksFromAfar();
    const auto height = static_cast<float>(_program.GetWindow().GetScreen().height);
    // Then a level that is dragged keeps up with the finger.
    _game.Controls().pixelsPerUnit = static_cast<int>(height / _sight.fromAfar);
    _stage.Camera().Zoom(_looksFromAfar, seconds);
}

void LevelPlay::AdvanceLookAround(float seconds) {
    if (_timeToLookAround <= 0 || StandsStill())
        return;
    const bool isOnItsWay = _game.Manager().IsRoundActive();
    _timeToLookAround = isOnItsWay ? 0 : _timeToLookAround - seconds;
    if (_timeToLookAround <= 0)
        Zoom(isOnItsWay ? ZoomSeconds : SecondsToComeNear);
}

void LevelPlay::Arrange(float seconds) {
    if (!HasLevel())
        return;
    AdvanceLookAround(seconds);
    if (_looksFromAfar != LooksFromAfar())
        Zoom(ZoomSeconds);
    _stage.Camera().screenShakeEnabled = UserData::Current().screenShakeEnabled;
    CountGold();
    _coins.Advance(seconds);
    AdvanceCurtain(seconds);
}

void LevelPlay::OnRoundEnded(const RoundResult& result) {
    _coins.LetGo();
    if (result.endResult == EndResult::Lose) {
        _program.Sound().Play("level_lose", {.group = SoundGroup::UI});
        _program.Sound().HushMusic(1);
    }
    if (result.endResult == EndResult::Win)
        RememberHints();
    if (result.endResult == EndResult::Win || result.endResult == EndResult::UseHint) {
        _program.Sound().Play("level_win", {.group = SoundGroup::UI});
        _program.Sound().HushMusic(1.5f);
        _stage.Camera().ZoomTo(_sight.closeUp / _sight.usual, ZoomOnWinnerSeconds);
        _coins.Rise();
    }
    onRoundEnded.Raise(result);
}

void LevelPlay::CloseCurtain(float delay) {
    if (!HasLevel()) {
        _curtain = Curtain::Closed; // nothing is seen, and no frame would move it
        return;
    }
    _curtain = Curtain::WaitsToClose;
    _curtainTime = delay;
}

Color LevelPlay::CurtainColor() const {
    return _stage.GetView().GetComponent<EnvironmentBackground>()->ClearColor();
}

void LevelPlay::AdvanceCurtain(float seconds) {
    const bool waits =
        StandsStill() && _curtain != Curtain::Opens; // who opens the menu early shall not stay in the dark
    if (waits || _curtain == Curtain::Open || _curtain == Curtain::Closed)
        return;
    _curtainTime -= seconds;
    if (_curtainTime > 0)
        return;
    _curtainTime = CurtainSeconds;
    if (_curtain == Curtain::WaitsToClose) {
        _curtain = Curtain::Closes;
    } else if (_curtain == Curtain::Opens) {
        _curtain = Curtain::Open;
    } else {
        _curtain = Curtain::Closed;
        onCurtainClosed.Raise();
    }
}

void LevelPlay::CountGold() {
    while (_coins.FilledCount() < _game.Manager().gameState->goldIndexesFound.size())
        _coins.Fill();
    _coins.HoldAt(OnScreen(_stage.Camera().PlaceOfRabbit() + OverRabbitsEars));
}

Vector2 LevelPlay::OnScreen(Vector2 place) const {
    const View view = _stage.Camera().GetView();
    return (place - view.center) * (1 / view.halfHeight);
}

Vector2 LevelPlay::PlaceAt(Vector2 pixel) const {
    const Screen screen = _program.GetWindow().GetScreen();
    const Vector2 middle = Vector2{static_cast<float>(screen.width), static_cast<float>(screen.height)} * 0.5f;
    const View view = _stage.Camera().GetView();
    return view.center + (pixel - middle) * (view.halfHeight / middle.y);
}

Vector2 LevelPlay::ReachOfCoins() const {
    const Screen& device = _program.GetWindow().GetScreen();
    const Rect free = SafeArea::DeviceSafeArea(device);
    const auto height = static_cast<float>(device.height);
    const Vector2 covered = {free.x, height - free.YMax()};
    return (covered + _coins.Reach(free, Canvas::PixelsPerUnitOn(device))) * (1 / height);
}

void LevelPlay::Draw(Renderer& renderer, const RenderTexture* target, int width, int height) {
    if (!HasLevel())
        return;
    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    FitCamera(aspect);
    _stage.Draw(renderer, target, width, height);

    const View screen = {{}, 1, aspect};
    _overlay.Clear();
    const Screen& device = _program.GetWindow().GetScreen();
    const Rect free = SafeArea::DeviceSafeArea(device);
    const float scale = 2 / static_cast<float>(device.height);
    _coins.Draw(_overlay, {free.x * scale - aspect, free.y * scale - 1, free.width * scale, free.height * scale},
                Canvas::PixelsPerUnitOn(device) * scale);
    renderer.Draw(_overlay, screen);

    if (_curtain == Curtain::Open || _curtain == Curtain::WaitsToClose)
        return;
    // It is slow where much is seen, and quick where little is.
    const float rest = std::clamp(_curtainTime / CurtainSeconds, 0.f, 1.f);
    const float closed = _curtain == Curtain::Closed ? 1 : _curtain == Curtain::Opens ? rest : 1 - rest;
    _overlay.Clear();
    Iris::Draw(_overlay, OnScreen(_stage.Camera().PlaceOfRabbit() + RabbitsFace), 1 - closed * closed, aspect,
               CurtainColor(), EnvironmentBackground::FoamColor(_game.Manager().gameState->level->theme));
    renderer.Draw(_overlay, screen);
}

} // namespace warren
