/*
 * Owns the 3D context of one showcase and everything drawn in it. `loadHeroShowcaseModel` turns
 * the current props into a model, `present` puts it on the anchor, and the frame loop then
 * advances hero, stage and camera before drawing. Props and store are read afresh from the shared
 * instance, so callers change those first and then call the matching method. The loop runs only
 * while a model is shown, in sight and not paused. After `dispose` the object cannot be used
 * again, because its context is given up.
 */
import {
  ACESFilmicToneMapping,
  Group,
  PMREMGenerator,
  Scene,
  WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { baseCameraDistance, presetView } from '#app/collection/showcase/camera-framing';
import { type HeroModelSource, resolveHeroModelUrl } from '#app/collection/showcase/hero-model-source';
import { ShowcaseCamera } from '#app/collection/showcase/showcase-camera';
import { ShowcaseHero } from '#app/collection/showcase/showcase-hero';
import { ShowcaseStage } from '#app/collection/showcase/showcase-stage';
import { accentOf, type ShowcaseInstance } from '#app/collection/showcase/showcase-state';
import { framingOf } from '#app/collection/showcase/showcase-tables';
import { useSettings } from '#app/settings/settings-model';
import { AssetManager } from '#client/assets/asset-manager';
import { FrameLoop } from '#client/pacing/frame-loop';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { disposeObjectResources } from '#client/render/object-resources';
import { isSoftwareDriver } from '#client/render/software-driver';
import { applySkinTint } from '#client/units/skins/hero-skin-material';
import { isBehindWindow } from '#client/viewport/open-windows';

/**
 * Minimum time between frames without a graphics card. The animation keeps its speed but is drawn less often.
 */
const SOFTWARE_FRAME_MS = 400;
/**
 * Duration in seconds of the effect with which a hero appears on a pedestal.
 */
const SUMMON_SEC = 0.42;
/**
 * A stall of 0.3 s moves everything by just 0.05 s, so the hero does not jump when frames resume.
 */
const LONGEST_STEP_SEC = 0.05;

/** Draws one showcase. The constructor throws if there is no 3D. */
export class HeroShowcaseScene {
  private readonly renderer = new WebGLRenderer({
    antialias: true,
    alpha: true,
    powerPreference: 'high-performance',
  });
  /**
   * Fields are initialised from top to bottom, so this must stay below `renderer`, and the
   * constructor body can already rely on it.
   */
  private readonly isSoftware = isSoftwareDriver(this.renderer.getContext());
  private readonly platform = choosePlatformAdapter();
  private readonly assets = new AssetManager({ platform: this.platform });
  private readonly loop = new FrameLoop(this.platform, (dtSec) => this.stepHeroShowcaseFrame(dtSec));
  private readonly scene = new Scene();
  /** Carries the hero, so that it can be rotated and can appear with an effect. */
  private readonly anchor = new Group();
  private readonly stage: ShowcaseStage;
  private readonly camera: ShowcaseCamera;
  private readonly sizeWatch = new ResizeObserver(() => this.resize());
  /**
   * Several changes can arrive in one call. The last entry is the newest, so it alone decides.
   */
  private readonly sightWatch = new IntersectionObserver((entries) => {
    this.isInSight = entries.at(-1)!.isIntersecting;
    this.syncLoop();
  });
  private environment?: WebGLRenderTarget;
  private hero?: ShowcaseHero;
  /**
   * What the anchor holds now. The next load compares itself with this to tell whether the model
   * can stay; undefined forces a reload.
   */
  private shown?: HeroModelSource & { skinId?: string; variant: string };
  /**
   * Number of the newest load. A load that finds a higher number after waiting has been overtaken.
   */
  private loadGeneration = 0;
  private isInSight = true;
  /**
   * Runs from 0 to 1; at 1 the hero has its full size and the effect is over.
   */
  private summonProgress = 1;
  /**
   * Sum of the shortened steps, so it stands still while no steps are made.
   */
  private elapsed = 0;
  private drawnAt = 0;

  constructor(
    private readonly container: HTMLElement,
    private readonly instance: ShowcaseInstance,
  ) {
    const { renderer } = this;
    const isPedestal = instance.props.variant === 'pedestal';
    renderer.debug.checkShaderErrors = import.meta.env.DEV;
    // A screen with a ratio of 3 is drawn at 2, which saves more than half of the pixels. Without
    // a graphics card the ratio stays at 1 or below.
    renderer.setPixelRatio(Math.min(devicePixelRatio || 1, this.isSoftware ? 1 : 2));
    renderer.toneMapping = ACESFilmicToneMapping;
    renderer.toneMappingExposure = isPedestal ? 1.02 : 1.04;
    renderer.shadowMap.enabled = true;
    renderer.domElement.addEventListener('webglcontextrestored', () => {
      // Textures rendered earlier are lost together with the context.
      this.lightEnvironment();
      // Without this, the same hero would count as already shown and its file would not be loaded
      // again. The environment has to be ready first, because the new hero receives it.
      this.shown = undefined;
      void this.loadHeroShowcaseModel();
    });
    this.lightEnvironment();
    this.stage = new ShowcaseStage(isPedestal);
    this.scene.add(this.stage, this.anchor);
    container.append(renderer.domElement);
    // Both the start and the end of a drag are reported, but only the start counts as an action of
    // the user.
    this.camera = new ShowcaseCamera(renderer.domElement, isPedestal, (isDragging) => {
      instance.props.onInteractionChange?.(isDragging);
      if (isDragging) instance.props.onUserAction?.();
    });
    this.resize();
    this.sizeWatch.observe(container);
    this.sightWatch.observe(container);
    document.addEventListener('visibilitychange', this.syncLoop);
  }

  /** Loads the hero and skin of the current props. If calls overlap, only the last one changes the scene. */
  async loadHeroShowcaseModel(): Promise<void> {
    const generation = ++this.loadGeneration;
    const { heroId, skinId, variant, autoPlayShowcase } = this.instance.props;
    const { setState } = this.instance.state;
    this.stage.setAccent(accentOf(this.instance.props));
    try {
      const source = await resolveHeroModelUrl(heroId, skinId);
      if (generation !== this.loadGeneration) return;
      // The variant matters as well as the file, because it sets the height to which the hero is
      // built.
      if (this.shown?.assetId !== source.assetId || this.shown.variant !== variant) {
        setState({ loading: true, modelShown: false });
        this.syncLoop();
        const file = await this.assets.loadGlbFromUrl(source.url);
        // An overtaken load still owns the file that it received, so it frees it here instead of
        // showing it.
        if (generation !== this.loadGeneration) return void (file && disposeObjectResources(file.scene));
        // `shown` and the earlier hero stay as they are, so going back to that hero needs no new
        // file.
        if (!file) return setState({ loading: false });
        const { height } = framingOf(variant);
        const onClip = (activeClip: string) => setState({ activeClip });
        this.present(new ShowcaseHero(file, { heroId, height, envMap: this.scene.environment, onClip }));
      } else if (autoPlayShowcase && this.shown.skinId !== skinId && this.hero?.clips.has('showcase')) {
        this.playClip('showcase', 0.18);
      }
      this.shown = { ...source, skinId, variant };
      // The hero exists here: either `present` has just set it, or `shown` matched, which takes an
      // earlier successful `present`.
      if (!source.usesDedicatedSkinGlb) applySkinTint(this.hero!.modelRoot, skinId);
      // While the showcase is paused the loop does not start, so this one picture is what the user
      // sees.
      this.draw();
      setState({ loading: false, modelShown: true });
    } catch (error) {
      console.warn(`The showcase cannot show ${heroId}:`, error);
      if (generation !== this.loadGeneration) return;
      setState({ loading: false, modelShown: false });
    }
    this.syncLoop();
  }

  /**
   * The host hears of an action only if the clip really starts. This includes the clip that the
   * loader plays after a change of skin.
   */
  playClip(name: string, fadeSec = 0.16): void {
    if (this.hero?.clips.play(name, fadeSec)) this.instance.props.onUserAction?.();
  }

  /** Moves the camera to the selected preset. */
  frameHero(immediate: boolean): void {
    // A preset chosen before the model arrives is not lost: it stays in the store, and `present`
    // calls this method again.
    const { hero, camera, instance } = this;
    if (!hero) return;
    if (instance.props.variant === 'pedestal') {
      const distance = baseCameraDistance(hero, instance.props);
      // Zooming is limited relative to the pedestal's framing: a base distance of 4 allows 1.92 to
      // 4.72.
      Object.assign(camera.controls, { minDistance: 0.48 * distance, maxDistance: 1.18 * distance });
    }
    camera.moveTo(presetView(instance.state.getState().camPreset, hero, instance.props), immediate);
  }

  /** Frames are only requested while the showcase is visible. */
  readonly syncLoop = (): void => {
    // Nothing in this class watches `paused`, so this must be called after that prop changes. As
    // an arrow function it is also the same listener when it is added and removed.
    const { props, state } = this.instance;
    if (props.paused || document.hidden || !this.isInSight || !state.getState().modelShown) {
      this.loop.stop();
    } else {
      this.loop.start();
    }
  };

  dispose(): void {
    // A load that is still waiting now counts as overtaken and leaves the released scene alone.
    this.loadGeneration++;
    document.removeEventListener('visibilitychange', this.syncLoop);
    this.loop.stop();
    this.sizeWatch.disconnect();
    this.sightWatch.disconnect();
    this.hero?.dispose();
    this.stage.release();
    this.environment?.dispose();
    this.camera.controls.dispose();
    this.renderer.dispose();
    // Browsers limit the number of 3D contexts and drop the oldest one, which could be that of a battle.
    this.renderer.forceContextLoss();
    this.renderer.domElement.remove();
  }

  private present(hero: ShowcaseHero): void {
    const { props, state } = this.instance;
    this.hero?.dispose();
    this.hero = hero;
    this.anchor.add(hero.modelRoot).rotation.y = 0;
    // A paused showcase makes no steps, so starting at 0 would leave the hero slightly too small
    // and too low.
    this.setSummonProgress(props.variant === 'pedestal' && !props.paused ? 0 : 1);
    this.frameHero(true);
    state.setState({ availableClips: [...hero.clips.clipsByName.keys()] });
    if (props.autoPlayShowcase) hero.clips.playEntrance();
  }

  private stepHeroShowcaseFrame(passedSec: number): void {
    this.loop.setFpsCap(useSettings.getState().settings.fpsCap);
    // Returning before `elapsed` grows freezes the whole scene, which continues from the same pose
    // later.
    if (isBehindWindow(this.container)) return;
    const dt = Math.min(LONGEST_STEP_SEC, passedSec);
    this.elapsed += dt;
    const { props, state } = this.instance;
    const { turntable, activeClip } = state.getState();
    if (this.summonProgress < 1) this.setSummonProgress(Math.min(1, this.summonProgress + dt / SUMMON_SEC));
    // Automatic rotation waits while the user drags and while the entrance plays.
    if (turntable && !this.camera.userDragging && activeClip !== 'showcase') {
      // In radians per second: a full turn takes about 35 seconds, or 79 on a pedestal.
      this.anchor.rotation.y += dt * (props.variant === 'pedestal' ? 0.08 : 0.18);
    }
    this.hero?.step(dt, this.elapsed);
    this.stage.step(dt, this.elapsed);
    this.camera.step(dt);
    // Without a graphics card the steps still run on each frame and only the drawing waits. A drag
    // is drawn at once so that the view follows the pointer.
    const isDue = performance.now() - this.drawnAt > SOFTWARE_FRAME_MS;
    if (!this.isSoftware || this.camera.userDragging || isDue) this.draw();
  }

  private setSummonProgress(progress: number): void {
    // The cube makes the movement fast at first and gentle at the end. At 0 the scale is 0.93 and
    // the height -0.06; halfway, `left` is 0.125 and the scale already about 0.991.
    const left = (1 - progress) ** 3;
    this.summonProgress = progress;
    this.anchor.scale.setScalar(1 - 0.07 * left);
    this.anchor.position.y = -0.06 * left;
  }

  private draw(): void {
    this.renderer.render(this.scene, this.camera);
    this.drawnAt = performance.now();
  }

  private resize(): void {
    // A container without a layout has width 0 and counts as 320; one of 50 pixels counts as 120.
    // The aspect ratio therefore never divides by zero.
    const width = Math.max(120, this.container.clientWidth || 320);
    const height = Math.max(120, this.container.clientHeight || 320);
    this.camera.aspect = width / height;
    this.camera.updateProjectionMatrix();
    // `false` leaves the displayed size of the canvas to the stylesheet.
    this.renderer.setSize(width, height, false);
    // Changing the size clears the canvas.
    if (this.hero) this.draw();
  }

  private lightEnvironment(): void {
    const generator = new PMREMGenerator(this.renderer);
    const room = new RoomEnvironment();
    // The finished texture outlives the generator and the room, which can both be released below.
    // The target is kept because `dispose` must free it.
    this.environment = generator.fromScene(room, 0.04, 0.1, 100, { size: this.isSoftware ? 64 : 256 });
    this.scene.environment = this.environment.texture;
    generator.dispose();
    room.dispose();
  }
}
