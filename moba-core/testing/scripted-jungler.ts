import { dist } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { Scenario } from '#core/testing/scenario';

/** How far from a camp's middle its monsters are looked for. */
const CAMP_RADIUS = 900;
const ORDERS_EVERY_TICKS = 6;
export const SKILL_ORDER = [3, 0, 2, 1];
const SMITE_SLOTS = [4, 5];

/** The camps of the blue side in the order of a first clear. */
export const BLUE_CLEAR: readonly string[] = [
  'camp_golem',
  'camp_red',
  'camp_bird',
  'camp_krug',
  'camp_wolf',
  'camp_blue',
  'camp_gromp',
];

export interface CampClear {
  campId: string;
  clearedAt: number;
  level: number;
  healthLeft: number;
}

/**
 * A simple jungler: it walks from camp to camp, attacks, casts whatever is ready, and smites. Ends when the last
 * camp is cleared, the hero is dead or the time is up; answers the camps that it cleared.
 */
export function clearCamps(
  match: Scenario,
  hero: Unit,
  campIds: readonly string[] = BLUE_CLEAR,
  maxSeconds = 600,
): CampClear[] {
  const { world } = match;
  const clears: CampClear[] = [];
  const endsAt = world.timeSec + maxSeconds;
  for (const campId of campIds) {
    const camp = world.jungle.camps.get(campId);
    if (!camp) throw new Error(`the map has no camp ${campId}`);
    while (!camp.spawnedOnce || camp.aliveIds.size > 0) {
      if (!hero.alive || world.timeSec >= endsAt) return clears;
      hunt(match, hero, camp);
      match.ticks(ORDERS_EVERY_TICKS);
    }
    const healthLeft = Math.round((100 * hero.hp) / hero.stats.maxHp);
    clears.push({ campId, clearedAt: world.timeSec, level: hero.level, healthLeft });
  }
  return clears;
}

/** Everybody in `heroes` fights one monster until it or all of them are dead; answers the seconds that it took. */
export function fightMonster(
  match: Scenario,
  heroes: readonly Unit[],
  monster: Unit,
  maxSeconds = 180,
): number {
  const startedAt = match.world.timeSec;
  while (monster.alive && heroes.some((hero) => hero.alive)) {
    if (match.world.timeSec - startedAt >= maxSeconds) break;
    for (const hero of heroes) if (hero.alive) fight(match, hero, monster);
    match.ticks(ORDERS_EVERY_TICKS);
  }
  return match.world.timeSec - startedAt;
}

function hunt(
  match: Scenario,
  hero: Unit,
  camp: { campId: string; aliveIds: ReadonlySet<number> } & Vec2,
): void {
  learnSkills(match, hero);
  const prey = choosePrey(match, hero, camp.aliveIds);
  if (!prey || dist(hero.x, hero.y, prey.x, prey.y) > CAMP_RADIUS) {
    match.order(hero, { type: 'Move', x: camp.x, y: camp.y });
    return;
  }
  fight(match, hero, prey);
}

/** The large monster first: its companions fall to what hits all of them. */
function choosePrey({ world }: Scenario, hero: Unit, aliveIds: ReadonlySet<number>): Unit | undefined {
  const monsters = [...aliveIds].map((id) => world.getUnit(id)!);
  return (
    monsters.find((monster) => monster.monsterData?.isLarge) ??
    monsters.sort((a, b) => dist(hero.x, hero.y, a.x, a.y) - dist(hero.x, hero.y, b.x, b.y))[0]
  );
}

function fight(match: Scenario, hero: Unit, target: Unit): void {
  if (hero.castState || hero.activeDash) return;
  learnSkills(match, hero);
  const smite = hero.spells?.findIndex((spell) => spell.spellId === 's_smite') ?? -1;
  const slot = SMITE_SLOTS[smite];
  const isInReach =
    dist(hero.x, hero.y, target.x, target.y) - hero.radius - target.radius < hero.stats.range + 60;
  if (slot !== undefined && isInReach && target.hp > 600 && target.monsterData?.isLarge) {
    match.order(hero, { type: 'Cast', slot, targetKind: 'unit', targetId: target.id });
  }
  if (isInReach && hero.autoAttack.phase !== 'windup') {
    for (let skill = 0; skill < SKILL_KEYS.length; skill++) {
      const { rank, cooldownRemaining } = hero.skills![SKILL_KEYS[skill]!];
      if (rank === 0 || cooldownRemaining > 0) continue;
      const { id: targetId, x, y } = target;
      const angle = Math.atan2(y - hero.y, x - hero.x);
      const result = match.order(hero, {
        type: 'Cast',
        slot: skill,
        targetKind: 'unit',
        targetId,
        x,
        y,
        angle,
      });
      if (result.ok) return;
    }
  }
  if (hero.autoAttack.targetId !== target.id) match.order(hero, { type: 'AttackUnit', targetId: target.id });
}

function learnSkills(match: Scenario, hero: Unit): void {
  for (const slot of SKILL_ORDER) if (hero.skillPoints > 0) match.order(hero, { type: 'LevelUp', slot });
}
