/*
 * Shows a grid of icons in a modal and passes the name of the chosen one to the caller. Display()
 * creates the modal, adds a button for each icon and only then shows it. The buttons are kept in
 * `_cells`, where Narrow() hides those that don't match the search text.
 */
#include "admin/toolkit/IconSelector.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "core/StringExtensions.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/Scroll.h"
#include "ui/TextField.h"

#include <algorithm>
#include <utility>

namespace warren {

void IconSelector::Display(const Scene& scene, std::vector<IconChoice> icons, const std::string& current,
                           OnSelect onSelect) {
    ModalDisplayer& modals = *ModalDisplayer::TopMostDisplayer(scene);
    auto& selector = modals.Create<IconSelector>("IconSelector");
    // Runs the caller's action through DismissModal() rather than directly. The name is copied,
    // because the button that holds it belongs to the modal being dismissed.
    const OnSelect choose = [&modals, onSelect = std::move(onSelect)](const std::string& name) {
        modals.DismissModal([onSelect, name] { onSelect(name); });
    };
    for (IconChoice& icon : icons) {
        const bool isCurrent = icon.name == current;
        selector.Add(std::move(icon), isCurrent, choose);
    }
    modals.DisplayModal(selector);
}

void IconSelector::OnCreate() {
    Modal::OnCreate();
    auto& search = Child<TextField>(*this, "search");
    search.onValueChanged.AddForever([this](const std::string& text) { Narrow(text); });
    // Makes the modal as large as the screen allows.
    constexpr Vector2 Others = {40, 150};
    constexpr Vector2 Most = {720, 430};
    // Leaves space for what surrounds the icons, then applies the upper limits. A canvas of 600 by
    // 400 gives 560 by 250, and one of 1000 by 800 gives 720 by 430.
    const Vector2 room = GetComponent<Element>()->GetCanvas()->Root().Size() - Others;
    GetComponent<Element>()->EditPlace().width = std::min(room.x, Most.x);
    Child<Scroll>(*this, "icons").GetComponent<Element>()->EditPlace().height = std::min(room.y, Most.y);
}

void IconSelector::Add(IconChoice icon, bool isCurrent, const OnSelect& onSelect) {
    const Element& grid = Child<Element>(*this, "grid");
    Button& button = grid.GetCanvas()->Make<Button>("icon_choice", &grid.Owner());
    Child<Label>(button, "Text").SetText(icon.title);
    Child<Element>(button, "current").Owner().SetActive(isCurrent);
    Child<Picture>(button, "picture").Owner().SetActive(icon.picture != nullptr);
    Child<Picture>(button, "picture").SetSprite(icon.picture.get());
    Child<Picture>(button, "picture").SetColor(icon.color);
    ItemSkeletonGraphic& figure = ItemSkeletonGraphic::In(button, "figure");
    figure.Owner().SetActive(icon.figure.has_value());
    if (icon.figure)
        figure.Configure(*icon.figure, "front");
    button.onClick.AddForever([onSelect, name = icon.name] { onSelect(name); });
    // Moved last, because the lines above still read `icon`. The picture stays at the same
    // address, so the plain pointer given to the button remains valid.
    _cells.push_back({std::move(icon), &button});
}

// Ignores case and accepts a match in either the name or the title. An empty text is found in
// everything, so clearing the field brings all icons back.
void IconSelector::Narrow(const std::string& text) {
    const std::string wanted = StringExtensions::ToLower(text);
    const auto has = [&wanted](const std::string& name) {
        return StringExtensions::ToLower(name).find(wanted) != std::string::npos;
    };
    for (const Cell& cell : _cells)
        cell.button->Owner().SetActive(has(cell.icon.name) || has(cell.icon.title));
    Child<Scroll>(*this, "icons").SetScrollPosition(0);
}

} // namespace warren
