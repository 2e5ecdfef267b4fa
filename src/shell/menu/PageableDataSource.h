#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace warren {

// The entries of a list that the backend sends page by page. `Response` has the entries as `result`. Unless it is the
// last page, `nextPage` is the number of the next one.
template<class Response> class PageableDataSource {
public:
    using Item = typename decltype(Response::result)::value_type;

    int Page() const { return static_cast<int>(_pages.size()); } // number of the next page to request, from 0
    const std::vector<Response>& Pages() const { return _pages; }
    const std::vector<Item>& CellItems() const { return _cellItems; }
    std::vector<Item>& CellItems() { return _cellItems; }

    bool IsLoaded() const { return !_pages.empty(); }
    bool HasMore() const { return IsLoaded() && _pages.back().nextPage.value_or(0) > 0; }

    void Clear() {
        _pages.clear();
        _cellItems.clear();
    }
    void UpsertPage(Response response) {
        _cellItems.insert(_cellItems.end(), response.result.begin(), response.result.end());
        _pages.push_back(std::move(response));
    }

    // Replaces a page that was fetched again. If it is now the last one, removes the pages after it.
    void ReplacePage(size_t page, Response response) {
        _pages.at(page) = std::move(response);
        if (_pages[page].nextPage.value_or(0) <= 0)
            _pages.resize(page + 1);
        _cellItems.clear();
        for (const Response& each : _pages)
            _cellItems.insert(_cellItems.end(), each.result.begin(), each.result.end());
    }

private:
    std::vector<Response> _pages;
    std::vector<Item> _cellItems;
};

} // namespace warren
