#include "ClientFixture.h"
#include "client/LetterReader.h"

#include "engine/Files.h"
#include "server/Mailbox.h"

// Letters are passed on by hand and take days. Meanwhile players fill in "create account" once more, with another
// address that may be right, mistyped or somebody else's.
namespace warren {
namespace {

struct BegunAddressesTest : ClientTest {
    static TestClient::Answer SignUp(TestClient& device, const std::string& email, const std::string& password) {
        return device.Send("POST", "/users/signup",
                           R"({"usernameDisplay":"Leon","password":")" + password + R"(","email":")" + email + "\"}");
    }

    static std::string WhoGetsIn(TestClient& device, const std::string& email, const std::string& password) {
        return device.LogIn(email, password).As<ZBPLoginResponse>().user.id;
    }

    // Its name; empty when there is none.
    std::string LetterTo(const std::string& email, const std::string& kind) const {
        for (const auto& entry : std::filesystem::directory_iterator(Mailbox::FolderIn(folder.Path()))) {
            std::string text;
            if (entry.path().stem().string().starts_with(kind) && !Files::Read(entry.path(), text) &&
                text.find(email) != text.npos)
                return entry.path().stem().string();
        }
        return {};
    }
};

TEST_F(BegunAddressesTest, EachGetsHimInAndEachLetterCountsUntilHeHasReadOne) {
    enum Second { Free, BegunByAFriend, AFriends };
    struct Case {
        const char* name;
        bool isPrepared; // by his teacher
        Second second;
        bool readsAtFirst; // since he has mistyped the other, or the letter was on its way
        bool forgetsPassword;
    };
    constexpr Case Cases[] = {
        {"corrects his address", false, Free, false, false},
        {"mistypes the second and forgets his password", false, Free, true, true},
        {"uses the family's", false, BegunByAFriend, true, true},
        {"wants one that is taken", false, AFriends, true, false},
        {"has his own beside that of the school", true, Free, false, true},
        {"mistypes his own beside that of the school", true, Free, true, true},
        {"uses the family's beside that of the school", true, BegunByAFriend, false, false},
    };
    raw.SignUp("teacher@school.example", folder.Path());
    raw.LogIn("teacher@school.example", "correct horse");
    int number = 0;
    for (const Case& each : Cases) {
        SCOPED_TRACE(each.name);
        const std::string first = "first" + std::to_string(++number) + "@school.example";
        const std::string second = "second" + std::to_string(number) + "@mail.example";
        const std::string& read = each.readsAtFirst ? first : second;
        const std::string& other = each.readsAtFirst ? second : first;
        TestClient home(backend->Port(), "the computer at which he begins, " + std::to_string(number));
        TestClient elsewhere(backend->Port(), "a computer of his school, " + std::to_string(number));
        TestClient friends(backend->Port(), "the computer of a friend, " + std::to_string(number));
        std::string password = "class password";

        if (!each.isPrepared)
            home.LogInAsGuest();
        const std::string id = SignUp(each.isPrepared ? raw : home, first, password).As<User>().id;
        EXPECT_EQ(WhoGetsIn(home, first, password), id);
        std::string friendsId;
        if (each.second != Free)
            friendsId = SignUp(friends, second, "a friend's password").As<User>().id;
        if (each.second == AFriends)
            FollowLetter(folder.Path(), "confirm-" + friendsId, "a friend's password");
        EXPECT_EQ(SignUp(home, second, password).status, each.second == AFriends ? 400 : 200);

        const auto expectAllIn = [&] {
            for (TestClient* device : {&home, &elsewhere}) {
                EXPECT_EQ(WhoGetsIn(*device, first, password), id);
                EXPECT_EQ(WhoGetsIn(*device, second, password), each.second == AFriends ? "" : id);
            }
        };
        expectAllIn();
        if (each.forgetsPassword) {
            EXPECT_EQ(home.Send("POST", "/users/forgotPassword", R"({"email":")" + read + "\"}").status, 200);
            password = PasswordOn(FollowLetter(folder.Path(), LetterTo(read, "password-" + id)));
            expectAllIn();
            EXPECT_EQ(WhoGetsIn(elsewhere, first, "class password"), "");
        }

        const std::filesystem::path mail = Mailbox::FolderIn(folder.Path());
        const std::string late = LetterTo(other, "confirm-" + id);
        EXPECT_EQ(late.empty(), each.second == AFriends) << "whoever passes them on finds both";
        if (!late.empty())
            std::filesystem::copy_file(mail / (late + ".html"), mail / ("late" + id + ".html"));
        std::filesystem::remove(LetterFile(folder.Path(), LetterTo(read, "confirm-" + id)));
        elsewhere.Send("POST", "/users/resendConfirmation", R"({"email":")" + read + "\"}");
        const std::string page = FollowLetter(folder.Path(), LetterTo(read, "confirm-" + id), password);
        EXPECT_NE(page.find("Welcome!"), page.npos);
        EXPECT_NE(page.find(read), page.npos);
        for (TestClient* device : {&home, &elsewhere}) {
            EXPECT_EQ(WhoGetsIn(*device, read, password), id);
            EXPECT_EQ(WhoGetsIn(*device, other, password), each.second == AFriends ? "" : id) << "as ever";
        }
        EXPECT_EQ(LetterTo(other, "confirm-" + id), "") << "it need not be passed on any more";
        if (!late.empty())
            EXPECT_NE(FollowLetter(folder.Path(), "late" + id, password).find("no longer works"), page.npos);
        if (!friendsId.empty())
            EXPECT_EQ(WhoGetsIn(friends, second, "a friend's password"), friendsId);
    }
}

