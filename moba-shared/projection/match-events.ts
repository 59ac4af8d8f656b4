/*
 * Turns match events from the simulation into network records, keeping from a receiver what its
 * team cannot see. Control runs from convertCoreEvents through the switch in convert, where the
 * sight checks are made, to small builders that fill in the wire fields; deaths and objectives do
 * their own checks, because parts of them are sent even when unseen. Units are looked up at
 * conversion time, not when the event happened, so the builders have fallbacks for units that are
 * gone. The state changed here is the counter in the source, which numbers the records across
 * calls.
 */
import { encodeObjectiveEvidence } from '#core/match-facts/objective-evidence';
import type { Team, Vec2 } from '#core/model/basics';
import type {
  CastEvent,
  KillEvent,
  MatchEvent,
  MissileHitEvent,
  MissileSpawnEvent,
  ObjectiveKillEvent,
  ProjectileAppearEvent,
  WardDestroyEvent,
} from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { FIRST_SPELL_SLOT, SkillSlotIndex } from '#core/model/unit-command';
import {
  damageEventToWireEvents,
  healEventToWire,
  shieldBreakEventToWire,
  shieldGainEventToWire,
} from '#shared/projection/combat-events';
import type { HeroTemplateTable } from '#shared/projection/unit-entity';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { lethalSkillSlotKillFlags } from '#shared/wire/event-flags';
import {
  INHIBITOR_TIER,
  type WireCastEvent,
  type WireEvent,
  type WireEventRecord,
} from '#shared/wire/event-record';
import { castWireId } from '#shared/wire/id-tables';
import { missileKindWireId } from '#shared/wire/template-ids';
import {
  KillFlags,
  MissileHitReason,
  ObjectiveKind,
  RecallPhase,
  WardDestroyReason,
  WireEventType,
  WireWardKind,
} from '#shared/wire/wire-enums';
import { sideToWire, teamToWire } from '#shared/wire/wire-teams';

/** The receiver of the events, who is only told what the team can see. */
export interface EventViewer {
  /**
   * With 'all', sees, seesPoint and isOwn accept everything; otherwise the value is compared
   * directly with the team of an event or unit.
   */
  view: FogViewMode;
  /** Ids of the units in the same frame. */
  visibleIds: ReadonlySet<number>;
  /**
   * Called when view is a team. With 'all' the helpers answer first, so EVERYWHERE merely needs a
   * stub.
   */
  isPointVisible(x: number, y: number): boolean;
  /** Only deaths out of sight are kept from this receiver. */
  hearsAll?: boolean;
}

/** Sees the whole map. */
const EVERYWHERE: EventViewer = { view: 'all', visibleIds: new Set(), isPointVisible: () => true };

/** The host's data used for converting events. */
export interface EventSource {
  /**
   * May return undefined for a unit that is gone. Code using the result must keep a fallback, or
   * one late event would stop the conversion of the whole frame.
   */
  getUnit(id: number): Unit | undefined;
  readonly heroTemplates: HeroTemplateTable;
  /** Number of the next network event, starting at 1. */
  nextEventSeq: number;
}

/**
 * Converts a frame's match events for the network, in the same order. Some become two events, many none.
 */
export function convertCoreEvents(
  events: readonly MatchEvent[],
  viewer: EventViewer,
  source: EventSource,
): WireEventRecord[] {
  const records: WireEventRecord[] = [];
  for (const matchEvent of events) {
    // Such a host reports the end of the match apart.
    if (viewer.hearsAll && matchEvent.type === 'GameOver') continue;
    const isDeath = matchEvent.type === 'Kill' || matchEvent.type === 'ObjectiveKill';
    // A receiver that hears everything gets other events as if it saw the whole map, while deaths
    // are still checked against its real view, so a kill in the fog keeps its position hidden.
    const converted = convert(matchEvent, viewer.hearsAll && !isDeath ? EVERYWHERE : viewer, source);
    if (!converted) continue;
    // An empty array passes the check above and simply adds no record.
    for (const event of Array.isArray(converted) ? converted : [converted]) {
      // The number is taken here, after filtering, so dropped events leave no gaps. With the
      // counter at 5, a kill with assists becomes 5 and 6, both with the same tick.
      records.push({ eventSeq: source.nextEventSeq++, tick: matchEvent.tick, event });
    }
  }
  return records;
}

type Converted = WireEvent | WireEvent[] | undefined;

