/*
 * Checks the layouts that are built for the map variants and the geometry helpers behind them. The
 * red side is compared with known coordinates because it is derived from blue sites in two ways:
 * first-tier turrets are reflected across the river and keep their lane, while the other sites
 * checked here are turned about the map's centre, which exchanges top and bottom. The later tests
 * feed simple lines and angles to the helpers, so that the results can be worked out by hand.
 */
import { describe, expect, it } from 'vitest';
import { buildClassicMap } from '#core/map/classic-map';
import { CLASSIC_TURRETS } from '#core/map/classic-sites';
import {
  circlePolygon,
  polygonFromCenterline,
  swapTopBotId,
  wrapFacingAngle,
} from '#core/map/layout-geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import type { MapLayout } from '#core/model/map-layout';

/**
 * The counts come in the order turrets, inhibitors, camps, pits, crabs, gates, bushes, walls,
 * vision zones, relics; the rows below depend on it.
 */
function siteCounts(map: MapLayout) {
  const lists = [map.turrets, map.inhibitors, map.camps, map.pits, map.crabs, map.gates];
  return [...lists, map.bushes, map.walls, map.visionLayerZones, map.healthRelics].map(
    ({ length }) => length,
  );
}

function siteById<T extends { id: string }>(sites: readonly T[], id: string): T | undefined {
  return sites.find((site) => site.id === id);
}

describe('buildMapLayout', () => {
  // The small map's 10 turrets are two in each side lane and one at the nexus per team; its 4
  // vision zones are the classic 5 without baron's.
  it.each([
    ['classic_5v5', 14870, [22, 6, 14, 2, 2, 18, 37, 38, 5, 0]],
    ['classic_1v1', 14870, [10, 2, 0, 0, 0, 18, 37, 38, 5, 0]],
    ['classic_3v3', 10400, [10, 4, 10, 1, 0, 18, 37, 38, 4, 0]],
    ['aram', 12800, [8, 2, 0, 0, 0, 0, 4, 2, 0, 4]],
  ])('%s has its sites', (variant, width, counts) => {
    const map = buildMapLayout(variant);
    expect(map).toMatchObject({ variant, width, size: width });
    expect(siteCounts(map)).toEqual(counts);
  });

  // An empty name is not undefined, so it gets past the parameter's default and has to be caught
  // like other unknown names.
  it.each(['quick_5v5', '', 'constructor'])('plays the unknown variant "%s" on the classic map', (name) => {
    expect(buildMapLayout(name)).toEqual(buildClassicMap());
  });

  it('hands out copies: a changed layout leaves the next one untouched', () => {
    const spoilt = buildMapLayout();
    for (const { pos } of [...spoilt.turrets, ...spoilt.camps, ...spoilt.gates]) pos.x = -1;
    for (const { polygon } of [...spoilt.walls, ...spoilt.bushes]) polygon.length = 0;
    for (const point of [spoilt.nexus.blue, spoilt.lanes.mid[0], spoilt.pits[0]?.center]) point!.x = -1;
    expect(buildMapLayout().turrets[0]?.pos).toEqual({ x: 708, y: 10180 });
    // The source table is checked too, since a shared position would spoil each later map.
    expect(CLASSIC_TURRETS[0]?.pos.x).toBe(708);
    expect(buildMapLayout()).toEqual(buildClassicMap());
    expect(buildMapLayout().nexus.blue.x).toBe(1638);
  });
});

describe('the red side of the classic map', () => {
  const map = buildMapLayout();

  it('has one turret for every lane and tier, the first ones across the river', () => {
    const posts = (team: string) =>
      map.turrets.filter((site) => site.team === team).map(({ lane, tier }) => `${lane} ${tier}`);
    expect(posts('red').sort()).toEqual(posts('blue').sort());
    // Blue's (708, 10180) becomes (14870 - 10180, 14870 - 708): a reflection across the river that
    // keeps the lane.
    expect(siteById(map.turrets, 'tw_top_1_r')?.pos).toEqual({ x: 4690, y: 14162 });
    expect(siteById(map.turrets, 'tw_bot_1_r')?.pos).toEqual({ x: 13968, y: 4068 });
    // Turned about the centre, this is blue's second top turret at (818, 6495), so the lane name
    // changes with it.
    expect(siteById(map.turrets, 'tw_bot_2_r')).toMatchObject({ lane: 'bot', pos: { x: 14052, y: 8375 } });
  });

  it('reflects inhibitors, camps and gates', () => {
    expect(siteById(map.inhibitors, 'inh_bot_r')).toMatchObject({ lane: 'bot', pos: { x: 13903, y: 11522 } });
    const golem = siteById(map.camps, 'camp_golem_r');
    expect(golem).toMatchObject({ baseId: 'camp_golem', pos: { x: 4950, y: 12490 } });
    expect(golem?.facing).toBeCloseTo(2.35 - Math.PI);
    expect(siteById(map.gates, 'gate_bot_r')?.name).toBe('上路基地口(红)');
    expect(siteById(map.gates, 'jg_cross_r')?.pos).toEqual({ x: 8450, y: 11690 });
    expect(map.fountain.red).toEqual({ x: 14470, y: 14470 });
  });
});

