import { randomInt } from 'node:crypto';
import { groundDistance } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import type {
  AreaKey,
  WorldBossState,
  WorldPush,
  WorldPushes,
  WorldRequests,
} from '#adventure/visit/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { holdMob, stepMob } from '#adventure/world/state/fight/local-mobs';
import { MOB_RANKS, mobRank } from '#adventure/world/state/fight/mob-ranks';
import { GATHERING, regrowNodes } from '#adventure/world/state/progress/gathering';
import { createRegionEntities } from '#adventure/world/state/region-entry';
import type { ServerMob } from '#adventure/world/state/server-patches';
import type { BossDamageEntry, GatherNode, WorldMob } from '#adventure/world/state/world-records';
import { AoiGrid } from '#adventure/world/terrain/aoi-grid';
import { noteFault } from '../frame/fault-log';
import { BossCasts } from './boss-casts';
import { PlayerFights } from './player-fights';
import { SharedEvents } from './shared-events';
import type { Visitor } from './visitor';

const STEPS_PER_MOB_LIST = 3;
const STEPS_PER_FULL_LIST = 30;
const STEPS_PER_BOSS_REPORT = 15;
const MOVES_PER_DISTANT_REPORT = 5;
const STEPS_PER_FIGHT_REPORT = 15;
const NEAR = 45;
/** Tolerance, because the player may have moved before the message arrived. */
const GATHER_SLACK = 2;

/** How an area reaches its players when they are away. */
export interface AreaPost {
  /** Tells the player something that must neither be missed nor happen twice. */
  report(accountId: string, push: WorldPush): void;
  /** Owes the players the reward for the end of a mob's life. */
  rewardKill(mob: WorldMob, accountIds: Iterable<string>): void;
}

/** One channel of a region, with the mobs, plants and bosses shared by all its players. */
export class Area {
  readonly mobs: WorldMob[];
  readonly gatherNodes: GatherNode[];
  readonly aoi = new AoiGrid<WorldMob>(32);
  readonly bossDamage = new Map<string, BossDamageEntry>();
  readonly visitors = new Map<string, Visitor>();
  /** The accounts of those who have hit each mob since it last appeared. They keep their share when they leave. */
  private readonly strikers = new Map<string, Set<string>>();
  private readonly dead = new Set<WorldMob>();
  /** Random, so that a restarted server does not repeat the number of an earlier life. */
  private nextLife = randomInt(2 ** 40);
  readonly casts = new BossCasts(this);
  readonly fights = new PlayerFights(this);
  readonly events = new SharedEvents(this);
  private steps = 0;
  private emptySince: number | undefined;
  /** The last state sent of each mob. */
  private readonly told = new Map<string, string>();

  constructor(
    readonly regionId: RegionId,
    readonly channelId: number,
    private readonly post: AreaPost,
  ) {
    const { mobs, gatherNodes } = createRegionEntities(regionId);
    this.mobs = mobs;
    this.gatherNodes = gatherNodes;
    for (const mob of mobs) {
      mob.life = this.nextLife++;
      this.aoi.upsert(mob);
    }
  }

  get key(): AreaKey {
    return { regionId: this.regionId, channelId: this.channelId };
  }

  tell(push: WorldPush, except?: Visitor): void {
    for (const visitor of this.visitors.values()) if (visitor !== except) visitor.identity.send(push);
  }

  /** Also tells the players concerned, wherever they are, what they must not miss. */
  announce(push: WorldPush, accountIds: readonly string[]): void {
    for (const accountId of accountIds) this.post.report(accountId, push);
    for (const { identity } of this.visitors.values())
      if (!accountIds.includes(identity.accountId)) identity.send(push);
  }

  /** `owedKills`: earlier deaths of mobs, whose reward the player's last save does not include. */
  enter(visitor: Visitor, owedKills: readonly ServerMob[] = []): void {
    const nearbyPlayers = [...this.visitors.values()].map((other) => other.toRecord());
    this.visitors.set(visitor.roleId, visitor);
    visitor.identity.send({
      t: 'world_welcome',
      player: { id: visitor.roleId, regionId: this.regionId, channelId: this.channelId },
      nearbyPlayers,
      mobs: [...owedKills, ...this.mobs.map((mob) => this.describeTo(visitor, mob))],
      gatherNodes: this.gatherNodes,
      // This message also requests the hero's build.
      character: { heroId: visitor.state.player.heroId },
      sharedEvent: this.events.current,
      boss: this.describeBoss(),
    });
    this.casts.showTo(visitor);
    this.tell({ t: 'world_player_enter', player: visitor.toRecord() }, visitor);
  }

  /** Applies the time in which nobody was here. */
  catchUp(now: number): void {
    if (this.emptySince === undefined) return;
    const dt = (now - this.emptySince) / 1000;
    this.emptySince = undefined;
    this.regrow(dt);
    for (const mob of this.mobs) if (!mob.alive) mob.respawnTimer = countDown(mob.respawnTimer, dt);
    this.events.step(dt);
  }

