import { createStore, type StoreApi } from 'zustand';
import { listenToDesk } from '#adventure/open-world/input/pointer-orders';
import { createTouchOrders } from '#adventure/open-world/input/touch-orders';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import { writeLocalSave } from '#adventure/open-world/saving/local-save';
import { type Presenters, presentWorldEvent } from '#adventure/open-world/scene/event-presentation';
import { RegionScene } from '#adventure/open-world/scene/region-scene';
import type { WorldServices } from '#adventure/open-world/world-services';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WORLD_STEP_SEC } from '#adventure/world/state/world-records';
import type { StoredSave } from '#adventure/world/state/world-save';
import type { WorldSnapshot } from '#adventure/world/state/world-snapshot';
import { type AdventureCanvases, AdventureView } from '#adventure/world-scene/adventure-view';
import { adventureQuality, createAdventureTouchHud } from '#adventure/world-scene/touch-hud-bridge';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import { clamp } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { KeyScheme } from '#shared/input/key-actions';
import { say } from '#ui/language/i18n';

export interface OpenWorldSetup extends WorldServices {
  heroId: string;
  skinId?: string;
  playerName: string;
  initialSave: StoredSave | null;
}

/** The windows of the world. One is open at a time, and while it is, no key reaches the hero. */
export type WorldPanelKind = 'map' | 'heroes' | 'npc' | 'leave';

/** What the panels round the scene show. */
export interface WorldScreenState {
  snapshot: WorldSnapshot;
  cameraYaw: number;
  region: 'loading' | 'mapped' | 'plain';
  panel: { kind: WorldPanelKind; subject?: string } | null;
  scheme: KeyScheme;
}

const FRAMING = { distance: 17.5, pitch: 0.62 };
/** After a stall the world goes on where it was, rather than catching up. */
const LONGEST_FRAME_SEC = 0.1;
const PUBLISH_SEC = 0.2;

/** One visit to the open world: its clock, its picture and what the player does in it. */
export class OpenWorld {
  readonly world: WorldPlayerState;
  readonly view: AdventureView;
  readonly scene: RegionScene;
  readonly controls: WorldControls;
  readonly store: StoreApi<WorldScreenState>;
  readonly keybinds: WorldServices['keybinds'];
  /** Where the mouse was last, until the next frame has found the ground under it. */
  pointer: MouseEvent | null = null;
  lastTouch: MouseEvent | null = null;
  private readonly presenters: Presenters;
  private readonly lifetime = new AbortController();
  private frameRequest = 0;
  private lastFrameMs = performance.now();
  private unsteppedSec = 0;
  private unpublishedSec = 0;

  constructor(
    canvases: AdventureCanvases,
    private readonly setup: OpenWorldSetup,
  ) {
    const { heroId, skinId, playerName, initialSave: save, settings, keybinds } = setup;
    this.keybinds = keybinds;
    this.world = new WorldPlayerState({ heroId, playerName, save, now: Date.now });
    this.view = new AdventureView(canvases, adventureQuality(settings.quality));
    const { orbit } = this.view;
    Object.assign(orbit, FRAMING, { targetDistance: FRAMING.distance, targetPitch: FRAMING.pitch });
    this.scene = new RegionScene(this.view, this.world, skinId);
    this.controls = new WorldControls(this.world, orbit);
    this.store = createStore<WorldScreenState>(() => ({
      snapshot: this.world.getSnapshot(),
      cameraYaw: 0,
      region: 'loading',
      panel: null,
      scheme: this.controls.scheme,
    }));
    const audio = setup.createAudio?.();
    audio?.syncVoiceManifest();
    this.presenters = {
      scene: this.scene,
      audio,
      shake: (...shake) => settings.screenShake && orbit.addShake(...shake),
    };
    listenToDesk(this, this.lifetime.signal);
    void this.loadRegion();
    this.frameRequest = requestAnimationFrame(this.onFrame);
  }

  /** Shows the region that the player is in. */
  async loadRegion(): Promise<void> {
    const { player } = this.world;
    this.store.setState({ region: 'loading' });
    this.controls.letGo();
    const region = await this.scene.load(player.region);
    if (!region || this.lifetime.signal.aborted) return;
    this.view.orbit.update(player.x, player.y, player.z, 1);
    this.store.setState({ region });
    this.publish();
  }

