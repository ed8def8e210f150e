in vec3 place;
in vec2 at;
flat in vec4 box;
flat in vec4 fillTint;
flat in vec4 edgeTint;
out vec4 color;

void main() {
  vec2 beyond = abs(at) - box.xy * .5 + box.z;
  float inside = box.z - length(max(beyond, 0.)) - min(max(beyond.x, beyond.y), 0.);
  float soft = max(fwidth(inside), 1e-4);
  vec4 tint = mix(edgeTint, fillTint, smoothstep(-soft, soft, inside - box.w));
  // Sharp corners join several to one surface: soft edges would be seams.
  float covers = box.z > 0. ? smoothstep(0., soft * 1.5, inside) : 1.;
  color = Output(tint.rgb / skyLight.w * .8, place, tint.a * covers);
}