  leave(visitor: Visitor, now: number): void {
    if (this.visitors.get(visitor.roleId) !== visitor) return;
    this.visitors.delete(visitor.roleId);
    if (this.visitors.size === 0) this.emptySince = now;
    this.tell({ t: 'world_player_leave', playerId: visitor.roleId });
  }

  /** Nearby players receive every change, others only some reports. Devices also report a hero who stands still. */
  move(visitor: Visitor, pose: WorldRequests['move']): void {
    visitor.move(pose);
    const isForAll = ++visitor.moves % MOVES_PER_DISTANT_REPORT === 0;
    const push: WorldPush = { t: 'world_player_move', player: visitor.toRecord() };
    const text = JSON.stringify(push);
    if (!isForAll && text === visitor.lastReport) return;
    visitor.lastReport = text;
    for (const other of this.visitors.values()) {
      if (other === visitor) continue;
      if (isForAll || groundDistance(other.state.player, pose) < NEAR) other.identity.send(push);
    }
  }

  /** The client adds the gathered goods; the server only updates the plant for everyone. */
  gather({ state }: Visitor, nodeId: string): void {
    const node = this.gatherNodes.find(({ id }) => id === nodeId);
    if (!node?.available || groundDistance(state.player, node) > GATHERING.reach + GATHER_SLACK) return;
    node.available = false;
    node.respawnTimer = node.respawnSec;
    this.tell({ t: 'world_nodes_update', gatherNodes: [node] });
  }

  step(dt: number): void {
    for (const visitor of this.visitors.values()) {
      try {
        this.stepVisitor(visitor, dt);
      } catch (error) {
        // An error of one hero must not stop the world for others.
        noteFault('world', error);
        visitor.identity.end('INTERNAL');
      }
    }
    this.casts.step(dt);
    this.rewardKills();
    this.stepMobs(dt);
    this.regrow(dt);
    this.events.step(dt);
    this.steps++;
    if (this.steps % STEPS_PER_MOB_LIST === 0) this.tellOfMobs(this.steps % STEPS_PER_FULL_LIST === 0);
    if (this.steps % STEPS_PER_BOSS_REPORT === 0) this.tellOfBoss();
  }

  private stepVisitor(visitor: Visitor, dt: number): void {
    const hasActed = this.fights.around(visitor, () => visitor.step(dt));
    this.casts.cancelBrokenBy(visitor, dt);
    this.report(visitor);
    const isFollowed = visitor.fightHealth !== undefined && this.steps % STEPS_PER_FIGHT_REPORT === 0;
    if (hasActed || isFollowed) visitor.identity.send({ t: 'world_combat_ack', effect: visitor.toEffect() });
  }

  private rewardKills(): void {
    for (const mob of this.mobs) {
      if (mob.alive || this.dead.has(mob)) continue;
      this.dead.add(mob);
      this.post.rewardKill(mob, this.strikers.get(mob.id) ?? []);
    }
  }

  /**
   * Each mob reacts to the nearest player in reach, and waits for one who is cut off unless others are in reach.
   * Nothing moves while no player is alive.
   */
  private stepMobs(dt: number): void {
    const living = [...this.visitors.values()].filter(({ state }) => state.player.alive);
    // Otherwise a boss would only fight the one whom it can't hurt.
    const targets = living.filter(({ state, isSheltered }) => !state.player.flying && !isSheltered);
    const exposed = targets.filter(({ isCutOff }) => !isCutOff);
    const cutOff = targets.filter(({ isCutOff }) => isCutOff);
    for (const mob of this.mobs) {
      const foe = nearest(mob, exposed);
      if (mob.alive && isInReach(mob, nearest(mob, cutOff)) && !isInReach(mob, foe)) {
        holdMob(mob, dt);
        continue;
      }
      const prey = foe ?? nearest(mob, living);
      if (!prey) return;
      const wasDead = !mob.alive;
      stepMob(prey.state, mob, dt);
      if (wasDead && mob.alive) {
        this.dead.delete(mob);
        this.strikers.delete(mob.id);
        mob.life = this.nextLife++;
        if (mob.isWorldBoss) this.bossDamage.clear();
      }
      if (prey.state.combatEvents.length > 0) this.report(prey);
      if (mob.aggroState === 'cast') this.casts.announceNew(prey);
    }
  }

  /** Reports the hits on and by the player. */
  private report(visitor: Visitor): void {
    const { state, roleId, identity } = visitor;
    const { player } = state;
    let caster: string | undefined;
    for (const event of state.drainCombatEvents()) {
      const { kind, x, z, sourceId = '', targetId, color } = event;
      const damage = Math.round(event.value ?? 0);
      if (kind === 'telegraph_detonate') caster = event.sourceId;
      else if (kind === 'skill_cast') {
        const aim = { aimX: event.targetX, aimZ: event.targetZ };
        this.show(visitor, { kind: 'skill', sourceId: roleId, x, z, color, ...aim });
      } else if (kind !== 'damage' && kind !== 'crit') continue;
      else if (targetId !== roleId) {
        const hits = [{ targetId: targetId!, damage }];
        this.noteShare(identity.accountId, targetId!);
        this.show(visitor, { kind: 'hit', sourceId: roleId, x, z, color, hits });
      } else {
        const { hp: targetHp, maxHp: targetMaxHp, stunTimer: ccDuration } = player;
        const respawnSec = player.alive ? undefined : player.respawnTimer;
        const outcome = { targetId, damage, respawnSec, ...visitor.noteWound(event.value ?? 0) };
        if (caster !== undefined)
          this.casts.noteHit(caster, { ...outcome, remainingHp: targetHp, maxHp: targetMaxHp, ccDuration });
        else {
          const strike = { kind: 'mob_hit', sourceId, x: player.x, z: player.z };
          this.tell({ t: 'world_combat_vfx', event: { ...strike, ...outcome, targetHp, targetMaxHp } });
        }
      }
    }
  }

