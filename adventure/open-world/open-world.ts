import { createStore, type StoreApi } from 'zustand';
import { reportActivity } from '#adventure/open-world/actions/activities';
import { stepWithRival } from '#adventure/open-world/actions/combat';
import { settleDuel } from '#adventure/open-world/actions/duels';
import { createRealmPort } from '#adventure/open-world/actions/realm';
import { Recall } from '#adventure/open-world/actions/recall';
import type { ActiveWorldDuel } from '#adventure/open-world/duels/active-duel';
import { DuelRing } from '#adventure/open-world/duels/duel-ring';
import { findPointed } from '#adventure/open-world/input/pointed-figure';
import { listenToDesk } from '#adventure/open-world/input/pointer-orders';
import { createTouchOrders } from '#adventure/open-world/input/touch-orders';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import { presentWorldEvent } from '#adventure/open-world/scene/event-presentation';
import { RegionScene } from '#adventure/open-world/scene/region-scene';
import { createServerEvents } from '#adventure/open-world/server/server-events';
import { WorldLink } from '#adventure/open-world/server/world-link';
import type { WorldSocketCallbacks, WorldSocketStatus } from '#adventure/open-world/socket/socket-callbacks';
import { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import type { WorldAccount, WorldServices } from '#adventure/open-world/world-services';
import type { CloudSaves } from '#adventure/save/cloud-saves';
import { readLocalSave } from '#adventure/save/local-world-save';
import { RewardClaimer } from '#adventure/save/reward-claimer';
import { SaveKeeper } from '#adventure/save/save-keeper';
import { ActivityWatch } from '#adventure/visit/activity-watch';
import { GameDay } from '#adventure/visit/game-day';
import { CoopRealmPanel, type CoopRealmPort } from '#adventure/visit/realm/coop-realm';
import { returnSafely } from '#adventure/visit/safe-return';
import { stepAside } from '#adventure/visit/stand-apart';
import type { WorldDuel, WorldSharedEvent } from '#adventure/visit/world-messages';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WORLD_STEP_SEC } from '#adventure/world/state/world-records';
import type { StoredSave } from '#adventure/world/state/world-save';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { type AdventureCanvases, AdventureView } from '#adventure/world-scene/adventure-view';
import type { AdventureAudio } from '#adventure/world-scene/fight-sounds';
import { keepKeyScheme, readKeyScheme } from '#adventure/world-scene/key-scheme';
import { adventureQuality } from '#adventure/world-scene/touch-hud-bridge';
import type { FrameLoop } from '#client/pacing/frame-loop';
import { inTime } from '#client/platform/patience';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import { isCovered } from '#client/viewport/open-windows';
import type { AuctionHouse } from '#shared/account-api/world';
import type { KeyScheme } from '#shared/input/key-actions';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';
import { toastStore } from '#ui/layers/toast-store';

export interface OpenWorldSetup extends WorldServices {
  heroId: string;
  /** The skin that the player has chosen for a hero. */
  skinOf(heroId: string): string | undefined;
  playerName: string;
  /** The world stored on the server; null for players without an account. */
  cloud: CloudSaves<WorldAccount> | null;
  initialSave: StoredSave | null;
  /** Begins the visit again, because the initial save is no longer the latest one. */
  loadAgain(): void;
}

/** The windows of the open world. Only one can be open, and it blocks the hero's keys. */
export type WorldPanelKind =
  | 'menu'
  | 'shop'
  | 'pavilion'
  | 'map'
  | 'activities'
  | 'heroes'
  | 'npc'
  | 'realm'
  | 'chat'
  | 'keys'
  | 'leave';

