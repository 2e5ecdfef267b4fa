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

// How a text field shows what is written in it: letters, selection and caret, which is always in sight. They are parts
// of the field's template.
class TextFieldView {
public:
    enum class Focus { None, Reading, Writing };

    void FindParts(const Component& field);

    // What is still being composed by an input method stands at the caret. A password shows as dots.
    void Show(const TextEditBuffer& text, const std::string& composed, bool isPassword, Focus focus);

    // Nearest to a point of the canvas.
    size_t PlaceAt(Vector2 position, const TextEditBuffer& text) const;
    // Of the line above or below the caret.
    size_t PlaceBeside(const TextEditBuffer& text, int lines) const;
    // At the ends of the caret's line.
    size_t LineBegin(const TextEditBuffer& text) const;
    size_t LineEnd(const TextEditBuffer& text) const;

    void Blink(float seconds);

    // Of several lines, when they are higher than their field.
    float HiddenHeight() const;
    void Scroll(float way) const;

private:
    size_t ByteOf(const TextEditBuffer& text, size_t place) const; // in what is shown
    size_t PlaceOf(const TextEditBuffer& text, size_t byte) const;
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
