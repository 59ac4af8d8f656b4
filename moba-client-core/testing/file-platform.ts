import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import type { PlatformImage } from '#shared/platform/platform-adapter';

/** A platform with a few files. It records every request and reports missing files like a web server. */
export class FilePlatform extends HeadlessPlatformAdapter {
  readonly requests: string[] = [];
  /** Responses by path, without the query. Errors are thrown. A list is used up one entry per request. */
  readonly files: Map<string, unknown>;

  constructor(files: Record<string, unknown>, options: { isMiniGame?: boolean } = {}) {
    super({ ...options, useRealClock: false });
    this.files = new Map(Object.entries(files));
  }

  override async fetchJson(url: string): Promise<unknown> {
    return this.answer(url);
  }

  override async fetchBuffer(url: string): Promise<ArrayBuffer> {
    return this.answer(url) as ArrayBuffer;
  }

  override async loadImage(url: string): Promise<PlatformImage> {
    this.answer(url);
    return super.loadImage(url);
  }

  /** Short delays end immediately, and timeouts never occur. */
  override setTimeout(callback: () => void, delayMs: number): unknown {
    if (delayMs < 5000) queueMicrotask(callback);
    return 0;
  }

  override clearTimeout(): void {}

  private answer(url: string): unknown {
    this.requests.push(url);
    const path = url.split('?')[0]!;
    const file = this.files.get(path);
    const answer = Array.isArray(file) ? file.shift() : file;
    if (answer === undefined) throw new Error(`HTTP 404 while fetching ${url}`);
    if (answer instanceof Error) throw answer;
    return answer;
  }
}

/** A binary glTF file with one horizontal square of this side length, centred on its origin. */
export function makeSquareGlb(meshName: string, side: number): ArrayBuffer {
  const half = side / 2;
  const corners = [
    -half,
    0,
    -half,
    -half,
    0,
    half,
    half,
    0,
    half,
    -half,
    0,
    -half,
    half,
    0,
    half,
    half,
    0,
    -half,
  ];
  const positions = new Float32Array(corners);
  const accessor = {
    bufferView: 0,
    componentType: 5126,
    count: 6,
    type: 'VEC3',
    min: [-half, 0, -half],
    max: [half, 0, half],
  };
  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0, name: meshName }],
    meshes: [{ name: meshName, primitives: [{ attributes: { POSITION: 0 } }] }],
    accessors: [accessor],
    bufferViews: [{ buffer: 0, byteLength: positions.byteLength }],
    buffers: [{ byteLength: positions.byteLength }],
  };
  const text = new TextEncoder().encode(
    JSON.stringify(json).padEnd(Math.ceil(JSON.stringify(json).length / 4) * 4),
  );
  const length = 12 + 8 + text.length + 8 + positions.byteLength;
  const file = new ArrayBuffer(length);
  const header = new DataView(file);
  const words = [0x46546c67, 2, length, text.length, 0x4e4f534a];
  for (const [index, word] of words.entries()) header.setUint32(index * 4, word, true);
  new Uint8Array(file).set(text, 20);
  header.setUint32(20 + text.length, positions.byteLength, true);
  header.setUint32(24 + text.length, 0x004e4942, true);
  new Uint8Array(file).set(new Uint8Array(positions.buffer), 28 + text.length);
  return file;
}
