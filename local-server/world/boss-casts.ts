import type { PveTelegraph } from '#adventure/common/pve-records';
import type { WorldBossHit, WorldPush } from '#adventure/visit/world-messages';
import type { Area } from './area';
import type { Visitor } from './visitor';

interface LiveCast {
  warning: PveTelegraph;
  hits: WorldBossHit[];
}

/**
 * Marked areas of attacks by elites and bosses. An attack starts with the player the mob is fighting;
 * afterwards it affects everyone, and the shared rules calculate the result for each player.
 */
export class BossCasts {
  private readonly live = new Map<string, LiveCast>();
  private count = 0;

  constructor(private readonly area: Area) {}

  /** The current attacks, for players who have just arrived. */
  liveWarnings(): PveTelegraph[] {
    return [...this.live.values()].map(({ warning }) => ({ ...warning }));
  }

  /** Adds the attacks that mobs have started against this player. */
  announceNew({ state }: Visitor): void {
    const { area } = this;
    for (const warning of state.telegraphs) {
      if (warning.fromPlayer || this.live.has(warning.id)) continue;
      warning.id = `${area.regionId}_${area.channelId}_${++this.count}`;
      this.live.set(warning.id, { warning: { ...warning }, hits: [] });
      for (const other of area.visitors.values())
        if (other.state !== state) other.state.telegraphs.push({ ...warning });
      area.tell(this.describe(warning));
    }
  }

  /** Players are only hit by attacks that they were shown. */
  showTo({ identity }: Visitor): void {
    for (const { warning } of this.live.values()) identity.send(this.describe(warning));
  }

  private describe(warning: PveTelegraph): WorldPush {
    const { id: castId, sourceId, shape, x, z, dirX, dirZ, radius, color } = warning;
    const duration = warning.duration - warning.elapsed;
    const telegraph = { castId, sourceId, shape, x, z, dirX, dirZ, radius, duration, color };
    return { t: 'world_boss_telegraph', telegraph: { ...telegraph, ...this.area.key } };
  }

  /** A player's skill has broken the cast of a mob. */
  cancelBrokenBy({ state }: Visitor, dt: number): void {
    if (!state.player.alive) return;
    for (const { warning } of this.live.values()) {
      const isDue = warning.elapsed + dt >= warning.duration;
      if (!isDue && !state.telegraphs.some(({ id }) => id === warning.id))
        this.end(warning, { cancelled: true });
    }
  }

  /** The hit of the mob's attack that takes effect in this step. */
  noteHit(sourceId: string, hit: Omit<WorldBossHit, 'cc'>): void {
    for (const { warning, hits } of this.live.values()) {
      const cc = hit.ccDuration > 0 ? warning.cc : 'none';
      if (warning.sourceId === sourceId) hits.push({ ...hit, cc });
    }
  }

  /** Must be called after the step of all players. */
  step(dt: number): void {
    for (const { warning, hits } of this.live.values()) {
      warning.elapsed += dt;
      if (warning.elapsed >= warning.duration) this.end(warning, { cancelled: false, hits });
    }
  }

  private end(
    { id: castId, sourceId }: PveTelegraph,
    outcome: { cancelled: boolean; hits?: WorldBossHit[] },
  ): void {
    this.live.delete(castId);
    for (const { state, identity } of this.area.visitors.values()) {
      state.telegraphs = state.telegraphs.filter(({ id }) => id !== castId);
      const perfectDodge = state.recentTelegraphDodgeIds.has(castId);
      const resolve = { castId, sourceId, perfectDodge, ...outcome, ...this.area.key };
      identity.send({ t: 'world_boss_resolve', ...resolve } satisfies WorldPush);
    }
  }
}
