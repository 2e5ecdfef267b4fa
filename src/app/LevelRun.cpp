/*
 * Plays a list of level files in an endless cycle and hides each change behind a closing iris.
 * Open builds the run, chooses the files and begins the first level that can be played. The end of
 * a round, or R, calls CloseCurtain, which only records a delay and what comes next. Arrange then
 * drives the curtain, and ChangeScene loads or resets the level at the moment the iris has shut.
 * Draw derives the iris from the same state and time, so both must change together.
 */
#include "app/LevelRun.h"

#include "app/Iris.h"
#include "app/Program.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "presentation/camera/ZBCamera.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/items/ItemComponent.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <utility>

namespace warren {

namespace {

constexpr float CurtainSeconds = 0.5f;
constexpr float SecondsToEnjoyAWin = 1.9f;
constexpr float SecondsToSeeALoss = 0.25f;
constexpr Vector2 RabbitsFace = {0, 0.25f}; // from its feet
constexpr float ZoomSeconds = 0.15f;
constexpr float ZoomOnWinner = 0.75f;
constexpr float ZoomOnWinnerSeconds = 0.8f;

std::vector<std::filesystem::path> ShippedLevels() {
    std::vector<std::filesystem::path> files;
    for (const std::string& name : Resources::List("levels", ".json"))
        files.push_back(*Resources::PathOf(name));
    return files;
}

// Skips the repeats that SDL sends while a key is held; otherwise holding F11 would keep flipping
// the window mode.
bool IsKeyPress(const SDL_Event& event, SDL_Scancode key) {
    return event.type == SDL_KEYDOWN && !event.key.repeat && event.key.keysym.scancode == key;
}

} // namespace

// The constructor already adds the run to the program as a layer. When a failure is returned, the
// unique_ptr destroys the run, and the destructor removes that layer again.
Result<std::unique_ptr<LevelRun>> LevelRun::Open(Program& program, std::vector<std::filesystem::path> levelFiles) {
    std::unique_ptr<LevelRun> run(new LevelRun(program));
    run->_levelFiles = levelFiles.empty() ? ShippedLevels() : std::move(levelFiles);
    if (run->_levelFiles.empty())
        return Failure{"there are no levels"};
    if (auto failure = run->BeginLevel(0))
        return std::move(*failure);
    return run;
}

// _stage is built from _game, so _game must stay declared before it in the class.
LevelRun::LevelRun(Program& program)
    : _program(program), _game(program.GetScene()), _stage(_game, program.GetMedia()),
      _coins(program.GetMedia().Sprites()) {
    _stage.Camera().onImpact.AddForever([this](Impact impact) { _program.Devices().Play(impact); });
    _game.Environment().collisionSystem->onWillPickUpItem.AddForever(
        [this](const ItemComponent& item, const CharacterComponent&) { _pickUpPlace = item.entity->WorldCenter(); });
    _game.Manager().onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result.endResult); });
    _program.Add(*this);
}

LevelRun::~LevelRun() {
    _program.Remove(*this);
}

// A level that can't be played is left out.
std::optional<Failure> LevelRun::BeginLevel(size_t index) {
    std::optional<Failure> failure;
    // Tries each file at most once, starting at `index` and wrapping around. With 3 files and
    // index 3, the order is 0, 1, 2.
    for (size_t tried = 0; tried < _levelFiles.size(); ++tried, ++index) {
        _levelIndex = index % _levelFiles.size();
        failure = Play(_levelFiles[_levelIndex]);
        if (!failure)
            return {};
        LogError(*this, failure->message);
    }
    // `failure` holds a value here because Open refuses an empty list, so the loop has run at
    // least once.
    return Failure{"none of the levels can be played; the last one: " + failure->message};
}

std::optional<Failure> LevelRun::Play(const std::filesystem::path& file) {
    Result<Level> read = ReadRecord<Level>(file);
    if (!read)
        return Failure{read.Error()};
    const auto level = std::make_shared<Level>(std::move(*read));
    if (const auto failure = _game.Load(level, {.randomSeed = SharedRandom::NewSeed()}))
        return Failure{file.string() + ": " + failure->message};
    ShowLevel();
    _program.Sound().PlayMusic("music_" + std::string(ThemeExtensions::ToAssetName(level->theme)));
    return {};
}

void LevelRun::ShowLevel() {
    _stage.BeginLevel();
    _coins.Reset(_game.Environment().Definition().GoldObjectIds().size());
}

