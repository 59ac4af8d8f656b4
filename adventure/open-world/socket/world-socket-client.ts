/*
 * Holds one WebSocket to the world server and turns its messages into peers, boss warnings and
 * callbacks; without a connection it falls back to simulated figures. A token is fetched, the
 * socket opened, `enter` sent and a welcome awaited, in that order. Only the welcome starts the
 * stay in an area and sets the mode to online. `leaveArea` clears what belongs to that stay.
 * `step` has to run in every frame, as it measures the server's silence and moves the figures.
 * Requests made while the socket isn't open are dropped, not queued.
 */
import type { PveCombatEvent, PveTelegraph } from '#adventure/common/pve-records';
import { buildAmbientPeers, stepAmbientPeers } from '#adventure/open-world/socket/ambient-peers';
import {
  approachTargets,
  resolvePeerHeroId,
  upsertPeer,
  type WorldPeer,
} from '#adventure/open-world/socket/peers';
import type { WorldSocketCallbacks, WorldSocketStatus } from '#adventure/open-world/socket/socket-callbacks';
import { BossWarnings, isOfArea } from '#adventure/visit/boss-warnings';
import { turnAmong } from '#adventure/visit/stand-apart';
import { parseWorldFrame, readWorldPush } from '#adventure/visit/world-message-reader';
import {
  OVERTAKEN_ERROR,
  type SharedEventKind,
  TOKEN_ERRORS,
  WORLD_CHANNELS,
  WORLD_LEFT_CODE,
  WORLD_PING_MS,
  WORLD_SILENCE_SEC,
  WORLD_WS_PATH,
  type WorldBossResolve,
  type WorldBossTelegraph,
  type WorldBuild,
  type WorldChatChannel,
  type WorldPlayerRecord,
  type WorldPush,
  type WorldPushes,
  type WorldRequest,
  type WorldRequests,
  type WorldVitals,
} from '#adventure/visit/world-messages';
import { combatRequestOf } from '#adventure/visit/world-requests';
import type { RegionId } from '#adventure/world/catalog/region-records';
import type { PkMode, WorldPlayer } from '#adventure/world/state/world-records';
import { clamp } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import { pageWakeSource } from '#shared/transport/wake-events';

/** The parts of the account client used by the socket. */
export interface SocketAccount {
  readonly loggedIn: boolean;
  readonly accessToken?: string | null;
  /**
   * May yield undefined or reject; `freshToken` then falls back on `accessToken`.
   */
  ensureFreshAccessToken(): Promise<string | undefined>;
}

/** The player's data that other players see. */
export type WorldPlayerInfo = Pick<WorldRequests['enter'], 'name' | 'heroId' | 'skinId' | 'level' | 'sectId'>;

export type WorldPose = Pick<WorldPlayer, 'x' | 'y' | 'z' | 'facing' | 'flying'> &
  WorldVitals & { action?: string };

interface SocketSetup {
  account: SocketAccount;
  regionId: RegionId;
  playerInfo: WorldPlayerInfo;
  /** By default, the address of the page's own server. */
  url?: string;
}

/** How long the server may take to answer once the network is back: the connection may be that of another network. */
const ANSWER_SEC = 3;
/**
 * Allows at most 20 movement messages a second.
 */
const LEAST_MOVE_GAP_MS = 50;
const LONGEST_PING_MS = 999;
const REMEMBERED_CASTS = 128;
/** All other messages refer to the area of the last welcome. */
const OUTSIDE_AREAS: readonly string[] = [
  'world_welcome',
  'error',
  'pong',
  'world_chat',
  'world_chat_refused',
];

/**
 * The connection to other players in the same region and channel. Without it, the world runs only on the
 * device, with three simulated figures. Never reconnects by itself: call `connectIfAuthenticated` again.
 */
