/*
 * Shows the building blocks of effects one at a time and without a hero: sprites, sample meshes
 * with their shaders, and particle shapes. Sprites and meshes go into the group of the site, which
 * the sheet removes after the row, while shapes are emitted into the shared particle system. Only
 * the materials need a `step`, which moves their uniforms along with the time.
 */
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { createToolkitSamples } from '#client/effects/toolkit/shader-keeper';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import { VFX_SPRITE_KEYS } from '#client/effects/toolkit/sprite-textures';
import type { SheetRow } from './sheet-row';

export const SPRITE_ROWS = VFX_SPRITE_KEYS.map(
  (key): SheetRow => ({
    name: key,
    moments: [0],
    unit: null,
    begin({ group, at }) {
      const sprite = createSpriteBillboard(key, 3.2, 3.2, 1, 40, false);
      // One metre up is the point the camera looks at, so the sprite is centred.
      sprite.position.set(at.x, at.y + 1, at.z);
      group.add(sprite);
    },
  }),
);

/** Each variant is shown for one second with these uniforms. */
const VARIANTS: Readonly<Record<string, Record<string, number>[]>> = {
  GroundRuneDisc: [{}, { uWaterMode: 1 }],
  ImpactStarburst: [{}, { uIsCrit: 1, uRingMix: 1 }],
};
const HEIGHTS_M: Readonly<Record<string, number>> = {
  SlashArc: 1,
  ProjectileBody: 1,
  FresnelShell: 1,
  ImpactStarburst: 1,
};

/**
 * Variants of a material share one mesh and its uniforms. Values set for a variant stay, so the
 * plain one has to come first in `VARIANTS`.
 */
export const MATERIAL_ROWS = createToolkitSamples().flatMap((mesh) => {
  const { name, uniforms } = mesh.material;
  return (VARIANTS[name] ?? [{}]).map(
    (changes): SheetRow => ({
      name: [name, ...Object.keys(changes)].join(' '),
      moments: [0.15, 0.45, 0.75],
      spanM: name === 'ImpactStarburst' ? 2 : 4.6,
      unit: null,
      begin({ group, at, camera }) {
        mesh.position.set(at.x, at.y + (HEIGHTS_M[name] ?? 0.1), at.z);
        // Needs the position set above, as the direction depends on it.
        if (name === 'ImpactStarburst') mesh.lookAt(camera.position);
        if (name === 'ProjectileBody') mesh.rotation.y = 1.3;
        group.add(mesh);
      },
      step(_, sec) {
        for (const [key, value] of Object.entries({ ...changes, uProgress: sec, uTime: sec })) {
          // Materials without a given uniform skip it.
          if (uniforms[key]) uniforms[key].value = value;
        }
      },
    }),
  );
});

/**
 * Size is constant and life is 1 s, so the moments are also fractions of the life.
 */
export const SHAPE_ROWS = Object.entries(BuffParticleShape).map(
  ([name, shape]): SheetRow => ({
    name,
    moments: [0.15, 0.5, 0.72],
    spanM: 2,
    unit: null,
    begin({ particles, at: { x, y, z } }) {
      particles.emit({
        x,
        y: y + 1,
        z,
        shape,
        life: 1,
        sizeStart: 1.7,
        sizeEnd: 1.7,
        rot: 0,
        colorA: 0x0284c7,
        colorB: 0xe0f2fe,
      });
    },
  }),
);
