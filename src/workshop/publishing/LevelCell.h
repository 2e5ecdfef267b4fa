#pragma once

#include "level/Level.h"
#include "ui/ScrollList.h"

namespace warren {

class LevelCell;
class TextField;

// The page that lists levels, and does what their buttons ask for.
class ILevelCellDelegate {
public:
    virtual ~ILevelCellDelegate() = default;
    virtual void CellDidToggle(LevelCell& cell) = 0;
    virtual void CellDidPressPlay(LevelCell& cell) = 0;
    virtual void CellDidPressEdit(LevelCell& cell) = 0;
    // With a name that is neither empty nor the old one.
    virtual void CellDidEndRenaming(LevelCell& cell, const std::string& name) = 0;
    virtual void CellDidPressLink(LevelCell& cell) = 0;
    virtual void CellDidPressStats(LevelCell& cell) = 0;
    virtual void CellDidPressReplays(LevelCell& cell) = 0;
    virtual void CellDidPressDelete(LevelCell& cell) = 0;
};

// A level of one's own in a list. Pressed, it opens and shows what can be done with it.
class LevelCell : public CellView {
public:
    enum class Display { Closed, Options, Stats };

    ILevelCellDelegate* delegate = nullptr;

    // The template for each: the heights differ.
    static std::string_view TemplateFor(Display display);

    // A name is changed where the level is, so not of one that the backend has lost.
    void Configure(const Level& level, Display display, bool isLost = false);
    const Level& GetLevel() const { return _level; }

    void BeginNameEdit();
    // Null: they aren't known.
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
