/**
 * Everything the client library needs from its environment: a browser page, a mini-game shell or a context
 * without a display. The types contain only what is used, so that code without browser types can use an
 * adapter.
 */
export interface PlatformAdapter {
  /** Selects simpler and faster code in many places. */
  readonly isMiniGame: boolean;
  /** Physical pixels per layout pixel; always positive and finite. */
  readonly devicePixelRatio: number;
  /** Converts a path relative to the app into a URL for downloading. */
  resolveUrl?(url: string): string;
  createCanvas(width?: number, height?: number): PlatformCanvas;
  loadImage(url: string): Promise<PlatformImage>;
  /** Removes the URL from all caches of file contents. */
  evictBufferCache?(url: string): void;
  fetchBuffer(url: string, options?: PlatformFetchOptions): Promise<ArrayBuffer>;
  fetchJson?(url: string, options?: PlatformFetchOptions): Promise<unknown>;
  createWebSocket(url: string): PlatformSocket;
  createAudioElement?(url: string): PlatformAudio | null;
  /** Milliseconds from an arbitrary start; only for measuring differences. */
  now(): number;
  requestAnimationFrame(callback: (nowMs: number) => void): number;
  cancelAnimationFrame(handle: number): void;
  setTimeout(callback: () => void, delayMs: number): PlatformTimer;
  clearTimeout(timer: PlatformTimer | null | undefined): void;
  vibrate?(pattern: number | number[]): void;
  getQueryParam?(name: string): string | null;
  /** JavaScript memory in use in MiB; 0 if unknown. */
  getJsHeapUsedMB?(): number;
}

export interface PlatformFetchOptions {
  bypassCache?: boolean;
}

/** A canvas element, or a replacement where there are none. */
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

/** The parts of a web socket used by transports; messages are received as byte buffers. */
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
  /** In mini-games, audio elements must be released explicitly. */
  stop?(): void;
  destroy?(): void;
}

/** The value returned by the platform's timer functions. */
export type PlatformTimer = unknown;
