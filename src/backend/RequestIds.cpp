#include "backend/RequestIds.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "backend/Worker.h"
#include "backend/records/User.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Files.h"
#include "engine/PerGame.h"
#include "engine/Record.h"

#include <algorithm>
#include <ctime>

namespace warren {

namespace {

constexpr std::string_view Header = "Request-Id";
constexpr int IdLength = 32;

std::optional<std::filesystem::path> FileOf(std::string_view userId) {
    return User::FileOf("open_requests", userId);
}

std::string AreaOf(const WebRequest& request) {
    const std::string path = Url::PathAndQuery(request.url);
    return (request.method == "GET" ? "GET " : "") + path.substr(0, path.find_first_of("/?", 1));
}

std::string DigestOf(const WebRequest& request, std::string_view body) {
    const std::string line = request.method + " " + Url::PathAndQuery(request.url) + "\n";
    // Leaves out the body if the player creates a level. New levels have a random theme and random ids, so a retry has
    // another body, but must count as the same request.
    const bool isSameWithAnyText = request.stake == WebRequest::Stake::Gift;
    return StringExtensions::ToSHA256(line + std::string(isSameWithAnyText ? "" : body),
                                      ServerContext::Instance().deviceToken);
}

template<class T> bool IsAtStake(const T& request) {
    return request.stake != WebRequest::Stake::Nothing;
}

// Whether the request is too old to be retried. The player's next identical request is then a new one.
bool IsOver(const RequestIds::Open& open) {
    constexpr int64_t Minute = 60;
    return std::time(nullptr) - open.beganAt > (IsAtStake(open) ? 24 * 60 * Minute : 10 * Minute);
}

} // namespace

RequestIds& RequestIds::Instance() {
    static PerGame<RequestIds> ids;
    return *ids;
}

// Gives the request its id. Requests that only fetch data need none, nor do large bodies: those are levels, and saving
// one twice is harmless.
void RequestIds::Begin(WebRequest& request, std::string_view body) {
    if ((request.method == "GET" && !IsAtStake(request)) || body.size() >= Worker::Large)
        return;
    LoadRequestsOfPlayer();
    std::erase_if(_open, [](const Open& open) { return !open.isUnderWay && IsOver(open); });
    const std::string text = DigestOf(request, body);
    auto open = std::ranges::find_if(_open, [&](const Open& each) { return !each.isUnderWay && each.text == text; });
    if (open == _open.end()) {
        _open.push_back({.id = StringExtensions::RandomAlphaNumericString(IdLength),
                         .area = AreaOf(request),
                         .text = text,
                         .beganAt = std::time(nullptr),
                         .stake = request.stake});
        open = std::prev(_open.end());
    }
    open->isUnderWay = true;
    open->isBeingSettled = false;
    request.headers.Set(Header, open->id);
    if (IsAtStake(request))
        Save();
}

void RequestIds::End(const WebRequest& request, bool isHeard) {
    const auto ended = std::ranges::find(_open, request.headers.Get(Header), &Open::id);
    if (ended == _open.end())
        return;
    ended->isUnderWay = false;
    if (!isHeard)
        return;
    const std::string id = ended->id;
    const bool stays = request.stake == WebRequest::Stake::FirstStep;
    const auto isDone = [&, area = ended->area](const Open& open) {
        return open.id == id ? !stays : !open.isUnderWay && open.area == area;
    };
    const bool wasAtStake =
        std::ranges::any_of(_open, [&](const Open& open) { return IsAtStake(open) && isDone(open); });
    std::erase_if(_open, isDone);
    if (wasAtStake)
        Save();
}

bool RequestIds::IsBusy(const std::string& area) const {
    return std::ranges::any_of(_open, [&](const Open& open) { return open.isUnderWay && open.area == area; });
}

// Leaves out a deal while a request to the same area, such as "/purchases", is running: that request may be the deal's
// next step, so its outcome is still open.
std::vector<std::string> RequestIds::BeginToSettle() {
    using enum WebRequest::Stake;
    LoadRequestsOfPlayer();
    std::vector<std::string> ids;
    for (Open& open : _open) {
        open.isBeingSettled = (open.stake == Deal || open.stake == FirstStep) && !IsBusy(open.area);
        if (open.isBeingSettled)
            ids.push_back(open.id);
    }
    return ids;
}

// Returns whether a deal was carried out. Leaves out deals that the player has repeated in the meantime, because the
// response to the repeated request shows the outcome.
bool RequestIds::Settle(const std::vector<std::string>& done) {
    const bool hasNews = std::ranges::any_of(_open, [&](const Open& open) {
        return open.isBeingSettled && open.stake == WebRequest::Stake::Deal && std::ranges::count(done, open.id) > 0;
    });
    std::erase_if(_open, &Open::isBeingSettled);
    Save();
    return hasNews;
}

void RequestIds::LoadRequestsOfPlayer() {
    if (std::exchange(_userId, User::Current().id) == User::Current().id)
        return;
    _open.clear();
    const auto file = FileOf(_userId);
    std::error_code ignored;
    if (!file || !std::filesystem::exists(*file, ignored))
        return;
    if (auto stored = FileManager::LoadObjectFromFile<std::vector<Open>>(*file))
        _open = std::move(*stored);
}

// Uses a fast write that doesn't wait for the disk, because it runs before each request is sent.
void RequestIds::Save() const {
    const auto file = FileOf(_userId);
    if (!file)
        return;
    std::vector<Open> stored;
    std::ranges::copy_if(_open, std::back_inserter(stored), IsAtStake<Open>);
    if (const std::error_code error = Files::Note(*file, ToJson(stored)))
        Logger::Warn("RequestIds", "A restart will forget what is under way: " + error.message());
}

template<> Record<RequestIds::Open> Describe() {
    return {
        {"id", &RequestIds::Open::id},           {"area", &RequestIds::Open::area},   {"text", &RequestIds::Open::text},
        {"beganAt", &RequestIds::Open::beganAt}, {"stake", &RequestIds::Open::stake},
    };
}

} // namespace warren
