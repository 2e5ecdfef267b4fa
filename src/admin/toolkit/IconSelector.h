#pragma once

#include "admin/toolkit/IconChoice.h"
#include "ui/panels/Modal.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Button;

// Lets the user choose a name by its picture instead of typing it. The field above the pictures filters them.
//
//     IconSelector::Display(scene, icons, item.skinName, [&](const std::string& name) { ... });
//
// Made from the template "IconSelector".
class IconSelector final : public Modal {
public:
    using OnSelect = std::function<void(const std::string& name)>;

    static void Display(const Scene& scene, std::vector<IconChoice> icons, const std::string& current,
                        OnSelect onSelect);

    void OnCreate() override;

private:
    struct Cell {
        IconChoice icon; // owns the picture that the button shows
        Button* button;
    };

    void Add(IconChoice icon, bool isCurrent, const OnSelect& onSelect);
    void Narrow(const std::string& text);

    std::vector<Cell> _cells;
};

} // namespace warren
