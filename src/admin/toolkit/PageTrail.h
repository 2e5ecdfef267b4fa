#pragma once

#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

namespace warren {

// The pages that the user has opened, for the back button. A page is a function that shows it, often only after a
// response. Until then the previous page stays visible.
class PageTrail {
public:
    using Page = std::function<void()>;

    void Open(Page page) {
        _pages.push_back(std::move(page));
        OpenAgain();
    }
    void OpenAgain() {
        _isOpening = true;
        const Page page = _pages.back(); // copied, because calling it may change `_pages`
        page();
    }
    // Opens the previous page. Returns false if there is none.
    bool OpenPrevious() {
        if (_pages.size() < 2)
            return false;
        _pages.pop_back();
        OpenAgain();
        return true;
    }
    size_t Length() const { return _pages.size(); }

    // Call this when a page is shown. Returns false if it is the same page as before.
    bool Arrive() {
        const bool isAnother = _pages.size() != _seen.size();
        if (std::exchange(_isOpening, false))
            _seen = _pages;
        return isAnother;
    }
    // Call this if a page can't be loaded. Goes back to the page that is still visible. Returns false if there is none.
    bool Stay() {
        const bool wasOpening = std::exchange(_isOpening, false);
        if (wasOpening && !_seen.empty())
            _pages = _seen;
        return !wasOpening || !_seen.empty();
    }

private:
    std::vector<Page> _pages;
    std::vector<Page> _seen; // `_pages` at the time when a page was last shown
    bool _isOpening = false;
};

} // namespace warren
