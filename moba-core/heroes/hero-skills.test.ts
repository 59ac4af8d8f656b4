import { describe, expect, it } from 'vitest';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { giveBuff } from '#core/heroes/kits/kit-buffs';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { CcType } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { castOrderAt } from '#core/testing/cast-order';
import { type Scenario, scenario } from '#core/testing/scenario';

/*
 * Each skill of each hero, cast by an order in a real match at an enemy hero without armor. The caster has
 * its stats of level 1, plus 100 attack damage, ability power and armor.
 */

interface Expected {
  /**
   * The largest distance between the centres at which the enemy is hit. For most skills this is the range, plus the
   * radius or half the width of a missile, plus 35 (25 after a dash, 55 if aimed at a unit).
   */
  reach?: number;
  /** Total damage of a cast, at the first and the last rank. */
  damage?: [number, number];
  cc?: CcType[];
  /** Shield that the caster gets at the first rank. */
  shield?: number;
  cost?: number;
  /** At the first and the last rank. */
  cooldown: [number, number];
}

const SKILLS: Record<string, Record<SkillKey, Expected>> = {
  pk_jianxian: {
    Q: { cooldown: [8, 8] },
    W: { shield: 70, cooldown: [15, 11] },
    // Seven pulses; the nearest enemy takes a quarter more.
    E: { reach: 360, damage: [625, 954], cooldown: [9, 9] },
    R: { reach: 565, damage: [150, 450], cooldown: [100, 70] },
  },
  vagner: {
    // One hit and two burns.
    Q: { reach: 705, damage: [237, 495], cost: 50, cooldown: [8, 5.5] },
    W: { shield: 160, cost: 60, cooldown: [14, 10] },
    // The enemy stays on the ring for all four seconds.
    E: { reach: 415, damage: [720, 1424], cc: ['slow'], cost: 70, cooldown: [13, 9] },
    R: { reach: 450, damage: [305, 565], cc: ['pull'], cost: 100, cooldown: [110, 80] },
  },
  lyra: {
    Q: { reach: 630, damage: [120, 270], cost: 50, cooldown: [13, 6] },
    W: { shield: 180, cost: 60, cooldown: [9, 7] },
    E: { reach: 870, damage: [120, 260], cc: ['root'], cost: 70, cooldown: [14, 10] },
    R: { reach: 450, damage: [210, 370], cc: ['root'], shield: 280, cost: 100, cooldown: [100, 55] },
  },
  libai: {
    Q: { reach: 750, damage: [151, 321], cost: 35, cooldown: [9, 7] },
    W: { reach: 830, damage: [145, 265], cc: ['stun'], cost: 45, cooldown: [12, 10] },
    E: { reach: 295, damage: [124, 264], cc: ['slow'], cost: 40, cooldown: [10, 8] },
    R: { reach: 995, damage: [371, 671], cost: 100, cooldown: [90, 45] },
  },
  aeria_frost_archer: {
    Q: { cost: 50, cooldown: [18, 10] },
    W: { reach: 975, damage: [131, 251], cc: ['slow'], cost: 55, cooldown: [11, 5] },
    E: { reach: 790, damage: [105, 225], cc: ['knockback'], cost: 60, cooldown: [16, 12] },
    R: { reach: 2715, damage: [280, 530], cc: ['stun'], cost: 100, cooldown: [95, 65] },
  },
  valeria_hex_sheriff: {
    Q: { reach: 1235, damage: [216, 376], cost: 55, cooldown: [10, 6] },
    W: { reach: 995, damage: [98, 218], cc: ['root'], cost: 60, cooldown: [16, 10] },
    E: { reach: 840, damage: [100, 240], cc: ['slow'], cost: 70, cooldown: [18, 12] },
    R: { reach: 2100, damage: [360, 660], cost: 100, cooldown: [90, 60] },
  },
  agis: {
    Q: { reach: 982, damage: [175, 355], cc: ['stun', 'pull'], cost: 80, cooldown: [16, 10] },
    W: { shield: 190, cost: 60, cooldown: [13, 9] },
    E: { reach: 375, damage: [135, 275], cc: ['airborne', 'knockback'], cost: 55, cooldown: [11, 7] },
    R: { shield: 310, cost: 100, cooldown: [90, 60] },
  },
  // His passive increases armor by 12 %, so 117 points of it count as a bonus.
  orik: {
    Q: { reach: 890, damage: [135, 295], cc: ['slow'], cost: 50, cooldown: [9, 7] },
    W: { reach: 905, damage: [124, 244], shield: 150, cost: 55, cooldown: [13, 9] },
    E: { shield: 180, cost: 50, cooldown: [15, 9] },
    R: { reach: 1095, damage: [280, 520], cc: ['airborne', 'slow'], cost: 100, cooldown: [100, 70] },
  },
  kazar: {
    Q: { reach: 1027, damage: [145, 285], cost: 40, cooldown: [5, 3] },
    W: { reach: 905, damage: [140, 280], cc: ['root'], cost: 65, cooldown: [12, 8] },
    E: { reach: 655, damage: [115, 235], shield: 135, cost: 45, cooldown: [6, 4] },
    R: { reach: 1355, damage: [355, 655], cc: ['slow'], cost: 100, cooldown: [95, 65] },
  },
  vespera: {
    Q: { reach: 755, damage: [125, 245], cost: 50, cooldown: [6, 5] },
    W: { reach: 835, damage: [155, 315], cost: 65, cooldown: [14, 8] },
    E: { reach: 925, damage: [115, 235], cc: ['root', 'slow'], cost: 60, cooldown: [13, 9] },
    R: { reach: 1055, damage: [345, 625], cc: ['blind'], cost: 80, cooldown: [55, 35] },
  },
  kazim: {
    Q: { reach: 435, damage: [250, 410], cc: ['slow'], cost: 40, cooldown: [8, 6] },
    W: { reach: 755, damage: [140, 280], cc: ['stun', 'knockback'], cost: 60, cooldown: [13, 9] },
    E: { reach: 895, damage: [90, 210], cc: ['taunt'], shield: 160, cost: 60, cooldown: [14, 10] },
    R: { reach: 475, damage: [300, 520], cc: ['airborne'], shield: 260, cost: 100, cooldown: [95, 65] },
  },
  wukong_jade: {
    Q: { reach: 355, damage: [164, 304], cost: 40, cooldown: [8, 6] },
    W: { reach: 625, damage: [145, 285], cost: 60, cooldown: [16, 10] },
    E: { reach: 890, damage: [165, 305], cost: 45, cooldown: [10, 8] },
    R: { reach: 415, damage: [529, 849], cc: ['airborne'], cost: 100, cooldown: [100, 70] },
  },
  lan_zephyr: {
    Q: { reach: 560, damage: [205, 325], cc: ['airborne'], cooldown: [4, 3.2] },
    W: { shield: 140, cooldown: [22, 14] },
    E: { reach: 680, damage: [165, 265], cooldown: [3, 1.5] },
    R: { reach: 1225, damage: [380, 660], cc: ['airborne'], shield: 180, cooldown: [75, 35] },
  },
};