export class WorldSocketClient {
  readonly playerInfo: WorldPlayerInfo;
  regionId: RegionId;
  channelId = 1;
  private mode: WorldSocketStatus['mode'] = 'local';
  private pingMs: number | null = null;
  /** The player's own id on the server, from the last welcome. */
  private selfId: string | null = null;
  /** False while changing areas; messages received then refer to the previous area. */
  private isInArea = false;
  /**
   * Keyed by player id. A single entry is enough to hide all simulated figures.
   */
  private readonly realPeers = new Map<string, WorldPeer>();
  private ambientPeers: WorldPeer[];
  private readonly warnings = new BossWarnings();
  /** A cast may be announced several times but is displayed once. The oldest entries are removed. */
  private readonly seenCasts = new Set<string>();
  /**
   * Seconds added up from `step`; combat requests carry this time.
   */
  elapsed = 0;
  private socket: WebSocket | undefined;
  /** A broken connection is often not closed, but only silent. Doesn't count while the page stands still. */
  private silentSec = 0;
  private pingTimer: ReturnType<typeof setInterval> | undefined;
  private readonly stopWakeEvents: () => void;
  /**
   * Measured on the clock that the caller of `sendPlayerMove` passes in.
   */
  private lastSyncSentAt = 0;
  private sentToken: string | undefined;
  /**
   * The server has refused this player or placed them elsewhere; only another area is worth a new attempt.
   */
  private isRefused = false;
  /**
   * The player's last choice, kept across areas so that `acceptWelcome` can announce it again.
   */
  private pkMode: PkMode = 'peace';
  private disposed = false;
  /** Whether a request to enter an area has not been answered yet. */
  isEntering = false;

  constructor(
    private readonly setup: SocketSetup,
    private readonly callbacks: WorldSocketCallbacks = {},
  ) {
    // Copied, because level, sect and hero change here later and the caller's object should stay
    // as it was.
    this.playerInfo = { ...setup.playerInfo };
    this.regionId = setup.regionId;
    this.ambientPeers = buildAmbientPeers(this.regionId, this.channelId);
    this.stopWakeEvents = pageWakeSource.subscribe(() => this.askForLifeSign());
  }

  // ---------------------------------------------------------------- what the screen asks

  getStatus(): WorldSocketStatus {
    const { mode, regionId, channelId, pingMs, realPeers } = this;
    // With nobody else around and three simulated figures, `peerCount` is 3 and `realPeerCount` is
    // 0.
    const peerCount = realPeers.size || this.ambientPeers.length;
    return { mode, regionId, channelId, pingMs, peerCount, realPeerCount: realPeers.size };
  }

  getVisiblePeers(): readonly WorldPeer[] {
    return this.realPeers.size > 0 ? [...this.realPeers.values()] : this.ambientPeers;
  }

  /** See `turnAmong`. Simulated figures are no company. */
  get turn(): number | undefined {
    return this.selfId ? turnAmong(this.selfId, [...this.realPeers.keys()]) : undefined;
  }

  isSelf(id: string | null | undefined): boolean {
    return Boolean(id) && id === this.selfId;
  }

  visibleTelegraphs(local: PveTelegraph[]): PveTelegraph[] {
    const { live } = this.warnings;
    // Joined into a new array, so the local world's own list is left unchanged.
    return live.size > 0 ? [...local, ...live.values()] : local;
  }

  /** Called in every frame. */
  step(dt: number): void {
    this.elapsed += dt;
    this.warnings.step(dt);
    this.silentSec += dt;
    // Also on the way to another area, where the server alone moves the beasts.
    if (this.mode === 'online' && this.silentSec >= WORLD_SILENCE_SEC) this.giveUpServer();
    // If the server was just given up, `realPeers` is already empty and the simulated figures move
    // in this same frame.
    if (this.realPeers.size > 0) approachTargets(this.realPeers.values(), dt);
    else stepAmbientPeers(this.ambientPeers, this);
  }

  // ---------------------------------------------------------------- the connection

  /** `mayEnter` is asked once the server can be reached. */
  async connectIfAuthenticated(mayEnter?: () => Promise<boolean>): Promise<void> {
    if (this.disposed) return;
    const canConnect = !this.isRefused && this.setup.account.loggedIn && this.address();
    const token = canConnect && (await this.freshToken());
    // Asked again because the client may have been disposed of while the token was being fetched.
    if (this.disposed) return;
    if (token) this.openSocket(token, mayEnter);
    else this.goLocal();
  }

  async switchRegionOrChannel(
    regionId: RegionId,
    channel = 1,
    level?: number,
    sectId?: string | null,
  ): Promise<void> {
    // Done before the first wait, so that messages still arriving from the old area are ignored
    // while the token is fetched.
    this.leaveArea();
    this.isRefused = false;
    this.regionId = regionId;
    // NaN and 0 become channel 1, 2.9 is cut to 2, and anything above the last channel ends up in
    // the last one.
    this.channelId = clamp(Math.trunc(channel) || 1, 1, WORLD_CHANNELS);
    if (level !== undefined) this.playerInfo.level = level;
    if (sectId !== undefined) this.playerInfo.sectId = sectId;
    this.realPeers.clear();
    this.ambientPeers = buildAmbientPeers(regionId, this.channelId);
    this.report();
    const token = await this.freshToken();
    if (this.disposed) return;
    // An open socket is kept and merely sends another `enter`. Otherwise a new one is opened, or,
    // without a token or login, the world goes on locally.
    if (token && this.socket?.readyState === WebSocket.OPEN) this.sendEnter(token);
    else if (token && this.setup.account.loggedIn) this.openSocket(token);
    else this.giveUpServer();
  }

