#pragma once

#include "admin/toolkit/AdminCell.h"
#include "admin/toolkit/Form.h"
#include "engine/Event.h"

#include <cstddef>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Canvas;
class ScrollList;

// What an administrator sees: the managers at the top, a list on the left and one record on the right. An upright
// screen shows either the list or the record.
//
// Made from the template "admin_screen".
class AdminScreen final : public Component {
public:
    // Raised by the back button of the list, and by the button that closes a record.
    Event<> onLeaveList;
    Event<> onLeaveRecord;

    void ShowList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty);
    Form& ListActions() const { return *_listActions; }

    // Scrolls to the row as soon as the next list is shown.
    static constexpr size_t LastRow = std::numeric_limits<size_t>::max();
    void ScrollTo(size_t row) { _wantedRow = row; }
    // Scrolls to the top, unless ScrollTo() was called.
    void BeginAtTop() { _wantedRow = _wantedRow.value_or(0); }

    Form& RecordForm() const { return *_form; }
    void EditRecord(std::string_view title, Form::Fill fill);
    void CloseRecord();
    // Sets the record that is shown while no other record is open.
    void SetPageRecord(std::string title, Form::Fill fill);
    void RemovePageRecord() { _pageRecord.reset(); }

    // Shows that the last request had no connection.
    void DisplayNoInternetGlyph(bool isShown) const;

    // The lines of `now` that `before` doesn't have.
    std::vector<std::string> Compare(Form::Fill now, Form::Fill before) const;

    void OnCreate() override;

private:
    struct Record {
        std::string title;
        Form::Fill fill;
    };

    struct MovedRow {
        size_t place;
        const char* button; // that has moved the row: "up" or "down"
    };

    Canvas& GetCanvas() const;
    void AddManagers();
    void ShowNoteIfEmpty(std::string_view words) const;
    std::string ChosenAction() const; // text of the selected action above the list; empty if there is none
    void KeepSelection(const std::string& action) const;
    void FollowRow(const MovedRow& row) const;
    void ShowRecord(const Record* record);
    void ShowPageRecord() { ShowRecord(_pageRecord ? &*_pageRecord : nullptr); }
    void Leave();
    void Arrange() const;
    void ArrangeManagers(bool isUpright) const;
    void PlaceToast(bool isUpright) const;

    ScrollList* _list = nullptr;
    Form* _listActions = nullptr;
    Form* _form = nullptr;
    std::vector<AdminRow> _rows;
    std::optional<size_t> _wantedRow;  // the row to scroll to once the list is shown
    std::optional<MovedRow> _movedRow; // empty once the list shows the row at its new position
    std::optional<Record> _pageRecord;
    bool _isRowOpen = false;     // the record of a row is shown instead of the page's
    bool _isListCovered = false; // a record hides the list if the screen is upright
    Subscription _screenChanged;
};

} // namespace warren
