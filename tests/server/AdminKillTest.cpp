// Kills the server while it carries out an administrator's request. The environment variable WARREN_KILLS says how
// often.

#include "ServerProcess.h"
#include "client/TestClient.h"

#include "engine/Reproducible.h"
#include "engine/TemporaryFolder.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "server/Database.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <gtest/gtest.h>
#include <iterator>
#include <regex>
#include <thread>
#include <vector>

namespace warren {
namespace {

constexpr auto AdminsAddress = "ada@example.org";

struct AdminOrder {
    const char* verb;
    const char* path;
    std::string json = {};
};

std::vector<AdminOrder> AllAdminOrders() {
    Random random(1);
    const std::string level = ToJson(LevelFactory::TemplateLevel(random));
    const std::string clover = R"({"id":"rabbit_clover","itemClass":"rabbit","productId":"clover","displayName":"C",)"
                               R"("price":7,"currencyType":3})";
    const std::string cloversItem = R"({"id":"rabbit_clover","itemClass":"rabbit","skinName":"clover",)"
                                    R"("displayName":"C","storeProduct":"rabbit_clover","pools":[0]})";
    return {
        {"PUT", "/kingdoms/warren", R"({"realms":["hell","forest","snow","community"]})"},
        {"PUT", "/kingdoms/warren/publish", "{}"},
        {"POST", "/kingdoms/warren/realms", R"({"name":"Moon"})"},
        {"DELETE", "/kingdoms/warren/realms/snow"},
        {"PUT", "/realms/forest", R"({"name":"Moon"})"},
        {"PUT", "/realms/forest/publish", "{}"},
        {"PUT", "/realms/snow/unpublish"},
        {"POST", "/realms/forest/levelPacks", R"({"name":"Crater"})"},
        {"PUT", "/realms/forest/levelPacks/forest_pack_3", R"({"realmId":"hell"})"},
        {"POST", "/realms/forest/generateLevelPack"},
        {"PUT", "/levelPacks/forest_pack_1/publish", "{}"},
        {"POST", "/levelPacks/forest_pack_1/levels", level},
        {"PUT", "/levelPacks/forest_pack_1/levels/forest_2/replace"},
        {"PUT", "/levels/forest_lobby", R"({"level":{"name":"Moon"}})"},
        {"PUT", "/levels/forest_1/publish", R"({"level":{}})"},
        {"POST", "/storeCatalogs"},
        {"PUT", "/storeCatalogs/shipped/publish"},
        {"PUT", "/storeCatalogs/shipped/removeStoreProduct/hint_1"},
        {"POST", "/storeCatalogs/shipped/createStoreProduct", R"({"itemClass":"rabbit","displayName":"Nemo"})"},
        {"PUT", "/storeProducts", R"({"storeProduct":)" + clover + R"(,"item":)" + cloversItem + "}"},
        {"DELETE", "/storeProducts/rabbit_clover"},
        {"PUT", "/items/notifyNewItems"},
        {"POST", "/rewards", R"({"itemClass":"gem","uses":3})"},
        {"PUT", "/rewards/gold_25/publish", R"({"uses":30})"},
        {"PUT", "/rewards/republishAll"},
        {"PUT", "/builderItems/publish"},
    };
}

struct AdminKillTest : testing::Test {
    using ContentRows = std::vector<std::string>;

    TemporaryFolder prepared; // data with the administrator's account, and changed drafts
    TemporaryFolder folder;
    ContentRows before;
    std::string cookie;

    static LocalBackend::Settings In(const TemporaryFolder& data) {
        LocalBackend::Settings settings;
        settings.data.folder = data.Path();
        settings.data.admins = {AdminsAddress};
        return settings;
    }

    void Prepare() {
        const ServerProcess server(In(prepared));
        TestClient client(server.Port());
        client.LogInAsGuest();
        client.SignUp(AdminsAddress, prepared.Path());
        ASSERT_EQ(client.LogIn(AdminsAddress, "correct horse").status, 200);
        cookie = client.cookie;
        Database data(prepared.Path() / "backend.sqlite");
        data.Transaction([&data] {
            data.Run("UPDATE content SET json = json_set(json, '$.displayName', 'Changed')");
            data.Run("UPDATE levels SET json = json_set(json, '$.name', 'Changed')");
        });
        before = ContentIn(prepared);
    }

