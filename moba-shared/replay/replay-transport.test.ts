/*
 * Tests ReplayTransport from the position of a client: a built replay file is played, and a small
 * viewer decodes what the callbacks deliver. The viewer keeps its own snapshot state and clears it
 * only when a timeline reset is announced, so a missing reset or a wrong delta shows up as wrong
 * entities. Time advances only through step(), which takes seconds, while seeking and frame times
 * use milliseconds. The first group covers playback, seeking, caching and damaged data; the second
 * covers what each team's view may contain.
 */
import { describe, expect, it } from 'vitest';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { type BuiltFile, type BuiltFrame, buildReplay } from '#shared/testing/replay-builder';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { decodeEventBlock } from '#shared/wire/event-codec';
import { createFogGrid, type FogGrid } from '#shared/wire/fog-codec';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, resetSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';

const unit = (id: number, kind: EntityKind, team: WireTeam, x: number): WireEntity => {
  return { ...blankEntity(), id, kind, team, x, y: 100, maxHp: 9000, gold: 300 };
};
/**
 * The x positions are far enough apart to fall into different fog cells, so one cell can reveal a
 * single unit.
 */
const BLUE_HERO = unit(1, EntityKind.Hero, WireTeam.Blue, 100);
const RED_HERO = unit(2, EntityKind.Hero, WireTeam.Red, 5000);
const RED_TURRET = unit(3, EntityKind.Turret, WireTeam.Red, 9000);
const RED_MINION = unit(4, EntityKind.Minion, WireTeam.Red, 200);
const EVERYONE = [BLUE_HERO, RED_HERO, RED_TURRET, RED_MINION];

/**
 * Three chunks of 40 frames each, at intervals of 50 ms, starting at 1000 ms. The blue hero's health is the
 * time of the frame.
 */
function match(more: (timeMs: number) => Partial<BuiltFrame> = () => ({})): BuiltFrame[][] {
  // The chunks cover 1000 to 2950, 3000 to 4950 and 5000 to 6950 ms, 120 frames in total.
  return [0, 1, 2].map((chunk) =>
    Array.from({ length: 40 }, (_, index) => {
      const timeMs = 1000 + chunk * 2000 + index * 50;
      const entities = [{ ...BLUE_HERO, hp: timeMs }, ...EVERYONE.slice(1)];
      // Spread last, so that a test can replace any of the default fields.
      return { timeMs, tick: timeMs / 10, entities, ...more(timeMs) };
    }),
  );
}

/** A client that discards its state when told to, as the battle client does. */
class Viewer {
  readonly state = createSnapshotDecodeState();
  readonly times: number[] = [];
  readonly log: string[] = [];
  events: unknown[] = [];
  fog: FogGrid | null | undefined;
  readonly transport: ReplayTransport;

  constructor(bytes: Uint8Array) {
    this.transport = new ReplayTransport(bytes);
    this.transport.onNotice((code, detail) => {
      this.log.push(`${code} ${detail}`);
      // The full frame that follows a reset must meet an empty state, or entities from the old
      // timeline or view could remain.
      if (code === 'replay_timeline_reset') resetSnapshotDecodeState(this.state);
    });
    this.transport.onFrame((snapshot, events, timeMs) => {
      decodeSnapshotFrame(snapshot, this.state);
      this.times.push(timeMs!);
      this.events = events ? decodeEventBlock(events).map(({ event }) => event) : [];
    });
    this.transport.onFogOverride((fog) => {
      // Copied, so that later changes to the delivered grid cannot alter what was noted here.
      this.fog = fog?.slice() ?? null;
    });
    this.transport.onOver((over) => this.log.push(`over ${over.winner} ${over.durationSec}`));
    this.transport.onStateChange((state) => this.log.push(state));
    this.transport.onWelcome(({ sessionEpoch }) => this.log.push(`welcome ${sessionEpoch}`));
  }

  get shown(): number[] {
    return [...this.state.entities.keys()];
  }

  /** Health of the blue hero, and therefore the time of the frame that the viewer has. */
  get hp(): number {
    return this.state.entities.get(1)!.hp;
  }
}

async function watch(file: BuiltFile = {}, frames = match()): Promise<Viewer> {
  const viewer = new Viewer(buildReplay(frames, file));
  // The callbacks are registered in the constructor, before connecting, so the log includes the
  // welcome and the first frame.
  await viewer.transport.connect();
  return viewer;
}

