#include "InProject.h"

// WARREN_ROOT must be a string literal, because "/" is joined at compile time.
std::string warren::InProject(const std::string& path) {
    return WARREN_ROOT "/" + path;
}