function convert(event: MatchEvent, viewer: EventViewer, source: EventSource): Converted {
  switch (event.type) {
    case 'Damage':
      return sees(viewer, event.targetId) || sees(viewer, event.sourceId)
        ? damageEventToWireEvents(event)
        : undefined;
    case 'Heal':
      return sees(viewer, event.targetId) ? healEventToWire(event) : undefined;
    case 'ShieldGain':
      return sees(viewer, event.targetId) ? shieldGainEventToWire(event) : undefined;
    case 'ShieldBreak':
      return sees(viewer, event.unitId) ? shieldBreakEventToWire(event) : undefined;
    case 'Kill':
      return convertKill(event, viewer, source);
    case 'Cast':
      return sees(viewer, event.casterId) ? castToWire(event, source) : undefined;
    case 'MissileSpawn': {
      // A turret's shot at a visible unit is reported even when the turret stands in the fog;
      // otherwise the target would be hit by something its team was never told about.
      const aimsFromTower =
        source.getUnit(event.ownerId)?.kind === 'turret' &&
        (event.targetId ?? 0) > 0 &&
        sees(viewer, event.targetId);
      const isSeen = isOwn(viewer, event.team) || seesPoint(viewer, event.x, event.y) || aimsFromTower;
      return isSeen ? missileToWire(event, source) : undefined;
    }
    case 'ProjectileAppear': {
      // The event is meant for one team, so a view that differs from viewerTeam gets nothing, even
      // if the point is visible.
      if (event.viewerTeam !== viewer.view || !seesPoint(viewer, event.x, event.y)) return undefined;
      const spawn = missileToWire(event, source);
      const { targetId, ...rest } = spawn;
      // The missile itself is visible here, but its owner and target may not be. A hidden owner
      // becomes 0, and a hidden target is left out of the object altogether.
      const known = { ...rest, ownerId: sees(viewer, event.ownerId) ? event.ownerId : 0 };
      return sees(viewer, targetId) ? { ...known, targetId } : known;
    }
    case 'MissileHit': {
      // Every missile's end is reported, because its flight may have been.
      const isKnown = !event.targetId || sees(viewer, event.targetId) || seesPoint(viewer, event.x, event.y);
      // With a target, the end is passed on if that target or the end point is visible; without a
      // target it passes unchecked.
      return isKnown ? missileHitToWire(event) : undefined;
    }
    case 'ObjectiveKill':
      return objectiveKillToWire(event, viewer, source);
    case 'TowerDestroy':
      return structureFallToWire(event.turretId, event.team, event.killerId, source);
    case 'InhibitorDestroy':
      return structureFallToWire(event.inhibitorId, event.team, null, source);
    case 'Gold': {
      const unit = source.getUnit(event.unitId);
      // Income is private to a team: being able to see an enemy is not enough, so isOwn is asked
      // instead of sees.
      if (unit && !isOwn(viewer, unit.team)) return undefined;
      const amount = Math.round(event.amount);
      return { type: WireEventType.Gold, entityId: event.unitId, amount, reason: 0, ...placeOf(unit) };
    }
    case 'LevelUp':
      if (!sees(viewer, event.unitId)) return undefined;
      return { type: WireEventType.LevelUp, entityId: event.unitId, level: event.level };
    case 'WardPlace': {
      const { wardId, ownerId, team, x, y } = event;
      if (!isOwn(viewer, team) && !seesPoint(viewer, x, y)) return undefined;
      const wardKind = WARD_KINDS[event.wardKind];
      return { type: WireEventType.WardPlace, wardId, ownerId, wardKind, team: sideToWire(team), x, y };
    }
    case 'WardDestroy': {
      const ward = source.getUnit(event.wardId);
      // A ward that can no longer be looked up is reported too, with position 0/0 from placeOf.
      // Seeing the killer is enough, even if the ward itself was never visible.
      const isKnown =
        !ward || isOwn(viewer, ward.team) || sees(viewer, event.wardId) || sees(viewer, event.killerId);
      return isKnown ? wardFallToWire(event, ward) : undefined;
    }
    case 'Recall': {
      const { unitId, state } = event;
      if (!sees(viewer, unitId)) return undefined;
      const place = placeOf(source.getUnit(unitId));
      return { type: WireEventType.Recall, entityId: unitId, phase: RECALL_PHASES[state], ...place };
    }
    case 'Ping': {
      if (!isOwn(viewer, event.team)) return undefined;
      const { senderId, pingType, x, y, targetId = 0 } = event;
      return { type: WireEventType.Ping, senderId, pingType, flags: 0, x, y, targetId };
    }
    case 'Emote':
      if (!isOwn(viewer, event.team) && !sees(viewer, event.senderId)) return undefined;
      // Keeps the id within one byte: 255 stays 255, 256 becomes 0.
      return { type: WireEventType.Emote, senderId: event.senderId, emoteId: event.emoteId & 255 };
    case 'GameOver': {
      // Tenths of a second: 1834.56 s is sent as 18346.
      const durationDeci = Math.round(event.timeSec * 10);
      return { type: WireEventType.GameOver, winner: sideToWire(event.winner), reason: 0, durationDeci };
    }
    // Event types without a case above produce no record.
    default:
      return undefined;
  }
}

