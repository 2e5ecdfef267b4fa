/*
 * Checks that the name of each item in the shipped toolbox groups leads to a term with a German
 * translation.
 */
#include "workshop/builder/ObjectNames.h"

#include "level/LocalBuilderItemManager.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(ObjectNamesTest, EveryCardOfTheToolboxHasATranslatedName) {
    const Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    // Without any groups, the loops below would check nothing and still pass.
    ASSERT_FALSE(LocalBuilderItemManager::BuilderGroups().empty());
    for (const auto& group : LocalBuilderItemManager::BuilderGroups()) {
        for (const std::string& name : group->GetBuilderItemNames())
            EXPECT_TRUE(terms->Has(TermOfObject(*terms, name), "de")) << group->name << ": " << name;
    }
}

} // namespace
} // namespace warren
