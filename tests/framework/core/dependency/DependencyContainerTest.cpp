#include "framework/core/dependency/DependencyContainer.h"

#include <gtest/gtest.h>

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Dependency {
namespace {

struct IShape {
  virtual ~IShape() = default;
  virtual int Corners() const = 0;
};
struct Square : IShape, virtual IDisposable, Engine::Watched {
  int Corners() const override { return 4; }
  void Dispose() override { Disposed++; }
  int Disposed = 0;
};
struct Point : IShape {
  int Corners() const override { return 0; }
};
struct Settings {
  int Size = 3;
};

struct Container : testing::Test, Engine::Watched {
  DependencyContainer Services;
  std::string Log;

  Provided<Square> MakeSquare() {
    Log += "m";
    return Engine::Make<Square>();
  }
  void SetUpSquare(Square&) { Log += "s"; }
};

TEST_F(Container, TheFirstBindingAnswersAndAllAreListed) {
  Bind<IShape>(Services).ToSingle<Square>();
  Bind<IShape>(Services).ToSingle<Point>();
  Rebind<IShape>(Services).ToSingle<Point>();
  Bind<IShape>(Services, "").ToSingle<Point>();
  EXPECT_EQ(Resolve<IShape>(Services)->Corners(), 4);
  EXPECT_EQ(Resolve<IShape>(Services, "")->Corners(), 0);
  EXPECT_EQ(Resolve<IShape>(Services), Resolve<IShape>(Services));
  EXPECT_EQ(Services.ResolveList<IShape>().size(), 2u);
  Point other;
  EXPECT_EQ(Resolve<IShape>(Services, "other", &other), &other);
}

TEST_F(Container, MakesFromMethodsLookupsAndGetters) {
  Bind<Square>(Services).ToMethod({this, &Container::MakeSquare}, {this, &Container::SetUpSquare});
  Bind<IShape>(Services).ToLookup<Square>();
  Bind<IDisposable>(Services).ToLookup<IShape>();
  Bind<Settings>(Services).ToGetter<IShape>(
      [](IShape& shape) { return std::make_shared<Settings>(Settings{shape.Corners()}); });
  EXPECT_EQ(Resolve<Settings>(Services)->Size, 4);
  EXPECT_EQ(Resolve<IShape>(Services), Resolve<Square>(Services));
  EXPECT_EQ(Resolve<IDisposable>(Services), Resolve<Square>(Services));
  EXPECT_EQ(Log, "ms");
}

TEST_F(Container, AMissingSourceStaysMissing) {
  Bind<IShape>(Services).ToLookup<Square>();
  EXPECT_EQ(Resolve<IShape>(Services), nullptr);
  Bind<Square>(Services).ToSingle();
  EXPECT_EQ(Resolve<IShape>(Services), nullptr);
  EXPECT_NE(Resolve<Square>(Services), nullptr);
}

struct A {
  struct B* Needs;
};
struct B {
  A* Needs;
};

TEST_F(Container, ACycleReadsAsAbsentAndTellsInnermostFirst) {
  Bind<A>(Services).ToMethod({this, [this] { return std::make_shared<A>(Resolve<B>(Services)); }},
                             {this, [this](A& a) { Log += a.Needs ? "A" : "?"; }});
  Bind<B>(Services).ToMethod({this, [this] { return std::make_shared<B>(Resolve<A>(Services)); }},
                             {this, [this](B& b) { Log += b.Needs ? "?" : "B"; }});
  Listen<A>(Services)
      .WhenResolved({this, [](A*) { throw std::runtime_error("logged"); }})
      .WhenResolved({this, [this](A*) { Log += "a"; }});
  Engine::Console::SetIsPrinting(false);
  Resolve<A>(Services);
  Resolve<A>(Services);
  Engine::Console::SetIsPrinting(true);
  EXPECT_EQ(Log, "BAa");
}

TEST_F(Container, ListenersToALookupHearOfItsSource) {
  Bind<Square>(Services).ToSingle();
  Bind<IShape>(Services).ToLookup<Square>();
  Bind<Settings>(Services).ToGetter<Square>([](Square&) { return std::make_shared<Settings>(); });
  Listen<IShape>(Services).WhenResolved(
      {this, [this](IShape* shape) { Log += std::to_string(shape->Corners()); }});
  Listen<Settings>(Services).WhenResolved(
      {this, [this](Settings* settings) { Log += std::to_string(settings->Size); }});
  Resolve<Square>(Services);
  EXPECT_EQ(Log, "4");
  Resolve<IShape>(Services);
  EXPECT_EQ(Log, "44");
  Resolve<Settings>(Services);
  EXPECT_EQ(Log, "443");
}

TEST_F(Container, RecoversFromAFactoryThatThrew) {
  bool fails = true;
  Bind<A>(Services).ToMethod({this, [&]() -> Provided<A> {
                                Resolve<Square>(Services);
                                if (fails) throw std::runtime_error("not yet");
                                return std::make_shared<A>();
                              }});
  Bind<Square>(Services).ToMethod({this, &Container::MakeSquare}, {this, &Container::SetUpSquare});
  EXPECT_THROW(Resolve<A>(Services), std::runtime_error);
  fails = false;
  EXPECT_NE(Resolve<A>(Services), nullptr);
  EXPECT_EQ(Log, "ms");
}

TEST_F(Container, DisposesOnceWhatIsBoundAsDisposable) {
  Square bound, unbound, removed, added;
  Bind<Square>(Services).ToInstance(&bound);
  Bind<IShape>(Services).ToLookup<Square>();
  Bind<IDisposable>(Services).ToLookup<IShape>();
  Bind<IShape>(Services, "unbound").ToInstance(&unbound);
  Bind<IShape>(Services, "removed").ToInstance(&removed);
  Bind<IDisposable>(Services).ToLookup<IShape>("removed");
  Add<IDisposable>(Services, &added);
  Services.ResolveList<IDisposable>();
  Resolve<IShape>(Services, "unbound");

  EXPECT_TRUE(Services.Remove<IShape>("removed"));
  EXPECT_FALSE(Services.Remove<IShape>("removed"));
  EXPECT_EQ(Resolve<IShape>(Services, "removed"), nullptr);
  EXPECT_EQ(removed.Disposed, 1);
  EXPECT_EQ(bound.Disposed, 0);
  for (int i = 0; i < 2; i++) Services.Dispose();
  EXPECT_EQ(bound.Disposed, 1);
  EXPECT_EQ(unbound.Disposed, 0);
  EXPECT_EQ(added.Disposed, 1);
}

TEST_F(Container, LogsADisposableThatIsNone) {
  Bind<Point>(Services).ToSingle();
  Bind<IDisposable>(Services).ToLookup<Point>();
  Resolve<Point>(Services);
  Engine::Console::SetIsPrinting(false);
  Engine::Console::OnLine().Add({this, [this](const Engine::LogLine& line) { Log += line.Text; }});
  Services.Dispose();
  Engine::Console::SetIsPrinting(true);
  EXPECT_NE(Log.find("Point does not implement IDisposable"), std::string::npos);
  EXPECT_THROW(Resolve<IDisposable>(Services), Engine::InvalidOperationError);
}

TEST_F(Container, FreesTheLastMadeFirst) {
  struct Part {
    explicit Part(std::string& log, char name) : Log(log), Name(name) {}
    ~Part() { Log += Name; }
    std::string& Log;
    char Name;
  };
  Bind<Part>(Services, "outer").ToMethod({this, [this] {
                                            Resolve<Part>(Services, "inner");
                                            return std::make_shared<Part>(Log, 'o');
                                          }});
  Bind<Part>(Services, "inner").ToMethod({this, [this] { return std::make_shared<Part>(Log, 'i'); }});
  Resolve<Part>(Services, "outer");
  Services.Clear();
  EXPECT_EQ(Log, "oi");
  EXPECT_FALSE(Services.HasBinding<Part>("outer"));
}

struct Module : SubInstaller {
  void InstallBindings() override { Bind<Settings>(GetContainer()).ToSingle(); }
};
struct Umbrella : SubInstaller {
  void InstallBindings() override {
    if (!GetContainer().HasInstalled<Module>()) Install<Module>(GetContainer());
  }
};

TEST_F(Container, AnUmbrellaInstallsItsModulesOnce) {
  Install(Services, {Engine::Make<Umbrella>(), nullptr, Engine::Make<Umbrella>()});
  EXPECT_EQ(Services.ResolveList<Settings>().size(), 1u);
}

}  // namespace
}  // namespace Quarrow::Dependency
