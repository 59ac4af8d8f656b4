/*
 * Plays six seconds of a match, records every tick, and then asks the replay, as seen by blue, at
 * four moments whether it contains the red hero.
 */
import { expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { PlayTeam } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { Tape } from '#server/battles/tape';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';

test("a recorded match shows in a team's view what its players saw, not who hides beside them", async () => {
  const world = new MatchWorld({ seed: 3, skipSpawners: true });
  const spawn = (team: PlayTeam) => world.spawnHero({ playerId: team, team, heroId: 'vespera', spells: [] });
  const [blue, red] = [spawn('blue'), spawn('red')];
  const tape = new Tape(world, { matchId: 'm', mapId: 'classic_5v5', modeId: 'classic_5v5', players: [] });
  const playUntil = (sec: number) => {
    while (world.timeSec < sec) {
      world.stepTick();
      tape.record(world.drainEvents());
    }
  };
  // Both heroes stand on the same spot, so distance cannot be why one is missing from the other's
  // view.
  for (const { id } of [blue, red]) world.setUnitPosition(id, 7400, 7400);
  playUntil(1);
  // Lasts from about second 1 to second 5: the samples at 2 and 4.5 fall inside, those at 0.9 and
  // 5.9 outside.
  applyCc(red, { type: 'stealth', duration: 4 }, world.timeSec);
  playUntil(6);

  const replay = new ReplayTransport(tape.recorder.exportBytes()!);
  const shown = createSnapshotDecodeState();
  replay.onFrame((snapshot) => decodeSnapshotFrame(snapshot, shown));
  await replay.connect({ initialFogView: 'blue' });
  // Hidden until the fifth second, in the first part of the recording as well as in the next one.
  const seesRed = [0.9, 2, 4.5, 5.9].map((sec) => {
    // Takes milliseconds. The next line reads the decoded state without awaiting, so the frame
    // must have been handled when this returns.
    replay.seek(sec * 1000);
    return shown.entities.has(red.id);
  });
  expect(seesRed).toEqual([true, false, false, true]);
});
