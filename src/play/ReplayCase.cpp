/*
 * Ties the members of a replay case to the names in its record, and takes in the record of the
 * level drawing that it derives from.
 */
#include "play/ReplayCase.h"

#include "engine/RecordJson.h"

namespace warren {

template<> Record<ReplayCase> Describe() {
    return {
        {"about", &ReplayCase::about, Field::Required},  RecordOf<LevelDrawing>(),
        {"moves", &ReplayCase::moves, Field::OmitEmpty}, {"inputs", &ReplayCase::inputs, Field::OmitEmpty},
        {"ticks", &ReplayCase::ticks, Field::OmitEmpty}, {"endResult", &ReplayCase::endResult},
        {"stateHash", &ReplayCase::stateHash},           {"replay", &ReplayCase::replay},
    };
}

} // namespace warren
