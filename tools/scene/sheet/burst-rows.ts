/*
 * Builds the rows that fire particle bursts at fixed points around the hero. `burst` wraps one
 * call of the particle system so that it runs once when the row begins, and `each` repeats that
 * for a list of kinds. The sheet then only lets time pass and takes the pictures; the zone rows
 * are the exception and go on emitting in each frame. A `view` adjusts moments, span or hero for a
 * row.
 */
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import { ITEM_BURSTS } from '#client/effects/particles/bursts/item-bursts';
import { ZONE_LOOKS } from '#client/effects/particles/bursts/zone-bursts';
import { DRAGON_WIRE_IDS, MONSTER_WIRE_IDS } from '#shared/wire/template-ids';
import type { SheetRow } from './sheet-row';

/**
 * A tuple of fixed length, so that `...at` can stand for three separate arguments in the calls
 * below.
 */
type Point = [x: number, y: number, z: number];
/** `at` is the ground below the hero, `chest` a metre above it, and `from` the ground to the left. */
type Play = (particles: BuffParticleSystem, points: Record<'at' | 'chest' | 'from', Point>) => void;

const GOLD = 0xf59e0b;
const PALE = 0xfef3c7;
/**
 * For effects that are over soon. With steps of 1/60 s the pictures show the state after 2, 5 and
 * 8 steps.
 */
const QUICK = { moments: [0.03, 0.08, 0.13], spanM: 2.6 };
/**
 * `from` lies 3 m to the left of the centre. The default span of 3.6 m shows only 1.8 m on each
 * side, while 7 m shows 3.5 and so includes it.
 */
const WIDE = { spanM: 7 };

function burst(name: string, play: Play, view: Partial<SheetRow> = {}): SheetRow {
  return {
    name,
    // `chest` is also 0.6 m to the right of the hero, not just above the ground. All points keep
    // the same z, so `from` and `at` lie on a horizontal line in the picture.
    begin: ({ particles, at: { x, y, z } }) =>
      play(particles, { at: [x, y, z], chest: [x + 0.6, y + 1, z], from: [x - 3, y, z] }),
    ...view,
  };
}

/**
 * The `const` type parameter keeps the kinds as literal types, so that a list like 'gain', 'hit'
 * fits a parameter that accepts only certain words; without it they would widen to string. The
 * kind also completes the name, as in "shield gain" or "crit, magic false".
 */
function each<const Kind>(
  kinds: Iterable<Kind>,
  name: string,
  play: (kind: Kind) => Play,
  view?: Partial<SheetRow>,
): SheetRow[] {
  return [...kinds].map((kind) => burst(`${name} ${kind}`, play(kind), view));
}

const MORPHOLOGIES = ['flame', 'thunder', 'frost', 'poison', 'hurricane', 'ink', 'teleport', 'gold'];
/** One area for each appearance. */
const ZONES = new Map([...ZONE_LOOKS].map(([id, look]) => [look, id])).values();

/**
 * The order here is the order on the sheet, and so decides which part a row falls in. `ZONES`,
 * spread at the end, is an iterator and can be read only once. It comes from a map keyed by look,
 * so where several ids share one look object, the last id stands for all of them.
 */
