#pragma once

#include "framework/attributes/IAttrParser.h"
#include "framework/events/AnyEvent.h"

/// Between named events, which are a name and a tree, and typed ones.
namespace Quarrow::ScriptEvents {

using Attributes::Attr;
using Attributes::IAttrObjParser;
using Attributes::IAttrObjSerializer;

/// The typed form of a named event that has no parser.
struct ScriptEventAction {
  std::string Name;
  std::shared_ptr<Attr> Arguments;
};

/// Makes a typed event from the arguments of the events of one name.
class IScriptEventParser : public IAttrObjParser<AnyEvent> {
 public:
  virtual const std::string& GetName() const = 0;
};

/// Gives typed events a name and arguments. `Serialize` gives null for an event that it doesn't know.
class IScriptEventSerializer : public IAttrObjSerializer<AnyEvent> {
 public:
  virtual const std::string& GetName() const = 0;
};

class IScriptEventConverter : public virtual IScriptEventParser, public virtual IScriptEventSerializer {};

// Bases for one type of event.

template <class T>
class BaseScriptEventParser : public virtual IScriptEventParser {
 public:
  explicit BaseScriptEventParser(std::string name) : _name(std::move(name)) {}
  const std::string& GetName() const override { return _name; }
  AnyEvent Parse(const std::shared_ptr<Attr>& data) override {
    return std::make_shared<T>(ParseEvent(data ? data : Attr::Invalid()));
  }

 protected:
  /// The data is never null.
  virtual T ParseEvent(const std::shared_ptr<Attr>& data) = 0;

 private:
  std::string _name;
};

template <class T>
class BaseScriptEventSerializer : public virtual IScriptEventSerializer {
 public:
  explicit BaseScriptEventSerializer(std::string name) : _name(std::move(name)) {}
  const std::string& GetName() const override { return _name; }
  std::shared_ptr<Attr> Serialize(const AnyEvent& event) override {
    const T* known = event.As<T>();
    return known ? SerializeEvent(*known) : nullptr;
  }

 protected:
  virtual std::shared_ptr<Attr> SerializeEvent(const T& event) = 0;

 private:
  std::string _name;
};

template <class T>
class BaseScriptEventConverter : public IScriptEventConverter,
                                 public BaseScriptEventParser<T>,
                                 public BaseScriptEventSerializer<T> {
 public:
  explicit BaseScriptEventConverter(const std::string& name)
      : BaseScriptEventParser<T>(name), BaseScriptEventSerializer<T>(name) {}
  const std::string& GetName() const override { return BaseScriptEventParser<T>::GetName(); }
};

// These give a name to a parser or a serializer that exists. Without one, the event is a default `T` and its
// arguments are an empty value, which suits events that carry nothing.

template <class T>
class ScriptEventParser : public BaseScriptEventParser<T> {
 public:
  explicit ScriptEventParser(std::string name, std::shared_ptr<IAttrObjParser<T>> parser = {})
      : BaseScriptEventParser<T>(std::move(name)), _parser(std::move(parser)) {}

 private:
  T ParseEvent(const std::shared_ptr<Attr>& data) override { return _parser ? _parser->Parse(data) : T(); }

  std::shared_ptr<IAttrObjParser<T>> _parser;
};

template <class T>
class ScriptEventSerializer : public BaseScriptEventSerializer<T> {
 public:
  explicit ScriptEventSerializer(std::string name, std::shared_ptr<IAttrObjSerializer<T>> serializer = {})
      : BaseScriptEventSerializer<T>(std::move(name)), _serializer(std::move(serializer)) {}

 private:
  std::shared_ptr<Attr> SerializeEvent(const T& event) override {
    return _serializer ? _serializer->Serialize(event) : Attr::Invalid();
  }

  std::shared_ptr<IAttrObjSerializer<T>> _serializer;
};

template <class T>
class ScriptEventConverter final : public IScriptEventConverter,
                                   public ScriptEventParser<T>,
                                   public ScriptEventSerializer<T> {
 public:
  explicit ScriptEventConverter(const std::string& name, std::shared_ptr<IAttrObjParser<T>> parser = {},
                                std::shared_ptr<IAttrObjSerializer<T>> serializer = {})
      : ScriptEventParser<T>(name, std::move(parser)),
        ScriptEventSerializer<T>(name, std::move(serializer)) {}
  const std::string& GetName() const override { return ScriptEventParser<T>::GetName(); }
};

}  // namespace Quarrow::ScriptEvents
