layout(location = 0) in vec4 centerAndTurn;
layout(location = 1) in vec4 shape;  // width, depth, corner, how wide the edge is
layout(location = 2) in vec4 fill;
layout(location = 3) in vec4 edge;

out vec3 place;
out vec2 at;
flat out vec4 box;
flat out vec4 fillTint;
flat out vec4 edgeTint;

void main() {
  at = (vec2(gl_VertexID & 1, gl_VertexID >> 1) - .5) * shape.xy;
  float c = cos(centerAndTurn.w), s = sin(centerAndTurn.w);
  place = centerAndTurn.xyz + vec3(at.x * c + at.y * s, .03, at.y * c - at.x * s);
  box = shape;
  fillTint = vec4(ToLinear(fill.rgb), fill.a);
  edgeTint = vec4(ToLinear(edge.rgb), edge.a);
  gl_Position = toClip * vec4(place, 1);
}
