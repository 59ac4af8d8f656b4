/*
 * Builds the group of decals for one aim and moves it as the aim changes. The constructor picks a
 * look, builds the parts for the spec's kind and lays them; each part is stored with a placing
 * function that can put it in position for a later spec. `lay` runs these functions, and `animate`
 * passes time and progress to the materials. Which parts exist is settled at construction, so a
 * spec with another key needs a new shape, and the old one has to be disposed of.
 */
import { Group, type Object3D } from 'three';
import {
  aimDirectionOf,
  areaRadiusOf,
  coneAngleOf,
  coneRadiusOf,
  corridorLengthOf,
  corridorWidthOf,
  hasTargetPoint,
  hasVectorEnd,
  highlightRadiusOf,
} from '#client/indicators/aim-measures';
import { GroundDecal } from '#client/indicators/ground-decal';
import {
  createAreaDisc,
  createConeSector,
  createPivotDisc,
  createRangeRing,
  createTargetHighlight,
  LineRectRig,
} from '#client/indicators/indicator-decals';
import type { IndicatorLook, IndicatorMaterial } from '#client/indicators/indicator-materials';
import { INDICATOR_TONE_PALETTES, type IndicatorPalette } from '#client/indicators/indicator-palettes';
import { disposeObjectResources } from '#client/render/object-resources';
import { dist } from '#core/kernel/geometry';
import type { IndicatorSpec } from '#shared/view/aim-indicator';

/**
 * Ranges in map units for specs that give none. `sizesOf` and `build` must use the same defaults,
 * or a key would no longer describe its meshes.
 */
const RANGES = { rangeRing: 500, target: 600, circle: 700, vector: 750 };
const SHORTEST_POINTER = 150;
/** Closer than this, no arrow is drawn to the target. */
const SHORTEST_ARROW = 45;

/**
 * Specs with the same key can share their meshes, so the key contains no positions, targets or directions.
 */
export function computeActiveShapeKey(spec: IndicatorSpec): string {
  // Must include whatever `build` bases its choice of parts, sizes and look on; otherwise a
  // changed aim would keep outdated meshes. A ring of range 400 gives `rangeRing|self|false|400`.
  const { kind, tone = 'self', snapped = false } = spec;
  // Snapping changes the strength of fills and edges, but a range ring uses neither, so it can be
  // kept. Rounding prevents rebuilds for changes of less than a unit.
  return [kind, tone, snapped && kind !== 'rangeRing', ...sizesOf(spec).map(Math.round)].join('|');
}

function sizesOf(spec: IndicatorSpec): number[] {
  const { kind, range, radius, width, angle } = spec;
  switch (kind) {
    case 'rangeRing':
      return [range ?? radius ?? RANGES.rangeRing];
    case 'target':
      // The last number mirrors the branches in `build`: 2 for arrow and highlight, 1 for a
      // pointer along the angle, 0 for the range ring alone.
      return [range ?? RANGES.target, radius ?? 120, hasTargetPoint(spec) ? 2 : Number(angle !== undefined)];
    case 'circle':
      return [range ?? RANGES.circle, areaRadiusOf(spec)];
    case 'cone':
      // The factor 1000 saves the angle from the rounding in the key: 0.52 rad becomes 520 instead
      // of 1.
      return [coneRadiusOf(spec), 1000 * coneAngleOf(spec)];
    case 'vector':
      return [range ?? RANGES.vector, width ?? 160, Number(hasVectorEnd(spec))];
    default:
      return [corridorLengthOf(spec), corridorWidthOf(spec)];
  }
}

type Placing = (spec: IndicatorSpec, showsTarget: boolean) => void;

/** All decals of one aim. It can be laid out again for any spec with the same key. */
export class IndicatorShape {
  readonly group = new Group();
  private readonly look: IndicatorLook;
  private readonly placings: Placing[] = [];
  private readonly materials: IndicatorMaterial[] = [];
  /**
   * Set only for a snapped target aim; it is the one decal that pulses.
   */
  private lockedHighlight: GroundDecal | undefined;