  /** Other players are informed with the next movement. */
  updatePlayerHero(heroId: string, skinId?: string): void {
    this.playerInfo.heroId = resolvePeerHeroId(heroId);
    if (skinId !== undefined) this.playerInfo.skinId = skinId;
  }

  dispose(): void {
    // Set first, because `closeSocket` and `leaveArea` read it: the server gets the code for
    // leaving, and `onAreaLeft` stays silent.
    this.disposed = true;
    this.stopWakeEvents();
    this.closeSocket();
    this.realPeers.clear();
  }

  /**
   * A refresh that fails or yields nothing falls back on the token the account already has, so
   * callers needn't handle a rejection of the refresh.
   */
  private freshToken(): Promise<string | null | undefined> {
    const { account } = this.setup;
    return account.ensureFreshAccessToken().then(
      (token) => token ?? account.accessToken,
      () => account.accessToken,
    );
  }

  private address(): string | undefined {
    if (typeof WebSocket === 'undefined') return undefined;
    if (this.setup.url) return this.setup.url;
    if (typeof location === 'undefined') return undefined;
    // A page loaded over https may not open an unencrypted WebSocket, so the protocol follows that
    // of the page.
    return `${location.protocol === 'https:' ? 'wss:' : 'ws:'}//${location.host}${WORLD_WS_PATH}`;
  }

  private openSocket(token: string, mayEnter = async () => true): void {
    // Ends the previous connection and its ping timer first, so that only one socket is in use.
    this.closeSocket();
    let socket: WebSocket;
    try {
      socket = new WebSocket(this.address()!);
    } catch {
      this.goLocal();
      return;
    }
    this.socket = socket;
    this.isEntering = true;
    // The handlers below belong to this one socket. Once it has been replaced or given up, its
    // late events must not touch the state of its successor.
    const isCurrent = () => this.socket === socket && !this.disposed;
    socket.onopen = async () => {
      // `mayEnter` can take a while, so the socket may have been replaced by the time it answers.
      // No `enter` is sent in that case, nor if the answer is no.
      if (!(await mayEnter()) || !isCurrent()) {
        socket.close();
        return;
      }
      this.sendEnter(token);
      this.sendPing();
      this.pingTimer = setInterval(() => this.sendPing(), WORLD_PING_MS);
    };
    socket.onmessage = ({ data }) => {
      const frame = isCurrent() && typeof data === 'string' && parseWorldFrame(data);
      if (!frame) return;
      // Any frame that can be parsed proves that the server is alive, even if no push can be read
      // from it. This also wipes out the seconds counted while offline, before a welcome sets the
      // mode to online; otherwise the next `step` could give up the new connection at once.
      this.silentSec = 0;
      const push = readWorldPush(frame, Date.now());
      if (push) this.accept(push);
    };
    // The `close` event that follows an error releases the socket and the timer; by then the mode
    // is local and `loseServer` has nothing left to report.
    socket.onerror = () => isCurrent() && this.loseServer();
    socket.onclose = () => {
      if (!isCurrent()) return;
      this.socket = undefined;
      clearInterval(this.pingTimer);
      this.loseServer();
    };
  }

  private askForLifeSign(): void {
    this.sendPing();
    // Leaves the server three seconds to answer the ping, since any frame sets the count back to
    // 0. `Math.max` keeps a silence that has already lasted longer from being shortened.
    this.silentSec = Math.max(this.silentSec, WORLD_SILENCE_SEC - ANSWER_SEC);
  }

  private closeSocket(): void {
    const { socket } = this;
    this.leaveArea();
    clearInterval(this.pingTimer);
    // Cleared before closing, so that the close event no longer counts as current and isn't taken
    // for a lost server.
    this.socket = undefined;
    socket?.close(this.disposed ? WORLD_LEFT_CODE : undefined);
  }

