import type { BotAgent } from '#core/bots/agent/bot-agent';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld } from '#core/bots/agent/bot-world';
import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import type { HumanPingIntent } from '#core/bots/awareness/team/team-notes';
import {
  findPersonSeat,
  HumanActivityCommandTypes,
  recordHumanActivity,
} from '#core/bots/people/human-takeover';
import { emitHumanPingResponse } from '#core/bots/people/ping-replies';
import { RETREAT_CALL_RANGE, SIGNAL_SEC } from '#core/bots/people/pings';
import { isWithin } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { PingKind, type UnitCommand } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

type PingCommand = Extract<UnitCommand, { type: 'Ping' }>;

/**
 * Stores a ping for the player's team and replies to it. All other orders only show that the player is
 * active.
 */
export function onHumanCommand(
  agent: BotAgent,
  playerId: string,
  command: UnitCommand,
  nowSec: number,
  world: BotWorld,
): void {
  const seat = findPersonSeat(agent, playerId);
  if (!seat) return;
  if (command.type === 'Ping') hearPing(agent, seat, command, nowSec, world);
  if (!HumanActivityCommandTypes.has(command.type)) return;
  if (command.type !== 'Activity') seat.configuringDoctrine = false;
  recordHumanActivity(agent, playerId, nowSec, world);
}

const OBJECTIVE_INTENTS: ReadonlySet<HumanPingIntent> = new Set([
  'objective_dragon',
  'objective_baron',
  'objective_herald',
]);
const OBJECTIVE_NOTE_SEC = 16;
const NOTE_SEC = 10;
const NO_DIVE_SEC = 6;
const REPLY_PAUSE_SEC = 8;

function hearPing(
  agent: BotAgent,
  { team, unitId }: BotSeat,
  { pingType, x, y, targetId = 0 }: PingCommand,
  nowSec: number,
  world: BotWorld,
): void {
  const intent = classifyHumanPingIntent(pingType, x, y, targetId, team, nowSec, world);
  agent.tacticalMaps[team].blackboard.humanPing = {
    pingType,
    intent,
    x,
    y,
    targetId,
    issuerUnitId: unitId,
    createdAt: nowSec,
    expiresAt: nowSec + (OBJECTIVE_INTENTS.has(intent) ? OBJECTIVE_NOTE_SEC : NOTE_SEC),
  };

  const isWarning = pingType === PingKind.danger || pingType === PingKind.retreat;
  if (isWarning || pingType === PingKind.rally) {
    const signalType = isWarning ? PingKind.retreat : PingKind.rally;
    agent.teamSignals[team] = { pingType: signalType, x, y, until: nowSec + SIGNAL_SEC };
  }
  if (isWarning) {
    agent.retreatDiveSuppressUntil[team] = nowSec + NO_DIVE_SEC;
    callOffHelp(agent, team, { x, y });
  }
  if (nowSec - agent.lastPingReplyAt[team] >= REPLY_PAUSE_SEC) {
    emitHumanPingResponse(world, team, intent, x, y, nowSec);
  }
}

/** Whoever has promised to come to the place of a warning is no longer wanted there; elsewhere he is. */
function callOffHelp({ pingPromises, seatList }: BotAgent, team: PlayTeam, warned: Vec2): void {
  for (const { team: callersTeam, unitId } of seatList) {
    const promise = callersTeam === team ? pingPromises.get(unitId) : undefined;
    if (promise && isWithin(promise, warned, RETREAT_CALL_RANGE)) pingPromises.delete(unitId);
  }
}

// ---------------------------------------------------------------- meaning of pings

const PIT_RADIUS = 1450;
const BUFF_RADIUS = 950;
const HERO_RADIUS = 720;
const STRUCTURE_RADIUS = 850;
/** From this long before its first spawn, the pit belongs to the baron; earlier to the herald. */
const BARON_AHEAD_SEC = 35;

/** Interprets a ping by its type, position and target. */
export function classifyHumanPingIntent(
  pingType: number,
  x: number,
  y: number,
  targetId: number,
  team: PlayTeam,
  nowSec: number,
  world: World,
): HumanPingIntent {
  if (pingType === PingKind.danger || pingType === PingKind.retreat) return 'retreat';
  if (pingType === PingKind.missing) return 'missing';
  if (pingType === PingKind.assist) return 'assist';

  const point = { x, y };
  const { map, mode } = world;
  if (isAtPit(world, 'dragon', point)) return 'objective_dragon';
  if (isAtPit(world, 'baron', point)) {
    return nowSec >= mode.baronFirstSpawnSec - BARON_AHEAD_SEC ? 'objective_baron' : 'objective_herald';
  }
  const isBuff = ({ campType }: MapCampSite) => campType === 'red' || campType === 'blue';
  if (map.camps.some((camp) => isBuff(camp) && isWithin(camp.pos, point, BUFF_RADIUS))) return 'buff_raid';

  const target = targetId === 0 ? undefined : world.getUnit(targetId);
  const intent = target && attackIntent(target, team);
  if (intent) return intent;
  for (const unit of world.units) {
    const near = attackIntent(unit, team);
    if (!near || !isWithin(unit, point, near === 'siege' ? STRUCTURE_RADIUS : HERO_RADIUS)) continue;
    if (near === 'siege' || world.isUnitVisibleToTeam(team, unit)) return near;
  }
  return 'assist';
}

/** In the shrinking ring, bots do not fight for epic monsters, so a ping at a pit asks for help like any other. */
function isAtPit(world: World, objective: 'dragon' | 'baron', point: Vec2): boolean {
  const centre = world.royaleZone ? undefined : getObjectivePitCenter(world, objective);
  return centre !== undefined && isWithin(centre, point, PIT_RADIUS);
}

/** What to do with a marked enemy; undefined for units that a team would not attack. */
function attackIntent(unit: Unit, team: PlayTeam): 'focus_hero' | 'siege' | undefined {
  if (!unit.alive || unit.team === team) return undefined;
  switch (unit.kind) {
    case 'hero':
      return 'focus_hero';
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return 'siege';
    default:
      return undefined;
  }
}
