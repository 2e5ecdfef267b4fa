/*
 * Runs bundle managers against an HTTP server in the same process and checks what they request,
 * keep on disk and load. Each test puts bundles into the server's folder, starts a manager over
 * the player's folder and compares the requested paths. What one start leaves in that folder and
 * in the process-wide HttpCache is what the next start finds. Requests pass through Answer, where
 * a test can make a path fail or replay an old response before the BundleFolder gets its turn.
 * Start clears the record of requests, so Asked describes the time since the latest start.
 */
#include "Await.h"

#include "backend/HttpCache.h"
#include "backend/bundles/RemoteBundleManager.h"
#include "backend/social/RemoteSearchManager.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"
#include "server/BundleFolder.h"
#include "server/HttpServer.h"
#include "server/Refusal.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <map>

namespace warren {
namespace {

// A game that starts several times, and the downloads that it requests.
struct BundleTest : testing::Test {
    using Paths = std::vector<std::string>;

    // The order of these members matters. The folders, the mutex and the records are built before
    // the folder and http members whose callbacks use them, and are destroyed after them.
    TemporaryFolder server;
    TemporaryFolder player;
    std::mutex mutex;
    Paths asked;
    std::string refused;                            // a path whose download fails
    std::map<std::string, OutgoingResponse> stored; // responses of a cache between the server and the player
    Paths reports;
    BundleFolder folder{server.Path(), [this](std::string_view line) { reports.emplace_back(line); }};
    HttpServer http{{}, [this](const IncomingRequest& request) { return Answer(request); }};
    Scene scene;
    MainLoop loop{scene};

    // Requests only make progress while the scene has a remote manager, such as this one.
    RemoteSearchManager& client = scene.Create("server").AddComponent<RemoteSearchManager>();

    // The cache outlives a test, so a manifest that an earlier test received could otherwise
    // answer this one.
    BundleTest() { HttpCache::Instance() = {}; }

    // Records the path without its common prefix, such as "Linux/md5.json", before deciding on an
    // answer, so refused downloads appear in Asked too. A Refusal from either source becomes a
    // plain response with its status.
    OutgoingResponse Answer(const IncomingRequest& request) {
        const std::lock_guard lock(mutex);
        asked.push_back(request.path.substr(BundleFolder::Path.size()));
        try {
            if (asked.back() == refused)
                throw Refusal{503, ""};
            // A stored response wins over the folder, even if the folder has a newer bundle by
            // now.
            if (const auto old = stored.find(asked.back()); old != stored.end())
                return old->second;
            return folder.Answer(request);
        } catch (const Refusal& refusal) {
            OutgoingResponse response;
            response.status = refusal.status;
            return response;
        }
    }

    // Packs an archive of two entries: the asset itself and an index that names it. The name goes
    // into the JSON unescaped, so it must not contain quotes or backslashes.
    static std::string Bundle(const std::string& asset, const std::string& text) {
        return *Zip::Pack({{"index.json", R"({"assetNames":[")" + asset + R"("]})"}, {asset, text}});
    }
    // Serving a name again replaces the bundle. The bundle "ring_sunny" contains the asset
    // "ring_sunny.json", which is the name to pass to TextOf.
    void Serve(const std::string& name, const std::string& text = "{}") {
        EXPECT_FALSE(Files::Write(server.Path() / name, Bundle(name + ".json", text)));
    }

    // Stands for a new launch of the game: the manager is new, but the player's folder still has
    // the files of earlier launches.
    std::shared_ptr<RemoteBundleManager> Start() {
        asked.clear();
        auto bundles = std::make_shared<RemoteBundleManager>(player.Path());
        bundles->cdnURL = "http://127.0.0.1:" + std::to_string(http.Port()) + "/cdn";
        return bundles;
    }
    bool Update() { return Await(loop, Start()->UpdateAll(true)); }
    // Sorted, because the order in which parallel requests arrive is not fixed. Duplicates stay in
    // the list, so a file that is fetched twice makes a comparison fail.
    Paths Asked() {
        const std::lock_guard lock(mutex);
        std::ranges::sort(asked);
        return asked;
    }
    // LoadAsset gives null for an asset that can't be found, which turns into "none" here.
    std::string TextOf(RemoteBundleManager& bundles, const std::string& asset) {
        const auto found = Await(loop, bundles.LoadAsset(asset));
        return found ? found->Text() : "none";
    }
};

TEST_F(BundleTest, OnlyWhatChangedIsFetchedAndAnUnchangedServerCostsOneRequest) {
    EXPECT_TRUE(Update()) << "an update must succeed if the server has no bundles";
    Serve("rabbit_sunny", "1");
    Serve("ring_sunny", "1");
    EXPECT_TRUE(Update());
    EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "Linux/rabbit_sunny", "Linux/ring_sunny", "manifest.json"}));
    // The manifest alone tells that nothing has changed, so even the list of digests isn't
    // requested.
    EXPECT_TRUE(Update());
    EXPECT_EQ(Asked(), Paths{"manifest.json"});

    Serve("rabbit_sunny", "22");
    const auto bundles = Start();
    EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
    EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "Linux/rabbit_sunny", "manifest.json"}));
    EXPECT_EQ(TextOf(*bundles, "rabbit_sunny.json"), "22");
}

