import type { AdventureSession } from '#adventure/session/adventure-session';
import { CLIP } from '#adventure/session/unit-poses';
import { BossWarnings } from '#adventure/visit/boss-warnings';
import { HeroReport, vitalsOf } from '#adventure/visit/hero-report';
import { standApart, turnAmong } from '#adventure/visit/stand-apart';
import { parseWorldFrame, readWorldPush } from '#adventure/visit/world-message-reader';
import {
  OVERTAKEN_ERROR,
  WORLD_SILENCE_SEC,
  type WorldCombatVfx,
  type WorldPlayerRecord,
  type WorldPush,
  type WorldPushes,
  type WorldRequest,
} from '#adventure/visit/world-messages';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { isNativeRosterHero } from '#core/catalogs/native-roster';

/* In seconds since the start of the session. */
const RETRY_SEC = 4;
const PING_SEC = 5;
const MOVE_SEC = 0.05;

/**
 * The session's connection to other players. The app owns the actual socket: it opens a new one whenever
 * `epoch` increases, closes it when `closedEpoch` reaches its number, and sends the packets in each frame.
 */
export class ShellSocket {
  /** The player's id on the server; empty until the server has welcomed the player. */
  serverId = '';
  channel = 1;
  epoch = 0;
  closedEpoch = 0;
  /** Last measured latency in milliseconds. */
  ping = 0;
  packets: string[] = [];
  readonly peers = new Map<string, WorldPlayerRecord>();
  readonly warnings = new BossWarnings();
  /** From the welcome on. */
  private hero: HeroReport | undefined;
  private connecting = false;
  /** Whether the connection was renewed without the player's doing. */
  private isReturning = false;
  private nextMove = 0;
  private nextPing = 0;
  private nextConnect = 0;
  private lastPacket = 0;

  constructor(private readonly session: AdventureSession) {}

  /** The world shared with other players; null on a device without a server and during quest drills. */
  private get sharedWorld(): WorldPlayerState | null {
    const { online, hasSocket, world } = this.session;
    return online && hasSocket && !world?.activeQuestDrill ? world : null;
  }

  reconnect(isReturning = false): void {
    this.disconnect();
    this.isReturning = isReturning;
    // Two devices of one player would keep displacing each other.
    if (!this.sharedWorld || this.session.visit?.isBlocked) return;
    this.lastPacket = this.session.elapsed;
    this.epoch++;
    this.connecting = true;
  }

  disconnect(): void {
    this.closedEpoch = Math.max(this.closedEpoch, this.epoch);
    this.serverId = '';
    this.connecting = false;
    this.packets = [];
    this.forgetOthers();
    this.session.world?.setOnline(false);
    this.nextConnect = this.session.elapsed + RETRY_SEC;
  }

  /** See `turnAmong`. */
  get turn(): number | undefined {
    return turnAmong(this.serverId, [...this.peers.keys()]);
  }

  /** Nothing is sent before the server has welcomed the player. */
  send(message: WorldRequest): void {
    if (this.serverId) this.packets.push(JSON.stringify(message));
  }

  /** Called in every frame. */
  step(dtSec: number): void {
    const { elapsed } = this.session;
    this.warnings.step(dtSec);
    const isOpen = this.connecting || this.serverId !== '';
    if (isOpen && elapsed - this.lastPacket >= WORLD_SILENCE_SEC) this.disconnect();
    else if (!isOpen && elapsed >= this.nextConnect) this.reconnect(true);
    if (!this.serverId) return;
    this.hero?.follow();
    if (elapsed >= this.nextPing) {
      this.nextPing = elapsed + PING_SEC;
      this.send({ t: 'ping', clientTs: Date.now() });
    }
    if (elapsed >= this.nextMove) {
      this.nextMove = elapsed + MOVE_SEC;
      this.tellPlace();
    }
  }

  incoming(kind: string, data: string): void {
    const world = this.sharedWorld;
    if (!world) return;
    if (kind === 'open') void this.enter(world);
    else if (kind === 'close') this.disconnect();
    else {
      const frame = parseWorldFrame(data);
      if (!frame) return;
      this.lastPacket = this.session.elapsed;
      const push = readWorldPush(frame, Date.now());
      if (push) this.hear(world, push);
    }
  }

  private async enter({ player, sect }: WorldPlayerState): Promise<void> {
    const { epoch } = this;
    // If the player has gone on with another device, this one can't save any more, and must not displace it.
    const mayEnter = !this.isReturning || (await this.session.visit?.keeper.save(true));
    if (epoch !== this.epoch || !this.connecting) return;
    if (!mayEnter) {
      this.disconnect();
      return;
    }
    const { region: regionId, heroId, level } = player;
    const { name, token } = this.session;
    const request: WorldRequest = {
      t: 'enter',
      token,
      regionId,
      channelId: this.channel,
      heroId,
      name,
      level,
      sectId: sect.sectId,
    };
    this.packets.push(JSON.stringify(request));
  }

