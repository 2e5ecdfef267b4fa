/*
 * Builds a form's lines from templates and binds them to values in the caller's record, which
 * change as soon as valid input arrives. Show() removes the old lines and runs the fill function,
 * and Rebuild() repeats that in the next update, when a change decides which lines exist. Checked
 * lines report to Mark(), which keeps `_mistakes` by label; a submit action runs only while that
 * list is empty. Starting values are put into the controls before Watch() begins to record changes
 * by the user.
 */
#include "admin/toolkit/Form.h"

#include "admin/toolkit/IconSelector.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "core/BehaviourExtensions.h"
#include "engine/text/Markup.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace warren {

namespace {

// The currencies in which an administrator can set a price.
constexpr std::array Currencies = {std::pair{"Free", CurrencyType::Free}, std::pair{"Gold", CurrencyType::Gold},
                                   std::pair{"Gems", CurrencyType::Gems}};

struct Month {
    const char* name;
    int32_t days;
};

// February has 28 days here, because a season from or to a leap day would only exist every four years.
constexpr std::array<Month, 12> Months = {{{"January", 31},
                                           {"February", 28},
                                           {"March", 31},
                                           {"April", 30},
                                           {"May", 31},
                                           {"June", 30},
                                           {"July", 31},
                                           {"August", 31},
                                           {"September", 30},
                                           {"October", 31},
                                           {"November", 30},
                                           {"December", 31}}};

// The first value of a new season, which the administrator then shortens.
constexpr DateRange WholeYear = {{1, 1}, {12, 31}};

// The whole text must be a number: "12" gives 12 and "-5" gives -5, but "12a", an empty text, a
// leading space or a number too large for 64 bits gives nothing.
std::optional<int64_t> ToNumber(const std::string& text) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Months count from 1 and the table from 0. A month outside the year is moved to the nearest end,
// so 0 gives January and 13 gives December, and the index stays valid.
const Month& MonthOf(const MonthDay& day) {
    return Months[static_cast<size_t>(std::clamp(day.month, 1, 12) - 1)];
}

// A text field gives its text and a dropdown the name of the chosen option, not its index.
// Whatever is left is treated as a toggle.
std::string ValueOf(const SceneObject& control) {
    if (const auto* field = control.GetComponent<TextField>())
        return field->Text();
    if (const auto* dropdown = control.GetComponent<Dropdown>())
        return dropdown->Options().at(static_cast<size_t>(dropdown->Value()));
    const auto* toggle = control.GetComponent<Toggle>();
    return toggle && toggle->IsOn() ? "yes" : "no";
}

} // namespace

// Deactivates each row before it is destroyed, so that a text field that is being edited still writes into its record.
void Form::Clear() {
    // Mistakes and the submit action belong to the lines that are about to go. Left in place, an
    // old mistake would block the new form, and AddSubmit() would not register a new first button.
    _mistakes.clear();
    _submit = {};
    for (const SceneObject* place : {&Owner(), buttons}) {
        if (!place)
            continue;
        for (const auto& row : place->Children()) {
            if (row->IsDestroyed())
                continue;
            row->SetActive(false);
            GetScene().Destroy(*row);
        }
    }
}

// The name is escaped, so that characters in it are not read as markup. The stars are markup
// themselves and must stay as they are.
void Form::ShowTitle(std::string_view text, std::optional<Rarity> rarity) const {
    if (!title)
        return;
    const std::string stars = rarity ? RarityExtensions::ToSpriteText(*rarity) : "";
    title->SetRichText((stars.empty() ? "" : stars + " ") + Markup::Escape(text));
    title->SetColor(rarity ? RarityExtensions::ToInk(*rarity) : MediaOf(*this).palette.darkTextColor);
}

void Form::Show(Fill fill) {
    Clear(); // must run while `_fill` still owns the record into which the lines write
    _fill = std::move(fill);
    if (_fill)
        _fill(*this);
    // Reset last, so that nothing the fill function sets off counts as a change by the user.
    _isChanged = false;
}

// Waits because it is called from the handlers of controls that Show() destroys. Show() takes its
// argument by value, so it works on a copy of `_fill` and can assign to the member. It also resets
// `_isChanged`, which is restored here: after the user picks another currency, the form still
// counts as changed.
void Form::Rebuild() {
    BehaviourExtensions::OnUpdate(*this, [this] {
        const bool wasChanged = _isChanged;
        Show(_fill);
        _isChanged = wasChanged;
    });
}

