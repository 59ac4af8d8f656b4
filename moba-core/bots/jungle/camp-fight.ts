/*
 * Runs one turn of a camp fight and settles on moving, waiting or attacking. Yielding the buff is
 * considered first, then pulling the monster towards the next camp, walking back before it resets,
 * and getting sight of it; the hero attacks when none of these applies. The distance limits depend
 * on the monster's leash radius, and the pulling step is kept shorter than the hero's own limit.
 * Yielding spans several turns through the bot's memory.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { offerBuff, planBuffHandoff } from '#core/bots/jungle/buff-handoff';
import { pacedRolls } from '#core/bots/jungle/combo-pace';
import { holdFire } from '#core/bots/movement/standing';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { dist, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * With comboBasicRate at 0.6 or more, skills are not held back. At 0.1 the pace is raised to 0.22:
 * about 22% of turns use skills at all, and each roll then succeeds at most 22% of the time.
 */
const FLUENT_RATE = 0.6;
const LEAST_PACE = 0.22;

/**
 * Fights a camp monster without making it reset, or leaves its buff to an ally. Always performs an action.
 */
export function fightCamp(
  context: BotActionContext,
  monster: Unit,
  camp: Vec2,
  nextCamp: Vec2 | undefined,
): void {
  const { world, team, moveTo, attackUnit } = context;
  const site = world.map.camps.find(({ id }) => id === monster.monsterData!.campId);
  if (site) offerBuff(context, site);
  if (yieldBuff(context, monster, camp)) return;
  const place = placeToPull(context, monster, camp, nextCamp);
  if (place) {
    moveTo(place.x, place.y);
  } else if (isLosingMonster(context, monster, camp)) {
    moveTo(camp.x, camp.y, true);
  } else if (!world.vision.getTeamVisibleSet(team).has(monster.id)) {
    // The monster is hidden behind a corner of the wall.
    moveTo(monster.x, monster.y, true);
  } else {
    const rollChance = pacedRolls(context, FLUENT_RATE, LEAST_PACE);
    if (rollChance) tryCombo(combatContextOf(context, monster, rollChance));
    attackUnit(monster.id);
  }
}

// ---------------------------------------------------------------- leaving a buff to an ally

const YIELD = { health: 0.25, sec: 3.5, range: 250 };

function yieldBuff(context: BotActionContext, monster: Unit, camp: Vec2): boolean {
  const { world, hero, tactical, allies, humanAllyIds, telemetry, moveTo } = context;
  if (healthRatio(monster) > YIELD.health) return false;
  const taker = planBuffHandoff(world, hero, monster, allies, humanAllyIds, tactical);
  if (!taker) return false;
  const memory = botMemory(hero);
  // The first yielding turn for a monster starts the clock and is counted once; later turns keep
  // the same start time.
  if (memory._lastYieldCampId !== monster.id) {
    memory._lastYieldCampId = monster.id;
    memory._yieldStartedAt = world.timeSec;
    telemetry.incHero(hero.id, 'buffsYielded');
    if (humanAllyIds.has(taker.id)) telemetry.incHero(hero.id, 'humanSynergies');
  }
  // After 3.5 s the hero fights on itself. The remembered id stays, so the wait does not restart
  // on the next turn: begun at 100 s, it is over from 103.5 s.
  if (world.timeSec - memory._yieldStartedAt >= YIELD.sec) return false;
  if (dist(hero.x, hero.y, camp.x, camp.y) > YIELD.range) moveTo(camp.x, camp.y);
  else holdFire(context);
  return true;
}

// ---------------------------------------------------------------- where to fight

const PULL = {
  level: 2,
  kitingSkill: 0.55,
  cooldownSec: 0.24,
  patience: 88,
  monsterRange: 0.36,
  heroRange: 0.85,
  step: 145,
  leashShare: 0.26,
  least: 75,
  mostShare: 0.32,
};

/** Maximum distance of the hero from the camp. */
function heroLeash(leash: number): number {
  // A leash of 500 gives 220; from about 602 upwards the cap of 265 applies.
  return Math.min(265, 0.44 * leash);
}

/** Between attacks, the hero pulls the monster slightly towards the next camp. */
function placeToPull(
  { hero, tier }: BotActionContext,
  monster: Unit,
  camp: Vec2,
  nextCamp: Vec2 | undefined,
): Vec2 | undefined {
  const { phase, cooldownRemaining } = hero.autoAttack;
  const { leashRadius: leash, patience } = monster.monsterData!;
  if (!nextCamp || hero.level < PULL.level || tier.kitingSkill < PULL.kitingSkill) return undefined;
  // Pulls only in the gap between attacks, with more than 0.24 s left on the cooldown, and while
  // the monster's patience is at least 88.
  if (phase === 'windup' || cooldownRemaining <= PULL.cooldownSec || patience < PULL.patience) {
    return undefined;
  }
  if (dist(monster.x, monster.y, camp.x, camp.y) > PULL.monsterRange * leash) return undefined;
  if (dist(hero.x, hero.y, camp.x, camp.y) > PULL.heroRange * heroLeash(leash)) return undefined;
  // A leash of 500 gives a step of 130, well within the 220 allowed to the hero.
  const step = Math.min(PULL.step, PULL.leashShare * leash);
  const place = pointTowards(camp, nextCamp, step);
  const isWorthIt = dist(hero.x, hero.y, place.x, place.y) > PULL.least && step <= PULL.mostShare * leash;
  return isWorthIt ? place : undefined;
}

const EDGE = { monsterShare: 0.58, heroRange: 125 };

/** Whether the monster is so far from its camp that it will soon reset. */
function isLosingMonster({ hero }: BotActionContext, monster: Unit, camp: Vec2): boolean {
  const { leashRadius: leash, aggroTargetId } = monster.monsterData!;
  if (aggroTargetId !== hero.id || hero.autoAttack.phase === 'windup') return false;
  const heroDist = dist(hero.x, hero.y, camp.x, camp.y);
  if (heroDist > heroLeash(leash)) return true;
  const monsterDist = dist(monster.x, monster.y, camp.x, camp.y);
  // With a leash of 500, a monster beyond 290 is at the edge. A hero within 125 of the camp keeps
  // fighting, as it has hardly any way left to walk back.
  return monsterDist > EDGE.monsterShare * leash && heroDist > EDGE.heroRange;
}
