#pragma once

namespace warren {

class Component;

// Where there is no mail service, the backend writes its letters into a folder. A page with the template "letter_place"
// tells the player where that is, and opens it if it lies on his own machine.
namespace EmailLocation {

void Show(const Component& page);

} // namespace EmailLocation

} // namespace warren
