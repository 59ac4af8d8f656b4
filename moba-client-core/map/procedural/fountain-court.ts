import { type BufferGeometry, CircleGeometry, Vector2 } from 'three';
import { StoneMeshBuilder } from '#client/map/procedural/stone-mesh';
import { edgeOfMap } from '#client/map/procedural/surroundings';
import { TERRACE_LOOKS, type TerraceLooks } from '#client/map/procedural/terrace-looks';
import { mapScale } from '#client/map/procedural/terrain-fields';
import type { NamedGeometry } from '#client/render/packed-geometry';
import { clamp } from '#core/kernel/geometry';
import { getFountainBarrierArc } from '#core/map/fountain';
import { PLAY_TEAMS, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';

/** Height of the water in the hot springs, in scene metres. It is the same on all square maps. */
const SPRING_WATER_M = 1.53;
const SPRING_PLACE_M = 4.8;
const SPRING_RADIUS_M = 2.7;
/** Depth of the water in which the heroes stand. */
const WADING_M = 0.09;
/** At the start of a match, the barrier stands on the platform at this distance from its edge. */
const BARRIER_MARGIN_M = 0.35;
const STEP = { run: 0.3, rise: 0.1 };
const SPOKES = 96;

/**
 * The court with the hot spring where heroes heal, on a platform with stairs. All values are in metres on the
 * map.
 */
interface Court {
  team: PlayTeam;
  centre: Vec2;
  /** Radius at which the platform ends and the stairs begin. */
  rim: number;
  run: number;
  steps: number;
  rise: number;
  groundM: number;
  floorM: number;
  spring: Vec2 & { radius: number };
  /** Distance from the centre to the edge of the playable area, for each direction. */
  reach: Float32Array;
}

export interface FountainCourts {
  /** The visible shape. */
  stone: BufferGeometry;
  /** The walkable shape has ramps instead of steps, so that units don't bounce on the stairs. */
  ramps: BufferGeometry;
  water: NamedGeometry[];
}

type GroundHeight = (x: number, y: number) => number;

export function buildFountainCourts(layout: MapLayout, groundHeight: GroundHeight): FountainCourts {
  const stone = new StoneMeshBuilder();
  const ramps = new StoneMeshBuilder();
  const courts = PLAY_TEAMS.map((team) => planCourt(layout, team, groundHeight));
  for (const court of courts) {
    const looks = TERRACE_LOOKS[court.team];
    addPlatform(stone, court, looks);
    addStairs(stone, court, looks);
    addSpringRim(stone, court, looks);
    addSpringHead(stone, court, looks);
    addRing(ramps, court, [court.rim + court.run * court.steps, court.rim], [court.groundM, court.floorM]);
  }
  return { stone: stone.build(), ramps: ramps.build(), water: courts.map(makeWater) };
}

function planCourt(layout: MapLayout, team: PlayTeam, groundHeight: GroundHeight): Court {
  const { cx, cy, innerR } = getFountainBarrierArc(layout, team);
  const centre = { x: cx / 100, y: cy / 100 };
  const isStrip = layout.variant === 'aram';
  const scale = mapScale(layout);
  const run = STEP.run * (isStrip ? 1 : scale);
  const heart = layout.nexus[team];
  const groundM = groundHeight((cx + heart.x) / 2, (cy + heart.y) / 2);
  // On the single lane the nexus is so close that there is only space for a low platform.
  const floorM = isStrip ? groundM + 3 * STEP.rise : SPRING_WATER_M - WADING_M;
  const steps = Math.round((floorM - groundM) / STEP.rise);
  const place = SPRING_PLACE_M * scale;
  const spring = isStrip
    ? { ...centre, radius: 2 }
    : {
        x: team === 'blue' ? place : layout.width / 100 - place,
        y: team === 'blue' ? place : layout.height / 100 - place,
        radius: SPRING_RADIUS_M * scale,
      };
  const rim = isStrip ? 2.9 : innerR / 100 + BARRIER_MARGIN_M;
  const rise = (floorM - groundM) / steps;
  const reach = measureReach(edgeOfMap(layout), centre);
  return { team, centre, rim, run, steps, rise, groundM, floorM, spring, reach };
}

/** How far the platform and its stairs rise above the ground at a point of the scene. */
export function courtRise(
  layout: MapLayout,
  team: PlayTeam,
  groundHeight: GroundHeight,
): (point: Vector2) => number {
  const { centre, rim, run, steps, rise } = planCourt(layout, team, groundHeight);
  return ({ x, y }) => rise * clamp(steps - (Math.hypot(x - centre.x, -y - centre.y) - rim) / run, 0, steps);
}

/** The distance to the outline in each direction. */
function measureReach(outline: readonly Vec2[], centre: Vec2): Float32Array {
  return Float32Array.from({ length: SPOKES + 1 }, (_, spoke) => {
    const angle = (spoke / SPOKES) * Math.PI * 2;
    const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
    let nearest = Number.POSITIVE_INFINITY;
    for (const [k, corner] of outline.entries()) {
      const next = outline[(k + 1) % outline.length]!;
      const [ax, ay] = [corner.x / 100 - centre.x, corner.y / 100 - centre.y];
      const [ex, ey] = [(next.x - corner.x) / 100, (next.y - corner.y) / 100];
      const cross = dx * ey - dy * ex;
      if (cross === 0) continue;
      const along = (ax * ey - ay * ex) / cross;
      const share = (ax * dy - ay * dx) / cross;
      if (along > 0 && share >= 0 && share <= 1) nearest = Math.min(nearest, along);
    }
    return nearest;
  });
}

type Look = TerraceLooks['floor'];
const PLAIN: Look = { side: 'marble', top: 'marble', tint: 0xffffff };
/** The stone continues this far below the cliffs at the edge. */
const UNDER_EDGE_M = 0.25;

/** A ring between two radii, each with its own height, cut off at the edge of the playable area. */
function addRing(
  builder: StoneMeshBuilder,
  { centre, reach }: Court,
  [outer, inner]: readonly [number, number],
  [low, high]: readonly [number, number],
  lookOf: (spoke: number) => Look = () => PLAIN,
): void {
  const at = (spoke: number, radius: number, height: number) => {
    const angle = (spoke / SPOKES) * Math.PI * 2;
    const out = Math.min(radius, reach[spoke]! + UNDER_EDGE_M);
    return [centre.x + Math.cos(angle) * out, height, -centre.y - Math.sin(angle) * out] as const;
  };
  for (let k = 0; k < SPOKES; k += 1) {
    if (Math.max(reach[k]!, reach[k + 1]!) + UNDER_EDGE_M < inner) continue;
    // If both radii are equal, the ring is a vertical wall that faces outward.
    if (inner === outer)
      builder.addFace(
        lookOf(k),
        at(k, outer, low),
        at(k + 1, outer, low),
        at(k + 1, outer, high),
        at(k, outer, high),
      );
    else
      builder.addFace(
        lookOf(k),
        at(k, inner, high),
        at(k, outer, low),
        at(k + 1, outer, low),
        at(k + 1, inner, high),
      );
  }
}

function addPlatform(builder: StoneMeshBuilder, court: Court, looks: TerraceLooks): void {
  const { rim, floorM, run } = court;
  const level = [floorM, floorM] as const;
  const band = run * 1.6;
  const line = run * 0.25;
  addRing(builder, court, [rim, rim - line], level, () => looks.inlay);
  addRing(builder, court, [rim - line, rim - band], level, () => looks.rim);
  addRing(builder, court, [rim - band, rim - band - line], level, () => looks.inlay);
  const joint = run * 0.14;
  const rows = Math.max(2, Math.round((rim - band) / (run * 4.4)));
  const width = (rim - band - line) / rows;
  for (let row = 0; row < rows; row += 1) {
    const outer = rim - band - line - row * width;
    // Slabs get narrower toward the centre, so there they span more directions.
    const spokes = outer > 0.6 * rim ? 3 : outer > 0.3 * rim ? 6 : 12;
    const slab = (spoke: number) =>
      looks.slabs[(Math.floor((spoke + (row % 2) * (spokes / 2)) / spokes) + row) % looks.slabs.length]!;
    addRing(builder, court, [outer, outer - joint], level, () => looks.floor);
    addRing(builder, court, [outer - joint, Math.max(0.01, outer - width)], level, slab);
  }
}

function addStairs(builder: StoneMeshBuilder, court: Court, looks: TerraceLooks): void {
  const { rim, run, rise, steps, groundM, floorM } = court;
  const nosing = run * 0.22;
  for (let step = 0; step < steps; step += 1) {
    const outer = rim + run * (steps - 1 - step);
    const top = groundM + rise * (step + 1);
    addRing(
      builder,
      court,
      [outer, outer],
      [step === 0 ? groundM - 0.4 : top - rise, top],
      () => looks.floor,
    );
    if (step === steps - 1) break;
    addRing(builder, court, [outer, outer - nosing], [top, top], () => looks.slabs[2]!);
    addRing(builder, court, [outer - nosing, outer - run], [top, top], (spoke) => {
      return looks.slabs[(step + Math.floor(spoke / 2)) % 2]!;
    });
  }
  addSpiritWay(builder, court, looks, floorM);
}

/** The carved ramp in the middle of the stairs, which points toward the centre of the base. */
function addSpiritWay(builder: StoneMeshBuilder, court: Court, looks: TerraceLooks, floorM: number): void {
  const { centre, rim, run, rise, steps, team, spring } = court;
  if (steps < 5) return;
  const turn = team === 'blue' ? Math.PI / 4 : (-3 * Math.PI) / 4;
  const [dx, dy] = [Math.cos(turn), Math.sin(turn)];
  const at = (out: number, aside: number, lift: number) => {
    const height = floorM - Math.max(0, (out - rim) / run) * rise + lift;
    return [centre.x + dx * out - dy * aside, height, -(centre.y + dy * out + dx * aside)] as const;
  };
  const half = run * 3.2;
  const foot = rim + run * steps;
  const from = Math.hypot(spring.x - centre.x, spring.y - centre.y) + spring.radius * 1.35;
  const strip = (
    look: Look,
    [near, far]: readonly number[],
    [left, right]: readonly number[],
    lift: number,
  ) =>
    builder.addFace(
      look,
      at(near!, left!, lift),
      at(far!, left!, lift),
      at(far!, right!, lift),
      at(near!, right!, lift),
    );
  let stone = 0;
  for (const [near, far] of [
    [from, rim],
    [rim, foot],
  ] as const) {
    strip(looks.rim, [near, far], [-half, half], 0.025);
    for (const side of [-1, 1]) {
      const edges = [side * half * 1.14, side * half * 0.96].sort((a, b) => a - b);
      strip(looks.inlay, [near, far], edges, 0.05);
    }
    // Carved clouds, simplified to a row of pointed stones. None lies across the bend, where it would sink into
    // the ramp.
    const stones = Math.round((far - near) / (run * 4));
    const length = (far - near) / stones;
    for (let k = 0; k < stones; k += 1, stone += 1) {
      const middle = near + (k + 0.5) * length;
      const tip = length * 0.42;
      const lift = 0.06;
      builder.addFace(
        stone % 2 ? looks.slabs[2]! : looks.inlay,
        at(middle - tip, 0, lift),
        at(middle, -half * 0.62, lift),
        at(middle + tip, 0, lift),
        at(middle, half * 0.62, lift),
      );
    }
  }
}

const RIM_SIDES = 48;
const PETALS = 16;

function addSpringRim(builder: StoneMeshBuilder, court: Court, looks: TerraceLooks): void {
  const { spring, floorM } = court;
  const outline = Array.from({ length: RIM_SIDES }, (_, k) => {
    const angle = (k / RIM_SIDES) * Math.PI * 2;
    return new Vector2(
      spring.x + Math.cos(angle) * spring.radius,
      -spring.y - Math.sin(angle) * spring.radius,
    );
  });
  const rim = [
    { out: 0.36, height: floorM, tint: looks.inlay.tint },
    { out: 0.31, height: floorM + 0.05, tint: looks.inlay.tint },
    { out: 0.3, height: floorM + 0.06 },
    { out: 0.22, height: floorM + 0.13 },
    { out: 0.02, height: floorM + 0.15 },
    { out: -0.06, height: floorM + 0.02 },
  ];
  builder.addBody(outline, rim, { ...looks.slabs[2]!, tint: looks.ornament, isOpen: true, roundness: 0.5 });
  const at = (angle: number, share: number, height: number) => {
    const out = spring.radius * share;
    return [spring.x + Math.cos(angle) * out, floorM + height, -spring.y - Math.sin(angle) * out] as const;
  };
  for (let petal = 0; petal < PETALS; petal += 1) {
    const angle = (petal / PETALS) * Math.PI * 2;
    const half = Math.PI / PETALS;
    for (const [look, size, height] of [
      [looks.inlay, 1, 0.018],
      [looks.heart, 0.84, 0.034],
    ] as const) {
      builder.addFace(
        look,
        at(angle, 1.1, height),
        at(angle - half * 0.94 * size, 1.16, height),
        at(angle, 1.12 + 0.2 * size, height),
        at(angle + half * 0.94 * size, 1.16, height),
      );
    }
  }
}

/** Pairs of radius and height in metres, from the foot to the pearl on top. */
const HEAD = [
  { radius: 1.35, height: -1.2 },
  { radius: 1.3, height: 0.9 },
  { radius: 1.05, height: 1.05, isGilt: true },
  { radius: 0.62, height: 1.3 },
  { radius: 0.5, height: 1.9 },
  { radius: 0.62, height: 2.1, isBand: true },
  { radius: 1.25, height: 2.55, isBand: true },
  { radius: 1.42, height: 2.78, isGilt: true },
  { radius: 1.3, height: 2.8 },
  { radius: 1.16, height: 2.66, isWater: true },
  { radius: 0.42, height: 2.68, isWater: true },
  { radius: 0.3, height: 3.2 },
  { radius: 0.34, height: 3.34, isBand: true },
  { radius: 0.72, height: 3.62, isBand: true },
  { radius: 0.8, height: 3.74, isGilt: true },
  { radius: 0.66, height: 3.68, isWater: true },
  { radius: 0.2, height: 3.72, isWater: true },
  { radius: 0.34, height: 4.0, isGilt: true },
  { radius: 0.26, height: 4.28, isGilt: true },
  { radius: 0.03, height: 4.6, isGilt: true },
] as const;

/** Stone bowls from which the water flows. They stand outside the playable area, where no unit walks. */
function addSpringHead(builder: StoneMeshBuilder, court: Court, looks: TerraceLooks): void {
  const { centre, reach, team, steps, groundM } = court;
  // Placed on the side away from the centre of the base. On the single lane both bases lie on one line.
  const away = (steps < 5 ? 0.5 : 0.625) + (team === 'blue' ? 0 : -0.5);
  const spoke = Math.round(away * SPOKES);
  const out = reach[spoke]! + 1.1;
  const angle = away * Math.PI * 2;
  const [x, y] = [centre.x + Math.cos(angle) * out, centre.y + Math.sin(angle) * out];
  const widest = HEAD[0].radius;
  const outline = Array.from({ length: 16 }, (_, k) => {
    const turn = (k / 16) * Math.PI * 2;
    return new Vector2(x + Math.cos(turn) * widest, -y - Math.sin(turn) * widest);
  });
  const rings = HEAD.map((ring) => {
    let tint = looks.ornament;
    if ('isGilt' in ring) tint = looks.inlay.tint;
    else if ('isBand' in ring) tint = looks.rim.tint;
    else if ('isWater' in ring) tint = SPRING_TINT;
    return { out: ring.radius - widest, height: groundM + 0.9 + ring.height, tint };
  });
  builder.addBody(outline, rings, { ...looks.slabs[2]!, roundness: 0.6 });
}

const SPRING_TINT = 0x8fe6e0;

/** A flat surface whose texture coordinates span the whole pool. */
function makeWater({ team, spring, floorM }: Court): NamedGeometry {
  const geometry = new CircleGeometry(spring.radius, RIM_SIDES).rotateX(-Math.PI / 2);
  geometry.translate(spring.x, floorM + WADING_M, -spring.y);
  return { name: `kunlun_HotSpringWater_${team === 'blue' ? 'Blue' : 'Red'}`, geometry };
}
