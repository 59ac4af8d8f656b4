import type { WireEntity } from '#shared/wire/entity-record';
import type { WireEvent, WireKillEvent, WireObjectiveKillEvent } from '#shared/wire/event-record';
import { EntityKind, KillFlags, ObjectiveKind, WireEventType, type WireTeam } from '#shared/wire/wire-enums';

/** What a team may know at one moment of a recording with both teams' data. */
export interface TeamSight {
  viewerTeam: WireTeam;
  visible: ReadonlySet<number>;
  /** All entities, including hidden ones. */
  entities: ReadonlyMap<number, WireEntity>;
  isPointVisible: (x: number, y: number) => boolean;
}

/**
 * Ids visible to a team according to its fog: its own units, all structures, and units in visible cells.
 */
export function visibleByFog(
  viewerTeam: WireTeam,
  entities: ReadonlyMap<number, WireEntity>,
  isPointVisible: TeamSight['isPointVisible'],
): Set<number> {
  const visible = new Set<number>();
  for (const [id, { team, kind, x, y }] of entities) {
    if (team === viewerTeam || kind === EntityKind.Turret || isPointVisible(x, y)) visible.add(id);
  }
  return visible;
}

/** Returns the event unchanged, without details the team may not know, or null. */
export function filterEventForTeamView(event: WireEvent, sight: TeamSight): WireEvent | null {
  const { visible, viewerTeam, isPointVisible } = sight;
  switch (event.type) {
    case WireEventType.Damage:
    case WireEventType.Crit:
    case WireEventType.Heal:
      if (!visible.has(event.targetId)) return null;
      return visible.has(event.sourceId) ? event : { ...event, sourceId: 0 };
    case WireEventType.Kill:
      return filterKill(event, sight);
    case WireEventType.Assist: {
      if (visible.has(event.victimId)) return event;
      const assistIds = event.assistIds.filter((id) => isKnown(id, sight));
      if (!isHero(event.victimId, sight) || assistIds.length === 0) return null;
      return { ...event, assistIds, killerId: isKnown(event.killerId, sight) ? event.killerId : 0 };
    }
    case WireEventType.Cast:
      return visible.has(event.casterId) ? event : null;
    case WireEventType.MissileSpawn: {
      if (!visible.has(event.ownerId) && !isPointVisible(event.x, event.y)) return null;
      return event.targetId && !visible.has(event.targetId) ? { ...event, targetId: 0 } : event;
    }
    case WireEventType.MissileHit: {
      const isSeen = event.targetId ? visible.has(event.targetId) : isPointVisible(event.x, event.y);
      return isSeen ? event : null;
    }
    case WireEventType.WardPlace:
      return event.team === viewerTeam || visible.has(event.wardId) ? event : null;
    case WireEventType.WardDestroy:
      return visible.has(event.wardId) || isPointVisible(event.x, event.y) ? event : null;
    case WireEventType.ObjectiveKill:
      return filterObjectiveKill(event, sight);
    case WireEventType.TowerDestroy:
    case WireEventType.GameOver:
      return event;
    case WireEventType.LevelUp:
    case WireEventType.Gold:
    case WireEventType.Recall:
      return visible.has(event.entityId) ? event : null;
    case WireEventType.Ping:
      return isOnTeam(event.senderId, sight) ? event : null;
    case WireEventType.Emote:
      return visible.has(event.senderId) ? event : null;
    default:
      event satisfies never;
      return null;
  }
}

/** All teams are informed about a hero's death, but not about its position if it was not visible. */
function filterKill(kill: WireKillEvent, sight: TeamSight): WireKillEvent | null {
  const { victimId, killerId } = kill;
  const flags = kill.flags & ~KillFlags.LETHAL_SLOT_MASK;
  if (sight.visible.has(victimId)) return { ...kill, flags };
  if (!isHero(victimId, sight)) return null;
  const hidden = { ...kill, x: 0, y: 0, flags: flags | KillFlags.VICTIM_HIDDEN };
  // The killer is hidden too if it would reveal the position: a turret, a monster or nobody.
  const betraysPlace = (flags & KillFlags.EXECUTED) !== 0 || (killerId > 0 && !isHero(killerId, sight));
  return betraysPlace ? { ...hidden, killerId: 0, flags: hidden.flags | KillFlags.KILLER_WITHHELD } : hidden;
}

function filterObjectiveKill(kill: WireObjectiveKillEvent, sight: TeamSight): WireObjectiveKillEvent | null {
  const subKind = kill.subKind & 15;
  if (kill.team === sight.viewerTeam || sight.visible.has(kill.killerId)) return { ...kill, subKind };
  if (kill.objectiveKind === ObjectiveKind.Crab) return null;
  return { ...kill, subKind, killerId: 0, x: 0, y: 0 };
}

function isKnown(id: number, sight: TeamSight): boolean {
  return sight.visible.has(id) || isOnTeam(id, sight);
}

function isOnTeam(id: number, { entities, viewerTeam }: TeamSight): boolean {
  return entities.get(id)?.team === viewerTeam;
}

function isHero(id: number, { entities }: TeamSight): boolean {
  return entities.get(id)?.kind === EntityKind.Hero;
}
