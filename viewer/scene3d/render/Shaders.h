#pragma once

namespace quorvel::shaders {

// The renderer puts the version line before each, and defines what a batch needs of SHINY, TEXTURED and BEHIND_NEAREST.

// Light is computed for each vertex, from one light and a viewer who are both far away.
inline constexpr const char* SurfaceVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 colour;
layout(location = 2) in vec3 normal;
layout(location = 3) in vec3 offset;
uniform mat4 modelView, projection;
uniform float size, distanceFactor, shininess;
uniform bool keyed;
uniform vec3 towardsLight, halfway;
uniform vec3 ambient, ownDiffuse, ownSpecular;  // times the vertex's colour
uniform vec3 fixedDiffuse, fixedSpecular;
out vec4 shade;
out vec2 place;
invariant gl_Position;

void main() {
  vec3 seen = (modelView * vec4(position * size + offset, 1)).xyz;
  gl_Position = projection * vec4(seen * distanceFactor, 1);

  float lit = max(dot(normal, towardsLight), 0);
  float highlight = lit > 0 ? 1 : 0;
#ifdef SHINY
  highlight *= pow(clamp(dot(normal, halfway), 1e-6, 1), shininess);
#endif
  vec3 own = ambient + ownDiffuse * lit + ownSpecular * highlight;
  vec3 lighted = colour.rgb * own + fixedDiffuse * lit + fixedSpecular * highlight;
  shade = vec4(min(lighted, keyed ? colour.rgb : vec3(1)), colour.a);
#ifdef TEXTURED
  int corner = gl_VertexID % 4;
  place = vec2(corner >= 2, corner == 1 || corner == 2);
#endif
})";

inline constexpr const char* SurfaceFragment = R"(
uniform sampler2D picture, nearestDepths;
in vec4 shade;
in vec2 place;
out vec4 result;

void main() {
#ifdef BEHIND_NEAREST
  if (gl_FragCoord.z <= texelFetch(nearestDepths, ivec2(gl_FragCoord.xy), 0).r) discard;
#endif
  result = shade;
#ifdef TEXTURED
  result *= texture(picture, place);
#endif
})";

// Lays the nearest translucent surfaces over the picture, where nothing opaque hides them.
inline constexpr const char* OverlayVertex = R"(
void main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1); })";

inline constexpr const char* OverlayFragment = R"(
uniform sampler2D picture, nearestDepths;
out vec4 result;

void main() {
  result = texelFetch(picture, ivec2(gl_FragCoord.xy), 0);
  gl_FragDepth = texelFetch(nearestDepths, ivec2(gl_FragCoord.xy), 0).r;
})";

}  // namespace quorvel::shaders
