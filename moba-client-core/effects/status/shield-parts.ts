/*
 * Builds the domes around a unit and the ribbons that circle a shield. `createDome` gives a mesh
 * with a steady spin, and the shield's bubble wraps it to add colour, opacity and swelling from
 * the unit's state. Bubble and ribbons remember the last colour they showed, so that the derived
 * tones are only computed again when the shield's type changes. Time drives the shaders, and the
 * frame's duration drives the rotation, so both must be passed on each frame.
 */
import type { BufferGeometry } from 'three';
import { createRigSilk } from '#client/effects/status/legible';
import { createPiece, disposePieces, groupOf, type Part, type Pose } from '#client/effects/status/part-rig';
import { SHIELD_PALETTE, shieldTypeColorHex } from '#client/effects/status/shield-colors';
import { createShieldDomeMaterial, type DomeMode } from '#client/effects/status/shield-dome';
import type { StatusVfxState } from '#client/effects/status/status-state';
import { deriveDeepColor } from '#client/effects/toolkit/effect-material';
import { createCurvedBandGeometry } from '#client/effects/toolkit/strip-geometries';
import { clamp } from '#core/kernel/geometry';

interface Dome {
  name: string;
  mode: DomeMode;
  colorHex: number;
  opacity: number;
  y: number;
  /** Relative to the unit's radius. */
  size: number;
  order: number;
  /** In radians per second. */
  spin: number;
}

const { universal, invulnerable, spell } = SHIELD_PALETTE;

// biome-ignore format: a table
export const DOMES = {
  damage: { name: 'vfx_lib_shield_dome', mode: 'damage', colorHex: universal, opacity: 0.76, y: 1.02, size: 1.52, order: 30, spin: 0.75 },
  invulnerable: { name: 'vfx_lib_invuln_dome', mode: 'stasis', colorHex: invulnerable, opacity: 0.74, y: 1.02, size: 1.56, order: 31, spin: 1.4 },
  spell: { name: 'vfx_lib_spell_shield', mode: 'spell', colorHex: spell, opacity: 0.78, y: 1.04, size: 1.64, order: 31, spin: -1.1 },
} as const satisfies Record<string, Dome>;

/** A part whose look depends on the unit's state. `sync` allocates nothing. */
export interface StatePart extends Part {
  /**
   * `timeSec` is a running clock for the shaders, `dtSec` the time since the last call, which is
   * added up into rotation.
   */
  sync(state: Readonly<StatusVfxState>, timeSec: number, dtSec: number): void;
}

/** The sphere belongs to the caller. */
export function createDome(dome: Dome, sphere: BufferGeometry, radiusM: number) {
  const mesh = createPiece(sphere, createShieldDomeMaterial(dome.mode, dome.colorHex, dome.opacity), dome);
  mesh.name = dome.name;
  // Gives a size in metres only if the sphere has a radius of 1. The damage dome of a unit with
  // radius 0.72 gets 1.52 * 0.72, about 1.09.
  mesh.scale.setScalar(dome.size * radiusM);
  return {
    group: mesh,
    update(timeSec: number, dtSec: number): void {
      mesh.rotation.y += dome.spin * dtSec;
      mesh.material.uniforms.uTime.value = timeSec;
    },
    // The sphere is named here so that it is spared, since other domes may still use it.
    dispose: () => disposePieces(mesh, sphere),
  };
}

/**
 * Shared by the bubble and the ribbons, so that both get the same dark tone for a type.
 */
const SHIELD_DEEP = 0.24;

/**
 * The dome of a shield against damage. Its colour shows the type, it gets more transparent as the shield gets
 * weaker, and it swells when it is hit.
 */
export function createShieldBubble(sphere: BufferGeometry, radiusM: number): StatePart {
  const { group, update, dispose } = createDome(DOMES.damage, sphere, radiusM);
  const { uniforms } = group.material;
  // No colour is -1, so the first `sync` always writes the colours.
  let shownHex = -1;
  return {
    group,
    dispose,
    sync({ shieldType, shieldRatio = 0.78, shieldHitFlash = 0 }, timeSec, dtSec) {
      const colorHex = shieldTypeColorHex(shieldType);
      if (colorHex !== shownHex) {
        shownHex = colorHex;
        uniforms.uColor.value.setHex(colorHex);
        deriveDeepColor(colorHex, SHIELD_DEEP, uniforms.uDeepColor.value);
      }
      const flash = clamp(shieldHitFlash, 0, 1);
      uniforms.uHitFlash.value = flash;
      // A full shield gives 0.88, and one at a quarter or less 0.685, so that a weak shield stays
      // visible. The sine adds a pulse of 0.05 either way.
      uniforms.uOpacity.value = 0.62 + 0.26 * clamp(shieldRatio, 0.25, 1) + 0.05 * Math.sin(4.2 * timeSec);
      // Replaces the scale set by `createDome`, so the size has to be included again. A full flash
      // makes the bubble 7 percent larger.
      group.scale.setScalar(radiusM * DOMES.damage.size * (1 + 0.07 * flash));
      update(timeSec, dtSec);
    },
  };
}

/**
 * The second ribbon is turned by half a circle and rises the other way, so that the two lie
 * opposite each other.
 */
const RIBBONS: readonly (Pose & { rise: number })[] = [
  { rise: 0.12, turned: [0.42, 0, 0.28] },
  { rise: -0.12, turned: [-0.38, Math.PI, -0.32] },
];

/** Two ribbons in the shield's colour that circle around it. */
export function createShieldOrbit(radiusM: number): StatePart {
  // Both ribbons use this one material, so a single write to its uniforms recolours them together.
  const silk = createRigSilk(universal, 0xe0f2fe, 0x082f49, 0.88);
  const group = groupOf(
    ...RIBBONS.map(({ rise, ...pose }) => {
      // 1.66 is just more than the bubble's largest size, 1.52 * 1.07 or about 1.63, which keeps
      // the ribbons outside it during a hit.
      const band = createCurvedBandGeometry(1.66 * radiusM, 0.13, 1.42 * Math.PI, 36, rise);
      return createPiece(band, silk, { ...pose, order: 31 });
    }),
  );
  group.name = 'vfx_lib_shield_orbit';
  group.position.y = 1.02;
  const { uniforms } = silk;
  let shownHex = -1;
  return {
    group,
    dispose: () => disposePieces(group),
    sync({ shieldType }, timeSec, dtSec) {
      const colorHex = shieldTypeColorHex(shieldType);
      if (colorHex !== shownHex) {
        shownHex = colorHex;
        uniforms.uPrimary.value.setHex(colorHex);
        uniforms.uCore.value.setHex(shieldType === 'magic' ? 0xf5d0fe : 0xe0f2fe);
        deriveDeepColor(colorHex, SHIELD_DEEP, uniforms.uDeep.value);
      }
      uniforms.uTime.value = timeSec;
      group.rotation.y += 1.85 * dtSec;
    },
  };
}
