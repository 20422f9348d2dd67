#include "game/player/inbox/InboxItemFactory.h"

#include "engine/core/Enums.h"

namespace KT::Model::User::Inbox {
namespace {

std::shared_ptr<InboxItem> CreateItem(const InboxItemJsonModel& saved) {
  if (saved.Type == EInboxElementType::Resource) {
    return Engine::Make<ResourceRewardItem>(saved.Title, saved.Description, saved.ImageName, saved.Reward,
                                            Reason{saved.Category, saved.Subcategory});
  }
  if (saved.Url.empty()) return nullptr;
  if (saved.Type == EInboxElementType::Update) {
    return Engine::Make<AppUpdateLinkInboxItem>(saved.Title, saved.Description, saved.ImageName, saved.Url,
                                                saved.Reward);
  }
  if (saved.Type == EInboxElementType::Link) {
    return Engine::Make<UrlLinkInboxItem>(saved.Title, saved.Description, saved.ImageName, saved.Url,
                                          saved.ExpirationTS, saved.Reward);
  }
  return nullptr;
}

}  // namespace

std::string InboxItemJsonModel::ToString() const {
  std::string text = "Type " + Engine::GetEnumName(Type) + " Title " + Title;
  if (Type != EInboxElementType::Resource) {
    text += " Url " + Url;
    if (Type == EInboxElementType::Link) text += " Date " + std::to_string(ExpirationTS);
  } else if (const Resource* first = Reward ? Reward->GetFirstResource() : nullptr) {
    text += " Reward " + Engine::GetEnumName(first->ResourceType) + " Qtty " + std::to_string(first->Amount);
  }
  return text;
}

std::optional<EInboxElementType> InboxItemFactory::FindType(std::string_view name) {
  return name.empty() ? EInboxElementType::Resource : Engine::FindEnum<EInboxElementType>(name, true);
}

std::shared_ptr<InboxItem> InboxItemFactory::CreateFromJsonModel(const InboxItemJsonModel& jsonModel) {
  const std::shared_ptr<InboxItem> item = CreateItem(jsonModel);
  if (item) item->IsRead = jsonModel.IsRead;
  return item;
}

std::vector<std::shared_ptr<InboxItem>> InboxItemFactory::CreateFromJsonModel(
    const std::vector<InboxItemJsonModel>& jsonModelList) {
  std::vector<std::shared_ptr<InboxItem>> items;
  for (const InboxItemJsonModel& saved : jsonModelList) {
    if (auto item = CreateFromJsonModel(saved)) items.push_back(std::move(item));
  }
  return items;
}

InboxItemJsonModel InboxItemFactory::ToJsonModel(const InboxItem& inboxItem) {
  InboxItemJsonModel model;
  model.Title = inboxItem.Title;
  model.Description = inboxItem.Description;
  model.ImageName = inboxItem.ImageName;
  if (const auto* link = dynamic_cast<const LinkInboxItem*>(&inboxItem)) {
    const bool isUpdate = dynamic_cast<const AppUpdateLinkInboxItem*>(link) != nullptr;
    model.Type = isUpdate ? EInboxElementType::Update : EInboxElementType::Link;
    model.Url = link->LinkUrl;
  }
  return model;
}

std::vector<InboxItemJsonModel> InboxItemFactory::ToJsonModel(
    const std::vector<std::shared_ptr<InboxItem>>& inboxItems) {
  std::vector<InboxItemJsonModel> models;
  for (const auto& item : inboxItems) models.push_back(ToJsonModel(*Engine::Require(item)));
  return models;
}

}  // namespace KT::Model::User::Inbox
