import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { fightHero } from '#core/bots/fight/fight-steps';
import { isNeededAtBase } from '#core/bots/people/ping-replies';
import { findPromise, followsCall, type PingPromise, RETREAT_CALL_RANGE } from '#core/bots/people/pings';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { findNearestOwnTurret } from '#core/bots/turrets/own-turrets';
import { dist, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { PingKind } from '#core/model/unit-command';

// ---------------------------------------------------------------- promised help

/** Enemies this close to the position are the ones the ping was about. */
const FIGHT_RADIUS = 1500;
/** After arriving, the bot stays for this long to help. */
const HELP_SEC = 5;

/** A bot that has promised to come does so, unless it would die or its base is attacked. */
export function keepPromise(turn: BrainTurn): boolean {
  const { context, now, canMove, focusTarget } = turn;
  const { world, hero, moveTo, telemetry } = context;
  const promise = findPromise(world.ai.pingPromises, hero.id, now);
  if (!promise) return false;
  if (isHopeless(turn, promise)) {
    promise.until = now;
    return false;
  }
  if (!promise.hasCome && isWithin(hero, promise, promise.reach)) {
    promise.hasCome = true;
    promise.until = Math.max(promise.until, now + HELP_SEC);
  }
  if (focusTarget && isCallToFight(promise) && isWithin(focusTarget, promise, FIGHT_RADIUS)) {
    telemetry.incHero(hero.id, 'humanSynergies');
    fightHero(turn, focusTarget);
    return true;
  }
  if (promise.hasCome || !canMove) return false;
  telemetry.incHero(hero.id, 'humanSynergies');
  moveTo(promise.x, promise.y, true);
  return true;
}

/** At pits and turrets, the commander decides what to do. */
function isCallToFight({ intent }: PingPromise): boolean {
  return intent === 'assist' || intent === 'focus_hero' || intent === 'buff_raid';
}

function isHopeless(
  { seat, context: { world, hero }, order, stance }: BrainTurn,
  promise: PingPromise,
): boolean {
  if (seat.retreating || stance === 'flee' || stance === 'wary') return true;
  if (!promise.hasCome && isNeededAtBase(order, hero, promise)) return true;
  return !staysInRing(world, promise.x, promise.y);
}

// ---------------------------------------------------------------- calls to retreat or gather

const AT_REFUGE = 350;
const RALLY_RANGE = 4200;
const AT_RALLY = 480;

/** Follows a human player's call to retreat or gather. */
export function followTeamSignal({ seat, context, now, canMove, focusTarget }: BrainTurn): boolean {
  const { world, hero, team, moveTo, telemetry } = context;
  const signal = world.ai.teamSignals[team];
  if (!signal || now >= signal.until || !canMove) return false;
  const distance = dist(hero.x, hero.y, signal.x, signal.y);
  let goal: Vec2 = signal;
  if (signal.pingType === PingKind.retreat) {
    if (distance > RETREAT_CALL_RANGE) return false;
    goal = findNearestOwnTurret(world, team, hero) ?? world.map.fountain[team];
    if (dist(hero.x, hero.y, goal.x, goal.y) <= AT_REFUGE) return false;
  } else if (focusTarget || distance <= AT_RALLY || distance > RALLY_RANGE) {
    return false;
  }
  if (!followsCall(seat.followedCalls[signal.pingType], now)) return false;
  telemetry.incHero(hero.id, 'humanSynergies');
  moveTo(goal.x, goal.y, true);
  return true;
}