export const BURST_ROWS: readonly SheetRow[] = [
  burst('hit', (p, { at }) => p.emitHitImpactBurst(...at, GOLD)),
  ...each(
    [false, true],
    'crit, magic',
    (magic) =>
      (p, { at }) =>
        p.emitCritImpactBurst(...at, GOLD, magic),
  ),
  ...each(
    ['isCrit', 'isMagic', 'isFromMinion'],
    'minion hit',
    (flag) =>
      (p, { at }) =>
        p.emitMinionHitImpactBurst(...at, GOLD, { [flag]: true }),
    { ...QUICK, unit: null },
  ),
  burst('clang', (p, { at }) => p.emitInvulnClangBurst(...at)),
  burst('elder execute', (p, { at }) => p.emitElderExecuteBurst(...at), WIDE),
  burst('buff', (p, { at }) => p.emitBuffAcquireBurst(...at, 0x9333ea, 0xf0abfc, true)),
  ...each(
    ['gain', 'hit', 'spell_block', 'break'],
    'shield',
    (mode) =>
      (p, { at }) =>
        p.emitShieldBurst(...at, 0xf3e7b0, mode),
  ),
  ...each(
    ['vamp', 'mana', 'mana_wide', 'burst', 'regen_strong', 'subtle', 'regen'],
    'heal',
    (mode) =>
      (p, { at }) =>
        p.emitHealBurst(...at, mode),
  ),
  burst('haste', (p, { at }) => p.emitHasteBurst(...at)),
  burst('burn tick', (p, { at }) => p.emitBurnTickBurst(...at)),
  burst('poison tick', (p, { at }) => p.emitPoisonTickBurst(...at)),
  burst('slow', (p, { at }) => p.emitSlowBurst(...at)),
  burst('freeze', (p, { at }) => p.emitFreezeBurst(...at)),
  burst('ice shatter', (p, { at }) => p.emitIceShatterBurst(...at)),
  burst('root', (p, { at }) => p.emitRootBurst(...at)),
  ...each(
    ['exhaust', 'shred', 'cripple', 'grievous'],
    'weaken',
    (kind) =>
      (p, { at }) =>
        p.emitWeakenBurst(...at, kind),
  ),
  ...each(
    ['airborne', 'stun', 'polymorph', 'fear', 'charm', 'taunt', 'silence'],
    'onset',
    (kind) =>
      (p, { at }) =>
        p.emitCcOnsetBurst(...at, kind),
  ),
  burst('level-up', (p, { at }) => p.emitLevelUpBurst(...at)),
  burst('death', (p, { at }) => p.emitDeathBurst(...at, 0x0284c7)),
  burst('ignite', (p, { at }) => p.emitIgniteBurst(...at)),
  burst('flash', (p, { at, from }) => p.emitFlashBurst(...from, ...at), WIDE),
  burst('cleanse', (p, { at }) => p.emitCleanseBurst(...at)),
  burst('smite', (p, { at }) => p.emitSmiteBurst(...at)),
  ...each(
    ITEM_BURSTS.keys(),
    'item',
    (id) =>
      (p, { at, from }) =>
        p.emitItemActiveBurst(id, ...at, ...from),
    WIDE,
  ),
  ...each(
    MORPHOLOGIES,
    'hero',
    (look) =>
      (p, { at }) =>
        p.emitHeroMorphologyBurst(look, ...at, GOLD, PALE, 1, true),
  ),
  burst('hero fan', (p, { at }) => p.emitHeroMorphologyBurst('frost', ...at, GOLD, PALE, 1, true, 0, true)),
  ...each(
    ['proj_trail', 'dash', 'muzzle', 'slash'],
    'action',
    (kind) =>
      (p, { chest }) =>
        p.emitHeroActionSparks(kind, 'flame', ...chest, 0, GOLD, PALE, 0.8),
    { moments: QUICK.moments },
  ),
  ...each(
    new Set(Object.values({ ...MONSTER_WIRE_IDS, ...DRAGON_WIRE_IDS })),
    'monster',
    (code) =>
      (p, { at, from }) =>
        p.emitMonsterAttackVfx(code, ...from, ...at),
    WIDE,
  ),
  ...each(
    ['trail', 'cast', 'impact'],
    'turret',
    (kind) =>
      (p, { chest }) =>
        p.emitTurretVfx(kind, ...chest, 0, true, 2),
  ),
  burst('collapse', (p, { at }) => p.emitTowerCollapseBurst(...at, false, true, false), {
    ...WIDE,
    unit: null,
  }),
  burst(
    'fountain',
    (p, { chest, from: [x, y, z] }) => p.emitFountainLaserParticles(x, y + 4.6, z, ...chest, true),
    WIDE,
  ),
  ...each(
    [
      'mage_trail',
      'cannon_trail',
      'cannon_launch',
      'cannon_impact',
      'super_ranged_impact',
      'healer_heal',
      'melee_hit',
      'super_hit',
    ],
    'minion',
    (kind) =>
      (p, { chest }) =>
        p.emitMinionAttackVfx(kind, ...chest, 0, true),
    { ...QUICK, unit: null },
  ),
  ...[...ZONES].map(
    (id): SheetRow => ({
      ...burst(`zone ${id}`, (p, { at }) => p.emitZoneEffectParticles(1, id, ...at, 1.6, 'spawn')),
      moments: [0.1, 0.3, 1],
      // The zone gets the same arguments as in `begin`, but with 'tick' and the length of the
      // frame, which keeps it going until the last picture at 1 s. Without this only the particles
      // of the spawn would be seen.
      step: ({ particles, at }, _, dtSec) =>
        particles.emitZoneEffectParticles(1, id, at.x, at.y, at.z, 1.6, 'tick', dtSec),
    }),
  ),
];