  constructor(
    spec: IndicatorSpec,
    { isTelegraph = false, palette }: { isTelegraph?: boolean; palette?: IndicatorPalette } = {},
  ) {
    // Without a tone a warning counts as hostile and an ordinary aim as the hero's own. An
    // explicit palette overrides the tone.
    const { tone = isTelegraph ? 'enemy' : 'self', snapped } = spec;
    this.look = {
      palette: palette ?? INDICATOR_TONE_PALETTES[tone],
      fillAlpha: isTelegraph ? 0.34 : snapped ? 0.44 : 0.36,
      edgeAlpha: snapped ? 0.98 : 0.94,
      isTelegraph,
    };
    this.build(spec);
    // Collected once, after building, so a part added later would not be animated. `traverse` also
    // visits hidden parts.
    this.group.traverse((part) => part instanceof GroundDecal && this.materials.push(part.material));
    // Gives the decals their first position and ground fit, before anyone can see them flat at the
    // map's origin.
    this.lay(spec);
  }

  /** Without `showsTarget`, an aim at a unit shows only its range. */
  lay(spec: IndicatorSpec, showsTarget = true): void {
    for (const place of this.placings) place(spec, showsTarget);
  }

  animate(timeSec: number, progress = 0): void {
    for (const { uniforms } of this.materials) {
      uniforms.uTime.value = timeSec;
      uniforms.uProgress.value = progress;
    }
    // The size swings by 5.5 % either way, about once in 0.63 s. Height keeps the factor 1, since
    // the vertices' y values carry the fit to the ground. Laying a decal resets its scale, so
    // `animate` has to run after `lay` for the pulse to show.
    const pulse = 1 + 0.055 * Math.sin(10 * timeSec);
    this.lockedHighlight?.scale.set(pulse, 1, pulse);
  }

  dispose(): void {
    this.group.removeFromParent();
    disposeObjectResources(this.group);
  }

  private build(spec: IndicatorSpec): void {
    const { kind, range, radius } = spec;
    const { look } = this;
    switch (kind) {
      case 'rangeRing':
        this.addRing(Math.max(50, range ?? radius ?? RANGES.rangeRing), 0.72);
        break;
      case 'target':
        this.addRing(range ?? RANGES.target, 0.74);
        // Without a target point an angle is enough for a pointer; with neither, the ring stands
        // alone.
        if (hasTargetPoint(spec)) this.addTarget(spec);
        else if (spec.angle !== undefined)
          this.addPointer(Math.max(SHORTEST_POINTER, range ?? RANGES.target));
        break;
      case 'circle':
        // A warning shows where the cast hits, not how far the caster could reach.
        if (!look.isTelegraph) this.addRing(range ?? RANGES.circle, 0.64);
        this.addAtTarget(createAreaDisc(areaRadiusOf(spec), look));
        break;
      case 'cone': {
        const cone = createConeSector(coneRadiusOf(spec), coneAngleOf(spec), look);
        this.add(cone, (aim) => cone.lay(aim.originX, aim.originY, aimDirectionOf(aim)));
        break;
      }
      case 'vector':
        this.addRing(range ?? RANGES.vector, 0.64);
        this.addAtTarget(createPivotDisc(look));
        // Until the second point is chosen, just the ring and the pivot disc exist. The key
        // changes with `hasVectorEnd`, so choosing it leads to a new shape.
        if (hasVectorEnd(spec)) this.addVector(spec);
        return;
      default: {
        const length = corridorLengthOf(spec);
        const plan = { length, width: corridorWidthOf(spec), withArrowHead: kind !== 'rect' };
        this.addAlongAim(new LineRectRig(plan, look), length);
      }
    }
  }

  private addRing(radius: number, opacity: number): void {
    // A range of 0 is a way to ask for no ring, as for an area without a cast range.
    if (radius <= 0) return;
    const ring = createRangeRing(radius, this.look.palette, opacity);
    this.add(ring, (aim) => ring.lay(aim.originX, aim.originY));
  }