    // Everything that administrators can change, one string for each row.
    static ContentRows ContentIn(const TemporaryFolder& where) {
        ContentRows rows;
        Database data(where.Path() / "backend.sqlite");
        data.Transaction([&] {
            Rows found = data.Select(
                "SELECT json_array(kind, id, position, json, published, publishedAt) FROM content UNION ALL "
                "SELECT json_array(id, json, published) FROM levels UNION ALL "
                "SELECT json_array(user, type, json) FROM notifications");
            while (found.Next())
                rows.push_back(found.Text(0));
        });
        std::ranges::sort(rows);
        return rows;
    }

    // Rows that were added or removed, without their times and new ids.
    ContentRows ChangesIn(const TemporaryFolder& where) const {
        static const std::regex New(R"([0-9a-f]{24}|\d{4}-\d\d-\d\dT[\d:.]+Z)");
        ContentRows changes;
        std::ranges::set_symmetric_difference(before, ContentIn(where), std::back_inserter(changes));
        for (std::string& row : changes)
            row = std::regex_replace(row, New, "new");
        std::ranges::sort(changes);
        return changes;
    }

    // Returns a client that is logged in as the administrator. Sends a first request, which can take longer than the
    // one that the test measures.
    std::unique_ptr<TestClient> ClientOf(const ServerProcess& server) const {
        auto client = std::make_unique<TestClient>(server.Port());
        client->cookie = cookie;
        EXPECT_EQ(client->Send("GET", "/rewards").status, 200);
        return client;
    }

    void StartAnew() const {
        std::filesystem::remove_all(folder.Path());
        std::filesystem::copy(prepared.Path(), folder.Path(), std::filesystem::copy_options::recursive);
    }
};

TEST_F(AdminKillTest, AKilledRequestIsCarriedOutCompletelyOrNotAtAll) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    ASSERT_NO_FATAL_FAILURE(Prepare());
    const std::vector<AdminOrder> orders = AllAdminOrders();
    const char* setting = std::getenv("WARREN_KILLS");
    Random random(1);
    for (int kill = setting ? std::atoi(setting) : 4; kill > 0; --kill) {
        constexpr size_t Stride = 7; // takes every seventh request, so that a few kills cover all kinds
        const AdminOrder& order = orders[static_cast<size_t>(kill) * Stride % orders.size()];
        SCOPED_TRACE(std::string(order.verb) + " " + order.path);
        StartAnew();
        std::chrono::microseconds time(0);
        {
            const ServerProcess server(In(folder));
            const auto client = ClientOf(server);
            const auto begin = std::chrono::steady_clock::now();
            const TestClient::Answer response = client->Send(order.verb, order.path, order.json);
            time = std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now() - begin);
            EXPECT_EQ(response.status, 200) << response.body;
        }
        const ContentRows changes = ChangesIn(folder);
        EXPECT_FALSE(changes.empty());

        StartAnew();
        ServerProcess server(In(folder));
        const auto client = ClientOf(server);
        std::thread killer([&, delay = time * random.Next(120) / 100] {
            std::this_thread::sleep_for(delay);
            server.Kill();
        });
        const bool isAnswered = client->Send(order.verb, order.path, order.json).status == 200;
        killer.join();

        const ServerProcess next(In(folder));
        const ContentRows found = ChangesIn(folder);
        const bool isNew = found == changes;
        EXPECT_TRUE(isNew || (found.empty() && !isAnswered)) << found.size() << " rows of " << changes.size();
        // Sends the request again, as the administrator would. Some requests are refused if they were carried out
        // before.
        const int status = ClientOf(next)->Send(order.verb, order.path, order.json).status;
        EXPECT_TRUE(status == 200 || (isNew && (status == 400 || status == 404))) << status;
    }
}

} // namespace
} // namespace warren
