/*
 * Plays players on several devices against a running backend, to pin down which address and
 * password lead to which account while its addresses are still unconfirmed. Signing up again from
 * a session adds a second address to the same account, and letters turn up as files in the mailbox
 * folder. The tests find a letter by the start of its name and by its text, follow it, and then
 * log in to compare the account ids. Folder and backend are shared within a test, so addresses and
 * ids must keep its players apart. The order of sign-ups, logins and letters is what is being
 * tested.
 */
#include "ClientFixture.h"
#include "client/LetterReader.h"

#include "engine/Files.h"
#include "server/Mailbox.h"

// Letters are passed on by hand and take days. Meanwhile players fill in "create account" once more, with another
// address that may be right, mistyped or somebody else's.
namespace warren {
namespace {

struct BegunAddressesTest : ClientTest {
    // Serves both to begin an account and to correct one: from a session that has an account, the
    // tests expect the same id back. The arguments go into the JSON as they are, so a quote or
    // backslash in them would break the request.
    static TestClient::Answer SignUp(TestClient& device, const std::string& email, const std::string& password) {
        return device.Send("POST", "/users/signup",
                           R"({"usernameDisplay":"Leon","password":")" + password + R"(","email":")" + email + "\"}");
    }

    // Compared with an empty string where the login has to be refused. It is a real login, so a
    // success also decides whose account the next request of that device is about.
    static std::string WhoGetsIn(TestClient& device, const std::string& email, const std::string& password) {
        return device.LogIn(email, password).As<ZBPLoginResponse>().user.id;
    }

    // Its name; empty when there is none.
    std::string LetterTo(const std::string& email, const std::string& kind) const {
        // The kind is only a prefix, usually "confirm-" or "password-" with the id of the account.
        // Files::Read returns something true on failure, hence the negation: an unreadable file is
        // passed over. The directory has no defined order, so with several matches it may be
        // either of them.
        for (const auto& entry : std::filesystem::directory_iterator(Mailbox::FolderIn(folder.Path()))) {
            std::string text;
            if (entry.path().stem().string().starts_with(kind) && !Files::Read(entry.path(), text) &&
                text.find(email) != text.npos)
                return entry.path().stem().string();
        }
        return {};
    }
};

TEST_F(BegunAddressesTest, EachGetsHimInUntilHeHasReadALetterAtOne) {
    // How the second address stands before he enters it: without an account, with one that a
    // friend has begun but not confirmed, or with one that the friend has confirmed by letter.
    enum Second { Free, BegunByAFriend, AFriends };
    struct Case {
        const char* name;
        bool isPrepared; // by his teacher
        Second second;
        bool readsAtFirst; // since he has mistyped the other, or the letter was on its way
        bool forgetsPassword;
    };
    // In the second row, for instance, he signs up with first2 and second2, gets a new password,
    // and then confirms first2. So first2 is the one read, and second2 must stop working.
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
        // The address whose letter he follows in the end, and the one that has to lose its access
        // by that.
        const std::string& read = each.readsAtFirst ? first : second;
        const std::string& other = each.readsAtFirst ? second : first;
        TestClient home(backend->Port(), "the computer at which he begins, " + std::to_string(number));
        TestClient elsewhere(backend->Port(), "a computer of his school, " + std::to_string(number));
        TestClient friends(backend->Port(), "the computer of a friend, " + std::to_string(number));
        std::string password = "class password";

        // A prepared pupil has no session at home yet, because his teacher signs him up from her
        // own. His login below gives him one, and without it the second sign-up would not be about
        // his account.
        if (!each.isPrepared)
            home.LogInAsGuest();
        const std::string id = SignUp(each.isPrepared ? raw : home, first, password).As<User>().id;
        EXPECT_EQ(WhoGetsIn(home, first, password), id);
        std::string friendsId;
        if (each.second != Free)
            friendsId = SignUp(friends, second, "a friend's password").As<User>().id;
        // Following the letter is what makes the address the friend's. From then on signing up
        // with it is answered with 400, while one merely begun still gets 200.
        if (each.second == AFriends)
            FollowLetter(folder.Path(), "confirm-" + friendsId, "a friend's password");
        EXPECT_EQ(SignUp(home, second, password).status, each.second == AFriends ? 400 : 200);

        // Captures by reference, so that the second call tries the new password. Until a letter
        // confirms one address, both lead to him at either computer, unless the second is
        // confirmed by the friend.
        const auto expectAllIn = [&] {
            for (TestClient* device : {&home, &elsewhere}) {
                EXPECT_EQ(WhoGetsIn(*device, first, password), id);
                EXPECT_EQ(WhoGetsIn(*device, second, password), each.second == AFriends ? "" : id);
            }
        };
        expectAllIn();
        if (each.forgetsPassword) {
            EXPECT_EQ(home.Send("POST", "/users/forgotPassword", R"({"email":")" + read + "\"}").status, 200);
            // He asks at the address he will read, yet the letter taken is one that mentions the
            // second. When he reads at the first, a single request therefore has to produce a
            // letter for the other address too. Following it changes the password but settles
            // neither address, so both are tried again.
            password = PasswordOn(FollowLetter(folder.Path(), LetterTo(second, "password-" + id)));
            expectAllIn();
            EXPECT_EQ(WhoGetsIn(elsewhere, first, "class password"), "");
        }

