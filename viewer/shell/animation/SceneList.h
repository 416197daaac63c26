#pragma once

#include <QSize>
#include <string>

#include "viewer/scene3d/path/AnimationScript.h"

namespace quorvel {

// What the user does with the scenes of AnimationScript.

inline constexpr QSize ThumbnailSize(MapPageWidth / 30, MapPageHeight / 30);

// The present view as a scene; it replaces one of the same time.
void Add3DPosition(float time, const std::string& name);

// Puts a new thumbnail on every scene. The view is the same afterwards.
void MakeSceneThumbnails();

// Each asks for the file. False when the user cancels; a file without scenes raises and changes nothing.
bool OpenAnimation();
bool SaveAnimationAs();

// Without its sign. Raises at a text that is no such time: read as 0, it would replace the first scene.
float ReadSceneTime(const std::string& text);

std::string SecondsText(float seconds);  // as short as can be: "12.5"
std::string SceneCaption(const TPathpoint& scene);
std::string ProposedTimeText(float seconds);

}  // namespace quorvel
