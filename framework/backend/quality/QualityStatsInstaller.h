#pragma once

#include "framework/core/dependency/Installer.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::QualityStats {

class QualityStatsHttpClient;
class QuarrowQualityStats;

/// Binds the untagged `IHttpClient`, so that every request is measured, and the service that reports it.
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
  Dependency::Provided<QualityStatsHttpClient> CreateHttpClient();
  Dependency::Provided<QuarrowQualityStats> CreateQualityStats();
  void SetupQualityStats(QuarrowQualityStats& stats);

  BOOST_DESCRIBE_CLASS(QualityStatsInstaller, (Installer), (Settings), (), ())
};

}  // namespace Quarrow::QualityStats
