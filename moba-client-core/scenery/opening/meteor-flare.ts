/*
 * Makes the glowing star sprite of a meteor: a texture computed texel by texel, and a material
 * that draws it. The texture stores colour and alpha separately, and the material's shader
 * multiplies them while drawing. Colour and cover can thus be weighted differently, so the flare
 * adds light and also darkens its background.
 */
import { Color, DataTexture, LinearFilter, SpriteMaterial, SRGBColorSpace, type Texture } from 'three';
import { premultipliedBlendOptions } from '#client/effects/toolkit/effect-material';
import { smoothstepRange } from '#client/scenery/opening/meteor-path';

const SIZE = 96;
/** Light alone would be lost before a bright sky: it also dims what lies behind. */
const GLARE = { light: 1.4, cover: 0.6 };

export function createFlareMaterial(map: Texture): SpriteMaterial {
  const color = new Color().setScalar(GLARE.light);
  const material = new SpriteMaterial({ map, color, fog: false, ...premultipliedBlendOptions() });
  // Fog is off, so the fog include serves as a place to insert code. With a texture alpha of 0.5,
  // white becomes 1.4 * 0.5 = 0.7 in colour and 0.5 * 0.6 = 0.3 in alpha.
  material.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <fog_fragment>',
      `gl_FragColor *= vec4(vec3(gl_FragColor.a), ${GLARE.cover.toFixed(2)});`,
    );
  };
  return material;
}

/** A star with a long level streak: white in its heart, the first colour in its body, the second in the streak. */
export function createMeteorFlareTexture(body: Color, streak: Color): DataTexture {
  const data = new Uint8Array(4 * SIZE * SIZE);
  const middle = (SIZE - 1) / 2;
  for (let at = 0; at < SIZE * SIZE; at++) {
    // Both axes run from -1 to 1, with the centre between the middle texels.
    const x = ((at % SIZE) - middle) / middle;
    const y = (Math.floor(at / SIZE) - middle) / middle;
    const d = Math.hypot(x, y);
    // Falls off far faster in y than in x: halfway out it is still 0.48 along the streak, but
    // 0.0003 above it.
    const level = Math.exp(-16 * Math.abs(y) - 1.45 * Math.abs(x));
    const upright = 0.85 * Math.exp(-14 * Math.abs(x) - 3.4 * Math.abs(y));
    const slanted =
      0.45 * (Math.exp(-14 * Math.abs(x - y) - 3.8 * d) + Math.exp(-14 * Math.abs(x + y) - 3.8 * d));
    const halo = 0.72 * Math.exp(-5.2 * d * d);
    const core = Math.exp(-24 * d * d);
    // The fade reaches zero at radius 1, so the square's border and corners stay invisible.
    const alpha = (0.95 * level + upright + slanted + halo + core) * (1 - smoothstepRange(0.75, 1, d));
    const white = 1.15 * core;
    const bodyShare = 0.55 - 0.2 * core;
    const streakShare = 0.45 * level;
    data[4 * at] = byteOf(body.r * bodyShare + streak.r * streakShare + white);
    data[4 * at + 1] = byteOf(body.g * bodyShare + streak.g * streakShare + white);
    data[4 * at + 2] = byteOf(body.b * bodyShare + streak.b * streakShare + white);
    data[4 * at + 3] = byteOf(alpha);
  }
  const texture = new DataTexture(data, SIZE, SIZE);
  texture.colorSpace = SRGBColorSpace;
  texture.magFilter = texture.minFilter = LinearFilter;
  // Three.js uploads a data texture only once this is set.
  texture.needsUpdate = true;
  return texture;
}

function byteOf(share: number): number {
  // Without the limit a byte would wrap round: a share of 1.15 gives 293, stored as 37, a dark
  // spot in the white heart.
  return Math.round(255 * Math.min(1, share));
}
