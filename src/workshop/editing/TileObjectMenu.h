#pragma once

#include "builder/options/ObjectOptions.h"
#include "engine/Component.h"
#include "engine/Event.h"

#include <string_view>
#include <vector>

namespace warren {

class Button;
class KindPictures;
struct Sprite;

// The buttons for an object's options. They show the current setting: on or off, the speed, or the contents.
class TileObjectMenu final : public Component {
public:
    Event<TileObjectOption> onChoose;

    void Show(const std::vector<ObjectOption>& options, const KindPictures& pictures);

    // Term for the option that is hovered or selected. Empty if there is none.
    std::string_view PointedTerm() const;

    // Null if the object doesn't have the option.
    Button* ButtonOf(TileObjectOption option) const;

private:
    struct Entry {
        ObjectOption option;
        const Sprite* card = nullptr; // replaces the icon; can be null

        friend bool operator==(const Entry&, const Entry&) = default;
    };

    void MakeButtons();
    static void ShowOn(const SceneObject& button, const Entry& entry);

    std::vector<Entry> _entries;
    std::vector<SceneObject*> _buttons;
};

} // namespace warren
