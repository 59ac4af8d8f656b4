/*
 * Turns an objective kill event into a kill feed entry, and drops kinds that have no name in the
 * table.
 */
import type { GameClient } from '#client/game-client/game-client';
import type { WireObjectiveKillEvent } from '#shared/wire/event-record';
import { ObjectiveKind } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

const NAMES: ReadonlyMap<number, string> = new Map([
  [ObjectiveKind.Dragon, '元素灵龙'],
  [ObjectiveKind.ElderDragon, '远古巨龙'],
  [ObjectiveKind.Herald, '裂隙先锋'],
  [ObjectiveKind.Baron, '九渊大龙'],
]);

/** A line in the kill feed for every epic monster. */
export function reportObjectiveKill(client: GameClient, kill: WireObjectiveKillEvent): void {
  const name = NAMES.get(kill.objectiveKind);
  if (!name) return;
  // The killer may not be found. The entry then has an empty name and no ids, but the team still
  // comes from the event.
  const killer = client.findUnit(kill.killerId);
  // Herald goes out as 'dragon' too; its name and label tell it apart.
  client.news.addKill({
    kind: kill.objectiveKind === ObjectiveKind.Baron ? 'baron' : 'dragon',
    killerEntityId: killer?.id,
    killerName: killer?.name ?? '',
    killerHeroId: killer?.heroId,
    killerTeam: teamFromCode(kill.team),
    victimName: name,
    victimTeam: 'neutral',
    multiKill: 0,
    label: `击杀${name}`,
  });
}
