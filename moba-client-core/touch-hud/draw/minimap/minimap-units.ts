import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen, StampPainter } from '#client/touch-hud/draw/hud-pen';
import type { MinimapView } from '#client/touch-hud/draw/minimap/minimap-view';
import { drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import { isStructure } from '#client/touch-hud/targeting/attack-targets';
import { localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import type { UnitKind } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const INK = 'rgba(4, 10, 20, 0.9)';
const MARK_REACH = 5;
const MINION_SIDE = 1.8;

const MARKS: Partial<Record<UnitKind, (pen: HudPen) => HudPen>> = {
  turret: (pen) => pen.from(0, -3.6).to(2.3, -1.2).to(1.6, 2.8).to(-1.6, 2.8).to(-2.3, -1.2).close(),
  inhibitor: (pen) => pen.circle(0, 0, 1.9),
  nexus: (pen) => pen.from(0, -4.4).to(3.2, 0).to(0, 4.4).to(-3.2, 0).close(),
  ward: (pen) => pen.from(-2.6, 0).to(0, -1.6).to(2.6, 0).to(0, 1.6).close(),
  monster: (pen) => pen.circle(0, 0, 1.7),
};

const ALLY = sideOf('#5CCBFF', '#14466E');
const ENEMY = sideOf('#FF6B62', '#7F1D1D');
const NEUTRAL = sideOf('#F5CF6A', '#78350F');
const SIDES = [ALLY, ENEMY];
const SELF = { ...ALLY, color: '#7CF29A', ground: '#14603A' };

function sideOf(color: string, ground: string) {
  const painters = Object.entries(MARKS).map(([kind, trace]): [string, StampPainter] => [
    kind,
    (pen) => trace(pen).stroke(INK, 1.2).fill(color),
  ]);
  return { color, ground, marks: new Map(painters) };
}

/** Soldiers, wards, camps and buildings. A building stays on the map in the fog: it cannot have walked off. */
export function drawMinimapMarks(frame: HudFrame, view: MinimapView): void {
  const { pen, snapshot } = frame;
  for (const side of SIDES) {
    pen.path();
    for (const unit of snapshot.units) {
      if (unit.kind === 'minion' && unit.alive && unit.visible && sideFor(frame, unit) === side)
        pen.context.rect(
          view.x(unit.x) - MINION_SIDE / 2,
          view.y(unit.y) - MINION_SIDE / 2,
          MINION_SIDE,
          MINION_SIDE,
        );
    }
    pen.fill(side.color);
  }
  for (const unit of snapshot.units) {
    const mark = sideFor(frame, unit).marks.get(unit.kind);
    const isLesserMonster = unit.kind === 'monster' && (!unit.isLarge || unit.isEpic);
    if (mark && unit.alive && (unit.visible || isStructure(unit)) && !isLesserMonster)
      pen.stamp(view.x(unit.x), view.y(unit.y), MARK_REACH, mark);
  }
}

/** The player's own lies on top. */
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
  drawCircularPortrait(frame, { heroId: hero.heroId, x, y, r, label: hero.name.slice(0, 1), ground });
}

function sideFor({ snapshot }: HudFrame, { team }: InterpolatedUnit): typeof ALLY {
  if (team === 'neutral') return NEUTRAL;
  return team === snapshot.viewerTeam ? ALLY : ENEMY;
}
