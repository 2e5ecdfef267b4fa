/*
 * Prepares what a program without a window needs, then runs frames until the component that `make`
 * has added sets its exit code. The order in `Run` matters: the data folder is replaced before the
 * device is loaded, and the account is filled in before the first frame, in time for `Login`.
 */
#include "admin/unattended/UnattendedScene.h"

#include "backend/ServerContext.h"
#include "backend/Worker.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserDevice.h"
#include "engine/Console.h"
#include "engine/DataFolder.h"
#include "engine/MainLoop.h"
#include "engine/text/Terms.h"
#include "level/LocalBuilderItemManager.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <thread>

namespace warren {

namespace {

// A variable that isn't set counts as an empty one.
std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

void RunFrames(Scene& scene, const UnattendedScene& work) {
    using Clock = std::chrono::steady_clock;
    constexpr auto Pause = std::chrono::milliseconds(2);
    MainLoop loop(scene);
    for (auto before = Clock::now(); !work.exitCode;) {
        // Keeps the loop from occupying a processor core while it waits for answers.
        std::this_thread::sleep_for(Pause);
        const auto now = Clock::now();
        // `exchange` returns the time of the previous frame and stores this one, so the frame gets
        // the real seconds since then, at least 0.002.
        loop.RunFrame(std::chrono::duration<float>(now - std::exchange(before, now)).count());
    }
}

} // namespace

// Derived classes that override this have to call it, because `Login` uses the component.
void UnattendedScene::OnCreate() {
    Owner().AddComponent<RemoteUserManager>();
}

int UnattendedScene::Run(const std::string& serverUrl,
                         const std::function<UnattendedScene&(SceneObject& object)>& make) {
    const std::string email = Setting("WARREN_TEST_EMAIL");
    const std::string password = Setting("WARREN_TEST_PASSWORD");
    if (email.empty() || password.empty())
        throw std::invalid_argument("WARREN_TEST_EMAIL and WARREN_TEST_PASSWORD aren't set");

    // Uses a folder of its own, so that the player on this machine stays logged in.
    DataFolder::Override(DataFolder::Path() / "unattended");
    const Result<Terms> terms = Terms::Load();
    // The shipped items are loaded only if the terms were, so the first failure is the one
    // reported.
    const std::optional<Failure> failure = terms ? LocalBuilderItemManager::LoadShipped() : Failure{terms.Error()};
    if (failure) {
        Console::Write(Console::Severity::Error, failure->message);
        return EXIT_FAILURE;
    }
    // Points to a local variable, which lasts as long as `Run`.
    ServerContext::Instance().terms = &*terms;
    if (!serverUrl.empty())
        ServerContext::Instance().Join(serverUrl);
    UserDevice::LoadUserDevice({});
    Scene scene;
    UnattendedScene& work = make(scene.Create("unattended"));
    work.testUserEmail = email;
    work.testUserPassword = password;
    RunFrames(scene, work);
    Worker::Instance().Finish();
    // Has a value here, because `RunFrames` returns only then.
    return *work.exitCode;
}

Task<std::optional<RequestFailureInfo>> UnattendedScene::Login() {
    const auto result = co_await GetComponent<RemoteUserManager>()->Login(testUserEmail, testUserPassword, this);
    co_return result.failure;
}

std::string UnattendedScene::MessageOf(const RequestFailureInfo& failure) {
    return failure.error ? failure.error->message : "HTTP " + std::to_string(failure.statusCode);
}

} // namespace warren