TEST_F(BundleTest, AnInterruptedDownloadIsRepairedWithTheMissingFiles) {
    // Seven bundles still come one by one. If they came in an archive, like the sixteen of a later
    // test, refusing the path of one bundle would not make the update fail.
    for (int i = 0; i < 7; ++i)
        Serve("rabbit_" + std::to_string(i));
    refused = "Linux/rabbit_3";
    EXPECT_FALSE(Update());
    refused.clear();
    EXPECT_TRUE(Update());
    EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "Linux/rabbit_3", "manifest.json"}));

    // If a newer version fails to download, the old file stays, but doesn't count as current.
    Serve("rabbit_5", "[]");
    refused = "Linux/rabbit_5";
    // Succeeds in spite of the refused download, because an older copy of the bundle is there to
    // be used. In the first half of the test there was none, so the update failed.
    EXPECT_TRUE(Update());
    refused.clear();
    EXPECT_TRUE(Update());
    EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "Linux/rabbit_5", "manifest.json"}));
}

TEST_F(BundleTest, WithoutTheListOfDigestsChangedBundlesAreFetchedLater) {
    Serve("rabbit_sunny", "1");
    EXPECT_TRUE(Update());
    Serve("rabbit_sunny", "22");
    // Without the digests, the manager can't tell that the bundle has changed. It must not record
    // the server's state as fully fetched, or the next update would miss the change.
    refused = "Linux/md5.json";
    EXPECT_TRUE(Update());
    refused.clear();
    const auto bundles = Start();
    EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
    EXPECT_EQ(TextOf(*bundles, "rabbit_sunny.json"), "22");
}

TEST_F(BundleTest, WithdrawnBundlesAreNotUsedAnyMore) {
    Serve("rabbit_base");
    Serve("rabbit_sunny");
    const auto before = Start();
    EXPECT_TRUE(Await(loop, before->UpdateAll(true)));
    EXPECT_EQ(before->BaseAssets().size(), 1u);
    std::filesystem::remove(server.Path() / "rabbit_base");
    // The first round learns of the withdrawal. The second one starts from the folder alone with
    // an unchanged server, so the bundle must not come back from there.
    for (int i = 0; i < 2; ++i) {
        const auto bundles = Start();
        EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
        EXPECT_TRUE(bundles->BaseAssets().empty());
    }
}

TEST_F(BundleTest, BundlesNeverExceedTheirDiskSpace) {
    // The names in this test are equally long, so the bundles are about equally large. With 200
    // bytes each, the limit below would be 900: four bundles take 800, and a fifth would need
    // 1000.
    const size_t size = Bundle("rabbit_0_0.json", "{}").size();
    const auto kept = [this] {
        Paths names;
        for (const auto& entry : std::filesystem::directory_iterator(player.Path())) {
            if (RemoteBundles::IsBundleName(entry.path().filename().string()))
                names.push_back(entry.path().filename().string());
        }
        return names;
    };
    // Each round replaces all bundles on the server, so those of the round before must make room
    // for the new ones.
    for (const char* start : {"0", "1", "2"}) {
        for (const auto& entry : std::filesystem::directory_iterator(server.Path()))
            std::filesystem::remove(entry);
        for (int i = 0; i < 9; ++i)
            Serve("rabbit_" + std::string(start) + "_" + std::to_string(i));
        const auto bundles = std::make_shared<RemoteBundleManager>(player.Path(), 4 * size + size / 2);
        bundles->cdnURL = Start()->cdnURL;
        // Nine bundles can't fit into the space for four, so the update reports failure but still
        // keeps what fits.
        EXPECT_FALSE(Await(loop, bundles->UpdateAll(true)));
        EXPECT_EQ(kept().size(), 4u);
        for (const std::string& name : kept())
            EXPECT_TRUE(name.starts_with("rabbit_" + std::string(start))) << name;
    }
}

TEST_F(BundleTest, DigestsOfAnyFormatAreCompared) {
    Serve("rabbit_sunny");
    // The digests are compared as text with those of the previous update, not computed from the
    // bundle. The first update may fetch the bundle, but the second gets the same text and must
    // not.
    for (const char* digests : {R"({"rabbit_sunny":"ABCDEF"})", R"({"rabbit_sunny":"sha-256 of something"})"}) {
        OutgoingResponse response;
        response.json = digests;
        stored["Linux/md5.json"] = response;
        HttpCache::Instance() = {}; // clears the cache, so that the manifest is downloaded again
        EXPECT_TRUE(Update());
        HttpCache::Instance() = {};
        EXPECT_TRUE(Update());
        EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "manifest.json"}));
    }
}

