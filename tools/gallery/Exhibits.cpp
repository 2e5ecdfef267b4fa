/*
 * Builds pages that show the user interface in fixed states, so that its look can be checked
 * without a player. The layouts are JSON templates, which `ReadTemplates` has to register before
 * `Make` can build a page from them. `Make` creates the page, adds buttons or list rows in code
 * where the template is only an empty board, and lets `Review::Fill` work on the result. Last, it
 * sends pointer events to the controls whose objects are named "highlighted" or "pressed". These
 * names are the only link between the templates and the states, so renaming such an object changes
 * what the page shows.
 */
#include "Exhibits.h"

#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Review.h"

#include <algorithm>

namespace warren {

namespace {

// Controls named "highlighted" or "pressed" are shown in that state.
constexpr std::string_view Templates = R"({
  "exhibit_board": {
    "is": "panel",
    "Column": {"gap": 8},
    "Element": {"x": "Center", "y": "Center", "width": 372, "padding": {"x": 14, "y": 16}}
  },
  "exhibit_line": {"Row": {"gap": 8, "isEven": true}},
  "exhibit_buttons": {"is": "exhibit_board"},
  "exhibit_rows": {
    "is": "exhibit_board",
    "Column": {"gap": 5},
    "Element": {"width": 372, "padding": {"x": 10, "y": 12}}
  },
  "exhibit_more_rows": {"is": "exhibit_rows"},
  "exhibit_other_rows": {"is": "exhibit_rows"},
  "exhibit_last_rows": {"is": "exhibit_rows"},
  "exhibit_controls": {
    "is": "exhibit_board",
    "children": {
      "title": {"is": "title", "Label": {"term": "KINGDOM"}},
      "tabs": {
        "is": "tabs",
        "children": {
          "one": {"is": "tab", "Toggle": {"isOn": true}, "children": {"text": {"Label": {"term": "MARKET"}}}},
          "highlighted": {"is": "tab", "children": {"text": {"Label": {"term": "KINGDOM"}}}},
          "three": {"is": "tab", "children": {"text": {"Label": {"term": "SPECTATE"}}}}
        }
      },
      "toggles": {
        "is": "exhibit_line",
        "children": {
          "off": {"is": "toggle"},
          "highlighted": {"is": "toggle"},
          "pressed": {"is": "toggle"},
          "on": {"is": "toggle", "Toggle": {"isOn": true}},
          "disabled": {"is": "toggle", "Toggle": {"isOn": true, "isInteractable": false}}
        }
      },
      "checks": {
        "is": "exhibit_line",
        "children": {
          "off": {"is": "check_box"},
          "highlighted": {"is": "check_box"},
          "pressed": {"is": "check_box"},
          "on": {"is": "check_box", "Toggle": {"isOn": true}},
          "disabled": {"is": "check_box", "Toggle": {"isOn": true, "isInteractable": false}}
        }
      },
      "icons": {
        "is": "exhibit_line",
        "children": {
          "a": {
            "is": "icon_button",
            "children": {"icon": {"Picture": {"sprite": "ui/icons/home"}}, "badge": {"is": "badge"}}
          },
          "highlighted": {"is": "icon_button", "children": {"icon": {"Picture": {"sprite": "ui/icons/settings"}}}},
          "pressed": {
            "is": "icon_button",
            "style": "go_button",
            "children": {"icon": {"Picture": {"sprite": "ui/icons/play"}}}
          },
          "d": {
            "is": "icon_button",
            "style": "warning_button",
            "children": {"icon": {"Picture": {"sprite": "ui/icons/trash"}}}
          },
          "e": {
            "is": "icon_button",
            "Button": {"isInteractable": false},
            "children": {"icon": {"Picture": {"sprite": "ui/icons/sell"}}}
          }
        }
      },
      "sliders": {
        "is": "exhibit_line",
        "children": {
          "one": {"is": "slider", "Slider": {"value": 0.3}},
          "highlighted": {"is": "slider", "Slider": {"value": 0.7}},
          "disabled": {"is": "slider", "Slider": {"value": 0.5, "isInteractable": false}}
        }
      },
      "progress": {"is": "progress_bar", "ProgressBar": {"progress": 0.4}},
      "fields": {
        "is": "exhibit_line",
        "children": {
          "empty": {"is": "text_field"},
          "highlighted": {"is": "text_field", "TextField": {"text": "Carrot"}}
        }
      },
      "choices": {"is": "exhibit_line", "children": {"one": {"is": "dropdown"}, "highlighted": {"is": "dropdown"}}},
      "buttons": {
        "is": "exhibit_line",
        "children": {
          "small": {"is": "small_button", "children": {"text": {"Label": {"term": "MARKET"}}}},
          "buy": {"is": "buy_button", "children": {"price": {"Label": {"text": "250"}}}},
          "highlighted": {"is": "text_button"}
        }
      },
      "keys": {
        "Row": {"gap": 8, "pack": "Center"},
        "children": {
          "r": {"is": "exhibit_key", "children": {"text": {"Label": {"text": "R"}}}},
          "esc": {"is": "exhibit_key", "Element": {"width": 40}, "children": {"text": {"Label": {"text": "ESC"}}}},
          "a": {"is": "exhibit_glyph"},
          "b": {"is": "exhibit_glyph", "Picture": {"sprite": "glyphs/letters/action_2"}},
          "c": {"is": "exhibit_glyph", "Picture": {"sprite": "glyphs/shapes/action_3"}},
          "d": {"is": "exhibit_glyph", "Picture": {"sprite": "glyphs/bumper_left"}},
          "e": {"is": "exhibit_glyph", "Picture": {"sprite": "glyphs/trigger_right"}},
          "marks": {"is": "gold_marks", "children": {"third": {"Picture": {"sprite": "ui/things/gold_missing"}}}}
        }
      }
    }
  },
  "exhibit_key": {"is": "key_badge", "isActive": true, "Element": {"isFree": false, "margin": {"right": 0, "top": 0}}},
  "exhibit_glyph": {"Picture": {"sprite": "glyphs/action_1", "isFitted": true}, "Element": {"width": 22, "height": 22}},
  "exhibit_toast": {"is": "toast", "NotificationPanel": {"startingState": "Shown"}},
  "exhibit_toasts": {
    "Column": {"gap": 8, "pack": "Center"},
    "children": {
      "info": {"is": "exhibit_toast"},
      "success": {"is": "exhibit_toast", "children": {"card": {"Picture": {"sprite": "ui/frames/toast_success"}}}},
      "error": {"is": "exhibit_toast", "children": {"card": {"Picture": {"sprite": "ui/frames/toast_error"}}}}
    }
  }
})";

