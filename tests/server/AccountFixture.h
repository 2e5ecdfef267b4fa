#pragma once

#include "ClientFixture.h"
#include "client/EmailReader.h"

#include "backend/Credential.h"
#include "backend/accounts/ForgetPlayer.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/UserAppSession.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"

#include <string>

namespace warren {

// A device with its files, and the account client of its player.
struct AccountTest : ClientTest {
    RemoteUserManager* users = nullptr;

    AccountTest() {
        DataFolder::Override(folder.Path() / "device");
        StartProgram();
    }
    ~AccountTest() override {
        ForgetPlayer();
        DataFolder::Override({});
    }

    // Restarts the program, which then only knows what is in its files.
    void StartProgram() {
        ForgetPlayer();
        ServerContext::Instance().url = backend->Url();
        UserDevice::LoadUserDevice({});
        users = &scene.Create("users").AddComponent<RemoteUserManager>();
    }

    // A guest creates an account, but hasn't confirmed its address yet.
    User BeginAccount(const std::string& email) {
        Get(users->LoginAsGuest(nullptr));
        CreateAccountRequest request;
        request.email = email;
        request.password = "correct horse";
        request.usernameDisplay = "Ada";
        request.signUpAge = 30;
        return Get(users->CreateAccount(request, nullptr));
    }

    // Creates an account, and confirms its address by the link in the e-mail.
    User SignUp(const std::string& email) {
        const User user = BeginAccount(email);
        FollowEmailLink(folder.Path(), "confirm-" + user.id);
        return user;
    }

    // Continues as another player, on another device.
    void BecomeAnother() {
        ForgetPlayer();
        ServerContext::Instance().url = backend->Url();
        UserDevice::Current().token = StringExtensions::RandomAlphaNumericString(32);
        ServerContext::Instance().deviceToken = UserDevice::Current().token;
        Get(users->LoginAsGuest(nullptr));
    }
};

} // namespace warren
