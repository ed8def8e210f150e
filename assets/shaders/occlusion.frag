// How much of the sky each place is denied by what stands near it: once for corners, once for whole houses.
uniform sampler2D depthMap;

in vec2 at;
flat in mat4 toPlace;
out float open;

// Neighbours look in turned directions. Who reads the map takes the average of so many, so that no pattern shows.
#ifdef SAMPLES
const int kSamples = SAMPLES, kSide = 2;
#else
const int kSamples = 9, kSide = 4;
#endif

// The place in the middle of the pixel there, so that its depth needn't be mixed from four.
vec3 PlaceAt(vec2 p) {
  ivec2 size = textureSize(depthMap, 0), pixel = clamp(ivec2(p * vec2(size)), ivec2(0), size - 1);
  vec4 h = toPlace * vec4(vec3((vec2(pixel) + .5) / vec2(size), texelFetch(depthMap, pixel, 0).r) * 2. - 1., 1);
  return h.xyz / h.w;
}

// 0 in the open. Only `turn` differs between pixels: the other sines are known before.
float Covered(vec3 place, vec3 normal, float radius, vec2 reach, mat2 turn) {
  float sum = 0.;
  for (int i = 0; i < kSamples; ++i) {
    float part = (float(i) + .5) / float(kSamples), angle = part * 3. * 6.2832;
    vec3 to = PlaceAt(at + turn * vec2(cos(angle), sin(angle)) * reach * radius * part) - place;
    float far = dot(to, to), rest = max(1. - far / (radius * radius), 0.);
    sum += rest * rest * max(dot(to, normal) - .03 * radius, 0.) * inversesqrt(far + 1e-4);
  }
  return sum / float(kSamples);
}

void main() {
  if (texture(depthMap, at).r >= 1.) {
    open = 1.;
    return;
  }
  vec3 place = PlaceAt(at);
  vec3 normal = normalize(cross(dFdy(place), dFdx(place)));
  float w = (toClip * vec4(place, 1)).w;
  vec2 reach = vec2(length(vec3(toClip[0][0], toClip[1][0], toClip[2][0])),
                    length(vec3(toClip[0][1], toClip[1][1], toClip[2][1]))) * .5 / w;
  ivec2 pixel = ivec2(gl_FragCoord.xy) & (kSide - 1);
  float part = kSide == 2 ? float(pixel.x + pixel.y * 2) / 8.
                          : float((pixel.x * 5 + pixel.y * 11 + (pixel.x ^ pixel.y) * 4) & 15) / 16.;
  vec2 along = vec2(cos(part * 6.2832), sin(part * 6.2832));
  mat2 turn = mat2(along, -along.y, along.x);
  float covered = Covered(place, normal, .45, reach, turn) * .9 + Covered(place, normal, 1.5, reach, turn) * 1.3;
  open = clamp(1. - covered, 0., 1.);
}
