/*
 * Turns the cues of the level into sounds. Cues only change the looping clips or the queue, and
 * SyncedUpdate then plays everything together, so that equal sounds of one tick can be merged. A
 * looping clip has a single voice for all entities that make it, while one-off sounds are played
 * per group of entities. Volume and pan depend on the listener and on the limits from
 * UpdateSoundDistanceLimits, by which they are divided. Voices are kept so that they can be
 * stopped and can follow the time scale.
 */
#include "presentation/sound/AudioSystem.h"

#include "core/ListExtensions.h"
#include "core/SharedRandom.h"
#include "core/VectorExtensions.h"
#include "engine/Resources.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <utility>

namespace warren {

using ListExtensions::Count;

namespace {

// Notes of musical ground always have the same pitch and volume, even in slow motion or far away.
bool IsMusicNote(std::string_view clip) {
    return clip.starts_with("note_");
}

using TakesByClip = TextMap<std::vector<std::string>>;

// Maps a clip to its numbered recordings. "rabbit_move_2" loses its digits and the underscore and
// is listed under "rabbit_move", but only if "sounds/rabbit_move.wav" exists too. So a number at
// the end of an unrelated name doesn't make it a take.
TakesByClip FindTakes() {
    TakesByClip takes;
    const std::vector<std::string> files = Resources::List("sounds", ".wav");
    for (const std::string& file : files) {
        const std::string clip = std::filesystem::path(file).stem();
        const size_t end = clip.find_last_not_of("0123456789");
        const std::string first = end != clip.npos && clip[end] == '_' ? clip.substr(0, end) : std::string();
        if (std::ranges::find(files, "sounds/" + first + ".wav") != files.end())
            takes[first].push_back(clip);
    }
    return takes;
}

// Picks one of the recordings of a clip, such as "rabbit_move", "rabbit_move_2" or "rabbit_move_3", so
// that frequent sounds vary.
std::string_view RandomTakeOf(std::string_view clip) {
    // The files are listed once, at the first sound. Take 0 is the clip itself and take 1 the
    // first of the numbered ones, so with two of these, one of three is picked. The result may
    // point into the argument, which must outlive it.
    static const TakesByClip Takes = FindTakes();
    const auto further = Takes.find(clip);
    const int take = further == Takes.end() ? 0 : SharedRandom::Generator().Next(Count(further->second) + 1);
    return take == 0 ? clip : further->second[static_cast<size_t>(take - 1)];
}

float RandomPitch() {
    return SharedRandom::Between(0.9f, 1.1f);
}

} // namespace

void AudioSystem::OnCreate() {
    _environment = GetComponent<LevelEnvironment>();
    _subscriptions.push_back(_environment->onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    // The looping clips hold plain pointers that UpdateLoopingClip follows in each update, so a
    // removed entity has to leave them at once.
    _subscriptions.push_back(_environment->onEntityRemoved.Add([this](const LevelEntity& entity) {
        for (EntityAudioSource& source : _loopingClips)
            source.entities.erase(&entity);
    }));
    _subscriptions.push_back(_environment->onTimeScaleUpdated.Add(
        [this](float timeScale, float priorTimeScale) { UpdateTimeScale(timeScale, priorTimeScale); }));
}

void AudioSystem::OnDestroy() {
    // Comes first, so that no cue can start or queue anything during the cleanup. ResetSystem only
    // stops the one-off sounds, hence the loop for the others.
    _subscriptions.clear();
    ResetSystem();
    for (const EntityAudioSource& source : _loopingClips) {
        if (SoundOutput* output = SoundOutput::Current())
            output->Stop(source.voice);
    }
}

// One-off sounds are dropped while the level is being set up, but looping ones are accepted, as
// their entities go on making them afterwards.
void AudioSystem::OnCue(const Cue& cue) {
    if (cue.kind == Cue::Kind::LoopingSound)
        AddLoopingClip(*cue.entity, cue.name);
    else if (cue.kind == Cue::Kind::EndOfLoopingSound)
        RemoveLoopingClip(*cue.entity, cue.name);
    else if (cue.kind == Cue::Kind::Sound && _environment->IsSetUpComplete())
        QueueOneOffClip(*cue.entity, cue.name, cue.position);
}

// Plays the queued sounds only when the level has advanced, so a paused level is silent. A level in the builder never
// advances, so its sounds are played anyway.
void AudioSystem::FixedUpdate() {
    const int tick = _environment->gameplayTick;
    // A tick that runs backwards means that the level has started again or gone back, so sounds
    // from the time before are cut off.
    if (tick < _lastTick)
        ResetSystem();
    if (tick > 0 && (tick != _lastTick || _environment->isBuildMode))
        SyncedUpdate();
    _lastTick = tick;
}

void AudioSystem::SyncedUpdate() {
    if (!SoundOutput::Current())
        return;
    for (EntityAudioSource& source : _loopingClips)
        UpdateLoopingClip(source);
    // Forgets voices that have ended, otherwise the list would grow with each sound.
    std::erase_if(_oneOffs, [](SoundVoice voice) { return !SoundOutput::Current()->IsAlive(voice); });
    for (QueuedClip& queued : _queuedClips) {
        // The entry itself stays in the queue and only its contents are cleared, so a frequent
        // clip reuses its memory.
        PlayQueuedClip(queued);
        queued.entities.clear();
        queued.positions.clear();
    }
}

// Leaves the looping clips alone, because their entities may still be there. Clips that had lost
// their random pitch get it back.
void AudioSystem::ResetSystem() {
    if (SoundOutput* output = SoundOutput::Current()) {
        for (const SoundVoice voice : _oneOffs)
            output->Stop(voice);
    }
    _oneOffs.clear();
    for (QueuedClip& queued : _queuedClips)
        queued.hasRandomPitch = true;
}

// Needs a current output, which SyncedUpdate has checked. Starting, adjusting and stopping all
// happen here, depending on whether any entity is left and whether the voice is alive.
void AudioSystem::UpdateLoopingClip(EntityAudioSource& source) {
    SoundOutput& output = *SoundOutput::Current();
    _positions.clear();
    for (const LevelEntity* entity : source.entities)
        _positions.push_back(entity->WorldCenter());
    if (_positions.empty()) {
        output.Stop(source.voice);
        source.voice = {};
        return;
    }

    const auto [volume, pan] = AudioSourceDataAt(_positions);
    if (output.IsAlive(source.voice)) {
        output.SetVolume(source.voice, volume);
        output.SetPan(source.voice, pan);
    } else {
        // The pitch is set to the time scale only at the start. Later changes reach the voice
        // through UpdateTimeScale.
        source.voice = output.Play(
            source.clip, {.volume = volume, .pan = pan, .pitch = _environment->TimeScale(), .isLooping = true});
    }
}

void AudioSystem::PlayQueuedClip(const QueuedClip& queued) {
    SoundOutput& output = *SoundOutput::Current();
    if (IsMusicNote(queued.clip)) {
        // However many entities play the note, it sounds once. Its voice isn't kept in _oneOffs,
        // so changes of the time scale don't touch it.
        if (!queued.positions.empty())
            output.Play(queued.clip, {.group = SoundGroup::UI});
        return;
    }
    // Lowers the volume if several groups of entities play the clip at the same moment. Otherwise the beginning of a
    // level, when all entities land, would be far too loud.
    const size_t groupCount = (queued.positions.size() + BatchedOneOffGroupSize - 1) / BatchedOneOffGroupSize;
    // Four groups are played at half their volume each, since 1 / sqrt(4) = 0.5. With nothing
    // queued, the loop below doesn't run and the share isn't used.
    const float share = 1 / std::sqrt(static_cast<float>(groupCount));
    const float timeScale = _environment->TimeScale();
    std::span<const Vector2> left = queued.positions;
    while (!left.empty()) {
        const auto group = left.first(std::min(left.size(), BatchedOneOffGroupSize));
        left = left.subspan(group.size());
        const auto [volume, pan] = AudioSourceDataAt(group);
        const float pitch = queued.hasRandomPitch ? RandomPitch() : 1;
        _oneOffs.push_back(
            output.Play(RandomTakeOf(queued.clip), {.volume = volume * share, .pan = pan, .pitch = pitch * timeScale}));
    }
}

// Only notes the entity. The sound starts with the next SyncedUpdate.
void AudioSystem::AddLoopingClip(const LevelEntity& entity, std::string_view clip) {
    auto source = std::ranges::find(_loopingClips, clip, &EntityAudioSource::clip);
    if (source == _loopingClips.end())
        source = _loopingClips.insert(source, {.clip = std::string(clip), .entities = {}, .voice = {}});
    source->entities.insert(&entity);
}

void AudioSystem::RemoveLoopingClip(const LevelEntity& entity, std::string_view clip) {
    const auto source = std::ranges::find(_loopingClips, clip, &EntityAudioSource::clip);
    if (source == _loopingClips.end())
        return;
    source->entities.erase(&entity);
    // Stops the sound immediately, because there may be no further tick that would stop it.
    if (source->entities.empty() && SoundOutput::Current())
        SoundOutput::Current()->Stop(source->voice);
}

void AudioSystem::QueueOneOffClip(const LevelEntity& entity, std::string_view clip, Vector2 position,
                                  bool randomizePitch) {
    if (!SoundOutput::Current())
        return; // without an output, nothing is queued, because nothing would empty the queue

    auto queued = std::ranges::find(_queuedClips, clip, &QueuedClip::clip);
    if (queued == _queuedClips.end())
        queued = _queuedClips.insert(queued, {.clip = std::string(clip), .entities = {}, .positions = {}});
    // A single request for a fixed pitch is enough, and it holds for this clip until ResetSystem.
    queued->hasRandomPitch = queued->hasRandomPitch && randomizePitch;
    // An entity counts once per clip until the queue is played, and the position of its first
    // request is used.
    if (std::ranges::find(queued->entities, &entity) != queued->entities.end())
        return;
    queued->entities.push_back(&entity);
    queued->positions.push_back(position);
}

// Plays at once instead of waiting for the tick, and without merging. The voice is still
// remembered, so that it can be paused, slowed down or stopped with the others.
SoundVoice AudioSystem::PlayOneOffClip(std::string_view clip, Vector2 position, bool randomizePitch, float loudness) {
    SoundOutput* output = SoundOutput::Current();
    if (!output)
        return {};
    const SoundVoice voice = output->Play(clip, {.volume = loudness * VolumeAtPosition(position),
                                                 .pan = PanAtPosition(position),
                                                 .pitch = randomizePitch ? RandomPitch() : 1});
    _oneOffs.push_back(voice);
    return voice;
}

void AudioSystem::UpdateTimeScale(float timeScale, float priorTimeScale) {
    SoundOutput* output = SoundOutput::Current();
    if (!output)
        return;
    // Scaling by the ratio keeps the random part of the pitch: 1.1 at normal speed becomes 0.55 at
    // half speed. With 0 on either side the ratio would lose the pitch or divide by zero, so the
    // voice is paused or resumed instead.
    const auto update = [=](SoundVoice voice) {
        if (timeScale == 0 || priorTimeScale == 0)
            output->SetPaused(voice, timeScale == 0);
        else
            output->SetPitch(voice, output->Pitch(voice) * timeScale / priorTimeScale);
    };
    for (const EntityAudioSource& source : _loopingClips)
        update(source.voice);
    for (const SoundVoice voice : _oneOffs)
        update(voice);
}

// Sounds get quieter with the distance. Those farther away than the corners of the view can't be heard.
void AudioSystem::UpdateSoundDistanceLimits(Vector2 halfView) {
    // For a half view of 8 by 6, the corner is 10 away and the limit is 11, so a sound in the
    // corner still has a volume of 1 / 11.
    _maxDistanceForVolume = 1.1f * std::hypot(halfView.x, halfView.y);
    _maxXDiffForPan = halfView.x;
}

float AudioSystem::VolumeAtDistance(float distance) const {
    return std::clamp((_maxDistanceForVolume - distance) / _maxDistanceForVolume, 0.f, 1.f);
}

float AudioSystem::VolumeAtPosition(Vector2 position) const {
    return VolumeAtDistance(VectorExtensions::DistanceTo(position, listener));
}

float AudioSystem::PanAtPosition(Vector2 position) const {
    // With a half width of 8, a sound 4 tiles to the east has a pan of 0.5. The limit of 0.8 keeps
    // distant sounds from moving entirely to one side.
    return std::clamp((position.x - listener.x) / _maxXDiffForPan, -0.8f, 0.8f);
}

// The positions must not be empty, because the nearest one is read without a check. Volumes add up
// to at most 1: three sounds of 0.4 give 1, not 1.2. The pan comes from the nearest position
// alone.
AudioSystem::AudioSourceData AudioSystem::AudioSourceDataAt(std::span<const Vector2> positions) const {
    float volume = 0;
    for (const Vector2 position : positions)
        volume += VolumeAtPosition(position);
    // Of two positions that are equally near, takes the western one, because the order of the positions varies.
    const auto nearest = std::ranges::min_element(positions, {}, [this](Vector2 position) {
        // The pair compares the distance first and x only when the distances are equal.
        return std::pair(VectorExtensions::DistanceTo(position, listener), position.x);
    });
    return {std::min(volume, 1.f), PanAtPosition(*nearest)};
}

} // namespace warren
