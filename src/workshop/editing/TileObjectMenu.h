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

// A button for each option of an object. What can be switched on and off shows it, and so does what has a speed, or
// holds something.
class TileObjectMenu final : public Component {
public:
    Event<TileObjectOption> onChoose;

    void Show(const std::vector<ObjectOption>& options, const KindPictures& pictures);

    // What the option does at which the pointer or a key has arrived. Empty for none.
    std::string_view PointedTerm() const;

    // Null when it isn't offered.
    Button* ButtonOf(TileObjectOption option) const;

private:
    struct Entry {
        ObjectOption option;
        const Sprite* card = nullptr; // in place of its icon

        friend bool operator==(const Entry&, const Entry&) = default;
    };

    void MakeButtons();
    static void ShowOn(const SceneObject& button, const Entry& entry);

    std::vector<Entry> _entries;
    std::vector<SceneObject*> _buttons;
};

} // namespace warren