  private tellPlace(): void {
    const { world, clip, poseUntil, time, running } = this.session;
    if (!world) return;
    const { x, y, z, facing, flying, heroId } = world.player;
    const pose = clip === CLIP.attack ? 'attack' : 'cast';
    const action = time < poseUntil ? pose : running ? 'run' : 'idle';
    this.send({ t: 'move', x, y, z, facing, flying, action, heroId, ...vitalsOf(world) });
  }

  private hear(world: WorldPlayerState, push: WorldPush): void {
    if (push.t === 'world_welcome') this.welcome(world, push);
    else if (this.serverId) this.follow(world, push);
    else if (push.t === 'error') this.disconnect();
  }

  private welcome(world: WorldPlayerState, welcome: WorldPushes['world_welcome']): void {
    const { player, nearbyPlayers, mobs, gatherNodes, boss } = welcome;
    if (!player.id || player.regionId !== world.player.region) return;
    this.connecting = false;
    this.serverId = player.id;
    this.channel = player.channelId ?? this.channel;
    world.setOnline(true);
    this.nextMove = this.nextPing = this.session.elapsed;
    this.hero = new HeroReport(world, (build) => this.send({ t: 'sync_build', ...build }));
    this.hero.begin();
    this.forgetOthers();
    for (const peer of nearbyPlayers) this.admit(world, peer);
    const otherIds = nearbyPlayers.map(({ id }) => id);
    standApart(world, [...this.peers.values()], turnAmong(player.id, otherIds));
    if (mobs) world.applyServerMobs(mobs);
    if (gatherNodes) world.applyServerGatherNodes(gatherNodes);
    if (boss) world.applyServerBoss(boss);
  }

  private follow(world: WorldPlayerState, push: WorldPush): void {
    const area = { regionId: world.player.region, channelId: this.channel };
    switch (push.t) {
      case 'pong':
        this.ping = Math.max(0, Date.now() - push.clientTs);
        break;
      case 'error':
        if (push.code === OVERTAKEN_ERROR) this.session.visit?.keeper.writer.giveWay();
        break;
      case 'world_player_enter':
      case 'world_player_move':
        this.admit(world, push.player);
        break;
      case 'world_player_leave':
        this.peers.delete(push.playerId);
        break;
      case 'world_aoi_tick':
        world.applyServerMobs(push.mobs);
        break;
      case 'world_nodes_update':
        world.applyServerGatherNodes(push.gatherNodes);
        break;
      case 'world_boss_update':
        world.applyServerBoss(push.boss);
        break;
      case 'world_combat_ack':
        if (push.effect.channelId === this.channel) world.applyServerCombatEffect(push.effect);
        break;
      case 'world_pvp_hit':
        // Players cannot fight each other in native apps.
        world.ignoreServerHit(push);
        break;
      case 'world_pvp_kill':
        // Nor does the hero fall. Without the key in a save, the page would be told again and again.
        if (push.claimKey && push.victimId === this.serverId) world.noteClaimKey(push.claimKey);
        break;
      case 'world_combat_vfx':
        this.strike(world, push.event);
        break;
      case 'world_boss_telegraph':
        this.warnings.take(push.telegraph, area);
        break;
      case 'world_boss_resolve': {
        const impact = this.warnings.resolve({ ...push, hits: push.hits ?? [] }, area, this.serverId);
        if (impact?.isPerfectDodge) world.recordPerfectDodgeExternal();
        if (impact) world.applyServerBossImpact(impact.warning, impact.ownHit);
        break;
      }
    }
  }

  private strike(world: WorldPlayerState, event: WorldCombatVfx): void {
    const { kind, sourceId, targetId, targetHp, x, z, aimX = x, aimZ = z } = event;
    if (kind === 'mob_hit' && targetId === this.serverId && targetHp !== undefined)
      world.applyServerMobImpact({ ...event, targetHp });
    const { marks, time } = this.session;
    if (sourceId !== this.serverId) marks.flash({ x: aimX, z: aimZ }, { time, side: 'red' });
  }

  /** The native app has no models for other heroes. */
  private admit({ player }: WorldPlayerState, peer: WorldPlayerRecord): void {
    const { id, regionId, channelId, heroId = '' } = peer;
    const isHere = regionId === player.region && channelId === this.channel;
    if (id !== this.serverId && isHere && isNativeRosterHero(heroId)) this.peers.set(id, peer);
  }

  private forgetOthers(): void {
    this.peers.clear();
    this.warnings.live.clear();
  }
}
