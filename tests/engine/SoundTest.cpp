/*
 * Plays short sine tones through SoundOutput and judges the result by loudness, because exact
 * samples would depend on fades and mixing. The fixture writes the tones as WAV files into a
 * temporary folder and redirects Resources to it. With the Loopback target, a test alternates
 * Update, which advances the time, and Read, which fetches the mixed samples. After a change, many
 * tests let a tenth of a second pass before they measure. AudioWriter and ReadWav are also tested
 * directly, down to the bytes of the header.
 */
#include "AllocationCount.h"
#include "TemporaryFolder.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/sound/AudioWriter.h"
#include "engine/sound/SoundOutput.h"
#include "engine/sound/WavFile.h"

#include <cmath>
#include <gtest/gtest.h>

namespace warren {
namespace {

struct Loudness {
    float left = 0;
    float right = 0;
    // Neither value can be negative, so a sum of 0 means silence on both sides.
    float Sum() const { return left + right; }
};

// Provides test sounds of half a second, and an output that plays them into memory.
struct SoundTest : testing::Test {
    TemporaryFolder folder;

    SoundTest() {
        // The folder must exist before the tones are written, because AudioWriter reports an error
        // if the parent folder is missing.
        std::filesystem::create_directory(folder.Path() / "sounds");
        WriteTone("tone", 441, 1);
        WriteTone("other", 882, 1);
        WriteTone("music", 441, 2);
        Resources::Override(folder.Path());
    }
    // Ends the redirection while the folder still exists, since members are destroyed after this
    // body has run.
    ~SoundTest() override { Resources::Override({}); }

    void WriteTone(const std::string& name, float pitch, int channels) const {
        std::vector<float> samples;
        for (int i = 0; i < SoundOutput::Rate / 2; ++i) {
            const float value = 0.5f * std::sin(static_cast<float>(i) * pitch * 6.2831853f / SoundOutput::Rate);
            // Samples are interleaved, so a frame holds the same value once per channel.
            samples.insert(samples.end(), static_cast<size_t>(channels), value);
        }
        AudioWriter writer;
        writer.StartWriting(folder.Path() / "sounds" / (name + ".wav"), channels);
        writer.Write(samples);
        // EndWriting returns an error that converts to true, so false means success.
        ASSERT_FALSE(writer.EndWriting());
    }

