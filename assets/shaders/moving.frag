// Shows a picture of a moving view, together with what was seen before of each place. Pictures are drawn a part of a
// pixel aside in turn: after a few of them the view is as fine as if it had that many more pixels.
uniform sampler2D now;
uniform sampler2D around;  // how far it differs from pixel to pixel
uniform sampler2D depthMap, before;
uniform vec2 aside;  // as a part of the picture
// The last fine picture, with alpha where something moved, as it was seen from elsewhere, and how fast depth grows there.
uniform sampler2D fine, fineDepth;
uniform mat4 toFine;
uniform vec2 fineSteps;  // 0 without such a picture

in vec2 at;
flat in mat4 toPlace;  // on the screen of that time
out vec4 color;

// How far the fine picture still shows what is there. Nothing that has stood still is drawn more coarsely than it was
// seen.
float Fits(vec4 clip, out vec4 seen) {
  vec4 then = toFine * clip;
  vec3 place = then.xyz / then.w;
  vec2 from = place.xy * .5 + .5;
  seen = texture(fine, from);
  float depth = texture(fineDepth, from).r * 2. - 1.;
  float gap = abs(depth - place.z) * then.w / (fineSteps.x - place.z * fineSteps.y);  // in units
  return max(abs(place.x), abs(place.y)) < 1. ? smoothstep(.5, .2, gap) * step(seen.a, .01) : 0.;
}

void main() {
  ivec2 size = textureSize(now, 0);
  vec2 exact = (at + aside) * vec2(size);
  ivec2 here = min(ivec2(exact), size - 1);
  vec4 newest = texelFetch(now, here, 0);
  vec3 range = texelFetch(around, here, 0).rgb;
  vec4 clip = vec4(vec3(at, texelFetch(depthMap, here, 0).r) * 2. - 1., 1), then = toPlace * clip;
  vec2 from = then.xy / then.w * .5 + .5;
  float walks = clamp((newest.a - kSways) * 2., 0., .15), fits = 0.;
  if (fineSteps.x > 0. && walks == 0.) {
    // Shadows have moved on, and a field may have been harvested.
    vec4 seen;
    fits = Fits(clip, seen);
    newest.rgb = mix(newest.rgb, clamp(seen.rgb, newest.rgb - range - .1, newest.rgb + range + .1), fits);
  }
  // What has moved or come into view since isn't like its surroundings now: no ghost of it stays.
  vec3 old = clamp(texture(before, from).rgb, newest.rgb - range, newest.rgb + range);
  // A picture tells most of the places that lie in the middle of its pixels.
  vec2 off = fract(exact) - .5;
  float share = max(max(.34 - dot(off, off) * 1.2, .07), fits * .3);
  color = vec4(mix(old, newest.rgb, share + walks), 1);
}
