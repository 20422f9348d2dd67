#include "framework/social/players/SocialPlayer.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {
namespace {

struct BasicDataFactory final : SocialPlayerFactory::IFactory {
  std::shared_ptr<SocialPlayer::IComponent> CreateElement(const AttrDic& dic) const override {
    auto data = std::make_shared<SocialPlayer::BasicData>();
    data->Uid = dic.Get<std::string>("id");
    data->Name = dic.Get<std::string>("name");
    data->Level = dic.Get<int>("level");
    data->Score = dic.Get<int>("power");
    return data;
  }
};

}  // namespace

std::string SocialPlayer::BasicData::ToString() const {
  return Utils::Format("BasicData:\n\tId: {0}\n\tName: {1}\n\tLevel: {2}\n\tScore: {3}\n", Uid, Name, Level,
                       Score);
}

SocialPlayer::IComponent* SocialPlayer::Find(const std::type_info& type) const {
  for (const auto& component : _components) {
    const IComponent& present = *component;
    if (typeid(present) == type) return component.get();
  }
  return nullptr;
}

void SocialPlayer::AddComponent(std::shared_ptr<IComponent> component) {
  const IComponent& added = *Engine::Require(component);
  const IComponent* replaced = Find(typeid(added));
  for (auto& present : _components) {
    if (present.get() == replaced) return void(present = std::move(component));
  }
  _components.push_back(std::move(component));
}

std::string SocialPlayer::ToString() const {
  std::string text;
  for (const auto& component : _components) text += component->ToString();
  return text;
}

SocialPlayerFactory::SocialPlayerFactory() {
  AddFactory(std::make_shared<BasicDataFactory>());
}

PlayerPtr SocialPlayerFactory::CreateSocialPlayer(const AttrDic& dic) const {
  auto player = std::make_shared<SocialPlayer>();
  ParseSocialPlayer(*player, dic);
  return player;
}

void SocialPlayerFactory::ParseSocialPlayer(SocialPlayer& player, const AttrDic& dic) const {
  for (const auto& factory : _factories) {
    if (auto component = factory->CreateElement(dic)) player.AddComponent(std::move(component));
  }
}

}  // namespace Quarrow::Social
