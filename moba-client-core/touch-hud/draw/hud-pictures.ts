import { getItemByNumericId } from '#core/catalogs/item-catalog';

export type HudImage = CanvasImageSource & { width: number; height: number };

export interface HudPictureSource {
  /** Defaults to the page's own image element. */
  loadImage?: (url: string) => Promise<{ width: number; height: number }>;
  /** Tells whether the build contains a picture. Others are never requested. */
  hasPicture?: (url: string) => boolean;
}

/** After a failure, because the network may only have been interrupted. */
const RETRY_MS = 10_000;

/** Icons and portraits. Until a picture has loaded, and after a failure, there is none. */
export class HudPictures {
  private readonly assetCache = new Map<string, HudImage | 'loading' | 'failed'>();
  /** Filled once it is known which picture a hero shows. */
  private readonly portraitCache = new Map<string, HudImage | null>();
  /** Called when a picture has loaded. */
  onArrival = (): void => {};

  constructor(private readonly source: HudPictureSource) {}

  getAssetImage(url: string | null | undefined): HudImage | null {
    if (!url) return null;
    if (!this.assetCache.has(url)) void this.load(url);
    const image = this.assetCache.get(url)!;
    return typeof image === 'string' ? null : image;
  }

  isLoading(url: string | null | undefined): boolean {
    return this.assetCache.get(url ?? '') === 'loading';
  }

  /** Heroes without a portrait show their card picture. */
  getPortraitImage(heroId: string | undefined): HudImage | null {
    if (!heroId) return null;
    const known = this.portraitCache.get(heroId);
    if (known !== undefined) return known;
    for (const url of [`/assets/portraits/${heroId}.png`, `/assets/cards/${heroId}.webp`]) {
      const image = this.getAssetImage(url);
      if (image) this.portraitCache.set(heroId, image);
      if (this.assetCache.get(url) !== 'failed') return image;
    }
    this.portraitCache.set(heroId, null);
    return null;
  }

  /** The picture is requested again when it is next drawn. */
  private forgetFailure(url: string): void {
    this.assetCache.delete(url);
    this.portraitCache.clear();
  }

  private async load(url: string): Promise<void> {
    const { loadImage = loadImageElement, hasPicture } = this.source;
    this.assetCache.set(url, 'failed');
    if (hasPicture?.(url) === false) return;
    try {
      this.assetCache.set(url, 'loading');
      const image = (await loadImage(url)) as HudImage;
      this.assetCache.set(url, image.width > 0 && image.height > 0 ? image : 'failed');
      this.onArrival();
    } catch {
      this.assetCache.set(url, 'failed');
      // Otherwise the file may not exist.
      if (hasPicture) setTimeout(() => this.forgetFailure(url), RETRY_MS);
    }
  }
}

export function hudIconUrl(
  folder: 'skills' | 'spells' | 'items' | 'buffs' | 'objectives' | 'ui',
  name: string,
): string {
  return `/assets/icons/${folder}/${name}.webp`;
}

export function itemIconUrl(itemNumId: number): string | null {
  const item = getItemByNumericId(itemNumId);
  return item ? hudIconUrl('items', item.id) : null;
}

/**
 * The context of an off-screen canvas, or null where none can be created. If it is often copied, it should be
 * stored where the target canvas is.
 */
export function makeCanvas(
  width: number,
  height: number,
  target?: CanvasRenderingContext2D,
): CanvasRenderingContext2D | null {
  if (typeof document === 'undefined') return null;
  const { willReadFrequently } = target?.getContextAttributes?.() ?? {};
  return Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', {
    willReadFrequently,
  });
}

async function loadImageElement(url: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = url;
  await image.decode();
  return image;
}
