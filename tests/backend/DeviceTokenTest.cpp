/*
 * Plays repeated program starts of one guest against a scripted login server, to check that the
 * guest comes back whatever new token the server sends. The server keeps its guests in a map keyed
 * by the Device-Token header, so a login with another token shows up as another guest id. Each
 * start forgets the player, loads the device record again and logs in, with the data folder
 * pointing at a temporary folder.
 */
#include "ScriptedBackend.h"

#include "backend/accounts/ForgetPlayer.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserDevice.h"
#include "engine/DataFolder.h"
#include "engine/RecordJson.h"
#include "engine/TemporaryFolder.h"

#include <map>
#include <mutex>

namespace warren {
namespace {

// A test backend that identifies guests by their device token, and creates a new guest for each unknown one.
struct DeviceTokenTest : ScriptedBackendTest {
    TemporaryFolder folder;
    std::mutex mutex;
    std::map<std::string, ZBPLoginResponse> guests;
    std::string newToken; // sent with the next response

    DeviceTokenTest() {
        DataFolder::Override(folder.Path());
        server.handlers.Post("/users/login/v2/guest", [this](const auto& request, auto& response) {
            const std::lock_guard lock(mutex);
            ZBPLoginResponse& guest = guests[request.get_header_value("Device-Token")];
            // The lookup above has already created the entry, so size() counts the new guest too:
            // the first one becomes "guest 1".
            if (guest.user.id.empty())
                guest.user.id = "guest " + std::to_string(guests.size());
            ++guest.userAppData.sessionCount;
            // The exchange empties newToken, so a token is offered in a single response and the
            // next login gets none.
            guest.updatedToken = std::exchange(newToken, {});
            response.set_content(ToJson(guest), "application/json");
        });
        StartServer();
    }
    ~DeviceTokenTest() override {
        ForgetPlayer();
        DataFolder::Override({});
    }

    std::string StartProgram() {
        // The address is carried across ForgetPlayer, since the next login must reach the same
        // test server.
        const std::string url = ServerContext::Instance().url;
        ForgetPlayer();
        ServerContext::Instance().url = url;
        UserDevice::LoadUserDevice({});
        auto& users = scene.Create("users").AddComponent<RemoteUserManager>();
        const auto login = Await(users.AutoLogin());
        return login.success ? login.success->responseObject.user.id : "nobody";
    }
};

TEST_F(DeviceTokenTest, AnInvalidNewTokenDoesntLockOutAGuest) {
    const std::string guest = StartProgram();
    const std::string token = UserDevice::Current().token;
    for (const char* strange : {"a-token-that-the-backend-never-made", "no\r\nheader", "\u00e4"}) {
        newToken = strange;
        // This start receives the strange token; the next one has to cope with having received it.
        EXPECT_EQ(StartProgram(), guest);
        EXPECT_EQ(StartProgram(), guest) << strange;
        EXPECT_EQ(UserDevice::Current().token, token);
    }
}

TEST_F(DeviceTokenTest, ANewTokenReplacesTheOldOneOnceItWorks) {
    const std::string guest = StartProgram();
    newToken = "the-new-token-of-this-very-device";
    StartProgram();
    // Plays the backend's switch to the new token. The guest moves to the new key and the old key
    // is dropped, so a login with the earlier token would now create another guest.
    guests[UserDevice::Current().token] = guests[UserDevice::Current().earlierToken];
    guests.erase(UserDevice::Current().earlierToken);
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(StartProgram(), guest);
    EXPECT_EQ(UserDevice::Current().token, "the-new-token-of-this-very-device");
    EXPECT_EQ(UserDevice::Current().earlierToken, "");
}

} // namespace
} // namespace warren
