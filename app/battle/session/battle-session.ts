import { apiClient } from '#app/account/api-client';
import { type BattleFailure, type BattleState, useBattle } from '#app/battle/battle-model';
import { joinClipRecorder } from '#app/battle/clips/battle-clips';
import { recallMutedPlayers } from '#app/battle/hud/scoreboard/player-marks';
import { PcInputController } from '#app/battle/input/pc-input-controller';
import { applyCameraLock, applySettingsToBattle } from '#app/battle/session/apply-settings';
import { addBattleChat } from '#app/battle/session/battle-chat';
import { handleBattleNotice } from '#app/battle/session/battle-notices';
import { connectOptionsOf, createTransport } from '#app/battle/session/battle-source';
import type { Companions } from '#app/battle/session/companions';
import { IdleWatch } from '#app/battle/session/idle-watch';
import { followControls, inputCallbacksOf } from '#app/battle/session/input-wiring';
import { InstantReplays } from '#app/battle/session/instant-replays';
import { endMatch, keepReplayOnLeaving } from '#app/battle/session/match-ending';
import { followPings } from '#app/battle/session/recent-pings';
import { SnapshotFeed } from '#app/battle/session/snapshot-feed';
import { Spectating } from '#app/battle/session/spectating';
import { chosenBuild } from '#app/collection/heroes/chosen-builds';
import { renewChosenBuild } from '#app/collection/heroes/saved-plans';
import { useSettings } from '#app/settings/settings-model';
import { isDebugPageMode } from '#app/shell/page-address';
import { affordableQuality } from '#app/shell/picture-quality';
import { teamNamesOf } from '#app/shell/team-names';
import { useViewport } from '#app/shell/viewport-model';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { WorkerBattleTransport } from '#battle/worker/worker-battle-transport';
import { GameClient } from '#client/game-client/game-client';
import { prefersReducedMotion } from '#client/viewport/device-kind';
import { isVirtualLandscapeActive } from '#client/viewport/virtual-landscape';
import { loadMinionSkinChoice } from '#core/catalogs/minion-skins';
import type { BattleTransport } from '#shared/transport/battle-transport';
import type { CameraMode } from '#shared/view/hud-snapshot';
import { i18n, say } from '#ui/language/i18n';
import { hasPicture } from '#ui/pictures/built-pictures';

export interface BattleCanvases {
  scene: HTMLCanvasElement;
  /** Shows bars, numbers and the touch controls. */
  overlay?: HTMLCanvasElement;
}

/**
 * A running launch: its match, view and input. Everything it learns is written to `useBattle`; everything
 * else ends with it.
 */
export class BattleSession {
  readonly transport: BattleTransport;
  readonly client: GameClient;
  readonly input: PcInputController;
  readonly spectating = new Spectating(this);
  readonly instantReplays = new InstantReplays(this);
  readonly companions: Companions = {};
  /** Spectators and players in training may be idle for as long as they like. */
  readonly idleWatch: IdleWatch | undefined;
  /** Whose match this is, even if the login ends meanwhile. */
  readonly accountId: string | undefined;
  private readonly life = new AbortController();

  constructor(
    public launch: BattleLaunchConfig,
    readonly canvases: BattleCanvases,
  ) {
    const { settings, keybinds } = useSettings.getState();
    const { modeId, spectate, localLane } = launch;
    this.accountId = launch.accountId ?? apiClient.accountId;
    this.transport = createTransport(launch);
    this.client = new GameClient({
      transport: this.transport,
      canvas3d: canvases.scene,
      canvasOverlay: canvases.overlay,
      modeId,
      cameraMode: this.cameraMode,
      quality: affordableQuality(settings.quality),
      cameraHeight: settings.cameraHeight,
      localHeroSkinId: launch.localSkinId,
      localMinionSkinId: loadMinionSkinChoice(),
      chosenBuildOf: (heroId) => chosenBuild(heroId)?.items,
      localLane,
      // Without the camera's flight, the player would wait before an empty fountain for the heroes to arrive.
      openingMeteorIntroEnabled: prefersReducedMotion() ? false : undefined,
      hasPicture,
      enableDebugPerf: isDebugPageMode,
      onFrameError: (error) => this.fail('match_stopped', error),
    });
    this.input = new PcInputController({
      engine: this.client,
      element: canvases.scene,
      settings,
      keybinds,
      isSpectate: spectate,
      callbacks: inputCallbacksOf(this),
      isVirtualLandscapeActive,
    });
    this.client.chronicle.recallHighlights(launch.pastHighlights ?? []);
    this.idleWatch = spectate || modeId === 'training' ? undefined : new IdleWatch();
    if (launch.initialDirectorStyle) this.client.director.setStyle(launch.initialDirectorStyle);
    this.listen();
    applySettingsToBattle(this);
    applyCameraLock(this);
    recallMutedPlayers(this);
    useBattle.setState({ session: this });
  }

