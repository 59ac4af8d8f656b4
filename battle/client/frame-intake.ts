import type { BattleClient } from '#battle/client/battle-client';
import type { EventInbox } from '#battle/client/event-inbox';
import type { WireEventRecord } from '#shared/wire/event-record';
import { type DecodedSnapshotFrame, decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';

const ACK_INTERVAL_MS = 250;
const ACK_EVERY_EVENTS = 12;
/** A full frame that is this much later starts a new timeline. */
const GAP_MS = 500;
/** After a longer step back, unseen heroes would show what they have only achieved later. */
const REMEMBERED_BACK_SEC = 10;
const NO_EVENTS: readonly WireEventRecord[] = [];

/** A stream of frames beside the live one. */
export interface FrameSource {
  decodeState: SnapshotDecodeState;
  inbox: EventInbox;
}

/** A frame of the client's transport. Only replays give it a time. */
export function receiveFrame(
  client: BattleClient,
  snapshot: Uint8Array,
  events: Uint8Array | null,
  timeMs: number | undefined,
): void {
  if (client.instantReplay.transport) client.instantReplay.noteLiveFrame(snapshot);
  else takeFrame(client, snapshot, events, client.transport.mode === 'replay' ? timeMs : undefined);
}

/**
 * Processes one frame. The client's state is updated completely before listeners are called, because these
 * and the transport may call the client again. Throws for frames that cannot be decoded.
 */
export function takeFrame(
  client: BattleClient,
  snapshot: Uint8Array,
  events: Uint8Array | null,
  timeMs: number | undefined,
  instant?: FrameSource,
): void {
  const { decodeState, inbox } = instant ?? client;
  const { mode } = client.transport;
  const isLive = !instant && mode !== 'replay';
  const frame = decodeSnapshotFrame(snapshot, decodeState);
  const fresh = events && events.length > 0 ? inbox.apply(events).fresh : NO_EVENTS;

  const matchTimeSec = frame.matchTimeDeci / 10;
  if (isLive && matchTimeSec < client.matchTimeSec - REMEMBERED_BACK_SEC) client.sampler.clear();
  client.frameCount++;
  client.lastServerTick = frame.serverTick;
  client.lastAckCmdSeq = frame.ackCmdSeq;
  client.matchTimeSec = matchTimeSec;
  if (frame.globalStats) client.globalStats = frame.globalStats;
  if (frame.fogUpdated) client.showFog(decodeState.fogGrid);
  if (isLive) client.recording.capture(decodeState, frame.matchTimeDeci, client.globalStats, fresh);

  const nowMs = client.platform.now();
  const { newest } = client.buffer;
  // A tick that is sent again, as after the end of a local match, says nothing new of the time.
  const knownMs = newest?.serverTick === frame.serverTick ? newest.serverTimeMs : undefined;
  const frameMs = timeMs ?? knownMs ?? client.clock.noteLiveFrame(frame.serverTick, mode, nowMs);
  bufferFrame(client, frame, decodeState, frameMs, timeMs !== undefined);
  if (isLive && mode === 'online') client.reconcileLocalHero(frame.ackCmdSeq, nowMs);

  const isHeldBack = isLive && client.sampler.hasSampled && client.buffer.length >= 2;
  client.delivery.accept(fresh, isHeldBack ? frameMs : undefined);
  if (isLive && fresh !== NO_EVENTS) acknowledgeEvents(client, nowMs);
  // A hidden page never shows them, but its highlights need their true times.
  if (isHeldBack && !client.isWatched) client.delivery.release(frameMs);
  client.delivery.deliver();
}

function bufferFrame(
  client: BattleClient,
  { isFull, serverTick, matchTimeDeci }: DecodedSnapshotFrame,
  state: SnapshotDecodeState,
  frameMs: number,
  hasOwnTime: boolean,
): void {
  const { buffer, clock } = client;
  const { newest } = buffer;
  if (isFull && (!newest || serverTick <= newest.serverTick || frameMs > newest.serverTimeMs + GAP_MS)) {
    buffer.clear();
    // The server's clock may have run differently in between.
    if (client.transport.mode === 'online') clock.reset();
    else clock.restart();
  }
  const isLate = !hasOwnTime && buffer.newest !== undefined && buffer.newest.serverTimeMs >= frameMs;
  buffer.store(state, frameMs, matchTimeDeci / 10, isLate);
}

/** Confirms several events at a time; the sender repeats unconfirmed ones. */
function acknowledgeEvents(client: BattleClient, nowMs: number): void {
  const { lastSeq } = client.inbox;
  const waiting = lastSeq - client.lastAckSentSeq;
  if (waiting <= 0) return;
  if (waiting < ACK_EVERY_EVENTS && nowMs - client.lastAckSentMs < ACK_INTERVAL_MS) return;
  client.lastAckSentMs = nowMs;
  client.lastAckSentSeq = lastSeq;
  client.transport.sendAck(lastSeq);
}