describe('playing', () => {
  it('welcomes a spectator, begins with a full frame and reports the end once', async () => {
    const viewer = await watch({ header: { winner: 'red' } });
    const { transport, log, times } = viewer;
    expect(log).toEqual(['connected', 'welcome 1', 'replay_timeline_reset 2', 'spectate_vision all']);
    expect(times).toEqual([1000]);
    transport.step(0.1);
    expect(times).toEqual([1000, 1050, 1100]);

    // If the playhead jumps forwards, the frames are delivered in several parts.
    transport.setPlaybackRate(20);
    transport.step(1);
    // One second at rate 20 would cover the rest of the file, but a single step hands over only 24
    // frames.
    expect(times.length).toBe(3 + 24);
    while (!transport.isPaused()) transport.step(1);
    // A further step after the end must neither deliver a frame nor report the result again.
    transport.step(1);
    expect(times.length).toBe(120);
    expect(viewer.hp).toBe(6950);
    expect(log.slice(4)).toEqual(['over red 6.95']);
    // Going back from the end starts a new epoch and allows the end to be reported once more.
    // Playback had paused itself there, so it has to be resumed.
    transport.seek(6900);
    transport.setPaused(false);
    transport.step(1);
    expect(log.slice(4)).toEqual(['over red 6.95', 'replay_timeline_reset 3', 'over red 6.95']);
  });

  // A target between two frames finds the earlier one, such as 5100 for 5120. Targets outside the
  // recording end at its first or last frame, and NaN goes to the start.
  it.each([
    [-5, 1000],
    [1999, 1950],
    [3000, 3000],
    [5120, 5100],
    [1e9, 6950],
    [Number.NaN, 1000],
  ])('seeks to %d ms with one full frame and plays on from there', async (target, found) => {
    const viewer = await watch();
    viewer.times.length = 0;
    viewer.transport.seek(target);
    expect([viewer.times, viewer.hp, viewer.transport.getPlayheadMs()]).toEqual([[found], found, found]);
    viewer.transport.step(0.05);
    expect(viewer.hp).toBe(Math.min(6950, found + 50));
  });

  it('keeps four chunks at most', async () => {
    const chunks = Array.from({ length: 6 }, (_, i) => [{ timeMs: i * 100, tick: i, entities: EVERYONE }]);
    const { transport } = await watch({}, chunks);
    const first = transport.loadChunk(0);
    for (const index of [1, 2, 3]) transport.loadChunk(index);
    // Reading chunk 0 again must renew it. If chunks were dropped simply in order of loading,
    // chunk 4 would push out chunk 0 instead of chunk 1.
    expect(transport.loadChunk(0)).toBe(first);
    transport.loadChunk(4);
    expect(transport.loadChunk(0)).toBe(first);
    for (const index of [1, 2, 3, 4]) transport.loadChunk(index);
    expect(transport.loadChunk(0)).not.toBe(first);
    expect(transport.loadChunk(9)).toEqual([]);
  });

  it('lets a callback seek from inside a step', async () => {
    const viewer = await watch();
    let hasSought = false;
    viewer.transport.onFogOverride(() => {
      if (hasSought) return;
      // Set before seeking, since the seek may itself deliver fog and call this function again.
      hasSought = true;
      viewer.transport.seek(5000);
    });
    viewer.transport.step(1);
    // The seek takes over: the rest of the interrupted step, from 1100 on, is not delivered.
    expect(viewer.times).toEqual([1000, 1050, 5000]);
    viewer.transport.step(0.05);
    expect(viewer.hp).toBe(5050);
  });

  it('reports and skips a damaged chunk, and stays in place if asked to seek into one', async () => {
    // Overwrites the middle chunk from byte 20 on, which affects the frames from 3000 to 4950 ms.
    const spoil = (payload: Uint8Array, chunk: number) => (chunk === 1 ? payload.fill(255, 20) : payload);
    const viewer = await watch({ spoil });
    const { transport } = viewer;
    expect(() => transport.seek(3500)).toThrow(RangeError);
    // The failed seek has sent no frame and begun no new epoch, so the viewer's state remains
    // valid.
    expect([viewer.times, transport.getEpoch()]).toEqual([[1000], 2]);
    let failures = 0;
    // The count is limited so that a transport stuck at the damaged chunk fails the test instead
    // of looping forever. Thirty steps cover 15 seconds, more than the file needs.
    for (let i = 0; i < 30 && !transport.isPaused(); i++) {
      try {
        transport.step(0.5);
      } catch {
        failures++;
      }
    }
    expect(failures).toBe(1);
    expect(viewer.hp).toBe(6950);
  });
});

