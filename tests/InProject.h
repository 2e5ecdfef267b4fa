#pragma once

#include <string>

namespace warren {

// The full path of a file or folder of the project. Only InProject.cpp is compiled with where the project stands, so
// that copies of it in other folders share all that is compiled.
std::string InProject(const std::string& path);

} // namespace warren