  private leaveArea(): void {
    // Several paths end here one after the other, such as a switch followed by a loss. Remembering
    // the old value makes `onAreaLeft` come once per stay, and after the state has been cleared.
    const wasInArea = this.isInArea;
    this.isEntering = false;
    this.selfId = null;
    this.isInArea = false;
    this.warnings.live.clear();
    this.seenCasts.clear();
    if (wasInArea && !this.disposed) this.callbacks.onAreaLeft?.();
  }

  private giveUpServer(): void {
    // The order matters little to the server but not here: closing drops the socket and leaves the
    // area, while the peers and the online mode are only reset by `loseServer`.
    this.closeSocket();
    this.loseServer();
  }

  private loseServer(): void {
    this.leaveArea();
    // A connection that fails before its first welcome finds the mode still local, so no change is
    // reported. `leaveArea` has to run even then, to reset `isEntering`.
    if (this.mode === 'local') return;
    this.realPeers.clear();
    this.goLocal();
  }

  private goLocal(): void {
    this.mode = 'local';
    this.pingMs = null;
    this.report();
  }

  private report(): void {
    this.callbacks.onStatusChange?.(this.getStatus());
  }

  // ---------------------------------------------------------------- what the server says

  private accept({ t, claimKey, ...message }: WorldPush): void {
    if (!this.isInArea && !OUTSIDE_AREAS.includes(t)) return;
    // Only an explicit false stops the message; without the callback it is followed. Asked after
    // the area check, so a message dropped there doesn't use up its key.
    if (claimKey !== undefined && this.callbacks.onClaimKey?.(claimKey) === false) return;
    (this.listeners[t] as (message: object) => void)(message);
  }

  /**
   * The mapped type demands a listener for each type of push, so a type added to `WorldPushes`
   * doesn't compile until it is handled here.
   */
  private readonly listeners: { [T in keyof WorldPushes]: (message: WorldPushes[T]) => void } = {
    world_welcome: (welcome) => this.acceptWelcome(welcome),
    error: ({ code }) => void this.acceptError(code),
    pong: ({ clientTs }) => {
      // Kept within what can be displayed: 0 ms becomes 1, and 1500 ms becomes 999.
      this.pingMs = clamp(Math.round(Date.now() - clientTs), 1, LONGEST_PING_MS);
      this.report();
    },
    world_player_enter: ({ player }) => this.acceptPeer(player),
    // A movement of a player not known yet adds them, just as an arrival does.
    world_player_move: ({ player }) => this.acceptPeer(player),
    world_player_leave: ({ playerId }) => {
      this.realPeers.delete(playerId);
      this.report();
    },
    world_aoi_tick: ({ mobs }) => this.callbacks.onMobsUpdate?.(mobs),
    world_nodes_update: ({ gatherNodes }) => this.callbacks.onNodesUpdate?.(gatherNodes),
    world_boss_telegraph: ({ telegraph }) => this.acceptWarning(telegraph),
    world_boss_resolve: (cast) => this.acceptImpact(cast),
    world_boss_update: ({ boss }) => this.callbacks.onBossUpdate?.(boss),
    world_combat_ack: ({ effect }) => {
      if (this.selfId && isOfArea(effect, this)) this.callbacks.onCombatEffect?.(effect);
    },
    world_combat_vfx: ({ event }) => this.callbacks.onCombatVfx?.(event),
    world_pvp_hit: (hit) => this.callbacks.onPvpHit?.(hit),
    world_pvp_kill: (kill) => {
      // The player's own death removes the warnings on display. Their casts stay in `seenCasts`,
      // so announcing one again doesn't bring it back.
      if (this.isSelf(kill.victimId)) this.warnings.live.clear();
      this.callbacks.onPvpKill?.(kill);
    },
    world_event_state: ({ event }) => this.callbacks.onSharedEventUpdate?.(event),
    world_event_end: ({ event, payouts }) => this.callbacks.onSharedEventUpdate?.(event, payouts),
    world_chat: ({ message: { senderName: sender, ...line } }) =>
      this.callbacks.onChat?.({ ...line, sender }),
    world_chat_refused: () => this.callbacks.onChatRefused?.(),
    world_squad_update: ({ squad }) => this.callbacks.onSquadUpdate?.(squad),
    world_squad_ack: ({ squad }) => this.callbacks.onSquadUpdate?.(squad),
    world_squad_dungeon_start: ({ launch }) => this.callbacks.onDungeonStart?.(launch),
    world_squad_dungeon_ack: ({ launch }) => this.callbacks.onDungeonStart?.(launch),
    world_duel_invite: ({ duel }) => this.callbacks.onDuelUpdate?.(duel),
    world_duel_started: ({ duel }) => this.callbacks.onDuelUpdate?.(duel),
    world_duel_update: ({ duel }) => this.callbacks.onDuelUpdate?.(duel),
    world_duel_ended: ({ duel }) => this.callbacks.onDuelUpdate?.(duel),
    world_duel_ack: ({ duel }) => this.callbacks.onDuelUpdate?.(duel),
  };

