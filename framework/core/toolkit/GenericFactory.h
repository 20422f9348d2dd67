#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Errors.h"

namespace Quarrow::Utils {

/// Builds a `C` from those models of type `M` that it supports.
template <class M, class C>
struct IGenericFactory {
  virtual ~IGenericFactory() = default;
  virtual bool SupportsModel(const M& model) const = 0;
  virtual C Create(const M& model) = 0;
};

/// Asks its members in the order in which they were added; the first that supports a model builds from it.
template <class M, class C>
class FamilyGenericFactory : public IGenericFactory<M, C> {
 public:
  using Factory = std::shared_ptr<IGenericFactory<M, C>>;

  FamilyGenericFactory() = default;
  explicit FamilyGenericFactory(const std::vector<Factory>& factories) {
    for (const Factory& factory : factories) Add(factory);
  }

  /// One that is already a member isn't added again.
  void Add(const Factory& factory) {
    if (!factory) throw Engine::ArgumentError("factory");
    if (std::find(_factories.begin(), _factories.end(), factory) == _factories.end())
      _factories.push_back(factory);
  }

  bool SupportsModel(const M& model) const override { return GetSpecificFactory(model) != nullptr; }
  /// Null when no member supports the model.
  Factory GetSpecificFactory(const M& model) const {
    const auto found = std::find_if(_factories.begin(), _factories.end(),
                                    [&](const Factory& factory) { return factory->SupportsModel(model); });
    return found == _factories.end() ? nullptr : *found;
  }
  /// Throws `InvalidOperationError` when no member supports the model.
  C Create(const M& model) override {
    const Factory factory = GetSpecificFactory(model);
    if (!factory) throw Engine::InvalidOperationError("Could not find any factory that supports this model");
    return factory->Create(model);
  }

 private:
  std::vector<Factory> _factories;
};

namespace GenericFactoryExtensions {

template <class M, class C>
std::vector<C> CreateMultiple(IGenericFactory<M, C>& factory,
                              std::type_identity_t<std::span<const M>> models) {
  std::vector<C> made;
  made.reserve(models.size());
  for (const M& model : models) made.push_back(factory.Create(model));
  return made;
}

}  // namespace GenericFactoryExtensions
}  // namespace Quarrow::Utils