describe('team views', () => {
  const sees = (x: number): FogGrid => {
    const grid = createFogGrid();
    // On the classic map, y = 100 is in the second row.
    const bit = 149 + Math.floor((x / 14870) * 149);
    // Sets one cell, with eight cells to a byte, lowest bit first. For x = 200 the column is 2, so
    // bit 151 is bit 7 of byte 18.
    grid[bit >> 3] = 1 << (bit & 7);
    return grid;
  };

  it('shows a file with one view only in that view', async () => {
    const viewer = await watch({ header: { recordedView: 'blue', viewPrecision: 'single_pov' } });
    viewer.transport.setFogViewMode('red');
    // The request for red is answered with the recorded view, and nothing is filtered.
    expect(viewer.log.slice(3)).toEqual(['spectate_vision blue', 'spectate_vision blue']);
    expect(viewer.shown).toEqual([1, 2, 3, 4]);
  });

  it('shows own units and structures when the file has no fog', async () => {
    const viewer = await watch();
    viewer.transport.setFogViewMode('blue');
    // Without fog data no point counts as visible, which leaves blue with its own hero and the
    // enemy turret.
    expect([viewer.shown, viewer.fog]).toEqual([[1, 3], null]);
    viewer.transport.step(0.05);
    expect([viewer.shown, viewer.hp]).toEqual([[1, 3], 1050]);
    viewer.transport.setFogViewMode('all');
    viewer.transport.step(0.05);
    expect([viewer.shown, viewer.hp]).toEqual([[1, 2, 3, 4], 1100]);
  });

  it("shows what stands in the team's fog grid, and that grid", async () => {
    const frames = match((timeMs) => ({ blueFog: sees(timeMs < 1500 ? RED_MINION.x : RED_HERO.x) }));
    const viewer = await watch({ fileFlags: 1 }, frames);
    expect(viewer.transport.getCoverage()).toMatchObject({
      viewPrecision: 'terrain_fog_approx',
      hasDualFog: true,
    });
    viewer.transport.setFogViewMode('blue');
    expect(viewer.shown).toEqual([1, 3, 4]);
    viewer.transport.step(0.5);
    // The order shows the change: the minion was removed and the hero added after the others at
    // 1500 ms.
    expect(viewer.shown).toEqual([1, 3, 2]);
    // The hero has 300 gold in the file, but an opponent must not learn that.
    expect(viewer.state.entities.get(2)!.gold).toBe(0);
    expect(viewer.fog).toEqual(sees(RED_HERO.x));
    viewer.transport.setFogViewMode('red');
    // The file contains fog for blue only, so red falls back to its own units and has no grid to
    // show.
    expect([viewer.shown, viewer.fog]).toEqual([[2, 3, 4], null]);
  });

  it('stretches the fog over the map that the file names', async () => {
    // On the long map, x = 100 is in the second column and y = 100 in the sixth row.
    const blueFog = createFogGrid();
    // With the size of the classic map, y = 100 would fall into the second row instead, and the
    // minion would stay hidden.
    const bit = 5 * 149 + 1;
    blueFog[bit >> 3] = 1 << (bit & 7);
    const stranger = { ...RED_MINION, x: 100 };
    const frames = [[{ timeMs: 0, tick: 1, entities: [stranger], blueFog }]];
    const viewer = await watch({ header: { mapId: 'aram' } }, frames);
    viewer.transport.setFogViewMode('blue');
    expect(viewer.shown).toEqual([4]);
  });

  it('shows exactly what a team saw when the file knows', async () => {
    const viewer = await watch(
      { fileFlags: 4 },
      match(() => ({ visible: { blue: [1, 2], red: [3] } })),
    );
    viewer.transport.setFogViewMode('blue');
    expect(viewer.shown).toEqual([1, 2]);
    viewer.transport.setFogViewMode('red');
    // The stored list replaces the usual rules completely: red does not even get its own hero and
    // minion.
    expect(viewer.shown).toEqual([3]);
  });

  it('reveals to a team no events and markers that it could not know', async () => {
    const marker = { timeMs: 1500, team: 'red', x: 5, y: 6 };
    const kill = {
      type: 2,
      victimId: 2,
      killerId: 1,
      multiKill: 1,
      streak: 1,
      flags: 64,
      x: 9,
      y: 9,
    } as const;
    const events = [
      kill,
      { ...kill, killerId: 3 },
      { ...kill, victimId: 4 },
      { type: 17, senderId: 2, emoteId: 1 },
    ];
    // Every frame carries the same four events, so the step after the change of view delivers them
    // again, now filtered.
    const frames = match(() => ({
      events: events.map((event) => ({ eventSeq: 1, tick: 1, event }) as never),
    }));
    const header = {
      markers: [
        { ...marker, kind: 'kill', actorId: 1 },
        { ...marker, kind: 'teamfight' },
      ],
    };
    const viewer = await watch({ header }, frames);
    expect(viewer.events).toEqual(events);
    expect(viewer.transport.getMarkers()).toEqual(header.markers);
    expect(viewer.transport.getComing()).toEqual(header.markers);
    viewer.transport.setFogViewMode('blue');
    viewer.transport.step(0.05);
    const hidden = { ...kill, x: 0, y: 0, flags: 8 };
    // Blue still learns of the hero's death, but not where it happened, and the turret's id
    // becomes 0. The death of the unseen minion and the emote of the unseen hero are left out.
    expect(viewer.events).toEqual([hidden, { ...hidden, killerId: 0, flags: 24 }]);
    expect(viewer.transport.getMarkers()).toEqual([{ timeMs: 1500, team: 'red', kind: 'kill', x: 0, y: 0 }]);
    // The playhead is at 1050 and the marker at 1500, so the list is empty because of the view,
    // not because the moment has passed.
    expect(viewer.transport.getComing()).toEqual([]);
  });
});
