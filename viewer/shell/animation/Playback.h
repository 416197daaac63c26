#pragma once

#include <functional>
#include <string>

namespace quorvel {

// Plays AnimationScript in the 3D view. All of this needs a script with a scene.

inline float AnimationTime = 0;  // seconds

void StartAnimationAt(float time);  // the camera goes into the global view, which scenes are given in

// Shows the path at AnimationTime, which then advances by dt. False when that has taken it past the end.
bool AnimationStep(float dt);

// Shows a scene, at once or after a short flight. The view mode stays.
void GotoPathpoint(int index, bool smooth);

// Replaces the frames in the folder by frame_00000.bmp and so on: the whole page or the bare view, as GlobalSettings
// say. Raises when a frame can't be written.
void RenderMovieFrames(const std::string& folder, const std::function<void(int frame, int last)>& progress);
void DeleteMovieFrames(const std::string& folder);  // and nothing else

}  // namespace quorvel
