import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import type { HumanPingIntent } from '#core/bots/awareness/team/team-notes';
import { PING_ANSWERS } from '#core/bots/people/ping-answers';
import { findPromise, isReadyForCall, type PingResponse, RETREAT_CALL_RANGE } from '#core/bots/people/pings';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { dist, isWithin } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { PingKind } from '#core/model/unit-command';

/** Maximum number of replies not yet fetched by a host; older ones are dropped. */
const KEPT_REPLIES = 24;
const LEAST_SPEED = 300;
const USUAL_SPEED = 360;
/** Factor from straight-line to walking distance. */
const DETOURS = 1.4;

/** The nearest bot of the team replies, if there is one. */
export function emitHumanPingResponse(
  world: BotWorld,
  team: PlayTeam,
  intent: HumanPingIntent,
  x: number,
  y: number,
  nowSec: number,
): void {
  const { ai } = world;
  const tactical = ai.tacticalMaps[team];
  const callerId = tactical.blackboard.humanPing?.issuerUnitId ?? 0;
  const responder = findResponder(world, team, intent, { x, y }, callerId);
  if (!responder) return;
  const speed = Math.max(LEAST_SPEED, responder.stats.ms || USUAL_SPEED);
  const etaSec = Math.round((dist(responder.x, responder.y, x, y) / speed) * 10) / 10;
  const turret = etaSec > TOO_LATE_SEC ? findTurretInExchange(world, team, intent) : undefined;
  const isMidFirst = etaSec > TOO_LONG_AWAY_SEC && tactical.getWave('mid').unattendedTowerThreat;
  const retreats = ai.getSeatOfHero(responder)!.followedCalls[PingKind.retreat];
  const fallsBack = isReadyForCall(retreats, nowSec) && isWithin(responder, { x, y }, RETREAT_CALL_RANGE);
  const reply = turret?.reply ?? chooseReply(intent, isMidFirst, fallsBack);
  ai.lastPingReplyAt[team] = nowSec;
  const { id: responderId, name: responderName } = responder;
  const { pendingPingResponses } = ai;
  pendingPingResponses.push({
    team,
    responderId,
    responderName,
    intent,
    ...reply,
    etaSec,
    createdAt: nowSec,
  });
  if (pendingPingResponses.length > KEPT_REPLIES) pendingPingResponses.shift();

  if (turret) {
    const waySec = dist(responder.x, responder.y, turret.x, turret.y) / speed;
    const until = nowSec + DETOURS * waySec + SIEGE_SEC;
    ai.siegePromises.set(callerId, { heroId: responder.id, lane: turret.lane, until });
  }
  if (!reply.accepted || !asksForHelp(intent)) return;
  const until = nowSec + Math.max(SHORTEST_PROMISE_SEC, DETOURS * etaSec);
  const reach = PROMISED_REACH[intent] ?? AT_CALL;
  ai.pingPromises.set(callerId, { heroId: responder.id, intent, x, y, reach, hasCome: false, until });
}

const TOO_LATE_SEC = 16;
/** With the base or the middle turret in danger, nobody goes to help who needs longer than this. */
const TOO_LONG_AWAY_SEC = 9;

type Reply = Pick<PingResponse, 'accepted' | 'reasonZh'>;

function chooseReply(intent: HumanPingIntent, isMidFirst: boolean, fallsBack: boolean): Reply {
  if (intent === 'retreat' && !fallsBack) return { accepted: true, reasonZh: PING_ANSWERS.careful };
  if (intent === 'retreat') return { accepted: true, reasonZh: PING_ANSWERS.backingOff };
  if (isMidFirst) return { accepted: false, reasonZh: PING_ANSWERS.midFirst };
  if (intent === 'missing') return { accepted: true, reasonZh: PING_ANSWERS.careful };
  return { accepted: true, reasonZh: PING_ANSWERS.coming };
}

/** Whoever answers a warning does not come. */
function asksForHelp(intent: HumanPingIntent): boolean {
  return intent !== 'retreat' && intent !== 'missing';
}

/** How long a bot that is too late for a monster attacks a turret instead. */
const SIEGE_SEC = 25;

const REPLY_OF_LANE = {
  top: { accepted: false, reasonZh: PING_ANSWERS.takingTop },
  bot: { accepted: false, reasonZh: PING_ANSWERS.takingBot },
} as const;

/** An enemy turret on the other side of the map from an epic monster. */
function findTurretInExchange({ allStructures }: BotWorld, team: PlayTeam, intent: HumanPingIntent) {
  const lane = EXCHANGE_LANES[intent];
  const turret = allStructures.find(
    (unit) => unit.alive && unit.selectable && unit.team !== team && unit.turretData?.lane === lane,
  );
  return lane && turret ? { lane, x: turret.x, y: turret.y, reply: REPLY_OF_LANE[lane] } : undefined;
}

const EXCHANGE_LANES: Readonly<Partial<Record<HumanPingIntent, keyof typeof REPLY_OF_LANE>>> = {
  objective_dragon: 'top',
  objective_baron: 'bot',
  objective_herald: 'bot',
};

/**
 * How close to the position a bot comes after promising help. At pits and turrets, the commander decides
 * about the last part.
 */
const PROMISED_REACH: Readonly<Partial<Record<HumanPingIntent, number>>> = {
  objective_dragon: 1200,
  objective_baron: 1200,
  objective_herald: 1200,
  siege: 1500,
};
const AT_CALL = 480;
const SHORTEST_PROMISE_SEC = 8;

/** The nearest bot, but not one that plays the caller's own hero, nor one that cannot come if help is needed. */
function findResponder(
  world: BotWorld,
  team: PlayTeam,
  intent: HumanPingIntent,
  place: Vec2,
  callerId: number,
): Unit | undefined {
  const { ai, getUnit, timeSec } = world;
  const isHelpNeeded = asksForHelp(intent);
  if (isHelpNeeded && !staysInRing(world, place.x, place.y)) return undefined;
  let nearest: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const seat of ai.seatList) {
    if (seat.team !== team || seat.controller === 'HUMAN' || seat.unitId === callerId) continue;
    const hero = getUnit(seat.unitId);
    if (!hero?.alive) continue;
    if (isHelpNeeded) {
      const promise = findPromise(ai.pingPromises, hero.id, timeSec);
      const order = ai.commanders[team].getAssignment(hero.id)?.order;
      if (promise && promise !== ai.pingPromises.get(callerId)) continue;
      if (isGoingHome(seat, hero) || isNeededAtBase(order, hero, place)) continue;
    }
    const distance = dist(hero.x, hero.y, place.x, place.y);
    if (distance >= least) continue;
    nearest = hero;
    least = distance;
  }
  return nearest;
}

function isGoingHome({ retreating, recallReposition }: BotSeat, { channelState }: Unit): boolean {
  return retreating || recallReposition !== null || channelState?.kind === 'recall';
}

/** Whether a defender of the base would be away from it for too long. */
export function isNeededAtBase(order: MacroOrder | undefined, hero: Unit, place: Vec2): boolean {
  return order === 'DEFEND_BASE' && !isWithin(hero, place, TOO_LONG_AWAY_SEC * hero.stats.ms);
}

/** Removes and returns the replies for one team, or for both. */
export function consumeTeamPingResponses(
  { pendingPingResponses }: BotAgent,
  team?: PlayTeam,
): PingResponse[] {
  const all = pendingPingResponses.splice(0);
  if (!team) return all;
  pendingPingResponses.push(...all.filter((reply) => reply.team !== team));
  return all.filter((reply) => reply.team === team);
}
