#include "server/Published.h"

#include "server/Content.h"

namespace warren {

template<class T, class Read> std::shared_ptr<const T> Published::Find(Kept<T>& kept, Read read) {
    Rows rows = _data.Select("SELECT state FROM contentState");
    const int64_t state = rows.Next() ? rows.Integer(0) : 0;
    if (!kept.value || state != kept.state)
        kept = {.value = std::make_shared<const T>(read()), .state = state};
    return kept.value;
}

std::shared_ptr<const Campaign> Published::TheCampaign() {
    return Find(_campaign, [this] { return Campaign(_data); });
}

std::shared_ptr<const OrderedMap<UserQuest>> Published::Quests() {
    return Find(_quests, [this] { return Content::All<UserQuest>(_data, ContentKind::Quest); });
}

} // namespace warren
