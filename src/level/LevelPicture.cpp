/*
 * Draws a level as text, with two characters per cell: a symbol for the content and an arrow for
 * the direction of the top object. LevelPicture walks the cells from the north, ContentOf puts
 * each stack into words, and Legend gives equal wordings the same symbol. The legend is filled
 * during this walk, so its text can only be added at the end.
 */
#include "level/LevelPicture.h"

#include "engine/OrderedMap.h"
#include "level/LevelDefinition.h"

#include <algorithm>

namespace warren {

namespace {

constexpr char FreeGround = '.';
constexpr char NoSymbolLeft = '?';

std::string NameOf(const TileObject& object) {
    // The substitute gives an object without a name a visible entry, and gives Legend a first
    // letter to work with.
    const std::string name = object.name.empty() ? "nameless" : object.name;
    return object.HasContainedObject() ? name + " (" + object.containedObject->name + ")" : name;
}

// Lists the objects from top to bottom. Leaves out the ground if something stands on it.
std::string ContentOf(const Tile& tile) {
    std::string content;
    // The last object in the list is the top one, so ground, plate and crate in this order give
    // "crate on plate".
    for (auto object = tile.objects.rbegin(); object != tile.objects.rend(); ++object) {
        if ((*object)->name != "ground" || tile.objects.size() == 1)
            content += (content.empty() ? "" : " on ") + NameOf(**object);
    }
    return content;
}

char ArrowOf(const Tile& tile) {
    // The tile must have an object, which the caller checks. North is drawn as a space, like any
    // direction without a case of its own.
    switch (tile.objects.back()->StartDirection()) {
    case Direction::East:
        return '>';
    case Direction::South:
        return 'v';
    case Direction::West:
        return '<';
    default:
        return ' ';
    }
}

// Gives the content of each cell a character: the first letter of its name in lower or upper case. If both are taken,
// it gets the next free character.
class Legend {
public:
    char SymbolFor(const std::string& content) {
        if (content == "ground")
            return FreeGround;
        if (const char* known = _symbols.Find(content))
            return *known;

        const char symbol = FindFree(content);
        // Once the characters run out, further contents all appear as '?' and get no line in the
        // legend.
        if (symbol != NoSymbolLeft)
            _symbols.Append(content) = symbol;
        return symbol;
    }

    std::string Text() const {
        std::string text;
        for (const auto& [content, symbol] : _symbols)
            text += std::string("  ") + symbol + "  " + content + "\n";
        return text;
    }

private:
    char FindFree(const std::string& content) {
        static constexpr std::string_view All = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789#@%&*+=";
        const char first = content.front();
        const char upper = first >= 'a' && first <= 'z' ? static_cast<char>(first - 'a' + 'A') : first;
        // For "crate" this tries 'c', then 'C', then everything from 'a' on. A first character
        // outside All is skipped by the check below, which also keeps '.' and '?' from being given
        // to a content.
        const std::string candidates = std::string{first, upper} + std::string(All);
        for (const char symbol : candidates) {
            if (All.find(symbol) != std::string_view::npos && _taken.find(symbol) == std::string::npos) {
                _taken += symbol;
                return symbol;
            }
        }
        return NoSymbolLeft;
    }

    OrderedMap<char> _symbols;
    std::string _taken;
};

std::string Padded(const std::string& text, size_t width) {
    // The comparison keeps the unsigned subtraction from wrapping around; text that is too long
    // stays whole.
    return std::string(width > text.size() ? width - text.size() : 0, ' ') + text;
}

} // namespace

std::string LevelPicture(const LevelDefinition& level) {
    constexpr size_t Margin = 4;

    Legend legend;
    std::string picture;
    for (int32_t y = level.gridSize.y - 1; y >= 0; --y) {
        // The number takes three characters and the space one, which makes up the margin of the
        // column numbers: 7 becomes "  7 ".
        std::string row = Padded(std::to_string(y), Margin - 1) + " ";
        for (int32_t x = 0; x < level.gridSize.x; ++x) {
            const auto& tile = level.TileAtCoordinate({x, y});
            if (tile && !tile->objects.empty())
                row += {legend.SymbolFor(ContentOf(*tile)), ArrowOf(*tile)};
            else
                row += "  ";
        }
        // Cuts off trailing spaces. The row number is in every row, so the search finds something
        // even if all cells are empty.
        picture += row.substr(0, row.find_last_not_of(' ') + 1) + "\n";
    }

    // Prints only the last digit of each column's number, because there is no space for more.
    picture += std::string(Margin, ' ');
    // A digit and a space are as wide as a cell, so each digit stands under the symbols of its
    // column.
    for (int32_t x = 0; x < level.gridSize.x; ++x)
        picture += std::to_string(x % 10) + (x + 1 < level.gridSize.x ? " " : "\n");
    return picture + "\n" + legend.Text();
}

} // namespace warren
