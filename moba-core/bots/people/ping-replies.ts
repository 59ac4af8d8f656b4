import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import type { HumanPingIntent } from '#core/bots/awareness/team/team-notes';
import { findReservation } from '#core/bots/jungle/buff-handoff';
import { PING_ANSWERS } from '#core/bots/people/ping-answers';
import {
  DETOURS,
  findPromise,
  type PingPromise,
  type PingResponse,
  RETREAT_CALL_RANGE,
} from '#core/bots/people/pings';
import { dist, isWithin } from '#core/kernel/geometry';
import { lanesOf } from '#core/map/map-layouts';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Maximum number of replies not yet fetched by a host; older ones are dropped. */
const KEPT_REPLIES = 24;
const LEAST_SPEED = 300;
const USUAL_SPEED = 360;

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
  const threatenedMid = tactical.getWave('mid').unattendedTowerThreat
    ? PING_ANSWERS[lanesOf(world.map).length === 1 ? 'waveFirst' : 'midFirst']
    : undefined;
  const isDefending = ai.commanders[team].getTask(responder.id)?.order === 'DEFEND_BASE';
  const isThere = isWithin(responder, { x, y }, RETREAT_CALL_RANGE);
  const isReserved = intent === 'buff_raid' && findReservation(tactical, nowSec)?.createdAt === nowSec;
  const turret = etaSec > TOO_LATE_SEC ? findTurretInExchange(world, team, intent) : undefined;
  const isInRing = staysInRing(world, x, y);
  const circumstances = { isInRing, threatenedMid, isDefending, isThere, isReserved };
  const reply = turret?.reply ?? chooseReply(intent, etaSec, circumstances);
  ai.lastPingReplyAt[team] = nowSec;
  say(world, team, responder, { intent, ...reply, etaSec, createdAt: nowSec });

  if (turret) {
    const waySec = dist(responder.x, responder.y, turret.x, turret.y) / speed;
    const until = nowSec + DETOURS * waySec + SIEGE_SEC;
    ai.siegePromises.set(callerId, { heroId: responder.id, lane: turret.lane, until });
  }
  const reach = PROMISED_REACH[intent];
  if (!reply.accepted || reach === undefined || isReserved) return;
  const until = nowSec + Math.max(SHORTEST_PROMISE_SEC, DETOURS * etaSec);
  const earlier = findPromise(ai.pingPromises, responder.id, nowSec);
  if (earlier) earlier.until = nowSec;
  ai.pingPromises.set(callerId, { heroId: responder.id, intent, x, y, reach, hasCome: false, until });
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

type Reply = Omit<PingResponse, 'team' | 'responderId' | 'responderName'>;

function say({ ai }: BotWorld, team: PlayTeam, { id, name }: Unit, reply: Reply): void {
  ai.pendingPingResponses.push({ team, responderId: id, responderName: name, ...reply });
  if (ai.pendingPingResponses.length > KEPT_REPLIES) ai.pendingPingResponses.shift();
}

const EXCUSES = {
  too_strong: PING_ANSWERS.tooStrong,
  base: PING_ANSWERS.baseFirst,
  ring: PING_ANSWERS.outsideRing,
} as const;

/** Tells a player that the bot cannot come after all. */
export function takeBackPromise(
  world: BotWorld,
  team: PlayTeam,
  promise: PingPromise,
  excuse: keyof typeof EXCUSES,
): void {
  const { timeSec: createdAt } = world;
  promise.until = createdAt;
  const hero = world.getUnit(promise.heroId);
  const reply = { intent: promise.intent, accepted: false, etaSec: 0, reasonZh: EXCUSES[excuse], createdAt };
  if (hero) say(world, team, hero, reply);
}

/**
 * How close to the position a bot comes after promising help. At pits and turrets, the commander decides
 * about the last part.
 */
const PROMISED_REACH: Readonly<Partial<Record<HumanPingIntent, number>>> = {
  assist: 480,
  focus_hero: 480,
  buff_raid: 480,
  objective_dragon: 1200,
  objective_baron: 1200,
  objective_herald: 1200,
  siege: 1500,
};
const SHORTEST_PROMISE_SEC = 8;

/**
 * The nearest bot, but not one that plays the caller's own hero. Those on their way home, or to another player
 * elsewhere, do not promise anything.
 */
function findResponder(
  { ai, getUnit, timeSec }: BotWorld,
  team: PlayTeam,
  intent: HumanPingIntent,
  place: Vec2,
  callerId: number,
): Unit | undefined {
  let nearest: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const seat of ai.seatList) {
    if (seat.team !== team || seat.controller === 'HUMAN' || seat.unitId === callerId) continue;
    const hero = getUnit(seat.unitId);
    if (!hero?.alive) continue;
    if (PROMISED_REACH[intent] !== undefined) {
      const promise = findPromise(ai.pingPromises, hero.id, timeSec);
      const isHis = promise === undefined || promise === ai.pingPromises.get(callerId);
      if (isGoingHome(seat, hero) || !(isHis || isWithin(promise, place, SAME_CALL_RANGE))) continue;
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

/** Two players who ping places this close to each other want the same help. */
const SAME_CALL_RANGE = 1500;

/** What a bot's answer depends on, besides its way. */
interface Circumstances {
  /** Bots never leave the shrinking ring. */
  isInRing: boolean;
  threatenedMid: string | undefined;
  isDefending: boolean;
  /** Whether the bot is near the pinged place. */
  isThere: boolean;
  /** Whether the player wants a buff for himself. */
  isReserved: boolean;
}

const TOO_LATE_SEC = 16;
/** A bot with another important task does not promise help that would take longer than this. */
export const TOO_LONG_AWAY_SEC = 9;

function chooseReply(
  intent: HumanPingIntent,
  etaSec: number,
  { isInRing, threatenedMid, isDefending, isThere, isReserved }: Circumstances,
): Pick<PingResponse, 'accepted' | 'reasonZh'> {
  if (intent === 'retreat' && isThere) return { accepted: true, reasonZh: PING_ANSWERS.backingOff };
  if (intent === 'retreat' || intent === 'missing') return { accepted: true, reasonZh: PING_ANSWERS.careful };
  if (isReserved) return { accepted: true, reasonZh: PING_ANSWERS.buffIsYours };
  if (!isInRing) return { accepted: false, reasonZh: PING_ANSWERS.outsideRing };
  if (etaSec > TOO_LATE_SEC) return { accepted: false, reasonZh: PING_ANSWERS.tooFar };
  if (isDefending && etaSec > TOO_LONG_AWAY_SEC) return { accepted: false, reasonZh: PING_ANSWERS.baseFirst };
  if (threatenedMid && etaSec > TOO_LONG_AWAY_SEC) return { accepted: false, reasonZh: threatenedMid };
  return { accepted: true, reasonZh: PING_ANSWERS.coming };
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
