#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Duration.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

class Component;
class IStoreProduct;
class SceneTransitioner;

// What the player is told in passing, as soon as he sees a scene that has a place for it; on the menu while that is
// open.
namespace Toast {

// By the game, as it begins.
void Use(SceneTransitioner& transitioner);

// How long it is seen, or longer when there is more to read; without one until something else is said.
using Duration = std::optional<RealSeconds>;
inline constexpr RealSeconds Usual = 3;
inline constexpr RealSeconds TimeToRead = 8; // what takes more than a glance

// What stands in the text where it says "{name}".
struct Param {
    std::string name;
    std::string value;
    bool isRich = false; // markup
};

// A term: `DisplayError("Errors/PRICE_TOO_LOW", {"AMOUNT", "5"})`.
void DisplaySuccess(std::string term, Param param = {});
void DisplayError(std::string term, Param param = {}, Duration duration = Usual);

// As it stands: what the backend says.
void DisplaySuccessText(std::string text);
void DisplayInfoText(std::string text);
void DisplayErrorText(std::string text, Duration duration = Usual);
// In the words of the backend, when it has any.
void DisplayFailure(const RequestFailureInfo& failure);

// A term for it: the game's own words follow the language.
std::string_view CauseOf(const RequestFailureInfo& failure);

// What the backend says of a purchase; if it says nothing, that the product is the player's now. `buyer` asks for its
// name.
void DisplayPurchase(const IStoreProduct& product, Component& buyer, const std::string& message);

// What was wrong no longer is.
void Dismiss();

// Good news that the player is just reading. What fails beside it mustn't cover it.
bool IsSuccessDisplayed();

} // namespace Toast

} // namespace warren