// Finds each label through the parent of the control, so a control must be a direct child of its
// row. Controls without a "Text" beside them are left out.
std::vector<std::string> Form::Lines() const {
    std::vector<std::string> lines;
    for (const Control* control : Owner().GetComponentsInChildren<Control>(true)) {
        const auto& line = *control->Owner().Parent()->GetComponent<Element>();
        if (TransformExtensions::FindRecursive(line.Owner(), "Text"))
            lines.push_back(Child<Label>(line, "Text").Shown() + ": " + ValueOf(control->Owner()));
    }
    return lines;
}

SceneObject& Form::AddRow(std::string_view templateName, std::string_view label) {
    SceneObject& row = GetComponent<Element>()->GetCanvas()->Make(templateName, &Owner());
    Child<Label>(*row.GetComponent<Element>(), "Text").SetText(label);
    return row;
}

// Removes the label's old mistake before adding a new one, so a label has at most one entry.
// Checked lines in a form need different labels; otherwise a valid line would remove the mistake
// of its namesake.
void Form::Mark(SceneObject& row, const std::string& label, std::string what) {
    const ColorPalette& palette = MediaOf(*this).palette;
    Child<Label>(*row.GetComponent<Element>(), "Text")
        .SetColor(what.empty() ? palette.darkTextColor : palette.errorColor);
    std::erase_if(_mistakes, [&label](const Mistake& mistake) { return mistake.label == label; });
    if (!what.empty())
        _mistakes.push_back({label, std::move(what)});
}

void Form::AddHeader(std::string_view text) {
    AddRow("header_row", text);
}

Label& Form::AddNote(std::string_view text) {
    Label& note = GetComponent<Element>()->GetCanvas()->Make<Label>("admin_note", &Owner());
    note.SetText(text);
    return note;
}

ItemSkeletonGraphic& Form::AddFigure() {
    const SceneObject& row = GetComponent<Element>()->GetCanvas()->Make("admin_figure", &Owner());
    return ItemSkeletonGraphic::In(*row.GetComponent<Element>(), "figure");
}

Picture& Form::AddPicture() {
    const SceneObject& row = GetComponent<Element>()->GetCanvas()->Make("admin_picture", &Owner());
    return Child<Picture>(*row.GetComponent<Element>(), "picture");
}

// Looks at the characters only. An empty text contains no wrong one and passes, while "1.4b" fails
// because of the "b".
std::string Form::Version(const std::string& text) {
    return text.find_first_not_of("0123456789.") == text.npos ? "" : "is a version, like 1.4";
}

// The starting value is judged, too, so a record that arrives with an invalid text shows a red
// line and can't be submitted until it is corrected. The handler keeps references to the row and
// to `value`, so both must exist as long as the field can change.
TextField& Form::AddText(std::string_view label, std::string& value, const Judge& judge) {
    SceneObject& row = AddRow("admin_field", label);
    auto& field = Child<TextField>(*row.GetComponent<Element>(), "field");
    field.SetText(value);
    Mark(row, std::string(label), judge(value));
    Watch(field);
    field.onValueChanged.AddForever([this, &row, &value, judge, name = std::string(label)](const std::string& text) {
        const std::string mistake = judge(text);
        Mark(row, name, mistake);
        if (mistake.empty())
            value = text;
    });
    return field;
}

// Hands over a number only if it is within the limits, both ends included. With limits of 0 and
// 100, "100" reaches `onChange`, while "101" or an empty text turns the line red and leaves the
// old value. AddNumber() then casts to the type of its value, so the limits must fit into that
// type.
void Form::AddNumberRow(std::string_view label, int64_t value, Limits limits, std::function<void(int64_t)> onChange) {
    SceneObject& row = AddRow("admin_field", label);
    auto& field = Child<TextField>(*row.GetComponent<Element>(), "field");
    const auto judge = [this, &row, limits, name = std::string(label)](const std::string& text) {
        const std::optional<int64_t> number = ToNumber(text);
        const bool isRight = number && *number >= limits.least && *number <= limits.most;
        Mark(row, name,
             isRight ? "" : "is a number from " + std::to_string(limits.least) + " to " + std::to_string(limits.most));
        return isRight ? number : std::nullopt;
    };
    field.SetText(std::to_string(value));
    (void)judge(field.Text());
    Watch(field);
    field.onValueChanged.AddForever([judge, onChange = std::move(onChange)](const std::string& text) {
        if (const std::optional<int64_t> number = judge(text))
            onChange(*number);
    });
}

