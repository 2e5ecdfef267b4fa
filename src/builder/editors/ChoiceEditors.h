#pragma once

#include "builder/editors/ObjectEditor.h"
#include "builder/options/ObjectOptions.h"

#include <cstdint>
#include <optional>

// Each editor lists the choices for one option of an object, and applies the chosen one. The popup shows them as cards.
namespace warren {

// Sets how fast an object moves or rotates.
class SpeedEditor final : public ObjectEditor {
public:
    // `type` is `Speed` or `RotationSpeed`.
    SpeedEditor(BuilderManager& manager, std::string objectId, TileObjectOption type)
        : ObjectEditor(manager, std::move(objectId)), _type(type) {}

    int32_t Selected() const;
    void Choose(int32_t speed);

private:
    TileObjectOption _type;
};

// Sets which object a container holds.
class ContentsEditor final : public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    // The kinds to choose from, one of each family: the kind in the container, or else the default kind of the family.
    std::vector<std::string> Names() const;
    // All kinds in the family of the contained object. Empty if the object has no family.
    std::vector<std::string> FamilyNames() const;
    std::string Selected() const; // empty if nothing is inside

    void Choose(std::string_view name);
    void Remove();

    // How the contained object starts when it leaves the container: frozen or charmed.
    std::vector<ObjectOption> Features() const;
    void ToggleFeature(TileObjectOption option);
};

// Replaces the object by another kind of its family, e.g. ground by ice.
class FamilyEditor final : public ObjectEditor {
public:
    using ObjectEditor::ObjectEditor;

    std::vector<std::string> Names() const;
    std::string Selected() const;
    // Returns the id of the object that now has this kind. That is a new object if, for example, ice was added on top
    // of ground.
    std::string Choose(std::string_view name);
};

// Sets the note that a ground plays when it is stepped on. The notes are shown on pages.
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

    // Sets this note, or removes it if the ground already has it.
    void Toggle(int32_t index);
    void Remove() { Set({}); }

private:
    void Set(std::optional<int32_t> index);

    int32_t _firstNoteInPage = 0;
};

} // namespace warren
