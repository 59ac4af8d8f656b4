import { LoadingManager, type Texture } from 'three';
import type { GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { type FailedDownloads, isMissingFileError } from '#client/assets/failed-downloads';
import { ensureStandardSockets } from '#client/assets/model-sockets';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

type MeshoptDecoder = Parameters<GLTFLoader['setMeshoptDecoder']>[0];

export interface GlbLoaderOptions {
  platform: PlatformAdapter;
  failures: FailedDownloads;
  enableMeshopt: boolean;
  /** Loads the images that a model refers to on platforms where the parser cannot. */
  loadTexture(url: string): Promise<Texture | null>;
}

const DEFAULT_ATTEMPTS = 3;
const RETRY_STEP_MS = 220;
/** "glTF", read as a little-endian number. */
const GLB_MAGIC = 0x46546c67;
/** The file's header and that of its first chunk. */
const SHORTEST_GLB_BYTES = 20;
/**
 * Even compressed geometry has fewer than a hundred values per byte; small files may contain a few more
 * that are all zero.
 */
const MOST_VALUES = { perByte: 100, least: 100_000 };

/** Downloads and parses binary models, with retries for damaged downloads. */
export class GlbLoader {
  private parser: GLTFLoader | null = null;
  private meshoptBound = false;
  private readonly inflightBuffers = new Map<string, Promise<ArrayBuffer>>();

  constructor(private readonly options: GlbLoaderOptions) {}

  /** Null after the last attempt has failed; never rejects. */
  async load(url: string, maxRetries = DEFAULT_ATTEMPTS): Promise<GLTF | null> {
    const { platform, failures } = this.options;
    if (failures.isPaused(url)) return null;
    const attempts = Math.max(1, maxRetries);
    let lastError: unknown = null;
    for (let attempt = 0; attempt < attempts; attempt += 1) {
      try {
        const gltf = await this.attemptLoad(url, attempt > 0);
        failures.clear(url);
        return gltf;
      } catch (error) {
        lastError = error;
        if (isMissingFileError(error)) break;
        platform.evictBufferCache?.(url);
        if (attempt + 1 < attempts) await this.pause(RETRY_STEP_MS * (attempt + 1));
      }
    }
    failures.note(url, lastError);
    console.warn(`[AssetManager] loadGlbFromUrl failed for ${url} (${attempts} attempts):`, lastError);
    return null;
  }

  async ensureGltfLoader(): Promise<GLTFLoader> {
    // The parser is large, and a battle without model files never needs it.
    const { GLTFLoader } = await import('three/addons/loaders/GLTFLoader.js');
    this.parser ??= new GLTFLoader(this.createLoadingManager());
    if (this.options.enableMeshopt && !this.meshoptBound) {
      const decoder = await loadMeshoptDecoder();
      if (decoder) {
        this.parser.setMeshoptDecoder(decoder);
        this.meshoptBound = true;
      }
    }
    return this.parser;
  }

  private async attemptLoad(url: string, isRetry: boolean): Promise<GLTF> {
    const [parser, bytes] = await Promise.all([this.ensureGltfLoader(), this.fetchBytes(url, isRetry)]);
    if (!isWholeGlb(bytes)) {
      throw new Error(`Invalid or truncated GLB binary (${bytes.byteLength} bytes) for ${url}`);
    }
    refuseOversized(bytes);
    const folder = url.slice(0, url.lastIndexOf('/') + 1) || '/';
    const gltf = await parser.parseAsync(bytes, folder);
    ensureStandardSockets(gltf.scene);
    return gltf;
  }

  /** First attempts to load the same file share one download. Later attempts bypass all caches. */
  private fetchBytes(url: string, isRetry: boolean): Promise<ArrayBuffer> {
    const { platform } = this.options;
    if (isRetry) return platform.fetchBuffer(url, { bypassCache: true });
    const pending = this.inflightBuffers.get(url);
    if (pending) return pending;
    const load = platform.fetchBuffer(url).finally(() => this.inflightBuffers.delete(url));
    this.inflightBuffers.set(url, load);
    return load;
  }

  private pause(ms: number): Promise<void> {
    return new Promise((resolve) => this.options.platform.setTimeout(resolve, ms));
  }

  private createLoadingManager(): LoadingManager {
    const manager = new LoadingManager();
    if (!this.options.platform.isMiniGame) return manager;
    const { loadTexture } = this.options;
    manager.addHandler(/\.(png|jpe?g)([?#]|$)/i, {
      load(
        url: string,
        onLoad: (texture: Texture) => void,
        _progress: unknown,
        onError?: (error: Error) => void,
      ) {
        void loadTexture(url).then((texture) => {
          if (texture) onLoad(texture);
          else onError?.(new Error(`Failed to load texture: ${url}`));
        });
      },
    } as never);
    return manager;
  }
}

let meshoptDecoder: Promise<MeshoptDecoder | null> | null = null;

/** The decoder is loaded once. If that fails, the next call tries again. */
export function loadMeshoptDecoder(): Promise<MeshoptDecoder | null> {
  meshoptDecoder ??= importMeshoptDecoder().then((decoder) => {
    if (!decoder) meshoptDecoder = null;
    return decoder;
  });
  return meshoptDecoder;
}

async function importMeshoptDecoder(): Promise<MeshoptDecoder | null> {
  try {
    const { MeshoptDecoder } = await import('three/addons/libs/meshopt_decoder.module.js');
    await MeshoptDecoder?.ready;
    return MeshoptDecoder ?? null;
  } catch (error) {
    console.warn('[AssetManager] MeshoptDecoder init failed, will retry on next load:', error);
    return null;
  }
}

/** A binary glTF file contains its own length after its signature and version. */
function isWholeGlb(bytes: ArrayBuffer): boolean {
  if (bytes.byteLength < SHORTEST_GLB_BYTES) return false;
  const header = new DataView(bytes);
  const length = header.getUint32(8, true);
  return (
    header.getUint32(0, true) === GLB_MAGIC && length >= SHORTEST_GLB_BYTES && length <= bytes.byteLength
  );
}

/** The parser reserves as much memory as a file claims to need, before it checks the file's actual size. */
function refuseOversized(bytes: ArrayBuffer): void {
  const jsonLength = new DataView(bytes).getUint32(12, true);
  const { accessors, bufferViews } = JSON.parse(
    new TextDecoder().decode(new Uint8Array(bytes, SHORTEST_GLB_BYTES, jsonLength)),
  );
  let count = 0;
  for (const accessor of accessors ?? []) count += Math.abs(accessor.count);
  for (const view of bufferViews ?? [])
    count += Math.abs(view.extensions?.EXT_meshopt_compression?.count ?? 0);
  if (!(count <= MOST_VALUES.least + MOST_VALUES.perByte * bytes.byteLength)) {
    throw new RangeError(`A GLB of ${bytes.byteLength} bytes announces count = ${count}`);
  }
}
