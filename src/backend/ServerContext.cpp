#include "backend/ServerContext.h"

namespace warren {

ServerContext& ServerContext::Instance() {
    static ServerContext context;
    return context;
}

} // namespace warren
