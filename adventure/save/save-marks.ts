import { readNumber, readText } from '#adventure/common/stored-values';
import type { StoredSave } from '#adventure/world/state/world-save';
import { fieldsOf } from '#shared/text/outside-values';

/*
 * Every visit to the open world numbers its saves. So the server knows which of two is the later one, whichever arrives
 * first, and which belong to another visit.
 */

export function createVisitId(): string {
  return `${Date.now().toString(36)}${Math.random().toString(36).slice(2)}`;
}

export function createMark(visitId: string, turn: number): string {
  return `${visitId}#${turn}`;
}

export function isLaterInVisit(mark: string, than: string): boolean {
  const [visitId, turn] = mark.split('#');
  const [otherId, otherTurn] = than.split('#');
  return visitId === otherId && Number(turn) > Number(otherTurn);
}

/** For a save that no visit has numbered. No two are made in the same millisecond. */
export function markOf(save: StoredSave): string {
  return `${readText(save.heroId, '')}@${savedAt(save)}`;
}

/** When the save was made, by the clock of its device. */
export function savedAt({ heroId, roster }: StoredSave): number {
  return readNumber(fieldsOf(fieldsOf(roster)[readText(heroId, '')]).updatedAt, 0);
}
