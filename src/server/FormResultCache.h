#pragma once

#include "server/WebPage.h"

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace warren {

// Keeps the result pages of forms for two minutes. If a player clicks twice, or submits a form again because there was
// no response, the first result is shown again. Kept in memory only, since a page may contain a password. Only used
// inside transactions, so it needs no lock.
class FormResultCache {
public:
    // Stores the result page of a form, and returns it. `sent` identifies the submitted form.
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
