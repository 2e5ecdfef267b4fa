/*
 * Tests where the configuration comes from and how JSON is merged into records. LoadConfig()
 * returns at once what is cached or shipped, and passes the downloaded configuration to a callback
 * later. The fixture replaces the shipped files with a temporary folder, notes the callbacks in
 * `loaded` and runs the loop until enough have come. The cache is shared by the whole program, so
 * each of its tests begins with an empty one.
 */
#include "ScriptedBackend.h"

#include "backend/AppConfig.h"
#include "backend/Config.h"
#include "backend/HttpCache.h"
#include "backend/JsonMerge.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/TemporaryFolder.h"
#include "level/BuilderItem.h"

namespace warren {
namespace {

TEST(EnvTest, Names) {
    EXPECT_EQ(Env::FromString("dev"), Env::Type::Development);
    EXPECT_EQ(Env::FromString("staging"), Env::Type::Staging);
    // Unknown names mean production, and capital letters count: "Dev" isn't "dev".
    for (const char* name : {"prod", "local", "", "Dev"})
        EXPECT_EQ(Env::FromString(name), Env::Type::Production) << name;
    EXPECT_EQ(Env::EnvironmentShortName(Env::Type::Staging), "stg");
    EXPECT_EQ(Env::EnvironmentName(static_cast<Env::Type>(9)), "");
}

TEST(ConfigTest, EveryEnvironmentShips) {
    for (const Env::Type type : {Env::Type::Test, Env::Type::Development, Env::Type::Staging, Env::Type::Production})
        EXPECT_EQ(Config::LoadConfig(type).environment, type);
}

struct RemoteConfigTest : ScriptedBackendTest {
    TemporaryFolder content;
    std::vector<std::string> loaded;
    int requests = 0;
    std::string remote;

    RemoteConfigTest() {
        HttpCache::Instance() = {};
        (void)AppConfig::Instance(); // loads it before Resources::Override() hides the program's own files
        Resources::Override(content.Path());
    }
    // Gives the program's own files back to the tests that follow.
    ~RemoteConfigTest() override { Resources::Override({}); }

    Config Load() {
        return Config::LoadConfig(Env::Type::Production,
                                  [this](const Config& config) { loaded.push_back(config.appServerURL); });
    }
    // `count` is the total since the test began, not the number of new callbacks. Gives up after
    // 5000 rounds of at least a millisecond each, and the check then reports the shortage.
    void RunUntilLoaded(size_t count) {
        for (int i = 0; i < 5000 && loaded.size() < count; ++i) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(loaded.size(), count);
    }
};

TEST_F(RemoteConfigTest, ComesFromTheBackupAndStaysInTheCache) {
    server.handlers.Get("/cdn/warren/remote_config.json", [this](const httplib::Request& request, auto& response) {
        ++requests;
        response.set_header("ETag", "1");
        if (request.has_header("If-None-Match"))
            response.status = 304;
        else
            response.set_content(remote, "application/json");
    });
    StartServer();
    // The first address has port 1, where no server is expected, so the download has to turn to
    // the backup address. That one contains the URL of the test server, which is why StartServer()
    // comes before.
    const auto configOf = [](const std::string& name) {
        return R"({"environment":3,"appServerURL":")" + name + R"(","cdnURL":"http://127.0.0.1:1/cdn",)" +
               R"("cdnBackupURL":")" + ServerContext::Instance().url + R"(/cdn"})";
    };
    remote = configOf("remote");
    ASSERT_FALSE(Files::Write(content.Path() / "config" / "production.json", configOf("shipped")));

    // Nothing is cached yet, so the shipped file is used while the download is under way.
    EXPECT_EQ(Load().appServerURL, "shipped");
    RunUntilLoaded(1);
    EXPECT_EQ(loaded, std::vector<std::string>{"remote"});

    EXPECT_EQ(Load().appServerURL, "remote") << "the next start must use the downloaded configuration";
    RunUntilLoaded(2);
    // A cached copy doesn't save the request. The second one carries the ETag, is answered with
    // 304, and still leads to a callback.
    EXPECT_EQ(requests, 2);

    // A cached copy of another environment isn't used.
    HttpCache::Instance().OverwriteEntry(
        {"/cdn/warren/remote_config.json", R"({"environment":2,"appServerURL":"staging"})", "", "1", 0});
    EXPECT_EQ(Load().appServerURL, "shipped");
    // The unfit copy is removed, not just passed over. This has to be checked before the loop
    // runs, because the next download fills the cache again.
    EXPECT_EQ(HttpCache::Instance().Size(), 0u);
    RunUntilLoaded(3);
}

// If the cached copy contains wrong addresses, the shipped ones are tried, too.
TEST_F(RemoteConfigTest, ReplacesACachedCopyWithWrongAddresses) {
    server.handlers.Get("/cdn/warren/remote_config.json", [](const httplib::Request&, auto& response) {
        response.set_content(R"({"environment":3,"appServerURL":"mended"})", "application/json");
    });
    StartServer();
    ASSERT_FALSE(Files::Write(content.Path() / "config" / "production.json", R"({"environment":3,"cdnURL":"/cdn"})"));
    HttpCache::Instance().OverwriteEntry(
        {"/cdn/warren/remote_config.json", R"({"environment":3,"cdnURL":"/cnd","cdnBackupURL":"/cnd"})", "", "1", 0});

    // The environment fits, so the cached copy is used in spite of its addresses. "/cnd" has no
    // handler on the server; only the shipped "/cdn" leads to the file.
    EXPECT_EQ(Load().cdnURL, "/cnd");
    RunUntilLoaded(1);
    EXPECT_EQ(loaded, std::vector<std::string>{"mended"});
}

TEST(JsonMergeTest, MergesAResponseIntoTheRecord) {
    BuilderItem item;
    item.id = "1";
    item.name = "wall";
    item.displayName = "Wall";
    item.unlockPrice = Price{3, CurrencyType::Gold};
    // Null resets a field, an unknown key like "new" is ignored, and objects are merged field by
    // field: the price gets the amount 4 and keeps its currency.
    const auto merged = MergeWithJson(item, R"({"name":"tree","displayName":null,"unlockPrice":{"amount":4},"new":1})");
    ASSERT_TRUE(merged) << merged.Error();
    EXPECT_EQ(merged->id, "1");
    EXPECT_EQ(merged->name, "tree");
    EXPECT_EQ(merged->displayName, "");
    EXPECT_EQ(ToJson(merged->unlockPrice), R"({"amount":4,"currencyType":3})");
    // Arrays are replaced as a whole, while objects keep the keys that only one side has.
    EXPECT_EQ(*MergeJson(R"({"a":[1],"b":{"c":1}})", R"({"a":[2],"b":{"d":2}})"), R"({"a":[2],"b":{"c":1,"d":2}})");
    EXPECT_FALSE(MergeJson("{}", "[]"));
    // Returns the values of the first text that differ from the second: "a" is equal and left out,
    // "b" shrinks to its changed key, and the array appears in full.
    EXPECT_EQ(*ChangedJson(R"({"a":1,"b":{"c":1,"d":2},"e":[1]})", R"({"a":1,"b":{"c":1,"d":3},"e":[]})"),
              R"({"b":{"d":2},"e":[1]})");
    EXPECT_EQ(FromSnakeCaseJson<BuilderItem>(R"({"display_name":"Tree","unlock_price":{"amount":4}})")->displayName,
              "Tree");
    // The item has an id, but an update leaves it out.
    EXPECT_EQ(ToUpdateJson(item).find("\"id\""), std::string::npos);
}

} // namespace
} // namespace warren