        const std::filesystem::path mail = Mailbox::FolderIn(folder.Path());
        // Missing only where the second sign-up was refused. The copy keeps the letter for later,
        // as if somebody still carried it about. Its name begins with "late", so the search for
        // "confirm-" further down doesn't find it.
        const std::string late = LetterTo(other, "confirm-" + id);
        EXPECT_EQ(late.empty(), each.second == AFriends) << "whoever passes them on finds both";
        if (!late.empty())
            std::filesystem::copy_file(mail / (late + ".html"), mail / ("late" + id + ".html"));
        // Takes away the letter from the sign-up, so that the one followed below can only come
        // from asking again.
        std::filesystem::remove(LetterFile(folder.Path(), LetterTo(read, "confirm-" + id)));
        elsewhere.Send("POST", "/users/resendConfirmation", R"({"email":")" + read + "\"}");
        const std::string page = FollowLetter(folder.Path(), LetterTo(read, "confirm-" + id), password);
        EXPECT_NE(page.find("Welcome!"), page.npos);
        EXPECT_NE(page.find(read), page.npos);
        for (TestClient* device : {&home, &elsewhere}) {
            EXPECT_EQ(WhoGetsIn(*device, read, password), id);
            EXPECT_EQ(WhoGetsIn(*device, other, password), "") << "nobody has read anything there";
        }
        EXPECT_EQ(LetterTo(other, "confirm-" + id), "") << "it need not be passed on any more";
        // The copy still has the old link, which must say so instead of bringing the other address
        // back.
        if (!late.empty())
            EXPECT_NE(FollowLetter(folder.Path(), "late" + id, password).find("no longer works"), page.npos);
        // Holds even in the last row, where the pupil himself has confirmed the address that the
        // friend began with: the friend's own password still leads to the friend's account.
        if (!friendsId.empty())
            EXPECT_EQ(WhoGetsIn(friends, second, "a friend's password"), friendsId);
    }
}

