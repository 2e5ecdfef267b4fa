#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace warren {

// A text under a caret: what keys do to it. Places are in bytes and always lie between characters as people see
// them, however many codes they consist of.
class TextEditBuffer {
public:
    bool isMultiLine = false;
    size_t maxLength = 0; // in UTF-16 units, as everything that checks lengths; 0: no limit

    const std::string& Text() const { return _text; }
    void Set(std::string_view text); // the caret stands at the end

    size_t Caret() const { return _caret; }
    size_t SelectionBegin() const { return _anchor < _caret ? _anchor : _caret; }
    size_t SelectionEnd() const { return _anchor < _caret ? _caret : _anchor; }
    bool HasSelection() const { return _anchor != _caret; }
    std::string_view Selected() const {
        return std::string_view(_text).substr(SelectionBegin(), SelectionEnd() - SelectionBegin());
    }

    // Selecting leaves the other end of the selection where it is.
    void MoveTo(size_t place, bool isSelecting = false);
    void MoveLeft(bool isSelecting, bool byWord = false);
    void MoveRight(bool isSelecting, bool byWord = false);
    void SelectAll();

    // In place of what is selected; what doesn't fit any more is left out. Control characters are dropped or become
    // spaces, and so do line breaks in a text of one line.
    void Insert(std::string_view text);
    void EraseLeft(bool byWord = false);
    void EraseRight(bool byWord = false);

    size_t Previous(size_t place, bool byWord = false) const;
    size_t Next(size_t place, bool byWord = false) const;

private:
    void EraseSelection();

    std::string _text;
    size_t _caret = 0;
    size_t _anchor = 0;
};

} // namespace warren
