import { DataTexture, LinearFilter, RedFormat, type Texture, UnsignedByteType, Vector2 } from 'three';
import { bakeWallFogMask, type WallFogMask } from '#client/map/wall-fog-mask';
import type { MapLayout } from '#core/model/map-layout';

/** Cells along a side of the vision bitmap. */
export const FOG_GRID_SIZE = 149;
export const FOG_TEX_SIZE = 256;

export type FogViewMode = 'all' | 'blue' | 'red';

const VISIBLE = 255;
const SEEN_BEFORE = 128;
const NEVER_SEEN = 0;

/** Shorter than the 0.1 s between two vision updates, so that the picture never lags behind. */
const FOG_BLEND_SEC = 0.09;
/** In steps of 2 to a straight neighbour and 3 to a diagonal one. */
const WALL_FOG_MAX_DIST = 8;
/** Light of a wall by its distance from visible ground. */
const WALL_FOG_LEVELS = [255, 255, 255, 250, 240, 222, 198, 170, 144] as const;
const FAR = 255;

/** The very objects that every map material reads: one write reaches all of them. */
export interface FogUniforms {
  uFogPrev: { value: Texture };
  uFogCurr: { value: Texture };
  uFogWallPrev: { value: Texture };
  uFogWallCurr: { value: Texture };
  /** Position of the blend between the former and the current state. */
  uFogAlpha: { value: number };
  uFogSoft: { value: number };
  uFogEnabled: { value: number };
  /** The map in metres. */
  uFogSizeM: { value: Vector2 };
}

/**
 * Darkens what the viewer's side cannot see. It remembers explored ground, blends between vision
 * states, and keeps a second version in which walls beside visible ground are lit.
 */
export class FogOfWar {
  readonly uniforms: FogUniforms;
  viewMode: FogViewMode | null = null;
  private readonly ground = new FogLayer();
  private readonly walls = new FogLayer();
  private readonly exploredGrid = new Uint8Array(FOG_GRID_SIZE * FOG_GRID_SIZE).fill(1);
  private readonly wallDistances = new Uint8Array(FOG_GRID_SIZE * FOG_GRID_SIZE);
  private readonly wallMask: WallFogMask;

  constructor(layout: MapLayout, softEdges: boolean) {
    this.wallMask = bakeWallFogMask(layout, FOG_GRID_SIZE);
    this.uniforms = {
      uFogPrev: { value: this.ground.prevTexture },
      uFogCurr: { value: this.ground.currTexture },
      uFogWallPrev: { value: this.walls.prevTexture },
      uFogWallCurr: { value: this.walls.currTexture },
      uFogAlpha: { value: 1 },
      uFogSoft: { value: softEdges ? 1 : 0 },
      uFogEnabled: { value: 1 },
      uFogSizeM: { value: new Vector2(layout.width / 100, layout.height / 100) },
    };
  }

  get alpha(): number {
    return this.uniforms.uFogAlpha.value;
  }

  /** The four textures, which outlive every material that shows them. */
  get textures(): Texture[] {
    const { ground, walls } = this;
    return [ground.prevTexture, ground.currTexture, walls.prevTexture, walls.currTexture];
  }

  setViewMode(mode: FogViewMode): void {
    const former = this.viewMode;
    this.viewMode = mode;
    this.uniforms.uFogEnabled.value = mode === 'all' ? 0 : 1;
    if (mode === 'all') {
      this.fill(VISIBLE);
    } else if (former === null || former === 'all') {
      // Players know the ground of the map from the start, and whoever saw all of it still does.
      this.exploredGrid.fill(1);
      this.fill(SEEN_BEFORE);
    } else if (mode !== former) {
      this.exploredGrid.fill(0);
      this.fill(NEVER_SEEN);
    }
  }

  /** Takes the side's vision: one bit per cell, least significant first, in words or in bytes. */
  updateFromBitmap(bitmap: Uint32Array | Uint8Array | null | undefined): void {
    if (!bitmap || this.viewMode === 'all') return;
    if (!this.readBitmap(bitmap)) return;
    this.lightWalls();
    const isBlending = this.alpha < 0.999;
    for (const layer of [this.ground, this.walls]) layer.advance(isBlending ? this.alpha : 1);
    this.uniforms.uFogAlpha.value = 0;
  }

  step(dt: number): void {
    if (this.alpha >= 1) return;
    this.uniforms.uFogAlpha.value = Math.min(1, this.alpha + dt / FOG_BLEND_SEC);
  }

  dispose(): void {
    for (const texture of this.textures) texture.dispose();
  }

  private fill(value: number): void {
    this.ground.fill(value);
    this.walls.fill(value);
    this.uniforms.uFogAlpha.value = 1;
  }

  /** Writes the next ground fog; false when no cell differs from the current one. */
  private readBitmap(bitmap: Uint32Array | Uint8Array): boolean {
    const { next, curr } = this.ground;
    const shift = bitmap.BYTES_PER_ELEMENT === 4 ? 5 : 3;
    const mask = (1 << shift) - 1;
    let hasChanged = false;
    let cell = 0;
    for (let row = 0; row < FOG_GRID_SIZE; row += 1) {
      let at = row * FOG_TEX_SIZE;
      for (let column = 0; column < FOG_GRID_SIZE; column += 1, cell += 1, at += 1) {
        const isVisible = (((bitmap[cell >> shift] ?? 0) >>> (cell & mask)) & 1) === 1;
        if (isVisible) this.exploredGrid[cell] = 1;
        const value = isVisible ? VISIBLE : this.exploredGrid[cell] === 1 ? SEEN_BEFORE : NEVER_SEEN;
        next[at] = value;
        if (value !== curr[at]) hasChanged = true;
      }
    }
    if (hasChanged) this.ground.guardEdges();
    return hasChanged;
  }

