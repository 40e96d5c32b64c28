#include "engine/render/gpu/Shaders.h"

#include <map>

// Everything is painted in the colours of the screen, so a colour in a picture or a file is the colour one
// sees. A value whose name begins with "_", or is written in capitals, comes from overrides, materials or the
// global values.

static const char* const common = R"(#version 300 es
precision highp float;
precision highp sampler2DShadow;

layout(std140) uniform Scene {
    mat4 toClip;
    mat4 fromClip;
    mat4 toShadow;
    vec4 eye;          // w: game time
    vec4 toSun;        // w: 1 with shadows
    vec4 sunColor;
    vec4 skyTop;       // w: clouds
    vec4 skyHorizon;   // w: haze at its end
    vec4 skyLight;     // w: haze start
    vec4 groundLight;  // w: haze end
    vec4 weather;      // wind, rain, how much of the sun comes through
    ivec4 lampCount;
    vec4 lamps[8];     // place and range
    vec4 lampColors[8];
};
)";

static const char* const meshVertex = R"(
invariant gl_Position;

layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColor;
layout(location = 4) in vec4 aToWorldX; // rows
layout(location = 5) in vec4 aToWorldY;
layout(location = 6) in vec4 aToWorldZ;
layout(location = 7) in vec4 aTint;
layout(location = 8) in vec2 aRoot; // where it stands, for what the wind moves as one; else 0

out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 color;
out vec2 local;

uniform float _Sway; // how far the wind moves what stands a metre high
uniform float _Thin; // how much blades and petals take the light of the ground that they stand on
uniform float _Folds;        // how far petals that lie around the origin are folded up, as an angle
uniform float _Frame_Offset; // 1 opens them
uniform float PARTING;         // it makes way for who wades through it
uniform vec4 _GlobalClipPos;   // where he is
uniform vec4 _GlobalPlayerDir; // which way he goes on the screen

void main()
{
    vec4 p = vec4(aPosition, 1.0);
    if (_Folds > 0.0) {
        float fold = _Folds * (1.0 - _Frame_Offset);
        p.y += length(p.xz) * sin(fold);
        p.xz *= cos(fold);
    }
    world = vec3(dot(aToWorldX, p), dot(aToWorldY, p), dot(aToWorldZ, p));
    if (_Sway > 0.0) {
        vec2 at = aRoot == vec2(0.0) ? world.xz : aRoot;
        float gust = eye.w * 1.3 - at.x * 0.35 - at.y * 0.15;
        vec2 way = vec2(sin(gust) + 0.4 * sin(gust * 2.7), 0.5 * sin(gust * 1.7));
        // A strong wind bends things, and runs over the land in waves.
        float storm = max(weather.x - 1.0, 0.0) / max(weather.x, 1.0);
        way = mix(way, vec2(1.0 + 0.7 * sin(gust * 0.6) + 0.3 * way.x, 0.3 * way.y), storm);
        world.xz += _Sway * weather.x * aPosition.y * way;
    }
    if (PARTING > 0.0 && _GlobalClipPos != vec4(0.0)) {
        vec3 way = world - _GlobalClipPos.xyz;
        float far = length(way.xz), height = aPosition.y * (1.0 - smoothstep(1.0, 2.0, abs(way.y)));
        float press = height * (1.0 - smoothstep(0.15, 0.85, far));
        world.xz += way.xz / max(far, 0.05) * press * 0.55;
        world.y -= press * 0.5;
        // He draws it along a little, and it rights itself when he stands.
        vec2 ahead = _GlobalClipPos.xz - eye.xz;
        ahead *= height * (1.0 - smoothstep(0.3, 1.5, far)) * 0.4 / max(length(ahead), 0.01);
        world.xz += _GlobalPlayerDir.y * ahead + _GlobalPlayerDir.x * vec2(ahead.y, -ahead.x);
    }
    // Normals keep square to surfaces that are scaled unevenly.
    vec3 x = cross(aToWorldY.xyz, aToWorldZ.xyz), y = cross(aToWorldZ.xyz, aToWorldX.xyz),
         z = cross(aToWorldX.xyz, aToWorldY.xyz);
    normal = vec3(dot(x, aNormal.xyz), dot(y, aNormal.xyz), dot(z, aNormal.xyz)) * sign(dot(aToWorldX.xyz, x));
    if (_Thin > 0.0)
        normal = mix(normalize(normal), vec3(0.0, 1.0, 0.0), _Thin);
    uv = aUv;
    color = aColor * aTint;
    local = aPosition.xy;
    gl_Position = toClip * vec4(world, 1.0);
}
)";

