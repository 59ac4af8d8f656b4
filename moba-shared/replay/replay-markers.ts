/*
 * Turns single wire events into timeline markers credited to the side that scored. The caller
 * supplies the time, while the tick comes from the record. Kills and towers name the losing side,
 * which has to be inverted; objectives already name the scoring side.
 */
import type { PlayTeam } from '#core/model/basics';
import type { ReplayMarker } from '#shared/replay/replay-file';
import type { MatchPlayerInfo } from '#shared/transport/battle-transport';
import type { WireEventRecord } from '#shared/wire/event-record';
import { ObjectiveKind, WireEventType, WireTeam } from '#shared/wire/wire-enums';

/** The marker for a killed hero, destroyed structure or epic monster; undefined for other events. */
export function markerOfEvent(
  { tick, event }: WireEventRecord,
  timeMs: number,
  players: readonly MatchPlayerInfo[],
): ReplayMarker | undefined {
  switch (event.type) {
    case WireEventType.Kill: {
      // Victims outside the player list get no marker. A killer id of 0 means that `actorId` is
      // left out entirely.
      const victim = players.find(({ entityId }) => entityId === event.victimId);
      if (!victim) return undefined;
      return {
        timeMs,
        occurredTick: tick,
        kind: 'kill',
        team: opponentOf(victim.team === 'blue'),
        ...(event.killerId !== 0 && { actorId: event.killerId }),
        targetId: event.victimId,
        x: event.x,
        y: event.y,
      };
    }
    case WireEventType.TowerDestroy: {
      const { towerId, x, y } = event;
      // Any team value other than blue credits blue.
      const team = opponentOf(event.team === WireTeam.Blue);
      return { timeMs, occurredTick: tick, kind: 'turret', team, targetId: towerId, x, y };
    }
    case WireEventType.ObjectiveKill: {
      const kind = markerKindOf(event.objectiveKind);
      if (!kind) return undefined;
      // Anything but red counts as blue.
      const team = event.team === WireTeam.Red ? 'red' : 'blue';
      return { timeMs, occurredTick: tick, kind, team, x: event.x, y: event.y };
    }
    default:
      return undefined;
  }
}

function opponentOf(isBlue: boolean): PlayTeam {
  return isBlue ? 'red' : 'blue';
}

function markerKindOf(objectiveKind: number): ReplayMarker['kind'] | undefined {
  if (objectiveKind === ObjectiveKind.Crab) return undefined;
  if (objectiveKind === ObjectiveKind.Baron) return 'baron';
  // Kinds not handled above, including unknown ones, become dragons.
  return objectiveKind === ObjectiveKind.Herald ? 'herald' : 'dragon';
}
