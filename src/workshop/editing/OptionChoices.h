#pragma once

#include "builder/options/ObjectOptions.h"
#include "workshop/editing/ChoiceBar.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class BuilderManager;
class KindPictures;

// The possible settings of an option, as cards, and what a click on a card does.
class OptionChoices {
public:
    struct Context {
        BuilderManager& manager;
        const KindPictures& pictures;
        std::string objectId;
        // Called if the choice has replaced the object by another one.
        std::function<void(const std::string& objectId)> select;
    };
    // Returns null if the option isn't set by cards.
    static std::unique_ptr<OptionChoices> Of(const Context& context, TileObjectOption option);

    virtual ~OptionChoices() = default;

    virtual std::vector<Choice> Choices() const = 0;
    // Returns true if the popup should close.
    virtual bool Choose(int index) = 0;

    // All kinds in the family of the chosen object.
    virtual std::vector<Choice> Relatives() const { return {}; }
    virtual void ChooseRelative(int /*index*/) {}

    // On/off settings of the chosen object, e.g. whether it starts frozen.
    virtual std::vector<ObjectOption> Features() const { return {}; }
    virtual void ToggleFeature(TileObjectOption /*option*/) {}

    // Whether there is something to remove. Empty if the option has no "remove" button.
    virtual std::optional<bool> CanRemove() const { return {}; }
    virtual void Remove() {}

    virtual bool HasPages() const { return false; }
    virtual void PageLeft() {}
    virtual void PageRight() {}
};

} // namespace warren
