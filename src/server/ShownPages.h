#pragma once

#include "server/Mailbox.h"

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace warren {

// Who clicks twice sees only what his second click is answered, and so does he who asks again because no answer came.
// For a while that is the page of the first time; one that he can't do without for an hour. In memory alone, since it
// may tell a password; used inside of transactions, one at a time.
class ShownPages {
public:
    // By the link that has led there, which leads nowhere from now on.
    WebPage Keep(const std::string& link, WebPage page, std::chrono::minutes time = std::chrono::minutes(1)) {
        constexpr size_t Most = 1000;
        std::erase_if(_pages, [](const auto& known) { return known.second.IsOld(); });
        if (_pages.size() < Most)
            _pages[link] = {Clock::now() + time, page};
        return page;
    }

    std::optional<WebPage> Find(const std::string& link) const {
        const auto known = _pages.find(link);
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
