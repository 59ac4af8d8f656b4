/*
 * Paints one frame of the minimap from a HUD snapshot and the recent pings. The layers go from the
 * bottom up: ground with fog, zones, units, objective pits, the other heroes, the own hero, pings
 * and the outline of the camera view. Positions on the map pass through `place` into a square of
 * 220 units, which the context scales to the real pixels. The layers share one context, so its
 * path, transparency and offset carry over from one step to the next, and a step that changes the
 * last two must restore them. Portrait badges and loaded pictures are kept between frames.
 */
import type { RecentPing } from '#app/battle/battle-model';
import { formatMatchClock } from '#app/battle/hud/hud-texts';
import type { MapSquare } from '#app/battle/hud/minimap/map-square';
import { contextOf, MinimapGround } from '#app/battle/hud/minimap/minimap-ground';
import { heroPortraitUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { GameClient } from '#client/game-client/game-client';
import type { Team, Vec2 } from '#core/model/basics';
import type { HudSnapshot, RoyaleZoneView, ScannerZoneView } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { hasObjectives, objectiveTimers } from '#shared/view/objective-timers';
import { PING_COLORS } from '#shared/view/ping-colors';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';
import { iconUrl } from '#ui/icons/icon-keys';
import { hasPicture } from '#ui/pictures/built-pictures';

/** The sizes of all symbols refer to a minimap of this size and are scaled with it. */
const SIDE = 220;
const PLATE = 32;
const TEAM_COLORS: Readonly<Record<Team, string>> = { blue: '#5fe0e6', red: '#ff6f55', neutral: '#f0d27a' };
/** As the health bars, for players of the red team: their own side is never red. */
const COLORS_FOR_RED = { ...TEAM_COLORS, blue: TEAM_COLORS.red, red: TEAM_COLORS.blue };
const INK = '#040b10';
const OWN = '#ffe9a3';
/**
 * A ping is drawn while its age is below this. With one wave per second, that makes three full
 * waves and a part of the fourth.
 */
const PING_SEC = 3.6;
const FOG_INTERVAL_SEC = 0.25;
/**
 * The order runs around the edge of the screen, because `paintView` joins the corners one after
 * the other. With two of them swapped, the outline would cross itself.
 */
const VIEW_CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;
/**
 * Each path is centred on 0,0, since `paintUnit` moves the origin to the unit before drawing. A
 * kind listed here is also shown on the map while it is out of sight.
 */
const STRUCTURE_SHAPES: Partial<Record<InterpolatedUnit['kind'], string>> = {
  turret: 'M0-6 4.2-2H2.2L4.8 1.4H2.6V4.6H-2.6V1.4H-4.8L-2.2-2H-4.2Z',
  inhibitor: 'M0-4.2 3.4 0 0 4.2-3.4 0Z',
  nexus: 'M0-7 2.4-2.4 7 0 2.4 2.4 0 7-2.4 2.4-7 0-2.4-2.4Z',
};

/** Draws the minimap. */
export class MinimapPainter {
  private readonly context: CanvasRenderingContext2D;
  private readonly plate: CanvasRenderingContext2D;
  private readonly ground: MinimapGround;
  private readonly shapes = new Map(
    Object.entries(STRUCTURE_SHAPES).map(([kind, d]) => [kind, new Path2D(d)]),
  );
  private readonly badges = new Map<string, HTMLCanvasElement>();
  private readonly density: number;
  private colors = TEAM_COLORS;
  /**
   * The infinite time makes the first paint cover the ground, whatever the match time is.
   */
  private fogged = { timeSec: Number.NEGATIVE_INFINITY, view: '' };

  constructor(
    private readonly engine: GameClient,
    private readonly square: MapSquare,
    canvas: HTMLCanvasElement,
    pixels: number,
  ) {
    this.context = contextOf(canvas, pixels);
    this.density = pixels / SIDE;
    this.context.scale(this.density, this.density);
    this.context.lineJoin = 'round';
    // One small canvas serves all clock texts. It has the same density as the map, so 440 pixels
    // for 220 units give a density of 2 and a plate of 64 pixels.
    this.plate = contextOf(document.createElement('canvas'), Math.ceil(PLATE * this.density));
    this.plate.scale(this.density, this.density);
    this.plate.textAlign = 'center';
    this.plate.font = 'bold 11px sans-serif';
    this.ground = new MinimapGround(engine.mapScene.riftMap, square, pixels);
  }

  paint(hud: HudSnapshot, pings: readonly RecentPing[]): void {
    const { units, localHeroId, royaleZone, scannerZones = [], matchTimeSec } = hud;
    // Only a viewer from the red team with a hero of his own gets the swapped colours. Without a
    // local hero, blue stays blue and red stays red.
    this.colors = localHeroId > 0 && hud.viewerTeam === 'red' ? COLORS_FOR_RED : TEAM_COLORS;
    this.paintGround(hud);
    if (royaleZone) this.shadeOutside(royaleZone);
    for (const zone of scannerZones) this.paintScanner(zone);
    // Dead units disappear. Living structures stay on the map without being visible, while
    // everything else must be in sight.
    const shown = units.filter(({ alive, visible, kind }) => alive && (visible || this.shapes.has(kind)));
    for (const unit of shown) if (unit.kind !== 'hero') this.paintUnit(unit);
    if (hasObjectives(hud.modeId)) this.paintPits(hud);
    for (const unit of shown) {
      if (unit.kind === 'hero' && unit.id !== localHeroId) this.paintHero(unit, this.colors[unit.team]);
    }
    // Drawn after the other heroes, so that none of them can cover it. It is taken from the shown
    // units and is therefore missing while the hero is dead.
    const own = shown.find(({ id }) => id === localHeroId);
    if (own) this.paintHero(own, OWN);
    for (const ping of pings) this.paintPing(ping, matchTimeSec - ping.timeSec);
    this.paintView();
  }

  private paintGround({ matchTimeSec: timeSec, fogViewMode: view }: HudSnapshot): void {
    // The fog is renewed at most four times per second of match time, or at once when the view
    // changes. After a cover at 10.0, a paint at 10.1 reuses the picture and one at 10.25 renews
    // it. The absolute difference also catches a match time that jumps back.
    if (view !== this.fogged.view || Math.abs(timeSec - this.fogged.timeSec) >= FOG_INTERVAL_SEC) {
      this.fogged = { timeSec, view };
      this.ground.cover(view === 'all' ? null : this.engine.session.getCurrentFogGrid());
    }
    this.context.drawImage(this.ground.picture, 0, 0, SIDE, SIDE);
  }

  private shadeOutside({ centerX: x, centerY: y, currentRadius, shrinking }: RoyaleZoneView): void {
    const { context } = this;
    this.traceCircle({ x, y }, this.square.u(currentRadius) * SIDE);
    // The outline must be stroked before the rectangle joins the same path, or the edge of the map
    // would get a line too. The even-odd rule then leaves the circle free, because it lies inside
    // both figures, and tints only the rest. A shrinking zone is red for both teams, as a warning
    // and not as a team colour.
    this.stroke(shrinking ? TEAM_COLORS.red : TEAM_COLORS.neutral, 1.5);
    context.rect(0, 0, SIDE, SIDE);
    context.fillStyle = 'rgb(120 20 20 / 40%)';
    context.fill('evenodd');
  }

  private paintScanner(zone: ScannerZoneView): void {
    const { context } = this;
    this.traceCircle(zone, this.square.u(zone.radius) * SIDE);
    context.fillStyle = this.colors[zone.team];
    context.globalAlpha = 0.25;
    context.fill();
    // The fill keeps the path, so the outline below reuses it. The transparency must be reset
    // first, or the outline and all later layers would be faint.
    context.globalAlpha = 1;
    this.stroke(this.colors[zone.team], 1);
  }

  /**
   * The first match decides: a structure shape, then a dot, then a speck of 2.4 units. A flag that
   * is not dotted gets no symbol at all.
   */
  private paintUnit(unit: InterpolatedUnit): void {
    const { context } = this;
    const [left, top] = this.place(unit);
    const shape = this.shapes.get(unit.kind);
    context.fillStyle = this.colors[unit.team];
    if (shape) {
      context.translate(left, top);
      context.strokeStyle = INK;
      context.lineWidth = 1.6;
      // Stroked before it is filled, so that the filling covers the inner half of the line and 0.8
      // units of dark edge remain around the shape.
      context.stroke(shape);
      context.fill(shape);
      // Moves the origin back by hand. Without this, everything drawn later would be shifted.
      context.translate(-left, -top);
    } else if (isDotted(unit)) {
      this.traceCircle(unit, 2.6);
      context.fill();
      this.stroke(INK, 1);
    } else if (unit.kind !== 'flag') context.fillRect(left - 1.2, top - 1.2, 2.4, 2.4);
  }

  private paintPits(hud: HudSnapshot): void {
    const { context } = this;
    const { dragon, baron, isPioneerPhase } = objectiveTimers(hud);
    for (const { id, center } of this.engine.mapScene.riftMap.pits) {
      const [name, timer] =
        id === 'pit_dragon' ? ['dragon', dragon] : [isPioneerPhase ? 'herald' : 'baron', baron];
      // A timer that is not finite means that there is nothing to announce, so the pit stays
      // empty. A positive one gives a faded emblem with a clock, and zero a bright emblem alone.
      if (!Number.isFinite(timer)) continue;
      const [left, top] = this.place(center);
      const emblem = loadedImage(iconUrl('objectives', name));
      context.globalAlpha = timer > 0 ? 0.55 : 1;
      // The emblem may still be loading. The clock is drawn regardless.
      if (emblem) context.drawImage(emblem, left - 9, top - 9, 18, 18);
      context.globalAlpha = 1;
      if (timer > 0)
        context.drawImage(this.plateOf(formatMatchClock(timer)), left - PLATE / 2, top + 7, PLATE, PLATE);
    }
  }

  private paintHero(hero: InterpolatedUnit, color: string): void {
    const [left, top] = this.place(hero);
    this.context.drawImage(this.badgeOf(hero.heroId ?? '', color), left - 12, top - 12, 24, 24);
  }

  /**
   * Round portraits are drawn once and reused. While the picture is loading, the hero's colours are shown.
   */
  private badgeOf(heroId: string, color: string): HTMLCanvasElement {
    const portrait = getHeroPortraitImage(heroId);
    // Whether the portrait is there belongs to the key. Otherwise the badge made while loading
    // would be found again for ever, and the portrait would never appear.
    const key = `${heroId} ${color} ${Boolean(portrait)}`;
    const known = this.badges.get(key);
    if (known) return known;
    // The canvas needs whole pixels, so the scale comes from the rounded side and not from the
    // density. At a density of 1.7, 40.8 becomes 41 pixels, and 24 units still fill them exactly.
    const side = Math.ceil(24 * this.density);
    const badge = contextOf(document.createElement('canvas'), side);
    badge.scale(side / 24, side / 24);
    for (const [radius, fill] of [
      [11.5, INK],
      [10.7, color],
      [9, getUiHero(heroId).secondaryColor],
    ] as const) {
      badge.beginPath();
      badge.arc(12, 12, radius, 0, 2 * Math.PI);
      badge.fillStyle = fill;
      badge.fill();
    }
    // Clips to the last path, the inner disc of radius 9. The portrait thus leaves the coloured
    // ring and the dark edge around it uncovered.
    badge.clip();
    badge.imageSmoothingQuality = 'high';
    if (portrait) badge.drawImage(portrait, 2, 2, 20, 20);
    this.badges.set(key, badge.canvas);
    return badge.canvas;
  }

  private paintPing(ping: RecentPing, ageSec: number): void {
    // Old pings are still in the list and are skipped here. The age can be negative when a ping
    // arrives with a later time than the current snapshot, hence the absolute value.
    if (Math.abs(ageSec) >= PING_SEC) return;
    const color = PING_COLORS[ping.pingType] ?? OWN;
    // The fraction of the second drives the wave. At an age of 1.25 it is 0.25, so the ring has a
    // radius of 10.5 and an opacity of 0.75.
    const wave = Math.abs(ageSec) % 1;
    this.traceCircle(ping, 4);
    this.stroke(color, 2.5);
    this.context.globalAlpha = 1 - wave;
    this.traceCircle(ping, 7 + 14 * wave);
    this.stroke(color, 2);
    this.context.globalAlpha = 1;
  }

  private paintView(): void {
    const corners = VIEW_CORNERS.flatMap(([x, y]) => this.engine.camera.screenToGroundCore(x, y) ?? []);
    // A corner of the screen may have no point on the ground. The outline is then left out, as
    // three corners would show a wrong area.
    if (corners.length < VIEW_CORNERS.length) return;
    this.context.beginPath();
    for (const corner of corners) this.context.lineTo(...this.place(corner));
    this.context.closePath();
    this.stroke('rgb(255 255 255 / 80%)', 1);
  }

  /**
   * Text is drawn on a separate canvas. On the page's own canvas, the browser would recalculate the page's
   * styles for every snapshot.
   */
  private plateOf(text: string): HTMLCanvasElement {
    const { plate } = this;
    // The background is translucent and would grow darker with each text if the plate were not
    // cleared. The returned canvas is the shared one, so the caller must draw it before asking for
    // the next text.
    plate.clearRect(0, 0, PLATE, PLATE);
    plate.fillStyle = 'rgb(4 11 16 / 65%)';
    plate.fillRect(0, 0, PLATE, 12);
    plate.fillStyle = OWN;
    plate.fillText(text, PLATE / 2, 10);
    return plate.canvas;
  }

  private place({ x, y }: Vec2): [number, number] {
    return [this.square.u(x) * SIDE, this.square.v(y) * SIDE];
  }

  /**
   * Starts a new path and leaves it unpainted, so that callers can fill it, stroke it or add to
   * it. The radius is in units of the 220 square, not of the map.
   */
  private traceCircle(centre: Vec2, radius: number): void {
    this.context.beginPath();
    this.context.arc(...this.place(centre), radius, 0, 2 * Math.PI);
  }

  private stroke(color: string, width: number): void {
    this.context.strokeStyle = color;
    this.context.lineWidth = width;
    this.context.stroke();
  }
}

function getHeroPortraitImage(heroId: string): HTMLImageElement | undefined {
  return loadedImage(heroPortraitUrl(heroId));
}

/**
 * Shared by all painters, so a new painter, such as after a change of size, finds the pictures
 * already loaded.
 */
const images = new Map<string, HTMLImageElement>();
/** After a picture failed to load, because the network may only have been interrupted. */
const RETRY_MS = 10_000;

/** Starts loading a picture at the first call, and returns it as soon as it is available. */
function loadedImage(src: string | null): HTMLImageElement | undefined {
  if (!src || !hasPicture(src)) return undefined;
  // The failed entry stays in the map until the delay is over. This keeps the paints in between
  // from requesting the picture again each time.
  const onerror = () => setTimeout(() => images.delete(src), RETRY_MS);
  if (!images.has(src)) images.set(src, Object.assign(new Image(), { src, onerror }));
  const image = images.get(src)!;
  // A failed picture also counts as complete, but its natural width is 0. Drawing it would throw
  // an error.
  return image.complete && image.naturalWidth > 0 ? image : undefined;
}

/** Other creatures, such as minions, are just specks. */
function isDotted(unit: InterpolatedUnit): boolean {
  // The optional flags are compared with `true`, so a unit without them counts as neither large
  // nor epic.
  const isNoted = unit.kind === 'ward' || isSummonOf(unit, SummonTemplate.SiegePioneer);
  return isNoted || unit.isLarge === true || unit.isEpic === true;
}
