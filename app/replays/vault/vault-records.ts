import type { PlayTeam } from '#core/model/basics';
import { crc32 } from '#shared/replay/crc32';
import { openReplayFile, type ViewPrecision } from '#shared/replay/replay-file';
import { clockOf } from '#shared/text/clock';
import type { HeroScore } from '#shared/transport/battle-transport';
import type { HighlightMoment } from '#shared/view/spectate-records';

/** The description of a replay as shown in lists. */
export interface ReplayVaultMeta {
  id: string;
  createdAt: number;
  /** "self" if the player took part, "spectate" if they watched the match, otherwise a file. */
  source: string;
  modeId: string;
  durationSec: number;
  startTimeMs?: number;
  /** Set if the beginning of the match is missing. */
  truncated?: boolean;
  formatVersion?: number;
  viewPrecision?: ViewPrecision;
  hasDualFog?: boolean;
  byteDigest?: string;
  winner: PlayTeam | null;
  blueTeamName: string;
  redTeamName: string;
  blueKills: number;
  redKills: number;
  localTeam?: PlayTeam;
  localHeroId?: string;
  localHeroName?: string;
  localKda?: string;
  highlights: HighlightMoment[];
  /** Only known for matches that were played on this device. */
  scores?: readonly HeroScore[];
  /** Pinned replays are listed first and never deleted automatically. */
  pinned: boolean;
  sizeBytes: number;
}

export interface ReplayVaultEntry extends ReplayVaultMeta {
  replayBytes: Uint8Array;
}

export type ReplayVaultBytes = Pick<ReplayVaultEntry, 'id' | 'replayBytes' | 'byteDigest'>;

export type UnsavedReplay = Omit<ReplayVaultEntry, 'sizeBytes'>;

export function toReplayVaultMeta(record: ReplayVaultMeta): ReplayVaultMeta {
  const { id, createdAt, source, modeId, durationSec, winner, highlights, pinned, sizeBytes } = record;
  const { startTimeMs, truncated, formatVersion, viewPrecision, hasDualFog, byteDigest } = record;
  const { blueTeamName, redTeamName, blueKills, redKills, scores } = record;
  const { localTeam, localHeroId, localHeroName, localKda } = record;
  return {
    id,
    createdAt,
    source,
    modeId,
    durationSec,
    ...withValues({ startTimeMs, truncated, formatVersion, viewPrecision, hasDualFog, byteDigest }),
    winner,
    blueTeamName,
    redTeamName,
    blueKills,
    redKills,
    localTeam,
    localHeroId,
    localHeroName,
    localKda,
    highlights,
    scores,
    pinned,
    sizeBytes,
  };
}

/** How much of the match the replay shows: its beginning may be missing. */
export function shownLengthOf({ truncated, startTimeMs = 0, durationSec }: ReplayVaultMeta): string {
  return clockOf(durationSec - (truncated ? startTimeMs / 1000 : 0));
}

/** Adds the size and the hash of the file. */
export function measureReplay(replay: UnsavedReplay): ReplayVaultEntry {
  const replayBytes = asBytes(replay.replayBytes);
  const byteDigest = replay.byteDigest ?? digestReplayBytes(replayBytes);
  return { ...replay, replayBytes, byteDigest, sizeBytes: replayBytes.length };
}

/** Earlier versions stored ArrayBuffers. */
export function asBytes(stored: Uint8Array | ArrayBuffer): Uint8Array {
  return stored instanceof ArrayBuffer ? new Uint8Array(stored) : stored;
}

export function digestReplayBytes(bytes: Uint8Array): string {
  return crc32(bytes).toString(16).padStart(8, '0');
}

/** Returns an empty object if the file cannot be read. */
export function readReplayHeaderFields(bytes: Uint8Array): Partial<ReplayVaultMeta> {
  try {
    const { version, startTimeMs, truncated, viewPrecision, hasDualFog } = openReplayFile(bytes).header;
    return withValues({
      formatVersion: version,
      startTimeMs,
      viewPrecision,
      truncated: typeof truncated === 'boolean' ? truncated : undefined,
      hasDualFog: typeof hasDualFog === 'boolean' ? hasDualFog : undefined,
    });
  } catch {
    return {};
  }
}

function withValues(fields: Partial<ReplayVaultMeta>): Partial<ReplayVaultMeta> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null));
}
