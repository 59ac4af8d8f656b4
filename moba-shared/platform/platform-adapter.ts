/**
 * What the client library asks of the place it runs in: a browser page, a mini-game shell, or a
 * scope without a display. The types name only what callers use, so that floors without page types
 * can hold an adapter too.
 */
export interface PlatformAdapter {
  /** Switches many parts of the client to lighter paths. */
  readonly isMiniGame: boolean;
  /** Physical pixels per layout pixel; finite and above 0. */
  readonly devicePixelRatio: number;
  /** Turns an app-relative path into the URL that is fetched. */
  resolveUrl?(url: string): string;
  createCanvas(width?: number, height?: number): PlatformCanvas;
  loadImage(url: string): Promise<PlatformImage>;
  /** Drops the URL from every byte cache. */
  evictBufferCache?(url: string): void;
  fetchBuffer(url: string, options?: PlatformFetchOptions): Promise<ArrayBuffer>;
  fetchJson?(url: string, options?: PlatformFetchOptions): Promise<unknown>;
  createWebSocket(url: string): PlatformSocket;
  createAudioElement?(url: string): PlatformAudio | null;
  /** Milliseconds; only differences are meaningful. */
  now(): number;
  requestAnimationFrame(callback: (nowMs: number) => void): number;
  cancelAnimationFrame(handle: number): void;
  setTimeout(callback: () => void, delayMs: number): PlatformTimer;
  clearTimeout(timer: PlatformTimer | null | undefined): void;
  vibrate?(pattern: number | number[]): void;
  getQueryParam?(name: string): string | null;
  /** Used script heap in MiB, 0 when unknown. */
  getJsHeapUsedMB?(): number;
}

export interface PlatformFetchOptions {
  bypassCache?: boolean;
}

/** A canvas element, or a record that stands in for one. */
export interface PlatformCanvas {
  width: number;
  height: number;
  readonly clientWidth?: number;
  readonly clientHeight?: number;
  getContext(kind: string, attributes?: object): unknown;
}

export interface PlatformImage {
  readonly width: number;
  readonly height: number;
  readonly src?: string;
}

/** The members of a web socket that transports use; messages arrive as byte buffers. */
export interface PlatformSocket {
  binaryType: string;
  readonly readyState: number;
  onopen: ((event: never) => unknown) | null;
  onmessage: ((event: never) => unknown) | null;
  onerror: ((event: never) => unknown) | null;
  onclose: ((event: never) => unknown) | null;
  send(data: ArrayBuffer | ArrayBufferView<ArrayBuffer> | string): void;
  close(code?: number, reason?: string): void;
}

export interface PlatformAudio {
  src: string;
  volume: number;
  loop: boolean;
  currentTime: number;
  onended: ((event: never) => unknown) | null;
  play(): Promise<void>;
  pause(): void;
  /** A mini-game's element must be given back. */
  stop?(): void;
  destroy?(): void;
}

/** The handle that the platform's own timers return. */
export type PlatformTimer = unknown;
