import { getItemDef } from '#core/catalogs/item-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { castOrderAt } from '#core/testing/cast-order';
import { type Scenario, scenario } from '#core/testing/scenario';

/*
 * Prints how much damage each hero can take and deal at several levels, to reveal outliers:
 *
 *   npx tsx tools/hero-table.ts [--bare] [hero ids]
 *
 * Each hero fights a passive opponent of the same level in a real match, with the items that it can afford by
 * then, or with none (--bare). It attacks and casts whatever is ready. "tough" is its effective health
 * against half physical, half magical damage, "dps" the damage per second over twelve seconds, "burst" the
 * damage of the first three.
 */

const STAGES = [
  { level: 1, gold: 500 },
  { level: 6, gold: 3000 },
  { level: 11, gold: 7500 },
  { level: 18, gold: 15500 },
];
const FIGHT_SEC = 12;
const BURST_SEC = 3;
/** Share of health at which the opponent is kept, because some effects depend on it. */
const OPPONENT_HEALTH = 0.6;
const OPPONENT = { hp: 610, hpGrowth: 100, armor: 33, armorGrowth: 4.4, mr: 32, mrGrowth: 1.8, hpRegen5: 0 };

const args = process.argv.slice(2);
const isBare = args.includes('--bare');
const named = args.filter((arg) => !arg.startsWith('--'));

console.log(['hero'.padEnd(20), ...STAGES.map(({ level }) => `level ${level}`.padEnd(25))].join('| '));
const columns = ['hp', 'tough', 'dps', 'burst']
  .map((name) => name.padStart(5))
  .join(' ')
  .padEnd(25);
console.log([''.padEnd(20), ...STAGES.map(() => columns)].join('| '));
for (const heroId of named.length > 0 ? named : DEFAULT_HERO_ROSTER_IDS) {
  const cells = STAGES.map((stage) => {
    const { hp, tough, dps, burst } = measure(heroId, stage);
    return [hp, tough, dps, burst]
      .map((value) => String(Math.round(value)).padStart(5))
      .join(' ')
      .padEnd(25);
  });
  console.log([heroId.padEnd(20), ...cells].join('| '));
}

function measure(heroId: string, { level, gold }: (typeof STAGES)[number]) {
  const match = scenario();
  const hero = match.hero('blue', { heroId, level, gold: 99999, x: 400, y: 400 });
  const foe = match.hero('red', { level, x: 3000, y: 3000, base: OPPONENT });
  foe.runePage = null;
  learnSkills(hero);
  if (!isBare) buyItems(match, hero, gold);
  match.world.setUnitPosition(hero.id, 3000 - Math.max(150, hero.stats.range), 3000);
  for (const unit of [hero, foe]) match.world.recalcUnitStats(unit);
  hero.hp = hero.stats.maxHp;
  hero.mp = hero.stats.maxMp;

  const { maxHp, armor, mr } = hero.stats;
  const total = fight(match, hero, foe);
  return {
    hp: maxHp,
    tough: maxHp * (1 + (armor + mr) / 200),
    dps: total(FIGHT_SEC) / FIGHT_SEC,
    burst: total(BURST_SEC),
  };
}

function learnSkills(hero: Unit): void {
  const { skillOrder } = getBotHeroProfile(hero.heroId ?? '');
  for (let level = 1; level <= hero.level; level++) {
    const slot = skillOrder[level - 1]!;
    const skill = hero.skills![slot];
    if (canRankUpSkill(level, SKILL_KEYS.indexOf(slot), skill.rank, skill.def.maxRank)) skill.rank++;
  }
}

function buyItems(match: Scenario, hero: Unit, gold: number): void {
  let left = gold;
  for (const itemId of getBotHeroProfile(hero.heroId ?? '').buildOrder) {
    left -= getItemDef(itemId)?.cost ?? 0;
    if (left < 0) return;
    const { ok, code } = match.order(hero, { type: 'Buy', itemId });
    if (!ok) throw new Error(`${hero.heroId} cannot buy ${itemId}: ${code}`);
  }
}

/** Returns a function for the damage dealt within the given number of seconds after the first hit. */
function fight(match: Scenario, hero: Unit, foe: Unit): (seconds: number) => number {
  match.runUntil(() => {
    act(match, hero, foe);
    foe.hp = OPPONENT_HEALTH * foe.stats.maxHp;
    foe.activeDisplace = null;
    const firstHit = match.events.find((event) => event.type === 'Damage');
    return firstHit !== undefined && match.world.timeSec >= firstHit.timeSec + FIGHT_SEC;
  });
  const hits = match.eventsOf('Damage').filter((event) => event.targetId === foe.id);
  const startedAt = hits[0]?.timeSec ?? 0;
  return (seconds) =>
    hits
      .filter((event) => event.timeSec <= startedAt + seconds)
      .reduce((sum, event) => sum + event.rawAmount, 0);
}

function act(match: Scenario, hero: Unit, foe: Unit): void {
  if (hero.castState || hero.activeDash || hero.activeDisplace) return;
  for (const slot of SKILL_KEYS) {
    const skill = hero.skills![slot];
    if (skill.rank === 0 || skill.cooldownRemaining > 0 || !isInReach(hero, foe, slot)) continue;
    if (match.order(hero, castOrderAt(hero, slot, foe)).ok && hero.castState) return;
  }
  if (hero.autoAttack.targetId !== foe.id) match.order(hero, { type: 'AttackUnit', targetId: foe.id });
}

function isInReach(hero: Unit, foe: Unit, slot: SkillKey): boolean {
  const { castRange, indicator } = hero.skills![slot].def;
  const range = (typeof castRange === 'number' ? castRange : castRange?.[0]) || indicator?.radius || 0;
  return Math.hypot(foe.x - hero.x, foe.y - hero.y) <= range + foe.radius;
}
