/*
 * Edits UTF-8 text by moving two byte positions, the caret and the anchor, between which the
 * selection lies. ICU finds the borders of characters and words, so that a step or a deletion
 * doesn't split a character. Erasing first turns the piece to remove into a selection and then
 * erases that; inserting erases the selection, cleans the new text and shortens it to the limit.
 */
#include "ui/TextEditBuffer.h"

#include "engine/Utf16.h"

#include <unicode/brkiter.h>
#include <unicode/utext.h>

#include <algorithm>
#include <memory>

namespace warren {

namespace {

// Calls ask(iterator) with an iterator over the characters or words of the text. Returns the position that `ask` has
// found, or `otherwise` if there is none.
template<class Ask> size_t WithBreaks(std::string_view text, bool byWord, size_t otherwise, Ask ask) {
    UErrorCode error = U_ZERO_ERROR;
    const auto make = byWord ? &icu::BreakIterator::createWordInstance : &icu::BreakIterator::createCharacterInstance;
    const std::unique_ptr<icu::BreakIterator> iterator(make(icu::Locale::getRoot(), error));
    // For UTF-8, a UText counts in bytes, so the positions of the iterator can be used as indices
    // of the string without conversion.
    UText* source = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &error);
    int32_t place = icu::BreakIterator::DONE;
    if (U_SUCCESS(error)) {
        iterator->setText(source, error);
        place = ask(*iterator);
    }
    utext_close(source);
    // DONE also stands for a failure of ICU. Previous() then goes to the beginning of the text,
    // and Next() to its end.
    return place == icu::BreakIterator::DONE ? otherwise : static_cast<size_t>(place);
}

std::string Writable(std::string_view text, bool isMultiLine) {
    std::string written;
    for (const char character : text) {
        if (character == '\n' && isMultiLine)
            written += character;
        else if (character == '\n' || character == '\t')
            written += ' ';
        else if (static_cast<unsigned char>(character) >= ' ' && character != '\x7f')
            written += character;
    }
    return written;
}

} // namespace

void TextEditBuffer::Set(std::string_view text) {
    _text = text;
    _caret = _anchor = _text.size();
}

size_t TextEditBuffer::Previous(size_t place, bool byWord) const {
    return WithBreaks(_text, byWord, 0, [&](icu::BreakIterator& breaks) {
        int32_t before = breaks.preceding(static_cast<int32_t>(place));
        // There is a word border before a space too. In "one two", going left from 4 first finds
        // 3, which is a space, and then goes on to 0.
        while (byWord && before > 0 && _text[static_cast<size_t>(before)] == ' ')
            before = breaks.previous();
        return before;
    });
}

size_t TextEditBuffer::Next(size_t place, bool byWord) const {
    return WithBreaks(_text, byWord, _text.size(), [&](icu::BreakIterator& breaks) {
        int32_t behind = breaks.following(static_cast<int32_t>(place));
        // Skips spaces up to the next word: in "one two", going right from 0 finds 3 and then 4.
        while (byWord && behind != icu::BreakIterator::DONE && static_cast<size_t>(behind) < _text.size() &&
               _text[static_cast<size_t>(behind)] == ' ')
            behind = breaks.next();
        return behind;
    });
}

void TextEditBuffer::MoveTo(size_t place, bool isSelecting) {
    _caret = std::min(place, _text.size());
    if (!isSelecting)
        _anchor = _caret;
}

// Moves the caret. If text is selected, and `isSelecting` is false, moves it to the beginning of the selection.
void TextEditBuffer::MoveLeft(bool isSelecting, bool byWord) {
    MoveTo(HasSelection() && !isSelecting ? SelectionBegin() : Previous(_caret, byWord), isSelecting);
}

void TextEditBuffer::MoveRight(bool isSelecting, bool byWord) {
    MoveTo(HasSelection() && !isSelecting ? SelectionEnd() : Next(_caret, byWord), isSelecting);
}

void TextEditBuffer::SelectAll() {
    _anchor = 0;
    _caret = _text.size();
}

void TextEditBuffer::EraseSelection() {
    const size_t begin = SelectionBegin();
    _text.erase(begin, SelectionEnd() - begin);
    _caret = _anchor = begin;
}

void TextEditBuffer::Insert(std::string_view text) {
    // Comes first, so that the replaced text doesn't count towards the limit.
    EraseSelection();
    TextEditBuffer added;
    added.Set(Writable(text, isMultiLine));
    if (maxLength > 0) {
        const size_t used = ToUtf16(_text).size();
        // Set() has left the caret of `added` at its end, so whole characters are dropped from
        // there. With a limit of 5 and "abcd" in the field, "xyz" is shortened to "x". An emoji of
        // two UTF-16 units doesn't fit into the one unit that is left, and is dropped completely.
        while (!added._text.empty() && used + ToUtf16(added._text).size() > maxLength)
            added.EraseLeft();
    }
    _text.insert(_caret, added._text);
    MoveTo(_caret + added._text.size());
}

void TextEditBuffer::EraseLeft(bool byWord) {
    if (!HasSelection())
        _anchor = Previous(_caret, byWord);
    EraseSelection();
}

void TextEditBuffer::EraseRight(bool byWord) {
    if (!HasSelection())
        _anchor = Next(_caret, byWord);
    EraseSelection();
}

} // namespace warren
