/*
 * Shows a row or grid of cards, one per choice, and reports which one the player picks. Show()
 * compares the new choices with the last ones and makes new cards only if their number differs;
 * otherwise it just updates the existing ones. Clicks end in SelectElement(), which raises the
 * choice, or offers the purchase of a locked kind.
 */
#include "workshop/editing/ChoiceBar.h"

#include "engine/Scene.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/Picture.h"
#include "workshop/publishing/BuilderUpgradesPageContent.h"

#include <algorithm>

namespace warren {

namespace {

constexpr int MostInARow = 7;

void ShowOn(const SceneObject& card, const Choice& choice) {
    const Element& element = *card.GetComponent<Element>();
    Child<Element>(element, "on").Owner().SetActive(choice.isChosen);
    Child<Picture>(element, "picture").SetSprite(choice.picture);
    auto& icon = Child<Picture>(element, "icon");
    // The icon is optional. Hiding it keeps a reused card from showing the icon of its former
    // choice.
    icon.Owner().SetActive(!choice.icon.empty());
    if (!choice.icon.empty())
        icon.SetSprite("ui/icons/" + choice.icon);
    Child<Label>(element, "text").SetText(choice.text);
    constexpr Color Disabled = {0.55f, 0.5f, 0.6f, 0.45f};
    // Availability and lock are independent: a card can be dimmed without a lock if the choice has
    // no locked name.
    Child<Element>(element, "picture").tint = choice.isAvailable ? White : Disabled;
    Child<Element>(element, "lock").Owner().SetActive(!choice.lockedName.empty());
}

} // namespace

void ChoiceBar::Show(const std::vector<Choice>& choices) {
    Owner().SetActive(!choices.empty());
    // Unchanged choices cost no more than this comparison. Visibility is set before it, so it is
    // right in either case.
    if (choices == _choices)
        return;
    if (choices.size() != _cards.size())
        MakeCards(choices.size());
    _choices = choices;
    for (size_t i = 0; i < _cards.size(); ++i)
        ShowOn(*_cards[i], _choices[i]);
}

// Distributes the cards evenly over the rows.
void ChoiceBar::MakeCards(size_t count) {
    // Destroyed immediately, so that the old cards are gone before the new ones join the same
    // parent.
    for (SceneObject* card : _cards)
        GetScene().DestroyImmediately(*card);
    _cards.clear();
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    for (size_t i = 0; i < count; ++i) {
        SceneObject& card = canvas.Make("choice_card", &Owner());
        // Captures the index and not the choice, so a card still works when Show() gives it
        // another choice.
        card.GetComponent<Button>()->onClick.AddForever([this, i] { SelectElement(static_cast<int>(i)); });
        _cards.push_back(&card);
    }
    // At least 1, because zero cards would give zero rows and a division by zero below.
    const int cards = std::max(1, static_cast<int>(count));
    // Both divisions round up. With 8 cards there are (8 + 6) / 7 = 2 rows and (8 + 1) / 2 = 4
    // columns, so 4 and 4 cards instead of 7 and 1.
    const int rows = (cards + MostInARow - 1) / MostInARow;
    GetComponent<Grid>()->columns = (cards + rows - 1) / rows;
    GetComponent<Element>()->Invalidate();
}

// The index isn't checked, so it must be from 0 to one less than the number of cards.
Button& ChoiceBar::CardAt(int index) const {
    return *_cards[static_cast<size_t>(index)]->GetComponent<Button>();
}

int ChoiceBar::SelectedElement() const {
    // If several choices are marked as chosen, the first one counts.
    const auto chosen = std::ranges::find(_choices, true, &Choice::isChosen);
    return chosen == _choices.end() ? -1 : static_cast<int>(chosen - _choices.begin());
}

// A click on a locked card opens the page where the kind can be bought.
void ChoiceBar::SelectElement(int index) {
    const Choice& choice = _choices[static_cast<size_t>(index)];
    // A choice that is neither available nor locked ignores the click.
    if (choice.isAvailable)
        onChoose.Raise(index);
    else if (!choice.lockedName.empty())
        BuilderUpgradesPageContent::Offer(*GetScene().Find<PulloutMenuScene>(), choice.lockedName);
}

} // namespace warren
