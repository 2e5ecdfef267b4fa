#pragma once

#include "backend/records/User.h"
#include "engine/Routine.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string>
#include <vector>

namespace warren {

class ScrollList;
class TextField;

// Finds players by a part of their names, a moment after the last key press. Starts with the previous search, which is
// kept until the program ends.
class SearchPageContent final : public PulloutPageContent {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;

private:
    void DelayedSearch();
    void FetchSearchResults();
    Routine Fetch(std::string term);
    void Show(std::vector<ZiduzezoUser> users, bool hasSearched);

    TextField* _field = nullptr;
    ScrollList* _list = nullptr;
    std::string _shownTerm; // the term whose results are shown
    RoutineHandle _delay;
    RoutineHandle _search;
    ActivityView::Guard _busy;
    std::vector<ZiduzezoUser> _users;
};

} // namespace warren
