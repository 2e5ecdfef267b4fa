#pragma once

#include "admin/toolkit/IconChoice.h"
#include "ui/panels/Modal.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

class Button;

// Lets one choose by its picture what would else have to be typed by name. What is written into the field above narrows
// them down.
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
        IconChoice icon; // whose picture the button only borrows
        Button* button;
    };

    void Add(IconChoice icon, bool isCurrent, const OnSelect& onSelect);
    void Narrow(const std::string& text);

    std::vector<Cell> _cells;
};

} // namespace warren
