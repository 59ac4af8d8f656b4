import { type Camera, MathUtils, Vector3 } from 'three';
import {
  lettering,
  type NameplateEntry,
  paintHealth,
  paintTitle,
  setLettering,
  writeOutlined,
} from '#adventure/world-scene/overlay/plate-painter';

export interface FloatingWorldText {
  worldX: number;
  worldY: number;
  worldZ: number;
  text: string;
  color: string;
  age: number;
  life: number;
  big: boolean;
  /** How many pixels the text moves to the side, and how many it starts higher. */
  vx: number;
  syOffset: number;
}

export interface ScreenRect {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

const MOST_WAITING_TEXTS = 64;
const CROWD = { sec: 0.28, metres: 2.2 };
const SMALL_TEXT = lettering('bold 14px', 'rgba(0, 0, 0, 0.9)', 3.5);
const BIG_TEXT = lettering('900 17px', 'rgba(0, 0, 0, 0.9)', 3.5);
const [POINT, PLAYER] = [new Vector3(), new Vector3()];
/**
 * So close to the player's bar, another would cover it, and therefore stands above it. It returns a little farther
 * away, or it would tremble at the edge.
 */
const OWN_BAR_PX = { above: 14, below: 6, belowOnReturn: 16 };
/** What a plate takes up around its position. */
const ROOM_PX = { aside: 56, above: 26, below: 14 };

/** Draws names, bars and rising numbers on a canvas above the 3D view. */
export class WorldNameplateOverlay {
  /** In order of time, the oldest first. */
  readonly floats: FloatingWorldText[] = [];
  /** Positions of the texts drawn in this frame, as alternating x and y. */
  private readonly taken: number[] = [];
  /** Positions of this frame's plates, as alternating x and y. The x of those that aren't shown is NaN. */
  private readonly spots: number[] = [];
  /** Those whose bars stand above that of the player, in this frame and in the one before. */
  private raised = new Set<string>();
  private raisedBefore = new Set<string>();
  private width = 0;
  private height = 0;

  /** Texts that appear at the same time move to different sides. */
  pushFloatText(
    worldX: number,
    worldY: number,
    worldZ: number,
    text: string,
    color: string,
    big = false,
  ): void {
    if (this.floats.length > MOST_WAITING_TEXTS) this.floats.shift();
    const crowd = this.floats.filter(
      (other) =>
        other.age < CROWD.sec && Math.hypot(other.worldX - worldX, other.worldZ - worldZ) < CROWD.metres,
    ).length;
    const vx = (crowd % 2 === 0 ? 1 : -1) * (12 + 10 * crowd) + MathUtils.randFloatSpread(6);
    this.floats.push({
      worldX,
      worldY,
      worldZ,
      text,
      color,
      big,
      vx,
      age: 0,
      life: big ? 1.15 : 0.85,
      syOffset: -20 * crowd,
    });
  }

  /** `blockedRects` are areas covered by panels, in which only the player's nameplate is drawn. */
  render(
    context: CanvasRenderingContext2D,
    width: number,
    height: number,
    camera: Camera,
    plates: readonly NameplateEntry[],
    dtSec: number,
    blockedRects: readonly ScreenRect[] = [],
  ): void {
    this.width = width;
    this.height = height;
    context.clearRect(0, 0, width, height);
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    context.lineJoin = 'round';
    const player = plates.find(({ kind }) => kind === 'player');
    if (player) PLAYER.copy(this.project(camera, player));
    else PLAYER.setScalar(Infinity);
    this.spots.length = 0;
    [this.raised, this.raisedBefore] = [this.raisedBefore, this.raised];
    this.raised.clear();
    for (const plate of plates) {
      const point = this.place(camera, plate, blockedRects);
      const isShown = this.onScreen(plate, point, blockedRects);
      this.spots.push(isShown ? point.x : Number.NaN, point.y);
    }
    this.paint(context, plates, paintTitle);
    this.drawFloats(context, camera, dtSec);
    // Last, so that no name, number or word hides how much health somebody has left.
    this.paint(context, plates, paintHealth, 1);
  }

