/*
 * Builds the paved yards of both bases as one geometry. Around each nexus and inhibitor, rings of
 * falling radius are stacked into steps; each step gets slabs, a floor and a rim, and the
 * innermost also a round stone with an inlay. All of them write into one shared builder. Centres
 * arrive in map units, while radii and heights are in metres. The layers of a step lie only
 * millimetres apart, so their height offsets must keep their order.
 */
import { type BufferGeometry, Vector2 } from 'three';
import { type StoneLook, StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import { TERRACE_LOOKS, type TerraceLooks } from '#client/map/procedural/terrace-looks';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Height of a step that heroes can walk over, in metres. */
const STEP_M = 0.1;

/** Length of a slab and width of the joints, in metres. */
const SLAB = { length: 1.5, joint: 0.05 };

/**
 * The stepped yards around the nexus and the inhibitors of each base. Units stand on them, so the steps are
 * low.
 */
export function buildTerraceGeometry(
  layout: MapLayout,
  groundHeight: (x: number, y: number) => number,
): BufferGeometry {
  const builder = new StoneMeshBuilder();
  // Yards shrink on small maps but never grow: a map 7435 wide and at least 3000 high gives 0.5,
  // so the nexus radii become 3.1, 2.55 and 2. Step height and slab length stay the same.
  const scale = Math.min(1, layout.width / 14870, layout.height / 6000);
  for (const team of ['blue', 'red'] as const) {
    const look = TERRACE_LOOKS[team];
    addYard(builder, layout.nexus[team], look, { radii: [6.2, 5.1, 4].map((r) => r * scale), groundHeight });
    for (const { team: owner, pos } of layout.inhibitors) {
      if (owner === team) addYard(builder, pos, look, { radii: [3 * scale], groundHeight });
    }
  }
  return builder.build();
}

/**
 * Radii must fall from entry to entry, because each step takes the next radius as its inner edge.
 */
interface YardPlan {
  /** In metres, from the lowest to the highest step. */
  radii: readonly number[];
  groundHeight(x: number, y: number): number;
}

function addYard(builder: StoneMeshBuilder, centre: Vec2, looks: TerraceLooks, plan: YardPlan): void {
  // Sampled once, at the centre, so the whole yard is level. The rims reach 0.3 m below this
  // height to stay closed where the ground dips around them.
  const base = plan.groundHeight(centre.x, centre.y);
  for (const [step, radius] of plan.radii.entries()) {
    const top = base + STEP_M * (step + 1);
    // A multiple of eight, and at least eight. Radius 6.2 has a circumference of about 39 m, or 26
    // slab lengths, which rounds to 24 sides.
    const sides = 8 * Math.max(1, Math.round((2 * Math.PI * radius) / SLAB.length / 8));
    const outer = radius - 0.16;
    // The last step has no successor, so its round stone takes 72 % of the radius, for example
    // 2.88 of 4.
    const inner = plan.radii[step + 1] ?? radius * 0.72;
    // Higher steps come first, and each step is only a ring, so that no pixel is drawn twice.
    if (step === plan.radii.length - 1) {
      addInlay(builder, centre, { radius: inner, height: top + 0.028 }, looks);
      addDisc(builder, centre, { radius: inner, sides: 40, bottom: top, top: top + 0.02 }, looks.heart);
    }
    // Slabs and floor reach slightly under the next step, whose straight sides run a little inside
    // its nominal radius; without the overlap, gaps could show there.
    addSlabs(builder, centre, { inner: 0.98 * inner, outer, sides, height: top + 0.014 }, looks);
    const floor = { radius: outer, hole: 0.95 * inner, sides, bottom: top - 0.01, top: top + 0.006 };
    addDisc(builder, centre, floor, looks.floor);
    addDisc(builder, centre, { radius, hole: outer, sides, bottom: base - 0.3, top }, looks.rim);
  }
}

/** One slab for each side of a step. */
function addSlabs(
  builder: StoneMeshBuilder,
  centre: Vec2,
  ring: { inner: number; outer: number; sides: number; height: number },
  { slabs }: TerraceLooks,
): void {
  const { inner, outer, sides, height } = ring;
  const at = pointsRound(centre, height);
  // Half a joint as an angle at the outer radius, so joints narrow toward the centre.
  const gap = SLAB.joint / 2 / outer;
  for (let k = 0; k < sides; k += 1) {
    // The half-side offset matches the corners in addDisc, so each slab lies along one straight
    // side. Change both together.
    const from = ((k + 0.5) / sides) * Math.PI * 2 + gap;
    const to = ((k + 1.5) / sides) * Math.PI * 2 - gap;
    const edge = outer - SLAB.joint;
    builder.addFace(slabs[k % slabs.length]!, at(from, inner), at(from, edge), at(to, edge), at(to, inner));
  }
}

/**
 * Converts map units to metres and map y to negative z. With centre (1000, 2000) and out 3, angle
 * 0 gives x 13, z -20.
 */
function pointsRound(centre: Vec2, height: number): (angle: number, out: number) => [number, number, number] {
  return (angle, out) => [
    centre.x / 100 + Math.cos(angle) * out,
    height,
    -centre.y / 100 - Math.sin(angle) * out,
  ];
}

function addDisc(
  builder: StoneMeshBuilder,
  centre: Vec2,
  disc: { radius: number; hole?: number; sides: number; bottom: number; top: number },
  look: StoneLook,
): void {
  const outline = Array.from({ length: disc.sides }, (_, k) => {
    const angle = ((k + 0.5) / disc.sides) * Math.PI * 2;
    return new Vector2(
      centre.x / 100 + Math.cos(angle) * disc.radius,
      -centre.y / 100 - Math.sin(angle) * disc.radius,
    );
  });
  // Offsets are relative to the outline and negative ones point inward: radius 6.2 with hole 6.04
  // adds a ring at -0.16. The foot stands out by 0.06 m, so the side slopes.
  const rings = [
    { out: 0.06, height: disc.bottom },
    { out: 0, height: disc.top },
  ];
  if (disc.hole) rings.push({ out: disc.hole - disc.radius, height: disc.top });
  builder.addBody(outline, rings, { ...look, isOpen: Boolean(disc.hole) });
}

/** A flat ring and eight rays, set into the floor. */
function addInlay(
  builder: StoneMeshBuilder,
  centre: Vec2,
  inlay: { radius: number; height: number },
  looks: TerraceLooks,
): void {
  const { radius, height } = inlay;
  const at = pointsRound(centre, height);
  const segments = 40;
  for (let k = 0; k < segments; k += 1) {
    const from = (k / segments) * Math.PI * 2;
    const to = ((k + 1) / segments) * Math.PI * 2;
    for (const [inner, outer] of [
      [radius, radius * 1.05],
      [radius * 0.62, radius * 0.65],
    ] as const) {
      builder.addFace(looks.inlay, at(from, inner), at(from, outer), at(to, outer), at(to, inner));
    }
  }
  // Each ray is a diamond that fits between the two rings, from 0.66 to 0.99 of the radius, and is
  // widest at 0.8.
  for (let ray = 0; ray < 8; ray += 1) {
    const angle = (ray / 8) * Math.PI * 2;
    const corners = [
      at(angle, radius * 0.66),
      at(angle - 0.09, radius * 0.8),
      at(angle, radius * 0.99),
    ] as const;
    builder.addFace(looks.inlay, ...corners, at(angle + 0.09, radius * 0.8));
  }
}
