#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/sync/Message.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI {

/// A message of the inbox: its title, text and icon, in the colours and sizes that it asks for. What it says
/// comes from others, so whatever can't be read is left as the template has it.
class InboxMessagePresenter : public BaseViewPresenter {
 public:
  using Message = Quarrow::ServerMessaging::Message;
  using AttrDic = Quarrow::Attributes::AttrDic;

  /// The row grows with its text.
  virtual void Init(const Message& message, bool isNew);
  const Message& GetMsg() const { return _msg; }

  /// Keeps fingers off the row while a request is under way.
  void ShowBlockGO(bool show);

 protected:
  virtual void SetIcon();
  Picture& GetItemTex() const { return *_itemTex; }
  const AttrDic& GetParams() const { return *_msg.GetParams(); }

 private:
  void ApplyCustomisation();
  void FitHeight();
  Routine ShowIcon(std::string name);

  Ref<Picture> _itemTex;
  Ref<Label> _titleLbl;
  Ref<Label> _descriptionLbl;
  Ref<SceneObject> _newBadge;
  OptionalRef<SceneObject> _block;
  /// What the row has above and below its text.
  int _heightAroundText = 0;
  Message _msg;

  BOOST_DESCRIBE_CLASS(InboxMessagePresenter, (BaseViewPresenter), (), (),
                       (_itemTex, _titleLbl, _descriptionLbl, _newBadge, _block, _heightAroundText))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::InboxMessagePresenter;
}
