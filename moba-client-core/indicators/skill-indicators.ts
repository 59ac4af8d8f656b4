import { Group, type Scene } from 'three';
import { hasTargetPoint } from '#client/indicators/aim-measures';
import { AimSparks } from '#client/indicators/aim-sparks';
import { OWN_RANGE_HEX, paletteForRingColor } from '#client/indicators/indicator-palettes';
import { computeActiveShapeKey, IndicatorShape } from '#client/indicators/indicator-shape';
import { disposeObjectResources } from '#client/render/object-resources';
import { compileSoon } from '#client/render/shader-prewarm';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const MOST_TELEGRAPHS = 6;
const SHORTEST_TELEGRAPH_SEC = 0.15;

interface ShownIndicator {
  key: string;
  spec: IndicatorSpec;
  shape: IndicatorShape;
}

interface IndicatorTelegraph {
  shape: IndicatorShape;
  age: number;
  durationSec: number;
}

/**
 * Aims and ranges on the ground: the player's current aim, a range ring, and warnings of enemy casts.
 * Positions and lengths are map units. Meshes are built only when the shape changes; moving the pointer just
 * moves them.
 */
export class SkillIndicators {
  readonly root = namedGroup('SkillIndicatorRoot');
  readonly activeGroup = namedGroup('ActiveIndicatorGroup');
  readonly hoverRangeGroup = namedGroup('HoverRangeRingGroup');
  readonly telegraphs: IndicatorTelegraph[] = [];
  readonly sparks = new AimSparks();
  private active: ShownIndicator | undefined;
  private hoverRing: ShownIndicator | undefined;
  private elapsedSec = 0;

  constructor(scene: Scene) {
    scene.add(this.root.add(this.activeGroup, this.hoverRangeGroup, this.sparks.points, createKeeper()));
  }

  /** Null ends the aim. */
  setActiveIndicator(spec: IndicatorSpec | null): void {
    const key = spec ? computeActiveShapeKey(spec) : '';
    if (spec && this.active?.key === key) {
      this.active.spec = { ...spec };
      this.active.shape.lay(spec);
      return;
    }
    this.active?.shape.dispose();
    this.active = spec ? { key, spec: { ...spec }, shape: new IndicatorShape(spec) } : undefined;
    if (this.active) this.activeGroup.add(this.active.shape.group);
  }

  getActiveSpec(): IndicatorSpec | null {
    return this.active?.spec ?? null;
  }

  /** A radius of 0 removes the ring. */
  setRangeRing(x: number, y: number, radius = 0, colorHex = OWN_RANGE_HEX): void {
    const key = `${Math.round(radius)}:${colorHex}`;
    if (this.hoverRing?.key === key) {
      moveTo(this.hoverRing, x, y);
      return;
    }
    this.hoverRing?.shape.dispose();
    this.hoverRing = undefined;
    if (!(radius > 0)) return;
    const spec: IndicatorSpec = { kind: 'rangeRing', originX: x, originY: y, range: radius };
    this.hoverRing = {
      key,
      spec,
      shape: new IndicatorShape(spec, { palette: paletteForRingColor(colorHex) }),
    };
    this.hoverRangeGroup.add(this.hoverRing.shape.group);
  }

  /** Marks where a cast will hit. The mark fills up until then, and does not move. */
  addTelegraph(spec: IndicatorSpec, durationSec: number): void {
    if (this.telegraphs.length === MOST_TELEGRAPHS) this.telegraphs.shift()?.shape.dispose();
    const shape = new IndicatorShape(spec, { isTelegraph: true });
    this.telegraphs.push({ shape, age: 0, durationSec: Math.max(SHORTEST_TELEGRAPH_SEC, durationSec) });
    this.root.add(shape.group);
  }

  /**
   * Called every frame. The ring and the aim follow the hero, and an aim at a unit follows that unit while it
   * is visible.
   */
  updateFrameTracking(heroX: number, heroY: number, units?: readonly InterpolatedUnit[]): void {
    const { active, hoverRing } = this;
    if (hoverRing) moveTo(hoverRing, heroX, heroY);
    if (active) moveTo(active, heroX, heroY, !units || trackTarget(active.spec, units));
  }

  update(dtSec: number): void {
    const { telegraphs } = this;
    this.elapsedSec += dtSec;
    this.hoverRing?.shape.animate(this.elapsedSec);
    this.active?.shape.animate(this.elapsedSec);
    for (let index = telegraphs.length - 1; index >= 0; index--) {
      const telegraph = telegraphs[index]!;
      telegraph.age += dtSec;
      if (telegraph.age < telegraph.durationSec)
        telegraph.shape.animate(this.elapsedSec, telegraph.age / telegraph.durationSec);
      else telegraphs.splice(index, 1)[0]!.shape.dispose();
    }
    this.sparks.step(this.getActiveSpec(), dtSec);
  }

  dispose(): void {
    this.active = this.hoverRing = undefined;
    this.telegraphs.length = 0;
    disposeObjectResources(this.root);
    this.root.removeFromParent();
  }
}

function moveTo({ spec, shape }: ShownIndicator, x: number, y: number, showsTarget = true): void {
  if (spec.followsHero && hasTargetPoint(spec)) {
    spec.targetX += x - spec.originX;
    spec.targetY += y - spec.originY;
    if (spec.vectorEndX !== undefined) spec.vectorEndX += x - spec.originX;
    if (spec.vectorEndY !== undefined) spec.vectorEndY += y - spec.originY;
  }
  spec.originX = x;
  spec.originY = y;
  shape.lay(spec, showsTarget);
}

/** False when the targeted unit is dead or out of sight. */
function trackTarget(spec: IndicatorSpec, units: readonly InterpolatedUnit[]): boolean {
  if (spec.kind !== 'target' || spec.targetEntityId === undefined) return true;
  for (const { id, alive, visible, x, y } of units) {
    if (id !== spec.targetEntityId || !alive || !visible) continue;
    spec.targetX = x;
    spec.targetY = y;
    return true;
  }
  return false;
}

/**
 * The renderer deletes a shader program together with its last material. These hidden objects keep the
 * programs, which every new aim would otherwise compile again.
 */
function createKeeper(): Group {
  const keeper = namedGroup('IndicatorKeeper');
  keeper.visible = false;
  compileSoon(keeper);
  for (const kind of ['circle', 'cone', 'line'] as const)
    keeper.add(new IndicatorShape({ kind, originX: 0, originY: 0 }).group);
  return keeper;
}

function namedGroup(name: string): Group {
  return Object.assign(new Group(), { name });
}
