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

// Short messages to the player. A message waits until a scene that can show it is visible. If the menu is open, the
// message appears there.
namespace Toast {

// Called by the game when it starts.
void Use(SceneTransitioner& transitioner);

// How long a message is shown; longer if the text needs more time to read. If empty, until the next message.
using Duration = std::optional<RealSeconds>;
inline constexpr RealSeconds Usual = 3;
inline constexpr RealSeconds TimeToRead = 8; // for longer texts

// A value that replaces "{name}" in the text.
struct Param {
    std::string name;
    std::string value;
    bool isRich = false; // the value has tags
};

// Shows a term: `DisplayError("Errors/PRICE_TOO_LOW", {"AMOUNT", "5"})`.
void DisplaySuccess(std::string term, Param param = {});
void DisplayError(std::string term, Param param = {}, Duration duration = Usual);

// Shows a text as it is, such as a message from the backend.
void DisplaySuccessText(std::string text);
void DisplayInfoText(std::string text);
void DisplayErrorText(std::string text, Duration duration = Usual);
// Shows the backend's message, or a general one if there is none.
void DisplayFailure(const RequestFailureInfo& failure);

// Returns the term of a message that describes the error.
std::string_view CauseOf(const RequestFailureInfo& failure);

// Shows the backend's message about a purchase. If it is empty, says that the player has bought the product. `buyer` is
// the component that requests the name of the product.
void DisplayPurchase(const IStoreProduct& product, Component& buyer, const std::string& message);

// Hides the message, for example because a mistake has been corrected.
void Dismiss();

// Whether the player is just reading a success message. If so, errors shouldn't cover it.
bool IsSuccessDisplayed();

} // namespace Toast

} // namespace warren
