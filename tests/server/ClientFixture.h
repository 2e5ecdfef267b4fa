#pragma once

#include "Await.h"
#include "client/TestClient.h"

#include "backend/HttpCache.h"
#include "backend/RequestResult.h"
#include "backend/ServerContext.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "engine/TemporaryFolder.h"
#include "level/LocalBuilderItemManager.h"
#include "server/Database.h"
#include "server/LocalBackend.h"

#include <gtest/gtest.h>

namespace warren {

// A program with an empty scene, and a backend on the loopback device for it.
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
    }

    // Deletes the players that ship with the game, and their levels. Only the players of the test remain.
    void RemoveShippedPlayers() const {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&data] { data.Run("DELETE FROM users WHERE password IS NULL AND deviceToken IS NULL"); });
    }

    template<class T> T Await(const Task<T>& task) { return warren::Await(loop, task); }

    // Returns the record in the response. Fails the test if the request was refused.
    template<class M> M Get(const Task<RequestResult<M>>& task) {
        const RequestResult<M> result = Await(task);
        if (result.success)
            return result.success->responseObject;
        throw std::runtime_error(result.failure && result.failure->error ? result.failure->error->message : "failed");
    }

    TemporaryFolder folder;
    std::unique_ptr<LocalBackend> backend = std::make_unique<LocalBackend>(In(folder));
    TestClient raw{backend->Port()};
    Scene scene;
    MainLoop loop{scene};
    SceneObject& server = scene.Create("server");
    ZBPRemoteReferenceDataManager& referenceData = server.AddComponent<ZBPRemoteReferenceDataManager>();
};

} // namespace warren
