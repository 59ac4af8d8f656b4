import type { BattleClient } from '#battle/client/battle-client';
import { SnapshotBuffer } from '#battle/client/snapshot-buffer';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';

/** Reading a part of the file takes a few milliseconds, and the viewer is waiting. */
const MOST_FRAMES = 60;

/**
 * After a jump in a replay, the view of a team lacks the enemies whom it doesn't see at that moment. Their
 * level and items are taken from the time when it last saw them.
 */
export function recallHeroes(client: BattleClient): void {
  const { transport, roster, sampler } = client;
  if (!(transport instanceof ReplayTransport)) return;
  const heroIds = [...roster.metas.keys()];
  const buffer = new SnapshotBuffer();
  let read = 0;
  for (const { snapshot, timeMs } of transport.earlierFrames()) {
    const state = createSnapshotDecodeState();
    const { matchTimeDeci } = decodeSnapshotFrame(snapshot, state);
    buffer.store(state, timeMs, matchTimeDeci / 10);
    sampler.recall(buffer.newest!, client);
    if (++read >= MOST_FRAMES || heroIds.every((id) => sampler.getLastSeen(id))) return;
  }
}