  /** Derives the next wall fog from the next ground fog: light runs a few cells into the walls. */
  private lightWalls(): void {
    const ground = this.ground.next;
    const { next } = this.walls;
    const distances = this.wallDistances;
    for (let cell = 0, row = 0; row < FOG_GRID_SIZE; row += 1) {
      let at = row * FOG_TEX_SIZE;
      for (let column = 0; column < FOG_GRID_SIZE; column += 1, cell += 1, at += 1) {
        next[at] = ground[at]!;
        distances[cell] = ground[at] === VISIBLE ? 0 : FAR;
      }
    }
    const passes = Math.ceil(WALL_FOG_MAX_DIST / 2);
    for (let pass = 0; pass < passes; pass += 1) if (!this.spreadWallLight()) break;
    for (const cell of this.wallMask.wallCells) {
      const distance = distances[cell]!;
      if (distance <= WALL_FOG_MAX_DIST) raise(next, cell, wallLight(distance));
    }
    for (const cell of this.wallMask.rimCells) raise(next, cell, this.brightestWallBeside(cell));
    this.walls.guardEdges();
  }

  private spreadWallLight(): boolean {
    const distances = this.wallDistances;
    let hasChanged = false;
    for (const cell of this.wallMask.wallCells) {
      const current = distances[cell]!;
      if (current <= 2) continue;
      let best = current;
      const column = cell % FOG_GRID_SIZE;
      const row = (cell - column) / FOG_GRID_SIZE;
      for (let dr = -1; dr <= 1; dr += 1) {
        if (row + dr < 0 || row + dr >= FOG_GRID_SIZE) continue;
        for (let dc = -1; dc <= 1; dc += 1) {
          if (column + dc < 0 || column + dc >= FOG_GRID_SIZE || (dr === 0 && dc === 0)) continue;
          const step = dr === 0 || dc === 0 ? 2 : 3;
          best = Math.min(best, distances[cell + dr * FOG_GRID_SIZE + dc]! + step);
        }
      }
      if (best >= current || best > WALL_FOG_MAX_DIST) continue;
      distances[cell] = best;
      hasChanged = true;
    }
    return hasChanged;
  }

  private brightestWallBeside(cell: number): number {
    const column = cell % FOG_GRID_SIZE;
    const row = (cell - column) / FOG_GRID_SIZE;
    let brightest = 0;
    for (let r = Math.max(0, row - 1); r <= Math.min(FOG_GRID_SIZE - 1, row + 1); r += 1) {
      for (let c = Math.max(0, column - 1); c <= Math.min(FOG_GRID_SIZE - 1, column + 1); c += 1) {
        const neighbour = r * FOG_GRID_SIZE + c;
        const distance = this.wallDistances[neighbour]!;
        if (this.wallMask.isWall[neighbour] !== 1 || distance > WALL_FOG_MAX_DIST) continue;
        brightest = Math.max(brightest, wallLight(distance));
      }
    }
    return brightest;
  }
}

/** One kind of fog: where the blend starts, where it leads, and the state being built. */
class FogLayer {
  readonly next = new Uint8Array(FOG_TEX_SIZE * FOG_TEX_SIZE).fill(VISIBLE);
  readonly prev = this.next.slice();
  readonly curr = this.next.slice();
  readonly prevTexture = createFogTexture(this.prev);
  readonly currTexture = createFogTexture(this.curr);

  /** Makes the next state current; the blend starts from what is on screen at `alpha`. */
  advance(alpha: number): void {
    const { prev, curr, next } = this;
    for (let row = 0; row <= FOG_GRID_SIZE; row += 1) {
      const first = row * FOG_TEX_SIZE;
      for (let at = first; at <= first + FOG_GRID_SIZE; at += 1) {
        prev[at] = Math.round(prev[at]! * (1 - alpha) + curr[at]! * alpha);
        curr[at] = next[at]!;
      }
    }
    this.upload();
  }

  fill(value: number): void {
    this.prev.fill(value);
    this.curr.fill(value);
    this.upload();
  }

  /** Repeats the last column and row, so that lookups at the far edges read real values. */
  guardEdges(): void {
    const { next } = this;
    for (let row = 0; row < FOG_GRID_SIZE; row += 1) {
      const end = row * FOG_TEX_SIZE + FOG_GRID_SIZE;
      next[end] = next[end - 1]!;
    }
    const guardRow = FOG_GRID_SIZE * FOG_TEX_SIZE;
    next.copyWithin(guardRow, guardRow - FOG_TEX_SIZE, guardRow - FOG_TEX_SIZE + FOG_GRID_SIZE + 1);
  }

  private upload(): void {
    this.prevTexture.needsUpdate = true;
    this.currTexture.needsUpdate = true;
  }
}

function createFogTexture(data: Uint8Array<ArrayBuffer>): DataTexture {
  const texture = new DataTexture(data, FOG_TEX_SIZE, FOG_TEX_SIZE, RedFormat, UnsignedByteType);
  texture.minFilter = LinearFilter;
  texture.magFilter = LinearFilter;
  texture.needsUpdate = true;
  return texture;
}

function raise(texels: Uint8Array, cell: number, value: number): void {
  const column = cell % FOG_GRID_SIZE;
  const at = ((cell - column) / FOG_GRID_SIZE) * FOG_TEX_SIZE + column;
  if (texels[at]! < value) texels[at] = value;
}

function wallLight(distance: number): number {
  return WALL_FOG_LEVELS[distance] ?? SEEN_BEFORE;
}
