import { DataTexture, LinearFilter, RedFormat, type Texture, UnsignedByteType, Vector2 } from 'three';
import { FOG_TEX_SIZE, NEVER_SEEN, SEEN_BEFORE, VISIBLE } from '#client/map/fog/fog-grid';
import { WallLight } from '#client/map/fog/wall-light';
import type { MapLayout } from '#core/model/map-layout';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

/** Shorter than the 0.1 s between two vision updates, so that each blend ends before the next begins. */
const FOG_BLEND_SEC = 0.09;

/** Every map material uses these same uniform objects, so writing a value once updates them all. */
export interface FogUniforms {
  uFogPrev: { value: Texture };
  uFogCurr: { value: Texture };
  uFogWallPrev: { value: Texture };
  uFogWallCurr: { value: Texture };
  /** Progress of the blend from the previous to the current state, 0 to 1. */
  uFogAlpha: { value: number };
  uFogSoft: { value: number };
  uFogEnabled: { value: number };
  /** Size of the map in metres. */
  uFogSizeM: { value: Vector2 };
}

/**
 * Darkens what the viewer's team cannot see. It remembers explored ground, blends between vision updates, and
 * has a second version in which walls next to visible ground are lit.
 */
export class FogOfWar {
  readonly uniforms: FogUniforms;
  viewMode: FogViewMode | null = null;
  private readonly ground = new FogLayer();
  private readonly walls = new FogLayer();
  private readonly exploredGrid = new Uint8Array(FOG_GRID_SIDE * FOG_GRID_SIDE).fill(1);
  private readonly wallLight: WallLight;
  private isLifted = false;
  private hasBegun = false;

  constructor(layout: MapLayout, softEdges: boolean) {
    this.wallLight = new WallLight(layout);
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

  /** These textures must not be disposed together with a material that uses them. */
  get textures(): Texture[] {
    const { ground, walls } = this;
    return [ground.prevTexture, ground.currTexture, walls.prevTexture, walls.currTexture];
  }

  setViewMode(mode: FogViewMode): void {
    const hasChanged = mode !== this.viewMode;
    this.viewMode = mode;
    this.applyVisibility();
    if (mode === 'all') {
      this.fill(VISIBLE);
    } else if (!this.hasBegun) {
      // The ground counts as explored from the start, whichever view was chosen before the team was known.
      this.fill(SEEN_BEFORE);
    } else if (hasChanged) {
      this.exploredGrid.fill(0);
      this.fill(NEVER_SEEN);
    }
  }

  /** Shows the whole map, for scenes before the fight. Vision updates are still recorded. */
  lift(isLifted: boolean): void {
    this.isLifted = isLifted;
    this.applyVisibility();
  }

  /** Takes the team's vision as one bit per cell, least significant bit first, in words or in bytes. */
  updateFromBitmap(bitmap: Uint32Array | Uint8Array | null | undefined): void {
    if (!bitmap) return;
    this.hasBegun = true;
    if (this.viewMode === 'all') return;
    if (!this.readBitmap(bitmap)) return;
    this.wallLight.derive(this.ground.next, this.walls.next);
    const shown = this.alpha < 0.999 ? this.alpha : 1;
    this.ground.advance(shown);
    this.walls.advance(shown);
    this.uniforms.uFogAlpha.value = 0;
  }

  step(dt: number): void {
    if (this.alpha >= 1) return;
    this.uniforms.uFogAlpha.value = Math.min(1, this.alpha + dt / FOG_BLEND_SEC);
  }

  dispose(): void {
    for (const texture of this.textures) texture.dispose();
  }

  private applyVisibility(): void {
    this.uniforms.uFogEnabled.value = this.isLifted || this.viewMode === 'all' ? 0 : 1;
  }

  private fill(value: number): void {
    this.ground.fill(value);
    this.walls.fill(value);
    this.uniforms.uFogAlpha.value = 1;
  }

  /** Writes the next ground fog. Returns false if no cell has changed. */
  private readBitmap(bitmap: Uint32Array | Uint8Array): boolean {
    const { next, curr } = this.ground;
    const shift = bitmap.BYTES_PER_ELEMENT === 4 ? 5 : 3;
    const mask = (1 << shift) - 1;
    let hasChanged = false;
    let cell = 0;
    for (let row = 0; row < FOG_GRID_SIDE; row += 1) {
      let at = row * FOG_TEX_SIZE;
      for (let column = 0; column < FOG_GRID_SIDE; column += 1, cell += 1, at += 1) {
        const isVisible = (((bitmap[cell >> shift] ?? 0) >>> (cell & mask)) & 1) === 1;
        if (isVisible) this.exploredGrid[cell] = 1;
        const value = isVisible ? VISIBLE : this.exploredGrid[cell] === 1 ? SEEN_BEFORE : NEVER_SEEN;
        next[at] = value;
        if (value !== curr[at]) hasChanged = true;
      }
    }
    return hasChanged;
  }
}

/**
 * One kind of fog: the state where the blend starts, the state where it ends, and the one that is being
 * written.
 */
class FogLayer {
  readonly next = new Uint8Array(FOG_TEX_SIZE * FOG_TEX_SIZE).fill(VISIBLE);
  readonly prev = this.next.slice();
  readonly curr = this.next.slice();
  readonly prevTexture = createFogTexture(this.prev);
  readonly currTexture = createFogTexture(this.curr);

  /** Makes the next state the current one. The blend starts from what is visible at `alpha`. */
  advance(alpha: number): void {
    const { prev, curr, next } = this;
    this.guardEdges();
    if (alpha < 1) this.blendIntoPrev(alpha);
    else prev.set(curr);
    curr.set(next);
    this.upload();
  }

  fill(value: number): void {
    this.prev.fill(value);
    this.curr.fill(value);
    this.upload();
  }

  private blendIntoPrev(alpha: number): void {
    const { prev, curr } = this;
    for (let first = 0; first <= FOG_GRID_SIDE * FOG_TEX_SIZE; first += FOG_TEX_SIZE) {
      for (let at = first; at <= first + FOG_GRID_SIDE; at += 1) {
        prev[at] = Math.round(prev[at]! * (1 - alpha) + curr[at]! * alpha);
      }
    }
  }

  /**
   * Repeats the last column and row, because texture lookups at the far edges also read the neighbouring
   * texels.
   */
  private guardEdges(): void {
    const { next } = this;
    for (let row = 0; row < FOG_GRID_SIDE; row += 1) {
      const end = row * FOG_TEX_SIZE + FOG_GRID_SIDE;
      next[end] = next[end - 1]!;
    }
    const guardRow = FOG_GRID_SIDE * FOG_TEX_SIZE;
    next.copyWithin(guardRow, guardRow - FOG_TEX_SIZE, guardRow - FOG_TEX_SIZE + FOG_GRID_SIDE + 1);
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
