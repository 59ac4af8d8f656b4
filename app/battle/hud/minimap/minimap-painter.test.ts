/*
 * Checks what the minimap painter draws, and in which order, without a real canvas. Fake contexts
 * accept any call, and a few calls are replaced by recorders that turn drawing into words such as
 * "minion" or "red hero at 110". Portraits are recognised by their width and their side by the
 * colour of a disc. The stubs for document, Path2D and Image have to be in place before a painter
 * is built.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RecentPing } from '#app/battle/battle-model';
import { MapSquare } from '#app/battle/hud/minimap/map-square';
import { MinimapPainter } from '#app/battle/hud/minimap/minimap-painter';
import { stagedUnit } from '#client/testing/staged-units';
import { buildMapLayout } from '#core/map/map-layouts';
import { enemyTeam } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { PingType } from '#shared/wire/wire-enums';

/** No other picture on the map is as wide as the portrait of a hero. */
const PORTRAIT = 24;
/**
 * The colour of a portrait's second disc tells whose hero it is; gold marks the player's own.
 */
const COLORS: Record<string, string> = { '#5fe0e6': 'blue', '#ff6f55': 'red', '#ffe9a3': 'gold' };

const riftMap = buildMapLayout('classic_5v5');

beforeEach(() => {
  vi.stubGlobal('document', { createElement: openPortrait });
  for (const name of ['Path2D', 'Image']) vi.stubGlobal(name, class {});
});
afterEach(() => vi.unstubAllGlobals());

/** A canvas that takes every call. Those that are given also do something. */
function openCanvas(calls: object = {}): HTMLCanvasElement {
  // Names that are not given read as a function that returns the context again, so chained calls
  // work too. Assignments have no trap and land in the given object.
  const context: object = new Proxy(calls, {
    get: (own, name) => Reflect.get(own, name) ?? (() => context),
  });
  return { getContext: () => context } as never;
}

/** Remembers the colours of its discs, from the outermost on. */
function openPortrait(): HTMLCanvasElement {
  const discs: string[] = [];
  // The painter's fillStyle is written to this same object, so each fill records the colour set
  // just before it. The list hangs on the canvas, where drawImage can find it later.
  const calls = { canvas: { discs }, fillStyle: '', fill: () => discs.push(calls.fillStyle) };
  return openCanvas(calls);
}

/** Returns what was drawn, in this order. */
function paint(hud: Partial<HudSnapshot>, pings: RecentPing[] = []): string[] {
  const marks: string[] = [];
  const canvas = openCanvas({
    // The width is compared first, so discs are looked up for portraits only. The position noted
    // is the centre, not the left edge.
    drawImage: ({ discs }: { discs: string[] }, left: number, _top: number, width: number) =>
      width === PORTRAIT && marks.push(`${COLORS[discs[1]!]} hero at ${Math.round(left + PORTRAIT / 2)}`),
    // Only a fill that is given a path counts as a building; a plain fill is ignored.
    fill: (shape?: object) => shape && marks.push('building'),
    fillRect: () => marks.push('minion'),
    arc: () => marks.push('ring'),
  });
  const engine = { mapScene: { riftMap }, camera: { screenToGroundCore: () => null } };
  // With a side of 220, a unit at a tenth of the map's width is expected at 22 and one at half of
  // it at 110.
  const painter = new MinimapPainter(engine as never, new MapSquare(riftMap), canvas, 220);
  painter.paint(
    { modeId: 'classic_1v1', fogViewMode: 'all', matchTimeSec: 100, ...hud } as HudSnapshot,
    pings,
  );
  return marks;
}

test('the minimap shows whom the team sees, the own hero over them, new pings, and buildings also in the fog', () => {
  const own = stagedUnit({ x: 0.1 * riftMap.width });
  const enemy = { team: 'red', x: 0.5 * riftMap.width } as const;
  const soldier = { ...enemy, kind: 'minion' } as const;
  // The own hero comes first here but must be drawn last. The hidden and the dead enemy and the
  // hidden minion have to be missing, while the hidden turret stays.
  const units = [
    own,
    stagedUnit(enemy),
    stagedUnit({ ...enemy, visible: false }),
    stagedUnit({ ...enemy, alive: false }),
    stagedUnit(soldier),
    stagedUnit({ ...soldier, visible: false }),
    stagedUnit({ ...enemy, kind: 'turret', visible: false }),
  ];
  const pings = [90, 99].map((timeSec) => ({ pingType: PingType.Danger, x: 0, y: 0, timeSec }));
  const marks = paint({ units, localHeroId: own.id, viewerTeam: 'blue' }, pings);
  expect(marks).toEqual(['minion', 'building', 'red hero at 110', 'gold hero at 22', 'ring', 'ring']);
});

test.each(['blue', 'red'] as const)(
  'for players of the %s team, enemy heroes are red and allies blue',
  (viewerTeam) => {
    const [own, ally, enemy] = [viewerTeam, viewerTeam, enemyTeam(viewerTeam)].map((team) =>
      stagedUnit({ team }),
    );
    const units = [own!, ally!, enemy!];
    // All three stand on the same spot, so the order decides who is visible: the own hero ends on
    // top.
    expect(paint({ units, localHeroId: own!.id, viewerTeam })).toEqual([
      'blue hero at 44',
      'red hero at 44',
      'gold hero at 44',
    ]);
  },
);