/**
 * This table and the next three are indexed directly with the event's string, without a fallback,
 * so a new string in the core model needs an entry here.
 */
const WARD_KINDS = {
  stealth: WireWardKind.Stealth,
  control: WireWardKind.Control,
  farsight: WireWardKind.Farsight,
};
const WARD_FALLS = {
  killed: WardDestroyReason.Killed,
  replaced: WardDestroyReason.Replaced,
  expired: WardDestroyReason.Expired,
};
const MISSILE_ENDS = {
  hit: MissileHitReason.Hit,
  pierced: MissileHitReason.Pierced,
  blocked: MissileHitReason.Blocked,
  expired: MissileHitReason.Expired,
};
const RECALL_PHASES = {
  start: RecallPhase.Start,
  complete: RecallPhase.Complete,
  interrupted: RecallPhase.Cancel,
};

/**
 * For a team, null, undefined and 0 all mean "no unit" and are never seen. With 'all' even a
 * missing id passes, so callers must still handle null afterwards.
 */
function sees({ view, visibleIds }: EventViewer, id: number | null | undefined): boolean {
  return view === 'all' || (!!id && visibleIds.has(id));
}

function seesPoint(viewer: EventViewer, x: number, y: number): boolean {
  return viewer.view === 'all' || viewer.isPointVisible(x, y);
}

/**
 * Depends on the team alone, not on sight. A full view counts as belonging to both sides.
 */
function isOwn({ view }: EventViewer, team: Team): boolean {
  return view === 'all' || team === view;
}

/** Position reported for things that no longer exist or must stay hidden. */
const NOWHERE: Readonly<Vec2> = { x: 0, y: 0 };

/**
 * Returns a fresh object with x and y alone, because callers spread it into events; spreading the
 * unit itself would send all its fields.
 */
function placeOf(unit: Unit | undefined): Vec2 {
  const { x, y } = unit ?? NOWHERE;
  return { x, y };
}

// ---------------------------------------------------------------- kills

/**
 * All teams are informed about a hero's death, but not of anything that would reveal its position if it was
 * not visible.
 */
function convertKill(kill: KillEvent, viewer: EventViewer, source: EventSource): Converted {
  const { victimId, assisterIds, isExecuted } = kill;
  const victim = source.getUnit(victimId);
  const killer = kill.killerId === null ? undefined : source.getUnit(kill.killerId);
  // A hero's death gets past this line for everyone. For other victims, or one that can no longer
  // be looked up, the victim or the killer must be visible.
  if (victim?.kind !== 'hero' && !sees(viewer, victimId) && !sees(viewer, kill.killerId)) {
    return undefined;
  }
  // A team always knows where its own members died, so its own victim does not count as hidden
  // even if missing from visibleIds.
  const isHidden = !sees(viewer, victimId) && victim?.team !== viewer.view;
  // The killer is withheld just for executions out of sight. In an ordinary hidden kill the
  // killer's id is still sent.
  const isKillerHidden = isHidden && isExecuted;
  const killerId = isKillerHidden ? 0 : (kill.killerId ?? 0);
  const flags =
    (kill.isFirstBlood ? KillFlags.FIRST_BLOOD : 0) |
    (kill.isShutdown ? KillFlags.SHUTDOWN : 0) |
    (isExecuted ? KillFlags.EXECUTED : 0) |
    (isHidden ? KillFlags.VICTIM_HIDDEN : 0) |
    (isKillerHidden ? KillFlags.KILLER_WITHHELD : 0) |
    lethalSkillSlotKillFlags(
      kill,
      viewer.view === 'all' && victim?.kind === 'hero' && killer?.kind === 'hero',
    );
  // An enemy hero killed in the fog by unit 7, without execution, gives killerId 7, position 0/0
  // and the VICTIM_HIDDEN flag. A multiKill or streak of 0 is raised to 1, so a streak of 0 on the
  // wire means that the killer was withheld.
  const death: WireEvent = {
    type: WireEventType.Kill,
    victimId,
    killerId,
    multiKill: kill.multiKill || 1,
    streak: isKillerHidden ? 0 : killer?.killStreak || 1,
    flags,
    ...placeOf(isHidden ? undefined : victim),
  };
  // Assists would tell who was near a hidden victim, so they are dropped with its position.
  // Otherwise the assist record comes directly after its kill.
  if (isHidden || assisterIds.length === 0) return death;
  return [death, { type: WireEventType.Assist, victimId, killerId, assistIds: assisterIds }];
}