void Form::AddToggle(std::string_view label, bool value, std::function<void(bool)> onChange) {
    auto& toggle = Child<Toggle>(*AddRow("admin_toggle", label).GetComponent<Element>(), "toggle");
    toggle.SetIsOnSilently(value);
    Watch(toggle);
    toggle.onValueChanged.AddForever(std::move(onChange));
}

Dropdown& Form::AddDropdown(std::string_view label) {
    return Child<Dropdown>(*AddRow("admin_choice", label).GetComponent<Element>(), "dropdown");
}

void Form::AddChoice(std::string_view label, std::vector<std::string> names, int chosen,
                     std::function<void(int)> onChange) {
    Dropdown& dropdown = AddDropdown(label);
    dropdown.SetOptions(std::move(names));
    // A negative `chosen`, such as -1 for a name that was not found, shows the first name.
    // `onChange` is not called for this.
    dropdown.SetValueSilently(std::max(chosen, 0));
    Watch(dropdown);
    dropdown.onValueChanged.AddForever(std::move(onChange));
}

SceneObject& Form::AddFlagsRow(std::string_view label) {
    AddHeader(label);
    return GetComponent<Element>()->GetCanvas()->Make("admin_flags", &Owner());
}

void Form::AddFlag(SceneObject& flags, std::string_view name, bool isOn, std::function<void(bool)> onChange) {
    const SceneObject& flag = GetComponent<Element>()->GetCanvas()->Make("admin_flag", &flags);
    const Element& element = *flag.GetComponent<Element>();
    Child<Label>(element, "Text").SetText(name);
    auto& toggle = Child<Toggle>(element, "toggle");
    toggle.SetIsOnSilently(isOn);
    Watch(toggle);
    toggle.onValueChanged.AddForever(std::move(onChange));
}

// Leaves out the currency being bought, so an index in the dropdown is not an index in
// `Currencies`. `names` and `currencies` are filled together to translate it: if gold is bought,
// the choices are Free and Gems, and index 1 means Gems.
void Form::AddPrice(std::string_view label, Price& price, std::optional<CurrencyType> bought) {
    std::vector<std::string> names;
    std::vector<CurrencyType> currencies;
    int chosen = 0;
    for (const auto& [name, currency] : Currencies) {
        if (currency == bought)
            continue;
        if (currency == price.currencyType)
            chosen = static_cast<int>(names.size());
        names.emplace_back(name);
        currencies.push_back(currency);
    }
    // If the price is in a currency that is not offered, `chosen` still points at the first entry.
    // The price is replaced with a default one before the lines are made.
    if (currencies[static_cast<size_t>(chosen)] != price.currencyType)
        price = {};
    AddChoice(label, std::move(names), chosen, [this, &price, currencies](int index) {
        price.currencyType = currencies[static_cast<size_t>(index)];
        // Moving from Free to Gold raises an amount of 0 to 1, since 0 would mean free again.
        // Moving from 50 gems to gold keeps the 50.
        price.amount = price.currencyType == CurrencyType::Free ? 0 : std::max<int64_t>(price.amount, 1);
        Rebuild();
    });
    // A free price has no amount line, which is why both handlers rebuild the form when they
    // switch to or from Free. The new amount is already in the price when this handler runs.
    // Deleting all digits does not make the price free, because an empty text is not a number and
    // never gets here.
    if (price.currencyType != CurrencyType::Free)
        AddNumber("Amount", price.amount, 0, MaxAmount, [this, &price] {
            if (price.amount > 0)
                return;
            price.currencyType = CurrencyType::Free;
            Rebuild();
        });
}

