// Shows a picture of a moving view, together with what was seen before of each place. Pictures are drawn a part of a
// pixel aside in turn: after a few of them the view is as fine as if it had that many more pixels.
uniform sampler2D now;     // alpha: how far it differs from pixel to pixel, while the view moves
uniform sampler2D around;  // the same for each colour
uniform sampler2D depthMap, before;
uniform vec2 aside;  // as a part of the picture

in vec2 at;
flat in mat4 toPlace;  // on the screen of that time
out vec4 color;

void main() {
  // Between its pixels, or edges would have stairs wherever nothing has been seen before, and marks on the ground would
  // sink into it.
  vec2 from = at + aside;
  vec4 seen = texture(now, from);
  vec3 newest = seen.rgb;
#ifdef RESTS
  vec3 range = texture(around, from).rgb;
#else
  float range = seen.a;
#endif
  float depth = texture(depthMap, from).r;
  vec4 then = toPlace * vec4(vec3(at, depth) * 2. - 1., 1);
  // What has moved or come into view since isn't like its surroundings now: no ghost of it stays.
  vec4 old = texture(before, then.xy / then.w * .5 + .5);
  old.rgb = clamp(old.rgb, newest - range, newest + range);
  // A picture tells most of the places that lie in the middle of its pixels, and all of what was hidden by something that
  // moves: that has more alpha.
  vec2 off = fract(from * vec2(textureSize(now, 0))) - .5;
  // Mixed anew each time, it has lost some of its sharpness.
  color = vec4(mix(old.rgb, newest, max(max(.25 - dot(off, off) * .9, .03), old.a)), .01);
  gl_FragDepth = depth;
}
