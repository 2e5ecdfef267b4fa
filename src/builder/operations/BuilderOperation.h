#pragma once

#include <memory>
#include <string>
#include <vector>

namespace warren {

struct EditedLevel;

// One edit. It says only what it does to the definition: `BuilderManager` keeps what that has changed, which is the way
// back and forth again.
//
// Operations hold copies of objects and look the live ones up by id. One that finds nothing to do changes nothing, and
// leaves no step.
class BuilderOperation {
public:
    virtual ~BuilderOperation() = default;
    virtual std::string Description() const = 0;
    virtual void Apply(EditedLevel& level) = 0;
};

// Several edits as one.
class GroupedBuilderOperation final : public BuilderOperation {
public:
    using Operations = std::vector<std::unique_ptr<BuilderOperation>>;

    explicit GroupedBuilderOperation(Operations operations) : _operations(std::move(operations)) {}

    std::string Description() const override;
    void Apply(EditedLevel& level) override;

private:
    Operations _operations;
};

} // namespace warren
