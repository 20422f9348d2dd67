#pragma once

#include <memory>
#include <string>

#include "framework/attributes/Attr.h"

namespace Quarrow::ServerMessaging {

using Attributes::AttrDic;

/// Who sent a message.
struct Origin {
  Origin() = default;
  Origin(std::string name, std::string icon) : name(std::move(name)), icon(std::move(icon)) {}
  explicit Origin(const AttrDic& data);

  /// Name and icon only: the backend knows who the sender is.
  std::shared_ptr<AttrDic> ToAttr() const;
  std::string ToString() const;

  std::string type;
  std::string id;
  std::string name;
  std::string icon;
};

/// A message that the backend keeps for the player: news of the alliance, a gift, a notice.
class Message {
 public:
  static constexpr const char* MessageIdKey = "id";
  static constexpr const char* MessageTypeKey = "type";
  static constexpr const char* MessageOriginKey = "origin";
  static constexpr const char* MessageParamsKey = "params";
  static constexpr const char* MessageDestinationKey = "destination";

  Message();
  /// One to be sent, with a new id.
  Message(std::string type, std::shared_ptr<AttrDic> params, Origin origin, std::string destination);
  /// One that has arrived.
  explicit Message(const AttrDic& data);

  const std::string& GetId() const { return _id; }
  const std::string& GetType() const { return _type; }
  const Origin& GetOrigin() const { return _origin; }
  /// Never null.
  const std::shared_ptr<AttrDic>& GetParams() const { return _params; }
  const std::string& GetDestination() const { return _destination; }

  std::shared_ptr<AttrDic> ToAttr() const;
  std::string ToString() const;

 private:
  std::string _id;
  std::string _type;
  Origin _origin;
  std::shared_ptr<AttrDic> _params;
  std::string _destination;
};

}  // namespace Quarrow::ServerMessaging
