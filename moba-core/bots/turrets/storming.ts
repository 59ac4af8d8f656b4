import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/heroes-around';
import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { isWithin } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const LEAST_SKILL = 0.3;
/** Who is under the turret already leaves a little later than a newcomer would stay away. */
const HEALTH = { toBegin: 0.65, toGoOn: 0.5 };
const COMMIT_SEC = 0.5;

/**
 * A party that nobody can stop does not wait for minions to draw a turret's fire: it takes the shots in turns, each
 * hero for as long as it is fit. The wave only has to be near enough to lift the turret's protection.
 */
export function stormTurret(turn: BrainTurn): boolean {
  const { seat, context, now, order, health, assignment, canMove, visibleIds } = turn;
  const { world, hero, team, tier, moveTo, attackUnit } = context;
  if ((order !== 'GROUP_FIGHT' && order !== 'BACKDOOR') || now < LANING_UNTIL_SEC) return false;
  if (seat.retreating || tier.macroTempoSkill < LEAST_SKILL) return false;
  if (world.ai.isDiveSuppressedByHumanRetreat(team, now)) return false;
  const targetId = assignment?.targetStructureId;
  const turret = targetId === undefined ? undefined : world.getUnit(targetId);
  if (!turret?.alive || !turret.turretData || turret.turretData.backdoorActive) return false;
  const isAtIt = hero.autoAttack.targetId === turret.id;
  if (health < (isAtIt ? HEALTH.toGoOn : HEALTH.toBegin) || !isUnopposed(turn, turret)) return false;

  botMemory(hero)._diveCommitUntil = now + COMMIT_SEC;
  seat.currentIntent = 'SIEGE_TOWER';
  context.telemetry.recordIntent(hero.id, 'SIEGE_TOWER');
  if (visibleIds.has(turret.id)) attackUnit(turret.id);
  else if (canMove) moveTo(turret.x, turret.y, true);
  return true;
}

const PARTY = { count: 3, range: 1500, lead: 2 };
const DEFENDER_RANGE = 2200;
/** Who fights a defender already lets go of it only when it is far. */
const CONTACT = { first: 650, kept: 1100 };

function isUnopposed({ seat, context: { hero, allies, visibleEnemies } }: BrainTurn, turret: Unit): boolean {
  const contact = seat.currentIntent === 'FIGHT_ENGAGE' ? CONTACT.kept : CONTACT.first;
  if (!isWithin(hero, turret, PARTY.range) || countWithin(visibleEnemies, hero, contact) > 0) return false;
  const defenders = countWithin(visibleEnemies, turret, DEFENDER_RANGE);
  return countWithin(allies, turret, PARTY.range) >= Math.max(PARTY.count, defenders + PARTY.lead);
}
