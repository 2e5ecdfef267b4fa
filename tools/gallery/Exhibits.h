#pragma once

#include "engine/ObjectTemplates.h"

#include <array>
#include <string_view>

namespace warren {

class Canvas;

// What the gallery puts on a screen besides the pages of the game.
namespace Exhibits {

inline constexpr std::string_view Buttons = "exhibit_buttons";   // each skin in four states
inline constexpr std::string_view Controls = "exhibit_controls"; // the kit in its states
inline constexpr std::array<std::string_view, 4> Rows = {"exhibit_rows", "exhibit_more_rows", "exhibit_other_rows",
                                                         "exhibit_last_rows"};
inline constexpr std::array All = {
    Buttons, Controls, Rows[0], Rows[1], Rows[2], Rows[3], std::string_view("exhibit_toasts")};

[[nodiscard]] std::optional<Failure> ReadTemplates(ObjectTemplates& templates);

// One of these, or a template of the game.
void Make(Canvas& canvas, std::string_view name);

} // namespace Exhibits

} // namespace warren
