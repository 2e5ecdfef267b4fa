/*
 * Looks up the dropdown and the sliding panel once at creation, for use by other code.
 */
#include "ui/panels/DropdownPanel.h"

#include "ui/Child.h"
#include "ui/Dropdown.h"
#include "ui/panels/NotificationPanel.h"

namespace warren {

void DropdownPanel::OnCreate() {
    dropdown = &Child<Dropdown>(*this, "dropdown");
    panel = GetComponent<NotificationPanel>();
}

} // namespace warren
