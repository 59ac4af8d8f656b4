import { randomUUID } from 'node:crypto';
import type { SharedEventKind, WorldSharedEvent } from '#adventure/visit/world-messages';
import { worldActivities } from '#adventure/world/catalog/activities';
import type { Area } from './area';

interface RunningEvent extends WorldSharedEvent {
  kind: SharedEventKind;
  progress: number;
  goal: number;
  remainingSec: number;
}

interface Participant {
  roleId: string;
  identity: { accountId: string; name: string };
  state: { player: { level: number } };
}

/** Damage required from all players together, as the number of seconds one starting hero would need. */
const GOAL_SECONDS: Record<SharedEventKind, number> = {
  treasure_goblin: 5,
  demon_tide: 30,
  sky_chest: 40,
  battle_royale: 25,
};
const DAMAGE_PER_SEC = { base: 60, perLevel: 25 };
const MOST_DAMAGE_AT_ONCE = 1500;
/** Shorter events are not rewarded. */
const SHORTEST_SEC = 10;
/** A part of the reward is the same for all participants. The rest depends on their damage. */
const EQUAL_PART = 0.4;
const REPORT_SEC = 1;

/** The event of an area that a player has started for everyone. There can only be one. */
export class SharedEvents {
  current: RunningEvent | undefined;
  /** The keys are player ids, so that the progress is kept after a reconnect. */
  private readonly damage = new Map<string, { name: string; accountId: string; share: number }>();
  private runSec = 0;
  private unreportedSec = 0;

  constructor(private readonly area: Pick<Area, 'tell' | 'announce'>) {}

  start({ identity, state }: Participant, kind: SharedEventKind): void {
    if (this.current) return;
    const { nameZh, nameEn, durationSec } = activityOf(kind);
    this.damage.clear();
    this.runSec = 0;
    this.current = {
      kind,
      nameZh,
      nameEn,
      progress: 0,
      eventId: randomUUID(),
      status: 'active',
      starterName: identity.name,
      goal: GOAL_SECONDS[kind] * (DAMAGE_PER_SEC.base + DAMAGE_PER_SEC.perLevel * state.player.level),
      remainingSec: durationSec,
    };
    this.report();
  }

  act(
    { roleId, identity: { name, accountId } }: Participant,
    { damage, claimChest }: { damage: number; claimChest: boolean },
  ): void {
    const { current } = this;
    if (!current) return;
    const share = Math.min(damage, MOST_DAMAGE_AT_ONCE);
    // Devices report their own damage, so nobody's counts for more than the whole event.
    const total = Math.min(current.goal, (this.damage.get(roleId)?.share ?? 0) + share);
    this.damage.set(roleId, { name, accountId, share: total });
    // Everyone gets the chest, no matter who opens it.
    const isOpened = claimChest && current.kind === 'sky_chest';
    current.progress = isOpened ? current.goal : Math.min(current.goal, current.progress + share);
  }

  step(dt: number): void {
    const { current } = this;
    if (!current) return;
    this.runSec += dt;
    this.unreportedSec += dt;
    current.remainingSec = Math.max(0, current.remainingSec - dt);
    if (current.progress >= current.goal && this.runSec >= SHORTEST_SEC) this.end('completed');
    else if (current.remainingSec === 0) this.end('expired');
    else if (this.unreportedSec >= REPORT_SEC) this.report();
  }

  private report(): void {
    this.unreportedSec = 0;
    this.area.tell({ t: 'world_event_state', event: this.current! });
  }

  private end(status: 'completed' | 'expired'): void {
    const event = { ...this.current!, status };
    this.current = undefined;
    const payouts = status === 'completed' ? this.payouts(activityOf(event.kind).rewardStonesBase) : [];
    const winners = payouts.length > 0 ? [...this.damage.values()].map(({ accountId }) => accountId) : [];
    this.area.announce({ t: 'world_event_end', event, payouts }, winners);
  }

  private payouts(reward: number) {
    const total = [...this.damage.values()].reduce((sum, { share }) => sum + share, 0);
    return [...this.damage].map(([playerId, { name, share }]) => ({
      playerId,
      name,
      stones: Math.round(reward * (EQUAL_PART + ((1 - EQUAL_PART) * share) / total)),
    }));
  }
}

function activityOf(kind: SharedEventKind) {
  return worldActivities.find(({ id }) => id === kind)!;
}