  /** Begins with the plate of this index. The player's is the first in the list, so from 1 on it is drawn last. */
  private paint(
    context: CanvasRenderingContext2D,
    plates: readonly NameplateEntry[],
    part: typeof paintHealth,
    start = 0,
  ): void {
    const { spots, height } = this;
    for (let k = start; k < plates.length + start; k += 1) {
      const at = k % plates.length;
      const x = spots[2 * at]!;
      if (Number.isNaN(x)) continue;
      context.save();
      context.translate(x, spots[2 * at + 1]!);
      part(context, plates[at]!, height);
      context.restore();
    }
  }

  /** Returns pixels and depth in a reused record, which is valid until the next call. */
  private project(
    camera: Camera,
    { worldX, worldY, worldZ }: NameplateEntry | FloatingWorldText,
    rise = 0,
  ): Vector3 {
    const { x, y, z } = POINT.set(worldX, worldY + rise, worldZ).project(camera);
    return POINT.set((x / 2 + 0.5) * this.width, (0.5 - y / 2) * this.height, z);
  }

  /** In a fight, plates come down into the view and below panels, and leave the player's bar free. */
  private place(camera: Camera, plate: NameplateEntry, blocked: readonly ScreenRect[]): Vector3 {
    const { worldY, feetY } = plate;
    if (feetY === undefined) return this.project(camera, plate);
    const { y: feetPx } = this.project(camera, plate, feetY - worldY);
    const point = this.project(camera, plate);
    let y = Math.max(point.y, ROOM_PX.above);
    for (const rect of blocked) if (isCovered(point.x, y, rect)) y = rect.y1 + ROOM_PX.above;
    const { above, below, belowOnReturn } = OWN_BAR_PX;
    const lowest = PLAYER.y + (this.raisedBefore.has(plate.id) ? belowOnReturn : below);
    if (Math.abs(point.x - PLAYER.x) < 80 && y > PLAYER.y - above && y < lowest) {
      y = PLAYER.y - above;
      this.raised.add(plate.id);
    }
    // Below the feet, it would seem to belong to somebody else.
    point.y = Math.min(y, feetPx);
    return point;
  }

  private onScreen(plate: NameplateEntry, { x, y, z }: Vector3, blocked: readonly ScreenRect[]): boolean {
    const { width, height } = this;
    const { kind } = plate;
    if (Math.abs(z) > 1) return false;
    if (kind === 'player') return x >= -120 && x <= width + 120 && y >= -60 && y <= height + 60;
    const isCompany = kind === 'peer' || kind === 'ally';
    if (isCompany && Math.abs(x - PLAYER.x) < 97 && Math.abs(y - PLAYER.y) < 36) return false;
    if (x < 44 || x > width - 44 || y < 16 || y > height - 24) return false;
    return !blocked.some((rect) => isCovered(x, y, rect));
  }

  /** The newest text keeps its position; older ones move up. */
  private drawFloats(context: CanvasRenderingContext2D, camera: Camera, dtSec: number): void {
    const { floats, taken } = this;
    taken.length = 0;
    for (let k = floats.length - 1; k >= 0; k -= 1) {
      const float = floats[k]!;
      float.age += dtSec;
      const share = float.age / float.life;
      if (share >= 1) {
        floats.splice(k, 1);
        continue;
      }
      const point = this.project(camera, float, 2.2 * share);
      if (point.z > 1) continue;
      const x = point.x + float.vx * share;
      let y = point.y - 26 * share + float.syOffset;
      for (let at = 0; at < taken.length; at += 2)
        if (Math.abs(x - taken[at]!) < 92 && Math.abs(y - taken[at + 1]!) < 24) y = taken[at + 1]! - 24;
      taken.push(x, y);
      context.globalAlpha = 1 - share ** 1.8;
      setLettering(context, float.big ? BIG_TEXT : SMALL_TEXT, float.color);
      writeOutlined(context, float.text, x, y);
    }
    context.globalAlpha = 1;
  }
}

function isCovered(x: number, y: number, { x0, y0, x1, y1 }: ScreenRect): boolean {
  const { aside, above, below } = ROOM_PX;
  return x + aside > x0 && x - aside < x1 && y + below > y0 && y - above < y1;
}
