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
  const look = ITEM_LOOKS.get(itemId);
  const from = groundPoint(fromCoreX, fromCoreY);
  const to = groundPoint(coreX, coreY);
  if (look) show(stage, look, from, to);
  stage.particlesNear(from.x, from.z)?.emitItemActiveBurst(itemId, from.x, from.y, from.z, to.x, to.y, to.z);
}

interface Look {
  colorHex: number;
  /** Where it is shown. Defaults to the caster. */
  on?: 'target' | 'both';
  /** How far its ring spreads on the ground: as far as an effect on everybody around reaches. */
  ringM: number;
  shape?: (stage: EffectStage, at: Vector3, look: Look) => void;
  /** Starts at the caster, or at the target if it is only shown there. */
  burst?: (particles: BuffParticleSystem, at: Vector3, to: Vector3) => void;
}

const BRIGHT_HEX = 0xfffbeb;

function show(stage: EffectStage, look: Look, from: Vector3, to: Vector3): void {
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
  if (stage.isWithinBillboardRange(at.x, at.z)) look.burst?.(stage.billboards, at, to);
}

type Shape = NonNullable<Look['shape']>;
type Burst = NonNullable<Look['burst']>;

const column: Shape = (stage, { x, y, z }, { colorHex }) =>
  spawnSkyPillar(stage, x, z, colorHex, 0.7, 0.45, y);
const blast: Shape = (stage, { x, y, z }, { colorHex, ringM }) =>
  spawnShockwaveDome(stage, x, z, colorHex, 0.5, 0.88 * ringM, 0.42, 0.5, y);
const bands: Shape = (stage, { x, y, z }, { colorHex }) =>
  spawnCurvedWaveBands(stage, x, z, y, colorHex, BRIGHT_HEX, 1.05);
const crosses: Shape = (stage, { x, z }) => spawnHealEffect(stage, 100 * x, -100 * z, 1.4);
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

const haste: Burst = (p, { x, y, z }) => p.emitHasteBurst(x, y, z);
const cleanse: Burst = (p, { x, y, z }) => p.emitCleanseBurst(x, y, z);
const quicksilver: Look = {
  colorHex: 0x94a3b8,
  ringM: 1.9,
  shape: bands,
  burst: (p, { x, y, z }) => p.emitCleanseBurst(x, y, z, true),
};

const SPELL_LOOKS: ReadonlyMap<string, Look> = new Map(
  Object.entries<Look>({
    s_flash: {
      colorHex: 0xfacc15,
      on: 'both',
      ringM: 1.5,
      shape: column,
      burst: (p, { x, y, z }, to) => p.emitFlashBurst(x, y, z, to.x, to.y, to.z),
    },
    s_tp: {
      colorHex: 0x8b5cf6,
      on: 'both',
      ringM: 2.4,
      shape: column,
      burst: (p, { x, y, z }, to) => p.emitItemActiveBurst('s_tp', x, y, z, to.x, to.y, to.z),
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
    s_cleanse: { colorHex: 0x06b6d4, ringM: 2.2, shape: bands, burst: cleanse },
    s_barrier: { colorHex: 0xf59e0b, ringM: 1.9, shape: bands },
    s_heal: { colorHex: 0x10b981, ringM: 3.4, shape: crosses },
    s_ghost: { colorHex: 0x0ea5e9, ringM: 2, shape: bands, burst: haste },
    s_clarity: {
      colorHex: 0x2563eb,
      ringM: 6,
      shape: column,
      burst: (p, { x, y, z }) => p.emitHealBurst(x, y, z, 'mana_wide'),
    },
    s_snowball: { colorHex: 0x7dd3fc, ringM: 1.3, burst: (p, { x, y, z }) => p.emitIceShatterBurst(x, y, z) },
  }),
);

/** Items without an entry use bursts of the particle system. */
const ITEM_LOOKS: ReadonlyMap<string, Look> = new Map(
  Object.entries<Look>({
    i_qss: quicksilver,
    i_msci: quicksilver,
    i_mikael: { colorHex: 0x2dd4bf, on: 'target', ringM: 2, shape: column, burst: cleanse },
    i_rand: {
      colorHex: 0x0284c7,
      ringM: 5,
      shape: blast,
      burst: (p, { x, y, z }) => p.emitSlowBurst(x, y, z, 4.4),
    },
    i_youmuu: { colorHex: 0xdb2777, ringM: 1.8, shape: bands, burst: haste },
    i_shurelya: {
      colorHex: 0x14b8a6,
      ringM: 10,
      shape: bands,
      burst: (p, { x, y, z }) => p.emitHasteBurst(x, y, z, 0x14b8a6, 0xccfbf1, 4),
    },
    i_tiamat: { colorHex: 0xf59e0b, ringM: 4, shape: blast },
    i_hydra: { colorHex: 0xea580c, ringM: 4.5, shape: blast },
    i_botrk: { colorHex: 0x0d9488, on: 'target', ringM: 1.5, shape: shackles },
    i_protobelt: { colorHex: 0x38bdf8, ringM: 1.4 },
    i_gargoyle: { colorHex: 0x78716c, ringM: 1.7, shape: blast },
    i_locket: { colorHex: 0xf59e0b, ringM: 8.5, shape: bands },
    i_qiankun: { colorHex: 0xfacc15, ringM: 1.8, shape: column },
    i_redemption: { colorHex: 0x34d399, on: 'target', ringM: 5.5, shape: column },
    c_hp: {
      colorHex: 0x10b981,
      ringM: 1.1,
      burst: (p, { x, y, z }) => p.emitHealBurst(x, y, z, 'regen_strong'),
    },
    c_mp: { colorHex: 0x2563eb, ringM: 1.1, burst: (p, { x, y, z }) => p.emitHealBurst(x, y, z, 'mana') },
    c_el_iron: { colorHex: 0x64748b, ringM: 1.5, shape: bands },
    c_el_sorc: { colorHex: 0x6366f1, ringM: 1.5, shape: bands },
    c_el_wrath: { colorHex: 0xf43f5e, ringM: 1.5, shape: bands },
  }),
);