const OBJECTIVE_KINDS = {
  dragon: ObjectiveKind.Dragon,
  elder_dragon: ObjectiveKind.ElderDragon,
  pioneer: ObjectiveKind.Herald,
  baron: ObjectiveKind.Baron,
  crab: ObjectiveKind.Crab,
};

function objectiveKillToWire(kill: ObjectiveKillEvent, viewer: EventViewer, source: EventSource): Converted {
  const { killerId, killerTeam, objectiveType } = kill;
  const killer = killerId === null ? undefined : source.getUnit(killerId);
  // The killer's position is tested as well, but not for a receiver with hearsAll, which must have
  // the killer among its visible ids or on its team.
  const isSeen =
    sees(viewer, killerId) ||
    killerTeam === viewer.view ||
    (!viewer.hearsAll && killer !== undefined && viewer.isPointVisible(killer.x, killer.y));
  // An unseen crab kill stays secret. The other objectives are announced regardless, with killer
  // and position set to 0 below.
  if (!isSeen && objectiveType === 'crab') return undefined;
  const place = kill.objectivePosition ?? placeOf(killer);
  // The objective's own position is preferred to the killer's, who may have struck from a
  // distance. The evidence in subKind goes to full views alone; a team gets 0.
  return {
    type: WireEventType.ObjectiveKill,
    objectiveKind: OBJECTIVE_KINDS[objectiveType],
    team: teamToWire(killerTeam),
    killerId: isSeen ? (killerId ?? 0) : 0,
    subKind: viewer.view === 'all' ? encodeObjectiveEvidence(kill.objectiveEvidence) : 0,
    x: isSeen ? place.x : 0,
    y: isSeen ? place.y : 0,
  };
}

/**
 * Lane 'nexus' shares number 1 with mid, so the receiver can tell such turrets apart by their tier
 * alone.
 */
const LANES = { top: 0, mid: 1, bot: 2, nexus: 1 };
const TURRET_TIERS = { T1: 1, T2: 2, T3: 3, nexus: 5 };
/** Position reported for structures that no longer exist. */
const MAP_CENTRE = { x: 7435, y: 7435 };

function structureFallToWire(
  towerId: number,
  team: Team,
  killerId: number | null,
  source: EventSource,
): WireEvent {
  // Fallen structures are announced without any sight check. Inhibitors travel as TowerDestroy
  // too, marked by INHIBITOR_TIER. One that cannot be looked up is sent as lane 1, tier 1 at the
  // map's centre.
  const structure = source.getUnit(towerId);
  const { turretData, inhibitorData } = structure ?? {};
  const { x, y } = structure ?? MAP_CENTRE;
  return {
    type: WireEventType.TowerDestroy,
    towerId,
    team: sideToWire(team),
    killerId: killerId ?? 0,
    lane: LANES[turretData?.lane ?? inhibitorData?.lane ?? 'mid'],
    tier: inhibitorData ? INHIBITOR_TIER : TURRET_TIERS[turretData?.tier ?? 'T1'],
    x,
    y,
  };
}

function wardFallToWire({ wardId, killerId, reason, goldAwarded }: WardDestroyEvent, ward?: Unit): WireEvent {
  return {
    type: WireEventType.WardDestroy,
    wardId,
    killerId: killerId ?? 0,
    reason: WARD_FALLS[reason],
    gold: goldAwarded,
    ...placeOf(ward),
  };
}

// ---------------------------------------------------------------- casts and missiles

/** For closer target points, the direction cannot be calculated. */
const AIM_DISTANCE = 25;

