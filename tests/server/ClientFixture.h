#pragma once

#include "TestClient.h"

#include "backend/HttpCache.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "engine/MainLoop.h"
#include "engine/TemporaryFolder.h"
#include "level/LocalBuilderItemManager.h"
#include "server/LocalBackend.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace warren {

// The game's clients of the backend, and a backend on the loopback device for them.
class ClientTest : public testing::Test {
protected:
    static constexpr auto Admin = "ada@example.org";

    static LocalBackend::Settings In(const TemporaryFolder& folder) {
        LocalBackend::Settings settings;
        settings.data.folder = folder.Path();
        settings.data.admins = {Admin};
        return settings;
    }

    ClientTest() {
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
        ServerContext::Instance() = {};
        ServerContext::Instance().url = backend->Url();
        HttpCache::Instance() = {};
        KingdomContext::Instance() = {};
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

    void LogInAsGuest() {
        raw.LogInAsGuest();
        ServerContext::Instance().deviceToken = raw.deviceToken;
        ServerContext::Instance().cookie = raw.cookie;
    }

    TemporaryFolder folder;
    std::unique_ptr<LocalBackend> backend = std::make_unique<LocalBackend>(In(folder));
    TestClient raw{backend->Port()};
    Scene scene;
    MainLoop loop{scene};
    SceneObject& server = scene.Create("server");
    ZBPRemoteReferenceDataManager& referenceData = server.AddComponent<ZBPRemoteReferenceDataManager>();
    ZBPRemoteLevelManager& levels = server.AddComponent<ZBPRemoteLevelManager>();
    RemoteKingdomManager& kingdoms = server.AddComponent<RemoteKingdomManager>();
    RemoteRealmManager& realms = server.AddComponent<RemoteRealmManager>();
    RemoteLevelPackManager& levelPacks = server.AddComponent<RemoteLevelPackManager>();
    KingdomContext& context = KingdomContext::Instance();
};

} // namespace warren
