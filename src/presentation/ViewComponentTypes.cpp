/*
 * Builds one table of the components EntityView and FigureComponent under their names on the first
 * call, and returns it to every caller.
 */
#include "presentation/ViewComponentTypes.h"

#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"

namespace warren {

const ComponentTypes& ViewComponentTypes() {
    static const ComponentTypes Types = [] {
        ComponentTypes types;
        types.Add<EntityView>("EntityView");
        types.Add<FigureComponent>("FigureComponent");
        return types;
    }();
    return Types;
}

} // namespace warren
