#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/options/ObjectOptions.h"

#include <cstdint>
#include <optional>

// What a card of a pop-up stands for, and what a click on it does.
namespace warren {

// How fast the object goes, or turns.
class SpeedEditor final : public ObjectEditor {
public:
    // `Speed` or `RotationSpeed`.
    SpeedEditor(BuilderManager& manager, std::string objectId, TileObjectOption type)
        : ObjectEditor(manager, std::move(objectId)), _type(type) {}

    int32_t Selected() const;
    void Choose(int32_t speed);

private:
    TileObjectOption _type;
};

// What a container holds.
class ContentsEditor final : public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    // Of a family one card is enough: that of the member which is inside, if any.
    std::vector<std::string> Names() const;
    // Of what is inside; empty when there is no other member.
    std::vector<std::string> FamilyNames() const;
    std::string Selected() const; // empty when nothing is

    void Choose(std::string_view name);
    void Remove();

    // How it begins once it is out: frozen, or charmed.
    std::vector<ObjectOption> Features() const;
    void ToggleFeature(TileObjectOption option);
};

// Which member of its family the object is.
class FamilyEditor final : public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    std::vector<std::string> Names() const;
    std::string Selected() const;
    // Gives the id of what is of that kind now: of another object when it lies on top of the former one.
    std::string Choose(std::string_view name);
};

// The note that a ground plays, on pages of a few.
class NoteEditor final : public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    static constexpr int32_t NotesPerPage = 4;

    struct Note {
        int32_t index = 0;
        std::string_view name;
        bool isSelected = false;
    };
    std::vector<Note> Notes() const;
    bool HasNote() const;

    void PageRight();
    void PageLeft();

    // The selected note again takes it away.
    void Toggle(int32_t index);
    void Remove() { Set({}); }

private:
    void Set(std::optional<int32_t> index);

    int32_t _firstNoteInPage = 0;
};

} // namespace warren
