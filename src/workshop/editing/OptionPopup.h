#pragma once

#include "workshop/editing/OptionChoices.h"

namespace warren {

class Button;
class TileObjectMenu;

// Opens in the tile editor for options with more choices than on and off. Made from the template "option_popup".
class OptionPopup final : public Component {
public:
    bool IsOpen() const { return _open != nullptr; }
    TileObjectOption Option() const { return _open ? _option : TileObjectOption::Undefined; }

    void Open(const OptionChoices::Context& context, TileObjectOption option);
    void Close() { _open = nullptr; }

    void Show(const KindPictures& pictures); // call once a frame

    ChoiceBar& Cards() const { return *_choices; }

    void OnCreate() override;

private:
    void Choose(int index);

    std::unique_ptr<OptionChoices> _open;
    TileObjectOption _option = TileObjectOption::Undefined;
    ChoiceBar* _choices = nullptr;
    ChoiceBar* _relatives = nullptr;
    TileObjectMenu* _features = nullptr;
    Button* _left = nullptr;
    Button* _right = nullptr;
    Button* _remove = nullptr;
};

} // namespace warren
