#pragma once

#include <memory>
#include <string>
#include <vector>

namespace warren {

struct EditedLevel;

// One edit of the level. It only changes the definition: `BuilderManager` records the difference for undo and redo.
//
// Operations keep copies of objects, and find the current ones by id. If the object is gone, they do
// nothing, and there is no undo step.
class BuilderOperation {
public:
    virtual ~BuilderOperation() = default;
    virtual std::string Description() const = 0;
    virtual void Apply(EditedLevel& level) = 0;
};

// Several operations that form one undo step.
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
