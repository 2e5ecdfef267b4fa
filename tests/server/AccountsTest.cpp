#include "ClientFixture.h"
#include "client/EmailReader.h"

#include "server/Outbox.h"
#include "server/Secrets.h"

#include <algorithm>
#include <filesystem>
#include <future>

// The rules for accounts, their addresses and their passwords.
namespace warren {
namespace {

struct AccountsTest : ClientTest {
    static TestClient::Answer SignUp(TestClient& device, const std::string& email, const std::string& password) {
        return device.Send("POST", "/users/signup",
                           R"({"usernameDisplay":"Leon","password":")" + password + R"(","email":")" + email + "\"}");
    }

    static User LogIn(TestClient& device, const std::string& email, const std::string& password) {
        return device.LogIn(email, password).As<ZBPLoginResponse>().user;
    }

    std::string AskForNewPassword(TestClient& device, const std::string& email, const std::string& id) const {
        EXPECT_EQ(device.Send("POST", "/users/forgotPassword", R"({"email":")" + email + "\"}").status, 200);
        return PasswordOn(FollowEmailLink(folder.Path(), "password-" + id));
    }

    // Copies an e-mail, because the next one of its kind will replace it.
    void KeepLetter(const std::string& name, const std::string& keptAs) const {
        std::filesystem::copy_file(EmailFile(folder.Path(), name),
                                   Outbox::FolderIn(folder.Path()) / (keptAs + ".html"));
    }

    TestClient home{backend->Port(), "the computer at which he begins.."};
    TestClient school{backend->Port(), "a computer that he never used...."};
};

TEST_F(AccountsTest, AForgottenPasswordIsReplacedEvenForAnUnconfirmedAddress) {
    home.LogInAsGuest();
    const std::string id = SignUp(home, "leon@mail.example", "class password").As<User>().id;
    const std::string password = AskForNewPassword(school, " Leon@mail.example", id);
    EXPECT_EQ(LogIn(school, "leon@mail.example", password).id, id);
    EXPECT_EQ(home.Send("GET", "/users").status, 401) << "all other devices must be logged out";
    EXPECT_EQ(LogIn(home, "leon@mail.example", "class password").id, "");
}

// Another player has signed up with the administrator's address first.
TEST_F(AccountsTest, TheOwnerOfAnAddressCanTakeOverItsAccount) {
    home.LogInAsGuest();
    const std::string id = SignUp(home, Admin, "eve's password").As<User>().id;
    EXPECT_FALSE(LogIn(home, Admin, "eve's password").isAdmin);
    EXPECT_NE(FollowEmailLink(folder.Path(), "confirm-" + id, "correct horse").find("<form"), std::string::npos)
        << "the link must not confirm the account without its password";

    school.LogInAsGuest();
    const TestClient::Answer refused = SignUp(school, Admin, "correct horse");
    EXPECT_EQ(refused.status, 400);
    EXPECT_NE(refused.body.find("There is already an account"), std::string::npos) << refused.body;
    const User admin = LogIn(school, Admin, AskForNewPassword(school, Admin, id));
    EXPECT_EQ(admin.id, id);
    EXPECT_TRUE(admin.isAdmin);
    EXPECT_EQ(home.Send("GET", "/users").status, 401);
    EXPECT_EQ(LogIn(home, Admin, "eve's password").id, "");
}

// A player who has mistyped the address signs up again. A second account would lose what the first has won.
TEST_F(AccountsTest, AnAccountCantSignUpAgain) {
    home.LogInAsGuest();
    EXPECT_EQ(SignUp(home, "loen@mail.example", "class password").status, 200);
    EXPECT_EQ(SignUp(home, "leon@mail.example", "class password").status, 400);
}

TEST_F(AccountsTest, ANewAddressMustBeConfirmedWithThePassword) {
    home.LogInAsGuest();
    const std::string id = SignUp(home, "leon@mail.example", "class password").As<User>().id;
    const auto ask = [this](const std::string& email) {
        return home.Send("PUT", "/users/changeEmail", R"({"password":"class password","email":")" + email + "\"}")
            .status;
    };
    EXPECT_EQ(ask("mistyped@mail.example"), 200);
    KeepLetter("email-" + id, "mistyped");
    EXPECT_EQ(ask("lion@mail.example"), 200);
    EXPECT_NE(FollowEmailLink(folder.Path(), "mistyped", "class password").find("no longer works"), std::string::npos);
    EXPECT_NE(FollowEmailLink(folder.Path(), "email-" + id, "a reader's").find("<form"), std::string::npos);
    EXPECT_EQ(LogIn(school, "lion@mail.example", "class password").id, "");
    FollowEmailLink(folder.Path(), "email-" + id, "class password");
    EXPECT_EQ(LogIn(school, "lion@mail.example", "class password").id, id);
    EXPECT_EQ(LogIn(home, "leon@mail.example", "class password").email, "lion@mail.example")
        << "a device that stored the old address must still log in";

    EXPECT_EQ(ask("third@mail.example"), 200);
    home.Send("PUT", "/users/changePassword", R"({"password":"class password","newPassword":"battery staple"})");
    EXPECT_EQ(FollowEmailLink(folder.Path(), "email-" + id, "battery staple"), "")
        << "a new password must end all links";

    TestClient another(backend->Port(), "the device of another Leon.......");
    const std::string other = SignUp(another, "leon@mail.example", "another password").As<User>().id;
    EXPECT_EQ(LogIn(school, "leon@mail.example", "another password").id, other) << "the address is free again";
    EXPECT_EQ(ask("leon@mail.example"), 400);
}

