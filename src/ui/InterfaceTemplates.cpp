#include "ui/InterfaceTemplates.h"

#include "engine/Resources.h"
#include "ui/Button.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/Picture.h"

namespace warren {

void AddInterfaceTypes(ComponentTypes& types) {
    types.Add<Element>("Element");
    types.Add<Row>("Row");
    types.Add<Column>("Column");
    types.Add<Grid>("Grid");
    types.Add<Picture>("Picture");
    types.Add<Label>("Label");
    types.Add<Button>("Button");
}

std::optional<Failure> ReadInterfaceTemplates(ObjectTemplates& templates) {
    for (const std::string& name : Resources::List("ui", ".json")) {
        if (name == "ui/palette.json")
            continue;
        std::string json;
        if (const auto error = Resources::Read(name, json))
            return Failure{name + ": " + error.message()};
        const auto failure = name == "ui/styles.json" ? templates.ReadStyles(json) : templates.Read(json);
        if (failure)
            return Failure{name + ": " + failure->message};
    }
    return {};
}

} // namespace warren
