/*
 * Holds optional steps of a bot's turn that serve the team: teleporting to a task, following a
 * player's call, helping allies, passing on buffs and summoning the pioneer. Each step checks
 * cheap conditions first and returns true if it has acted, or false to leave the turn to something
 * else. They read what the team shares, such as `teamSignals` and the blackboard, and keep their
 * own pauses and counts in the hero's `botMemory`.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { findAttackableEnemyStructure } from '#core/bots/awareness/lane-queries';
import { liveNote } from '#core/bots/awareness/team-notes';
import { takeBuffHandoff } from '#core/bots/jungle/buff-handoff';
import { PingKind } from '#core/bots/people/pings';
import { tryAllyTargetedSkill } from '#core/bots/skills/ally-skills';
import { tryStrategicTeleport } from '#core/bots/spells/strategic-teleport';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { findNearestOwnTurret } from '#core/bots/turrets/own-turrets';
import { dist, distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** What the team wants of the hero, or the hero of its team. */

const LEAST_TELEPORT_SKILL = 0.15;

export function teleportToTask({ context, assignment, order, canMove }: BrainTurn): boolean {
  const { world, hero, team, lane, tier, tactical, visibleEnemies, takeover } = context;
  // Without an assignment there is no destination, and a hero that is already channelling is left
  // alone. Tiers with a `tpMacroSkill` below 0.15 do not teleport for tasks at all.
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

// ---------------------------------------------------------------- people's calls

const RETREAT_CALL_RANGE = 2400;
/**
 * So close to the turret or fountain, the hero has arrived and is free for other steps, even while
 * the signal lasts.
 */
const AT_REFUGE = 350;
const RALLY_RANGE = 4200;
const AT_RALLY = 480;

/** Answers a person's call to retreat or rally. */
export function followTeamSignal({ context, now, canMove, focusTarget }: BrainTurn): boolean {
  const { world, hero, team, moveTo, telemetry } = context;
  const signal = world.ai.teamSignals[team];
  // An old signal may still be stored for the team, so its end has to be compared with the clock.
  if (!signal || now >= signal.until || !canMove) return false;
  const distance = dist(hero.x, hero.y, signal.x, signal.y);
  let goal: Vec2 = signal;
  // A retreat is followed even with a target in focus, whereas a rally gives way to a fight. For a
  // retreat the signal only tells who is meant: the goal is the hero's own refuge, and the
  // fountain if no turret is left.
  if (signal.pingType === PingKind.retreat) {
    if (distance > RETREAT_CALL_RANGE) return false;
    goal = findNearestOwnTurret(world, team, hero) ?? world.map.fountain[team];
    if (dist(hero.x, hero.y, goal.x, goal.y) <= AT_REFUGE) return false;
  } else if (focusTarget || distance <= AT_RALLY || distance > RALLY_RANGE) {
    return false;
  }
  telemetry.incHero(hero.id, 'humanSynergies');
  moveTo(goal.x, goal.y, true);
  return true;
}

// ---------------------------------------------------------------- help

const SUPPORT_SEC = 0.55;

/** Heals and shields allies outside fights. */
export function supportAllies({ context, now, focusTarget, mustStay }: BrainTurn): boolean {
  const { world, hero, allies } = context;
  const memory = botMemory(hero);
  // With a target in focus the step is skipped, unless the hero must stay where it is.
  if ((focusTarget && !mustStay) || now - memory._lastOocSupportAt < SUPPORT_SEC) return false;
  // Noted before the attempt, so a failed one also waits 0.55 seconds until the next.
  memory._lastOocSupportAt = now;
  return tryAllyTargetedSkill(world, hero, allies);
}

const LEASH_FROM_SEC = 65;
const LEASH_TO_SEC = 136;
const LEASH_RADIUS_SQ = 1250 * 1250;
/**
 * The leash stops at this share of the monster's health, so that the ally can finish it. Of 1000
 * health, a person is left 420 and a bot 460.
 */
const LEFT_TO_PERSON = 0.42;
const LEFT_TO_BOT = 0.46;

/** Helps the jungler with its first buff. */
export function leashFirstBuff({ context, now, focusTarget }: BrainTurn): boolean {
  const { world, hero, role, allies, humanAllyIds, attackUnit, telemetry } = context;
  if (now < LEASH_FROM_SEC || now > LEASH_TO_SEC || hero.level > 1) return false;
  if (role === 'jungle' || focusTarget) return false;
  // People are helped during the whole time from 65 to 136 seconds, bots just in the short window
  // below.
  const helpsBots = isLeashingForBots(context, now);
  for (const ally of allies) {
    if (ally === hero || !ally.alive) continue;
    const isPerson = humanAllyIds.has(ally.id);
    if (!isPerson && !(helpsBots && world.ai.roleByUnitId.get(ally.id) === 'jungle')) continue;
    if (distSq(hero.x, hero.y, ally.x, ally.y) > LEASH_RADIUS_SQ) continue;
    // The ally must already be attacking the camp, so the hero does not start it.
    const buff = findFoughtBuff(world.units, ally, world.getUnit);
    if (!buff || buff.hp <= buff.stats.maxHp * (isPerson ? LEFT_TO_PERSON : LEFT_TO_BOT)) continue;
    const memory = botMemory(hero);
    // The attack is ordered again turn after turn, but counted once for each buff.
    if (isPerson && memory._leashedBuffId !== buff.id) {
      memory._leashedBuffId = buff.id;
      telemetry.incHero(hero.id, 'humanSynergies');
    }
    attackUnit(buff.id);
    return true;
  }
  return false;
}

/**
 * Must lie within the time for people, since `leashFirstBuff` checks that one first.
 */
const BOT_LEASH_FROM_SEC = 88;
const BOT_LEASH_TO_SEC = 96;
const LANE_FIRST_SKILL = 0.6;

/** Better bots would rather be in their lane. */
function isLeashingForBots({ role, tier }: BrainTurn['context'], now: number): boolean {
  return (
    now >= BOT_LEASH_FROM_SEC &&
    now <= BOT_LEASH_TO_SEC &&
    (role === 'support' || role === 'bot' || role === 'top') &&
    tier.macroTempoSkill < LANE_FIRST_SKILL
  );
}

/** The buff monster that the ally attacks, or that of the camp that it attacks. */
function findFoughtBuff(
  units: readonly Unit[],
  { autoAttack }: Unit,
  getUnit: (id: number) => Unit | undefined,
): Unit | undefined {
  // Compared with null and not for truth, so that an id of 0 would still be looked up.
  const target = autoAttack.targetId === null ? undefined : getUnit(autoAttack.targetId);
  if (!target?.alive || !target.monsterData) return undefined;
  if (isBuff(target)) return target;
  // The ally may be hitting a smaller monster of the camp, in which case the living buff monster
  // with the same `campId` is returned.
  const { campId } = target.monsterData;
  return units.find((unit) => unit.alive && unit.monsterData?.campId === campId && isBuff(unit));
}

function isBuff({ monsterData }: Unit): boolean {
  return monsterData?.monsterType === 'red_main' || monsterData?.monsterType === 'blue_main';
}

/** Takes a buff that the jungler leaves to this hero. */
export function receiveBuff({ context, now, focusTarget, order, canMove }: BrainTurn): boolean {
  const { hero, lane, tactical } = context;
  if (!canMove || focusTarget) return false;
  // If there is no live note, the recipient is undefined and equals no hero, so this also covers a
  // missing or expired handoff.
  if (liveNote(tactical.blackboard.buffHandoff, now)?.recipientId !== hero.id) return false;
  // Defending the base, a backdoor and contested epic monsters are worth more than a buff.
  if (order === 'DEFEND_BASE' || order === 'BACKDOOR') return false;
  if (order === 'CONTEST_BARON' || order === 'CONTEST_DRAGON') return false;
  // A wave at an unattended turret in the hero's lane also comes first.
  return !tactical.getWave(lane).unattendedTowerThreat && takeBuffHandoff(context);
}

const PIONEER_RADIUS = 1650;

/** Summons the siege pioneer where there is a turret for it. */
export function summonPioneer({ context }: BrainTurn): boolean {
  const { world, hero, lane } = context;
  if (!hero.customState.hasPioneerEye) return false;
  const structure = findAttackableEnemyStructure(world, hero, PIONEER_RADIUS);
  // An inhibitor or nexus in range does not count, nor does finding nothing.
  if (structure?.kind !== 'turret') return false;
  const turretLane = structure.turretData?.lane;
  // A turret of the nexus belongs to no lane, so the pioneer is sent along the hero's own. A
  // result of null means that none was summoned.
  return world.summonSiegePioneer(hero, turretLane && turretLane !== 'nexus' ? turretLane : lane) !== null;
}
