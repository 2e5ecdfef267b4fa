// The game: warren [LEVEL.json...]

#include "app/LevelRun.h"
#include "app/Program.h"

#include <cstdio>

int main(int count, char** words) {
    using namespace warren;
    const auto fail = [](const std::string& why) {
        std::fprintf(stderr, "Warren can't start: %s\n", why.c_str());
        return 1;
    };
    const auto program = Program::Open({.title = "Warren"});
    if (!program)
        return fail(program.Error());
    const auto run = LevelRun::Open(**program, {words + 1, words + count});
    if (!run)
        return fail(run.Error());
    (*program)->Run();
    return 0;
}
