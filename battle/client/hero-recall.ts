import type { BattleClient } from '#battle/client/battle-client';
import { SnapshotBuffer } from '#battle/client/snapshot-buffer';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';

/** Reading a part of the file takes a few milliseconds, and the viewer is waiting. */
const MOST_FRAMES = 60;

/**
 * After a jump in a replay, the view of a team lacks the enemies whom it doesn't see at that moment. Their
 * level and items are taken from the time when it last saw them, their kills and deaths since then from the
 * markers: both teams are told of every kill.
 */
export function recallHeroes(client: BattleClient): void {
  const { transport, roster, sampler, falls, deeds } = client;
  if (!(transport instanceof ReplayTransport)) return;
  const heroIds = [...roster.metas.keys()];
  const buffer = new SnapshotBuffer();
  let read = 0;
  for (const { snapshot, timeMs } of transport.earlierFrames()) {
    const state = createSnapshotDecodeState();
    const { matchTimeDeci } = decodeSnapshotFrame(snapshot, state);
    buffer.store(state, timeMs, matchTimeDeci / 10);
    sampler.recall(buffer.newest!, client);
    if (++read >= MOST_FRAMES || heroIds.every((id) => sampler.getLastSeen(id))) break;
  }
  falls.clear();
  for (const { kind, timeMs, occurredTick = 0, actorId = 0, targetId = 0 } of transport.header.markers) {
    // The events of the frame at the playhead follow.
    if (kind !== 'kill' || timeMs >= transport.getPlayheadMs()) continue;
    deeds.noteKill(occurredTick, actorId, targetId);
    const victim = sampler.getLastSeen(targetId);
    const wasSeenAgain = victim?.alive && sampler.getLastSeenTick(targetId) > occurredTick;
    if (!wasSeenAgain) falls.note(targetId, victim?.level ?? 1, timeMs / 1000, client.matchModeId);
  }
}
