import { BattleClient } from '#battle/client/battle-client';
import { OfflineCoreTransport } from '#battle/host/offline-core-transport';
import { isNativeRosterHero } from '#core/catalogs/native-roster';
import { clamp } from '#core/kernel/geometry';
import { BattleView } from '#native/battle-view';
import type { HostPingMarker, HostStatus } from '#native/host-frame';
import type { HostRun } from '#native/host-run';
import type { HostPlatformShim } from '#native/platform-shim';
import { PlayerInputs } from '#native/player-inputs';
import { attachOfflineBots, buildNativeBotRoster } from '#native/rosters';
import type { BattleStartConfig } from '#native/start-config';
import { WsBattleTransport } from '#shared/transport/ws-battle-transport';
import type { WireOrder } from '#shared/wire/command-record';
import { CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

const LOCAL_PLAYER = 'player';
const MAX_FRAME_SEC = 0.16;
const LOADED = 100;

const KICKS: ReadonlySet<string> = new Set([
  'other_device_login',
  'logout_all',
  'password_changed',
  'reuse_detected',
]);
const REFUSALS: ReadonlySet<string> = new Set([
  'not_in_match',
  'replaced',
  'tribunal_sanction',
  'anti_addiction_blocked',
]);

/** A running battle (local, online or spectated) and everything belonging to it. */
export class BattleRun implements HostRun {
  status: HostStatus = '';
  /** The server has refused the access token, and the app has not provided a new one yet. */
  needTokenRefresh = false;
  hasEnded = false;
  isInvalid = false;
  private readonly client: BattleClient;
  private readonly view: BattleView;
  private readonly inputs: PlayerInputs;
  private hasCheckedRoster = false;
  /** By the numbers of their orders. */
  private readonly ownPings = new Map<number, HostPingMarker>();
  /** The socket epoch whose server knows that this side has loaded. */
  private loadedEpoch = 0;
  private accessToken: string;
  /** Ends the wait for the app's answer to `needTokenRefresh`. */
  private takeAccess = (): void => {};

  constructor(
    config: BattleStartConfig,
    private readonly platform: HostPlatformShim,
  ) {
    this.accessToken = config.token;
    const transport = config.matchId ? new WsBattleTransport(platform) : openLocalMatch(config, platform);
    this.client = new BattleClient(transport, platform);
    this.view = new BattleView(this.client, platform, config);
    this.inputs = new PlayerInputs(this.client, (order) => this.send(order));
    this.client.onGameOver(({ invalid }) => {
      this.hasEnded = true;
      this.isInvalid = invalid;
    });
    this.client.onNotice((code) => this.takeNotice(code));
    this.client.onCmdAck(({ seq, code }) => {
      // The team has not seen it.
      if (code === CmdRejectCode.PingLimit) this.view.feed.dropPing(this.ownPings.get(seq));
    });
    const refreshToken = async () => {
      // The server would refuse the old token again, and that ends the battle.
      if (this.needTokenRefresh) await new Promise<void>((resolve) => (this.takeAccess = resolve));
      return this.accessToken;
    };
    this.client.connect({ ...config.given, ...(config.matchId && { refreshToken }) }).catch(() => {
      // While the transport is reconnecting, the battle has not failed.
      const { state } = this.client.getNetworkQuality();
      if (state !== 'connecting' && state !== 'reconnecting') this.fail();
    });
  }

  stop(): void {
    this.client.disconnect();
  }

  frame(dtSec: number): string {
    const { client, platform } = this;
    platform.runDueTimers();
    client.update(clamp(dtSec, 0, MAX_FRAME_SEC));
    const { state } = client.getNetworkQuality();
    if (state === 'closed') this.fail();
    if (state === 'connected' && platform.socketEpoch !== this.loadedEpoch) {
      this.loadedEpoch = platform.socketEpoch;
      client.transport.sendLoadProgress(LOADED);
    }
    this.checkRoster();
    if (!this.hasEnded) this.inputs.step();
    return JSON.stringify(this.view.buildHostFrame(this));
  }

  /** A battle that is over, or that ended for another reason, has not failed. */
  private fail(): void {
    if (!this.hasEnded && this.status === '') this.status = 'failed';
  }

  /** Once, when the heroes are known: the shells must be able to show them all. */
  private checkRoster(): void {
    const heroes = this.hasCheckedRoster ? [] : this.client.getMatchRosterHeroes();
    if (heroes.length === 0) return;
    this.hasCheckedRoster = true;
    if (!heroes.every(({ heroId }) => isNativeRosterHero(heroId))) this.status = 'unsupported';
  }

  private takeNotice(code: string): void {
    if (KICKS.has(code)) this.status = 'kicked';
    else if (REFUSALS.has(code)) this.status = 'failed';
    else if (code === 'auth_failed') {
      // The app provided the same token again, so it has no better one.
      if (this.needTokenRefresh) this.status = 'failed';
      this.needTokenRefresh = true;
    }
  }

  updateAccess(token: string): void {
    if (token && token !== this.accessToken) this.needTokenRefresh = false;
    this.accessToken = token;
    this.takeAccess();
  }

  incoming(kind: string, data: string): void {
    this.platform.deliver(kind, data);
  }

  action(kind: string, x: number, y: number, n: number): void {
    if (!this.hasEnded) this.inputs.take(kind, x, y, n);
  }

  private send(order: WireOrder): void {
    const { client, view } = this;
    if (order.type === WireCommandType.Ping)
      this.ownPings.set(client.nextCmdSeq, view.feed.addPing(order, client.getViewerTeam()));
    client.sendCommand(order);
  }
}

function openLocalMatch(config: BattleStartConfig, platform: HostPlatformShim): OfflineCoreTransport {
  const { hero: heroId, modeId, aiTier, seed, chosen } = config;
  const heroes = buildNativeBotRoster({ ...chosen, heroId, playerId: LOCAL_PLAYER, modeId });
  const transport = new OfflineCoreTransport({ platform, localPlayerId: LOCAL_PLAYER, modeId, seed, heroes });
  attachOfflineBots(transport.world, heroes, LOCAL_PLAYER, aiTier);
  return transport;
}