/** The data shown by the HUD and the windows. */
export interface WorldScreenState {
  snapshot: WorldSnapshot;
  cameraYaw: number;
  /** "plain" if the region's map could not be loaded. */
  region: 'loading' | 'mapped' | 'plain';
  panel: { kind: WorldPanelKind; subject?: string } | null;
  scheme: KeyScheme;
  socket: WorldSocketStatus;
  recalling: boolean;
  duel: ActiveWorldDuel | null;
  /** Challenges of other players, until they are answered. The last one is shown. */
  invitations: readonly WorldDuel[];
  sharedEvent: WorldSharedEvent | null;
  /** The server's listings when the auction house was last opened. */
  auction: AuctionHouse | null;
}

const PUBLISH_SEC = 0.2;
const COVERED_FRAME_SEC = 0.06;
/** Enough for a save that is sent again because the first answer is late. */
const LAST_SAVE_MS = 8000;

/** One visit to the open world: time, display and saving. The player's actions are in `actions/`. */
export class OpenWorld {
  readonly sceneMode = 'world';
  readonly world: WorldPlayerState;
  readonly view: AdventureView;
  readonly scene: RegionScene;
  readonly controls: WorldControls;
  readonly store: StoreApi<WorldScreenState>;
  readonly keeper: SaveKeeper;
  readonly claimer = new RewardClaimer();
  readonly audio: AdventureAudio | undefined;
  /** The player's last challenge to a duel, which may still be open. */
  challengeId: string | null = null;
  readonly socket: WorldSocketClient;
  readonly link: WorldLink;
  readonly ring: DuelRing;
  readonly recall = new Recall(this);
  readonly realm = new CoopRealmPanel();
  readonly realmPort: CoopRealmPort;
  /** Whether a request to the auction has not been answered yet. */
  isDealing = false;
  readonly lifetime = new AbortController();
  /** Whether the final save has been made. */
  private hasLeft = false;
  private readonly activities = new ActivityWatch();
  readonly loop: FrameLoop;
  private unsteppedSec = 0;
  private unpublishedSec = 0;
  private undrawnSec = 0;
  private readonly day: GameDay;

  constructor(
    canvases: AdventureCanvases,
    readonly setup: OpenWorldSetup,
  ) {
    const { heroId, playerName, initialSave: save, settings, account, device, cloud } = setup;
    const world = new WorldPlayerState({ heroId, playerName, save, now: Date.now });
    returnSafely(world);
    this.world = world;
    this.day = new GameDay(world, cloud !== null);
    // The save may continue with another hero than the one selected in the lobby.
    const skinId = setup.skinOf(world.player.heroId);
    this.view = new AdventureView(canvases, adventureQuality(settings.quality));
    this.scene = new RegionScene(this.view, world, skinId);
    this.controls = new WorldControls(world, this.view.orbit);
    this.controls.scheme = readKeyScheme(device, 'world');
    const { player } = world;
    const info = {
      name: player.name,
      heroId: player.heroId,
      skinId,
      level: player.level,
      sectId: world.sect.sectId,
    };
    const events: WorldSocketCallbacks = {};
    this.socket = new WorldSocketClient({ account, regionId: player.region, playerInfo: info }, events);
    this.ring = new DuelRing({
      world,
      findPeer: (id) => this.socket.getVisiblePeers().find((peer) => peer.id === id),
      strike: (...blow) => void this.socket.sendDuelStrike(...blow),
      onEnd: (hasWon) => settleDuel(this, hasWon),
    });
    this.store = createStore<WorldScreenState>(() => ({
      snapshot: world.getSnapshot(),
      cameraYaw: 0,
      region: 'loading',
      panel: null,
      scheme: this.controls.scheme,
      socket: this.socket.getStatus(),
      recalling: false,
      duel: null,
      invitations: [],
      sharedEvent: null,
      auction: null,
    }));
    this.keeper = new SaveKeeper({
      world,
      device,
      cloud,
      isClaiming: () => this.claimer.pending,
      onFailure: (isBlocked) =>
        isBlocked
          ? this.showPanel('leave')
          : this.notice('存档未确认，请稍后重试', "Your progress isn't confirmed yet"),
      loadAgain: setup.loadAgain,
    });
    this.realmPort = createRealmPort(this);
    this.audio = setup.audio;
    Object.assign(events, createServerEvents(this));
    this.link = new WorldLink(this.socket, world, this.keeper);
    const { signal } = this.lifetime;
    listenToDesk(this, signal);
    // What can't reach the server in time is kept on the device.
    addEventListener('pagehide', () => this.save(), { signal });
    // Players who come back learn at once if another device has gone on meanwhile. A device that wakes may have no line yet.
    const canSave = () => document.hidden || navigator.onLine;
    document.addEventListener('visibilitychange', () => canSave() && this.save(), { signal });
    void this.loadRegionScene().then(() => tellOfOtherProgress(this));
    this.loop = this.view.createLoop(this, settings.fpsCap);
    this.loop.start();
  }

