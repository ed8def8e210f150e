// SDL, from the first window or sound on.
#pragma once
#include <SDL.h>

#include "engine/core/SharedLibrary.h"

namespace engine {

// Names the SDL functions that the engine calls, on top of a SharedLibrary that is given the
// library's file name. Callers reach them through Sdl(), as in Sdl().SDL_GetTicks(), and make no
// SdlLibrary themselves. To call another SDL function that way, add its IMPORT line here first.
struct SdlLibrary : SharedLibrary {
  SdlLibrary() : SharedLibrary("libSDL2-2.0.so.0") {}
  IMPORT(SDL_CreateWindow)
  IMPORT(SDL_DestroyWindow)
  IMPORT(SDL_GL_CreateContext)
  IMPORT(SDL_GL_DeleteContext)
  IMPORT(SDL_GL_GetCurrentContext)
  IMPORT(SDL_GL_GetDrawableSize)
  IMPORT(SDL_GL_SetAttribute)
  IMPORT(SDL_GL_SetSwapInterval)
  IMPORT(SDL_GL_SwapWindow)
  IMPORT(SDL_GetClipboardText)
  IMPORT(SDL_GetCurrentVideoDriver)
  IMPORT(SDL_GetError)
  IMPORT(SDL_GetTicks)
  IMPORT(SDL_GetWindowSize)
  IMPORT(SDL_InitSubSystem)
  IMPORT(SDL_OpenURL)
  IMPORT(SDL_PollEvent)
  IMPORT(SDL_PushEvent)
  IMPORT(SDL_QuitSubSystem)
  IMPORT(SDL_SetClipboardText)
  IMPORT(SDL_SetRelativeMouseMode)
  IMPORT(SDL_SetTextInputRect)
  IMPORT(SDL_SetHint)
  IMPORT(SDL_SetWindowSize)
  IMPORT(SDL_free)
};

inline const SdlLibrary& Sdl() { return Loaded<SdlLibrary>(); }

}  // namespace engine
