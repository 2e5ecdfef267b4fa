/*
 * Plays small levels into memory and checks what would be heard: side, loudness, number of voices,
 * pitch and silence. Entities ask for sounds through the audio system, which merges equal ones
 * into voices of the output. For each tick the fixture advances the simulation first, then the
 * audio system, then the output, and reads the mixed samples back. Tests that count voices look at
 * the output's handles instead of the samples. The last test needs no level and examines the sound
 * files themselves.
 */
#include "presentation/sound/AudioSystem.h"

#include "engine/Resources.h"
#include "engine/sound/WavFile.h"
#include "presentation/EntityDisplays.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/camera/ZBCamera.h"
#include "presentation/sound/AudioSystemExtensions.h"
#include "simulation/LevelFixture.h"

#include <cmath>
#include <regex>
#include <set>

namespace warren {
namespace {

// Plays the sounds of a level into a buffer.
struct AudioSystemTest : LevelFixture {
    SoundOutput output{SoundOutput::Target::Loopback};
    AudioSystem& audio = game.Environment().Owner().AddComponent<AudioSystem>();

    AudioSystemTest() {
        // Many expectations depend on these numbers: entities left of x = 5 are heard on the left,
        // and a horizontal distance of 6 is the unit of the pan.
        audio.listener = {5, 0.5f};
        audio.UpdateSoundDistanceLimits({6, 4});
    }

    // The sides are sums of squared samples, so they grow with the playing time and can be
    // compared only within the same stretch. The peak is the greatest absolute sample of both
    // sides.
    struct Heard {
        float left = 0;
        float right = 0;
        float peak = 0;
    };

    // Runs the level and its sound together for some ticks of 32 ms. The buffer holds exactly the
    // frames of one tick, with left and right samples alternating, so reading keeps pace with the
    // output.
    Heard Play(int ticks) {
        constexpr size_t FramesPerTick = SoundOutput::Rate * 32 / 1000;
        Heard heard;
        std::vector<float> samples(2 * FramesPerTick);
        for (; ticks > 0; --ticks) {
            Tick();
            audio.FixedUpdate();
            output.Update(0.032f);
            output.Read(samples);
            for (size_t i = 0; i < samples.size(); i += 2) {
                heard.left += samples[i] * samples[i];
                heard.right += samples[i + 1] * samples[i + 1];
                heard.peak = std::max({heard.peak, std::abs(samples[i]), std::abs(samples[i + 1])});
            }
        }
        return heard;
    }

