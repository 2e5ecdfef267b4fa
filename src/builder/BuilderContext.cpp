/*
 * Tracks how the edited content relates to what is saved, won and published, by comparing content
 * hashes. The constructor first normalizes the definition and then takes its hash as the saved
 * state. Later, the saving code reports back through OnSaved, OnDeleted or OnLost, and the queries
 * derive their answers from the hash noted last.
 */
#include "builder/BuilderContext.h"

#include "engine/Reproducible.h"
#include "level/SavedLook.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Edits find objects by their ids. The fixed seed gives an object the same id whenever the level is opened.
void GiveMissingIds(LevelDefinition& definition) {
    Random random(1);
    for (const auto& [object, container] : definition.TileObjects(false)) {
        if (object->id.empty())
            definition.SetId(object, TileObject::GenerateId(random, [&definition](std::string_view id) {
                                 return definition.TileObjectWithId(id, true) != nullptr;
                             }));
    }
}

void PrepareForEdits(LevelDefinition& definition) {
    GiveMissingIds(definition);
    definition.version = LevelDefinition::CurrentVersion;
    ForgetSavedLook(definition);
    definition.SortTiles();
}

} // namespace

BuilderContext::BuilderContext(std::shared_ptr<Level> builtLevel, std::shared_ptr<LevelDefinition> content,
                               std::filesystem::path ownFile)
    : level(std::move(builtLevel)), definition(std::move(content)), file(std::move(ownFile)) {
    // Must come before the hash is noted. Otherwise, ids or sorting added here could make a level
    // look changed as soon as it is opened.
    PrepareForEdits(*definition);
    NoteSaved(definition->GetHashCode());
}

void BuilderContext::NoteSaved(int32_t contentHash) {
    _savedHash = contentHash;
    // Relies on `level` being up to date already. An empty `publishedHash` never equals a hash, so
    // an unpublished level gives false.
    _isSavedPublished = level->publishedHash == level->definitionHash;
}

bool BuilderContext::HasChanges() const {
    // An empty `_savedHash` differs from every hash, so content that was never saved or was lost
    // counts as changed.
    return !_isDeleted && _savedHash != definition->GetHashCode();
}

bool BuilderContext::IsWon() const {
    // With changes, the win still counts if `level` holds exactly the current content, as after
    // RestoreWin, which updates `level` but not the saved hash.
    return level->IsValidated() && (!HasChanges() || level->definitionHash == definition->GetHashCode());
}

void BuilderContext::OnSaved(int32_t contentHash) {
    // Noted first, because `unsavedEdits` was built with this context and is told about the change
    // below. `isPublishingDue` stays as it is: saving doesn't publish.
    NoteSaved(contentHash);
    hasUnsavedWin = false;
    unsavedEdits.OnChange();
    unsavedEdits.Keep();
}

const std::vector<int32_t>& BuilderContext::HashesToReplace() {
    // With 5 stored and the level at 7, the list becomes 5, 7. A repeated call for the same
    // version adds nothing.
    if (std::ranges::find(_storedHashes, level->definitionHash) == _storedHashes.end())
        _storedHashes.push_back(level->definitionHash);
    return _storedHashes;
}

void BuilderContext::OnDeleted() {
    _isDeleted = true;
    hasUnsavedWin = isPublishingDue = false;
    unsavedEdits.Forget();
}

void BuilderContext::OnLost() {
    _savedHash.reset();
    _isSavedPublished = false;
    level->publishedAt.clear();
    level->publishedHash.reset();
}

void BuilderContext::RestoreWin(const Level& won) {
    level->StoreLevelDefinition(*definition);
    level->validation = won.validation;
    level->tags = won.tags;
    hasUnsavedWin = isPublishingDue = true;
}

} // namespace warren
