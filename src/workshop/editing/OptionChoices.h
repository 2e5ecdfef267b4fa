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

// What an option can be set to, as cards, and what a click on one does.
class OptionChoices {
public:
    struct Context {
        BuilderManager& manager;
        const KindPictures& pictures;
        std::string objectId;
        // When the choice has made another object of it.
        std::function<void(const std::string& objectId)> select;
    };
    // Null for what is set without cards.
    static std::unique_ptr<OptionChoices> Of(const Context& context, TileObjectOption option);

    virtual ~OptionChoices() = default;

    virtual std::vector<Choice> Choices() const = 0;
    // True when there is nothing more to be chosen.
    virtual bool Choose(int index) = 0;

    // What the choice is one of.
    virtual std::vector<Choice> Relatives() const { return {}; }
    virtual void ChooseRelative(int /*index*/) {}

    // What can be set of the choice itself.
    virtual std::vector<ObjectOption> Features() const { return {}; }
    virtual void ToggleFeature(TileObjectOption /*option*/) {}

    // Whether there is something to take away; none where there never is.
    virtual std::optional<bool> CanRemove() const { return {}; }
    virtual void Remove() {}

    virtual bool HasPages() const { return false; }
    virtual void PageLeft() {}
    virtual void PageRight() {}
};

} // namespace warren