static const char* const shadowVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 4) in vec4 aToWorldX;
layout(location = 5) in vec4 aToWorldY;
layout(location = 6) in vec4 aToWorldZ;

void main()
{
    vec4 p = vec4(aPosition, 1.0);
    gl_Position = toShadow * vec4(dot(aToWorldX, p), dot(aToWorldY, p), dot(aToWorldZ, p), 1.0);
}
)";

static const char* const flatVertex = R"(
layout(location = 0) in vec3 aPosition; // in the world, or in pixels
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aLocal;
layout(location = 4) in vec2 aLook; // 1 where it pales with the distance, and where it is a letter

uniform vec4 tint;

out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 color;
out vec2 local;
out vec2 look;

void main()
{
    world = aPosition;
    normal = vec3(0.0, 1.0, 0.0);
    uv = aUv;
    color = aColor * tint;
    local = aLocal;
    look = aLook;
    gl_Position = toClip * vec4(aPosition, 1.0);
}
)";

static const char* const fragmentCommon = R"(
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 color;
in vec2 local;

uniform sampler2D _MainTex;
uniform sampler2D brush;       // soft blotches
uniform sampler2DShadow shadows;
uniform int pictureFormat;     // of _MainTex: colour, alpha, distance
#ifdef FLAT
uniform sampler2D letters;
in vec2 look;
#define haziness look.x
#else
uniform float haziness;
#endif

out vec4 result;

/// Full on one side of an outline and clear on the other.
vec4 Shape(float distance)
{
    float blur = max(fwidth(distance) * 0.7, 0.002);
    return vec4(smoothstep(0.5 - blur, 0.5 + blur, distance));
}

/// With its colours already multiplied by its alpha.
vec4 Picture(vec2 at)
{
#ifdef FLAT
    if (look.y > 0.5)
        return Shape(texture(letters, at).r);
#endif
    vec4 picture = texture(_MainTex, at);
    return pictureFormat == 1 ? vec4(picture.r) : pictureFormat == 2 ? Shape(picture.r) : picture;
}

uniform float _Lightning; // 1 lights up everything

vec3 SkyColor(vec3 way)
{
    float height = clamp(way.y, 0.0, 1.0);
    vec3 sky = mix(skyHorizon.rgb, skyTop.rgb, smoothstep(0.0, 0.55, height));
    float glow = max(dot(way, toSun.xyz), 0.0);
    glow *= glow;
    return sky + sunColor.rgb * (0.16 * glow * glow * glow) + _Lightning * vec3(0.30, 0.31, 0.38);
}

/// The rings of drops that burst, one in each field at a time and each time elsewhere.
float Drops(vec2 at, float pace)
{
    vec2 field = floor(at);
    float chance = fract(sin(dot(field, vec2(12.99, 78.23))) * 4375.85);
    float turn = eye.w * pace + chance * 17.0;
    vec2 place = 0.25 + 0.5 * fract(chance * vec2(7.3, 3.1) + floor(turn) * vec2(0.37, 0.61));
    float age = fract(turn), far = distance(fract(at), place);
    return (1.0 - smoothstep(0.015, 0.05, abs(far - age * 0.25))) * (1.0 - age) * (1.0 - age);
}