// Sends the event that a real pointer would cause, so the control changes its look through its
// usual code. No exit event follows, which leaves the control in this state.
void Enter(Control& control) {
    TellListeners(&control.Owner(), [](InputListener& listener) { listener.OnPointerEnter({}); });
}

// A pointer has to be over a control before it can press it, so the enter event comes first. The
// release is never sent, so the control isn't clicked and remains held down.
void Press(Control& control) {
    Enter(control);
    TellListeners(&control.Owner(), [](InputListener& listener) { listener.OnPointerDown({}); });
}

// Makes one line for each skin, with the same four states in each, so that states can be compared
// down the columns. The template of this page has no children of its own; a skin added to
// `ButtonColor::All` appears here without further changes.
void AddButtons(Canvas& canvas, SceneObject& board) {
    // The skins that need light text to be readable. A skin that is missing here gets dark text.
    constexpr std::string_view DarkSkins[] = {ButtonColor::PurpleDark, ButtonColor::PurpleGold, ButtonColor::Discord};
    for (const std::string_view skin : ButtonColor::All) {
        SceneObject& line = canvas.Make("exhibit_line", &board);
        for (const std::string_view state : {"normal", "highlighted", "pressed", "disabled"}) {
            // The result is dereferenced at once, so the template "small_button" must keep a
            // `Button` on its root object. It also needs a child "text" with a `Label`, which is
            // used below.
            Button& button = *canvas.Make("small_button", &line).GetComponent<Button>();
            const ColorPalette& colors = MediaOf(button).palette;
            const bool isDark = std::ranges::count(DarkSkins, skin) > 0;
            ButtonExtensions::MakeButton(button, skin, isDark ? colors.lightTextColor : colors.darkTextColor);
            Child<Label>(button, "text").SetTerm("MARKET");
            // The name carries the state to `Make`, which later looks for "highlighted" and
            // "pressed". It ignores "normal" and "disabled": the first needs nothing, and the
            // second is set on the next line.
            button.Owner().name = state;
            button.SetInteractable(state != "disabled");
        }
    }
}

// Adds the list rows that belong to this board. All rows are distributed evenly among the boards.
void AddRows(Canvas& canvas, SceneObject& page, size_t board) {
    std::vector<std::string> rows = canvas.Media().templates.Names();
    // Finds the rows by the end of their names, so a new template appears on a board as soon as
    // its name ends in "_row". The boards themselves end in "_rows" and are not matched, which
    // keeps a board from being placed inside a board.
    std::erase_if(rows, [](const std::string& name) { return !name.ends_with("_row"); });
    // Each board is made by a separate call that computes its share anew. The shares fit together
    // only if every call sees the rows in the same order.
    std::ranges::sort(rows);
    // Multiplies before dividing, so that the remainder is spread over the boards and the end of
    // one board is the start of the next. With 10 rows and 4 boards, the ends are 2, 5, 7 and 10,
    // so the boards get 2, 3, 2 and 3 rows. No row is lost or shown twice. With fewer rows than
    // boards, some boards stay empty.
    const size_t end = rows.size() * (board + 1) / Exhibits::Rows.size();
    for (size_t i = rows.size() * board / Exhibits::Rows.size(); i < end; ++i)
        canvas.Make(rows[i], &page);
}

} // namespace

// Passes on the failure of the reader, so a mistake in the JSON text above shows up when the
// program runs and not when it is built.
std::optional<Failure> Exhibits::ReadTemplates(ObjectTemplates& templates) {
    return templates.Read(Templates);
}

void Exhibits::Make(Canvas& canvas, std::string_view name) {
    SceneObject& page = canvas.Make(name);
    if (name == Buttons)
        AddButtons(canvas, page);
    // The position in `Rows` is the number of the board: "exhibit_other_rows" is 2 and, with 10
    // rows, shows those with the indices 5 and 6. Other names aren't found and get no rows.
    if (const auto board = std::ranges::find(Rows, name); board != Rows.end())
        AddRows(canvas, page, static_cast<size_t>(board - Rows.begin()));
    // Comes after the buttons and rows were added, so that it receives the complete page.
    Review::Fill(page);
    // Comes last, because it must also find the controls that were added in code. It compares the
    // name of the object that holds the control, not that of its parent, and applies to templates
    // of the game as well.
    for (Control* control : page.GetComponentsInChildren<Control>()) {
        if (control->Owner().name == "highlighted")
            Enter(*control);
        else if (control->Owner().name == "pressed")
            Press(*control);
    }
}

} // namespace warren
