import { afterEach, expect, test, vi } from 'vitest';
import { MapSquare } from '#app/battle/hud/minimap/map-square';
import { MinimapPainter } from '#app/battle/hud/minimap/minimap-painter';
import { stagedUnit } from '#client/testing/staged-units';
import { buildMapLayout } from '#core/map/map-layouts';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { PingType } from '#shared/wire/wire-enums';

/** No other picture on the map is as wide as the portrait of a hero. */
const PORTRAIT = 24;

afterEach(() => vi.unstubAllGlobals());

/** A canvas that takes every call. Those that are given also do something. */
function openCanvas(calls: object = {}): HTMLCanvasElement {
  const context: object = new Proxy(calls, {
    get: (own, name) => Reflect.get(own, name) ?? (() => context),
  });
  return { getContext: () => context } as never;
}

test('the minimap shows whom the team sees, the own hero over them, new pings, and buildings also in the fog', () => {
  vi.stubGlobal('document', { createElement: () => openCanvas() });
  for (const name of ['Path2D', 'Image']) vi.stubGlobal(name, class {});
  const marks: string[] = [];
  const canvas = openCanvas({
    drawImage: (_: object, left: number, _top: number, width: number) =>
      width === PORTRAIT && marks.push(`hero at ${Math.round(left + PORTRAIT / 2)}`),
    fill: (shape?: object) => shape && marks.push('building'),
    fillRect: () => marks.push('minion'),
    arc: () => marks.push('ring'),
  });
  const riftMap = buildMapLayout('classic_5v5');
  const engine = { mapScene: { riftMap }, camera: { screenToGroundCore: () => null } };
  const painter = new MinimapPainter(engine as never, new MapSquare(riftMap), canvas, 220);
  const own = stagedUnit({ x: 0.1 * riftMap.width });
  const enemy = { team: 'red', x: 0.5 * riftMap.width } as const;
  const soldier = { ...enemy, kind: 'minion' } as const;
  const units = [
    own,
    stagedUnit(enemy),
    stagedUnit({ ...enemy, visible: false }),
    stagedUnit({ ...enemy, alive: false }),
    stagedUnit(soldier),
    stagedUnit({ ...soldier, visible: false }),
    stagedUnit({ ...enemy, kind: 'turret', visible: false }),
  ];
  const hud = { units, localHeroId: own.id, viewerTeam: 'blue', modeId: 'classic_1v1', fogViewMode: 'all' };
  const pings = [90, 99].map((timeSec) => ({ pingType: PingType.Danger, x: 0, y: 0, timeSec }));
  painter.paint({ ...hud, matchTimeSec: 100 } as HudSnapshot, pings);
  expect(marks).toEqual(['minion', 'building', 'hero at 110', 'hero at 22', 'ring', 'ring']);
});
