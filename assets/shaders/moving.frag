// Shows a picture of a moving view, together with what was seen before of each place. Pictures are drawn a part of a
// pixel aside in turn: after a few of them the view is as fine as if it had that many more pixels.
uniform sampler2D now;
uniform sampler2D around;  // how far it differs from pixel to pixel
uniform sampler2D depthMap, before;
uniform vec2 aside;  // as a part of the picture

in vec2 at;
flat in mat4 toPlace;  // on the screen of that time
out vec4 color;

void main() {
  ivec2 size = textureSize(now, 0);
  vec2 exact = (at + aside) * vec2(size);
  ivec2 here = min(ivec2(exact), size - 1);
  // Between its pixels, or edges would have stairs wherever nothing has been seen before.
  vec4 newest = texture(now, at + aside);
  vec3 range = texture(around, at + aside).rgb;
  vec4 then = toPlace * vec4(vec3(at, texelFetch(depthMap, here, 0).r) * 2. - 1., 1);
  // What has moved or come into view since isn't like its surroundings now: no ghost of it stays.
  vec3 old = clamp(texture(before, then.xy / then.w * .5 + .5).rgb, newest.rgb - range, newest.rgb + range);
  // A picture tells most of the places that lie in the middle of its pixels.
  vec2 off = fract(exact) - .5;
  float walks = clamp((newest.a - kSways) * 2., 0., .15);
  color = vec4(mix(old, newest.rgb, max(.25 - dot(off, off) * .9, .03) + walks), 1);
}