function castToWire(cast: CastEvent, source: EventSource): WireCastEvent {
  const caster = source.getUnit(cast.casterId);
  // Slots arrive as a number or as a name; the comparison with FIRST_SPELL_SLOT below needs the
  // number.
  const slot = typeof cast.slot === 'number' ? cast.slot : SkillSlotIndex[cast.slot];
  // Without a target point the caster's own position is used, which makes aimOf return the
  // caster's facing.
  const { x = caster?.x ?? 0, y = caster?.y ?? 0 } = cast;
  // Below FIRST_SPELL_SLOT the id is just slot + 1, so slot 0 sends 1 and the receiver needs the
  // caster to know which skill it is. Later slots send an id from the shared table.
  return {
    type: WireEventType.Cast,
    casterId: cast.casterId,
    skillId: slot < FIRST_SPELL_SLOT ? slot + 1 : castWireId(cast.skillId),
    slot,
    x,
    y,
    angle: Number.isFinite(cast.angle) ? cast.angle! : aimOf(caster, x, y),
  };
}

/**
 * Compares squares to avoid a root. A point 30 units to the right gives 900 > 625 and the angle 0;
 * an offset of 20/10 gives 500, so the facing is used.
 */
function aimOf(caster: Unit | undefined, x: number, y: number): number {
  if (!caster) return 0;
  const dx = x - caster.x;
  const dy = y - caster.y;
  return dx * dx + dy * dy > AIM_DISTANCE * AIM_DISTANCE ? Math.atan2(dy, dx) : caster.facing;
}

/**
 * These three ids cannot collide with encoded skill missiles, whose size bits make them at least
 * 2048.
 */
const VFX_TURRET = 1;
const VFX_MINION = 2;
const VFX_BASIC_ATTACK = 3;
/**
 * Lower bound for the reported speed, so a missile spawned without velocity is sent with 300
 * instead of 0.
 */
const SLOWEST_MISSILE = 300;

/**
 * Direction and speed are both derived from the velocity: 1200/500 gives a speed of 1300 and an
 * angle of about 0.39. Without a positive targetId the spread adds nothing, so the field is absent
 * rather than 0.
 */
function missileToWire(missile: MissileSpawnEvent | ProjectileAppearEvent, source: EventSource) {
  const { missileId, ownerId, x, y, vx, vy, targetId } = missile;
  const owner = source.getUnit(ownerId);
  return {
    type: WireEventType.MissileSpawn,
    missileId,
    ownerId,
    vfxId: missileVfxId(missile, owner, source.heroTemplates),
    x,
    y,
    angle: Math.atan2(vy, vx),
    speed: Math.max(SLOWEST_MISSILE, Math.round(Math.sqrt(vx * vx + vy * vy))),
    maxRange: Math.round(missile.maxDist ?? (owner?.kind === 'turret' ? 1150 : 1400)),
    ...(targetId && targetId > 0 && { targetId }),
  };
}

/**
 * The owner's kind is checked before the key, so turret and minion shots keep their look whatever
 * their key says. Any key containing 'aa' counts as a basic attack.
 */
function missileVfxId(
  { key, radius }: MissileSpawnEvent | ProjectileAppearEvent,
  owner: Unit | undefined,
  heroTemplates: HeroTemplateTable,
): number {
  if (owner?.kind === 'turret') return VFX_TURRET;
  if (owner?.kind === 'minion') return VFX_MINION;
  if (key.includes('aa')) return VFX_BASIC_ATTACK;
  return encodeSkillMissileVfxId(heroTemplates.indexOf(owner?.heroId), key, radius);
}

/** Low byte: template + 10; bits 8-10: style; above: radius in steps of 8 units. */
export function encodeSkillMissileVfxId(heroTemplate: number, key: string, radius = 48): number {
  // Five bits are left for the size, hence the limit of 31, reached at a radius of about 248.
  // Small radii are raised to 1.
  const size = Math.min(31, Math.max(1, Math.round(radius / 8)));
  // Template 4 with style 2 and radius 48 gives 14 + 512 + 12288 = 12814. The largest result is
  // 65535, so the value fits in 16 bits.
  return ((10 + heroTemplate) & 255) | ((missileKindWireId(key) & 7) << 8) | (size << 11);
}

function missileHitToWire({ missileId, targetId, reason, x, y }: MissileHitEvent): WireEvent {
  return {
    type: WireEventType.MissileHit,
    missileId,
    targetId: targetId ?? 0,
    reason: MISSILE_ENDS[reason],
    x,
    y,
  };
}
