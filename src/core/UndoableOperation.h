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

// Do and Undo are called alternately, starting with Do. So Undo may use data that Do has stored.
class UndoableOperation : public IUndoableOperation {
public:
    virtual std::string Description() const { return "UndoableOperation"; }
};

// Several operations that are undone in one step. If one of them throws, the rest isn't carried out, and the previous
// ones aren't undone.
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
