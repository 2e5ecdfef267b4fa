// Tests the hints of a backend until it is stopped:
//
//     hinttester [-server URL] [-levelIdOverride ID | -replayIdOverride ID | -type author|player] [-timeScale N]
//
// or those that level files carry, once: hinttester LEVEL.json...
//
// WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD name an administrator of the backend.

#include "admin/unattended/HintTesterScene.h"
#include "engine/RecordFile.h"
#include "engine/SceneObject.h"

#include <cstdio>

namespace {

using namespace warren;

std::string FailureOf(const std::string& file) {
    const Result<Level> level = ReadRecord<Level>(file);
    if (!level)
        return level.Error();
    if (!level->validation || !level->validation->replay)
        return "There is no hint in it";
    return HintTest::Play(*level, *level->validation->replay).failure;
}

int TestFiles(const std::vector<std::string>& files) {
    int failures = 0;
    for (const std::string& file : files) {
        const std::string failure = FailureOf(file);
        failures += failure.empty() ? 0 : 1;
        std::printf("%s %s %s\n", failure.empty() ? "√" : "X", file.c_str(), failure.c_str());
    }
    std::printf("%zu hints, %d failed\n", files.size(), failures);
    return failures == 0 ? 0 : 1;
}

} // namespace

int main(int count, char** words) {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (!arguments.empty() && !arguments[0].starts_with("-"))
        return TestFiles(arguments);
    std::string server;
    for (size_t i = 0; i + 1 < arguments.size(); ++i) {
        if (arguments[i] == "-server")
            server = arguments[i + 1];
    }
    return UnattendedScene::Run(server, [&arguments](SceneObject& object) -> UnattendedScene& {
        auto& tester = object.AddComponent<HintTesterScene>();
        tester.ReadCommandLine(arguments);
        return tester;
    });
}