/// In the rain, on what looks up: none far away, where they would only flicker.
float Splashes(float size)
{
    float near = 1.0 - smoothstep(10.0, 26.0, distance(world, eye.xyz));
    if (weather.y * near <= 0.0)
        return 0.0;
    vec2 at = world.xz / size;
    return weather.y * near * (Drops(at, 1.9) + Drops(at * 1.37 + 3.1, 2.3));
}

uniform float GLOAMFOG_ON;
uniform float GLOAMFOGBLENDMODE_SCREEN;
uniform float GLOAMFOGBLENDMODE_MULTIPLY;
uniform float GLOAMFOGBLENDMODE_OVERLAY;
uniform sampler2D _FogTexture; // as LinearFogController writes it

/// A number that fills one channel after the other.
float FogNumber(int place, float range)
{
    return dot(texelFetch(_FogTexture, ivec2(place, 0), 0), vec4(range * 0.25));
}

/// What a way of so many metres through the fog leaves of a colour. It lies in the valley: what rises above the eye
/// comes out of it.
vec3 Fog(vec3 surface, float far, float rise)
{
    float start = FogNumber(7, 1024.0), end = FogNumber(6, 1024.0);
    float share = pow(clamp((far - start) / max(end - start, 0.01), 0.0, 1.0), max(FogNumber(5, 20.0), 0.001));
    vec4 keys = texelFetch(_FogTexture, ivec2(4, 0), 0);
    vec4 fog = mix(texelFetch(_FogTexture, ivec2(0, 0), 0), texelFetch(_FogTexture, ivec2(1, 0), 0),
                   clamp(share / max(keys.y, 0.001), 0.0, 1.0));
    fog = mix(fog, texelFetch(_FogTexture, ivec2(2, 0), 0),
              clamp((share - keys.y) / max(keys.z - keys.y, 0.001), 0.0, 1.0));
    fog = mix(fog, texelFetch(_FogTexture, ivec2(3, 0), 0),
              clamp((share - keys.z) / max(1.0 - keys.z, 0.001), 0.0, 1.0));
    vec3 mixed = fog.rgb;
    if (GLOAMFOGBLENDMODE_SCREEN > 0.0)
        mixed = 1.0 - (1.0 - surface) * (1.0 - fog.rgb);
    else if (GLOAMFOGBLENDMODE_MULTIPLY > 0.0)
        mixed = surface * fog.rgb;
    else if (GLOAMFOGBLENDMODE_OVERLAY > 0.0)
        mixed = mix(2.0 * surface * fog.rgb, 1.0 - 2.0 * (1.0 - surface) * (1.0 - fog.rgb), step(0.5, surface));
    return mix(surface, mixed, fog.a * (1.0 - smoothstep(0.03, 0.45, rise)));
}

/// What lies farther away pales towards the horizon, in soft layers as of cut paper.
vec3 Haze(vec3 surface)
{
    vec3 way = world - eye.xyz;
    float far = length(way);
    float share = clamp((far - skyLight.w) / (groundLight.w - skyLight.w), 0.0, 1.0);
    share *= 1.5 - 0.5 * share;
    vec3 hazy = mix(surface, SkyColor(vec3(way.x, 0.0, way.z) / max(far, 0.001)), share * skyHorizon.w * haziness);
    return GLOAMFOG_ON > 0.0 ? mix(hazy, Fog(hazy, far, way.y / max(far, 0.001)), haziness) : hazy;
}
)";

static const char* const plain = R"(
void main()
{
    vec4 picture = Picture(uv) * vec4(color.rgb, 1.0) * color.a;
    result = vec4(haziness > 0.0 ? Haze(picture.rgb / max(picture.a, 0.001)) * picture.a : picture.rgb, picture.a);
}
)";

/// Comes onto the screen as if painted from left to right.
static const char* const reveal = R"(
uniform float _RevealDriver;
uniform vec4 _RevealArea; // lower left corner and size of the whole

