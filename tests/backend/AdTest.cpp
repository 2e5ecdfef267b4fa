/*
 * Tests how one provider chooses among several advertising networks. Mediate() builds it from fake
 * networks, each with an id and a readiness, and a list of priorities. The tests ask for an
 * advertisement and see from the id or the result which network was used.
 */
#include "backend/ads/MediatedAdProvider.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

// Loading makes the network ready and showing uses that up. Neither waits for anything, so the
// tests can ask for Result() without running a loop.
class Network final : public IAdProvider {
public:
    Network(std::string id, bool isReady) : _id(std::move(id)), _isReady(isReady) {}

    std::string_view ProviderId() const override { return _id; }
    Task<bool> LoadAd() override {
        _isReady = true;
        co_return true;
    }
    bool IsAdReady() const override { return _isReady; }
    Task<ShownAd> ShowAd() override {
        _isReady = false;
        co_return ShownAd{_id};
    }

private:
    std::string _id;
    bool _isReady;
};

MediatedAdProvider Mediate(const std::vector<std::pair<std::string, bool>>& networks,
                           const std::vector<std::string>& priority) {
    std::vector<std::unique_ptr<IAdProvider>> providers;
    for (const auto& [id, isReady] : networks)
        providers.push_back(std::make_unique<Network>(id, isReady));
    // The lambda keeps its own copy of the list, since the caller's is often a temporary that is
    // gone when the provider asks for it.
    return {std::move(providers), [priority] { return priority; }};
}

TEST(Ads, PrefersTheRequestedNetworkThenTheFirstReadyOne) {
    // Takes the provider by value, so each case starts with fresh networks.
    const auto shown = [](MediatedAdProvider provider, const std::string& requested) {
        return provider.LoadIfNeededAndShowAd(requested).Result().providerId;
    };
    EXPECT_EQ(shown(Mediate({{"a", true}, {"b", true}}, {"b", "a"}), ""), "b");
    EXPECT_EQ(shown(Mediate({{"a", true}, {"b", true}}, {"b", "a"}), "a"), "a");
    EXPECT_EQ(shown(Mediate({{"a", true}, {"b", true}}, {"b"}), "a"), "b") << "network a isn't in the priority list";
    EXPECT_EQ(shown(Mediate({{"a", false}, {"b", true}}, {"a", "b"}), "a"), "b") << "network a isn't ready";
    EXPECT_EQ(shown(Mediate({{"admob", true}}, {}), ""), "admob")
        << "without a configured priority, the default one must be used";
}

TEST(Ads, WithoutANetworkThereAreNoAds) {
    MediatedAdProvider none = Mediate({}, {});
    EXPECT_FALSE(none.LoadAds().Result());
    EXPECT_FALSE(none.HasAdReady());
    EXPECT_EQ(none.LoadIfNeededAndShowAd("engine-ads").Result().result, ShowResult::Failed);

    // The request itself fails because nothing is ready, but it starts loading, which turns
    // `_isReady` to true for the next one.
    MediatedAdProvider slow = Mediate({{"a", false}}, {"a"});
    EXPECT_EQ(slow.LoadIfNeededAndShowAd("a").Result().result, ShowResult::Failed);
    EXPECT_TRUE(slow.HasAdReady()) << "an advertisement must be ready for the next request";
}

} // namespace
} // namespace warren
