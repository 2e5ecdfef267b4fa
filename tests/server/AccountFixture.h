#pragma once

#include "TestClient.h"

#include "backend/Credential.h"
#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/UserAppSession.h"
#include "engine/DataFolder.h"
#include "engine/MainLoop.h"
#include "engine/TemporaryFolder.h"
#include "level/LocalBuilderItemManager.h"
#include "server/LocalBackend.h"

#include <chrono>
#include <gtest/gtest.h>
#include <memory>
#include <stdexcept>
#include <thread>

namespace warren {

// A device with its files, the clients of its player, and a backend on the loopback device.
struct AccountTest : testing::Test {
    TemporaryFolder folder;
    std::unique_ptr<LocalBackend> backend = std::make_unique<LocalBackend>(
        LocalBackend::Settings{.data = {.folder = folder.Path() / "backend", .admins = {"ada@example.org"}}});
    Scene scene;
    MainLoop loop{scene};
    SceneObject& server = scene.Create("server");
    RemoteUserManager* users = nullptr;

    AccountTest() {
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
        DataFolder::Override(folder.Path() / "device");
        HttpCache::Instance() = {};
        StartProgram();
    }
    ~AccountTest() override {
        ForgetPlayer();
        DataFolder::Override({});
    }

    static void ForgetPlayer() {
        ServerContext::Instance() = {};
        Credential::CachedCredential().reset();
        UserDevice::Current() = {};
        User::Current() = {};
        UserData::Current() = {};
        ZBPUserAppData::Current() = {};
        UserAppSession::Current().reset();
    }

    // As after a restart: only the files are left.
    void StartProgram() {
        ForgetPlayer();
        ServerContext::Instance().url = backend->Url();
        UserDevice::LoadUserDevice({});
        users = &scene.Create("users").AddComponent<RemoteUserManager>();
    }

    // Frames go by until the answer is there.
    template<class T> T Await(const Task<T>& task) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!task.IsDone() && std::chrono::steady_clock::now() < end) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        if (!task.IsDone())
            throw std::runtime_error("no answer came");
        return task.Result();
    }

    // The answer's record; a refusal fails the test.
    template<class M> M Get(const Task<RequestResult<M>>& task) {
        const RequestResult<M> result = Await(task);
        if (result.success)
            return result.success->responseObject;
        throw std::runtime_error(result.failure && result.failure->error ? result.failure->error->message : "failed");
    }

    // A guest who becomes an account.
    User SignUp(const std::string& email) {
        Get(users->LoginAsGuest(nullptr));
        CreateAccountRequest request;
        request.email = email;
        request.password = "correct horse";
        request.usernameDisplay = "Ada";
        request.signUpAge = 30;
        return Get(users->CreateAccount(request, nullptr));
    }
};

} // namespace warren