void main()
{
    vec2 place = (local - _RevealArea.xy) / max(_RevealArea.zw, vec2(1.0));
    float dry = mix(clamp(place.x, 0.0, 1.0), texture(brush, place * vec2(1.4, 0.5)).r, 0.5);
    result = Picture(uv) * vec4(color.rgb, 1.0) * color.a * smoothstep(0.0, 0.25, _RevealDriver * 1.25 - dry);
}
)";

static const char* const painted = R"(
uniform vec4 _EmissiveColor; // light of its own
uniform float _Emissive;     // and as much in its own colour
uniform vec4 _Tint;          // frost: what is bright takes this colour by its alpha,
uniform vec4 _Knee;          // and what is dark this one
uniform float _KneeLighten;  // 1 only lets it grow brighter

uniform vec4 _Opening;       // the middle of somebody behind it, and how far he reaches to his sides

/// One sees through only where he is.
float Thickness()
{
    if (_Opening.w <= 0.0)
        return color.a;
    vec3 way = world - eye.xyz, toHim = _Opening.xyz - eye.xyz;
    vec3 aside = way * (dot(toHim, toHim) / dot(way, toHim)) - toHim;
    return mix(color.a, 1.0, smoothstep(0.7, 1.15, length(aside * vec3(1.0, 0.5, 1.0)) / _Opening.w));
}

float Sunlight(vec3 facing, float stroke)
{
    float light = smoothstep(0.46, 0.80, dot(facing, toSun.xyz) * 0.5 + 0.5 + stroke * 0.12);
    if (toSun.w == 0.0 || light == 0.0)
        return light;
    vec3 at = (toShadow * vec4(world + facing * 0.12, 1.0)).xyz;
    vec2 edge = smoothstep(vec2(0.85), vec2(1.0), abs(at.xy));
    at = at * 0.5 + 0.5;
    // Four looks a texel apart, each already smooth over two, so that no steps are left along an edge.
    vec2 rising = 0.5 / vec2(textureSize(shadows, 0)), falling = vec2(rising.x, -rising.y);
    float open = texture(shadows, vec3(at.xy + rising, at.z)) + texture(shadows, vec3(at.xy - rising, at.z)) +
                 texture(shadows, vec3(at.xy + falling, at.z)) + texture(shadows, vec3(at.xy - falling, at.z));
    return light * max(open * 0.25, max(edge.x, edge.y));
}

uniform float ORVANEL_HAS_LANTERN; // the hero has one with him
uniform vec4 _GlobalClipPos;       // where he is

/// What the four bars of his lantern leave of the light around him. Their soft shadows swing with it.
float Bars()
{
    float light = 1.0;
    // A loop in place of an "if": software drawing jumps over it.
    for (int once = 0; once < int(ORVANEL_HAS_LANTERN); ++once) {
        vec2 way = world.xz - _GlobalClipPos.xz;
        float far = dot(way, way), bar = cos(4.0 * atan(way.y, way.x) + 0.5 * sin(eye.w * 1.1));
        light -= 0.4 * smoothstep(0.6, 0.98, bar) * smoothstep(0.03, 0.4, far) * (1.0 - smoothstep(4.0, 16.0, far));
    }
    return light;
}

vec3 Lamps(vec3 facing)
{
    vec3 sum = vec3(0.0);
    for (int i = 0; i < lampCount.x; ++i) {
        vec3 way = lamps[i].xyz - world;
        float near = clamp(1.0 - dot(way, way) / (lamps[i].w * lamps[i].w), 0.0, 1.0);
        sum += lampColors[i].rgb * (near * near * (dot(facing, normalize(way)) * 0.4 + 0.6));
    }
    return sum * Bars();
}

/// What is brighter than white goes there slowly, so that no colour burns out.
vec3 Softened(vec3 surface)
{
    const float shoulder = 0.82, rest = 1.0 - shoulder;
    vec3 above = max(surface - shoulder, 0.0);
    return min(surface, shoulder) + rest * (1.0 - exp(-above / rest));
}

