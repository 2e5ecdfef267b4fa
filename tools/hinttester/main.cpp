// Tests the hints stored on a backend, or in level files.

#include "admin/unattended/HintTesterScene.h"
#include "core/CommandLine.h"
#include "engine/Console.h"
#include "engine/RecordFile.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <stdexcept>

namespace {

using namespace warren;

constexpr const char* Usage =
    "usage: hinttester [--server URL] [-levelIdOverride ID | -replayIdOverride ID | -type author|player] [-timeScale "
    "N]\n"
    "       hinttester LEVEL.json...\n"
    "The first tests the hints of a server until it is stopped, or the one replay. WARREN_TEST_EMAIL and\n"
    "WARREN_TEST_PASSWORD name an administrator of it. The second tests those in the files.";

// Returns an empty string when the hint passes, which TestFiles counts as success. A file that
// can't be read gives the error of ReadRecord, and a level without a stored replay counts as
// failed too, since there is nothing to play.
std::string FailureOf(const std::string& file) {
    const Result<Level> level = ReadRecord<Level>(file);
    if (!level)
        return level.Error();
    if (!level->validation || !level->validation->replay)
        return "There is no hint in it";
    return HintTest::Play(*level, *level->validation->replay).failure;
}

// One bad file doesn't end the run: each gets its own line, and the result is 1 if at least one
// failed. With three files of which one fails, the last line is "3 hints, 1 failed".
int TestFiles(const std::vector<std::string>& files) {
    int failures = 0;
    for (const std::string& file : files) {
        const std::string failure = FailureOf(file);
        failures += failure.empty() ? 0 : 1;
        std::printf("%s %s %s\n", failure.empty() ? "√" : "X", file.c_str(),
                    Console::ReplaceControlCharacters(failure).c_str());
    }
    std::printf("%zu hints, %d failed\n", files.size(), failures);
    return failures == 0 ? 0 : 1;
}

// Checks the options that HintTesterScene reads itself.
void CheckFlags(const std::vector<std::string>& words) {
    // Options and values alternate, so steps of two look at the options alone: in `-type author
    // -timeScale 4`, the words at 0 and 2 are checked, and the values at 1 and 3 are skipped.
    constexpr std::array<std::string_view, 4> Flags = {"-levelIdOverride", "-replayIdOverride", "-type", "-timeScale"};
    for (size_t i = 0; i < words.size(); i += 2) {
        if (std::ranges::find(Flags, words[i]) == Flags.end())
            throw std::invalid_argument("there is no option " + words[i]);
    }
}

// Takes out --server first, so that the first word left decides: without a leading dash it is a
// level file, and no server is used.
int Test(CommandLine line) {
    const std::string server = line.Take("--server");
    const std::vector<std::string> words = line.TakeRest();
    if (!words.empty() && !words[0].starts_with("-"))
        return TestFiles(words);
    CheckFlags(words);
    return UnattendedScene::Run(server, [&words](SceneObject& object) -> UnattendedScene& {
        auto& tester = object.AddComponent<HintTesterScene>();
        tester.ReadCommandLine(words);
        return tester;
    });
}

} // namespace

int main(int count, char** words) {
    return RunProgram(Usage, count, words, Test);
}