    // Counts the voices that are playing. Correct only until a voice is reused.
    int VoiceCount() const {
        int count = 0;
        // The second number of a handle tells the uses of a voice apart, and 1 stands for the
        // first.
        for (uint32_t i = 0; i < SoundOutput::VoiceCount; ++i)
            count += output.IsAlive({i, 1});
        return count;
    }
};

TEST_F(AudioSystemTest, ASawOnTheLeftIsHeardOnTheLeft) {
    Build({"s.........R"}, {{'s', "saw_metal"}});
    const Heard heard = Play(40);
    EXPECT_GT(heard.left, 4 * heard.right);
    // Even a sound far to the left must not vanish from the right side, which is why the pan stops
    // short of 1.
    EXPECT_GT(heard.right, 0);
}

TEST_F(AudioSystemTest, LoudnessAndPanFollowTheView) {
    EXPECT_EQ(audio.VolumeAtPosition(audio.listener), 1);
    EXPECT_EQ(audio.VolumeAtDistance(100), 0);
    EXPECT_EQ(audio.PanAtPosition(audio.listener), 0);
    // The distance would give far more than 1, but the pan is limited to 0.8.
    EXPECT_EQ(audio.PanAtPosition({100, 0}), 0.8f);
    // The position is 3 to the left of the listener, and -3 / 6 = -0.5. The vertical distance
    // doesn't matter for the pan.
    EXPECT_FLOAT_EQ(audio.PanAtPosition({2, 3}), -0.5f);
}

TEST_F(AudioSystemTest, TheCameraIsTheListener) {
    Build({"......R"});
    SceneObject& object = game.GetScene().Create("Camera");
    auto media = Media::Load();
    ASSERT_TRUE(media) << media.Error();
    LevelView& view = object.AddComponent<LevelView>();
    view.Watch(game.Manager(), **media, EntityDisplays());
    ZBCamera& camera = object.AddComponent<ZBCamera>();
    // Passing the audio system lets the camera move the listener and adapt the distance limits to
    // its view.
    camera.Watch(view, &audio);
    camera.SetAspect(2);
    camera.JumpToTarget();
    camera.LateUpdate();
    const Vector2 middle = camera.GetView().center;
    EXPECT_EQ(audio.VolumeAtPosition(middle), 1);
    // Five tiles to the right give 0.5, so with this aspect the horizontal limit is 10 instead of
    // the 6 from the fixture.
    EXPECT_FLOAT_EQ(audio.PanAtPosition({middle.x + 5, middle.y}), 0.5f);
}

TEST_F(AudioSystemTest, SixEqualSoundsShareAVoice) {
    Build({".............R"});
    // Every entity asks twice for the same sound, but the repetition must not count. The 15 sounds
    // that remain need three voices at six sounds each, whereas 30 would need five.
    for (const LevelEntity* entity : game.Environment().AllEntities()) {
        AudioSystemExtensions::PlayOneOffSoundEffect(*entity, "explosion");
        AudioSystemExtensions::PlayOneOffSoundEffect(*entity, "explosion");
    }
    ASSERT_EQ(game.Environment().AllEntities().size(), 15); // 14 grounds and the rabbit
    audio.SyncedUpdate();
    EXPECT_EQ(VoiceCount(), 3);
    // The requests were used up by the first update, so a second one must not start them again.
    audio.SyncedUpdate();
    EXPECT_EQ(VoiceCount(), 3);
}

TEST_F(AudioSystemTest, ManyEqualSoundsAreNotTooLoud) {
    Build({std::string(59, '.') + "R"});
    // Queues the clip for the given number of entities and returns the peak of the next 20 ticks.
    // Different entities are needed because repeated requests of one entity are merged. All clips
    // are placed at the listener, so distance doesn't weaken them.
    const auto peakOf = [this](size_t count) {
        for (const LevelEntity* entity : game.Environment().AllEntities()) {
            if (count > 0)
                audio.QueueOneOffClip(*entity, "landing_heavy", audio.listener);
            // Stops at 0, because an unsigned count would otherwise wrap around and queue the clip
            // for the remaining entities.
            count -= std::min<size_t>(count, 1);
        }
        audio.SyncedUpdate();
        return Play(20).peak;
    };
    const float one = peakOf(1);
    // The level has 60 grounds and the rabbit, which is enough for 60 different entities.
    const float all = peakOf(60);
    EXPECT_GT(all, one);
    EXPECT_LT(all, 0.7f);
}

// The saws start their looping sound while the level is set up, so the reset at the beginning of the round mustn't stop
// the sound.
TEST_F(AudioSystemTest, LoopsShareAVoiceAndContinueAfterAReset) {
    Build({"s...R...t"}, {{'s', "saw_metal"}, {'t', "saw_metal"}});
    Play(1);
    // Two saws with the same loop need only one voice.
    EXPECT_EQ(VoiceCount(), 1);
    game.Manager().ResetEnvironment({.randomSeed = 1});
    EXPECT_GT(Play(20).left, 0);

    // Without the left saw, the shared voice must go on for the other one, which stands to the
    // right of the listener.
    game.Environment().RemoveEntity(*Entity("s"));
    EXPECT_GT(Play(20).right, 0);
    game.Environment().RemoveEntity(*Entity("t"));
    // Gives the sound time to fade out before silence is expected.
    Play(20);
    EXPECT_EQ(Play(5).peak, 0);
}

TEST_F(AudioSystemTest, SoundsEndWithTheLevel) {
    Build({"s..R"}, {{'s', "saw_metal"}});
    Play(5);
    AudioSystemExtensions::PlayOneOffSoundEffect(*Entity("R"), "explosion");
    Play(1);
    // One voice is the loop of the saw, the other the explosion.
    EXPECT_EQ(VoiceCount(), 2);
    game.GetScene().DestroyImmediately(audio);
    // The audio system is gone, so Play must not be called any more, because it would use the
    // dangling reference. Only the output is advanced, which lets the voices end.
    for (int frame = 0; frame < 10; ++frame)
        output.Update(0.032f);
    EXPECT_EQ(VoiceCount(), 0);
}

TEST_F(AudioSystemTest, BlockedMovingGroundIsSilent) {
    // In the first row the ground can move east over the two empty tiles. In the second row the
    // ground at the end blocks both moving ones.
    for (const auto& [row, isHeard] : {std::pair{"R.m  ", true}, std::pair{"R.mm.", false}}) {
        Build({row}, {{'m', "ground"}}, [this](LevelDefinition&) {
            for (const char* id : {"m", "mA"}) {
                // The first row has no second moving ground, so nothing is found for "mA".
                if (const TileObjectPtr ground = Object(id))
                    ground->positionalMovement.emplace(Coordinate(2, 0));
            }
        });
        // Something is heard at first in both cases, so only the following 100 ticks show whether
        // the ground keeps making a sound.
        EXPECT_GT(Play(100).peak, 0) << row;
        EXPECT_EQ(Play(100).peak > 0, isHeard) << row;
    }
}

TEST_F(AudioSystemTest, SoundsFollowTheTimeScale) {
    Build({"R"});
    Play(20);
    const SoundVoice voice = audio.PlayOneOffClip("level_win", {}, false);
    // Two ticks per step are the normal speed, so one tick halves the pitch.
    game.Environment().SetSyncedDeltaTicks(1);
    EXPECT_EQ(output.Pitch(voice), 0.5f);
    game.Manager().Pause();
    // These ticks let the sound die down before silence is measured.
    Play(2);
    EXPECT_EQ(Play(5).peak, 0);
    game.Manager().Resume();
    // Resuming must bring back the slowed pitch from before the pause, not the normal one.
    EXPECT_EQ(output.Pitch(voice), 0.5f);
    game.Environment().SetSyncedDeltaTicks(2);
    EXPECT_EQ(output.Pitch(voice), 1);
    EXPECT_GT(Play(5).peak, 0);

    // Unlike the loops of the saws, a single clip must not continue into the next round.
    game.Manager().ResetEnvironment({.randomSeed = 1});
    audio.FixedUpdate();
    EXPECT_FALSE(output.IsAlive(voice));
}

TEST_F(AudioSystemTest, ManyDifferentSoundsAreNotClipped) {
    Build({"s.t.R.u.v"}, {{'s', "saw_metal"}, {'t', "saw_metal"}, {'u', "saw_metal"}, {'v', "bomb"}});
    output.PlayMusic("music_forest");
    Play(60);
    float peak = 0;
    const char* clips[] = {"explosion", "saw_hit", "splash_water", "rabbit_move", "gold_pickup", "crate_move"};
    for (int tick = 0; tick < 30; ++tick) {
        // The six clips start anew in each of the 30 ticks, on top of the music and the looping
        // sounds, to drive the mix into the limiter.
        for (const char* clip : clips)
            AudioSystemExtensions::PlayOneOffSoundEffect(*Entity("R"), clip);
        peak = std::max(peak, Play(1).peak);
    }
    // Without a lower bound, silence would pass the test as well.
    EXPECT_GT(peak, 0.3f);
    EXPECT_LE(peak, 1.001f); // the limiter reduces louder sounds to this, because the device would cut them off
}

TEST_F(AudioSystemTest, CollisionsAndFireMakeSounds) {
    Build({"#Rp"}, {{'p', "element_pit_fire"}});
    std::multiset<std::string> told;
    // Counts names of cues instead of listening, because a multiset also shows a sound that is
    // told twice. The subscription is held in a variable so that it lasts until the end of the
    // test.
    const Subscription cues = game.Environment().onCue.Add([&told](const Cue& cue) { told.emplace(cue.name); });
    Play(20);
    EXPECT_EQ(told.count("fire_start"), 0u) << "a pit that burns from the start must not sound like a new fire";
    // The wall is to the west, so the rabbit bumps into it and stays next to the pit.
    ASSERT_TRUE(game.Move(Direction::West));
    Play(20);
    EXPECT_EQ(told.count("rabbit_bump"), 1u);
    ASSERT_TRUE(game.Move(Direction::East));
    Play(60);
    EXPECT_EQ(told.count("fire_start"), 1u);
    EXPECT_EQ(told.count("fire_destroy"), 1u);
    EXPECT_EQ(told.count("rabbit_destroy"), 1u);
}

// Every sound that a template or the code names must exist, be neither silent nor too loud, and begin
// and end without a click.
TEST(SoundContentTest, EveryNamedSoundIsThere) {
    // These names are listed by hand; the others are collected from the entity templates below.
    std::set<std::string> names = {"freeze_move",   "landing_heavy", "success",        "reward_open",  "slip",
                                   "portal_exit",   "ui_click",      "ui_open",        "level_win",    "level_lose",
                                   "note_c",        "note_b",        "collision_wood", "music_forest", "music_hell",
                                   "music_snow",    "fire_start",    "fire_loop",      "fire_end",     "fire_destroy",
                                   "ice_start",     "ice_end",       "charm_start",    "poison_start", "poison_loop",
                                   "poison_destroy"};
    // Matches settings whose key ends in "Sound" and captures the value: "moveSound": "crate_move"
    // would give crate_move. An empty value doesn't match and is skipped.
    const std::regex setting(R"re("\w*Sound": *"(\w+)")re");
    for (const std::string& file : Resources::List("entities", ".json")) {
        std::string text;
        ASSERT_FALSE(Resources::Read(file, text));
        for (std::sregex_iterator found(text.begin(), text.end(), setting), end; found != end; ++found)
            names.insert((*found)[1]);
    }
    // Only 26 names are listed above, so this fails if the templates aren't found or the pattern
    // no longer fits them.
    ASSERT_GT(names.size(), 50u);
    for (const std::string& name : names) {
        const auto samples = ReadWav(*Resources::PathOf("sounds/" + name + ".wav"));
        ASSERT_TRUE(samples) << samples.Error();
        const auto [least, greatest] = std::ranges::minmax(samples->values);
        EXPECT_GT(greatest, 300) << name;
        // The lowest sample is negated, so that the peak covers both directions of the wave.
        EXPECT_LT(std::max<int>(greatest, -least), 30000) << name;
        // The exceptions may begin and end in the middle of a wave. For the other sounds, a jump
        // from or to silence would be audible.
        if (!name.ends_with("_idle") && !name.ends_with("_loop") && !name.starts_with("music_") && name != "slip" &&
            name != "ground_move" && name != "bomb_fuse") {
            EXPECT_LT(std::abs(samples->values.front()), 200) << name;
            EXPECT_LT(std::abs(samples->values.back()), 30) << name;
        }
    }
}

} // namespace
} // namespace warren