  /** With a layout the world is played by touch, without one by keys and mouse. */
  setTouchLayout(layoutProfile: HudLayoutProfile | null): void {
    const { view, setup } = this;
    view.setTouchHud(
      layoutProfile &&
        createAdventureTouchHud(
          { ...view, ...setup, layoutProfile, sceneMode: 'world' },
          createTouchOrders(this),
        ),
    );
  }

  showPanel(kind: WorldPanelKind, subject?: string): void {
    this.controls.letGo();
    this.store.setState({ panel: { kind, subject } });
  }

  closePanel(): void {
    this.store.setState({ panel: null });
  }

  publish(): void {
    this.unpublishedSec = 0;
    this.store.setState({ snapshot: this.world.getSnapshot(), cameraYaw: this.view.orbit.yaw });
  }

  notice(zh: string, en: string): void {
    this.setup.onToast(say(zh, en));
  }

  save(): void {
    writeLocalSave(this.setup.device, this.world.serialize());
  }

  groundUnder(at: { clientX: number; clientY: number }): ScenePoint | null {
    return this.view.groundUnder(at, this.world.player.groundY);
  }

  levelUpSkill(slot: SkillKey): void {
    if (!this.world.levelUpSkill(slot)) return;
    this.presenters.audio?.playBuy();
    this.publish();
    this.save();
  }

  claimReward(_kind: 'quest', id: string): void {
    if (this.world.claimQuestReward(id)) this.notice('奖励已到账', 'Rewards received');
    else this.notice('暂不可领取，请检查任务进度', 'Not available yet');
    this.publish();
    this.save();
  }

  switchHero(heroId: string): void {
    const { world, scene } = this;
    const { region } = world.player;
    if (!world.switchHero(heroId)) return;
    const { player, heroProfile } = world;
    scene.player.swapAppearance(`hero_${player.heroId}`);
    if (player.region !== region) void this.loadRegion();
    scene.visuals?.spawnBurst('pillar', player.x, player.z, heroProfile.accentColor, 3, 0.65);
    this.publish();
    this.closePanel();
    this.save();
    const { nameZh } = heroProfile;
    this.notice(
      `⚔ 已切换独立角色：${nameZh} (Lv.${player.level} · ${Math.floor(player.gold)}G)`,
      `Switched Hero: ${nameZh} (Lv.${player.level})`,
    );
  }

  toggleFlight(): void {
    if (this.world.flightLockSec > 0) this.notice('战斗结束 3 秒后可御剑', 'Flight unlocks 3s after combat');
    else this.controls.order({ toggleFlight: true });
  }

  recall(): void {
    const { region } = this.world.player;
    const { x, z } = worldRegions[region].spawnPoint;
    this.travelTo(region, x, z);
  }

  travelTo(region: RegionId, x?: number, z?: number): void {
    const { spawnPoint } = worldRegions[region];
    const isNew = region !== this.world.player.region;
    this.world.teleportTo(region, x ?? spawnPoint.x, z ?? spawnPoint.z);
    this.closePanel();
    if (isNew) void this.loadRegion();
    this.publish();
    this.save();
  }

  /** A frame, but for its drawing. */
  advance(dtSec: number): void {
    const { world, controls, store } = this;
    const nowMs = performance.now();
    if (store.getState().region !== 'loading') this.unsteppedSec += dtSec;
    for (; this.unsteppedSec >= WORLD_STEP_SEC; this.unsteppedSec -= WORLD_STEP_SEC) controls.step(nowMs);
    for (const event of world.drainCombatEvents()) presentWorldEvent(event, this.presenters);
    if (this.pointer) {
      controls.aimPoint = this.groundUnder(this.pointer) ?? controls.aimPoint;
      this.pointer = null;
    }
    this.scene.update(controls, dtSec);
    this.unpublishedSec += dtSec;
    if (this.unpublishedSec >= PUBLISH_SEC) this.publish();
  }

  stop(): void {
    cancelAnimationFrame(this.frameRequest);
  }

  dispose(): void {
    this.stop();
    this.lifetime.abort();
    this.save();
    this.scene.dispose();
    this.presenters.audio?.dispose();
    this.view.dispose();
  }

  private readonly onFrame = (nowMs: number): void => {
    this.frameRequest = requestAnimationFrame(this.onFrame);
    this.advance(clamp((nowMs - this.lastFrameMs) / 1000, 0.001, LONGEST_FRAME_SEC));
    this.lastFrameMs = nowMs;
    this.scene.draw();
  };
}
