import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import { drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import type { UnitKind } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import { monogramOf } from '#shared/text/text-lengths';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const INK = 'rgba(4, 10, 20, 0.9)';
const MINION_SIDE = 2;
const ALLY = { color: '#5CCBFF', ground: '#14466E' };
const ENEMY = { color: '#FF6B62', ground: '#7F1D1D' };
const NEUTRAL = { color: '#F5CF6A', ground: '#78350F' };
const SELF = { color: '#7CF29A', ground: '#14603A' };
const SIDES = [NEUTRAL, ALLY, ENEMY];

/** Corners of each mark relative to the unit, in dp: x, y, x, y … */
const MARKS: Partial<Record<UnitKind, readonly number[]>> = {
  turret: [0, -3.6, 2.3, -1.2, 1.6, 2.8, -1.6, 2.8, -2.3, -1.2],
  inhibitor: [0, -2.4, 2.4, 0, 0, 2.4, -2.4, 0],
  nexus: [0, -4.4, 3.2, 0, 0, 4.4, -3.2, 0],
  ward: [-2.6, 0, 0, -1.6, 2.6, 0, 0, 1.6],
  monster: [0, -2, 2, 1.5, -2, 1.5],
  summon: [0, -3, 2.2, 0, 0, 3, -2.2, 0],
};

/**
 * Marks for minions, wards, camps, buildings, and what is summoned or can be collected. All marks of one team are
 * drawn with a single fill.
 */
export function drawMinimapMarks(frame: HudFrame, view: MinimapView): void {
  const { pen, snapshot } = frame;
  for (const side of SIDES) {
    pen.path();
    for (const unit of snapshot.units)
      if (sideFor(frame, unit) === side && isMarked(unit)) traceMark(pen, unit, view);
    pen.fill(side.color).stroke(INK, 0.6);
  }
}

/**
 * Buildings stay on the map in the fog, because they cannot move. A camp is marked at its largest monster;
 * epic monsters have markers of their own.
 */
function isMarked(unit: InterpolatedUnit): boolean {
  if (!unit.alive || !(unit.visible || isStructure(unit))) return false;
  return unit.kind !== 'monster' || (unit.isLarge === true && !unit.isEpic);
}

function traceMark(pen: HudPen, unit: InterpolatedUnit, view: MinimapView): void {
  const x = view.x(unit.x);
  const y = view.y(unit.y);
  if (unit.kind === 'minion')
    pen.context.rect(x - MINION_SIDE / 2, y - MINION_SIDE / 2, MINION_SIDE, MINION_SIDE);
  const corners = MARKS[unit.kind];
  if (!corners) return;
  pen.andFrom(x + corners.at(-2)!, y + corners.at(-1)!);
  for (let at = 0; at < corners.length; at += 2) pen.to(x + corners[at]!, y + corners[at + 1]!);
}

/** Drawn in an order that puts the player's own hero on top. */
export function drawMinimapHeroes(frame: HudFrame, view: MinimapView): void {
  const own = localHeroOf(frame.snapshot);
  for (const unit of frame.snapshot.units)
    if (unit.kind === 'hero' && unit !== own) drawHero(frame, view, unit);
  if (own) drawHero(frame, view, own);
}

function drawHero(frame: HudFrame, view: MinimapView, hero: InterpolatedUnit): void {
  if (!hero.alive || !hero.visible) return;
  const { color, ground } = hero.id === frame.snapshot.localHeroId ? SELF : sideFor(frame, hero);
  const x = view.x(hero.x);
  const y = view.y(hero.y);
  const r = 3 + view.side / 36;
  frame.pen.circle(x, y, r + 1.2).fill(color);
  drawCircularPortrait(frame, { heroId: hero.heroId, x, y, r, label: monogramOf(hero.name, 1), ground });
}

function sideFor({ snapshot }: HudFrame, { team }: InterpolatedUnit): typeof ALLY {
  if (team === 'neutral') return NEUTRAL;
  return team === snapshot.viewerTeam ? ALLY : ENEMY;
}
