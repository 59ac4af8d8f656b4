import type { AreaKey, WorldPush } from '#adventure/visit/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { PLAYER_FIGHT_SEC } from '#adventure/world/state/fight/player-fights';
import type { WorldMob } from '#adventure/world/state/world-records';
import { keepKill, keepMessage, openKills, openMessages } from '../adventure/world-outbox';
import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';
import { Area, type AreaPost } from './area';
import { Duels } from './duels';
import { SteadySteps } from './steady-steps';
import type { Visitor } from './visitor';

/**
 * All channels of all regions. They are created when the first player arrives. While they are empty, they do not run;
 * the next player to arrive finds what has happened in the meantime.
 */
export class Areas implements AreaPost {
  readonly duels = new Duels(this);
  private readonly areas = new Map<string, Area>();
  /** The health of heroes whose players left during a fight with another player, by account. */
  private readonly unfinishedFights = new Map<string, { health: number; until: number }>();
  private readonly steps: SteadySteps;

  constructor(private readonly server: Server) {
    this.steps = new SteadySteps(server, (dt) => this.step(dt));
  }

  get visitors(): Visitor[] {
    return [...this.areas.values()].flatMap(({ visitors }) => [...visitors.values()]);
  }

  open({ regionId, channelId }: AreaKey & { regionId: RegionId }): Area {
    const key = `${regionId}_${channelId}`;
    const area = this.areas.get(key) ?? new Area(regionId, channelId, this);
    this.areas.set(key, area);
    this.steps.start();
    return area;
  }

  enter(visitor: Visitor): void {
    const { accountId, send } = visitor.identity;
    const player = { server: this.server, accountId };
    const fight = this.unfinishedFights.get(accountId);
    this.unfinishedFights.delete(accountId);
    if (fight && this.server.clock.steady() < fight.until) visitor.resumeFight(fight.health);
    visitor.area.catchUp(this.server.clock.steady());
    visitor.area.enter(visitor, openKills(player));
    this.duels.resume(visitor);
    for (const push of openMessages(player)) if (isAbout(visitor, push)) send(push);
  }

  /** What changes the player's saved world is told again on each arrival until a save includes it. */
  report(accountId: string, push: WorldPush): void {
    const kept = this.keep(accountId, push);
    this.visitors
      .find((visitor) => isAbout(visitor, kept) && visitor.identity.accountId === accountId)
      ?.identity.send(kept);
  }

  /** While the disk is full, the message is at least sent to players who are there. */
  private keep(accountId: string, push: WorldPush): WorldPush {
    try {
      return keepMessage({ server: this.server, accountId }, push);
    } catch (error) {
      noteFault('world', error);
      return push;
    }
  }

  rewardKill(mob: WorldMob, accountIds: Iterable<string>): void {
    keepKill(this.server, mob, accountIds);
  }

  leave(visitor: Visitor, going: { mayReturn: boolean }): void {
    const { fightHealth: health, identity } = visitor;
    const until = this.server.clock.steady() + PLAYER_FIGHT_SEC * 1000;
    if (health !== undefined) this.unfinishedFights.set(identity.accountId, { health, until });
    visitor.area.leave(visitor, this.server.clock.steady());
    this.duels.leave(visitor, going);
  }

  private step(dt: number): boolean {
    let isInhabited = false;
    for (const area of this.areas.values()) {
      if (area.visitors.size === 0) continue;
      isInhabited = true;
      try {
        area.step(dt);
      } catch (error) {
        noteFault('world', error);
      }
    }
    return isInhabited;
  }
}

/** An account has a role in each region, and must hear of it as the same one. */
function isAbout({ roleId }: Visitor, push: WorldPush): boolean {
  return JSON.stringify(push).includes(JSON.stringify(roleId));
}

function createAreas(server: Server): Areas {
  return new Areas(server);
}

export function areasOf(server: Server): Areas {
  return server.state(createAreas);
}