  private acceptPeer(record: WorldPlayerRecord): void {
    upsertPeer(this.realPeers, record);
    this.report();
  }

  private acceptWelcome(welcome: WorldPushes['world_welcome']): void {
    const { callbacks } = this;
    const { player, nearbyPlayers, mobs, gatherNodes, character, sharedEvent, boss } = welcome;
    // Ends the previous stay if there was one, and has to come before the own id is set, which it
    // would clear.
    this.leaveArea();
    this.selfId = player.id ?? null;
    this.isInArea = true;
    // The server decides where the player is; the requested region and channel remain only if it
    // names none.
    this.regionId = player.regionId ?? this.regionId;
    this.channelId = player.channelId ?? this.channelId;
    this.realPeers.clear();
    for (const peer of nearbyPlayers) upsertPeer(this.realPeers, peer);
    if (mobs) callbacks.onMobsUpdate?.(mobs);
    if (gatherNodes) callbacks.onNodesUpdate?.(gatherNodes);
    if (character) callbacks.onCharacterLoaded?.(character);
    // Called even without an event, which tells the receiver that the area has none. The other
    // parts of the welcome are passed on only if present.
    callbacks.onSharedEventUpdate?.(sharedEvent);
    if (boss) callbacks.onBossUpdate?.(boss);
    this.mode = 'online';
    // In every area, players are peaceful until they say otherwise.
    if (this.pkMode !== 'peace') this.sendPkMode(this.pkMode);
    this.report();
  }

  /** The server may have refused this area only; a later welcome is still possible. */
  private async acceptError(code: string): Promise<void> {
    this.leaveArea();
    this.realPeers.clear();
    this.goLocal();
    // Only a refused token is worth another attempt in the same area. After any other error,
    // `connectIfAuthenticated` stays local until a switch of area resets this. The socket isn't
    // closed for it, so that switch can send its `enter` over it.
    this.isRefused = !TOKEN_ERRORS.includes(code);
    if (code === OVERTAKEN_ERROR) {
      // Even another area would displace the device that has taken over.
      this.dispose();
      this.callbacks.onOvertaken?.();
    }
    if (this.isRefused) return;
    // Bypasses `freshToken`, whose fallback could return the very token that was just refused.
    const token = await this.setup.account.ensureFreshAccessToken().catch(() => undefined);
    // The same token would be refused again, resulting in an endless loop.
    if (token && token !== this.sentToken && !this.disposed) this.openSocket(token);
  }

  private acceptWarning(cast: WorldBossTelegraph): void {
    const { seenCasts } = this;
    if (!this.selfId || !isOfArea(cast, this) || seenCasts.has(cast.castId)) return;
    seenCasts.add(cast.castId);
    // A set iterates in the order of insertion, so its first value is the oldest; the 129th cast
    // pushes out the first.
    if (seenCasts.size > REMEMBERED_CASTS) seenCasts.delete(seenCasts.values().next().value!);
    this.warnings.take(cast, this);
    this.callbacks.onBossTelegraph?.(cast);
  }

  private acceptImpact(cast: WorldBossResolve): void {
    // Without a result, the health of other players isn't touched either.
    const impact = this.warnings.resolve(cast, this, this.selfId);
    if (!impact) return;
    for (const { targetId, remainingHp, maxHp } of cast.hits ?? []) {
      // Targets that aren't among the known players are skipped; a hit on the player arrives as
      // `impact.ownHit`.
      const peer = this.realPeers.get(targetId);
      if (peer) Object.assign(peer, { hp: remainingHp, maxHp });
    }
    if (impact.isPerfectDodge) this.callbacks.onPerfectDodge?.();
    this.callbacks.onBossResolve?.(impact.warning, impact.ownHit);
  }

  // ---------------------------------------------------------------- what the player does

