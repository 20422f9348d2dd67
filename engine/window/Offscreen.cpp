#include "engine/window/Offscreen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "engine/core/Errors.h"
#include "engine/render/Screen.h"
#include "engine/window/Gl.h"

namespace Engine {
namespace {

/// Mesa needs no display server for its surfaceless platform; other drivers have a default display.
EGLDisplay OpenDisplay() {
  const auto getDisplay =
      reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
  EGLDisplay display =
      getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, nullptr, nullptr) : EGL_NO_DISPLAY;
  if (display != EGL_NO_DISPLAY && eglInitialize(display, nullptr, nullptr)) return display;
  display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
  if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr))
    throw FormatError("There is no graphics driver that draws without a display");
  return display;
}

/// Without a context where the driver doesn't know this version.
EGLContext MakeContext(EGLDisplay display, bool isEmbedded) {
  eglBindAPI(isEmbedded ? EGL_OPENGL_ES_API : EGL_OPENGL_API);
  const std::array wanted{EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE,
                          isEmbedded ? EGL_OPENGL_ES3_BIT : EGL_OPENGL_BIT, EGL_NONE};
  EGLConfig config = nullptr;
  EGLint count = 0;
  eglChooseConfig(display, wanted.data(), &config, 1, &count);
  const std::array version{EGL_CONTEXT_MAJOR_VERSION,
                           3,
                           EGL_CONTEXT_MINOR_VERSION,
                           isEmbedded ? 0 : 3,
                           isEmbedded ? EGL_NONE : EGL_CONTEXT_OPENGL_PROFILE_MASK,
                           EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT,
                           EGL_NONE};
  return eglCreateContext(display, count > 0 ? config : nullptr, EGL_NO_CONTEXT, version.data());
}

EGLContext MakeContext(EGLDisplay display) {
  EGLContext context = MakeContext(display, false);
  if (context == EGL_NO_CONTEXT) context = MakeContext(display, true);
  if (context == EGL_NO_CONTEXT) {
    eglTerminate(display);
    AvoidGraphicsCard();
    if (eglInitialize(display, nullptr, nullptr)) context = MakeContext(display, false);
  }
  if (context == EGL_NO_CONTEXT || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
    throw FormatError("The graphics driver knows neither OpenGL 3.3 nor OpenGL ES 3.0");
  return context;
}

}  // namespace

Offscreen::Offscreen(int samples)
    : _display(OpenDisplay()),
      _context(MakeContext(_display)),
      _width(Screen::GetWidth()),
      _height(Screen::GetHeight()) {
  gl = GlFunctions::Load([](const char* name) { return reinterpret_cast<void*>(eglGetProcAddress(name)); });
  gl.GenFramebuffers(2, _framebuffers.data());
  gl.GenRenderbuffers(3, _buffers.data());
  const auto attach = [this](std::size_t framebuffer, std::size_t buffer, int samples, GLenum format,
                             GLenum place) {
    gl.BindFramebuffer(GL_FRAMEBUFFER, _framebuffers[framebuffer]);
    gl.BindRenderbuffer(GL_RENDERBUFFER, _buffers[buffer]);
    gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, _width, _height);
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, _buffers[buffer]);
  };
  attach(1, 2, 0, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  attach(0, 0, samples, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  attach(0, 1, samples, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
  if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw FormatError("The graphics driver can't draw a picture of this size");
}

Offscreen::~Offscreen() {
  gl.DeleteFramebuffers(2, _framebuffers.data());
  gl.DeleteRenderbuffers(3, _buffers.data());
  eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(_display, _context);
  // The display stays open: libraries that share it may still use it.
}

std::shared_ptr<Texture> Offscreen::Read() const {
  gl.BindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffers[0]);
  gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, _framebuffers[1]);
  gl.Disable(GL_SCISSOR_TEST);
  gl.BlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  gl.BindFramebuffer(GL_FRAMEBUFFER, _framebuffers[1]);
  const auto row = static_cast<std::size_t>(_width) * 4;
  std::vector<std::uint8_t> read(row * static_cast<std::size_t>(_height));
  gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
  gl.ReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, read.data());
  // It begins at the bottom, and textures at the top. Nothing lies behind a screen.
  std::vector<std::uint8_t> pixels;
  pixels.reserve(read.size());
  for (std::size_t end = read.size(); end > 0; end -= row)
    pixels.insert(pixels.end(), read.begin() + static_cast<std::ptrdiff_t>(end - row),
                  read.begin() + static_cast<std::ptrdiff_t>(end));
  for (std::size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  return Make<Texture>(_width, _height, std::move(pixels));
}

}  // namespace Engine
