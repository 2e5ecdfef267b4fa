#pragma once

#include "level/BuilderItem.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

class Form;

// A thing that the game doesn't have yet, described by what it does. That is written as a file, from which it is to be
// developed further: the game only knows what lies in `content/entities`.
class EntityTemplateForm {
public:
    // Begins as things of the item's material and layer usually are.
    explicit EntityTemplateForm(const BuilderItem& item);

    // It must live as long as the lines do.
    void Fill(Form& form);

    // As `content/entities` has it.
    std::string Json() const;
    // Whether the game has a thing of that name, or there is a file of it.
    bool IsThere() const;
    const std::string& Name() const { return _name; }
    // The path of the file. None when the template makes no sense, or can't be written.
    std::optional<std::string> Write() const;

private:
    std::string _name;
    std::string _base = "solid"; // of which it is a kind
    std::vector<std::string> _bases;
    bool _isVariant = false; // which only looks different
    bool _isSolid;
    bool _isFlat;
    bool _canBeDestroyed;
    bool _holdsSomething;
    bool _burns;
};

} // namespace warren
