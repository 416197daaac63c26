#pragma once

#include <QImage>
#include <functional>

#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/Frame.h"

namespace quorvel {

// The 3D view of Scene(). Screen, export, print and movie all get their pictures here, and none needs a window.

// Set by navigation, cleared by the particles' timer: particles move only in renders that find it clear.
inline bool View3DChanged = true;
inline bool StereoView3D = false;
inline float EyeDistance3D = 0.5f;  // m
inline bool FirstOpenGLSetup = true;

// The view as it was last rendered for the screen; null without OpenGL.
inline QImage View3DImage;
inline DepthPicture View3DDepths;
// Follows each such render. It is told whether the geometry was built anew.
inline std::function<void(bool recompiled)> OnView3DRendered;

// Starts OpenGL and loads the sky; the first render does so by itself. Without OpenGL the user is told once.
void SetupOpenGLView();

// Renders the view for the screen. Does nothing in a 2D map. A failure is told once, not raised.
void Render3DView();

QSize Get3DViewSize(float zoom);  // of the panel: the inside of the page's ViewFrame
QSize View3DPixels();             // of its picture, which is as fine as that of the page

// The colours that each eye sees, in GlobalSettings, from those of the glasses: 0 red, 1 green, 2 blue.
void SetStereoGlassColors(int left, int right);

// The two steps of a render, for pictures of other sizes. Both raise when they fail.
Frame ComposeFrame();
class Renderer& SceneRenderer();

}  // namespace quorvel
