#include "framework/core/dependency/Services.h"

#include <gtest/gtest.h>

#include "engine/platform/Device.h"
#include "engine/resources/Assets.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"
#include "framework/attributes/storage/StorageInstaller.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/core/toolkit/PerfInfo.h"

namespace Quarrow::Dependency {
namespace {

std::string journal;

/// A service of a scene: its name is written down for whatever happens to it.
struct Clerk : IInitializable, Utils::IUpdateable, virtual IDisposable, Engine::Watched {
  explicit Clerk(std::string name) : Name(std::move(name)) {}
  ~Clerk() override { journal += "~" + Name; }
  void Initialize() override { journal += Name + "i"; }
  void Update() override { journal += Name + "u"; }
  void Dispose() override { journal += Name + "d"; }
  std::string Name;
};

class ClerkInstaller : public ServiceInstaller {
 public:
  void InstallBindings() override {
    Bind<Clerk>(GetContainer()).ToMethod({this, [this] { return Engine::Make<Clerk>(Name); }});
    auto* clerk = GetContainer().ResolveList<Clerk>().back();
    Bind<IInitializable>(GetContainer()).ToInstance(clerk);
    Bind<Utils::IUpdateable>(GetContainer()).ToInstance(clerk);
    Add<IDisposable>(GetContainer(), clerk);
  }
  std::string Name;
  BOOST_DESCRIBE_CLASS(ClerkInstaller, (ServiceInstaller), (Name), (), ())
};
ENGINE_REGISTER([] { Engine::Register<ClerkInstaller>("Tests.ClerkInstaller"); });

class ServicesTest : public testing::Test {
 protected:
  ServicesTest() {
    journal.clear();
    // A scene is named as the services that it brings.
    World.GetScenes().SetSource([](const std::string& clerks) {
      std::string installers;
      for (const char name : clerks) {
        installers += (installers.empty() ? "" : ",") +
                      std::string(R"({"type": "ClerkInstaller", "Name": ")") + name + "\"}";
      }
      auto scene = std::make_unique<Engine::SceneObject>("");
      const std::string json =
          R"({"name": "configurer", "components": {"DependencyConfigurer": {"installers": [)" + installers +
          "]}}}";
      Engine::TemplateReader(Engine::Assets::Get())
          .Read(Engine::Data::Parse(json, "scene"))
          .release()
          ->SetParent(scene.get());
      return scene;
    });
  }
  ~ServicesTest() override { Utils::SingletonState::ResetAll(); }

  std::string Load(const std::string& scene) {
    World.GetScenes().Load(scene);
    return RunFrame();
  }
  std::string RunFrame() {
    Clock.Advance(0.1);
    World.RunFrame();
    return std::exchange(journal, {});
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
};

TEST_F(ServicesTest, BeginWithTheFirstSceneAndGrowWithTheNext) {
  EXPECT_EQ(Load("ab"), "aibi");
  EXPECT_EQ(RunFrame(), "aubu");
  Services& services = *Services::GetInstance();
  EXPECT_EQ(services.GetObject()->GetName(), "__Services (Singleton)");
  EXPECT_EQ(Load("c"), "ciaubu");  // the scheduler took those of the first pass
  EXPECT_EQ(&services, Services::GetInstance());
  services.Initialize();
  EXPECT_EQ(journal, "");
}

TEST_F(ServicesTest, ProvideTheFramesToOtherServices) {
  Load("a");
  Services& services = *Services::GetInstance();
  Engine::SceneObject* object = services.GetObject();
  EXPECT_EQ(services.Resolve<Engine::SceneObject>(), object);
  EXPECT_EQ(services.Resolve<Engine::Transform>(), &object->GetTransform());
  ASSERT_EQ(object->GetAll<Utils::EngineUpdateRunner>().size(), 1u);
  auto* runner = object->Get<Utils::EngineUpdateRunner>();
  EXPECT_EQ(services.Resolve<Utils::IUpdateScheduler>(), runner);
  EXPECT_EQ(services.Resolve<Utils::ICoroutineRunner>(), runner);

  auto* native = services.Resolve<Utils::NativeCallsHandler>();
  EXPECT_EQ(native->GetObject()->GetParent(), object);
  native->RegisterListener("bill", {&services, [] { journal += "!"; }});
  native->RegisterListener("bill", {&services, [](const std::string& text) { journal += text; }});
  Engine::Console::SetIsPrinting(false);
  for (const char* message : {"bill;a;b", "bill;", "other;c", "unreadable"}) {
    Engine::Guarded("a message", [&] {
      Engine::SendTo(Utils::NativeCallsHandler::ObjectName, "ReceiveNativeMessage", std::string(message));
    });
  }
  Engine::Console::SetIsPrinting(true);
  EXPECT_EQ(journal, "a;b!!");

  journal.clear();
  Engine::SendNativeMessage("bill", "c");
  EXPECT_EQ(RunFrame(), "c!au");
}

TEST_F(ServicesTest, BeginWithStoragesAndABackend) {
  Services& services = *Services::GetInstance();
  EXPECT_TRUE(services.Resolve<Attributes::IAttrStorage>(Attributes::StorageInstaller::VolatileTag));
  EXPECT_TRUE(services.Resolve<Attributes::IAttrStorage>(Attributes::StorageInstaller::PersistentTag));
  EXPECT_NE(services.Resolve<Base::IBackendEnvironment>()->GetUrl(), "");
}

TEST_F(ServicesTest, TellThePerformanceFiguresOfTheDevice) {
  Services& services = *Services::GetInstance();
  const std::string text = Engine::Make<Profiling::PerfInfo>(&services, 1.f)->ToString();
  EXPECT_NE(text.find("device info\nDeviceModel Desk Phone\n"), std::string::npos) << text;
}

TEST_F(ServicesTest, StartOverWhenCleared) {
  Load("a");
  Services& services = *Services::GetInstance();
  const Engine::Ref<Utils::EngineUpdateRunner> runner =
      services.GetObject()->Get<Utils::EngineUpdateRunner>();
  services.Clear();
  EXPECT_TRUE(runner);
  auto installer = Engine::Make<ClerkInstaller>();
  installer->Name = "b";
  services.Install(installer);
  EXPECT_EQ(journal, "ad");
  EXPECT_FALSE(runner);
  EXPECT_EQ(services.ResolveList<Clerk>().size(), 1u);
  services.Initialize();
  EXPECT_EQ(journal, "adbi");
  journal.clear();
  EXPECT_EQ(RunFrame(), "bu~a");  // freed when nothing of it can be running
  services.Dispose();
  EXPECT_EQ(journal, "bd");
}

TEST_F(ServicesTest, MayBeRestartedByAServiceThatInitializes) {
  struct Restarter : IInitializable {
    void Initialize() override {
      Services::GetInstance()->Clear();
      Services::GetInstance()->Initialize();
    }
  } restarter;
  Load("a");
  Services& services = *Services::GetInstance();
  Bind<IInitializable>(services.GetContainer()).ToInstance(&restarter);
  auto late = Engine::Make<ClerkInstaller>();
  late->Name = "b";
  services.Install(late);
  services.Initialize();
  EXPECT_EQ(journal.find("bi"), std::string::npos) << "the old pass has ended: " << journal;
}

}  // namespace
}  // namespace Quarrow::Dependency