TEST_F(BundleTest, AnOutdatedBundleFromACacheIsFetchedAgain) {
    Serve("rabbit_sunny", "1");
    IncomingRequest request;
    request.verb = "GET";
    request.path = std::string(BundleFolder::Path) + "Linux/rabbit_sunny";
    // Asks the folder directly and keeps the response with the old content, which Answer then
    // replays after the bundle has been replaced.
    stored["Linux/rabbit_sunny"] = folder.Answer(request);
    Serve("rabbit_sunny", "22");
    EXPECT_TRUE(Update());
    stored.clear();
    const auto bundles = Start();
    EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
    EXPECT_EQ(TextOf(*bundles, "rabbit_sunny.json"), "22");
}

TEST_F(BundleTest, ManyBundlesComeInOneArchive) {
    // Sixteen missing bundles are enough for the manager to request one archive. What it unpacks
    // must count as current, so the next start requests only the manifest.
    for (int i = 0; i < 16; ++i)
        Serve("rabbit_" + std::to_string(i), std::to_string(i));
    EXPECT_TRUE(Update());
    EXPECT_EQ(Asked(), (Paths{"Linux/md5.json", "Linux/seed.zip", "manifest.json"}));
    const auto bundles = Start();
    EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
    EXPECT_EQ(TextOf(*bundles, "rabbit_12.json"), "12");
    EXPECT_EQ(Asked(), Paths{"manifest.json"});
}

// The server refuses the archive of all bundles if it would be too large.
TEST_F(BundleTest, WithoutTheArchiveManyBundlesComeOneByOne) {
    for (int i = 0; i < 16; ++i)
        Serve("rabbit_" + std::to_string(i));
    refused = "Linux/seed.zip";
    EXPECT_TRUE(Update());
}

TEST_F(BundleTest, ADownloadIsCompleteEvenIfTheBundleIsReplaced) {
    Serve("rabbit_sunny", "1");
    IncomingRequest request;
    request.verb = "GET";
    request.path = std::string(BundleFolder::Path) + "Linux/rabbit_sunny";
    const OutgoingFile file = folder.Answer(request).file;
    // Reading in two parts below must give these same bytes, although the file is replaced in
    // between. Otherwise a slow download would mix two versions.
    const std::string whole = file.read(0, file.size);
    Serve("rabbit_sunny", "22");
    EXPECT_EQ(file.read(0, 10) + file.read(10, file.size - 10), whole);
}

TEST_F(BundleTest, AMissingAssetIsSearchedOnce) {
    const auto bundles = Start();
    EXPECT_EQ(TextOf(*bundles, "rabbit_late.json"), "none");
    Serve("rabbit_late", "1");
    Serve("rabbit_later", "2");
    // The failed search is remembered, so asking for the same asset again must not cause a
    // request, even though the server has it by now.
    const size_t count = Asked().size();
    EXPECT_EQ(TextOf(*bundles, "rabbit_late.json"), "none");
    EXPECT_EQ(Asked().size(), count);
    EXPECT_EQ(TextOf(*bundles, "rabbit_later.json"), "2");
    EXPECT_EQ(TextOf(*bundles, "rabbit_late.json"), "1") << "fetching one asset must also find other new ones";
}

TEST_F(BundleTest, DamagedBundlesAreNeitherServedNorKept) {
    Serve("rabbit_good", "1");
    EXPECT_FALSE(Files::Write(server.Path() / "rabbit_bad", "no archive"));
    const auto bundles = Start();
    EXPECT_TRUE(Await(loop, bundles->UpdateAll(true)));
    EXPECT_EQ(reports.size(), 1u) << "a damaged bundle must be reported only once";
    EXPECT_FALSE(std::filesystem::exists(player.Path() / "rabbit_bad"));

    // Damages the file behind the back of a running manager, which believes that it is current.
    EXPECT_FALSE(Files::Write(player.Path() / "rabbit_good", "bits have rotted"));
    EXPECT_EQ(TextOf(*bundles, "rabbit_good.json"), "1") << "a damaged file must be downloaded again";
}

TEST_F(BundleTest, BundleNamesCantLeaveTheFolder) {
    // Calls the folder without the HTTP server in between, so that nothing can tidy up the paths
    // before they are checked.
    for (const std::string path : {"Linux/../secret", "../secret", "Linux/..%2fsecret", "Linux/", ""}) {
        IncomingRequest request;
        request.verb = "GET";
        request.path = std::string(BundleFolder::Path) + path;
        EXPECT_THROW(folder.Answer(request), Refusal) << path;
    }
    for (const std::string name : {"", "..", "../x", "a/b", "md5.json", "a b", "\u00e4"})
        EXPECT_FALSE(RemoteBundles::IsBundleName(name)) << name;
}

} // namespace
} // namespace warren
