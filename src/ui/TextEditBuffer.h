#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace warren {

// A text with a caret and a selection, and what the keys do to it. Positions are in bytes. They are always between
// characters as the player sees them, even if one consists of several code points.
class TextEditBuffer {
public:
    bool isMultiLine = false;
    size_t maxLength = 0; // in UTF-16 units, like all limits for texts; 0: no limit

    const std::string& Text() const { return _text; }
    void Set(std::string_view text); // moves the caret to the end

    size_t Caret() const { return _caret; }
    size_t SelectionBegin() const { return _anchor < _caret ? _anchor : _caret; }
    size_t SelectionEnd() const { return _anchor < _caret ? _caret : _anchor; }
    bool HasSelection() const { return _anchor != _caret; }
    std::string_view Selected() const {
        return std::string_view(_text).substr(SelectionBegin(), SelectionEnd() - SelectionBegin());
    }

    // Moves the caret. If `isSelecting`, the other end of the selection stays where it is.
    void MoveTo(size_t place, bool isSelecting = false);
    void MoveLeft(bool isSelecting, bool byWord = false);
    void MoveRight(bool isSelecting, bool byWord = false);
    void SelectAll();

    // Replaces the selection. Text beyond the maximum length is left out. Control characters are removed or replaced by
    // spaces, and so are line breaks if the text has only one line.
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