it('shrinks the classic map to the three-a-side one', () => {
  const map = buildMapLayout('classic_3v3');
  expect(map.turrets.map(({ id }) => id)).toEqual([
    'tw_top_1_b',
    'tw_top_1_r',
    'tw_top_3_b',
    'tw_bot_3_r',
    'tw_bot_1_b',
    'tw_bot_1_r',
    'tw_bot_3_b',
    'tw_top_3_r',
    'tw_nex_a_b',
    'tw_nex_a_r',
  ]);
  expect(map.turrets.at(-1)?.pos).toEqual({ x: 8896, y: 8896 });
  expect(map.fountain).toEqual({ blue: { x: 280, y: 280 }, red: { x: 10120, y: 10120 } });
  expect(map.pits[0]).toMatchObject({ name: '灵渊龙坑', radius: 525, mouthWidth: 783 });
  expect(map.visionLayerZones.map(({ id }) => id)).not.toContain('layer0_baron_3v3');
});

describe('layout geometry', () => {
  it('outlines the river as a band with square ends', () => {
    const river = siteById(buildMapLayout().visionLayerZones, 'layer0_river')?.polygon;
    // Fifteen points on each side and none for the tips, so index 15 begins the way back and index
    // 29 lies beside index 0.
    expect(river).toHaveLength(30);
    expect([river?.[0], river?.[1], river?.[15], river?.[29]]).toEqual([
      { x: 1704, y: 14014 },
      { x: 2124, y: 13594 },
      { x: 13166, y: 856 },
      { x: 856, y: 13166 },
    ]);
  });

  it('draws joints out by at most 1.35 and leaves hairpins alone', () => {
    // The outer corner between a segment along +x and one that is rotated by the angle.
    const jointReach = (degrees: number) => {
      const turn = (degrees * Math.PI) / 180;
      const end = { x: 10000 + 10000 * Math.cos(turn), y: 10000 * Math.sin(turn) };
      const side = polygonFromCenterline([{ x: 0, y: 0 }, { x: 10000, y: 0 }, end], [2000], 0)[1]!;
      return Math.hypot(side.x - 10000, side.y) / 1000;
    };
    // An exact corner would lie 1 / cos(angle / 2) half widths out: 1.15 at 60 degrees, but 1.41
    // at 90 and 2 at 120, which are both cut to 1.35.
    expect(jointReach(60)).toBeCloseTo(1 / Math.cos(Math.PI / 6), 2);
    expect(jointReach(90)).toBeCloseTo(1.35, 2);
    expect(jointReach(120)).toBeCloseTo(1.35, 2);
    expect(jointReach(130)).toBeCloseTo(1, 2);
  });

  it('rounds the ends of a band from its left side over the tip to its right side', () => {
    const line = [
      { x: 0, y: 0 },
      { x: 1000, y: 0 },
    ];
    // Half widths are 100 and 200, and two steps per end add one tip point each: (1200, 0) and
    // (-100, 0).
    expect(polygonFromCenterline(line, [200, 400], 2)).toEqual([
      { x: 0, y: 100 },
      { x: 1000, y: 200 },
      { x: 1200, y: 0 },
      { x: 1000, y: -200 },
      { x: 0, y: -100 },
      { x: -100, y: 0 },
    ]);
    expect(polygonFromCenterline(line.slice(1), [200])).toEqual([]);
  });

  it('starts circles on the +x side and turns toward +y', () => {
    const circle = circlePolygon(0, 0, 100);
    expect([circle.length, circle[0], circle[3]]).toEqual([12, { x: 100, y: 0 }, { x: 0, y: 100 }]);
  });

  it('wraps angles into (-PI, PI] and exchanges one lane name', () => {
    // Both -PI and 3 * PI land on the included end of the range. Just the first lane name is
    // exchanged, so 'a_top_bot' does not end in top.
    expect([Math.PI, -Math.PI, 3 * Math.PI, 1].map(wrapFacingAngle)).toEqual([Math.PI, Math.PI, Math.PI, 1]);
    expect(['a_top_bot', 'a_bot_1', 'tw_nex_a'].map(swapTopBotId)).toEqual([
      'a_bot_bot',
      'a_top_1',
      'tw_nex_a',
    ]);
  });
});
