#pragma once

#include "backend/RemotePublishableContentManager.h"
#include "backend/records/Reward.h"
#include "level/BuilderGroup.h"
#include "level/BuilderItem.h"

// Clients for content that administrators edit, apart from the kingdom.
namespace warren {

class RemoteRewardManager final : public RemotePublishableContentManager<Reward> {
public:
    Task<RequestResult<bool>> RepublishAll();

protected:
    std::string BasePath() const override { return "/rewards"; }
};

class RemoteBuilderGroupManager final : public RemotePublishableContentManager<BuilderGroup> {
protected:
    std::string BasePath() const override { return "/builderGroups"; }
};

// The catalogue of objects that a level can contain. Changes reach the players only when all are published together.
class RemoteBuilderItemManager final : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<std::vector<BuilderItem>>> GetBuilderItems();
    Task<RequestResult<BuilderItem>> GetBuilderItem(const BuilderItem& item);
    // Returns the id of the new item.
    Task<RequestResult<std::string>> CreateNewBuilderItem(const BuilderItem& item);
    Task<RequestResult<bool>> UpdateBuilderItem(const BuilderItem& item, const ContentHashes& replaced = {});
    Task<RequestResult<bool>> PublishBuilderItems();
    Task<RequestResult<bool>> DeleteBuilderItem(const BuilderItem& item);
};

} // namespace warren