  /** Shows the region that the player is in. */
  async loadRegionScene(): Promise<void> {
    const regionId = this.world.player.region;
    this.store.setState({ region: 'loading' });
    this.controls.letGo();
    const region = await this.scene.load(regionId);
    if (!region || this.lifetime.signal.aborted) return;
    // Done while the loading screen is visible, because it takes noticeable time.
    this.world.prepareFight();
    const { x, y, z } = this.world.player;
    this.view.orbit.update(x, y, z, 1);
    this.store.setState({ region });
    this.publish();
    void this.scene.readySkills();
  }

  /**
   * Updates the scene and the server. Players also change region with another hero, or when a practice run
   * ends.
   */
  enterNewRegion(): void {
    void this.loadRegionScene();
    this.link.follow();
  }

  get touchOrders(): TouchHudCallbacks {
    return createTouchOrders(this);
  }

  showPanel(kind: WorldPanelKind, subject?: string): void {
    this.controls.letGo();
    this.store.setState({ panel: { kind, subject } });
  }

  closePanel(): void {
    this.store.setState({ panel: null });
  }

  /** The menu belongs to the selected player. In a duel, that is the opponent. */
  closePeerMenu(): void {
    const { activeTargetId } = this.world.player;
    const isPeer = this.socket.getVisiblePeers().some(({ id }) => id === activeTargetId);
    if (isPeer && !this.ring.duel) this.controls.select(null);
  }

  setScheme(scheme: KeyScheme): void {
    this.controls.scheme = scheme;
    keepKeyScheme(this.setup.device, 'world', scheme);
    this.store.setState({ scheme });
  }

  /** Updates the data shown by the panels, and the scene if the player is in another region now. */
  publish(): void {
    this.unpublishedSec = 0;
    const { world, view, ring } = this;
    if (this.scene.regionId !== world.player.region) this.enterNewRegion();
    this.store.setState({
      snapshot: world.getSnapshot(),
      cameraYaw: view.orbit.yaw,
      recalling: this.recall.isRunning,
      duel: ring.duel && { ...ring.duel },
    });
  }

  shake(intensity: number, durationSec: number): void {
    if (this.setup.settings.screenShake) this.view.orbit.addShake(intensity, durationSec);
  }

  notice(zh: string, en: string): void {
    this.setup.onToast(say(zh, en));
  }

  save(): void {
    void this.keeper.save(true);
  }

  /** Returns true if the player can leave: the world has been saved, and the question is still open. */
  async saveAndLeave(): Promise<boolean> {
    const { panel } = this.store.getState();
    const isSaved = await inTime(this.keeper.save(true), LAST_SAVE_MS).catch(() => false);
    this.hasLeft = isSaved && panel === this.store.getState().panel;
    if (this.hasLeft) this.stop();
    return this.hasLeft;
  }

  groundUnder(at: Pick<MouseEvent, 'clientX' | 'clientY'>): ScenePoint | null {
    return this.view.groundUnder(at, this.world.player.groundY);
  }

