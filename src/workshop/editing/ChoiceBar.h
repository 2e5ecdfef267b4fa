#pragma once

#include "workshop/builder/SelectElementListener.h"

#include <string>
#include <vector>

namespace warren {

class Button;
struct Sprite;

// What one card shows: a picture, an icon or a word.
struct Choice {
    const Sprite* picture = nullptr;
    std::string icon = {};
    std::string text = {};
    bool isChosen = false;
    bool isAvailable = true;
    std::string lockedName = {}; // of an entity that isn't available, but could be bought

    friend bool operator==(const Choice&, const Choice&) = default;
};

// Cards of which one is chosen, or several. Made from the template "choice_bar".
class ChoiceBar final : public SelectElementListener {
public:
    Event<int> onChoose; // by its place in the bar

    // Without any it isn't there.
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
