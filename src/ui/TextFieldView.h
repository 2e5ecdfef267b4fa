#pragma once

#include "engine/Vector.h"

#include <string>
#include <vector>

namespace warren {

class Component;
class TextEditBuffer;
class Element;
class Label;
class SceneObject;
class TextSelection;

// Displays the content of a text field. The text, the selection and the caret are children in the field's template. The
// text scrolls so that the caret is always visible.
class TextFieldView {
public:
    enum class Focus { None, Reading, Writing };

    void FindParts(const Component& field);

    // `composed` is text of an input method that isn't confirmed yet; it appears at the caret. A password appears as
    // dots.
    void Show(const TextEditBuffer& text, const std::string& composed, bool isPassword, Focus focus);

    // The position in the text that is nearest to a point of the canvas.
    size_t PlaceAt(Vector2 position, const TextEditBuffer& text) const;
    // The position that is `lines` lines below the caret; above it if `lines` is negative.
    size_t PlaceBeside(const TextEditBuffer& text, int lines) const;
    // The beginning and the end of the line that has the caret.
    size_t LineBegin(const TextEditBuffer& text) const;
    size_t LineEnd(const TextEditBuffer& text) const;

    void Blink(float seconds);

    // How much of a multi-line text is hidden, because it is higher than its field.
    float HiddenHeight() const;
    void Scroll(float way) const;

private:
    size_t ByteOf(const TextEditBuffer& text, size_t place) const; // converts `place` to a position in the shown text
    size_t PlaceOf(const TextEditBuffer& text, size_t byte) const; // the reverse of ByteOf()
    void MarkSelection(size_t begin, size_t end) const;
    void KeepColumnInSight(float x) const;
    void KeepLineInSight(float y) const;

    Element* _line = nullptr;
    Element* _caret = nullptr;
    TextSelection* _selection = nullptr;
    Label* _label = nullptr;
    SceneObject* _placeholder = nullptr;
    std::string _shown;
    std::string _composed;
    bool _isPassword = false;
    float _blink = 0;
};

} // namespace warren
