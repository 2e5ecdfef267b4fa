#include "ClientFixture.h"
#include "client/LetterReader.h"

#include "engine/Files.h"
#include "server/Mailbox.h"
#include "server/Secrets.h"

#include <filesystem>

// Letters are passed on by hand and take days. Until then anybody can sign up with any address, and mistype his own.
namespace warren {
namespace {

struct AddressTest : ClientTest {
    static TestClient::Answer SignUp(TestClient& device, const std::string& email, const std::string& password,
                                     const std::string& name = "Leon") {
        return device.Send("POST", "/users/signup",
                           R"({"usernameDisplay":")" + name + R"(","password":")" + password + R"(","email":")" +
                               email + "\"}");
    }

    static std::string WhoGetsIn(TestClient& device, const std::string& email, const std::string& password) {
        return device.LogIn(email, password).As<ZBPLoginResponse>().user.id;
    }
};

TEST_F(AddressTest, WhoeverCorrectsHisIsKnownByTheNewOneAlone) {
    TestClient home(backend->Port(), "the computer at which he begins..");
    TestClient school(backend->Port(), "a computer of his school.........");
    home.LogInAsGuest();
    const std::string id = SignUp(home, "loen@mail.example", "class password").As<User>().id;
    const std::filesystem::path passedOn = Mailbox::FolderIn(folder.Path()) / "passed on.html";
    std::filesystem::copy_file(LetterFile(folder.Path(), "confirm-" + id), passedOn);
    EXPECT_EQ(SignUp(home, "leon@mail.example", "another password").status, 400) << "somebody else may sit there";
    EXPECT_EQ(SignUp(home, "leon@mail.example", "class password").As<User>().id, id);
    EXPECT_EQ(WhoGetsIn(school, "leon@mail.example", "class password"), id);
    EXPECT_EQ(WhoGetsIn(school, "loen@mail.example", "class password"), "");
    EXPECT_NE(FollowLetter(folder.Path(), "passed on", "class password").find("no longer works"), std::string::npos);
    EXPECT_NE(FollowLetter(folder.Path(), "confirm-" + id, "class password").find("Welcome!"), std::string::npos);
    EXPECT_EQ(WhoGetsIn(school, "leon@mail.example", "class password"), id);
    EXPECT_EQ(SignUp(home, "leon@mail.example", "his brother's").status, 400) << "it is his alone";
}

// A teacher has prepared them with one password, and corrects them one after the other.
TEST_F(AddressTest, AListThatIsALineOffCanBeCorrected) {
    constexpr int Pupils = 3;
    constexpr const char* Password = "class password";
    const auto address = [](int number) { return "pupil" + std::to_string(number) + "@school.example"; };
    const auto signUp = [&](int pupil, int number) {
        return SignUp(raw, address(number), Password, "Pupil " + std::to_string(pupil)).As<User>().id;
    };
    std::vector<std::string> ids;
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        raw.LogInAsGuest();
        ids.push_back(signUp(pupil, pupil + 1));
        raw.Send("GET", "/users/logout");
    }
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        EXPECT_EQ(WhoGetsIn(raw, address(pupil + 1), Password), ids[pupil]);
        EXPECT_EQ(signUp(pupil, pupil), ids[pupil]);
        raw.Send("GET", "/users/logout");
    }
    for (int pupil = 0; pupil < Pupils; ++pupil)
        EXPECT_EQ(WhoGetsIn(raw, address(pupil), Password), ids[pupil]);
}

// He plays at school, and asks at home.
TEST_F(AddressTest, AForgottenPasswordIsReplacedAlsoWhenTheAddressWasNeverConfirmed) {
    TestClient school(backend->Port(), "the computer at which he begins..");
    TestClient home(backend->Port(), "a computer that he never used....");
    school.LogInAsGuest();
    const std::string id = SignUp(school, "leon@mail.example", "class password").As<User>().id;
    home.LogInAsGuest();
    EXPECT_EQ(home.Send("POST", "/users/forgotPassword", R"({"email":" Leon@mail.example"})").status, 200);
    const std::string password = PasswordOn(FollowLetter(folder.Path(), "password-" + id));
    EXPECT_EQ(WhoGetsIn(home, "leon@mail.example", password), id);
    EXPECT_EQ(WhoGetsIn(school, "leon@mail.example", "class password"), "");
}

TEST_F(AddressTest, AnAccountWithASaltOfItsOwnIsKnownByItsPassword) {
    const std::string id = raw.SignUp("ada@mail.example", folder.Path());
    Database(folder.Path() / "backend.sqlite")
        .Run("UPDATE users SET password = ? WHERE id = ?", Secrets::HashPassword("correct horse", "its own salt"), id);
    EXPECT_EQ(WhoGetsIn(raw, "ada@mail.example", "wrong horse"), "");
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(WhoGetsIn(raw, "ada@mail.example", "correct horse"), id);
}

} // namespace
} // namespace warren
