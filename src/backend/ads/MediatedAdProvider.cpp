/*
 * Chooses among advertising networks by a priority list that is read anew for each decision.
 * Loading asks all listed networks, while showing prefers the requested one and otherwise takes
 * the first that is ready. Each attempt to show ends in `CompleteShow`, which raises the event
 * before the caller gets the result.
 */
#include "backend/ads/MediatedAdProvider.h"

#include "core/Logger.h"

#include <algorithm>
#include <utility>

namespace warren {

MediatedAdProvider::MediatedAdProvider(std::vector<std::unique_ptr<IAdProvider>> providers, Priority priority)
    : _priority(std::move(priority)) {
    // The pointers must not be null. If two providers have the same id, the later one replaces the
    // earlier.
    for (auto& provider : providers) {
        const std::string id(provider->ProviderId());
        _adProviderById[id] = std::move(provider);
    }
}

std::vector<std::string> MediatedAdProvider::GetAdProviderPriority() const {
    std::vector<std::string> priority = _priority();
    // An empty list selects this built-in order, rather than switching advertisements off.
    return priority.empty() ? std::vector<std::string>{"engine-ads", "admob", "awesome-ads"} : priority;
}

IAdProvider* MediatedAdProvider::Find(std::string_view id) const {
    const auto found = _adProviderById.find(id);
    return found == _adProviderById.end() ? nullptr : found->second.get();
}

IAdProvider* MediatedAdProvider::ReadyAdProvider() const {
    for (const std::string& id : GetAdProviderPriority()) {
        IAdProvider* provider = Find(id);
        // The list may name networks that have no provider here, so these are skipped.
        if (provider && provider->IsAdReady())
            return provider;
    }
    return nullptr;
}

Task<bool> MediatedAdProvider::LoadAds() {
    LogInfo(*this, "LoadAds");
    if (_adProviderById.empty()) {
        LogInfo(*this, "No ad providers to load");
        co_return false;
    }
    // Starts all loads before waiting for the first, so that a slow network doesn't delay the
    // others.
    std::vector<Task<bool>> loads;
    for (const std::string& id : GetAdProviderPriority()) {
        if (IAdProvider* provider = Find(id))
            loads.push_back(provider->LoadAd());
    }
    bool isLoaded = false;
    // Awaits each load even after a success. The results false, true, false give true.
    for (Task<bool>& load : loads) {
        if (co_await load)
            isLoaded = true;
    }
    LogInfo(*this, "LoadAds complete");
    co_return isLoaded;
}

Task<ShownAd> MediatedAdProvider::ShowAd(IAdProvider& provider) {
    displayedAdProviderId = provider.ProviderId();
    ShownAd shown = co_await provider.ShowAd();
    // Cleared before the event is raised, so that its handlers no longer see an advertisement on
    // the screen.
    displayedAdProviderId.clear();
    co_return CompleteShow(std::move(shown));
}

ShownAd MediatedAdProvider::CompleteShow(ShownAd shown) const {
    onShowAdComplete.Raise(shown);
    return shown;
}

Task<ShownAd> MediatedAdProvider::LoadIfNeededAndShowAd(std::string requestedId) {
    LogInfo(*this, "LoadIfNeededAndShowAd for provider: " + requestedId);
    displayedAdProviderId.clear();
    const std::vector<std::string> priority = GetAdProviderPriority();
    // An empty id isn't checked against the list. With the list {"admob"}, a request for
    // "awesome-ads" isn't allowed, and "admob" is tried instead.
    const bool isAllowed = requestedId.empty() || std::ranges::find(priority, requestedId) != priority.end();
    IAdProvider* requested = isAllowed ? Find(requestedId) : nullptr;
    if (requested && requested->IsAdReady()) {
        LogInfo(*this, "Ad is ready, showing ad");
        co_return co_await ShowAd(*requested);
    }
    if (!isAllowed)
        LogInfo(*this,
                "Ad provider priority does not allow displaying " + requestedId + ", trying any ready ad provider");
    else
        LogInfo(*this, requested ? "Ad is not ready, showing ready ad"
                                 : "Provider does not exist, trying any ready ad provider");
    // Chosen before the requested network starts to load, so the player gets an advertisement that
    // is ready now.
    IAdProvider* ready = ReadyAdProvider();
    if (requested)
        (void)requested->LoadAd(); // so that the requested network has an advertisement next time
    if (!ready) {
        LogInfo(*this, "No ready ad providers exist, failing");
        // Goes through `CompleteShow` too, so that listeners also hear of attempts that showed
        // nothing.
        co_return CompleteShow({std::move(requestedId), ShowResult::Failed, "No ad providers are ready"});
    }
    LogInfo(*this, "Ready ad provider found, showing ad");
    co_return co_await ShowAd(*ready);
}

} // namespace warren
