/*
 * Photographs one aim indicator after another in a scripted match. The clock is taken over and the
 * hero carried to ORIGIN before the loop; each shape is then set directly in the page, given a
 * moment to play, drawn and saved under its key in SHAPES.
 */
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';

/** In the river, aiming across its bank. */
const ORIGIN = { originX: 8900, originY: 5900 };
/**
 * About 484 units from ORIGIN (380 across, 300 down), so it lies within the range of each shape
 * that uses it and has a range.
 */
const AT = { targetX: 9280, targetY: 6200 };
const SHAPES: Record<string, Omit<IndicatorSpec, 'originX' | 'originY'>> = {
  range: { kind: 'rangeRing', range: 550, tone: 'ally' },
  line: { kind: 'line', ...AT, range: 800 },
  rect: { kind: 'rect', ...AT, range: 700, width: 260, tone: 'neutral' },
  global: { kind: 'global', ...AT, width: 200 },
  cone: { kind: 'cone', ...AT, range: 650 },
  circle: { kind: 'circle', ...AT, range: 600, radius: 260 },
  target: { kind: 'target', ...AT, snapped: true, tone: 'enemy' },
  searching: { kind: 'target', angle: 0.7, tone: 'disabled' },
  vector: { kind: 'vector', ...AT, range: 600, vectorEndX: 9600, vectorEndY: 5800 },
};

/** Shows all shapes and colours of aim indicators, on water and on a slope. */
export const route: Route = {
  only: 'desktop',
  async walk(visitor) {
    await visitor.open('?autostart=5v5&tier=novice&seed=1&quality=low&noworker');
    const player = new ScriptedPlayer(visitor.page);
    await player.takeTheClock();
    await player.play(26);
    await player.carryTo({ x: ORIGIN.originX, y: ORIGIN.originY });
    for (const [name, shape] of Object.entries(SHAPES)) {
      // The call is evaluated in the page, which cannot see these constants, so the shape is
      // written into it as JSON.
      await player.read(`battle.indicators.setActiveIndicator(${JSON.stringify({ ...ORIGIN, ...shape })})`);
      await player.play(0.4);
      await player.draw();
      await visitor.stop(name);
    }
  },
};
