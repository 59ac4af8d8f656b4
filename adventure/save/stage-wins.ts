import type { CloudSaves } from '#adventure/save/cloud-saves';
import { type DeviceRecords, readLocalSave, writeLocalSave } from '#adventure/save/local-world-save';
import { migrateStoredCharacter } from '#adventure/world/characters/character-repair';
import {
  levelExpSpan,
  levelStartExp,
  type WorldCharacter,
} from '#adventure/world/characters/world-character';
import { fieldsOf, listOf } from '#shared/text/outside-values';

/*
 * Winning a stage gives the hero rewards in the open world. With a server, the win is stored on the device
 * until the stored hero includes it, so that it survives lost connections and closed pages.
 */

/** Each device and each hero remember this many runs, so that none is paid twice. */
const RUNS_KNOWN = 20;

export interface StageWin {
  heroId: string;
  floor: number;
  stars: number;
  stones: number;
}

export interface WaitingWin extends StageWin {
  /** Missing in wins stored by older versions. */
  runId?: string;
  /**
   * The hero's stage stars including this win. They never decrease, so they show whether the win has been
   * applied if an older version has saved the hero without his paid runs.
   */
  starsThen?: number;
}

/** Heroes by id. Only the winner's entry is read; all others are written back unchanged. */
type Roster = Record<string, unknown>;

export function payWinOnDevice(device: DeviceRecords, win: StageWin): void {
  const { heroId } = win;
  const save = readLocalSave(device);
  const roster: Roster = { ...fieldsOf(save?.roster) };
  const winner = rewarded(roster[heroId], win);
  // The active hero must not change, because the quests stored next to the roster belong to it.
  writeLocalSave(device, {
    heroId,
    cultivationLevel: winner.level,
    spiritStones: 0,
    ...save,
    version: 3,
    roster: { ...roster, [heroId]: winner },
  });
}

/** A run is only counted once, even if two pages have received its receipt. */
export function keepWin(device: DeviceRecords, accountId: string, runId: string, win: StageWin): void {
  const runsKey = `vantor_rift_stage_runs_won_v1:${accountId}`;
  const runs = listOf(device.read(runsKey));
  if (runs.includes(runId)) return;
  device.write(runsKey, [...runs, runId].slice(-RUNS_KNOWN));
  device.write(keyOf(accountId), [...readWins(device, accountId), { ...win, runId }]);
}

/** Applies all stored wins to the heroes. Rejects if this has failed or may have failed. */
export async function payWaitingWins(device: DeviceRecords, cloud: CloudSaves): Promise<void> {
  const { accountId } = cloud;
  if (readWins(device, accountId).length === 0) return;
  // Wins are applied to the heroes as currently stored.
  await cloud.sendUnsent(device);
  const { roster, revision = 0 } = await cloud.use().worldRoster();
  const paid: Roster = { ...roster };
  const sent: WaitingWin[] = [];
  for (const win of readWins(device, accountId)) {
    if (isPaid(paid[win.heroId], win)) continue;
    const winner = rewarded(paid[win.heroId], win);
    paid[win.heroId] = winner;
    sent.push({ ...win, starsThen: winner.stageStars });
  }
  device.write(keyOf(accountId), sent);
  if (sent.length > 0) await cloud.use().worldSaveRoster(paid, sent[0]!.heroId, revision);
  // Another stage may have been won in the meantime.
  const isSent = ({ runId }: WaitingWin) => sent.some((win) => win.runId === runId);
  device.write(
    keyOf(accountId),
    readWins(device, accountId).filter((win) => !isSent(win)),
  );
}

function isPaid(hero: unknown, { heroId, runId, starsThen }: WaitingWin): boolean {
  const { paidRuns, stageStars } = migrateStoredCharacter(hero, heroId).character;
  if (runId && paidRuns) return paidRuns.includes(runId);
  return starsThen !== undefined && stageStars >= starsThen;
}

/** Returns a copy of the hero with the rewards. */
export function rewarded(hero: unknown, { heroId, runId, floor, stars, stones }: WaitingWin): WorldCharacter {
  const { character } = migrateStoredCharacter(hero, heroId);
  character.gold += Math.max(240, Math.round(stones));
  character.stageStars += stars;
  character.exp += Math.max(220, Math.round(180 + 55 * floor + 80 * stars));
  while (levelExpSpan(character.level) > 0 && character.exp >= levelStartExp(character.level + 1))
    character.level += 1;
  if (runId) character.paidRuns = [...(character.paidRuns ?? []), runId].slice(-RUNS_KNOWN);
  // If there are two copies of a hero, the open world uses the more recent one. The last change may have been
  // made by a device whose clock is ahead.
  character.updatedAt = Math.max(Date.now(), character.updatedAt + 1);
  return character;
}

function readWins(device: DeviceRecords, accountId: string): readonly WaitingWin[] {
  const wins = device.read(keyOf(accountId));
  return Array.isArray(wins) ? wins : [];
}

function keyOf(accountId: string): string {
  return `vantor_rift_stage_wins_v1:${accountId}`;
}
