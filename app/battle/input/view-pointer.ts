import type { GameClient } from '#client/game-client/game-client';
import { groundAt, raisedUnitAt } from '#client/game-client/unit-picking';
import { clamp, clamp01 } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const MIN_COORD = 40;
const MAX_COORD = 14_830;

/** Limits a point to the playable area of the map. */
export function clampCorePoint({ x, y }: Vec2): Vec2 {
  return { x: clamp(x, MIN_COORD, MAX_COORD), y: clamp(y, MIN_COORD, MAX_COORD) };
}

/** A hand that rests moves the pointer by no more than this share of the view. */
const TREMOR = 0.02;
/** How long a hand needs to follow the view. */
const HAND_MS = 300;

type ClientPoint = Pick<MouseEvent, 'clientX' | 'clientY'>;

/** The position of the pointer in the battle view and on the ground below it. */
export class ViewPointer {
  /** From 0 to 1, starting at the left. `ny` starts at the top. */
  nx = 0.5;
  ny = 0.5;
  /** The minimap, and the place on it to which the pointer last pointed. */
  minimap: { element: HTMLElement; place: Vec2 } | undefined;
  private rect: DOMRect | null = null;
  private resting: { unitId: number; nx: number; ny: number; untilMs: number } | undefined;

  constructor(
    private readonly engine: GameClient,
    private readonly element: HTMLElement,
    private readonly isTurned: () => boolean = () => false,
  ) {}

  /** Called when the position of the element may have changed. */
  readonly forgetRect = (): void => {
    this.rect = null;
  };

  /** Returns null while the view has no size. */
  normalize({ clientX, clientY }: ClientPoint): Vec2 | null {
    const { left, top, width, height } = this.measure();
    if (width <= 0 || height <= 0) return null;
    const x = clamp01((clientX - left) / width);
    const y = clamp01((clientY - top) / height);
    // In a rotated app, the top edge of the view is at the right edge of the screen.
    return this.isTurned() ? { x: y, y: 1 - x } : { x, y };
  }

  /** Position in pixels from the top left corner of the view. All movements must be measured with it. */
  pixelsOf({ clientX, clientY }: ClientPoint): Vec2 {
    const { left, top, width } = this.measure();
    return this.isTurned()
      ? { x: clientY - top, y: left + width - clientX }
      : { x: clientX - left, y: clientY - top };
  }

  private measure(): DOMRect {
    if (!this.rect?.width || !this.rect.height) this.rect = this.element.getBoundingClientRect();
    return this.rect;
  }

  update(at: ClientPoint): void {
    const point = this.normalize(at);
    if (!point) return;
    this.nx = point.x;
    this.ny = point.y;
    this.engine.camera.setPointerNormalized(point.x, point.y);
  }

  /**
   * A pointer at the edge no longer moves the camera. Its own position stays, because a mouse that rests while
   * a panel closes still aims the next cast.
   */
  releaseCamera(): void {
    this.engine.camera.setPointerNormalized(0.5, 0.5);
  }

  groundPoint(): Vec2 | null {
    const point = groundAt(this.engine, this.nx, this.ny);
    return point && clampCorePoint(point);
  }

  /** Where casts go. Nobody aims at the ground that the minimap or the body of a unit in the air hides. */
  aimPoint(isLeap = false): Vec2 | null {
    const { engine, nx, ny } = this;
    const raised = raisedUnitAt(engine, { nx, ny, aspect: this.aspect() });
    const unit = (isLeap ? undefined : this.unitLeftBehind()) ?? raised;
    return this.minimapPlace() ?? (unit ? clampCorePoint(unit) : this.groundPoint());
  }

  /** Where units are looked for. */
  targetPoint(): Vec2 | null {
    const unit = this.unitLeftBehind();
    return unit ? clampCorePoint(unit) : this.groundPoint();
  }

  /**
   * Called when the hero leaps. The view moves with him, and the pointer off the unit on which it was. It still means that
   * one until the hand moves or has had time to. Minions only happen to stand where he leaps.
   */
  restOn(unit: Pick<InterpolatedUnit, 'id' | 'kind'> | undefined, leapSeenAtMs: number): void {
    const { nx, ny } = this;
    const isMeant = unit?.kind === 'hero' || unit?.kind === 'monster';
    this.resting = isMeant ? { unitId: unit.id, nx, ny, untilMs: leapSeenAtMs + HAND_MS } : undefined;
  }

  private unitLeftBehind(): InterpolatedUnit | undefined {
    const { engine, resting, nx, ny } = this;
    if (!resting || engine.platform.now() >= resting.untilMs) return undefined;
    if (Math.hypot(nx - resting.nx, ny - resting.ny) > TREMOR) return undefined;
    const unit = engine.latestUnitById.get(resting.unitId);
    return unit?.alive && unit.visible ? unit : undefined;
  }

  /** Undefined while the pointer is elsewhere. */
  minimapPlace(): Vec2 | undefined {
    const { minimap } = this;
    return minimap?.element.matches(':hover') ? clampCorePoint(minimap.place) : undefined;
  }

  aspect(): number {
    const { clientWidth, clientHeight } = this.element;
    return clientWidth > 0 && clientHeight > 0 ? clientWidth / clientHeight : 16 / 9;
  }
}
