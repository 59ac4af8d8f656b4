/*
 * Connects the game's platform interface to the browser's own functions. Paths for files are first
 * resolved against the base URL; binary files then go through the shared byte cache, while JSON
 * asks only the override and then the network. Missing essentials such as fetch, a document or
 * WebSocket raise an error, whereas optional ones such as sound, vibration or heap figures yield
 * null, nothing or 0.
 */
import { evictAssetBytes, fetchAssetBytes, requestAssetOverride } from '#client/platform/asset-byte-cache';
import type {
  PlatformAdapter,
  PlatformAudio,
  PlatformFetchOptions,
  PlatformSocket,
  PlatformTimer,
} from '#shared/platform/platform-adapter';

/** Gives access to the canvases, downloads, sockets and clocks of a browser page. */
export class BrowserPlatformAdapter implements PlatformAdapter {
  readonly isMiniGame = false;
  readonly baseUrl: string;

  constructor(options: { baseUrl?: string } = {}) {
    this.baseUrl = options.baseUrl ?? '';
  }

  get devicePixelRatio(): number {
    const ratio = typeof window === 'undefined' ? 1 : window.devicePixelRatio;
    // Zero, negative or NaN ratios become 1, so that sizes multiplied by it stay usable.
    return Number.isFinite(ratio) && ratio > 0 ? ratio : 1;
  }

  /**
   * With the base "/game/", both "assets/a.glb" and "/assets/a.glb" become "/game/assets/a.glb".
   * Resolve a path only once: a result that begins with "/game/" would get the prefix again.
   */
  resolveUrl(url: string): string {
    if (this.baseUrl === '' || /^(https?:\/\/|data:|blob:)/i.test(url)) return url;
    return this.baseUrl.replace(/\/$/, '') + (url.startsWith('/') ? url : `/${url}`);
  }

  createCanvas(width = 300, height = 150): HTMLCanvasElement {
    if (typeof document === 'undefined') {
      throw new Error('BrowserPlatformAdapter.createCanvas requires a DOM document');
    }
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    return canvas;
  }

  loadImage(url: string): Promise<HTMLImageElement> {
    if (typeof Image === 'undefined') {
      return Promise.reject(new Error('Image constructor unavailable in current environment'));
    }
    const resolved = this.resolveUrl(url);
    return new Promise((resolve, reject) => {
      const image = new Image();
      // This must be set before `src`, which starts the request. Without it, an image from another
      // origin would taint a canvas and could not be used as a WebGL texture.
      image.crossOrigin = 'anonymous';
      image.onload = () => resolve(image);
      // Browsers pass an event here rather than an Error, so the message with the URL is the usual
      // outcome.
      image.onerror = (error) => {
        reject(error instanceof Error ? error : new Error(`Failed to load image: ${resolved}`));
      };
      image.src = resolved;
    });
  }

  /**
   * The cache is keyed by resolved URLs, so the path must be resolved here in the same way as for
   * loading.
   */
  evictBufferCache(url: string): void {
    evictAssetBytes(this.resolveUrl(url));
  }

  async fetchBuffer(url: string, options: PlatformFetchOptions = {}): Promise<ArrayBuffer> {
    requireFetch();
    return fetchAssetBytes(this.resolveUrl(url), options.bypassCache ?? false);
  }

  async fetchJson(url: string, options: PlatformFetchOptions = {}): Promise<unknown> {
    requireFetch();
    const resolved = this.resolveUrl(url);
    const bypassCache = options.bypassCache ?? false;
    // The JSON path does not use the byte cache, so the override has to be asked here as well.
    const override = requestAssetOverride(resolved, bypassCache);
    if (override) return JSON.parse(new TextDecoder().decode(await override));
    const response = await fetch(resolved, { cache: bypassCache ? 'no-store' : 'no-cache' });
    if (!response.ok) throw new Error(`HTTP ${response.status} while fetching JSON ${resolved}`);
    return response.json();
  }

  createWebSocket(url: string): PlatformSocket {
    if (typeof WebSocket === 'undefined') {
      throw new Error('WebSocket is unavailable in current environment');
    }
    const socket = new WebSocket(url);
    // Otherwise binary messages would arrive as Blobs, which can only be read asynchronously.
    socket.binaryType = 'arraybuffer';
    return socket as PlatformSocket;
  }

  createAudioElement(url: string): PlatformAudio | null {
    if (typeof Audio === 'undefined') return null;
    try {
      return new Audio(this.resolveUrl(url));
    } catch {
      return null;
    }
  }

  /**
   * The two clocks start at different moments, so use the values only for differences.
   */
  now(): number {
    return typeof performance === 'undefined' ? Date.now() : performance.now();
  }

  requestAnimationFrame(callback: (nowMs: number) => void): number {
    if (typeof globalThis.requestAnimationFrame === 'function') {
      return globalThis.requestAnimationFrame(callback);
    }
    // About 60 frames per second. The handle is a timer id here, which is why cancelAnimationFrame
    // falls back to clearTimeout.
    return Number(globalThis.setTimeout(() => callback(this.now()), 16));
  }

  cancelAnimationFrame(handle: number): void {
    if (typeof globalThis.cancelAnimationFrame === 'function') {
      globalThis.cancelAnimationFrame(handle);
    } else {
      globalThis.clearTimeout(handle);
    }
  }

  setTimeout(callback: () => void, delayMs: number): PlatformTimer {
    return globalThis.setTimeout(callback, delayMs);
  }

  clearTimeout(timer: PlatformTimer | null | undefined): void {
    globalThis.clearTimeout(timer as number | undefined);
  }

  vibrate(pattern: number | number[]): void {
    try {
      navigator.vibrate?.(pattern);
    } catch {
      // Vibration is optional, so errors are ignored.
    }
  }

  getQueryParam(name: string): string | null {
    try {
      return new URLSearchParams(globalThis.location.search).get(name);
    } catch {
      return null;
    }
  }

  getJsHeapUsedMB(): number {
    // Only some browsers have this non-standard field. A result of 0 means unknown; 52428800 bytes
    // give 50.
    const clock = globalThis.performance as { memory?: { usedJSHeapSize?: number } } | undefined;
    const used = clock?.memory?.usedJSHeapSize;
    return used !== undefined && Number.isFinite(used) ? used / 1048576 : 0;
  }
}

function requireFetch(): void {
  if (typeof fetch === 'undefined') {
    throw new Error('fetch is unavailable in current environment');
  }
}
