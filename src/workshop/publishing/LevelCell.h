#pragma once

#include "level/Level.h"
#include "ui/ScrollList.h"

namespace warren {

class LevelCell;
class TextField;

// Handles the buttons of the cells in a list of levels.
class ILevelCellDelegate {
public:
    virtual ~ILevelCellDelegate() = default;
    virtual void CellDidToggle(LevelCell& cell) = 0;
    virtual void CellDidPressPlay(LevelCell& cell) = 0;
    virtual void CellDidPressEdit(LevelCell& cell) = 0;
    // `name` is neither empty nor the old name.
    virtual void CellDidEndRenaming(LevelCell& cell, const std::string& name) = 0;
    virtual void CellDidPressLink(LevelCell& cell) = 0;
    virtual void CellDidPressStats(LevelCell& cell) = 0;
    virtual void CellDidPressReplays(LevelCell& cell) = 0;
    virtual void CellDidPressDelete(LevelCell& cell) = 0;
};

// A cell in the list of the player's levels. A click opens it and shows what can be done with the level.
class LevelCell : public CellView {
public:
    enum class Display { Closed, Options, Stats };

    ILevelCellDelegate* delegate = nullptr;

    // Returns the name of the template for this display. Each display has its own, because their heights differ.
    static std::string_view TemplateFor(Display display);

    // `isLost` means that only this device still has the level, so it can't be renamed on the backend.
    void Configure(const Level& level, Display display, bool isLost = false);
    const Level& GetLevel() const { return _level; }

    void BeginNameEdit(std::string_view name);
    // `stats` is null while the statistics aren't known.
    void ShowStats(const LevelStats* stats);

    void OnCreate() override;

private:
    void ListenTo(std::string_view button, void (ILevelCellDelegate::*pressed)(LevelCell&));
    void CancelNameEdit();
    void EndNameEdit(std::string_view text);
    void ShowName(bool isEditing);

    Level _level;
    TextField* _nameField = nullptr;
};

} // namespace warren
