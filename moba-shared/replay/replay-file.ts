import type { PlayTeam } from '#core/model/basics';
import { isRecord } from '#shared/text/outside-values';
import type { FogViewMode, MatchPlayerInfo } from '#shared/transport/battle-transport';
import { FOG_VIEW_MODES } from '#shared/transport/battle-transport';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import { decodeUtf8, encodeUtf8 } from '#shared/wire/utf8';

/*
 * A replay file (.vrreplay): 12 fixed bytes, a JSON header, then all chunks. The header lists the chunks,
 * each of which can be read independently (see `replay-chunk`).
 */

const MAGIC = 'VRRP';
const VERSION = 1;
const FIXED_BYTES = 12;
const HEADER_MAX_BYTES = 4_194_304;
const HEADER_MAX_DEPTH = 16;

/** If the recording starts later than this, the start of the match counts as missing. */
export const LATE_START_MS = 1000;

/** Maximum size of a chunk, compressed or not. */
export const REPLAY_CHUNK_MAX_BYTES = 8_388_608;
export const REPLAY_CHUNK_MAX_FRAMES = 4096;
/** Size of the length field before each chunk. */
export const REPLAY_CHUNK_PREFIX_BYTES = 4;

export const ReplayCodec = { Stored: 0, Gzip: 1 } as const;
export const ReplayFileFlags = { DUAL_FOG: 1, EXACT_VISIBILITY: 4 } as const;

/** How accurately the views of both teams can be reconstructed. */
export type ViewPrecision = 'single_pov' | 'omni_only' | 'terrain_fog_approx' | 'exact_visibility';

export interface ReplayFileHeader {
  version: number;
  matchId: string;
  mapId: string;
  modeId: string;
  /** End of the timeline. */
  durationMs: number;
  /** Start of the recorded part. */
  startTimeMs?: number;
  /** Whether the start of the match is missing. */
  truncated?: boolean;
  /** The recorder: "local_browser" or "server_live". */
  source: string;
  viewPrecision?: ViewPrecision;
  /** The only view contained in the file; absent if all views are available. */
  recordedView?: FogViewMode;
  hasDualFog?: boolean;
  hasExactVisibility?: boolean;
  winner: PlayTeam | null;
  players: MatchPlayerInfo[];
  markers: ReplayMarker[];
  /** One entry per chunk, in the order of the chunks. */
  keyframes: ReplayKeyframeEntry[];
}

export type ReplayMarkerKind = 'kill' | 'turret' | 'dragon' | 'baron' | 'herald' | 'teamfight';

/** A marked moment on the timeline. Unknown additional fields are kept. */
export interface ReplayMarker {
  timeMs: number;
  /** The tick of the event; removed for the view of a single team. */
  occurredTick?: number;
  kind: ReplayMarkerKind;
  /** The side that scored. */
  team: PlayTeam;
  /** The killer of a hero. */
  actorId?: number;
  /** The killed hero or destroyed structure. */
  targetId?: number;
  x: number;
  y: number;
  detail?: string;
}

export interface ReplayKeyframeEntry {
  index: number;
  /** Tick and time of the chunk's first frame. */
  tick: number;
  timeMs: number;
  /** Relative to the start of the first chunk. */
  byteOffset: number;
  /** Including the length field. */
  byteLength: number;
  frameCount: number;
}

export interface ReplayFile {
  header: ReplayFileHeader;
  /** `ReplayCodec` of the chunks' payloads. */
  codec: number;
  /** `ReplayFileFlags`. */
  fileFlags: number;
  /** All chunks; refers to the file's memory. */
  body: Uint8Array;
}

/** The chunks must include their length fields. */
export function writeReplayFile(
  header: ReplayFileHeader,
  chunks: readonly Uint8Array[],
): Uint8Array<ArrayBuffer> {
  const text = encodeUtf8(JSON.stringify(header));
  const start = new WireWriter(FIXED_BYTES).raw(encodeUtf8(MAGIC));
  start.u16(VERSION).u8(ReplayCodec.Stored).u8(0).u32(text.length);
  const parts = [start.bytes(), text, ...chunks];
  const file = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const part of parts) {
    file.set(part, at);
    at += part.length;
  }
  return file;
}

/** Throws a range error for a malformed file; its `cause` contains the invalid field and value. */
export function openReplayFile(bytes: Uint8Array): ReplayFile {
  if (bytes.length < FIXED_BYTES) refuse('Invalid .vrreplay buffer (< 12 bytes)', 'length', bytes.length);
  const reader = new WireReader(bytes);
  const magic = String.fromCharCode(...reader.take(MAGIC.length));
  if (magic !== MAGIC) refuse(`Invalid .vrreplay magic "${magic}"`, 'magic', magic);
  const version = reader.u16();
  if (version !== VERSION) refuse('Unsupported .vrreplay version', 'version', version);
  const codec = reader.u8();
  if (codec > ReplayCodec.Gzip) refuse('Unsupported .vrreplay codec', 'codec', codec);
  const fileFlags = reader.u8();
  const headerLength = reader.u32();
  if (headerLength > HEADER_MAX_BYTES || headerLength > reader.remaining) {
    refuse('Truncated .vrreplay header', 'header length', headerLength);
  }
  const parsed: unknown = JSON.parse(decodeUtf8(reader.take(headerLength)));
  const body = bytes.subarray(FIXED_BYTES + headerLength);
  if (isNestedDeeper(parsed, HEADER_MAX_DEPTH))
    refuse('Invalid .vrreplay metadata', 'depth', `over ${HEADER_MAX_DEPTH}`);
  checkHeader(parsed);
  checkChunkIndex(parsed, body);
  const { startTimeMs } = parsed;
  if ('startTimeMs' in parsed && !isWholeWithin(startTimeMs, 0, parsed.durationMs)) {
    refuse('Invalid .vrreplay start time', 'startTimeMs', startTimeMs);
  }
  return { header: clean(parsed), codec, fileFlags, body };
}

