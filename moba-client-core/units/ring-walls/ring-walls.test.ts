/*
 * Follows one wall through repeated reports, its end, a late report and a new start, by counting
 * the visible groups named after its id.
 */
import { expect, it } from 'vitest';
import { StagedUnits } from '#client/testing/staged-units';
import type { RingWall } from '#client/units/ring-walls/ring-walls';

it('remains as long as it is reported, disappears when its time is over, and can be created again', () => {
  const stage = new StagedUnits().show();
  const shown = () =>
    stage.visuals.stage.root.children.filter(({ name, visible }) => visible && /arena_7/.test(name));
  const wall: RingWall = {
    id: 7,
    x: 500,
    y: 500,
    innerRadius: 400,
    thickness: 60,
    team: 'red',
    remainSec: 1,
  };
  // Reports come at 0, 0.5, 1 and 1.5 s, so the end moves to 2.5 s. At 2.7 s the wall is still
  // dissolving, at 3.2 s it is gone.
  for (let report = 0; report < 4; report += 1) {
    stage.visuals.upsertDynamicRingWall(wall);
    stage.run(0.5);
  }
  expect(shown()).toHaveLength(1);
  stage.run(0.7);
  expect(shown()).toHaveLength(1);
  stage.run(0.5);
  expect(shown()).toHaveLength(0);
  // Late reports about a wall that has ended must not create a new one.
  stage.visuals.upsertDynamicRingWall({ ...wall, remainSec: 0 });
  expect(shown()).toHaveLength(0);
  stage.visuals.upsertDynamicRingWall(wall);
  expect(shown()).toHaveLength(1);
});
