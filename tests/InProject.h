#pragma once

#include <string>

namespace warren {

// Returns the absolute path of a file or folder in the project. Only InProject.cpp is compiled with the project's path,
// so that checkouts in different folders can share all other compiled files.
std::string InProject(const std::string& path);

} // namespace warren
