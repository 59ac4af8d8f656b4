import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/* Chooses the team's common target and its most dangerous enemy, and measures damage to epic monsters. */

export function refreshFocus(map: TacticalMap, world: World): void {
  map.blackboard.primaryFocusHeroId = pickFocus(map, world);
  map.blackboard.fedEnemyHeroId = findFedEnemy(map, world);
  watchBosses(map, world);
}

const REACH = 1500;
const ATTACKERS = 2;
/** Factor by which another target must be better before the team changes. */
const LOYALTY = 1.25;
const WORTH: Readonly<Record<BotArchetype, number>> = {
  marksman: 1.5,
  mage: 1.4,
  assassin: 1.2,
  support: 1,
  fighter: 0.9,
  tank: 0.6,
};

/** The enemy in reach of several allies who is most valuable and easiest to kill. */
function pickFocus({ blackboard, sightings, team }: TacticalMap, world: World): number | null {
  let best: number | null = null;
  let bestValue = 0;
  for (const { hero, isVisible, health } of sightings) {
    if (!isVisible || !hero.selectable) continue;
    const attackers = countAttackers(world.heroes, hero, team);
    if (attackers < ATTACKERS) continue;
    const worth = WORTH[getBotHeroProfile(hero.heroId ?? '').archetype];
    const value =
      worth * (1.6 - health) * attackers * (hero.id === blackboard.primaryFocusHeroId ? LOYALTY : 1);
    if (value <= bestValue) continue;
    best = hero.id;
    bestValue = value;
  }
  return best;
}

function countAttackers(heroes: readonly Unit[], { x, y }: Unit, team: string): number {
  let count = 0;
  for (const hero of heroes) {
    if (hero.alive && hero.team === team && distSq(hero.x, hero.y, x, y) <= REACH * REACH) count++;
  }
  return count;
}

const FED_STREAK = 3;
const FED_GOLD = 1.3;

/** The richest enemy, if on a kill streak or far ahead of the team's own heroes. */
function findFedEnemy({ sightings, team }: TacticalMap, { heroes }: World): number | null {
  let ownGold = 0;
  let count = 0;
  for (const hero of heroes) {
    if (hero.team !== team) continue;
    ownGold += hero.totalGoldEarned;
    count++;
  }
  const fedGold = (ownGold / Math.max(1, count)) * FED_GOLD;
  let fed: Unit | undefined;
  for (const { hero } of sightings) {
    if (
      !hero.alive ||
      (hero.killStreak < FED_STREAK && (hero.kills < FED_STREAK || hero.totalGoldEarned < fedGold))
    )
      continue;
    if (!fed || hero.totalGoldEarned > fed.totalGoldEarned) fed = hero;
  }
  return fed?.id ?? null;
}

const SMOOTHING = 0.5;
/** After this time without vision, the monster may have healed. */
const BOSS_MEMORY_SEC = 10;

/** Monsters that are healing or idle count as taking no damage. */
function watchBosses({ blackboard: { bossDps }, epicMonsters, team }: TacticalMap, world: World): void {
  if (epicMonsters.length === 0) bossDps.clear();
  for (const monster of epicMonsters) {
    const estimate = bossDps.get(monster.id);
    if (!world.isUnitVisibleToTeam(team, monster)) {
      if (estimate && world.timeSec - estimate.at > BOSS_MEMORY_SEC) bossDps.delete(monster.id);
      continue;
    }
    if (!estimate) {
      bossDps.set(monster.id, { emaDps: 0, hp: monster.hp, at: world.timeSec });
      continue;
    }
    const elapsed = world.timeSec - estimate.at;
    if (elapsed <= 0) continue;
    const dps = Math.max(0, estimate.hp - monster.hp) / elapsed;
    estimate.emaDps += (dps - estimate.emaDps) * SMOOTHING;
    estimate.hp = monster.hp;
    estimate.at = world.timeSec;
  }
}
