/*
 * Stands in for a browser where there is no page, so that code written for the platform interface
 * can still run. Canvases and images are plain objects with sizes, downloads are rejected, and
 * sockets are closed from the start. The clock is either real or moved by hand, but timers and
 * frames run on real timers in both cases.
 */
import type {
  PlatformAdapter,
  PlatformCanvas,
  PlatformImage,
  PlatformSocket,
  PlatformTimer,
} from '#shared/platform/platform-adapter';

export interface HeadlessPlatformOptions {
  isMiniGame?: boolean;
  devicePixelRatio?: number;
  /** If false, `now` only changes when `advanceTime` is called. */
  useRealClock?: boolean;
}

/** For environments without a page. Nothing is loaded and nothing is drawn. */
export class HeadlessPlatformAdapter implements PlatformAdapter {
  readonly isMiniGame: boolean;
  readonly devicePixelRatio: number;
  readonly useRealClock: boolean;
  virtualTimeMs = 0;
  nextTimerId = 1;

  constructor(options: HeadlessPlatformOptions = {}) {
    this.isMiniGame = options.isMiniGame ?? false;
    this.devicePixelRatio = options.devicePixelRatio ?? 1;
    this.useRealClock = options.useRealClock ?? true;
  }

  /**
   * This changes only what `now` returns. It does not fire timers or frames that would be due by
   * then.
   */
  advanceTime(ms: number): void {
    this.virtualTimeMs += ms;
  }

  createCanvas(width = 1280, height = 720): PlatformCanvas {
    const canvas: PlatformCanvas = {
      width,
      height,
      clientWidth: width,
      clientHeight: height,
      // Other kinds, such as WebGL, get null, as in a browser without support. Each call for "2d"
      // makes a new context, so fields set on an earlier one are not carried over.
      getContext: (kind) => (kind === '2d' ? createStub2dContext(canvas) : null),
    };
    return canvas;
  }

  loadImage(url: string): Promise<PlatformImage> {
    // The size is 64 by 64 whatever the URL, and the promise resolves even for a file that does
    // not exist.
    const image = { width: 64, height: 64, naturalWidth: 64, naturalHeight: 64, src: url };
    return Promise.resolve(image);
  }

  fetchBuffer(url: string): Promise<ArrayBuffer> {
    const message = `HeadlessPlatformAdapter cannot fetch network resource: ${url}`;
    // A rejected promise, not a throw, so callers meet it where they handle failed downloads.
    return Promise.reject(new Error(message));
  }

  fetchJson(url: string): Promise<unknown> {
    const message = `HeadlessPlatformAdapter cannot fetch JSON resource: ${url}`;
    return Promise.reject(new Error(message));
  }

  /**
   * State 3 is CLOSED. No handler is ever called by this object, so waiting for `onopen` or
   * `onclose` would never end.
   */
  createWebSocket(): PlatformSocket {
    return {
      readyState: 3,
      binaryType: 'arraybuffer',
      onopen: null,
      onmessage: null,
      onerror: null,
      onclose: null,
      send() {},
      close() {},
    };
  }

  now(): number {
    return this.useRealClock ? Date.now() : this.virtualTimeMs;
  }

  requestAnimationFrame(callback: (nowMs: number) => void): number {
    globalThis.setTimeout(() => callback(this.now()), 16);
    // This is a plain counter, not the id of the timer, so it cannot be used to clear the frame.
    return this.nextTimerId++;
  }

  /** A requested frame is still called, because loops check their own running flag. */
  cancelAnimationFrame(): void {}

  setTimeout(callback: () => void, delayMs: number): PlatformTimer {
    return globalThis.setTimeout(callback, delayMs);
  }

  clearTimeout(timer: PlatformTimer | null | undefined): void {
    globalThis.clearTimeout(timer as number | undefined);
  }

  getQueryParam(): null {
    return null;
  }

  getJsHeapUsedMB(): number {
    return 0;
  }
}

/**
 * The context's type and its empty methods both derive from this list, so a name added here
 * appears in both.
 */
const SILENT_OPERATIONS = [
  'save',
  'restore',
  'scale',
  'translate',
  'rotate',
  'clearRect',
  'fillRect',
  'strokeRect',
  'beginPath',
  'closePath',
  'moveTo',
  'lineTo',
  'arc',
  'ellipse',
  'rect',
  'fill',
  'stroke',
  'clip',
  'fillText',
  'strokeText',
  'setLineDash',
  'drawImage',
] as const;

export type Stub2dContext = Record<(typeof SILENT_OPERATIONS)[number], () => void> & {
  canvas: PlatformCanvas;
  fillStyle: string;
  strokeStyle: string;
  lineWidth: number;
  font: string;
  textAlign: string;
  textBaseline: string;
  globalAlpha: number;
  measureText(text: string): { width: number };
};

/** A drawing context that draws nothing. Its fields can be set freely. */
export function createStub2dContext(canvas: PlatformCanvas): Stub2dContext {
  const silent = Object.fromEntries(SILENT_OPERATIONS.map((name) => [name, () => {}]));
  return {
    ...silent,
    canvas,
    fillStyle: '#000000',
    strokeStyle: '#000000',
    lineWidth: 1,
    font: '12px sans-serif',
    textAlign: 'left',
    textBaseline: 'alphabetic',
    globalAlpha: 1,
    // Seven pixels per character whatever the font, so "gold" is 28 wide and layouts come out the
    // same everywhere.
    measureText: (text: string) => ({ width: text.length * 7 }),
  } as Stub2dContext;
}
