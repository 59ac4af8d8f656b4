/*
 * Turns a running match into replay bytes by sending each tick through the same encoding that a
 * client would receive. A frame is encoded from the world, decoded again into state kept between
 * frames, and handed to the recorder. Metadata is set once at construction, so the players must be
 * seated by then. `capture` has to run after every tick that the replay should contain, and
 * exporting comes last because it reads the winner from the world.
 */
import { writeFileSync } from 'node:fs';
import { FrameEncoder } from '#battle/host/frame-encoder';
import type { PlayTeam } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import { decodeEventBlock } from '#shared/wire/event-codec';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import type { Player } from './match-seats';

/** Records a match from the view of a spectator who sees everything. */
export class MatchRecording {
  private readonly frames: FrameEncoder;
  /**
   * Carried from one frame to the next: each decode updates it, and `capture` reads the entities
   * and global stats from it.
   */
  private readonly held = createSnapshotDecodeState();
  private readonly recorder = new ReplayRecorder({ maxBodyBytes: Number.POSITIVE_INFINITY });

  constructor(
    private readonly world: MatchWorld,
    players: readonly Player[],
  ) {
    this.frames = new FrameEncoder(world, { heroId: 0, team: 'blue', spectates: true });
    this.recorder.setMatchMeta({
      matchId: `match_${world.modeId}_${world.rng.seed}`,
      mapId: world.map.variant,
      modeId: world.modeId,
      players: players.map(({ hero }) => ({
        entityId: hero.id,
        playerId: hero.playerId!,
        name: hero.name,
        heroId: hero.heroId!,
        skinId: '',
        team: hero.team as PlayTeam,
        isBot: true,
      })),
    });
    this.recorder.setRecordingContext({ recordedView: 'all' });
  }

  /** Call this after each tick instead of draining the events; it returns them. */
  capture(): readonly MatchEvent[] {
    const { frames, held, world } = this;
    const { snapshotBytes, eventBytes, rawEvents } = frames.encode(false);
    // Decoding must come before recording, since it brings `held` up to this tick.
    const { serverTick, matchTimeDeci } = decodeSnapshotFrame(snapshotBytes, held);
    this.recorder.capture({
      serverTick,
      timeMs: world.timeSec * 1000,
      matchTimeDeci,
      entities: held.entities,
      globalStats: held.globalStats,
      freshEvents: eventBytes && decodeEventBlock(eventBytes),
    });
    return rawEvents;
  }

  toBytes(): Uint8Array {
    // An export that yields nothing becomes an empty array, so `write` then creates an empty file.
    return this.recorder.exportBytes(this.world.winner) ?? new Uint8Array();
  }

  write(path: string): void {
    writeFileSync(path, this.toBytes());
  }
}
