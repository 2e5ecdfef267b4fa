/*
 * Plays a list of level files in a circle. BeginLevel loads a file and opens the curtain, a won
 * round closes it, and the closed curtain begins the next file. Restarts, losses and requests for
 * a hint meet in BeginAgain, which shows a waiting hint or else starts a plain round. R and H
 * don't restart the level themselves: they end the round, and OnRoundEnded does the rest.
 */
#include "shell/levels/LevelFilePlay.h"

#include "core/BehaviourExtensions.h"
#include "core/Logger.h"
#include "engine/RecordFile.h"
#include "shell/Program.h"
#include "shell/audio/ZBPMusicProvider.h"

#include <SDL2/SDL.h>

#include <utility>

namespace warren {

Result<std::unique_ptr<LevelFilePlay>> LevelFilePlay::Open(Program& program, std::vector<std::filesystem::path> files) {
    std::unique_ptr<LevelFilePlay> play(new LevelFilePlay(program, std::move(files)));
    // If no file can be played, returning destroys the play, which removes itself from the
    // program.
    if (auto failure = play->BeginLevel(0))
        return std::move(*failure);
    return play;
}

LevelFilePlay::LevelFilePlay(Program& program, std::vector<std::filesystem::path> files)
    : _program(program), _files(std::move(files)), _play(program) {
    program.Add(*this);
    _play.onRoundEnded.AddForever([this](const RoundResult& result) { OnRoundEnded(result); });
    _play.onCurtainClosed.AddForever([this] {
        // A failure means that each file was tried once, including the current one, so there is
        // nothing left to play.
        if (BeginLevel(_index + 1))
            _program.Leave();
    });
}

LevelFilePlay::~LevelFilePlay() {
    _program.Remove(*this);
}

bool LevelFilePlay::HandleEvent(const SDL_Event& event) {
    // Ignores repeats, so that holding R restarts the level only once.
    if (event.type != SDL_KEYDOWN || event.key.repeat)
        return false;
    switch (event.key.keysym.scancode) {
    case SDL_SCANCODE_R:
        _play.EndRound(EndResult::Restart);
        return true;
    case SDL_SCANCODE_H:
        AskForHint();
        return true;
    default:
        return false;
    }
}

// Restarts the level with the hint. If the hint is already being shown, lets the player continue from there.
void LevelFilePlay::AskForHint() {
    GameplayManager& manager = Game().Manager();
    if (manager.hintModule.IsActive()) {
        manager.replayModule.Stop();
        return;
    }
    const std::optional<LevelValidation>& validation = manager.gameState->level->validation;
    // A level without a stored replay has no hint, and H then does nothing.
    const Replay* solution = validation && validation->replay ? validation->replay->GetReplay() : nullptr;
    if (!solution)
        return;
    _hint = *solution;
    _hint->endResult = EndResult::Win;
    // If the round has already been lost, this call does nothing, but the restart that is waiting
    // picks up the stored hint.
    _play.EndRound(EndResult::Restart);
}

// Restarts the level after a loss, or after the player has asked for a restart or a hint. Shows the hint if one was
// requested.
void LevelFilePlay::BeginAgain() {
    // Empties _hint before it is shown, so that the next restart is a normal round.
    if (const std::optional<Replay> hint = std::exchange(_hint, {}))
        _play.BeginHint(*hint);
    else
        _play.BeginAgain();
}

void LevelFilePlay::OnRoundEnded(const RoundResult& result) {
    constexpr float SecondsToEnjoyAWin = 1.5f;
    // Only a restart acts at once. A win leaves 1.5 seconds before the curtain closes, and a loss
    // 1 or 15 fixed steps before the new round.
    if (result.endResult == EndResult::Restart)
        BeginAgain();
    else if (result.endResult == EndResult::Win || result.endResult == EndResult::UseHint)
        _play.CloseCurtain(SecondsToEnjoyAWin);
    else if (result.endResult == EndResult::Lose)
        BehaviourExtensions::InFixedUpdates(Game().Manager(), LevelPlay::StepsToSeeALoss(result.destroyer.get()),
                                            [this] { BeginAgain(); });
}

// Begins the first playable level from `index` on.
std::optional<Failure> LevelFilePlay::BeginLevel(size_t index) {
    // This message remains if the list is empty: the loop then doesn't run, which also avoids a
    // modulo by 0.
    std::optional<Failure> failure = Failure{"there are no levels"};
    for (size_t tried = 0; tried < _files.size(); ++tried, ++index) {
        // With 3 files, index 3 wraps to file 0; if that fails, files 1 and 2 follow.
        _index = index % _files.size();
        failure = Play(_files[_index]);
        if (!failure)
            return {};
        LogError(*this, failure->message);
    }
    return Failure{"none of the levels can be played; the last one: " + failure->message};
}

std::optional<Failure> LevelFilePlay::Play(const std::filesystem::path& file) {
    Result<Level> level = ReadRecord<Level>(file);
    if (!level)
        return Failure{level.Error()};
    // Copied now, because the level is moved away before the music is chosen.
    const Theme theme = level->theme;
    // A hint requested for the former level must not appear in this one.
    _hint.reset();
    if (const auto failure = _play.Begin(std::make_shared<Level>(std::move(*level))))
        return Failure{file.string() + ": " + failure->message};
    ZBPMusicProvider::PlayRandomThemedMusic(_program.Sound(), theme);
    _play.Reveal();
    return {};
}

} // namespace warren