  /** Must be called before the mouse's position on the ground is used. */
  aimAtPointer(): void {
    const { controls, view, world } = this;
    const point = view.groundUnderPointer(world.player.groundY);
    if (!point) return;
    const { x, z } = findPointed(this) ?? point;
    controls.aimPoint = { x, z };
  }

  /** Everything a frame does except drawing. */
  advance(dtSec: number): void {
    const { world, controls, store, ring, link, socket } = this;
    const nowMs = performance.now();
    const { region, panel } = store.getState();
    const isLoading = region === 'loading';
    const isInRealm = panel?.kind === 'realm' && this.realm.isFighting && world.player.alive;
    if (!isLoading && !isInRealm) this.unsteppedSec += dtSec;
    const wasAlive = world.player.alive;
    for (; this.unsteppedSec >= WORLD_STEP_SEC; this.unsteppedSec -= WORLD_STEP_SEC) {
      stepWithRival(this, nowMs);
      ring.step();
    }
    // Friends who fell in one fight rise at the same point.
    if (!wasAlive && world.player.alive) stepAside(world, socket.turn);
    for (const event of world.drainCombatEvents()) {
      presentWorldEvent(event, this);
      link.report(event);
    }
    const ended = this.activities.step(world, !isLoading && !toastStore.getState());
    if (ended === 'stopped')
      this.notice('上一场奇遇已中止，没有奖励', 'Your last activity ended without a reward');
    else if (ended) reportActivity(this, ended);
    link.step(dtSec, nowMs, isLoading ? undefined : this.scene.player.state);
    this.recall.step(dtSec);
    this.followRealm();
    if (controls.aimSlot) this.aimAtPointer();
    this.scene.update(
      controls,
      {
        peers: socket.getVisiblePeers(),
        telegraphs: socket.visibleTelegraphs(world.telegraphs),
        duel: ring.duel,
      },
      dtSec,
    );
    this.keeper.step(dtSec);
    this.day.step(dtSec);
    this.unpublishedSec += dtSec;
    if (this.unpublishedSec >= PUBLISH_SEC) this.publish();
  }

  private followRealm(): void {
    const { setup, realm, realmPort, store } = this;
    const news = setup.cloud && realm.follow(realmPort, store.getState().panel?.kind === 'realm');
    if (news) setup.onToast(translate(news));
  }

  /**
   * While the loading screen is visible, nothing is drawn, so that the region loads faster. Behind a window that
   * covers nearly everything, a few frames a second spare the battery.
   */
  draw(): void {
    const { scene, view } = this;
    if (this.store.getState().region === 'loading') return;
    this.undrawnSec += scene.clock.dtSec;
    if (isCovered(view.canvases.scene)) {
      if (this.undrawnSec < COVERED_FRAME_SEC) return;
      scene.clock.dtSec = this.undrawnSec;
      // The device isn't slow.
      view.renderer.resetPerfSmoothing();
    }
    this.undrawnSec = 0;
    scene.draw();
  }

  stop(): void {
    this.loop.stop();
  }

  dispose(): void {
    this.stop();
    this.lifetime.abort();
    if (!this.hasLeft) this.save();
    this.socket.dispose();
    this.scene.dispose();
    this.view.dispose();
  }
}

/** Players who have just signed in, or played on another device, may miss progress in the world they find. */
function tellOfOtherProgress(open: OpenWorld): void {
  const { cloud, device } = open.setup;
  if (cloud?.isOvertaken)
    open.notice(
      '其他设备已更新九州进度，本机若有未上传的部分，已不再保留',
      'Another device has played on. Anything that this one had not uploaded is gone.',
    );
  else if (cloud?.isFirstVisit && readLocalSave(device))
    open.notice(
      '此账号将开始新的旅程；离线时的进度仍在本机，在山门「离线进入」即可继续',
      'This account starts a new journey. Your offline one is still here: choose "Play offline" at the gate.',
    );
}
