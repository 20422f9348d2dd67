#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::QualityStats {

class QuarrowQualityStats;

/// Binds the clients that services ask for, so that every request is measured, and the service that tells of
/// it.
class QualityStatsInstaller final : public Dependency::Installer, public Dependency::IInitializable {
 public:
  struct SettingsData {
    /// Binds nothing at all.
    bool UseEmpty = false;
    BOOST_DESCRIBE_CLASS(SettingsData, (), (UseEmpty), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;

 private:
  void BindHttpClient(const std::optional<std::string>& tag, const std::string& measuredTag);
  Dependency::Provided<QuarrowQualityStats> CreateQualityStats();
  void SetupQualityStats(QuarrowQualityStats& stats);

  BOOST_DESCRIBE_CLASS(QualityStatsInstaller, (Installer), (Settings), (), ())
};

}  // namespace Quarrow::QualityStats
