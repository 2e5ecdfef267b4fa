/*
 * Runs an undo history with operations that write to a shared log, then compares the whole log. An
 * operation adds its capital letter when done and the small one when undone, so the text shows
 * what ran and in which order. The tests cover dropped redo steps, operations that throw, the
 * order of notifications, and groups.
 */
#include "core/UndoManager.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace warren {
namespace {

class UndoTest : public testing::Test {
protected:
    struct Letter : UndoableOperation {
        Letter(std::string& target, char name) : log(target), letter(name) {}
        std::string Description() const override { return {letter}; }
        void Do() override {
            // Throws before writing, so a failed call leaves no trace in the log. Undo does the
            // same.
            if (fails)
                throw std::runtime_error("no");
            log += letter;
        }
        void Undo() override {
            if (fails)
                throw std::runtime_error("no");
            log += static_cast<char>(std::tolower(letter));
        }

        std::string& log;
        char letter;
        bool fails = false;
    };

    std::unique_ptr<Letter> Make(char letter) { return std::make_unique<Letter>(log, letter); }

    // The operations held by the manager refer to this text, so it is declared first and destroyed
    // last.
    std::string log;
    UndoManager undo;
};

TEST_F(UndoTest, NewOperationsReplaceThoseToRedo) {
    EXPECT_FALSE(undo.CanUndo());
    // With an empty history both calls must do nothing.
    undo.Undo();
    undo.Redo();
    EXPECT_EQ(undo.CurrentOperation(), nullptr);

    for (const char letter : {'A', 'B', 'C'})
        undo.DoOperation(Make(letter));
    undo.Undo();
    undo.Undo();
    EXPECT_TRUE(undo.CanRedo());
    // Unlike DoOperation this does not run the operation, so no "D" is logged. It still discards B
    // and C, which were waiting to be redone.
    undo.AddOperation(Make('D'));
    EXPECT_FALSE(undo.CanRedo());
    EXPECT_EQ(undo.CurrentOperation()->Description(), "D");

    undo.Undo();
    undo.Undo();
    EXPECT_FALSE(undo.CanUndo());
    EXPECT_EQ(undo.CurrentOperation(), nullptr);
    undo.Redo();
    // "ABC" from doing, "cb" from two undos, "da" from undoing D and A, and "A" from the redo.
    EXPECT_EQ(log, "ABCcbdaA");
}

TEST_F(UndoTest, FailuresDoNotChangeTheHistory) {
    auto operation = Make('A');
    // The manager takes ownership below, but the object stays at its address, so this reference
    // can still switch failures on and off.
    Letter& letter = *operation;
    undo.DoOperation(std::move(operation));

    letter.fails = true;
    EXPECT_THROW(undo.Undo(), std::runtime_error);
    EXPECT_TRUE(undo.CanUndo());

    letter.fails = false;
    undo.Undo();
    letter.fails = true;
    EXPECT_THROW(undo.Redo(), std::runtime_error);
    // The failed redo must leave the operation on the redo side.
    EXPECT_FALSE(undo.CanUndo());
    EXPECT_TRUE(undo.CanRedo());

    auto failing = Make('B');
    failing->fails = true;
    EXPECT_THROW(undo.DoOperation(std::move(failing)), std::runtime_error);
    // An operation that throws on its first run must not enter the history.
    EXPECT_FALSE(undo.CanUndo());
}

TEST_F(UndoTest, RaisesUpdateLast) {
    const Subscription subscriptions[] = {
        undo.onAddOperation.Add([&](UndoableOperation&) { log += '+'; }),
        undo.onDo.Add([&](UndoableOperation&) { log += '>'; }),
        undo.onUndo.Add([&](UndoableOperation&) { log += '<'; }),
        undo.onUpdate.Add([&](UndoManager&, UndoableOperation&) { log += '.'; }),
    };
    undo.DoOperation(Make('A'));
    undo.Undo();
    undo.Redo();
    // Doing gives "A>+.", undoing "a<." and redoing "A>.". The operation runs before its
    // listeners, the update comes last, and a redo does not count as adding.
    EXPECT_EQ(log, "A>+.a<.A>.");
}

TEST_F(UndoTest, GroupsAreUndoneInReverseOrder) {
    GroupedUndoableOperation::Operations members;
    for (const char letter : {'A', 'B', 'C'})
        members.push_back(Make(letter));
    undo.DoOperation(std::make_unique<GroupedUndoableOperation>(std::move(members)));
    EXPECT_EQ(undo.CurrentOperation()->Description(), "GroupedUndoableOperation: 3");
    // The group is one entry in the history, so a single call takes back its three members.
    undo.Undo();
    EXPECT_EQ(log, "ABCcba");
}

} // namespace
} // namespace warren
