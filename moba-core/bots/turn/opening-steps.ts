import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/heroes-around';
import { isInOwnFountain } from '#core/bots/awareness/lane-queries';
import { staysInRing } from '#core/bots/awareness/ring-sense';
import { manaRatio } from '#core/bots/awareness/unit-ratios';
import { moveTowards } from '#core/bots/command/lane-anchors';
import { runDodgeRoutine } from '#core/bots/dodge/dodge';
import { selectCombatTarget } from '#core/bots/fight/focus-target';
import { tryDefensiveEmergency } from '#core/bots/spells/emergency';
import { useConsumablesAndActives } from '#core/bots/spells/item-use';
import { tryTacticalSummonerSpells } from '#core/bots/spells/tactical-spells';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { tryEscapeTurretAggro } from '#core/bots/turrets/turret-escape';
import { dist, distSq } from '#core/kernel/geometry';
import { LANE_CONFIG } from '#core/lanes/lane-config';

/** What comes before every plan: staying alive, and seeing who is about. */

// ---------------------------------------------------------------- channels

const FINISH_ABILITY_HEALTH = 0.22;
/** An enemy reaches the hero at about this speed. */
const APPROACH_SPEED = 330;
const STRIKE_MARGIN = 180;
const FAR_ENEMY = 1250;
const NO_RECALL_SEC = 2.5;

/** Lets a channel run to its end, unless somebody comes who would end it anyway. */
export function keepChannelling(turn: BrainTurn): boolean {
  const { context, now, health } = turn;
  const { hero } = context;
  const channel = hero.channelState;
  if (!channel) return false;
  if (channel.kind === 'ability') return health > FINISH_ABILITY_HEALTH;
  if (channel.kind === 'teleport') return true;
  const secondsLeft = channel.endTime - now;
  for (const enemy of context.visibleEnemies) {
    const distance = dist(hero.x, hero.y, enemy.x, enemy.y);
    const strikeRange = enemy.stats.range + hero.radius + STRIKE_MARGIN;
    if (distance > Math.min(FAR_ENEMY, strikeRange + APPROACH_SPEED * secondsLeft)) continue;
    botMemory(hero)._recallAbortUntil = now + NO_RECALL_SEC;
    return false;
  }
  return true;
}

// ---------------------------------------------------------------- reflexes

export function dodgeThreats({ context, canMove }: BrainTurn): boolean {
  return canMove && runDodgeRoutine(context);
}

/** The ring burns whoever it overtakes: a hero goes inwards before it comes. */
export function walkIntoRing({ context, canMove }: BrainTurn): boolean {
  const { world, hero, moveTo } = context;
  if (!world.royaleZone || !canMove || staysInRing(world, hero.x, hero.y)) return false;
  moveTo(world.royaleZone.centerX, world.royaleZone.centerY, true);
  return true;
}

/** Who has decided to dive stays under the turret until that is over. */
export function leaveTurretReach({ seat, context, now, canMove }: BrainTurn): boolean {
  const { world, hero, tactical } = context;
  if (!canMove || now < botMemory(hero)._diveCommitUntil) return false;
  return tryEscapeTurretAggro(world, seat, hero, tactical);
}

/** Who has just run from a turret does not walk back before it has found another target. */
export function keepOutOfTurretReach({ context, now }: BrainTurn): boolean {
  return now < botMemory(context.hero)._turretNoReenterUntil;
}

// ---------------------------------------------------------------- the fight around the hero

const FOCUS_RANGE = 1000;
const NEAR_RADIUS = 1050;

export function sizeUpFight(turn: BrainTurn): boolean {
  const { hero, visibleEnemies, tier, tactical, allies, humanAllyIds } = turn.context;
  turn.focusTarget = selectCombatTarget(
    hero,
    visibleEnemies,
    FOCUS_RANGE,
    tier,
    tactical,
    allies,
    humanAllyIds,
  );
  turn.nearEnemyCount = countWithin(visibleEnemies, hero, NEAR_RADIUS);
  turn.nearAllyCount = countWithin(allies, hero, NEAR_RADIUS);
  return false;
}

const LAST_RESORT_HEALTH = 0.3;
const JUST_HIT_SEC = 0.6;
const STEP_BACK = 420;

/** Summoner spells, potions and items, and at the very end whatever may still save the hero. */
export function useSpellsAndItems(turn: BrainTurn): boolean {
  const { seat, context, now, health, focusTarget, order } = turn;
  const { world, hero, team, tier, takeover, allies, visibleEnemies, humanAllyIds } = context;
  const hasFlashed = tryTacticalSummonerSpells(
    world,
    seat,
    hero,
    allies,
    humanAllyIds,
    visibleEnemies,
    focusTarget,
    tier,
    takeover,
    order,
  );
  if (hasFlashed || useConsumablesAndActives(context, focusTarget)) return true;
  if (!focusTarget || health > LAST_RESORT_HEALTH || now - hero.lastHeroDamageTakenAt > JUST_HIT_SEC) {
    return false;
  }
  const stepBack = moveTowards(hero, world.map.fountain[team], STEP_BACK);
  return tryDefensiveEmergency(context, stepBack, false, focusTarget);
}

// ---------------------------------------------------------------- at home

const HEALED = 0.92;
const HEALED_MANA = 0.8;
/** Who has set out does not turn round for so little healing. */
const LEAVING_SEC = 1;
const FIT_TO_DEFEND = 0.6;
const HEAL_RADIUS = LANE_CONFIG.fountain.range - 100;

/** Nobody leaves the fountain half healed, unless the base needs every hand. */
export function restInFountain({ context, health, order, canMove }: BrainTurn): boolean {
  const { world, hero, team, moveTo } = context;
  if (!world.mode.fountainHeals || !isInOwnFountain(world, hero)) return false;
  const { x, y } = world.map.fountain[team];
  // The fountain goes on healing while the hero walks out of it.
  const { healPctPerSec, manaPctPerSec } = LANE_CONFIG.fountain;
  const walkSec = Math.max(0, HEAL_RADIUS - dist(hero.x, hero.y, x, y)) / Math.max(1, hero.stats.ms);
  const isLeaving = hero.vx * (hero.x - x) + hero.vy * (hero.y - y) > 0;
  const healSec = isLeaving ? walkSec + LEAVING_SEC : walkSec;
  const isHealed =
    health + healSec * healPctPerSec >= HEALED && manaRatio(hero) + healSec * manaPctPerSec >= HEALED_MANA;
  if (isHealed || (order === 'DEFEND_BASE' && health >= FIT_TO_DEFEND)) return false;
  if (canMove && distSq(hero.x, hero.y, x, y) > HEAL_RADIUS * HEAL_RADIUS) moveTo(x, y, true);
  return true;
}