/// The surface in that colour, as it is lit.
vec4 Paint(vec4 picture, vec3 hue)
{
    vec3 facing = normalize(normal);
    float stroke = texture(brush, world.xz * 0.11 + world.y * vec2(0.05, 0.13)).r - 0.5;
    vec3 day = mix(groundLight.rgb, skyLight.rgb, facing.y * 0.5 + 0.5) + sunColor.rgb * Sunlight(facing, stroke) +
               _Lightning * vec3(0.42, 0.44, 0.54);
    // Lamps are for what lies in the dark: in the sun they would only burn it out. They go slowly, or shadows near them
    // would have a bright edge.
    vec3 light = day + Lamps(facing) * (1.0 - 0.85 * smoothstep(0.35, 1.35, dot(day, vec3(0.3, 0.59, 0.11))));
    float alpha = picture.a * Thickness();
    vec3 surface = hue * picture.rgb / max(picture.a, 0.001) * (light * (1.0 + stroke * 0.16) + _Emissive) +
                   _EmissiveColor.rgb;
    if (_Tint.a > 0.0) {
        float bright = dot(surface, vec3(0.3, 0.59, 0.11));
        vec3 frost = mix(_Knee.rgb * 0.45, _Tint.rgb, smoothstep(0.0, 0.5, bright));
        surface = mix(surface, _KneeLighten > 0.0 ? max(surface, frost) : frost, _Tint.a * 0.8);
    }
    float wet = weather.y * smoothstep(0.5, 0.95, facing.y);
    if (wet > 0.0) { // darker, with the sky in its puddles
        vec3 way = normalize(world - eye.xyz);
        float puddle = smoothstep(0.5, 0.62, stroke + 0.5) * (1.0 + way.y);
        surface = mix(surface * (1.0 - 0.16 * wet), SkyColor(vec3(way.x, -way.y, way.z)), 0.35 * wet * puddle);
        surface += 0.2 * wet * Splashes(0.45);
    }
    return vec4(Haze(Softened(surface)) * alpha, alpha);
}
)";

static const char* const paintedMain = R"(
void main()
{
    result = Paint(Picture(uv), color.rgb);
}
)";

/// A mound with ants on their ways up and down its slopes.
static const char* const crawling = R"(
uniform vec4 _Ant_Color; // none are seen without its alpha

void main()
{
    const float paths = 16.0;
    float around = atan(normal.x, normal.z) / 6.2832 * paths, path = floor(around);
    float pace = fract(path * 0.37) < 0.5 ? 0.09 : -0.07;
    float along = local.y * 6.0 + path * 2.71 + eye.w * pace * 6.0;
    vec2 ant = vec2(fract(around) - 0.5 + 0.18 * sin(along * 1.3 + path), fract(along) - 0.5);
    float there = 1.0 - smoothstep(0.07, 0.11, length(ant * vec2(0.8, 0.7)));
    result = Paint(Picture(uv), mix(color.rgb, _Ant_Color.rgb, there * _Ant_Color.a));
}
)";

/// A picture that wears away in blotches.
static const char* const dissolve = R"(
uniform float _Dissolve; // 1 is all gone

void main()
{
    float dry = texture(brush, local * 0.9).r * 0.8 + 0.1;
    result = Picture(uv) * vec4(color.rgb, 1.0) * color.a * smoothstep(_Dissolve * 1.2 - 0.2, _Dissolve * 1.2, dry);
}
)";

/// Flames that grow out of their foot, ragged at the top.
static const char* const flames = R"(
uniform float _Threshold_Position; // 1 is all there

void main()
{
    float ragged = texture(brush, local.xy * 0.7 + vec2(0.0, -eye.w * 0.3)).r * 0.35;
    float there = step(local.y + ragged, _Threshold_Position * 1.6);
    if (there == 0.0)
        discard;
    result = Picture(uv) * vec4(color.rgb, 1.0) * color.a;
}
)";

