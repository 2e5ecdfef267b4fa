#pragma once

#include "ui/Control.h"

#include <string>

namespace warren {

// What is wrong with a form.
struct ValidationError {
    std::string errorKey;        // a term; empty when nothing is
    Ref<Control> errorComponent; // the field to go back to

    explicit operator bool() const { return !errorKey.empty(); }
};

} // namespace warren