    // Plays this many tenths of a second. Returns the loudness (root mean square) of the last tenth.
    static Loudness Listen(SoundOutput& output, int tenths = 1) {
        Loudness sum;
        // Room for a tenth of a second in stereo: Rate / 10 frames of two samples.
        std::vector<float> samples(2 * SoundOutput::Rate / 10);
        for (; tenths > 0; --tenths) {
            output.Update(0.1f);
            output.Read(samples);
        }
        // The buffer now holds just the last tenth, so fades and changes in earlier tenths do not
        // count.
        for (size_t i = 0; i < samples.size(); i += 2) {
            sum.left += samples[i] * samples[i];
            sum.right += samples[i + 1] * samples[i + 1];
        }
        // Half of the samples belong to each side, so the mean is taken over the number of frames.
        const float count = static_cast<float>(samples.size()) / 2;
        return {std::sqrt(sum.left / count), std::sqrt(sum.right / count)};
    }
};

TEST_F(SoundTest, WritesAndReadsWavFiles) {
    const auto file = folder.Path() / "clipped.wav";
    AudioWriter writer;
    writer.StartWriting(file);
    writer.Write(std::vector<float>{0, 0.5f, -0.5f, 1, -1, 1.5f, -7, 0});
    ASSERT_FALSE(writer.EndWriting());
    writer.Write(std::vector<float>{1, 1}); // must be ignored, because the recording has ended

    std::string bytes;
    ASSERT_FALSE(Files::Read(file, bytes));
    // The header takes 44 bytes, and the eight samples take two bytes each.
    EXPECT_EQ(bytes.size(), 44 + 16);
    // The size in the RIFF header leaves out the first 8 bytes of the file. It is little-endian,
    // so its low byte comes first and suffices for a size this small.
    EXPECT_EQ(bytes[4], 44 + 16 - 8);
    EXPECT_EQ(bytes[40], 16);

    const auto samples = ReadWav(file);
    ASSERT_TRUE(samples) << samples.Error();
    EXPECT_EQ(samples->channels, 2);
    EXPECT_EQ(samples->rate, 44100);
    // Samples are scaled by 32767 and cut towards zero: 0.5 becomes 16383.5 and then 16383. Values
    // beyond 1 or -1 are clamped, so -7 gives -32767 and does not wrap around.
    EXPECT_EQ(samples->values, (std::vector<int16_t>{0, 16383, -16383, 32767, -32767, 32767, -32767, 0}));
}

TEST_F(SoundTest, ReportsAFileThatCannotBeWritten) {
    AudioWriter writer;
    // Opening the file fails here, but the error is kept until EndWriting returns it.
    writer.StartWriting(folder.Path() / "missing" / "file.wav");
    EXPECT_TRUE(writer.EndWriting());
}

TEST_F(SoundTest, PansAndEnds) {
    SoundOutput output(SoundOutput::Target::Loopback);
    EXPECT_EQ(Listen(output).Sum(), 0);

    const SoundVoice left = output.Play("tone", {.pan = -0.8f});
    const Loudness heard = Listen(output);
    EXPECT_GT(heard.left, 3 * heard.right);
    output.SetPan(left, 0.8f);
    // Skips the tenth in which the pan changes, as it may hold sound from both sides.
    Listen(output);
    const Loudness moved = Listen(output);
    EXPECT_GT(moved.right, 3 * moved.left);
    EXPECT_TRUE(output.IsAlive(left));

    // Three tenths of the tone have been played since it started. Four more pass its end at five
    // tenths.
    Listen(output, 4);
    EXPECT_FALSE(output.IsAlive(left));
    EXPECT_EQ(Listen(output).Sum(), 0);
}

TEST_F(SoundTest, PausesLoopsAndStops) {
    SoundOutput output(SoundOutput::Target::Loopback);
    const SoundVoice loop = output.Play("tone", {.isLooping = true});
    // Two seconds are four times the length of the tone, so it can be heard just because it loops.
    EXPECT_GT(Listen(output, 20).Sum(), 0.1f);
    output.SetPaused(loop, true);
    Listen(output);
    EXPECT_EQ(Listen(output).Sum(), 0);
    EXPECT_TRUE(output.IsAlive(loop));
    output.SetPaused(loop, false);
    EXPECT_GT(Listen(output, 2).Sum(), 0.1f);
    output.Stop(loop);
    EXPECT_FALSE(output.IsAlive(loop));
    EXPECT_EQ(Listen(output, 2).Sum(), 0);
}

TEST_F(SoundTest, GroupsHaveTheirOwnVolume) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.SetVolume(SoundGroup::UI, 0);
    output.Play("tone", {.group = SoundGroup::UI, .isLooping = true});
    EXPECT_EQ(Listen(output).Sum(), 0);
    output.SetVolume(SoundGroup::UI, 1);
    EXPECT_GT(Listen(output, 2).Sum(), 0.1f);
}

TEST_F(SoundTest, ReplacesTheQuietestSoundThatDoesNotLoop) {
    SoundOutput output(SoundOutput::Target::Loopback);
    // This is the quietest sound of all, but looping must protect it from being replaced.
    const SoundVoice loop = output.Play("tone", {.volume = 0.001f, .isLooping = true});
    std::vector<SoundVoice> voices;
    // The loop above takes one voice, so counting from 1 fills the rest. Voice i is stored at i -
    // 1, which puts the two quieter sounds at voices[6] and voices[8].
    for (size_t i = 1; i < SoundOutput::VoiceCount; ++i)
        voices.push_back(output.Play("tone", {.volume = i == 7 || i == 9 ? 0.01f : 0.02f}));

    EXPECT_TRUE(output.Play("other"));
    EXPECT_TRUE(output.IsAlive(loop));
    // Both quiet sounds have the same volume, and the one that started earlier has to go first.
    EXPECT_FALSE(output.IsAlive(voices[6]));
    EXPECT_TRUE(output.IsAlive(voices[8]));
    output.SetVolume(voices[6], 1); // refers to a sound that was replaced, so it has no effect
    EXPECT_TRUE(output.Play("other"));
    EXPECT_FALSE(output.IsAlive(voices[8]));
}

TEST_F(SoundTest, MusicFadesIntoTheNext) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.PlayMusic("music");
    const float first = Listen(output).Sum();
    // The clip lasts half a second, so being loud after three seconds shows that music repeats
    // without being told to.
    const float full = Listen(output, 30).Sum();
    EXPECT_LT(first, 0.2f * full);
    output.PlayMusic("music");
    // Asking for the music that is already playing must not restart its fade, so the loudness
    // stays the same.
    EXPECT_NEAR(Listen(output).Sum(), full, 0.05f * full);
    output.PlayMusic("other");
    EXPECT_GT(Listen(output, 10).Sum(), 0.3f * full);
    output.PlayMusic("");
    EXPECT_EQ(Listen(output, 30).Sum(), 0);
}

