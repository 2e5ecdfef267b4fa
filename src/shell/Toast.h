#pragma once

#include "backend/RequestFailureInfo.h"

#include <string>
#include <string_view>

namespace warren {

class Component;
class IStoreProduct;

// What the player is told in passing, for three seconds, as soon as he sees a scene that has a place for it; on the
// menu while that is open.
namespace Toast {

// A term, with a value for its "{0}".
void DisplaySuccess(std::string term, std::string value = {});
void DisplayError(std::string term);

// What the backend says, as it stands.
void DisplaySuccessText(std::string text);
// In the words of the backend, when it has any.
void DisplayFailure(const RequestFailureInfo& failure);

// What the backend says of a purchase; if it says nothing, that the product is the player's now. `buyer` asks for its
// name.
void DisplayPurchase(const IStoreProduct& product, Component& buyer, const std::string& message);

} // namespace Toast

} // namespace warren