// Their family has one password. She has corrected the slip at once, but the letter is on its way to her mother.
TEST_F(BegunAddressesTest, ThatOfAnotherIsLeftToHer) {
    constexpr const char* Password = "family password";
    const auto signUp = [](TestClient& device, const std::string& name, const std::string& email) {
        return device
            .Send("POST", "/users/signup",
                  R"({"usernameDisplay":")" + name + R"(","password":"family password","email":")" + email + "\"}")
            .As<User>()
            .id;
    };
    for (const bool isMotherFirst : {true, false}) {
        const std::string own = "cleo" + std::to_string(isMotherFirst) + "@home.example";
        const std::string mothers = "mother" + std::to_string(isMotherFirst) + "@home.example";
        TestClient home(backend->Port(), "the computer of a family, " + mothers);
        TestClient work(backend->Port(), "the computer of the mother, " + mothers);
        home.LogInAsGuest();
        work.LogInAsGuest();
        std::string mother;
        std::string cleo;
        if (isMotherFirst) {
            mother = signUp(work, "Eva", mothers);
            cleo = SignUp(home, mothers, "cleo's password").As<User>().id;
            EXPECT_EQ(SignUp(home, own, "cleo's password").status, 200);
            EXPECT_EQ(home.Send("PUT", "/users/changePassword",
                                R"({"password":"cleo's password","newPassword":"family password"})")
                          .status,
                      200);
        } else {
            cleo = signUp(home, "Cleo", mothers);
            EXPECT_EQ(signUp(home, "Cleo", own), cleo);
            mother = signUp(work, "Eva", mothers);
        }
        EXPECT_NE(mother, "");
        EXPECT_NE(mother, cleo);
        const auto expectBothIn = [&] {
            TestClient school(backend->Port(), "a computer that neither has used, " + mothers);
            EXPECT_EQ(WhoGetsIn(school, mothers, Password), mother);
            EXPECT_EQ(WhoGetsIn(school, own, Password), cleo);
        };
        expectBothIn();
        FollowLetter(folder.Path(), LetterTo(mothers, "confirm-" + cleo), Password);
        expectBothIn();
    }
}

// Somebody who has helped him may sit at that computer.
TEST_F(BegunAddressesTest, NobodyGetsANewPasswordAtOneThatIsCorrected) {
    TestClient school(backend->Port(), "the computer at which he has begun");
    school.LogInAsGuest();
    const std::string id = SignUp(school, "friend@mail.example", "class password").As<User>().id;
    EXPECT_EQ(SignUp(school, "leon@mail.example", "class password").As<User>().id, id);
    school.Send("GET", "/users/logout");
    school.LogInAsGuest();
    const auto askAt = [&](const char* email) {
        school.Send("POST", "/users/forgotPassword", R"({"email":")" + std::string(email) + "\"}");
        return LetterTo(email, "password-" + id);
    };
    EXPECT_EQ(askAt("friend@mail.example"), "");
    EXPECT_NE(askAt("leon@mail.example"), "");
}

} // namespace
} // namespace warren
