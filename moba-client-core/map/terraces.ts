/*
 * Builds one mesh of low stone platforms for both teams, all collected in a single builder that is
 * turned into geometry once the last yard has been added. Each yard is a stack of shrinking discs
 * on the ground height at its centre, and its highest disc carries an inlay. Centres arrive in map
 * units and are divided by 100 with y negated to become scene positions, while radii and heights
 * are already metres.
 */
import { type BufferGeometry, Vector2 } from 'three';
import { type StoneLook, StoneMeshBuilder } from '#client/map/stone-mesh';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Height of one step that heroes walk over, in metres. */
const STEP_M = 0.1;

interface TerraceLooks {
  floor: StoneLook;
  rim: StoneLook;
  inlay: StoneLook;
}

const LOOKS: Readonly<Record<PlayTeam, TerraceLooks>> = {
  blue: {
    floor: { side: 'marble', top: 'marble', tint: 0xdadccb },
    rim: { side: 'marble', top: 'marble', tint: 0x4fae9c },
    inlay: { side: 'marble', top: 'marble', tint: 0xe2b65a },
  },
  red: {
    floor: { side: 'marble', top: 'marble', tint: 0x6d5a60 },
    rim: { side: 'marble', top: 'marble', tint: 0xb8382a },
    inlay: { side: 'marble', top: 'marble', tint: 0xdf9a45 },
  },
};

/**
 * The stepped yards round the heart of each base, its fountain and its inhibitors. Their tops are
 * ground that units stand on, so the steps are low.
 */
export function buildTerraceGeometry(
  layout: MapLayout,
  groundHeight: (x: number, y: number) => number,
): BufferGeometry {
  const builder = new StoneMeshBuilder();
  // Shrinks the yards on small maps and never enlarges them. A map 7435 wide and at least 3000
  // high gives 0.5, so the outer step of the nexus goes from 6.2 to 3.1 m.
  const scale = Math.min(1, layout.width / 14870, layout.height / 6000);
  for (const team of ['blue', 'red'] as const) {
    const look = LOOKS[team];
    addYard(builder, layout.nexus[team], look, { radii: [6.2, 5.1, 4].map((r) => r * scale), groundHeight });
    addYard(builder, layout.fountain[team], look, {
      radii: [7.4, 6, 4.6].map((r) => r * scale),
      groundHeight,
    });
    // The list holds the inhibitors of both teams, so the owner decides which pass draws each one.
    for (const { team: owner, pos } of layout.inhibitors) {
      if (owner === team) addYard(builder, pos, look, { radii: [3 * scale], groundHeight });
    }
  }
  return builder.build();
}

interface YardPlan {
  /** Metres, from the lowest step to the highest. */
  radii: readonly number[];
  /**
   * Takes map units, not metres.
   */
  groundHeight(x: number, y: number): number;
}

function addYard(builder: StoneMeshBuilder, centre: Vec2, looks: TerraceLooks, plan: YardPlan): void {
  // Measured once at the centre, so the steps stay level even where the ground slopes.
  const base = plan.groundHeight(centre.x, centre.y);
  for (const [step, radius] of plan.radii.entries()) {
    const top = base + STEP_M * (step + 1);
    const sides = radius > 3.5 ? 32 : 8;
    // The body starts 0.3 m below the measured height, which hides its foot where the ground dips
    // by less than that.
    addDisc(builder, centre, { radius, sides, bottom: base - 0.3, top }, looks.rim);
    // Narrower than the step by 0.16 m, so a band of the rim stays visible, and 6 mm higher, so
    // the two tops don't flicker in the same plane.
    const floor = { radius: radius - 0.16, sides, bottom: top - 0.01, top: top + 0.006 };
    addDisc(builder, centre, floor, looks.floor);
    if (step === plan.radii.length - 1)
      addInlay(builder, centre, { radius: radius * 0.72, height: top + 0.014 }, looks);
  }
}

function addDisc(
  builder: StoneMeshBuilder,
  centre: Vec2,
  disc: { radius: number; sides: number; bottom: number; top: number },
  look: StoneLook,
): void {
  const outline = Array.from({ length: disc.sides }, (_, k) => {
    // The half step turns flat sides towards the axes: with 8 sides the first corner is at 22.5
    // degrees.
    const angle = ((k + 0.5) / disc.sides) * Math.PI * 2;
    return new Vector2(
      centre.x / 100 + Math.cos(angle) * disc.radius,
      -centre.y / 100 - Math.sin(angle) * disc.radius,
    );
  });
  const rings = [
    { out: 0.06, height: disc.bottom },
    { out: 0, height: disc.top },
  ];
  builder.addBody(outline, rings, look);
}

/** A flat ring and eight rays, set into the floor. */
function addInlay(
  builder: StoneMeshBuilder,
  centre: Vec2,
  inlay: { radius: number; height: number },
  looks: TerraceLooks,
): void {
  const { radius, height } = inlay;
  const at = (angle: number, out: number): [number, number, number] => [
    centre.x / 100 + Math.cos(angle) * out,
    height,
    -centre.y / 100 - Math.sin(angle) * out,
  ];
  const segments = 40;
  for (let k = 0; k < segments; k += 1) {
    const from = (k / segments) * Math.PI * 2;
    const to = ((k + 1) / segments) * Math.PI * 2;
    for (const [inner, outer] of [
      [radius, radius * 1.05],
      [radius * 0.62, radius * 0.65],
    ] as const) {
      // Counterclockwise as seen from above, so the face points up.
      builder.addFace(looks.inlay, at(from, inner), at(from, outer), at(to, outer), at(to, inner));
    }
  }
  for (let ray = 0; ray < 8; ray += 1) {
    const angle = (ray / 8) * Math.PI * 2;
    // A kite from 0.66 to 0.99 of the radius, which fits between the rings ending at 0.65 and
    // starting at 1 without overlapping them at the same height.
    const corners = [
      at(angle, radius * 0.66),
      at(angle - 0.09, radius * 0.8),
      at(angle, radius * 0.99),
    ] as const;
    builder.addFace(looks.inlay, ...corners, at(angle + 0.09, radius * 0.8));
  }
}
