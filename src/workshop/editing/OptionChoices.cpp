/*
 * Adapts the editors of single object options to one interface of cards. OptionChoices::Of() picks
 * the adapter for an option, and each adapter owns its editor and builds its cards from it anew on
 * every call, so no card list is stored here. A clicked index therefore counts in the list that
 * the editor gives at that moment, and callers must compare it with the current number of cards
 * first. The result of Choose() decides whether the popup closes.
 */
#include "workshop/editing/OptionChoices.h"

#include "builder/BuilderManager.h"
#include "builder/editors/ChoiceEditors.h"
#include "builder/options/ObjectOptions.h"
#include "builder/options/Speeds.h"
#include "workshop/builder/KindPictures.h"
#include "workshop/editing/SpeedChoices.h"

namespace warren {

namespace {

// Keeps the order of `names`, so that the index of a card is also the index of its name. A kind
// that isn't for sale gets an empty lockedName.
std::vector<Choice> CardsOf(const std::vector<std::string>& names, std::string_view selected,
                            const OptionChoices::Context& context) {
    std::vector<Choice> cards;
    for (const std::string& name : names) {
        cards.push_back({.picture = context.pictures.Find(name),
                         .isChosen = name == selected,
                         .isAvailable = context.manager.IsBuilderItemAvailable(name),
                         .lockedName = context.manager.IsBuilderItemForSale(name) ? name : std::string()});
    }
    return cards;
}

class SpeedOfObject final : public OptionChoices {
public:
    SpeedOfObject(const Context& context, TileObjectOption option)
        : _editor(context.manager, context.objectId, option) {}

    std::vector<Choice> Choices() const override { return SpeedChoices(_editor.Selected()); }
    bool Choose(int index) override {
        // Compared before the editor changes. A click on the speed that is already selected
        // returns false and leaves the popup open.
        const bool isNew = SpeedOfChoice(index) != _editor.Selected();
        _editor.Choose(SpeedOfChoice(index));
        return isNew;
    }

private:
    SpeedEditor _editor;
};

class Contents final : public OptionChoices {
public:
    explicit Contents(const Context& context) : _editor(context.manager, context.objectId), _context(context) {}

    // Disables kinds of which the level can't have another object. Contained objects count, too.
    std::vector<Choice> Choices() const override {
        const std::vector<std::string> names = _editor.Names();
        std::vector<Choice> cards = CardsOf(names, _editor.Selected(), _context);
        // Can only take availability away, never grant it. The selected kind is exempt from the
        // limit because it's already placed: if kinds A and B have both reached their limit and A
        // is selected, only the card of B is disabled.
        for (size_t i = 0; i < cards.size(); ++i)
            cards[i].isAvailable &= cards[i].isChosen || !_context.manager.HasReachedPlacementLimit(names[i]);
        return cards;
    }
    bool Choose(int index) override {
        _editor.Choose(_editor.Names()[static_cast<size_t>(index)]);
        // The popup stays open, so that the relatives and features of the new contents can be set
        // next.
        return false;
    }

    std::vector<Choice> Relatives() const override {
        return CardsOf(_editor.FamilyNames(), _editor.Selected(), _context);
    }
    // The index counts in FamilyNames(), not in Names(), so it must come from a card of
    // Relatives().
    void ChooseRelative(int index) override { _editor.Choose(_editor.FamilyNames()[static_cast<size_t>(index)]); }

    std::vector<ObjectOption> Features() const override { return _editor.Features(); }
    void ToggleFeature(TileObjectOption option) override { _editor.ToggleFeature(option); }

    // Has a value even if nothing is contained, so the button stays visible and is only disabled.
    std::optional<bool> CanRemove() const override { return !_editor.Selected().empty(); }
    void Remove() override { _editor.Remove(); }

private:
    ContentsEditor _editor;
    // A copy, so the id and the callback outlive the caller's context. The manager and the
    // pictures are references and must outlive this object.
    Context _context;
};

class Family final : public OptionChoices {
public:
    explicit Family(const Context& context) : _editor(context.manager, context.objectId), _context(context) {}

    std::vector<Choice> Choices() const override { return CardsOf(_editor.Names(), _editor.Selected(), _context); }
    bool Choose(int index) override {
        const std::string name = _editor.Names()[static_cast<size_t>(index)];
        // Leaves before the editor is called, so the object isn't replaced by one of the same
        // kind.
        if (name == _editor.Selected())
            return false;
        // Passes on the id that the editor returns. _context.objectId still holds the former id,
        // which is why the popup must close now.
        _context.select(_editor.Choose(name));
        return true;
    }

private:
    FamilyEditor _editor;
    Context _context;
};

class Notes final : public OptionChoices {
public:
    explicit Notes(const Context& context) : _editor(context.manager, context.objectId) {}

    std::vector<Choice> Choices() const override {
        std::vector<Choice> cards;
        for (const NoteEditor::Note& note : _editor.Notes())
            cards.push_back({.text = std::string(note.name), .isChosen = note.isSelected});
        return cards;
    }
    bool Choose(int index) override {
        // Toggle() takes the index stored in the note, not the position of its card.
        _editor.Toggle(_editor.Notes()[static_cast<size_t>(index)].index);
        return false;
    }

    std::optional<bool> CanRemove() const override { return _editor.HasNote(); }
    void Remove() override { _editor.Remove(); }

    bool HasPages() const override { return true; }
    void PageLeft() override { _editor.PageLeft(); }
    void PageRight() override { _editor.PageRight(); }

private:
    NoteEditor _editor;
};

} // namespace

std::unique_ptr<OptionChoices> OptionChoices::Of(const Context& context, TileObjectOption option) {
    switch (ObjectOptions::EditorOf(option)) {
    case OptionEditor::Speed:
        return std::make_unique<SpeedOfObject>(context, option);
    case OptionEditor::Contents:
        return std::make_unique<Contents>(context);
    case OptionEditor::Family:
        return std::make_unique<Family>(context);
    case OptionEditor::Notes:
        return std::make_unique<Notes>(context);
    // Options without cards end here. OptionPopup treats null as closed.
    default:
        return nullptr;
    }
}

} // namespace warren
