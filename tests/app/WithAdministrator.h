/*
 * Gives a test fixture its own backend, in a temporary folder, that knows one administrator.
 * Play() starts the game against it and has to come first, since the other methods use clients of
 * the running app. SignUp() and LogInAsAdmin() then work on the current user, and BecomeAdmin()
 * does both in turn.
 */
#pragma once

#include "AppFixture.h"
#include "backend/records/User.h"
#include "client/EmailReader.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "server/LocalBackend.h"

#include <memory>
#include <string>

namespace warren {

// Adds a backend with an administrator to the tests of `Test`.
template<class Test> struct WithAdministrator : Test {
    static constexpr auto Admin = "ada@example.org";
    static constexpr auto Password = "correct horse";

    // Stands before the backend, so that the folder is removed only after the backend is gone.
    TemporaryFolder serverFolder;
    std::unique_ptr<LocalBackend> backend;

    WithAdministrator() {
        LocalBackend::Settings settings;
        settings.data.folder = serverFolder.Path();
        settings.data.admins = {Admin};
        backend = std::make_unique<LocalBackend>(std::move(settings));
    }
    // Closes the game while the backend still exists; the members are destroyed only after this
    // body.
    ~WithAdministrator() override { this->Close(); }

    void Play() {
        this->Start(backend->Url());
        ASSERT_TRUE(this->WaitUntil([this] { return this->CanPlay(); })) << this->Message();
    }

    // Creates an account, and follows the link in the confirmation e-mail.
    void SignUp(const std::string& email) {
        auto& users = this->app->template Client<RemoteUserManager>();
        CreateAccountRequest request;
        request.email = email;
        request.password = Password;
        request.usernameDisplay = "Ada";
        request.signUpAge = 30;
        ASSERT_TRUE(this->Await(users.CreateAccount(request, nullptr)).success);
        // Creating the account has made it the current user, whose id names the e-mail.
        FollowEmailLink(serverFolder.Path(), "confirm-" + User::Current().id);
    }
    void LogInAsAdmin() {
        auto& users = this->app->template Client<RemoteUserManager>();
        ASSERT_TRUE(this->Await(users.Login(Admin, Password, nullptr)).success);
        ASSERT_TRUE(User::Current().isAdmin);
    }
    void BecomeAdmin() {
        // A failed assertion in SignUp() returns only from there; this stops here, too.
        ASSERT_NO_FATAL_FAILURE(SignUp(Admin));
        LogInAsAdmin();
    }
};

} // namespace warren
