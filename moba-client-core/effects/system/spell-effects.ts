/*
 * Turns a spell or item id and two map positions into effects on the stage. Spells are looked up
 * in a table of looks, and `show` draws the common ring and foot glow, then the shape of that
 * spell, then its particle burst. Items skip the table and leave the choice to the particle
 * system. Map positions are converted by `groundPoint` at the entry, so the shapes work in scene
 * metres with the ground height in `y`.
 */
import type { Vector3 } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnHealEffect } from '#client/effects/system/heal-crosses';
import { spawnSkyLightningStrike } from '#client/effects/system/lightning-strike';
import {
  spawnScorchMark,
  spawnShockwaveDome,
  spawnSkyPillar,
  spawnSoftFootGlow,
  spawnSoftPulseRing,
} from '#client/effects/system/pooled-shapes';
import { spawnCurvedWaveBands, spawnVuzSpiralRibbons } from '#client/effects/system/silk-ribbons';

/**
 * Summoner spells and active items. Each is cast from one position on the map to another, which may be the
 * same.
 */

export function spawnSummonerSpellVfx(
  stage: EffectStage,
  spellId: string,
  coreX: number,
  coreY: number,
  fromCoreX: number,
  fromCoreY: number,
): void {
  // An id without an entry shows nothing. The table is a `Map`, so an id such as `constructor` is
  // not found by accident, as it would be on a plain object.
  const look = SPELL_LOOKS.get(spellId);
  if (look) show(stage, look, groundPoint(fromCoreX, fromCoreY), groundPoint(coreX, coreY));
}

export function spawnItemActiveVfx(
  stage: EffectStage,
  itemId: string,
  coreX: number,
  coreY: number,
  fromCoreX: number,
  fromCoreY: number,
): void {
  const from = groundPoint(fromCoreX, fromCoreY);
  const to = groundPoint(coreX, coreY);
  // `particlesNear` may return nothing for the caster's position, and the burst is then skipped.
  stage.particlesNear(from.x, from.z)?.emitItemActiveBurst(itemId, from.x, from.y, from.z, to.x, to.y, to.z);
}

/**
 * How a spell looks. The ring and glow need just the colour and the radius, while `shape` and
 * `burst` are optional extras.
 */
interface Look {
  colorHex: number;
  /** Where it is shown. Defaults to the caster. */
  on?: 'target' | 'both';
  /** How far its ring spreads on the ground: as far as an effect on everybody around reaches. */
  ringM: number;
  /**
   * Called once for each place, so twice for a look that is shown on both.
   */
  shape?: (stage: EffectStage, at: Vector3, look: Look) => void;
  /** Starts at the caster, or at the target if it is only shown there. */
  burst?: (particles: BuffParticleSystem, at: Vector3, to: Vector3) => void;
}

const BRIGHT_HEX = 0xfffbeb;

function show(stage: EffectStage, look: Look, from: Vector3, to: Vector3): void {
  // For `both`, this is the caster. The burst starts here and runs once, even though the ring,
  // glow and shape appear at two places.
  const at = look.on === 'target' ? to : from;
  for (const place of look.on === 'both' ? [from, to] : [at]) {
    spawnSoftPulseRing(
      stage,
      place.x,
      place.z,
      place.y,
      look.colorHex,
      BRIGHT_HEX,
      0.4,
      look.ringM,
      0.5,
      0.92,
    );
    spawnSoftFootGlow(stage, place.x, place.z, place.y, look.colorHex, BRIGHT_HEX, 2.2, 0.7, 0.95);
    look.shape?.(stage, place, look);
  }
  // The range is checked for the burst alone and at its starting point. The meshes above are
  // requested without this check.
  if (stage.isWithinBillboardRange(at.x, at.z)) look.burst?.(stage.billboards, at, to);
}

type Shape = NonNullable<Look['shape']>;

const column: Shape = (stage, { x, y, z }, { colorHex }) =>
  spawnSkyPillar(stage, x, z, colorHex, 0.7, 0.45, y);
/**
 * The dome follows the ring but stays slightly inside it: a ring of 1.9 m gives about 1.67 m.
 */
const blast: Shape = (stage, { x, y, z }, { colorHex, ringM }) =>
  spawnShockwaveDome(stage, x, z, colorHex, 0.5, 0.88 * ringM, 0.42, 0.5, y);
const bands: Shape = (stage, { x, y, z }, { colorHex }) =>
  spawnCurvedWaveBands(stage, x, z, y, colorHex, BRIGHT_HEX, 1.05);
/**
 * `spawnHealEffect` takes map coordinates, so this undoes the conversion: x 3 and z -5 become 300
 * and 500. The sign flips because the scene's z runs against the map's y.
 */
const crosses: Shape = (stage, { x, z }) => spawnHealEffect(stage, 100 * x, -100 * z, 1.4);
/**
 * The ribbons hang down from 2.2 m above the ground and keep the default lifetime and spin.
 */
const shackles: Shape = (stage, { x, y, z }, { colorHex }) =>
  spawnVuzSpiralRibbons(stage, {
    x,
    z,
    groundY: y,
    primaryHex: colorHex,
    coreHex: 0xfde68a,
    heightM: 2.2,
    downward: true,
  });
const thunderbolt: Shape = (stage, { x, y, z }, { colorHex }) => {
  spawnSkyLightningStrike(stage, x, z, y, colorHex);
  spawnScorchMark(stage, { x, y, z, colorHex, radiusM: 1.5, life: 1.1 });
};

/**
 * A new spell needs just an entry here. `Object.entries<Look>` makes the compiler check each entry
 * against `Look`.
 */
const SPELL_LOOKS: ReadonlyMap<string, Look> = new Map(
  Object.entries<Look>({
    s_flash: {
      colorHex: 0xfacc15,
      on: 'both',
      ringM: 1.5,
      shape: column,
      // The only burst here that uses the target as well, since it spans the way from one place to
      // the other.
      burst: (p, { x, y, z }, to) => p.emitFlashBurst(x, y, z, to.x, to.y, to.z),
    },
    s_ignite: {
      colorHex: 0xea2a0c,
      on: 'target',
      ringM: 1.9,
      shape: blast,
      burst: (p, { x, y, z }) => p.emitIgniteBurst(x, y, z),
    },
    s_smite: {
      colorHex: 0xf59e0b,
      on: 'target',
      ringM: 2.4,
      shape: thunderbolt,
      burst: (p, { x, y, z }) => p.emitSmiteBurst(x, y, z),
    },
    s_exhaust: {
      colorHex: 0xb45309,
      on: 'target',
      ringM: 1.6,
      shape: shackles,
      burst: (p, { x, y, z }) => p.emitWeakenBurst(x, y, z, 'exhaust'),
    },
    s_cleanse: {
      colorHex: 0x06b6d4,
      ringM: 2.2,
      shape: bands,
      burst: (p, { x, y, z }) => p.emitCleanseBurst(x, y, z),
    },
    s_heal: { colorHex: 0x10b981, ringM: 3.4, shape: crosses },
  }),
);