// She has corrected the slip at once, but the letter is on its way to her mother. Their family has one password.
TEST_F(BegunAddressesTest, ALetterForASlipLeadsToWhoseAddressItIs) {
    constexpr const char* Password = "family password";
    const char* mothers = "mother@home.example";
    const char* own = "cleo@home.example";
    TestClient home(backend->Port(), "the computer of a family........");
    TestClient work(backend->Port(), "the computer of the mother......");
    home.LogInAsGuest();
    work.LogInAsGuest();
    const std::string mother = SignUp(work, mothers, Password).As<User>().id;
    // Cleo types her mother's address by mistake. This begins a second account at it, told apart
    // from her mother's by the password alone.
    const std::string cleo = SignUp(home, mothers, "cleo's password").As<User>().id;
    EXPECT_EQ(SignUp(home, own, "cleo's password").status, 200);
    // Now both accounts have the same password, and Cleo's was begun at her mother's address.
    // Address and password together would fit either of them there.
    EXPECT_EQ(
        home.Send("PUT", "/users/changePassword", R"({"password":"cleo's password","newPassword":"family password"})")
            .status,
        200);
    const auto expectBothIn = [&] {
        // A new device on each call, so that no earlier login from it can help to choose between
        // the two accounts.
        TestClient school(backend->Port(), "a computer that neither has used");
        EXPECT_EQ(WhoGetsIn(school, mothers, Password), mother);
        EXPECT_EQ(WhoGetsIn(school, own, Password), cleo);
    };
    expectBothIn();
    // The letter is about Cleo's account but went to her mother, who enters the password that both
    // share. It must not hand her address to Cleo.
    FollowLetter(folder.Path(), LetterTo(mothers, "confirm-" + cleo), Password);
    expectBothIn();
}

// A teacher has prepared them with one password, and corrects them one after the other.
TEST_F(BegunAddressesTest, AListThatIsALineOffCanBeCorrected) {
    constexpr int Pupils = 3;
    constexpr const char* Password = "class password";
    // Pupils count from 0. They begin with pupil1 to pupil3 and should have pupil0 to pupil2, so
    // two of the corrected addresses were first given to the pupil before.
    const auto address = [](int number) { return "pupil" + std::to_string(number) + "@school.example"; };
    const auto signUp = [&](int pupil, int number) {
        const std::string request = R"({"usernameDisplay":"Pupil )" + std::to_string(pupil) + R"(","password":")" +
                                    Password + R"(","email":")" + address(number) + "\"}";
        return raw.Send("POST", "/users/signup", request).As<User>().id;
    };
    std::vector<std::string> ids;
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        raw.LogInAsGuest();
        ids.push_back(signUp(pupil, pupil + 1));
        raw.Send("GET", "/users/logout");
    }
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        // Logging in makes the next sign-up a correction of this pupil. Pupil 1 gets in with
        // pupil2 and then takes pupil1, with which pupil 0 had begun under the same password.
        EXPECT_EQ(WhoGetsIn(raw, address(pupil + 1), Password), ids[pupil]);
        EXPECT_EQ(signUp(pupil, pupil), ids[pupil]);
        raw.Send("GET", "/users/logout");
    }
    for (int pupil = 0; pupil < Pupils; ++pupil)
        EXPECT_EQ(WhoGetsIn(raw, address(pupil), Password), ids[pupil]);
}

// They share a mailbox and a password. She has signed up once more with a slip in the address.
TEST_F(BegunAddressesTest, NobodyElseSignsUpWithTheOneThatSheKnows) {
    TestClient home(backend->Port(), "the computer of the sister......");
    home.LogInAsGuest();
    const std::string id = SignUp(home, "family@home.example", "family password").As<User>().id;
    EXPECT_EQ(SignUp(home, "famly@home.example", "family password").status, 200);
    // Her brother's sign-up matches her address and password exactly. It has to be refused, and
    // her login afterwards shows that the account is still hers.
    raw.LogInAsGuest();
    EXPECT_EQ(raw.Send("POST", "/users/signup",
                       R"({"usernameDisplay":"Ben","password":"family password","email":"family@home.example"})")
                  .status,
              400);
    EXPECT_EQ(WhoGetsIn(raw, "family@home.example", "family password"), id);
    EXPECT_EQ(
        home.Send("PUT", "/users/changePassword", R"({"password":"family password","newPassword":"her own password"})")
            .status,
        200);
    // The same with the password she has now, from a device that has not been used before.
    TestClient school(backend->Port(), "where she forgets that she has one");
    school.LogInAsGuest();
    EXPECT_EQ(SignUp(school, "family@home.example", "her own password").status, 400);
}

