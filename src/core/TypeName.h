#pragma once

#include <string>
#include <typeinfo>

namespace warren {

// The bare name of a class, without namespaces, enclosing classes and template arguments.
std::string TypeName(const std::type_info& type);

// Of the object itself, not of the reference: a derived class gives its own name.
template<class T> std::string TypeName(const T& object) {
    return TypeName(typeid(object));
}

} // namespace warren
