#pragma once

#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

namespace warren {

// The way through the pages of a screen. A page is a function that shows it, often only once an answer has come; until
// then one is still on the page before.
class PageTrail {
public:
    using Page = std::function<void()>;

    void Open(Page page) {
        _pages.push_back(std::move(page));
        OpenAgain();
    }
    void OpenAgain() {
        _isOpening = true;
        const Page page = _pages.back(); // it may open another
        page();
    }
    // False on the first page.
    bool OpenPrevious() {
        if (_pages.size() < 2)
            return false;
        _pages.pop_back();
        OpenAgain();
        return true;
    }
    size_t Length() const { return _pages.size(); }

    // The page is seen now. False when it already was.
    bool Arrive() {
        const bool isAnother = _pages.size() != _seen.size();
        if (std::exchange(_isOpening, false))
            _seen = _pages;
        return isAnother;
    }
    // The page can't be had, so one stays on that before. False when there is none.
    bool Stay() {
        const bool wasOpening = std::exchange(_isOpening, false);
        if (wasOpening && !_seen.empty())
            _pages = _seen;
        return !wasOpening || !_seen.empty();
    }

private:
    std::vector<Page> _pages;
    std::vector<Page> _seen; // as they were when the last one was seen
    bool _isOpening = false;
};

} // namespace warren
