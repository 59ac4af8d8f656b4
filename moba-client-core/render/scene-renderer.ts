/*
 * Turns a three.js scene into pictures and adapts their cost to the device. A frame passes from
 * `render` through the resolution controller, which may resize the buffers, then through one
 * waiting texture upload, the decision on shadows and the gathering of figures, and ends in the
 * post-processing chain or directly in the WebGL renderer. Preset, pixel density and dynamic scale
 * together decide the buffer sizes, and a new preset also replaces the shadow map and the passes.
 * Shader warm-up takes the same drawing path at a tiny size, so it needs the same programs as
 * later frames.
 */
import {
  ACESFilmicToneMapping,
  type Camera,
  Color,
  DirectionalLight,
  FogExp2,
  HemisphereLight,
  type Object3D,
  PCFShadowMap,
  Scene,
  SRGBColorSpace,
  type Texture,
  WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { FigureBatches } from '#client/render/figure-batches';
import { collectObjectResources } from '#client/render/object-resources';
import { drawPerfPanel, type OverlayContext, type PerfMetrics } from '#client/render/performance-overlay';
import type { PictureTrouble } from '#client/render/picture-troubles';
import { installPlainLight } from '#client/render/plain-light';
import { PostProcessingChain } from '#client/render/post-processing';
import {
  type QualityName,
  RENDER_QUALITY_PRESETS,
  type RenderQualityPreset,
} from '#client/render/quality-presets';
import { ResolutionController, roundToHundredths } from '#client/render/resolution-controller';
import { createRoomLight } from '#client/render/room-light';
import { SCENE_EXPOSURE } from '#client/render/scene-exposure';
import { SceneMatrices } from '#client/render/scene-matrices';
import {
  compileFor,
  compileShadowFor,
  listLatePrograms,
  prewarmShaders,
  uploadTexture,
} from '#client/render/shader-prewarm';
import { DEFAULT_FOG_DENSITY, ShadowFollow, SUN_OFFSET } from '#client/render/shadow-follow';
import { showSmallThings } from '#client/render/small-things';
import { isSoftwareDriver } from '#client/render/software-driver';
import { storeSustainedScale, sustainedScaleOf } from '#client/render/sustained-scale';
import type { PlatformAdapter, PlatformCanvas } from '#shared/platform/platform-adapter';

/**
 * Without a size, the canvas is asked for its layout size, then for its own size, and 1280 by 720
 * is the last resort. Without a quality, mini games get 'medium' and others 'high'.
 */
export interface SceneRendererOptions {
  platform: PlatformAdapter;
  canvas?: PlatformCanvas | HTMLCanvasElement | null;
  width?: number;
  height?: number;
  quality?: QualityName;
  enableDebugPerf?: boolean;
  maxPixelRatioOverride?: number;
}

/**
 * A figure that is left out keeps its last value, whereas one given as undefined overwrites it.
 */
export interface RendererTelemetry {
  tickMs?: number;
  netBytesPerSec?: number;
  activeParticles?: number;
}

/**
 * Background and fog share this colour, so distant objects fade into the backdrop without a
 * visible edge.
 */
const HAZE_COLOR = 0xd2e9ec;
const THUMBNAIL = { width: 16, height: 9 };
/**
 * Lower bound for the product of density and render scale. At a density of 2 the scale can
 * therefore matter down to 0.25.
 */
const LEAST_PIXEL_RATIO = 0.5;
/**
 * Pause between two looks at the fence in `finish`.
 */
const FENCE_LOOK_MS = 30;
/** In texels of the shadow map. */
const SHADOW_SOFTNESS = 2.2;

/**
 * Owns the scene of a view with its lights, fog and drawing context. It has no loop of its own: the owner
 * calls `render` once per display frame. Without a drawing context the scene still exists, and every drawing
 * operation does nothing.
 */
export class SceneRenderer {
  readonly platform: PlatformAdapter;
  readonly scene = new Scene();
  readonly renderer: WebGLRenderer | null;
  readonly sunLight = new DirectionalLight(0xfff5e4, 3.15);
  readonly hemiLight = new HemisphereLight(0xb8d8f5, 0x544c44, 1.15);
  readonly fog = new FogExp2(HAZE_COLOR, DEFAULT_FOG_DENSITY);
  /**
   * Refers to the shared table entry, not to a copy, so changing a property here would change it
   * for every view.
   */
  preset: RenderQualityPreset;
  /**
   * Width and height are in layout pixels and at least 1. The drawing buffer is larger or smaller
   * by the pixel ratio.
   */
  width: number;
  height: number;
  readonly maxPixelRatioOverride: number | null;
  postProcessing: PostProcessingChain | null = null;
  activeCamera: Camera | null = null;
  /**
   * Filled by `uploadObjectTextures` and emptied by `render`, so it shrinks only while frames are
   * drawn.
   */
  readonly pendingTextureUploads: Texture[] = [];
  exportCaptureMode = false;
  fastForwardMode = false;
  debugPerfEnabled: boolean;
  disposed = false;
  private readonly resolution: ResolutionController;
  private readonly shadows: ShadowFollow;
  private isSoftware?: boolean;
  /**
   * Kept across calls of `warmPrograms`, so a later call does not reveal and draw looks that an
   * earlier one has already drawn.
   */
  private readonly warmLooks = new Set<string>();
  private readonly matrices = new SceneMatrices();
  private readonly figures = new FigureBatches();
  private readonly telemetry = { tickMs: 0, netBytesPerSec: 0, activeParticles: 0 };
  private canvasEl: HTMLCanvasElement | null = null;
  /** Whether the drawing context itself multisamples; fixed when the context is created. */
  private contextAntialias = false;
  private environment: Texture | null = null;
  /**
   * The scale to return to after a recording; null while none is running.
   */
  private preExportScale: number | null = null;
  private shadowFrameCounter = 0;
  /**
   * Overrides the thinning of shadow updates for one frame. It starts as true because no shadow
   * map has been drawn yet.
   */
  private shadowForceDirty = true;

  constructor(options: SceneRendererOptions) {
    const { platform, canvas } = options;
    this.platform = platform;
    this.preset = RENDER_QUALITY_PRESETS[options.quality ?? (platform.isMiniGame ? 'medium' : 'high')];
    // A canvas without layout reports 0, which counts as a value for `??` and is then raised to 1.
    this.width = Math.max(1, options.width ?? canvas?.clientWidth ?? canvas?.width ?? 1280);
    this.height = Math.max(1, options.height ?? canvas?.clientHeight ?? canvas?.height ?? 720);
    const override = options.maxPixelRatioOverride;
    // Values below 1 become 1, so the override never forces less than one pixel per layout pixel.
    // NaN and infinity count as no override.
    this.maxPixelRatioOverride =
      override !== undefined && Number.isFinite(override) ? Math.max(1, override) : null;
    this.debugPerfEnabled = options.enableDebugPerf ?? platform.getQueryParam?.('debug') === 'perf';
    // A scale already known to be sustained for this preset takes precedence over the preset's own
    // starting scale.
    this.resolution = new ResolutionController(sustainedScaleOf(this.preset) ?? this.preset.renderScale);

    this.scene.background = new Color(HAZE_COLOR);
    this.scene.fog = this.fog;
    this.hemiLight.position.set(0, 60, 0);
    this.sunLight.position.copy(SUN_OFFSET);
    // A small negative bias keeps lit surfaces from shadowing themselves in stripes through
    // rounding of depth values.
    this.sunLight.shadow.bias = -0.0005;
    this.sunLight.shadow.radius = SHADOW_SOFTNESS;
    this.sunLight.shadow.intensity = 0.86;
    // The light's target has to be in the scene as well, because the light's direction comes from
    // the target's world matrix, which is updated along with the scene.
    this.scene.add(this.hemiLight, this.sunLight, this.sunLight.target, this.figures.group);
    // World matrices are updated once per frame, before the figures are collected.
    this.scene.matrixWorldAutoUpdate = false;
    this.shadows = new ShadowFollow(this.sunLight, this.fog);
    this.applySunShadow();

    installPlainLight();
    this.renderer = this.createWebGL2Renderer(canvas);
    if (this.renderer) {
      // Also created for weak devices, whose plain light ignores it, because the quality may be raised later.
      this.environment = createRoomLight();
      // Reads `this.renderer` and `this.resolution`, so both must be set by now. No camera is
      // active yet, so this call builds no post-processing chain.
      this.applyRendererSettings();
    }
  }

  /** Draws one display frame. */
  render(camera: Camera, elapsedSec = 1 / 60): void {
    if (this.disposed) return;
    // Comes before the check for a renderer, so frame times are measured even without a drawing
    // context. It also precedes drawing because resizing a canvas clears it.
    this.updateDynamicResolution(elapsedSec);
    if (!this.renderer) return;
    // Taken from the end of the queue, so the texture queued last is uploaded first.
    const upload = this.pendingTextureUploads.pop();
    if (upload) uploadTexture(this.renderer, upload);
    if (this.preset.shadowMapSize > 0) this.refreshShadowsWhenDue(this.renderer);
    // Must precede drawing, because the post-processing chain draws with the camera stored in its
    // render pass and not with an argument.
    this.activateCamera(camera);
    this.drawScene(camera, elapsedSec);
  }

  /**
   * The shadow settings are applied here directly because `applyRendererSettings` returns early
   * without a renderer. The multisampling of the canvas cannot change any more;
   * `needsMsaaComposer` makes up for it.
   */
  setQuality(name: QualityName): void {
    this.preset = RENDER_QUALITY_PRESETS[name];
    this.resolution.restart(this.preset.renderScale);
    this.applySunShadow();
    this.applyRendererSettings();
  }

  /**
   * Also called with the present size to apply a new render scale. A width of 1280 at a pixel
   * ratio of 1.5 gives a buffer 1920 pixels wide. The `false` leaves the canvas's CSS size to the
   * page.
   */
  resize(width: number, height: number): void {
    this.width = Math.max(1, Math.round(width));
    this.height = Math.max(1, Math.round(height));
    if (!this.renderer) return;
    this.renderer.setPixelRatio(this.targetPixelRatio());
    this.renderer.setSize(this.width, this.height, false);
    this.postProcessing?.resize(this.width, this.height);
  }

  /** While a video is recorded the render scale is fixed and moderate. */
  setExportCaptureMode(enabled: boolean): void {
    // A repeated call to enable would otherwise save the recording's scale as the one to restore.
    if (enabled === this.exportCaptureMode) return;
    this.exportCaptureMode = enabled;
    const { renderScale, maxPixelRatio } = this.preset;
    if (enabled) {
      this.preExportScale = this.resolution.dynamicScale;
      const density = Math.min(Math.max(1, this.platform.devicePixelRatio || 1), maxPixelRatio);
      // Aims at about 1.25 buffer pixels per layout pixel. A density of 2 gives 0.625, which the
      // next line raises to 0.65, so the result is 1.3. The preset's own scale is the upper limit
      // here.
      const scale = roundToHundredths(Math.min(renderScale, 1.25 / density));
      this.resolution.dynamicScale = Math.min(1, Math.max(0.65, scale));
      this.resize(this.width, this.height);
    } else if (this.preExportScale !== null) {
      const restored = this.preExportScale;
      this.preExportScale = null;
      // Resizing reallocates buffers, so it is skipped when the scale has not changed.
      if (restored === this.resolution.dynamicScale) return;
      this.resolution.dynamicScale = restored;
      this.resize(this.width, this.height);
    }
  }

  /** Switches post-processing off and updates shadows rarely, for skipping through a replay. */
  setFastForwardMode(enabled: boolean): void {
    // The chain is only bypassed by `activeChain` and not disposed, so leaving this mode needs no
    // rebuild.
    this.fastForwardMode = enabled;
  }

  /** The owner reports the display's refresh rate. Anything but a number above 0 means unknown. */
  setFrameRateCeiling(fps: number): void {
    this.resolution.setFrameRateCeiling(fps);
  }

  /** Tells why nothing can be drawn at the moment. */
  getTrouble(): PictureTrouble | null {
    // A missing renderer is final, since only the constructor creates one. A lost context may come
    // back.
    if (!this.renderer) return 'no_webgl';
    return this.renderer.getContext().isContextLost() ? 'context_lost' : null;
  }

  /**
   * Null without a renderer and after `dispose`. The texture belongs to this object, which
   * disposes it.
   */
  getUnitEnvMap(): Texture | null {
    return this.environment;
  }

  getQualityPreset(): RenderQualityPreset {
    return this.preset;
  }

  getRenderScale(): number {
    return this.resolution.dynamicScale;
  }

  isDebugPerfEnabled(): boolean {
    return this.debugPerfEnabled;
  }

  setDebugPerfEnabled(enabled: boolean): void {
    this.debugPerfEnabled = enabled;
  }

  updateDynamicResolution(elapsedSec: number): void {
    const bloomPass = this.postProcessing?.bloomPass;
    const { resolution, preset } = this;
    // Read before `step`, which may change it, so that the comparison below can tell a new value
    // from an old one.
    const { sustainedScale: heldBefore } = resolution;
    // The least scale is the one at which `targetPixelRatio` reaches its floor; going lower would
    // save no pixels. At a density of 1 it is 0.5.
    const changed = resolution.step(elapsedSec, {
      preset,
      hasBloom: Boolean(bloomPass),
      exportCapture: this.exportCaptureMode,
      leastScale: LEAST_PIXEL_RATIO / this.density(),
    });
    const { sustainedScale } = resolution;
    // Stores only a changed value, not the same one in each frame.
    if (sustainedScale !== undefined && sustainedScale !== heldBefore)
      storeSustainedScale(preset, sustainedScale);
    // Set in every frame, because a rebuilt chain brings a new pass that knows nothing of the
    // controller's decision.
    if (bloomPass) bloomPass.enabled = !this.resolution.bloomBypassed;
    if (changed) this.resize(this.width, this.height);
  }

  /** Keeps sun, shadows and fog around the point that the camera looks at, in scene metres. */
  updateShadowTarget(focus: { x: number; y: number; z: number }, viewDistance = 19): void {
    const isStale = this.shadows.update(focus, viewDistance, this.preset.shadowMapSize);
    // Only ever sets the flag, since another caller may have requested a redraw that has not
    // happened yet.
    if (isStale) this.shadowForceDirty = true;
  }

  recordTelemetry(telemetry: RendererTelemetry): void {
    Object.assign(this.telemetry, telemetry);
  }

  resetPerfSmoothing(): void {
    this.resolution.resetSmoothing();
  }

  getPerfMetrics(): PerfMetrics {
    // Without a renderer the drawing counts are 0, while frame times and telemetry are still
    // reported.
    const info = this.renderer?.info;
    return {
      fps: this.getFps(),
      frameMs: roundToHundredths(this.resolution.lastFrameMs),
      drawCalls: info?.render.calls ?? 0,
      triangles: info?.render.triangles ?? 0,
      geometries: info?.memory.geometries ?? 0,
      textures: info?.memory.textures ?? 0,
      jsHeapMB: Math.round((this.platform.getJsHeapUsedMB?.() ?? 0) * 10) / 10,
      tickMs: roundToHundredths(this.telemetry.tickMs),
      netBytesPerSec: Math.round(this.telemetry.netBytesPerSec),
      renderScale: this.resolution.dynamicScale,
      quality: this.preset.name,
      activeParticles: this.telemetry.activeParticles,
    };
  }

  getFps(): number {
    return Math.round(this.resolution.emaFps);
  }

  drawPerfOverlay(context: OverlayContext, x = 14, y = 14): void {
    if (this.debugPerfEnabled) drawPerfPanel(context, this.getPerfMetrics(), { x, y });
  }

  /** Queues the textures of a model that arrived during play; each frame uploads one. */
  uploadObjectTextures(object: Object3D): void {
    // Without a renderer nothing is queued, because `render` returns before it would empty the
    // queue.
    if (this.renderer) this.pendingTextureUploads.push(...collectObjectResources(object).textures);
  }

  /** Compiles the shaders and draws one frame, behind the loading screen. */
  prewarm(camera: Camera, extras: readonly Object3D[] = [], leavesLater = false): Promise<void> {
    // On a software renderer such a frame takes as long as the first visible one, so nothing would be gained.
    const draws = this.renderer !== null && !this.drawsInSoftware(this.renderer);
    // Where drawing is not worthwhile the programs are still compiled.
    return this.warmPrograms(camera, extras, { leavesLater, draws });
  }

  /**
   * Tasks for the running match. Each compiles the shader program of an object that the loading screen left
   * out, and returns whether this was a new one.
   */
  latePrograms(camera: Camera): (() => Promise<boolean>)[] {
    // The list is made at once, but each task looks up the renderer, target and shadow map when it
    // runs, since these may have changed by then.
    return listLatePrograms(this.scene).map((object) => async () => {
      const { renderer, scene } = this;
      if (!renderer || this.disposed) return false;
      const countBefore = renderer.info.programs!.length;
      const compiled = [compileFor({ renderer, scene, camera, target: this.programTarget() }, object)];
      // Null until three.js has drawn shadows, and again after `dropShadowMap`. Without it there
      // is no target to compile the shadow program for.
      const shadowMap = this.sunLight.shadow.map as WebGLRenderTarget | null;
      if (shadowMap && object.castShadow)
        compiled.push(compileShadowFor({ renderer, scene, camera, target: shadowMap }, object));
      // Counted before waiting, because other code may add programs during the wait. Compiling
      // registers a new program immediately, even if the driver finishes it later.
      const isNew = renderer.info.programs!.length > countBefore;
      await Promise.all(compiled);
      return isNew;
    });
  }

  /** Resolves when the graphics driver has finished all work requested so far. */
  async finish(): Promise<void> {
    const gl = this.renderer?.getContext() as WebGL2RenderingContext | undefined;
    // The fence is signalled once the commands issued before it are complete. None is available
    // without a renderer, and then there is nothing to wait for.
    const fence = gl?.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    if (!gl || !fence) return;
    // Without a flush the fence could stay in the command buffer and never be signalled.
    gl.flush();
    // Waits before the first look, because the status of a fence does not change within the task
    // that created it. A lost context yields null instead of UNSIGNALED, which also ends the loop.
    do await new Promise((resolve) => setTimeout(resolve, FENCE_LOOK_MS));
    while (!this.disposed && gl.getSyncParameter(fence, gl.SYNC_STATUS) === gl.UNSIGNALED);
    gl.deleteSync(fence);
  }

  /**
   * Starts compiling the programs of everything in the scene, including the hidden objects that keep programs
   * alive.
   */
  async warmPrograms(
    camera: Camera,
    extras: readonly Object3D[] = [],
    {
      leavesLater = false,
      draws = true,
      drawAfter,
    }: { leavesLater?: boolean; draws?: boolean; drawAfter?: Promise<unknown> } = {},
  ): Promise<void> {
    const { renderer } = this;
    if (!renderer || this.disposed) return;
    // Creates the post-processing chain if one is wanted, so it must run before `programTarget` is
    // read below.
    this.activateCamera(camera);
    // Batches use shader programs of their own.
    this.gatherFigures(camera);
    await prewarmShaders({
      renderer,
      scene: this.scene,
      camera,
      extras,
      drawAfter,
      leavesLater,
      warmLooks: this.warmLooks,
      onlyFirstFrame: this.drawsInSoftware(renderer),
      target: this.programTarget(),
      // Runs after the compiler has finished, possibly much later, so disposal is checked again.
      drawFrame: () => {
        if (this.disposed || !draws) return;
        // Makes the thumbnail draw shadows too, which brings in their separate programs.
        renderer.shadowMap.needsUpdate = this.preset.shadowMapSize > 0;
        this.drawThumbnail(camera);
        renderer.getContext().flush();
        // The thumbnail's shadow map includes objects that were made visible only for it, so the
        // next real frame must redraw it.
        this.shadowForceDirty = true;
      },
    });
  }

  /**
   * Null stands for the canvas. The choice has to match where `drawScene` draws, or programs would
   * be compiled that no frame uses.
   */
  private programTarget() {
    return this.activeChain()?.composer.readBuffer ?? null;
  }

  /** Objects that others added to the scene must be released by them. */
  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    // The listeners go first, so that the context loss forced at the end does not reach
    // `onContextLost`.
    this.canvasEl?.removeEventListener('webglcontextlost', this.onContextLost);
    this.canvasEl?.removeEventListener('webglcontextrestored', this.onContextRestored);
    this.figures.dispose();
    this.environment?.dispose();
    this.environment = null;
    this.dropShadowMap();
    this.disposePostProcessing();
    this.renderer?.dispose();
    // Browsers limit the number of graphics contexts and release unused ones only after a delay.
    this.renderer?.forceContextLoss();
  }

  private createWebGL2Renderer(
    canvas: PlatformCanvas | HTMLCanvasElement | null | undefined,
  ): WebGLRenderer | null {
    if (!canvas) return null;
    const { antialias, bloom } = this.preset;
    // With glow, post-processing multisamples its own render target, so multisampling the canvas too would be
    // wasted.
    this.contextAntialias = antialias !== 'none' && !this.platform.isMiniGame && !bloom;
    // Used both for requesting the context and for three.js, so that the two agree.
    const attributes = {
      alpha: false,
      depth: true,
      stencil: false,
      antialias: this.contextAntialias,
      powerPreference: 'high-performance' as const,
      preserveDrawingBuffer: false,
    };
    try {
      const element = canvas as HTMLCanvasElement;
      // A platform canvas may lack DOM events. `canvasEl` is set only together with the listeners,
      // so `dispose` knows whether there are any to remove.
      if (typeof element.addEventListener === 'function') {
        this.canvasEl = element;
        element.addEventListener('webglcontextlost', this.onContextLost);
        element.addEventListener('webglcontextrestored', this.onContextRestored);
      }
      const context = canvas.getContext('webgl2', attributes) as WebGL2RenderingContext | null;
      if (!context) return null;
      const renderer = new WebGLRenderer({ ...attributes, canvas: element, context });
      // Asking for a program's errors waits for the driver.
      renderer.debug.checkShaderErrors = import.meta.env.DEV;
      return renderer;
    } catch {
      // A failure counts as a missing context: the constructor carries on and `getTrouble` reports
      // 'no_webgl'.
      return null;
    }
  }

  /**
   * An arrow function in a field keeps `this` and gives `removeEventListener` the same function
   * that was added.
   */
  private readonly onContextLost = (event: Event): void => {
    // The browser restores a lost context only if the event's default is prevented.
    event.preventDefault();
  };

  /**
   * A restored context has lost its textures and buffers, so the shadow map and the passes are
   * made anew.
   */
  private readonly onContextRestored = (): void => {
    if (this.disposed) return;
    this.applyRendererSettings();
  };

  /** Asked only once, because the answer has to wait for all pending work of the driver. */
  private drawsInSoftware(renderer: WebGLRenderer): boolean {
    // `??=` also keeps an answer of false, so the driver is not asked again.
    this.isSoftware ??= isSoftwareDriver(renderer.getContext());
    return this.isSoftware;
  }

  /**
   * Serves creation, a change of quality and a restored context. The chain is rebuilt last, when
   * the renderer already has its new size and pixel ratio.
   */
  private applyRendererSettings(): void {
    const { renderer } = this;
    if (!renderer) return;
    renderer.outputColorSpace = SRGBColorSpace;
    renderer.toneMapping = ACESFilmicToneMapping;
    renderer.toneMappingExposure = SCENE_EXPOSURE;
    renderer.shadowMap.enabled = this.preset.shadowMapSize > 0;
    renderer.shadowMap.type = PCFShadowMap;
    // Shadows are redrawn only in frames for which `needsUpdate` was set, which leaves the timing
    // to `refreshShadowsWhenDue`.
    renderer.shadowMap.autoUpdate = false;
    renderer.shadowMap.needsUpdate = true;
    this.shadowForceDirty = true;
    this.resolution.restoreBloom();
    renderer.setPixelRatio(this.targetPixelRatio());
    renderer.setSize(this.width, this.height, false);
    this.applySunShadow();
    this.rebuildPostProcessing();
  }

  /**
   * three.js allocates the shadow map when it finds none, so a new `mapSize` takes effect only
   * after the old map is dropped.
   */
  private applySunShadow(): void {
    const { shadowMapSize } = this.preset;
    this.sunLight.castShadow = shadowMapSize > 0;
    this.sunLight.shadow.mapSize.set(shadowMapSize, shadowMapSize);
    this.dropShadowMap();
  }

  private dropShadowMap(): void {
    this.sunLight.shadow.map?.dispose();
    this.sunLight.shadow.map = null;
  }

  /**
   * A density of 2 at scale 0.8 gives 1.6; at scale 0.2 it would give 0.4 and is raised to 0.5.
   */
  private targetPixelRatio(): number {
    return Math.max(LEAST_PIXEL_RATIO, this.density() * this.resolution.dynamicScale);
  }

  /**
   * The smallest limit wins: a device ratio of 3, a preset limit of 2 and an override of 1.5 give
   * 1.5. Infinity stands for no override.
   */
  private density(): number {
    const cap = Math.min(this.preset.maxPixelRatio, this.maxPixelRatioOverride ?? Infinity);
    return Math.min(this.platform.devicePixelRatio, cap);
  }

  /**
   * True when smoothing is wanted but the canvas was created without it, for example after a
   * change from a preset with antialias 'none'.
   */
  private needsMsaaComposer(): boolean {
    const { antialias } = this.preset;
    return antialias !== 'none' && !this.platform.isMiniGame && !this.contextAntialias;
  }

  private wantsBloom(): boolean {
    return this.preset.bloom && !this.platform.isMiniGame;
  }

  private wantsFxaa(): boolean {
    return this.preset.antialias === 'fxaa' && this.platform.isMiniGame;
  }

  private wantsComposer(): boolean {
    return this.wantsBloom() || this.wantsFxaa() || this.needsMsaaComposer();
  }

  /** The passes need a camera, so they are created when the first one is known. */
  private rebuildPostProcessing(): void {
    this.disposePostProcessing();
    if (!this.renderer || !this.activeCamera || !this.wantsComposer()) return;
    const isMultisampled = this.preset.antialias !== 'none' && !this.platform.isMiniGame;
    // Counts only if `isMultisampled` is true; otherwise the chain gets 0 samples.
    const samples = this.preset.name === 'ultra' ? 4 : 2;
    this.postProcessing = new PostProcessingChain(
      this.renderer,
      { scene: this.scene, camera: this.activeCamera, width: this.width, height: this.height },
      { bloom: this.wantsBloom(), fxaa: this.wantsFxaa(), samples: isMultisampled ? samples : 0 },
    );
  }

  private disposePostProcessing(): void {
    this.postProcessing?.dispose();
    this.postProcessing = null;
  }

  private activateCamera(camera: Camera): void {
    if (camera === this.activeCamera) return;
    this.activeCamera = camera;
    showSmallThings(camera);
    // An existing chain just gets the new camera, which spares rebuilding its render targets.
    if (this.postProcessing) this.postProcessing.renderPass.camera = camera;
    else if (this.wantsComposer()) this.rebuildPostProcessing();
  }

  private activeChain(): PostProcessingChain | null {
    return this.fastForwardMode ? null : this.postProcessing;
  }

  private drawScene(camera: Camera, elapsedSec: number): void {
    this.gatherFigures(camera);
    const chain = this.activeChain();
    if (chain) chain.render(elapsedSec);
    else this.renderer?.render(this.scene, camera);
  }

  private gatherFigures(camera: Camera): void {
    // The order matters: figures are gathered by scene and camera, so both need current matrices.
    // The camera is updated separately because it need not be in the scene.
    this.matrices.update(this.scene);
    camera.updateMatrixWorld();
    this.figures.gather(this.scene, camera, this.getUnitEnvMap());
  }

  /** Draws a frame with the usual shader programs but hardly any pixels. */
  private drawThumbnail(camera: Camera): void {
    const chain = this.activeChain();
    // The chain's own buffers are shrunk, while the canvas keeps its size and is limited by the
    // scissor rectangle instead.
    chain?.resize(THUMBNAIL.width, THUMBNAIL.height);
    this.renderer?.setScissor(0, 0, THUMBNAIL.width, THUMBNAIL.height);
    this.renderer?.setScissorTest(true);
    try {
      this.drawScene(camera, 1 / 60);
    } finally {
      // Restored even if drawing throws, or later frames would stay clipped to 16 by 9 pixels.
      this.renderer?.setScissorTest(false);
      chain?.resize(this.width, this.height);
    }
  }

  private refreshShadowsWhenDue(renderer: WebGLRenderer): void {
    // Counts forced frames too, so the rhythm below depends only on the number of frames.
    this.shadowFrameCounter += 1;
    if (!this.shadowForceDirty && this.skipsShadowFrame()) return;
    renderer.shadowMap.needsUpdate = true;
    this.shadowForceDirty = false;
  }

  /**
   * Fast-forward redraws shadows in frames 4, 8, 12 and so on. Mini games and 'medium' skip odd
   * frames, but only below 48 frames per second.
   */
  private skipsShadowFrame(): boolean {
    if (this.fastForwardMode) return this.shadowFrameCounter % 4 !== 0;
    const isThrifty = this.platform.isMiniGame || this.preset.name === 'medium';
    return isThrifty && this.resolution.emaFps < 48 && this.shadowFrameCounter % 2 === 1;
  }
}
