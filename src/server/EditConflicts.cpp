#include "server/EditConflicts.h"

namespace warren::EditConflicts {

void CheckIsKnown(const Call& call, int32_t storedHash, std::string_view term,
                  std::pair<std::string_view, std::string> news) {
    const std::string& known = call.request.replacedETags;
    if (known.empty() || known.find(ToETag(storedHash)) != known.npos)
        return;
    OrderedMap<JsonText> info;
    info[news.first].text = std::move(news.second);
    throw Refusal{412, term, RequestError::Code::Unknown, std::move(info)};
}

} // namespace warren::EditConflicts
