/*
 * Loads images through the platform adapter and turns them into three.js textures that callers
 * share. A request is answered from the finished textures first, then from a load still running
 * for the same key, and only then by a new download, unless the failure record has paused that
 * address. A successful load stores the texture and clears the record, while a failed one notes
 * the error and yields null.
 */
import {
  LinearFilter,
  LinearMipmapLinearFilter,
  NoColorSpace,
  RepeatWrapping,
  SRGBColorSpace,
  Texture,
  type Wrapping,
} from 'three';
import type { FailedDownloads } from '#client/assets/failed-downloads';
import type { QualityName } from '#client/render/quality-presets';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

export interface TextureLoadOptions {
  /** The empty string is for textures that contain data instead of colours. */
  colorSpace?: 'srgb' | '';
  flipY?: boolean;
  repeat?: readonly [number, number];
  wrapS?: Wrapping;
  wrapT?: Wrapping;
  anisotropy?: number;
}

const REPEAT_ANISOTROPY: Readonly<Record<QualityName, number>> = { low: 1, medium: 2, high: 4, ultra: 8 };

/** Keeps one texture per file and colour space. The wrap modes of the first request apply. */
export class TextureCache {
  private readonly textures = new Map<string, Texture>();
  private readonly inflight = new Map<string, Promise<Texture | null>>();

  constructor(
    private readonly platform: PlatformAdapter,
    private readonly failures: FailedDownloads,
  ) {}

  /** Null if the image cannot be loaded. Never rejects. */
  load(url: string, options: TextureLoadOptions, quality: QualityName): Promise<Texture | null> {
    const { colorSpace = 'srgb', flipY = true, repeat = [1, 1] } = options;
    // Wrap modes, anisotropy and quality are not part of the key, so a request that differs only
    // in these receives the existing texture unchanged. A different flip or repeat gives a
    // separate texture.
    const key = `${url}|${colorSpace}|${flipY}|${repeat.join(',')}`;
    const cached = this.textures.get(key);
    if (cached) return Promise.resolve(cached);
    const pending = this.inflight.get(key);
    if (pending) return pending;
    if (this.failures.isPaused(url)) return Promise.resolve(null);
    const load = this.platform
      .loadImage(url)
      .then((image) => {
        const texture = makeTexture(image, options, quality);
        this.textures.set(key, texture);
        this.failures.clear(url);
        return texture;
      })
      .catch((error: unknown) => {
        this.failures.note(url, error);
        return null;
      })
      .finally(() => this.inflight.delete(key));
    this.inflight.set(key, load);
    return load;
  }

  has(texture: Texture): boolean {
    for (const cached of this.textures.values()) if (cached === texture) return true;
    return false;
  }

  dispose(): void {
    for (const texture of this.textures.values()) texture.dispose();
    this.textures.clear();
  }
}

function makeTexture(image: unknown, options: TextureLoadOptions, quality: QualityName): Texture {
  const texture = new Texture(image as HTMLImageElement);
  texture.colorSpace = options.colorSpace === '' ? NoColorSpace : SRGBColorSpace;
  texture.flipY = options.flipY ?? true;
  texture.wrapS = options.wrapS ?? RepeatWrapping;
  texture.wrapT = options.wrapT ?? RepeatWrapping;
  texture.repeat.set(...(options.repeat ?? [1, 1]));
  texture.generateMipmaps = true;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.magFilter = LinearFilter;
  const repeats = texture.wrapS === RepeatWrapping;
  // Without an explicit value, the horizontal wrapping decides: at high quality a repeating
  // texture gets 4 and a clamped one gets 1.
  texture.anisotropy = options.anisotropy ?? (repeats ? REPEAT_ANISOTROPY[quality] : 1);
  // three.js uploads the image only after the texture is marked as changed.
  texture.needsUpdate = true;
  return texture;
}
