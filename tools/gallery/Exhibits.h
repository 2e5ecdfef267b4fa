#pragma once

#include "engine/ObjectTemplates.h"

#include <array>
#include <string_view>

namespace warren {

class Canvas;

// Test pages that show buttons, controls and rows, in addition to the pages of the game.
namespace Exhibits {

inline constexpr std::string_view Buttons = "exhibit_buttons";   // each colour in four states
inline constexpr std::string_view Controls = "exhibit_controls"; // each kind of control in all states
inline constexpr std::array<std::string_view, 4> Rows = {"exhibit_rows", "exhibit_more_rows", "exhibit_other_rows",
                                                         "exhibit_last_rows"};
inline constexpr std::array All = {
    Buttons, Controls, Rows[0], Rows[1], Rows[2], Rows[3], std::string_view("exhibit_toasts")};

[[nodiscard]] std::optional<Failure> ReadTemplates(ObjectTemplates& templates);

// Creates a test page, or a template of the game, by its name.
void Make(Canvas& canvas, std::string_view name);

} // namespace Exhibits

} // namespace warren