/** Close enough to the end of a skill's range to notice a wrong range. */
const EDGE = 12;
const WATCH_SEC = 4.5;

describe.each(DEFAULT_HERO_ROSTER_IDS)('%s', (heroId) => {
  it.each(SKILL_KEYS)('%s does what it says', (slot) => {
    const { reach = 100, damage = [0, 0], cc = [], shield = 0, cost = 0, cooldown } = SKILLS[heroId]![slot];
    const maxRank = slot === 'R' ? 3 : 5;
    const first = castAt(heroId, { slot, rank: 1, distance: reach - EDGE });
    expect(first).toEqual({ damage: damage[0], cc: [...cc].sort(), shield, cost, cooldown: cooldown[0] });
    const last = castAt(heroId, { slot, rank: maxRank, distance: reach - EDGE });
    expect(last).toMatchObject({ damage: damage[1], cost, cooldown: cooldown[1] });
    if (damage[0] > 0) {
      expect(castAt(heroId, { slot, rank: 1, distance: reach + EDGE })).toMatchObject({ damage: 0, cc: [] });
    }
  });
});

function castAt(heroId: string, cast: { slot: SkillKey; rank: number; distance: number }) {
  const match = scenario();
  const hero = match.hero('blue', { heroId, x: 1000, y: 3000 });
  const foe = match.hero('red', { x: 1000 + cast.distance, y: 3000, base: { hp: 9000 } });
  // Without runes, the damage depends only on the skill.
  for (const unit of [hero, foe]) unit.runePage = null;
  const modifiers = { ad: 100, ap: 100, armor: 100 };
  giveBuff(match.world, hero, { key: 'test_strength', duration: Number.POSITIVE_INFINITY, modifiers });
  for (const unit of [hero, foe]) match.world.recalcUnitStats(unit);

  const skill = hero.skills![cast.slot];
  skill.rank = cast.rank;
  const { mp } = hero;
  expect(match.order(hero, castOrderAt(hero, cast.slot, foe)).ok).toBe(true);
  const seen = { damage: 0, cc: [] as CcType[], shield: 0, cost: 0, cooldown: 0 };
  // If the target is too far away, the hero walks there first.
  if (hero.pendingCast) return seen;

  match.runUntil(() => skill.cooldownRemaining > 0, 2);
  seen.cost = Math.round(Math.max(0, mp - hero.mp));
  seen.cooldown = Math.round(skill.cooldownRemaining * 10) / 10;
  seen.shield = Math.round(hero.shields.reduce((sum, { amount }) => sum + amount, 0));
  seen.cc = watchCrowdControl(match, foe);
  seen.damage = Math.round(
    match
      .eventsOf('Damage')
      .filter(({ targetId, causeId }) => targetId === foe.id && causeId?.startsWith(skill.def.id))
      .reduce((sum, { rawAmount }) => sum + rawAmount, 0),
  );
  return seen;
}

/** Records all kinds of crowd control that affect the unit. */
function watchCrowdControl(match: Scenario, unit: Unit): CcType[] {
  const seen = new Set(unit.ccs.map(({ type }) => type));
  for (let i = 0; i < WATCH_SEC * 30; i++) {
    match.ticks(1);
    for (const { type } of unit.ccs) seen.add(type);
  }
  return [...seen].sort();
}