// R counts only while the curtain is open. Otherwise it would overwrite _leadsToNextLevel after a
// win and repeat the level instead of going on.
bool LevelRun::HandleEvent(const SDL_Event& event) {
    if (IsKeyPress(event, SDL_SCANCODE_F11))
        _program.GetWindow().SetFullScreen(!_program.GetWindow().IsFullScreen());
    else if (IsKeyPress(event, SDL_SCANCODE_ESCAPE))
        _program.Leave();
    else if (IsKeyPress(event, SDL_SCANCODE_R) && _curtain == Curtain::Open)
        CloseCurtain(0, false);
    else
        return false;
    return true;
}

void LevelRun::ReadDevices(const InputDevices& devices) {
    _input.Read(devices, _game.Controls());
}

void LevelRun::Arrange(float seconds) {
    const bool isZooming = _game.Controls().IsZooming();
    // The exchange stores the new state and yields the old one, so the camera is told only when
    // zooming starts or stops.
    if (isZooming != std::exchange(_wasZooming, isZooming))
        _stage.Camera().Zoom(isZooming, ZoomSeconds);
    CountGold();
    _coins.Advance(seconds);
    AdvanceCurtain(seconds);
}

void LevelRun::OnRoundEnded(EndResult result) {
    const bool hasWon = result == EndResult::Win;
    _program.Sound().Play(hasWon ? "level_win" : "level_lose", {.group = SoundGroup::UI});
    if (hasWon)
        _stage.Camera().ZoomTo(ZoomOnWinner, ZoomOnWinnerSeconds);
    CloseCurtain(hasWon ? SecondsToEnjoyAWin : SecondsToSeeALoss, hasWon);
}

void LevelRun::CloseCurtain(float delay, bool leadsToNextLevel) {
    _curtain = Curtain::WaitsToClose;
    _curtainTime = delay;
    _leadsToNextLevel = leadsToNextLevel;
}

// Each phase starts with a full CurtainSeconds; time left over from the phase before is dropped. A
// loss waits 0.25 s, closes for 0.5 s, changes the scene and opens for 0.5 s. A new run starts in
// Opens with no time left, so the first call opens it at once.
void LevelRun::AdvanceCurtain(float seconds) {
    if (_curtain == Curtain::Open)
        return;
    _curtainTime -= seconds;
    if (_curtainTime > 0)
        return;
    _curtainTime = CurtainSeconds;
    if (_curtain == Curtain::WaitsToClose) {
        _curtain = Curtain::Closes;
    } else if (_curtain == Curtain::Closes) {
        ChangeScene();
        _curtain = Curtain::Opens;
    } else {
        _curtain = Curtain::Open;
    }
}

// After a win the index moves on, and BeginLevel wraps it. After a loss or R the loaded level is
// reset with a new seed, without reading its file again.
void LevelRun::ChangeScene() {
    if (_leadsToNextLevel) {
        if (const auto failure = BeginLevel(_levelIndex + 1))
            _program.Leave();
        return;
    }
    _game.Manager().ResetEnvironment({.randomSeed = SharedRandom::NewSeed()});
    ShowLevel();
}

// Catches up with the manager's count, so several coins found between two calls are all filled,
// each from the latest pick-up place.
void LevelRun::CountGold() {
    while (_coins.FilledCount() < _game.Manager().gameState->goldIndexesFoundThisRound.size())
        _coins.Fill(OnScreen(_pickUpPlace));
}

// The middle is 0, the upper edge 1.
Vector2 LevelRun::OnScreen(Vector2 place) const {
    // With the center at (2, 3) and a half height of 4, the place (2, 7) becomes (0, 1), the
    // middle of the upper edge.
    const View view = _stage.Camera().GetView();
    return (place - view.center) * (1 / view.halfHeight);
}

void LevelRun::Draw(Renderer& renderer, const RenderTexture* target, int width, int height) {
    _stage.Draw(renderer, target, width, height);

    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    // Has half height 1 around the origin, which matches the coordinates that OnScreen returns.
    const View screen = {{}, 1, aspect};
    _overlay.Clear();
    _coins.Draw(_overlay, aspect);
    renderer.Draw(_overlay, screen);

    if (_curtain != Curtain::Closes && _curtain != Curtain::Opens)
        return;
    const float rest = std::clamp(_curtainTime / CurtainSeconds, 0.f, 1.f);
    // With 0.125 s left, `rest` is 0.25. A closing curtain is then 0.25 open and an opening one
    // 0.75; squared for drawing, that gives 0.0625 and 0.5625.
    const float openness = _curtain == Curtain::Closes ? rest : 1 - rest;
    _overlay.Clear();
    Iris::Draw(_overlay, OnScreen(_stage.Camera().PlaceOfRabbit() + RabbitsFace), openness * openness, aspect);
    renderer.Draw(_overlay, screen);
}

} // namespace warren
