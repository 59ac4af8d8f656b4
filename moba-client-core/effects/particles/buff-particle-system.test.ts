/*
 * Replays game events on a particle system whose `emit` only records, then checks the recorded
 * specs. `emitted` builds a new system for each call, so the turns of alternating particles start
 * over between calls but carry on within one play function. The tables check how counts follow the
 * quality and which way particles fly. The single tests cover finite values, overlapping settings,
 * and what one burst may leave behind for the next.
 */
import { Scene } from 'three';
import { expect, it } from 'vitest';
import { type BuffParticleEmitSpec, BuffParticleShape } from '#client/effects/particles/buff-particle';
import { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { ITEM_BURSTS } from '#client/effects/particles/bursts/item-bursts';
import { ZONE_LOOKS } from '#client/effects/particles/bursts/zone-bursts';
import type { QualityName } from '#client/render/quality-presets';

type Play = (particles: BuffParticleSystem) => void;
type Emitted = Required<BuffParticleEmitSpec>;

const { FLAME, MIST, SPARK, STAR } = BuffParticleShape;
const HERE = [0, 0, 0] as const;

function emitted(play: Play, quality: QualityName = 'high'): Emitted[] {
  const particles = new BuffParticleSystem(new Scene(), quality);
  const specs: Emitted[] = [];
  // Assigning to the instance hides the inherited `emit`. Each spec is copied, so its recorded
  // values hold even if the caller reuses the object.
  particles.emit = (spec) => specs.push({ ...spec } as Emitted);
  play(particles);
  return specs;
}

// Counts are for low, high and ultra. Plain objects inherit the name `constructor`, so the item
// lookup must not take it for an entry. An unknown monster code, in contrast, still gives 8
// particles at high.
it.each<[string, Play, number[]]>([
  ['a hit', (p) => p.emitHitImpactBurst(...HERE, 0), [8, 9, 11]],
  ['ignite', (p) => p.emitIgniteBurst(...HERE), [16, 22, 27]],
  ['a heal', (p) => p.emitHealBurst(...HERE, 'burst'), [7, 14, 17]],
  ['a stun', (p) => p.emitCcOnsetBurst(...HERE, 'stun'), [8, 10, 12]],
  ['a teleport', (p) => p.emitItemActiveBurst('s_tp', ...HERE, 9, 0, 0), [20, 28, 34]],
  ['an overheated shot', (p) => p.emitTurretVfx('impact', ...HERE, 0, true, 5), [11, 22, 27]],
  ['an unknown monster', (p) => p.emitMonsterAttackVfx(99, ...HERE, ...HERE), [4, 8, 10]],
  ['an unknown item', (p) => p.emitItemActiveBurst('constructor', ...HERE, ...HERE), [0, 0, 0]],
  ['a plain zone', (p) => p.emitZoneEffectParticles(1, 24, ...HERE, 2, 'spawn'), [0, 0, 0]],
])('thins %s with the quality, down to its floor', (_, play, counts) => {
  expect((['low', 'high', 'ultra'] as const).map((quality) => emitted(play, quality).length)).toEqual(counts);
});

it('gives every particle a size, a life and a place, even where source and target meet', () => {
  const specs = emitted((p) => {
    for (const id of ITEM_BURSTS.keys()) p.emitItemActiveBurst(id, ...HERE, ...HERE);
    for (const id of ZONE_LOOKS.keys()) p.emitZoneEffectParticles(id, id, ...HERE, 0, 'detonate');
    for (let code = 0; code <= 20; code += 1) p.emitMonsterAttackVfx(code, ...HERE, ...HERE);
    p.emitFlashBurst(...HERE, ...HERE);
    p.emitFountainLaserParticles(...HERE, ...HERE, true);
    p.emitHealBurst(...HERE, 'vamp');
  });
  // A direction between two equal points risks a division by zero. The NaN would fail here, as
  // would a field set to undefined.
  const isSound = (spec: Emitted) =>
    spec.life > 0 && spec.sizeStart > 0 && Object.values(spec).every(Number.isFinite);
  expect(specs.filter((spec) => !isSound(spec))).toEqual([]);
  expect(ZONE_LOOKS.has(0)).toBe(false);
});

it.each<[string, Play]>([
  ['rockets', (p) => p.emitItemActiveBurst('i_protobelt', ...HERE, 0, 0, -5)],
  ['stolen life', (p) => p.emitItemActiveBurst('i_botrk', ...HERE, 0, 0, 5)],
  ["a soldier's blow", (p) => p.emitMinionAttackVfx('super_hit', ...HERE, Math.PI / 2, true)],
  ["a hero's fan", (p) => p.emitHeroMorphologyBurst('frost', ...HERE, 0, 0, 1, true, Math.PI / 2, true)],
  ['a trail', (p) => p.emitTurretVfx('trail', ...HERE, -Math.PI / 2, true)],
])("sends %s up the map, which is the scene's -z", (_, play) => {
  // Holds within 45 degrees of -z: a vx of 0.5 with a vz of -2 passes, as 2 > 0.5.
  for (const { vx, vz } of emitted(play)) expect(-vz).toBeGreaterThan(Math.abs(vx));
});

it('applies the later of two settings, and keeps the fields of the earlier that it does not change', () => {
  const locket = emitted((p) => p.emitItemActiveBurst('i_locket', ...HERE, ...HERE));
  expect(locket[6]).toMatchObject({ shape: STAR, colorB: 0xffffff });
  expect(locket[9]).toMatchObject({ shape: MIST, colorB: 0xffffff, sizeStart: 0.72 });
  const ink = emitted((p) => p.emitHeroMorphologyBurst('ink', ...HERE, 0xffffff, 0, 1, false));
  // Faint particles count as puffs whatever their shape, so the list shows which setting won at
  // indices 1 to 5.
  expect(ink.map(({ shape, opacity }) => (opacity < 0.5 ? 'puff' : shape)).slice(1, 6)).toEqual([
    MIST,
    'puff',
    MIST,
    'puff',
    SPARK,
  ]);
  expect(ink[1]!.colorA).toBe(0xa3a3a3);
});

it('alternates only the trail of an overheated turret, and starts each burst afresh', () => {
  const trail = emitted((p) => {
    p.emitHealBurst(...HERE, 'subtle', 1, 7);
    for (const heat of [2, 0, 2, 3]) p.emitTurretVfx('trail', ...HERE, 0, true, heat);
  });
  // The heal's anchor 7 must not leak into the trail. The shot at heat 0 must not use up a turn
  // either: heats 2, 2 and 3 give flame, spark, flame around it.
  expect(trail.map(({ anchorUnitId }) => anchorUnitId)).toEqual([7, 7, 7, 0, 0, 0, 0]);
  expect(trail.slice(3).map(({ shape }) => shape)).toEqual([FLAME, SPARK, SPARK, FLAME]);
});