// Until January 2027, a school class could sign up with its teacher's address.
TEST_F(AccountsTest, OldAccountsThatShareAnAddressStillWork) {
    constexpr auto Teachers = "teacher@school.example";
    std::vector<std::string> ids;
    Database data(folder.Path() / "backend.sqlite");
    for (const std::string name : {"ann", "ben"}) {
        home.LogInAsGuest();
        ids.push_back(SignUp(home, name + "@school.example", name + "'s password").As<User>().id);
        const std::string hash = Secrets::HashPassword(name + "'s password", "the salt of the address");
        data.Transaction([&] {
            data.Run("UPDATE users SET user = json_set(user, '$.email', ?), password = ? WHERE id = ?", Teachers, hash,
                     ids.back());
        });
    }
    EXPECT_EQ(LogIn(school, Teachers, "ann's password").id, ids[0]);
    EXPECT_EQ(LogIn(school, Teachers, "ben's password").id, ids[1]);
    const auto change = [this](const char* password) {
        const std::string json = R"({"password":"ben's password","newPassword":")" + std::string(password) + "\"}";
        return school.Send("PUT", "/users/changePassword", json).status;
    };
    EXPECT_EQ(change("ann's password"), 400) << "accounts that share an address must have different passwords";
    EXPECT_EQ(change("battery staple"), 200);
    for (const std::string& id : ids)
        EXPECT_EQ(LogIn(school, Teachers, AskForNewPassword(school, Teachers, id)).id, id);
    EXPECT_EQ(SignUp(raw, Teachers, "correct horse").status, 400);
}

// A pupil guesses passwords on one new device after another. Other pupils in the same network can still log in.
TEST_F(AccountsTest, WrongPasswordsOnlyBlockTheGuessedAccount) {
    const auto logIn = [this](const std::string& email, const std::string& password, const std::string& address = {}) {
        static std::atomic<int> devices = 0;
        TestClient device(backend->Port(), "a new device with the number " + std::to_string(++devices));
        if (!address.empty())
            device.MoveTo(address);
        return device.LogIn(email, password).status;
    };
    for (const char* email : {"classmate@mail.example", "teacher@mail.example"})
        raw.SignUp(email, folder.Path());
    // Sends many wrong passwords at the same time. Each must count before it is hashed, or all of them would be
    // allowed.
    std::vector<std::future<int>> guesses;
    for (int i = 0; i < 30; ++i)
        guesses.push_back(std::async(std::launch::async, logIn, "teacher@mail.example", "wrong horse", ""));
    const auto wrong = std::ranges::count(guesses, 400, &std::future<int>::get);
    EXPECT_GE(wrong, 10);
    EXPECT_LT(wrong, 30);
    EXPECT_EQ(logIn("classmate@mail.example", "correct horse"), 200);
    EXPECT_EQ(logIn("teacher@mail.example", "correct horse", "127.0.0.30"), 200)
        << "another network must not be blocked";
    EXPECT_EQ(raw.LogIn("teacher@mail.example", "correct horse").status, 200) << "a known device must not be blocked";

    int tries = 0;
    while (tries < 1000 && logIn("pupil" + std::to_string(tries) + "@mail.example", "class password") == 400)
        ++tries;
    EXPECT_GE(tries, 250) << "mistyped passwords in a school must not reach the limit";
    EXPECT_LT(tries, 1000) << "wrong passwords for all accounts together must be limited";
    EXPECT_EQ(raw.LogIn("teacher@mail.example", "correct horse").status, 200);

    const auto classmate = [&logIn] { return logIn("classmate@mail.example", "correct horse"); };
    for (int i = 0; i < 10; ++i)
        classmate();
    int status = 0;
    for (int wait = 0; status != 200 && wait < 30; ++wait) {
        std::this_thread::sleep_for(std::chrono::seconds(1));
        status = classmate();
    }
    EXPECT_EQ(status, 200) << "attempts that the network's limit refuses must not count for the account";
}

} // namespace
} // namespace warren
