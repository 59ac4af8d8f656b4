/*
 * Spends a bot's spells and items during its turn, from the ordinary to the desperate.
 * useSpellsAndItems asks the tactical spells first, then the items, then the last resort, and
 * returns true as soon as one of them ends the turn. teleportToTask is a separate step that
 * depends on the bot's assignment.
 */
import { useConsumablesAndActives } from '#core/bots/spells/item-use';
import { tryDefensiveEmergency } from '#core/bots/spells/last-resort';
import { tryStrategicTeleport } from '#core/bots/spells/strategic-teleport';
import { tryTacticalSummonerSpells } from '#core/bots/spells/tactical-spells';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { pointTowards } from '#core/kernel/geometry';

const LAST_RESORT_HEALTH = 0.3;
const JUST_HIT_SEC = 0.6;
const STEP_BACK = 420;

/** Uses summoner spells, potions and items; at the end whatever can still save the hero. */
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
  // After a Flash the items are not even considered.
  if (hasFlashed || useConsumablesAndActives(context, focusTarget)) return true;
  // The last resort needs all three: an enemy in focus, little health and a hit by a hero within
  // the last 0.6 s.
  if (!focusTarget || health > LAST_RESORT_HEALTH || now - hero.lastHeroDamageTakenAt > JUST_HIT_SEC) {
    return false;
  }
  // Being farther than 250 away, a step of 420 is used by tryDefensiveEmergency as the landing
  // itself.
  const stepBack = pointTowards(hero, world.map.fountain[team], STEP_BACK);
  return tryDefensiveEmergency(context, stepBack, false, focusTarget);
}

const LEAST_TELEPORT_SKILL = 0.15;

export function teleportToTask({ context, assignment, order, canMove }: BrainTurn): boolean {
  const { world, hero, team, lane, tier, tactical, visibleEnemies, takeover } = context;
  // A hero that is already channelling is left alone, so that a new cast does not interrupt it.
  if (!canMove || hero.channelState || !assignment || tier.tpMacroSkill < LEAST_TELEPORT_SKILL) return false;
  return tryStrategicTeleport(
    world,
    hero,
    team,
    order,
    assignment,
    lane,
    tier,
    tactical,
    visibleEnemies,
    takeover,
  );
}