/** Start of the playable part of the timeline. */
export function replayStartMs({ startTimeMs, keyframes }: ReplayFileHeader): number {
  return Math.max(startTimeMs ?? 0, keyframes[0]?.timeMs ?? 0);
}

// ---------------------------------------------------------------- checks

function checkHeader(header: unknown): asserts header is ReplayFileHeader {
  const what = 'Invalid .vrreplay metadata';
  if (!isRecord(header)) refuse(what, 'header', header);
  const { version, players, keyframes, durationMs } = header;
  if (version !== VERSION) refuse(what, 'version', version);
  if (!Array.isArray(players)) refuse(what, 'players', players);
  if (!Array.isArray(keyframes) || keyframes.length === 0) refuse(what, 'keyframes', keyframes);
  if (!isWholeWithin(durationMs, 0, Number.MAX_SAFE_INTEGER)) refuse(what, 'durationMs', durationMs);
}

/** Chunks must be in order of time and fill the body exactly. */
function checkChunkIndex({ keyframes, durationMs }: ReplayFileHeader, body: Uint8Array): void {
  const what = 'Invalid .vrreplay chunk index';
  const reader = new WireReader(body);
  const longest = REPLAY_CHUNK_MAX_BYTES + REPLAY_CHUNK_PREFIX_BYTES;
  let lastTimeMs = -1;
  keyframes.forEach((entry: unknown, index) => {
    const at = `keyframes[${index}]`;
    if (!isRecord(entry)) refuse(what, at, entry);
    const { byteOffset, timeMs, frameCount, byteLength } = entry;
    if (byteOffset !== reader.offset) refuse(what, `${at}.byteOffset`, byteOffset);
    if (!isWholeWithin(timeMs, lastTimeMs, durationMs)) refuse(what, `${at}.timeMs`, timeMs);
    if (!isWholeWithin(frameCount, 1, REPLAY_CHUNK_MAX_FRAMES)) refuse(what, `${at}.frameCount`, frameCount);
    if (!isWholeWithin(byteLength, REPLAY_CHUNK_PREFIX_BYTES + 1, Math.min(longest, reader.remaining))) {
      refuse(what, `${at}.byteLength`, byteLength);
    }
    const payloadLength = reader.u32();
    if (payloadLength !== byteLength - REPLAY_CHUNK_PREFIX_BYTES) {
      refuse(what, `${at} payload length`, payloadLength);
    }
    reader.take(payloadLength);
    lastTimeMs = timeMs;
  });
  if (!reader.eof) refuse('Inconsistent .vrreplay length', 'bytes behind the last chunk', reader.remaining);
}

function refuse(message: string, field: string, value: unknown): never {
  throw new RangeError(message, { cause: `${field} = ${JSON.stringify(value)?.slice(0, 100)}` });
}

function isNestedDeeper(value: unknown, depth: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth === 0 || Object.values(value).some((member) => isNestedDeeper(member, depth - 1));
}

function isWholeWithin(value: unknown, least: number, most: number): value is number {
  return Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= most;
}

// ---------------------------------------------------------------- removing invalid parts

const MARKER_KINDS: ReadonlySet<unknown> = new Set<ReplayMarkerKind>([
  'kill',
  'turret',
  'dragon',
  'baron',
  'herald',
  'teamfight',
]);
const PRECISIONS: ReadonlySet<unknown> = new Set<ViewPrecision>([
  'single_pov',
  'omni_only',
  'terrain_fog_approx',
  'exact_visibility',
]);

/** Removes invalid optional data: unknown values, malformed markers and players. */
function clean(header: ReplayFileHeader): ReplayFileHeader {
  const cleaned: ReplayFileHeader = {
    ...header,
    matchId: textOf(header.matchId),
    mapId: textOf(header.mapId),
    modeId: textOf(header.modeId),
    winner: isPlayTeam(header.winner) ? header.winner : null,
    players: header.players.filter((player) => isRecord(player) && Number.isInteger(player.entityId)),
    markers: cleanMarkers(header),
  };
  if (!FOG_VIEW_MODES.includes(header.recordedView!)) delete cleaned.recordedView;
  if (!PRECISIONS.has(header.viewPrecision)) delete cleaned.viewPrecision;
  return cleaned;
}

function cleanMarkers(header: ReplayFileHeader): ReplayMarker[] {
  const startMs = replayStartMs(header);
  const markers: unknown = header.markers;
  if (!Array.isArray(markers)) return [];
  return markers
    .filter(
      (marker) =>
        isRecord(marker) &&
        isWholeWithin(marker.timeMs, startMs, header.durationMs) &&
        isPlayTeam(marker.team) &&
        MARKER_KINDS.has(marker.kind),
    )
    .sort((a, b) => a.timeMs - b.timeMs);
}

function isPlayTeam(team: unknown): team is PlayTeam {
  return team === 'blue' || team === 'red';
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