  private noteShare(accountId: string, mobId: string): void {
    const strikers = this.strikers.get(mobId) ?? new Set();
    this.strikers.set(mobId, strikers.add(accountId));
  }

  /** Whether the player is rewarded when the mob dies. */
  private hasShare({ identity }: Visitor, mob: WorldMob): boolean {
    return this.strikers.get(mob.id)?.has(identity.accountId) ?? false;
  }

  /** The player who caused the event has already seen it. */
  private show(visitor: Visitor, event: WorldPushes['world_combat_vfx']['event']): void {
    if (this.visitors.size > 1) this.tell({ t: 'world_combat_vfx', event }, visitor);
  }

  private regrow(dt: number): void {
    const gone = this.gatherNodes.filter(({ available }) => !available);
    if (gone.length === 0) return;
    regrowNodes({ gatherNodes: gone }, dt);
    const gatherNodes = gone.filter(({ available }) => available);
    if (gatherNodes.length > 0) this.tell({ t: 'world_nodes_update', gatherNodes });
  }

  /**
   * Sends the mobs near each player: usually only those that have changed, and regularly all of them. Deaths are also
   * sent to everyone who is rewarded for them.
   */
  private tellOfMobs(isFull: boolean): void {
    const changed = new Set<string>();
    for (const mob of this.mobs) {
      const text = JSON.stringify(describeMob(mob));
      if (this.told.get(mob.id) !== text) changed.add(mob.id);
      this.told.set(mob.id, text);
    }
    for (const visitor of this.visitors.values()) {
      const { x, z } = visitor.state.player;
      const around = new Set(this.aoi.queryNineGrid(x, z));
      const mobs = this.mobs.filter((mob) =>
        around.has(mob)
          ? isFull || changed.has(mob.id)
          : changed.has(mob.id) && !mob.alive && this.hasShare(visitor, mob),
      );
      if (mobs.length === 0) continue;
      visitor.identity.send({ t: 'world_aoi_tick', mobs: mobs.map((mob) => this.describeTo(visitor, mob)) });
    }
  }

  private describeTo(visitor: Visitor, mob: WorldMob): ServerMob {
    const record = describeMob(mob);
    return mob.alive ? record : { ...record, hasShare: this.hasShare(visitor, mob) };
  }

  private tellOfBoss(): void {
    const boss = this.describeBoss();
    const text = JSON.stringify(boss);
    if (boss && this.told.get('') !== text) this.tell({ t: 'world_boss_update', boss });
    this.told.set('', text);
  }

  private describeBoss(): WorldBossState | undefined {
    const boss = this.mobs.find(({ isWorldBoss }) => isWorldBoss);
    if (!boss) return undefined;
    const { id: bossId, hp, maxHp, alive } = boss;
    const leaderboard = [...this.bossDamage.values()].sort((a, b) => b.damage - a.damage);
    return { bossId, hp, maxHp, alive, leaderboard };
  }
}

function nearest(mob: WorldMob, visitors: readonly Visitor[]): Visitor | undefined {
  let found: Visitor | undefined;
  let least = Infinity;
  for (const visitor of visitors) {
    const distance = groundDistance(mob, visitor.state.player);
    if (distance >= least) continue;
    least = distance;
    found = visitor;
  }
  return found;
}

function isInReach(mob: WorldMob, visitor: Visitor | undefined): boolean {
  return !!visitor && groundDistance(mob, visitor.state.player) < MOB_RANKS[mobRank(mob)].aggroRadius;
}

function describeMob(mob: WorldMob): ServerMob {
  // The fields are listed one by one, because some engines are slow with objects created by a spread.
  return {
    id: mob.id,
    life: mob.life,
    alive: mob.alive,
    aggroState: mob.aggroState,
    // Enough to see each blow, without a report for every step until the next one.
    attackCooldown: Math.round(mob.attackCooldown),
    maxHp: mob.maxHp,
    hp: Math.ceil(mob.hp),
    x: rounded(mob.x),
    y: rounded(mob.y),
    z: rounded(mob.z),
    facing: rounded(mob.facing),
    respawnTimer: Math.ceil(mob.respawnTimer),
    stunTimer: rounded(mob.stunTimer),
    slowTimer: rounded(mob.slowTimer),
    knockupTimer: rounded(mob.knockupTimer),
  };
}

function rounded(value: number): number {
  return Math.round(100 * value) / 100;
}
