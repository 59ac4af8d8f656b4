/*
 * Holds steps of a bot's turn that deal with camps and buffs; each returns true if it used the
 * turn and false if it does not apply. Raiding and clearing depend on the seat's current intent.
 * Helping with the first buff and receiving one depend on the clock, the role, the team's order
 * and the blackboard instead, and both give way to a focus target.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { takeBuffHandoff } from '#core/bots/jungle/buff-handoff';
import { runBuffRaid } from '#core/bots/jungle/buff-raid';
import {
  findEngagedVisibleCrab,
  findNearestMonster,
  findSafeCarrySideCamp,
} from '#core/bots/jungle/camp-queries';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { chaseScuttleCrab } from '#core/bots/jungle/river-crab';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

// ---------------------------------------------------------------- camps

export function invadeBuff({ seat, context }: BrainTurn): boolean {
  if (seat.currentIntent !== 'INVADE_BUFF') return false;
  // If the raid is given up, the hero goes on with its lane in the same turn.
  return runBuffRaid(context) || runLaneWaveRoutine(context);
}

const CRAB_RADIUS = 1550;
const CAMP_RADIUS = 620;
const CHASE_MARGIN = 220;

export function clearJungle(turn: BrainTurn): boolean {
  const { seat, context, visibleIds, canMove } = turn;
  if (seat.currentIntent !== 'JUNGLE_CLEAR') return false;
  const { world, hero, team, role, allies, moveTo, attackUnit } = context;
  // This comes before the split by role, so a laner also finishes a crab it has begun to hunt.
  const crab = findEngagedVisibleCrab(world, hero, visibleIds, CRAB_RADIUS);
  if (crab) {
    chaseScuttleCrab(context, crab);
    return true;
  }
  if (role === 'jungle') return runJungleRoutine(context);
  const camp = findSafeCarrySideCamp(world, team, hero, allies);
  if (!camp) return false;
  const monster = findNearestMonster(world, camp.x, camp.y, CAMP_RADIUS, false, visibleIds);
  // The margin lets the hero attack from slightly out of range: a range of 600 gives 820. Beyond
  // that it walks to the middle of the camp.
  const reach = hero.stats.range + CHASE_MARGIN;
  if (monster && distSq(hero.x, hero.y, monster.x, monster.y) <= reach * reach) attackUnit(monster.id);
  else if (canMove) moveTo(camp.x, camp.y);
  // Also true if the hero can neither reach a monster nor move; the turn still counts as used.
  return true;
}

// ---------------------------------------------------------------- buffs for allies

const LEASH_FROM_SEC = 65;
const LEASH_TO_SEC = 136;
const LEASH_RADIUS_SQ = 1250 * 1250;
const LEFT_TO_PERSON = 0.42;
const LEFT_TO_BOT = 0.46;

/** Helps the jungler with its first buff. */
export function leashFirstBuff({ context, now, focusTarget }: BrainTurn): boolean {
  const { world, hero, role, allies, humanAllyIds, attackUnit, telemetry } = context;
  if (now < LEASH_FROM_SEC || now > LEASH_TO_SEC || hero.level > 1) return false;
  if (role === 'jungle' || focusTarget) return false;
  const helpsBots = isLeashingForBots(context, now);
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    const isPerson = humanAllyIds.has(ally.id);
    // A person counts in any role, because the monster they attack shows what they are doing. A
    // bot must be the jungler.
    if (!isPerson && !(helpsBots && world.ai.roleByUnitId.get(ally.id) === 'jungle')) continue;
    if (distSq(hero.x, hero.y, ally.x, ally.y) > LEASH_RADIUS_SQ) continue;
    const buff = findFoughtBuff(world.units, ally, world.getUnit);
    // The ally should get the last hit. With 3000 maximum health, the help ends at 1260 for a
    // person and at 1380 for a bot.
    if (!buff || buff.hp <= buff.stats.maxHp * (isPerson ? LEFT_TO_PERSON : LEFT_TO_BOT)) continue;
    const memory = botMemory(hero);
    // This step runs again on later turns, so the remembered id keeps one buff from being counted
    // several times.
    if (isPerson && memory._leashedBuffId !== buff.id) {
      memory._leashedBuffId = buff.id;
      telemetry.incHero(hero.id, 'humanSynergies');
    }
    attackUnit(buff.id);
    return true;
  }
  return false;
}

const BOT_LEASH_FROM_SEC = 88;
const BOT_LEASH_TO_SEC = 96;
const LANE_FIRST_SKILL = 0.6;

/** Skilled bots prefer to be in their lane. */
function isLeashingForBots({ role, tier }: BrainTurn['context'], now: number): boolean {
  // This window lies inside the general one, so bot junglers get at most eight seconds of help,
  // while persons can get it from 65 to 136 seconds.
  return (
    now >= BOT_LEASH_FROM_SEC &&
    now <= BOT_LEASH_TO_SEC &&
    (role === 'support' || role === 'bot' || role === 'top') &&
    tier.macroTempoSkill < LANE_FIRST_SKILL
  );
}

/** The buff monster that the ally attacks, or the one of the camp it is attacking. */
function findFoughtBuff(
  units: readonly Unit[],
  { autoAttack }: Unit,
  getUnit: (id: number) => Unit | undefined,
): Unit | undefined {
  const target = autoAttack.targetId === null ? undefined : getUnit(autoAttack.targetId);
  if (!target?.alive || !target.monsterData) return undefined;
  if (isBuff(target)) return target;
  const { campId } = target.monsterData;
  // An attack on a small monster of the camp also leads to its buff. If the buff is already dead,
  // the result is undefined and nobody helps with the rest.
  return units.find((unit) => unit.alive && unit.monsterData?.campId === campId && isBuff(unit));
}

function isBuff({ monsterData }: Unit): boolean {
  return monsterData?.monsterType === 'red_main' || monsterData?.monsterType === 'blue_main';
}

/** Takes a buff that the jungler leaves to this hero. */
export function receiveBuff({ context, now, focusTarget, order, canMove }: BrainTurn): boolean {
  const { hero, lane, tactical } = context;
  if (!canMove || focusTarget) return false;
  // Without a live note the comparison is with undefined, so this line also ends the step when
  // nothing was handed over.
  if (liveNote(tactical.blackboard.buffHandoff, now)?.recipientId !== hero.id) return false;
  // These orders matter more than a buff, even one already reserved for this hero.
  if (order === 'DEFEND_BASE' || order === 'BACKDOOR') return false;
  if (order === 'CONTEST_BARON' || order === 'CONTEST_DRAGON') return false;
  // A threatened tower in the hero's lane comes first; the handoff is then not even tried.
  return !tactical.getWave(lane).unattendedTowerThreat && takeBuffHandoff(context);
}
