import { expect, it } from 'vitest';
import { CLASSIC_BUSHES, CLASSIC_WALLS } from '#core/map/classic-terrain';
import { circlePolygon } from '#core/map/layout-geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import { findPlayFaults } from '../../tools/map/play-check';
import { findOutlineFaults } from '../../tools/map/terrain-check';

it('lists walls and bushes in their order', () => {
  expect([CLASSIC_WALLS[0]?.id, CLASSIC_WALLS.at(-1)?.id]).toEqual(['w_base_n_east', 'w_base_e_north_r']);
  expect(CLASSIC_BUSHES.map(({ bushId }) => bushId)).toEqual(Array.from({ length: 37 }, (_, i) => i + 1));
  expect(CLASSIC_BUSHES[6]).toMatchObject({ id: 's38_bush_07', name: 'S38实景草丛#07' });
});

it('has the outlines that were planned, and scenery finds its place among them', () => {
  expect(findOutlineFaults()).toEqual([]);
});

it.each(['classic_5v5', 'classic_3v3'])('can be played on %s', (variant) => {
  expect(findPlayFaults(buildMapLayout(variant))).toEqual([]);
});

it('cannot be played when a rock fills the mouth of the dragon pit', () => {
  const map = buildMapLayout();
  const rock = { ...map.walls[2]!, id: 'rock', polygon: circlePolygon(10350, 4820, 640) };
  const faults = findPlayFaults({ ...map, walls: [...map.walls, rock] });
  expect(faults).toContain('the blue base has no broad path to pit_dragon');
  expect(faults).toContain('pit_dragon is walled at 0 degrees');
});
