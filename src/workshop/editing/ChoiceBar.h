#pragma once

#include "workshop/builder/SelectElementListener.h"

#include <string>
#include <vector>

namespace warren {

class Button;
struct Sprite;

// What one card shows: a sprite, an icon or a word.
struct Choice {
    const Sprite* picture = nullptr;
    std::string icon = {};
    std::string text = {};
    bool isChosen = false;
    bool isAvailable = true;
    std::string lockedName = {}; // the kind that the player can buy to make this choice available

    friend bool operator==(const Choice&, const Choice&) = default;
};

// A row of cards, of which one or several are selected. Made from the template "choice_bar".
class ChoiceBar final : public SelectElementListener {
public:
    Event<int> onChoose; // raised with the index of the clicked card

    // Hides the bar if there are no choices.
    void Show(const std::vector<Choice>& choices);
    Button& CardAt(int index) const;

private:
    int ElementCount() const override { return static_cast<int>(_choices.size()); }
    int SelectedElement() const override;
    void SelectElement(int index) override;

    void MakeCards(size_t count);

    std::vector<Choice> _choices;
    std::vector<SceneObject*> _cards;
};

} // namespace warren
