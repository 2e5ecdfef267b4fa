#pragma once

namespace warren {

class Component;

// Without a mail service, the backend writes its e-mails into a folder. A page with the template "letter_place" tells
// the player where that is. If it is on the player's own machine, a button opens it.
namespace EmailLocation {

void Show(const Component& page);

} // namespace EmailLocation

} // namespace warren