  get disposed(): boolean {
    return this.life.signal.aborted;
  }

  /** Aborts when the session ends. */
  get signal(): AbortSignal {
    return this.life.signal;
  }

  get cameraMode(): CameraMode {
    return this.launch.spectate ? 'free' : useViewport.getState().controlMode;
  }

  get teamNames(): [blue: string, red: string] {
    const { blueTeamName, redTeamName } = teamNamesOf(this.launch);
    return [blueTeamName, redTeamName];
  }

  /** Loads and starts the battle. Never rejects: errors are stored as the battle's `failure`. */
  async run(): Promise<void> {
    const { client } = this;
    const { spectate, localHeroId } = this.launch;
    if (localHeroId && !spectate) void renewChosenBuild(localHeroId);
    try {
      await client.init(connectOptionsOf(this.launch), (percent, text) => this.showProgress(percent, text));
      if (this.disposed || useBattle.getState().result) return;
      // The match is the most reliable source, because it fills in missing choices and remembers those of
      // rejoining players.
      const spells = client.getLocalHeroRenderState()?.spells;
      if (spells) this.setSpells([...spells]);
      client.start();
      this.publish({ ready: true });
      keepReplayOnLeaving(this);
      if (this.launch.spectate) joinClipRecorder(this);
      if (this.launch.spectate) this.inviteCommentary();
      else if (this.launch.kind === 'local') this.inviteTeammateChat();
    } catch (error) {
      this.fail('load_failed', error);
      // Otherwise it would join unseen when the line is back, and the lobby would no longer call the player in.
      this.transport.disconnect();
    }
  }

  /** The bar never goes back, although an interrupted match is replayed while the view is loading. */
  showProgress(percent: number, text: string): void {
    const shown = useBattle.getState().loading.percent;
    this.publish({ loading: { percent: Math.max(shown, percent), text } });
  }

  setSpells(spells: string[]): void {
    this.launch = { ...this.launch, spells };
    this.publish({ launch: this.launch });
    applySettingsToBattle(this);
  }

  /** Only the first failure is shown, unless it is one that may resolve itself. */
  fail(kind: BattleFailure['kind'], cause?: unknown): void {
    const { failure } = useBattle.getState();
    if (failure && failure.kind !== 'context_lost') return;
    this.publish({ failure: { kind, detail: cause instanceof Error ? cause.message : cause?.toString() } });
  }

  dispose(): void {
    if (this.disposed) return;
    this.life.abort();
    this.idleWatch?.dispose();
    this.input.dispose();
    this.client.dispose();
  }

  /** Registers a function that is called when the session ends. */
  untilDisposed(unsubscribe: () => void): void {
    this.signal.addEventListener('abort', unsubscribe);
  }

  /** Players never download it, and a broadcast also works without it. */
  private inviteCommentary(): void {
    import('#app/battle/session/join-commentary')
      .then(({ joinCommentary }) => joinCommentary(this))
      .catch((error) => console.warn('The commentary could not join.', error));
  }

  private inviteTeammateChat(): void {
    import('#app/battle/session/join-teammate-chat')
      .then(({ joinTeammateChat }) => joinTeammateChat(this))
      .catch((error) => console.warn('The teammates could not join the chat.', error));
  }

  private publish(change: Partial<BattleState>): void {
    if (!this.disposed) useBattle.setState(change);
  }

  private listen(): void {
    const { client, transport, companions } = this;
    const match = client.session;
    const feed = new SnapshotFeed(this);
    const applySettings = () => applySettingsToBattle(this);
    const subscriptions = [
      client.subscribeHudState((hud) => feed.take(hud)),
      match.onNotice((code, detail) => handleBattleNotice(this, code, detail)),
      match.onGameOver((over) => {
        // Whoever comes back after the end has seen nothing that a result could show.
        if (match.frameCount > 0) endMatch(this, over);
        else if (this.launch.spectate) handleBattleNotice(this, 'not_in_match');
        else
          this.fail(
            'connection_ended',
            say('这场对局已结束，结果见个人战绩', 'This match is over. Your match history shows the result.'),
          );
      }),
      match.onChat(({ senderName: sender, text, channel }) =>
        addBattleChat([{ sender, text, channel }], match.getMatchTimeSec()),
      ),
      followPings(this),
      useSettings.subscribe(applySettings),
      useSettings.subscribe(({ settings }, before) => {
        if (settings.cameraLocked !== before.settings.cameraLocked) applyCameraLock(this);
      }),
      i18n.onChange(applySettings),
      ...followControls(this),
    ];
    for (const unsubscribe of subscriptions) this.untilDisposed(unsubscribe);
    if (transport instanceof WorkerBattleTransport) {
      transport.onLookaheadBeat((beat) =>
        companions.commentary?.ingestLookaheadBeat(beat, ...this.teamNames),
      );
    }
  }
}