  /** Points in the aimed direction while no target has been found. */
  private addPointer(length: number): void {
    // Weaker than the look it derives from, even when the spec is snapped.
    const look = { ...this.look, fillAlpha: 0.28, edgeAlpha: 0.84 };
    this.addAlongAim(new LineRectRig({ length, width: 56 }, look), length);
  }

  private addTarget(spec: IndicatorSpec): void {
    const { look } = this;
    // The length given here decides how finely the mesh is cut; `lay` then stretches it to the
    // current distance. A normal fill of 0.36 becomes 0.414, and a snapped one of 0.44 is capped
    // at 0.48.
    const arrow = new LineRectRig(
      { length: wayToTargetRing(spec), width: 44, extraLiftM: 0.012 },
      { ...look, fillAlpha: Math.min(0.48, 1.15 * look.fillAlpha), edgeAlpha: 0.96 },
    );
    this.add(arrow, (aim, showsTarget) => {
      // A missing target falls back to the origin, which makes the distance 0 and hides the arrow.
      const { originX: x, originY: y, targetX = x, targetY = y } = aim;
      arrow.visible = showsTarget && dist(x, y, targetX, targetY) > SHORTEST_ARROW;
      if (arrow.visible) arrow.lay(x, y, Math.atan2(targetY - y, targetX - x), wayToTargetRing(aim));
    });
    const highlight = createTargetHighlight(highlightRadiusOf(spec), look);
    this.addAtTarget(highlight);
    if (spec.snapped) this.lockedHighlight = highlight;
  }

  private addVector(spec: IndicatorSpec): void {
    const arrow = new LineRectRig(
      { length: vectorLengthOf(spec), width: Math.max(40, spec.width ?? 160) },
      this.look,
    );
    this.add(arrow, (aim) => {
      // The defaults chain: the target falls back to the origin and the end to the target. With
      // both points equal the arrow points along angle 0 at its shortest length.
      const { targetX: x = aim.originX, targetY: y = aim.originY, vectorEndX = x, vectorEndY = y } = aim;
      arrow.lay(x, y, Math.atan2(vectorEndY - y, vectorEndX - x), vectorLengthOf(aim));
    });
  }

  private addAtTarget(disc: GroundDecal): void {
    this.add(disc, ({ originX, originY, targetX = originX, targetY = originY }, showsTarget) => {
      // A hidden disc isn't laid, which saves the height look-ups. It gets its position when it is
      // shown again.
      disc.visible = showsTarget;
      if (showsTarget) disc.lay(targetX, targetY);
    });
  }

  private addAlongAim(corridor: LineRectRig, length: number): void {
    // The length is fixed at construction. That holds for later specs because the key contains it
    // or the range it comes from.
    this.add(corridor, (aim) => corridor.lay(aim.originX, aim.originY, aimDirectionOf(aim), length));
  }

  private add(part: Object3D, place: Placing): void {
    this.group.add(part);
    this.placings.push(place);
  }
}

/**
 * Ends the arrow short of the unit, inside the highlight instead of at its centre. With radius 100
 * and distance 400 it stops 65 before the centre, at 335. Close by, the gap is 35 % of the way: at
 * 60 it is 21, which leaves 39. The result never falls below 30.
 */
function wayToTargetRing({
  originX,
  originY,
  targetX = originX,
  targetY = originY,
  radius = 100,
}: IndicatorSpec): number {
  const distance = dist(originX, originY, targetX, targetY);
  return Math.max(30, distance - Math.min(0.35 * distance, 0.65 * radius));
}

function vectorLengthOf(spec: IndicatorSpec): number {
  const { targetX: x = spec.originX, targetY: y = spec.originY, vectorEndX = x, vectorEndY = y } = spec;
  // Two points close together still give an arrow long enough to read its direction.
  return Math.max(SHORTEST_POINTER, dist(x, y, vectorEndX, vectorEndY));
}