// Somebody who has helped him may sit at that computer.
TEST_F(BegunAddressesTest, NobodyGetsANewPasswordAtOneThatIsCorrected) {
    TestClient school(backend->Port(), "the computer at which he has begun");
    school.LogInAsGuest();
    const std::string id = SignUp(school, "friend@mail.example", "class password").As<User>().id;
    // The same id shows that this corrects the account and doesn't begin another.
    EXPECT_EQ(SignUp(school, "leon@mail.example", "class password").As<User>().id, id);
    // From here on the requests come from a guest at the same computer, no longer from his
    // session.
    school.Send("GET", "/users/logout");
    school.LogInAsGuest();
    const auto askAt = [&](const char* email) {
        school.Send("POST", "/users/forgotPassword", R"({"email":")" + std::string(email) + "\"}");
        return LetterTo(email, "password-" + id);
    };
    EXPECT_EQ(askAt("friend@mail.example"), "");
    // Nothing has been asked at this address yet, so the letter comes from the request for the
    // other one.
    EXPECT_NE(LetterTo("leon@mail.example", "password-" + id), "") << "it may be the right one that he remembers";
    EXPECT_NE(askAt("leon@mail.example"), "");
}

// She has shown that she reads there, though she has never confirmed it.
TEST_F(BegunAddressesTest, WhoeverHasGotANewPasswordByALetterGetsAnother) {
    constexpr const char* Address = "ada@mail.example";
    TestClient home(backend->Port(), "the computer at which she has begun");
    home.LogInAsGuest();
    const std::string id = SignUp(home, Address, "class password").As<User>().id;
    const auto forget = [&] {
        home.Send("POST", "/users/forgotPassword", R"({"email":"ada@mail.example"})");
        return LetterTo(Address, "password-" + id);
    };
    const std::string password = PasswordOn(FollowLetter(folder.Path(), forget()));
    TestClient school(backend->Port(), "the only one where she gives the new one");
    // Knowing this password proves that she has read the letter. The login comes from another
    // device, while the next request comes from the first one again.
    EXPECT_EQ(WhoGetsIn(school, Address, password), id);
    const std::string second = forget();
    // Stops here on failure, since the next line follows the letter by this name.
    ASSERT_NE(second, "");
    EXPECT_EQ(WhoGetsIn(school, Address, PasswordOn(FollowLetter(folder.Path(), second))), id);
}

// A stranger has taken her address and her name, and neither has won anything.
TEST_F(BegunAddressesTest, ALetterTellsWhenTheAccountWasBegun) {
    constexpr const char* Address = "leon@mail.example";
    TestClient home(backend->Port(), "the computer at which he has begun");
    TestClient stranger(backend->Port(), "the computer of a stranger........");
    for (TestClient* device : {&home, &stranger}) {
        device->LogInAsGuest();
        const std::string day = device == &home ? "2024-03-05" : "2026-11-30";
        const std::string id = SignUp(*device, Address, "password of " + day).As<User>().id;
        // Sets the day directly in the database, before the letter is written. SQLite turns
        // "2024-03-05" into 1709596800, the seconds up to midnight UTC.
        Database(folder.Path() / "backend.sqlite")
            .Run("UPDATE users SET memory = json_set(memory, '$.addressSince', unixepoch(?)) WHERE id = ?", day, id);
        device->Send("POST", "/users/forgotPassword", R"({"email":"leon@mail.example"})");
        // Searches for the day in place of an address. The id in the name keeps the two letters
        // apart, although both are for the same address.
        EXPECT_NE(LetterTo(day, "password-" + id), "");
    }
}

} // namespace
} // namespace warren
