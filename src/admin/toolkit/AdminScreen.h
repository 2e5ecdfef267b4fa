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

// What an administrator sees: the managers above, a list on the left and one record on the right. An upright screen has
// room for the list or for the record.
//
// Made from the template "admin_screen".
class AdminScreen final : public Component {
public:
    // Back from the list, or from a record to it.
    Event<> onLeaveList;
    Event<> onLeaveRecord;

    void ShowList(std::string_view title, std::vector<AdminRow> rows, std::string_view whenEmpty);
    Form& ListActions() const { return *_listActions; }

    // Once the next list is there.
    static constexpr size_t LastRow = std::numeric_limits<size_t>::max();
    void ScrollTo(size_t row) { _wantedRow = row; }
    // Unless a row is wanted.
    void BeginAtTop() { _wantedRow = _wantedRow.value_or(0); }

    Form& RecordForm() const { return *_form; }
    void EditRecord(std::string_view title, Form::Fill fill);
    void CloseRecord();
    // Seen whenever no other record is open.
    void SetPageRecord(std::string title, Form::Fill fill);
    void RemovePageRecord() { _pageRecord.reset(); }

    // While the last request had no connection.
    void DisplayNoInternetGlyph(bool isShown) const;

    // The lines of the one record that the other doesn't have.
    std::vector<std::string> Compare(Form::Fill now, Form::Fill before) const;

    void OnCreate() override;

private:
    struct Record {
        std::string title;
        Form::Fill fill;
    };

    struct MovedRow {
        size_t place;
        const char* button; // by which it was moved
    };

    Canvas& GetCanvas() const;
    void AddManagers();
    void SayIfNothingIsThere(std::string_view words) const;
    std::string ChosenAction() const; // of the list; empty when there is none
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
    std::optional<size_t> _wantedRow;  // that shall be seen
    std::optional<MovedRow> _movedRow; // until the list shows it at its new place
    std::optional<Record> _pageRecord;
    bool _isRowOpen = false;     // its record is seen instead of the page's
    bool _isListCovered = false; // by a record, where there is no room for both
    Subscription _screenChanged;
};

} // namespace warren