// The day is checked against the month, so a change of either runs the same check. If January 31
// is changed to February, the month is stored at once, but 31 is more than 28, so the line turns
// red and the stored day stays 31. Choosing March makes it valid again, because the text was kept.
void Form::AddDay(std::string_view label, MonthDay& day) {
    Dropdown& month = AddDropdown(label);
    SceneObject& row = AddRow("admin_field", "Day");
    auto& field = Child<TextField>(*row.GetComponent<Element>(), "field");
    std::vector<std::string> names;
    for (const Month& known : Months)
        names.emplace_back(known.name);
    month.SetOptions(std::move(names));
    month.SetValueSilently(std::clamp(day.month, 1, 12) - 1);
    field.SetText(std::to_string(day.day));
    Watch(month);
    Watch(field);
    // Reports mistakes under `label`, not under "Day", so that the two days of a season have
    // separate entries. A text that is not a number becomes 0, which is below the first valid day.
    const auto judge = [this, &day, &row, name = std::string(label)](const std::string& text) {
        const int64_t number = ToNumber(text).value_or(0);
        const bool isRight = number >= 1 && number <= MonthOf(day).days;
        Mark(row, name, isRight ? "" : "needs a day from 1 to " + std::to_string(MonthOf(day).days));
        if (isRight)
            day.day = static_cast<int32_t>(number);
    };
    month.onValueChanged.AddForever([&day, &field, judge](int index) {
        day.month = index + 1;
        judge(field.Text());
    });
    field.onValueChanged.AddForever(judge);
}

// The lines for the dates exist only while there is a season, hence the rebuild. Switching it off
// discards the dates, and switching it on again starts with the whole year.
void Form::AddSeason(std::string_view label, std::optional<DateRange>& season) {
    AddToggle(label, season.has_value(), [this, &season](bool isOn) {
        season = isOn ? std::optional(WholeYear) : std::nullopt;
        Rebuild();
    });
    if (season) {
        AddDay("From", season->start);
        AddDay("Until", season->end);
    }
}

void Form::AddIconChoice(std::string_view text, TextField& field, std::function<std::vector<IconChoice>()> icons) {
    Button& button = GetComponent<Element>()->GetCanvas()->Make<Button>("admin_choose", &Owner());
    Child<Label>(button, "text").SetText(text);
    const auto& lines = Owner().Children();
    const SceneObject* row = field.Owner().Parent();
    // The button takes the place of the field's row, which moves down by one: if the row was at 3,
    // the button is now at 3 and the row at 4. The row must be a direct child of the form to be
    // found.
    const auto place = std::ranges::find(lines, row, [](const auto& line) { return line.get(); }) - lines.begin();
    button.Owner().SetSiblingIndex(static_cast<size_t>(place)); // below the picture of the current choice
    button.onClick.AddForever([this, &field, icons = std::move(icons)] {
        // The form may be rebuilt or cleared while the selector is open. The field is therefore
        // held by a reference that can be tested, and the choice is dropped if the field is gone.
        IconSelector::Display(GetScene(), icons(), field.Text(), [chosen = Ref(&field)](const std::string& name) {
            if (!chosen)
                return;
            chosen->SetText(name);
            // Raised by hand, so that listeners waiting for the end of typing also learn of a name
            // chosen by its picture.
            chosen->onEndEdit.Raise(name);
        });
    });
}

Button& Form::AddButton(std::string_view text, std::function<void()> onClick) {
    SceneObject& row = GetComponent<Element>()->GetCanvas()->Make("admin_button", buttons ? buttons : &Owner());
    Child<Label>(*row.GetComponent<Element>(), "text").SetText(text);
    Button& button = *row.GetComponent<Button>();
    // Waits for the next update, because the action may destroy the button.
    button.onClick.AddForever([this, onClick = std::move(onClick)] { BehaviourExtensions::OnUpdate(*this, onClick); });
    return button;
}

// Mistakes are looked up when the action runs, not when the button is made. One is shown at a
// time, the one that has been in the list longest, for example: "Name" is needed.
Button& Form::AddSubmit(std::string_view text, std::function<void()> onClick) {
    const std::function<bool()> submit = [this, onClick = std::move(onClick)] {
        const bool isRight = _mistakes.empty();
        if (isRight)
            onClick();
        else
            Toast::DisplayErrorText("\"" + _mistakes.front().label + "\" " + _mistakes.front().what + ".");
        return isRight;
    };
    // Only the first submit button since the last Clear() is remembered. In a form that adds
    // "Save" before "Publish", Submit() therefore saves.
    if (!_submit)
        _submit = submit;
    Button& button = AddButton(text, [submit] { (void)submit(); });
    ButtonExtensions::MakeGoldButton(button);
    return button;
}

// Runs the action immediately, while a press of the button waits for the next update. Also returns
// false if the form has no submit button.
bool Form::Submit() {
    const std::function<bool()> submit = _submit; // copied, because calling it may clear the form
    return submit && submit();
}

} // namespace warren
