#pragma once

#include "server/WebPage.h"

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace warren {

// Who clicks twice sees only what his second click is answered, and so does he who sends a form again because no answer
// came. For a while that is the page of the first time, for nobody but him. In memory alone, since it may tell a
// password; used inside of transactions, one at a time.
class FormResultCache {
public:
    // By what was sent from the form that has led there.
    WebPage Keep(const std::string& sent, WebPage page) {
        constexpr size_t MaxPages = 1000;
        constexpr std::chrono::minutes Time(2);
        std::erase_if(_pages, [](const auto& known) { return known.second.IsOld(); });
        if (_pages.size() < MaxPages)
            _pages[sent] = {Clock::now() + Time, page};
        return page;
    }

    std::optional<WebPage> Find(const std::string& sent) const {
        const auto known = _pages.find(sent);
        return known == _pages.end() || known->second.IsOld() ? std::nullopt : std::optional(known->second.page);
    }

private:
    using Clock = std::chrono::steady_clock;
    struct Shown {
        Clock::time_point end;
        WebPage page;

        bool IsOld() const { return Clock::now() > end; }
    };
    std::map<std::string, Shown> _pages;
};

} // namespace warren
