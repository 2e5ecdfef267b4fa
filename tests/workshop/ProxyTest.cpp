// A proxy may respond instead of the server. The game must only accept responses of the server itself.

#include "client/Proxy.h"
#include "AuthorFixture.h"
#include "InProject.h"
#include "app/AuthorsMoves.h"

#include "backend/records/User.h"
#include "engine/RecordFile.h"
#include "server/Database.h"

namespace warren {
namespace {

struct ProxyTest : AuthorFixture {
    // Reads the server's database file directly, so the proxy can't affect the answer. In SQL,
    // count skips NULL, so only levels with a time of winning count.
    bool IsWonOnServer(const std::filesystem::path& data) {
        return WaitUntil([&] {
            Database database(data / "backend.sqlite");
            Rows rows =
                database.Select("SELECT count(json ->> 'wonAt') FROM userLevelData WHERE user = ?", User::Current().id);
            return rows.Next() && rows.Integer(0) > 0;
        });
    }
    // Plays the first level with the moves of the replay shipped with it. The win shows in the
    // next level, forest_2, being open and playable.
    void WinFirstLevel() {
        const auto shipped = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
        ASSERT_TRUE(shipped) << shipped.Error();
        EXPECT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), *shipped->validation->replay->GetReplay(), [this] { return RunFrame(); },
            [this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; }));
    }
};

TEST_F(ProxyTest, ActionsBehindAFaultyProxyAreSentLater) {
    // Even 200 is among them, because a successful status doesn't prove that the server itself has
    // responded. Each status gets new folders, so no progress carries over.
    for (const int status : {0, 200, 301, 400, 404, 502}) {
        SCOPED_TRACE(status);
        const TemporaryFolder theirs;
        const TemporaryFolder device;
        DataFolder::Override(device.Path());
        Backend::Settings settings;
        settings.folder = theirs.Path();
        Proxy proxy(settings);
        const std::string url = proxy.Url();

        proxy.AnswerItself(status);
        Start(url);
        ASSERT_TRUE(WaitUntil([this] { return !ToastText().empty(); })) << Message();
        EXPECT_EQ(ToastText(), "No connection. Once it's back, the game goes on by itself.");
        proxy.PassOn();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message() << ToastText();

        proxy.AnswerItself(status);
        ASSERT_NO_FATAL_FAILURE(WinFirstLevel());
        // No further action of the player follows, so the win can only reach the server if the
        // game has kept it and sends it again.
        RunTicks(400); // long enough for the game to retry
        proxy.PassOn();
        EXPECT_TRUE(IsWonOnServer(theirs.Path()));

        (void)app->Builder()->CreateLevel();
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message() << ToastText();
        DragMouse(PixelOfCard("gold"), PixelOf({7, 7}));
        proxy.AnswerItself(status);
        PressKey(SDL_SCANCODE_S);
        EXPECT_TRUE(WaitUntil([this] { return ToastText() == "No connection. Your level is kept on this device."; }))
            << ToastText();
        proxy.PassOn();
        // Unlike the win, the level is saved by pressing the key again once the connection is
        // back.
        PressKey(SDL_SCANCODE_S);
        EXPECT_TRUE(WaitUntil([this] { return ToastText() == "Level saved"; })) << ToastText();
        // The game has to close before the proxy and the folders of this round are destroyed.
        Close();
    }
}

} // namespace
} // namespace warren
