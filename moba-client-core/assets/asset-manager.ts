import {
  type AnimationClip,
  type Group,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  type Texture,
} from 'three';
import type { GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import {
  type AnimationMeta,
  type AssetManifest,
  type AssetTextureSet,
  closeLodOf,
  EMPTY_MANIFEST,
  findManifestEntry,
  type ModelLod,
  modelPathOf,
  readAssetManifest,
} from '#client/assets/asset-catalog';
import { applyUnifiedCelestialTurretMaterial } from '#client/assets/celestial-turret-material';
import { FailedDownloads } from '#client/assets/failed-downloads';
import {
  createFallbackModel,
  type FallbackKind,
  type FallbackModelSpec,
  inferKindFromAssetId,
} from '#client/assets/fallback/fallback-model';
import { FigureLibrary } from '#client/assets/fallback/figure-library';
import { GlbLoader } from '#client/assets/glb-loader';
import { copyModel } from '#client/assets/model-copy';
import { ensureStandardSockets } from '#client/assets/model-sockets';
import { TextureCache, type TextureLoadOptions } from '#client/assets/texture-cache';
import { collectObjectResources, disposeObjectResources } from '#client/render/object-resources';
import type { QualityName } from '#client/render/quality-presets';
import type { MinionSkinId } from '#core/catalogs/minion-skins';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

export interface AssetManagerOptions {
  platform: PlatformAdapter;
  /** Defaults to "/assets/manifest.json". */
  manifestUrl?: string;
  /** Base of relative asset paths. Defaults to "/assets". */
  assetsBaseUrl?: string;
  quality?: QualityName;
  enableMeshopt?: boolean;
  onProgress?: AssetProgress | null;
}

export type AssetProgress = (done: number, total: number, label: string) => void;

/**
 * The loaded or generated model of an asset. It belongs to the manager and is never added to a scene itself.
 */
export interface ModelTemplate {
  assetId: string;
  scene: Object3D;
  animations: AnimationClip[];
  isFallback: boolean;
  lod: ModelLod;
}

/** An independent copy of a template that shares its geometries, textures and clips. */
export interface ModelInstance {
  assetId: string;
  root: Object3D;
  animations: AnimationClip[];
  isFallback: boolean;
  lod?: ModelLod;
}

const MINI_GAME_TEXTURE_ERROR = '战场模型贴图载入失败';
const MANIFEST_KEY = 'manifest';
const CELESTIAL_TURRET = /^tower_celestial_(blue|red)$/;

/**
 * Loads everything from the asset catalog: textures and models. Models that cannot be loaded are generated
 * instead.
 */
export class AssetManager {
  readonly platform: PlatformAdapter;
  readonly manifestUrl: string;
  readonly assetsBaseUrl: string;
  quality: QualityName;
  onProgress: AssetProgress | null;
  manifest: AssetManifest = EMPTY_MANIFEST;
  manifestLoaded = false;
  private readonly figures = new FigureLibrary();
  private readonly allowCacheBust: boolean;
  private cacheBustToken = '';
  private mapCacheBustToken = '';
  private inflightManifest: Promise<AssetManifest> | null = null;
  private readonly modelCache = new Map<string, ModelTemplate>();
  private readonly inflightModels = new Map<string, Promise<ModelTemplate>>();
  private readonly failures: FailedDownloads;
  private readonly textures: TextureCache;
  private readonly glbLoader: GlbLoader;

  constructor(options: AssetManagerOptions) {
    const { platform } = options;
    this.platform = platform;
    this.manifestUrl = options.manifestUrl ?? '/assets/manifest.json';
    this.assetsBaseUrl = (options.assetsBaseUrl ?? '/assets').replace(/\/$/, '');
    this.quality = options.quality ?? (platform.isMiniGame ? 'medium' : 'high');
    this.onProgress = options.onProgress ?? null;
    this.allowCacheBust = !platform.isMiniGame && typeof window !== 'undefined';
    this.failures = new FailedDownloads(() => platform.now());
    this.textures = new TextureCache(platform, this.failures);
    this.glbLoader = new GlbLoader({
      platform,
      failures: this.failures,
      enableMeshopt: (options.enableMeshopt ?? true) && !platform.isMiniGame,
      loadTexture: (url) => this.loadTexture(url, { flipY: false }),
    });
  }

  /** The URL to request for a path, with the catalog's content token. */
  resolveAssetUrl(path: string): string {
    if (/^(data|blob):/i.test(path)) return path;
    const isAbsolute = path.startsWith('/') || /^https?:\/\//i.test(path);
    const url = isAbsolute ? path : `${this.assetsBaseUrl}/${path}`;
    if (!this.allowCacheBust || url.includes('?')) return url;
    const token = (/\/map\//i.test(url) && this.mapCacheBustToken) || this.cacheBustToken;
    return token === '' ? url : `${url}?v=${encodeURIComponent(token)}`;
  }

  /** Loads the catalog once. Without one, the empty catalog stays in use. Never rejects. */
  loadManifest(): Promise<AssetManifest> {
    if (this.manifestLoaded || this.failures.isPaused(MANIFEST_KEY)) return Promise.resolve(this.manifest);
    this.inflightManifest ??= this.requestManifest().finally(() => {
      this.inflightManifest = null;
    });
    return this.inflightManifest;
  }

  getManifest(): AssetManifest {
    return this.manifest;
  }

  getAssetUrl(assetId: string, lod: ModelLod = this.getPreferredHighLod()): string | null {
    const path = modelPathOf(findManifestEntry(this.manifest, assetId), lod);
    return path && this.resolveAssetUrl(path);
  }

  getAnimationMeta(assetId: string, clipName: string): AnimationMeta | undefined {
    const wanted = clipName.toLowerCase();
    const clips = findManifestEntry(this.manifest, assetId)?.animations;
    return clips?.find(({ name }) => name.toLowerCase() === wanted);
  }

  loadTexture(path: string, options: TextureLoadOptions = {}): Promise<Texture | null> {
    return this.textures.load(this.resolveAssetUrl(path), options, this.quality);
  }

  /** Whether the texture belongs to this manager, so that its users must not dispose it. */
  isManagedTexture(texture: Texture): boolean {
    return this.textures.has(texture);
  }

  ensureGltfLoader(): Promise<GLTFLoader> {
    return this.glbLoader.ensureGltfLoader();
  }

  loadGlbFromUrl(path: string, options: { maxRetries?: number } = {}): Promise<GLTF | null> {
    return this.glbLoader.load(this.resolveAssetUrl(path), options.maxRetries);
  }

  /** Allows a new attempt to load the file although the last one has just failed. */
  allowRetry(path: string): void {
    if (!this.isKnownMissing(path)) this.failures.clear(this.resolveAssetUrl(path));
  }

  /** Whether the catalog has been loaded or is known not to exist. */
  get isCatalogSettled(): boolean {
    return this.manifestLoaded || this.failures.isMissing(MANIFEST_KEY);
  }

  /** Only known once the catalog has loaded. */
  get hasMapFiles(): boolean {
    return this.manifestLoaded && this.manifest.hasMapFiles !== false;
  }

  /** Whether the file is known not to exist, so that it need not be requested again. */
  isKnownMissing(path: string): boolean {
    return this.failures.isMissing(this.resolveAssetUrl(path));
  }

  /** Concurrent requests for the same asset share one load. */
  loadModelTemplate(
    assetId: string,
    spec: FallbackModelSpec = {},
    lod: ModelLod = this.getPreferredHighLod(),
  ): Promise<ModelTemplate> {
    const key = templateKey(assetId, lod);
    const cached = this.modelCache.get(key);
    if (cached) return Promise.resolve(cached);
    const pending = this.inflightModels.get(key);
    if (pending) return pending;
    const load = this.buildTemplate(assetId, spec, lod).finally(() => this.inflightModels.delete(key));
    this.inflightModels.set(key, load);
    return load;
  }

  async instantiateModel(assetId: string, spec?: FallbackModelSpec, lod?: ModelLod): Promise<ModelInstance> {
    const template = await this.loadModelTemplate(assetId, spec, lod);
    const root = copyModel(template.scene);
    const { animations, isFallback } = template;
    return { assetId, root, animations, isFallback, lod: template.lod };
  }

  /** A generated model that is available immediately, shown until the real one is loaded. */
  createSyncFallbackInstance(assetId: string, spec?: FallbackModelSpec): ModelInstance {
    return { assetId, root: this.createFallbackModel(assetId, spec), animations: [], isFallback: true };
  }

  /** From now on, minions without a model of their own use the colours of this skin set. */
  setMinionSkinId(skinId: MinionSkinId): void {
    this.figures.minionSkinId = skinId;
  }

  createFallbackModel(assetId: string, spec: FallbackModelSpec = {}): Group {
    return createFallbackModel(assetId, spec, this.figures);
  }

  /** Resolves when all figures created so far have their shapes. */
  whenFiguresLoaded(): Promise<void> {
    return this.figures.whenFilled();
  }

  inferKindFromAssetId(assetId: string): FallbackKind {
    return inferKindFromAssetId(assetId);
  }

  hasCachedTemplate(assetId: string, lod: ModelLod): boolean {
    return this.modelCache.has(templateKey(assetId, lod));
  }

  /** Whether the catalog names a file for the asset at all. */
  hasModelFile(assetId: string): boolean {
    return this.getAssetUrl(assetId) !== null;
  }

  /**
   * Whether a generated figure stands in for a model file that may be requested now, after an earlier attempt has
   * failed. Called in every frame.
   */
  mayLoadModelFile(assetId: string, lod?: ModelLod): boolean {
    if (!this.manifestLoaded) return !this.failures.isPaused(MANIFEST_KEY);
    const url = this.getAssetUrl(assetId, lod);
    return url !== null && !this.failures.isPaused(url);
  }

  getPreferredHighLod(): ModelLod {
    return this.platform.isMiniGame ? 'lod1' : closeLodOf(this.quality);
  }

  hasDistinctLods(assetId: string): boolean {
    const entry = findManifestEntry(this.manifest, assetId);
    return Boolean(entry?.lod0 && entry.lod1 && entry.lod0 !== entry.lod1);
  }

  async preloadAssets(
    assetIds: readonly string[],
    specs: ReadonlyMap<string, FallbackModelSpec> = new Map(),
  ): Promise<void> {
    await this.loadManifest();
    const total = assetIds.length;
    this.onProgress?.(0, total, 'Loading manifest');
    let done = 0;
    await Promise.all(
      assetIds.map(async (assetId) => {
        await this.loadModelTemplate(assetId, specs.get(assetId));
        done += 1;
        this.onProgress?.(done, total, assetId);
      }),
    );
  }

  /** Replaces the textures of the model file with those of the catalog. */
  async bindExternalTextures(root: Object3D, textures: AssetTextureSet): Promise<void> {
    const lit = [...collectObjectResources(root).materials].filter(
      (one) => one instanceof MeshStandardMaterial,
    );
    await Promise.all(lit.map((material) => this.bindTextureSet(material, textures)));
  }

  ensureStandardSockets(root: Object3D, height?: number): void {
    ensureStandardSockets(root, height);
  }

  /** Applies to later loads. Anything already cached stays as it is. */
  setQuality(quality: QualityName): void {
    this.quality = quality;
  }

  setProgressCallback(callback: AssetProgress | null): void {
    this.onProgress = callback;
  }

  dispose(): void {
    this.textures.dispose();
    for (const { scene } of this.modelCache.values()) disposeObjectResources(scene);
    this.modelCache.clear();
    this.figures.dispose();
  }

  private async requestManifest(): Promise<AssetManifest> {
    const { platform, manifestUrl } = this;
    const isFresh = this.allowCacheBust && !manifestUrl.includes('?');
    const url = isFresh ? `${manifestUrl}?v=${Date.now()}` : manifestUrl;
    try {
      const answer = platform.fetchJson
        ? await platform.fetchJson(url)
        : JSON.parse(new TextDecoder().decode(await platform.fetchBuffer(url)));
      const manifest = readAssetManifest(answer);
      if (manifest) this.acceptManifest(manifest);
      else this.failures.note(MANIFEST_KEY, new Error(`No assets in catalog ${url}`));
    } catch (error) {
      // If the content is not JSON at all, it is the start page, which some servers send instead of missing
      // files.
      this.failures.note(MANIFEST_KEY, error, error instanceof SyntaxError || undefined);
    }
    return this.manifest;
  }

  private acceptManifest(manifest: AssetManifest): void {
    this.manifest = manifest;
    this.manifestLoaded = true;
    if (!this.allowCacheBust) return;
    this.cacheBustToken = manifest.manifestHash || String(Date.now());
    this.mapCacheBustToken = manifest.mapHash || this.cacheBustToken;
  }

  private async buildTemplate(
    assetId: string,
    spec: FallbackModelSpec,
    lod: ModelLod,
  ): Promise<ModelTemplate> {
    if (!this.manifestLoaded) await this.loadManifest();
    const entry = findManifestEntry(this.manifest, assetId);
    const path = modelPathOf(entry, lod);
    const gltf = path ? await this.loadGlbFromUrl(path) : null;
    if (!gltf) {
      const scene = this.createFallbackModel(assetId, spec);
      await this.whenFiguresLoaded();
      const template = { assetId, scene, animations: [], isFallback: true, lod };
      // Until the catalog is settled, it is unknown whether the asset has a file.
      if (!path && this.isCatalogSettled) this.modelCache.set(templateKey(assetId, lod), template);
      return template;
    }
    const scene = gltf.scene as Object3D;
    if (entry?.textures) await this.bindExternalTextures(scene, entry.textures);
    scene.rotation.y += entry?.yawFix ?? 0;
    scene.traverse((object) => {
      if (!(object as Partial<Mesh>).isMesh) return;
      object.castShadow = true;
      object.receiveShadow = true;
    });
    if (CELESTIAL_TURRET.test(assetId)) applyUnifiedCelestialTurretMaterial(scene, assetId.endsWith('_red'));
    const template = { assetId, scene, animations: gltf.animations ?? [], isFallback: false, lod };
    this.modelCache.set(templateKey(assetId, lod), template);
    return template;
  }

  private async bindTextureSet(material: MeshStandardMaterial, textures: AssetTextureSet): Promise<void> {
    const color = { colorSpace: 'srgb', flipY: false } as const;
    const data = { colorSpace: '', flipY: false } as const;
    const load = (path: string | undefined, options: TextureLoadOptions) =>
      path ? this.loadTexture(path, options) : Promise.resolve(undefined);
    const [base, normal, orm, emissive] = await Promise.all([
      load(textures.base, color),
      load(textures.normal, data),
      load(textures.orm, data),
      load(textures.emissive, color),
    ]);
    const hasFailed = [base, normal, orm, emissive].includes(null);
    if (hasFailed && this.platform.isMiniGame) throw new Error(MINI_GAME_TEXTURE_ERROR);
    if (base) material.map = base;
    if (normal) material.normalMap = normal;
    if (orm) {
      material.aoMap = orm;
      material.roughnessMap = orm;
      material.metalnessMap = orm;
    }
    if (emissive) {
      material.emissiveMap = emissive;
      material.emissive.set(0xffffff);
    }
    material.needsUpdate = true;
  }
}

function templateKey(assetId: string, lod: ModelLod): string {
  return `${assetId}:${lod}`;
}