  sendPlayerMove({ x, y, z, facing, flying, action, hp, mp, wounds }: WorldPose, nowMs: number): void {
    // A movement that comes too early is dropped, as the next call brings a newer pose anyway:
    // after one sent at 1000 ms, those at 1020 and 1040 are skipped and the one at 1060 goes out.
    if (this.socket?.readyState !== WebSocket.OPEN || nowMs - this.lastSyncSentAt < LEAST_MOVE_GAP_MS) return;
    this.lastSyncSentAt = nowMs;
    const { heroId, skinId } = this.playerInfo;
    this.send({
      t: 'move',
      x: rounded(x),
      y: rounded(y),
      z: rounded(z),
      facing: rounded(facing),
      flying,
      action: action ?? (flying ? 'fly' : 'run'),
      heroId: resolvePeerHeroId(heroId),
      skinId,
      hp,
      mp,
      wounds,
    });
  }

  /** Only call this for orders that the local world has carried out. */
  sendCombatCommand(event: PveCombatEvent): void {
    if (event.kind !== 'combat_command') return;
    const request = combatRequestOf(event, rounded(this.elapsed));
    if (request.t === 'cast_skill') {
      // A skill without an aim is aimed at the event's own position; an aim of 0 is kept.
      request.aimX ??= event.x;
      request.aimZ ??= event.z;
    }
    this.send(request);
  }

  /**
   * As arrow functions in fields, these senders keep their `this` when handed on by themselves.
   */
  sendAttack = (targetId?: string, aimX?: number, aimZ?: number) =>
    void this.send({ t: 'attack', targetId, aimX, aimZ });
  sendCastSkill = (slot: SkillKey, aimX?: number, aimZ?: number, targetId?: string) =>
    void this.send({ t: 'cast_skill', slot, aimX, aimZ, targetId });
  sendPing = () => void this.send({ t: 'ping', clientTs: Date.now() });
  sendDodge = () => void this.send({ t: 'dodge' });
  sendGatherComplete = (nodeId: string) => void this.send({ t: 'gather_complete', nodeId });
  sendPkMode = (pkMode: PkMode) => {
    // Remembered even if nothing can be sent now; the next welcome then announces it, unless it is
    // "peace".
    this.pkMode = pkMode;
    this.send({ t: 'pk_mode', pkMode });
  };
  sendSaveCharacter = (data: unknown) => void this.send({ t: 'save_character', data });
  sendBossHit = (damage: number) => void this.send({ t: 'boss_hit', damage: wholeDamage(damage) });

  // These functions return whether the message was sent.
  sendBuildSync = (build: WorldBuild) => this.send({ t: 'sync_build', ...build });
  sendChat = (channel: WorldChatChannel, text: string) => this.send({ t: 'chat', channel, text });
  sendSquadCreate = (dungeonStageId?: string) => this.send({ t: 'squad_create', dungeonStageId });
  sendSquadLeave = () => this.send({ t: 'squad_leave' });
  sendSquadStartDungeon = (stageId: string) => this.send({ t: 'squad_start_dungeon', stageId });
  sendDuelChallenge = (targetId: string) => this.send({ t: 'duel_challenge', targetId });
  sendDuelRespond = (duelId: string, accept: boolean) => this.send({ t: 'duel_respond', duelId, accept });
  sendDuelStrike = (duelId: string, damage: number, stunSec?: number) =>
    this.send({ t: 'duel_strike', duelId, damage: wholeDamage(damage), stunSec });
  sendEventStart = (kind: SharedEventKind) => this.send({ t: 'event_start', kind });
  sendEventAction = (damage: number, claimChest = false) =>
    this.send({ t: 'event_action', damage: wholeDamage(damage), claimChest });

  private sendEnter(token: string): void {
    // Kept so that `acceptError` can tell a new token from the refused one.
    this.sentToken = token;
    const { regionId, channelId, playerInfo } = this;
    const heroId = resolvePeerHeroId(playerInfo.heroId);
    // `heroId` has to follow the spread, so that the resolved id replaces the one in `playerInfo`.
    this.send({ t: 'enter', token, regionId, channelId, ...playerInfo, heroId });
  }

  private send(request: WorldRequest): boolean {
    if (this.socket?.readyState !== WebSocket.OPEN) return false;
    this.socket.send(JSON.stringify(request));
    return true;
  }
}

/**
 * Two decimals keep the messages short: 1.236 becomes 1.24.
 */
function rounded(value: number): number {
  return Math.round(100 * value) / 100;
}

/**
 * 2.5 becomes 3, while 0.4, negative values and NaN become 1.
 */
function wholeDamage(damage: number): number {
  return Math.max(1, Math.round(damage) || 1);
}