/// Still water: the sky and lamps lie in it.
static const char* const water = R"(
uniform vec4 _GlobalLightSources[8];         // place and strength
uniform vec4 _GlobalLightScreenPositions[8]; // pixel and distance

/// Each lamp lies where its mirror image is seen, as long strokes. The highest waves below it glitter far out.
float LampLight()
{
    float wave = texture(brush, world.xz * vec2(0.9, 1.3) + eye.w * vec2(0.03, 0.02)).r, sum = 0.0;
    float pixel = length(dFdx(world)); // how wide it is there
    for (int i = 0; i < 8; ++i) {
        vec4 lamp = _GlobalLightSources[i];
        float above = lamp.y - world.y;
        if (lamp.w <= 0.0 || above <= 0.0)
            continue;
        vec2 spot = mix(eye.xz, lamp.xz, (eye.y - world.y) / (eye.y - world.y + above));
        vec2 way = normalize(lamp.xz - eye.xz), off = world.xz - spot;
        vec2 far = vec2(dot(off, way), dot(off, vec2(way.y, -way.x))) / (0.6 + 0.25 * above);
        float mirrored = exp(-far.x * far.x * 0.5 - far.y * far.y * 9.0) * smoothstep(0.44, 0.52, wave);
        vec3 seen = _GlobalLightScreenPositions[i].xyz;
        float aside = (gl_FragCoord.x - seen.x) * pixel;
        float glitter = exp(-far.x * far.x * 0.08 - aside * aside * 6.0) * smoothstep(0.58, 0.64, wave);
        sum += min(lamp.w, 2.0) * (mirrored + glitter * step(0.0, seen.z));
    }
    return sum;
}

void main()
{
    vec3 way = normalize(world - eye.xyz);
    float flatness = 1.0 - abs(way.y);
    vec3 surface = mix(color.rgb * (0.5 + 0.5 * weather.z), SkyColor(vec3(way.x, abs(way.y), way.z)),
                       0.25 + 0.55 * flatness * flatness);
    surface += LampLight() * vec3(0.55, 0.36, 0.14);
    result = vec4(Haze(surface) * color.a, color.a);
}
)";

/// Broad strokes of light that drift over it, to be painted over the same mesh.
static const char* const dabs = R"(
void main()
{
    vec2 drift = vec2(eye.w * 0.012, eye.w * 0.007);
    float wave = texture(brush, world.xz * vec2(0.035, 0.10) + drift).r * 0.6 +
                 texture(brush, world.xz * vec2(0.06, 0.17) - drift * 1.4).r * 0.4;
    float light = smoothstep(0.56, 0.60, wave) * 0.07 + smoothstep(0.66, 0.69, wave) * 0.10 + 0.25 * Splashes(0.8);
    vec3 clearness = Haze(vec3(1.0)) - Haze(vec3(0.0));
    result = vec4(clearness * light * color.a, 0.0);
}
)";

/// A pool of light on the ground, with a soft rim and rings that wander outwards. Its texture place tells how far out
/// one is. It can clear from the middle.
static const char* const disc = R"(
uniform float _Invert_UV_Fade; // 0.5 is all clear

void main()
{
    float stroke = texture(brush, world.xz * 0.17).r - 0.5;
    float far = length(uv);
    float edge = far + stroke * 0.05;
    float ring = fract(edge * 2.2 - eye.w * 0.5);
    ring = smoothstep(0.0, 0.3, ring) * (1.0 - smoothstep(0.3, 1.0, ring));
    float rim = smoothstep(0.78, 0.95, edge);
    float glow = 0.10 + 0.16 * ring * smoothstep(0.05, 0.4, far) + 0.38 * rim * rim;
    float clear = _Invert_UV_Fade * 2.0;
    float there = smoothstep(clear - 0.35, clear, far + 0.001) * (1.0 - clear * clear);
    float alpha = color.a * glow * (1.0 + clear) * there * (1.0 - smoothstep(0.94, 1.0, edge));
    result = vec4(Haze(color.rgb) * alpha, alpha * 0.55); // it brightens more than it covers
}
)";

