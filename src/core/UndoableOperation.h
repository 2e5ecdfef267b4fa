#pragma once

#include <memory>
#include <string>
#include <vector>

namespace warren {

class IUndoableOperation {
public:
    virtual ~IUndoableOperation() = default;
    virtual void Do() = 0;
    virtual void Undo() = 0;
};

// Do and Undo alternate strictly, beginning with Do, so Undo may use what the last Do has kept.
class UndoableOperation : public IUndoableOperation {
public:
    virtual std::string Description() const { return "UndoableOperation"; }
};

// Several operations as one step. When one of them fails, the rest is not done, and what was done stays.
class GroupedUndoableOperation : public UndoableOperation {
public:
    using Operations = std::vector<std::unique_ptr<IUndoableOperation>>;

    Operations operations;

    explicit GroupedUndoableOperation(Operations members) : operations(std::move(members)) {}

    std::string Description() const override;
    void Do() override;
    void Undo() override;
};

} // namespace warren
