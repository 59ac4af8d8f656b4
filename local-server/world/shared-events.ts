import { randomUUID } from 'node:crypto';
import type { SharedEventKind, WorldSharedEvent } from '#adventure/session/world-messages';
import { worldActivities } from '#adventure/world/catalog/activities';
import type { Area } from './area';
import type { Visitor } from './visitor';

interface RunningEvent extends WorldSharedEvent {
  kind: SharedEventKind;
  starterId: string;
  progress: number;
  goal: number;
  remainingSec: number;
}

/** The damage that all must do together. */
const GOALS: Record<SharedEventKind, number> = {
  treasure_goblin: 6000,
  demon_tide: 12_000,
  sky_chest: 4000,
  battle_royale: 15_000,
};
const MOST_DAMAGE_AT_ONCE = 1500;
/** Everybody who helped has the same part of the reward; the rest goes by damage. */
const EQUAL_PART = 0.4;
const REPORT_SEC = 1;

/** The one event of an area that a player has started for all. */
export class SharedEvents {
  current: RunningEvent | undefined;
  private readonly damage = new Map<Visitor, number>();
  private unreportedSec = 0;

  constructor(private readonly area: Area) {}

  start({ roleId, identity }: Visitor, kind: SharedEventKind): void {
    if (this.current) return;
    const { nameZh, nameEn, durationSec } = worldActivities.find(({ id }) => id === kind)!;
    this.damage.clear();
    this.current = {
      ...{ kind, nameZh, nameEn, starterId: roleId, progress: 0 },
      eventId: randomUUID(),
      status: 'active',
      starterName: identity.name,
      goal: GOALS[kind],
      remainingSec: durationSec,
    };
    this.report();
  }

  act(visitor: Visitor, { damage, claimChest }: { damage: number; claimChest: boolean }): void {
    const { current } = this;
    if (!current) return;
    const share = Math.min(damage, MOST_DAMAGE_AT_ONCE);
    this.damage.set(visitor, (this.damage.get(visitor) ?? 0) + share);
    current.progress = Math.min(current.goal, current.progress + share);
    // The chest is everybody's, whoever opens it.
    const isWon = current.kind === 'sky_chest' ? claimChest : current.progress >= current.goal;
    if (isWon) this.end('completed');
  }

  step(dt: number): void {
    if (!this.current) return;
    this.current.remainingSec -= dt;
    this.unreportedSec += dt;
    if (this.current.remainingSec <= 0) this.end('expired');
    else if (this.unreportedSec >= REPORT_SEC) this.report();
  }

  private report(): void {
    this.unreportedSec = 0;
    this.area.tell({ t: 'world_event_state', event: this.current! });
  }

  private end(status: 'completed' | 'expired'): void {
    const event = { ...this.current!, status };
    const { rewardStonesBase } = worldActivities.find(({ id }) => id === event.kind)!;
    const total = [...this.damage.values()].reduce((sum, share) => sum + share, 0);
    const payouts = [...this.damage].map(([{ roleId, identity }, share]) => ({
      name: identity.name,
      playerId: roleId,
      stones: Math.round(rewardStonesBase * (EQUAL_PART + ((1 - EQUAL_PART) * share) / total)),
    }));
    this.current = undefined;
    this.area.tell({ t: 'world_event_end', event, payouts: status === 'completed' ? payouts : [] });
  }
}