/// One triangle over the whole picture.
static const char* const wholeVertex = R"(
out vec3 world;
out vec2 uv;

void main()
{
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    vec4 far = fromClip * vec4(corner, 1.0, 1.0);
    world = far.xyz / far.w;
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
}
)";

static const char* const sky = R"(
void main()
{
    vec3 way = normalize(world - eye.xyz);
    vec3 air = SkyColor(way);
    if (way.y > 0.0 && skyTop.w > 0.0) {
        vec2 at = way.xz / (way.y + 0.25) * 0.35 + eye.w * vec2(0.002, 0.0005);
        float cover = texture(brush, at).r * 0.65 + texture(brush, at * 2.7).r * 0.35;
        float edge = 1.0 - skyTop.w * 0.9;
        float cloud = smoothstep(edge, edge + 0.06, cover) * 0.55 + smoothstep(edge + 0.10, edge + 0.16, cover) * 0.35;
        vec3 white = mix(skyHorizon.rgb, vec3(1.0), 0.6) * (0.45 + 0.55 * weather.z) + _Lightning * 0.3;
        air = mix(air, white, cloud * smoothstep(0.02, 0.25, way.y));
    }
    if (GLOAMFOG_ON > 0.0)
        air = Fog(air, 1024.0, way.y);
    result = vec4(air, 1.0);
}
)";

/// What the cameras saw becomes the picture: jagged edges are blurred along their way, lights get their halos, and a
/// table can give all colours another tone.
static const char* const finish = R"(
const vec3 brightness = vec3(0.3, 0.59, 0.11);

uniform float _Adjust_Color_Contrast;
uniform float COLORBLIND_MODE;
uniform float _FadeToBlackAlpha;
uniform float _Drained; // of its colours
uniform sampler2D _AdditionalBuffer;
uniform sampler2D _LutTex; // 16 squares side by side, each with more blue: red grows to the right, green upwards
uniform float _LutShare;

/// Light that spreads in the air around what shines. Four looks a little apart, so that no squares are left.
vec3 Halo()
{
    vec2 size = vec2(textureSize(_AdditionalBuffer, 0));
    int smallest = int(log2(max(size.x, size.y)));
    vec3 sum = vec3(0.0);
    for (int level = 3; level < min(smallest + 1, 7); ++level) {
        vec2 texel = 0.5 / vec2(textureSize(_AdditionalBuffer, level)), other = vec2(texel.x, -texel.y);
        float at = float(level);
        sum += textureLod(_AdditionalBuffer, uv + texel, at).rgb + textureLod(_AdditionalBuffer, uv - texel, at).rgb +
               textureLod(_AdditionalBuffer, uv + other, at).rgb + textureLod(_AdditionalBuffer, uv - other, at).rgb;
    }
    return (1.0 - exp(-0.6 * sum)) * (0.42 - 0.34 * textureLod(_AdditionalBuffer, uv, 0.0).a);
}

vec3 InTable(vec3 color)
{
    float blue = color.b * 15.0, lower = min(floor(blue), 14.0);
    vec2 at = vec2((lower * 16.0 + 0.5 + color.r * 15.0) / 256.0, (0.5 + color.g * 15.0) / 16.0);
    return mix(textureLod(_LutTex, at, 0.0).rgb, textureLod(_LutTex, at + vec2(0.0625, 0.0), 0.0).rgb, blue - lower);
}

float At(ivec2 place)
{
    return dot(texelFetch(_MainTex, clamp(place, ivec2(0), textureSize(_MainTex, 0) - 1), 0).rgb, brightness);
}