TEST_F(SoundTest, MusicStartsInAFrameOfZeroLength) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.PlayMusic("music");
    // The first step of the fade gets no time at all. The music must still become audible in the
    // updates that follow.
    output.Update(0);
    EXPECT_GT(Listen(output, 30).Sum(), 0.1f);
}

TEST_F(SoundTest, MusicIsLoweredForAJingle) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.PlayMusic("music");
    const float full = Listen(output, 30).Sum();
    output.HushMusic(1);
    EXPECT_LT(Listen(output, 5).Sum(), 0.3f * full);
    // The music is lowered for a limited time and returns to full loudness by itself.
    EXPECT_NEAR(Listen(output, 30).Sum(), full, 0.05f * full);
    output.HushMusic(1);
    output.PlayMusic("other");
    EXPECT_GT(Listen(output, 30).Sum(), 0.5f * full) << "new music must not be lowered for an earlier jingle";
}

TEST_F(SoundTest, CanBeMuted) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.Play("tone", {.isLooping = true});
    output.SetMuted(true);
    Listen(output);
    EXPECT_EQ(Listen(output).Sum(), 0);
    output.SetMuted(false);
    // The loop went on while muted, so it is heard again without another Play.
    EXPECT_GT(Listen(output, 2).Sum(), 0.1f);
}

TEST_F(SoundTest, ReportsAMissingClipOnce) {
    int lines = 0;
    const Subscription listening = Console::OnLine().Add([&lines](Console::Severity, std::string_view) { ++lines; });
    SoundOutput output(SoundOutput::Target::Loopback);
    EXPECT_FALSE(output.Play("missing"));
    EXPECT_FALSE(output.Play("missing"));
    // Seen from the sounds folder, this path leads back to the existing tone, but the name must be
    // refused.
    EXPECT_FALSE(output.Play("../sounds/tone"));
    // Three calls failed, but the repeated name is reported once.
    EXPECT_EQ(lines, 2);
}

TEST_F(SoundTest, SoundsEndWithoutASoundCard) {
    ::setenv("ALSOFT_DRIVERS", "null", 1);
    // The variable must be set before this line, so that OpenAL Soft picks its null driver when
    // the output is created.
    SoundOutput output;
    const SoundVoice voice = output.Play("tone");
    output.Update(0.1f);
    EXPECT_TRUE(output.IsAlive(voice));
    // 40 frames of 0.016 seconds and the first 0.1 make 0.74 seconds, which is more than the
    // tone's half second. Nothing calls Read here, so Update alone must end the sound.
    for (int frame = 0; frame < 40; ++frame)
        output.Update(0.016f);
    EXPECT_FALSE(output.IsAlive(voice));
}

TEST_F(SoundTest, AllocatesNothingAfterTheFirstSound) {
    SoundOutput output(SoundOutput::Target::Loopback);
    output.Play("tone");
    // Counting starts after the first Play, which may allocate while it loads the clip.
    const size_t before = AllocationCount();
    for (int i = 0; i < 100; ++i)
        output.SetPitch(output.Play("tone"), 1.1f);
    output.Update(0.016f);
    EXPECT_EQ(AllocationCount(), before);
}

} // namespace
} // namespace warren
