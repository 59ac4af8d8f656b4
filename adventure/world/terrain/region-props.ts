/*
 * Turns a region's layout into the list of props that stand there. Landmarks are taken over as
 * laid out, without checks; each grove then draws random candidates and keeps those that suit the
 * ground and leave room for what is already placed. One generator, seeded by the layout, serves
 * all groves, so the order of groves and draws decides the result: changing either moves the props
 * that follow.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { BRAWL_RING } from '#adventure/world/catalog/activities';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { beyondCourses, beyondDisc, landformHeight } from '#adventure/world/terrain/landform';
import { type Grove, PROP_FOOTPRINTS, type PropType } from '#adventure/world/terrain/region-layout';
import { regionLayouts } from '#adventure/world/terrain/region-layouts';
import { cos, hypot, sin } from '#core/kernel/deterministic-math';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { ScenePoint } from '#core/sessions/arena-scene';

export interface RegionProp extends ScenePoint {
  type: PropType;
  rotY: number;
  scale: number;
  /** The radius in which the prop blocks the way, or 0. */
  r: number;
}

const TRIES_PER_PROP = 12;
/** Minimum space next to a randomly placed prop, so that nobody gets stuck between two. */
const PASSAGE = 2.4;
const CLEARING = 4;
const DRY_HEIGHT = 0.3;
const STANDS_IN_LIQUID: readonly PropType[] = ['prop_reeds', 'prop_stone_spire'];

/** Everything that stands in a region, the same on every call: its landmarks, then its groves. */
export function placeRegionProps(regionId: RegionId): RegionProp[] {
  const { landmarks, groves, seed } = regionLayouts[regionId];
  const props = landmarks.flatMap(({ type, at, rotY = 0, scale = 1 }) =>
    at.map(([x, z]): RegionProp => ({ type, x, z, rotY, scale, r: PROP_FOOTPRINTS[type] * scale })),
  );
  const random = new Mulberry32Random(seed);
  for (const grove of groves) {
    const full = props.length + grove.count;
    // Rejected candidates use up tries too: a grove of 5 gets at most 60 and may end up smaller on
    // crowded ground.
    for (let tries = grove.count * TRIES_PER_PROP; tries > 0 && props.length < full; tries--) {
      const prop = drawProp(grove, random);
      if (suitsGround(regionId, prop) && leavesRoom(regionId, prop, props)) props.push(prop);
    }
  }
  return props;
}

function drawProp({ type, at, radius }: Grove, random: Mulberry32Random): RegionProp {
  const angle = random.range(0, 2 * Math.PI);
  // The root spreads props evenly over the disc instead of crowding the centre: a draw of 0.25
  // gives half the radius, which encloses a quarter of the area.
  const distance = radius * Math.sqrt(random.next());
  const scale = random.range(0.8, 1.3);
  return {
    type,
    x: at[0] + cos(angle) * distance,
    z: at[1] + sin(angle) * distance,
    rotY: random.range(0, 2 * Math.PI),
    scale,
    r: PROP_FOOTPRINTS[type] * scale,
  };
}

function suitsGround(regionId: RegionId, { type, x, z, r }: RegionProp): boolean {
  const layout = regionLayouts[regionId];
  const isDry = landformHeight(layout, x, z) > DRY_HEIGHT;
  // Types that stand in liquid need a height of at most 0.3, all others more. Only props that
  // block nothing may stand on a terrace, and only if it is unpaved.
  return (
    isDry !== STANDS_IN_LIQUID.includes(type) &&
    hypot(x, z) < worldRegions[regionId].playableRadius - r - PASSAGE &&
    beyondCourses(layout.roads, x, z) > r + 1 &&
    layout.terraces.every((terrace) => beyondDisc(terrace, x, z) > r || (r === 0 && !terrace.ground)) &&
    layout.pools.every((pool) => !pool.depth || beyondDisc(pool, x, z) > r + PASSAGE)
  );
}

/**
 * Distances are measured from edge to edge. A pine of radius 0.91 and a boulder of radius 1.28
 * must be more than 0.91 + 1.28 + 2.4 = 4.59 apart.
 */
function leavesRoom(regionId: RegionId, prop: RegionProp, others: readonly RegionProp[]): boolean {
  const { spawns, gatherNodes, npcs, teleports } = worldRegions[regionId];
  const isClearOf = (place: ScenePoint, room: number) => groundDistance(prop, place) > prop.r + room;
  return (
    (prop.r === 0 || isClearOf(BRAWL_RING, BRAWL_RING.startRadius)) &&
    [spawns, gatherNodes, npcs, teleports].every((places) =>
      places.every((place) => isClearOf(place, CLEARING)),
    ) &&
    others.every((other) => isClearOf(other, other.r + PASSAGE))
  );
}