void main()
{
    ivec2 place = ivec2(gl_FragCoord.xy);
    result = texelFetch(_MainTex, place, 0);
    float here = dot(result.rgb, brightness);
    float nw = At(place + ivec2(-1, 1)), ne = At(place + ivec2(1, 1));
    float sw = At(place + ivec2(-1, -1)), se = At(place + ivec2(1, -1));
    float low = min(here, min(min(nw, ne), min(sw, se))), high = max(here, max(max(nw, ne), max(sw, se)));

    // A loop in place of an "if": software drawing jumps over it where no pixel needs it.
    for (int once = 0; once < int(high - low > max(0.03, high * 0.08)); ++once) {
        vec2 way = vec2((sw + se) - (nw + ne), (nw + sw) - (ne + se));
        way = clamp(way / (min(abs(way.x), abs(way.y)) + 0.01), -6.0, 6.0) / vec2(textureSize(_MainTex, 0));
        vec4 near = (texture(_MainTex, uv - way / 6.0) + texture(_MainTex, uv + way / 6.0)) * 0.5;
        vec4 wide = near * 0.5 + (texture(_MainTex, uv - way * 0.5) + texture(_MainTex, uv + way * 0.5)) * 0.25;
        float blurred = dot(wide.rgb, brightness);
        result = blurred < low || blurred > high ? near : wide;
    }
    if (textureSize(_AdditionalBuffer, 0).x > 1)
        result.rgb = 1.0 - (1.0 - result.rgb) * (1.0 - Halo());
    if (_LutShare > 0.0)
        result.rgb = mix(result.rgb, InTable(clamp(result.rgb, 0.0, 1.0)), _LutShare);
    // Who can't tell red from green still sees blue: what is red becomes raspberry, and meadows stay as they are.
    float red = result.r - result.g;
    result.b += COLORBLIND_MODE * 0.75 * red * smoothstep(0.12, 0.5, red);
    result.rgb = clamp(mix(vec3(0.5), result.rgb, 1.0 + 0.5 * _Adjust_Color_Contrast), 0.0, 1.0);
    result.rgb = mix(result.rgb, vec3(dot(result.rgb, brightness)), _Drained) * (1.0 - _FadeToBlackAlpha);
}
)";

static const std::map<std::string, std::string> fragments = {
    // For materials: as it is, without light, also with a halo; appearing, wearing away and flaring up; in sun, shadow
    // and lamplight, also with ants; water; a disc that sounds.
    {"Plain", plain},
    {"Glowing", plain},
    {"Reveal", reveal},
    {"Dissolve", dissolve},
    {"Flames", flames},
    {"Painted", std::string(painted) + paintedMain},
    {"Crawling", std::string(painted) + crawling},
    {"Water", water},
    {"Dabs", dabs},
    {"Disc", disc},
    // The background, and the last step of each picture.
    {"Sky", sky},
    {"Finish", finish},
};

bool Shaders::HasAdditional(const std::string& shader)
{
    return shader == "Glowing" || shader == "Flames";
}

std::string Shaders::Vertex(Form form)
{
    const char* body = form == Form::Mesh ? meshVertex : form == Form::Flat ? flatVertex : wholeVertex;
    return std::string(common) + (form == Form::Shadow ? shadowVertex : body);
}

std::string Shaders::Fragment(Form form, const std::string& shader)
{
    if (form == Form::Shadow)
        return std::string(common) + "void main() {}";
    auto found = fragments.find(shader);
    if (found == fragments.end())
        return {};
    std::string source =
        std::string(common) + (form == Form::Flat ? "#define FLAT\n" : "") + fragmentCommon + found->second;
    if (form == Form::Flat) {
        // Parts of lists can be cut to a rectangle in their own space.
        size_t main = source.find("void main()");
        source.insert(main, "uniform vec4 clip;\n");
        source.insert(
            source.find('{', main) + 1,
            "\n    if (any(lessThan(local, clip.xy)) || any(greaterThan(local, clip.zw)))\n        discard;");
    }
    return source;
}
