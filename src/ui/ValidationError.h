#pragma once

#include "ui/Control.h"

#include <string>

namespace warren {

// The first mistake in a form.
struct ValidationError {
    std::string errorKey;        // a term; empty if the form is valid
    Ref<Control> errorComponent; // the field that has the mistake

    explicit operator bool() const { return !errorKey.empty(); }
};

} // namespace warren
