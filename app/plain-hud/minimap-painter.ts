/*
 * Paints the minimap in layers, each over the one before: ground, fog, zone, units, heroes, pings
 * and the outline of the camera's view. The ground never changes, so the constructor paints it
 * once and keeps its pixels, and each `paint` starts by putting them back. Positions are in map
 * units with y pointing up; `place` turns them into pixels. The small tracing helpers begin a new
 * path, and `fill` and `stroke` then work on whatever path is current.
 */
import { sayName } from '#app/plain-hud/texts';
import type { GameClient } from '#client/game-client/game-client';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { isStructure } from '#core/model/unit-kinds';
import type { HudSnapshot, RoyaleZoneView } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

/** Thousands of tiny shapes on a small picture: no work for a graphics card. */
const BY_PROCESSOR: CanvasRenderingContext2DSettings = { willReadFrequently: true };
const TEAM_COLORS = { blue: '#5fd8ff', red: '#ff7455', neutral: '#e9d27a' } as const;
const INK = '#0b1210';
const PALE = '#fff6c8';
const PING_SEC = 3.6;
/**
 * In order around the screen, so that the outline doesn't cross itself.
 */
const VIEW_CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;

/** Paints the battle from above onto a canvas of the map's proportions. */
export class MinimapPainter {
  private readonly context: CanvasRenderingContext2D;
  private readonly map: MapLayout;
  /** Pixels per map unit. */
  private readonly scale: number;
  private readonly ground: ImageData;
  private pings: (Vec2 & { timeSec: number })[] = [];

  /**
   * The scale and the stored ground hold for the canvas size at this moment; a canvas of another
   * size needs a new painter.
   */
  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly client: GameClient,
  ) {
    this.context = canvas.getContext('2d', BY_PROCESSOR)!;
    this.map = client.mapScene.riftMap;
    this.scale = canvas.width / this.map.width;
    this.paintGround();
    this.ground = this.context.getImageData(0, 0, canvas.width, canvas.height);
  }

  addPing({ x, y }: Vec2): void {
    this.pings.push({ x, y, timeSec: this.client.session.getMatchTimeSec() });
  }

  paint({ units, localHeroId, royaleZone, matchTimeSec, fogViewMode }: HudSnapshot): void {
    const { context, client } = this;
    // Replaces every pixel, so the last picture needs no clearing.
    context.putImageData(this.ground, 0, 0);
    const fog = client.session.getCurrentFogGrid();
    if (fog && fogViewMode !== 'all') this.shadeFog(fog);
    if (royaleZone) this.shadeOutside(royaleZone);

    // What is painted later lies on top: units first, then the other heroes, and the player's own
    // last, where nobody can hide it.
    const shown = units.filter(({ alive, visible }) => alive && visible);
    for (const unit of shown) if (unit.kind !== 'hero') this.paintUnit(unit);
    const heroes = shown.filter(({ kind }) => kind === 'hero');
    for (const hero of heroes) if (hero.id !== localHeroId) this.paintHero(hero, TEAM_COLORS[hero.team]);
    for (const hero of heroes) if (hero.id === localHeroId) this.paintHero(hero, PALE);

    this.pings = this.pings.filter(({ timeSec }) => matchTimeSec - timeSec < PING_SEC);
    for (const ping of this.pings) {
      // The ring grows from 6 to 20 pixels once a second: at an age of 1.25 s its radius is 6 + 14
      // × 0.25 = 9.5. A ping takes its time from the session and can be slightly newer than the
      // snapshot; `abs` keeps such a negative age from shrinking the ring below 6.
      this.traceCircle(ping, 6 + 14 * (Math.abs(matchTimeSec - ping.timeSec) % 1));
      this.stroke(TEAM_COLORS.neutral, 2);
    }
    // A corner that meets no ground is dropped, and an outline with fewer than four would be
    // wrong, so none is drawn. This must stay the last step, as the return skips all that follows.
    const corners = VIEW_CORNERS.flatMap(([x, y]) => client.camera.screenToGroundCore(x, y) ?? []);
    if (corners.length < VIEW_CORNERS.length) return;
    this.trace(corners);
    context.closePath();
    this.stroke('rgb(255 255 255 / 80%)', 1);
  }

  private paintGround(): void {
    const { context, canvas, map, scale } = this;
    context.fillStyle = '#4c8055';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.lineJoin = 'round';
    // Painted from the bottom up: lanes cross over the river, walls and bushes cover both. The
    // widths are in map units, hence the scale.
    this.trace(map.riverSpine);
    this.stroke('#3f8ea0', 700 * scale);
    for (const lane of Object.values(map.lanes)) {
      this.trace(lane);
      this.stroke('#b8a27a', 470 * scale);
    }
    for (const [areas, color] of [
      [map.walls, '#26342f'],
      [map.bushes, '#2f8a4a'],
    ] as const) {
      for (const { polygon } of areas) {
        this.trace(polygon);
        this.fill(color);
      }
    }
  }

  /** Whole runs of cells at once, and all in one fill: the bitmap has 22,000 of them, and no seam may show. */
  private shadeFog(fog: Uint8Array): void {
    const { context, canvas } = this;
    const across = canvas.width / FOG_GRID_SIDE;
    const down = canvas.height / FOG_GRID_SIDE;
    context.beginPath();
    for (let row = 0; row < FOG_GRID_SIDE; row++) {
      let start = -1;
      // Goes one column too far on purpose: the extra one counts as lit and so ends a run that
      // reaches the edge. If columns 3 to 5 are dark, column 6 draws one rectangle, three cells
      // wide.
      for (let column = 0; column <= FOG_GRID_SIDE; column++) {
        const bit = row * FOG_GRID_SIDE + column;
        // One bit per cell, row by row, lowest bit first: cell 10 is bit 2 of byte 1. A set bit
        // means lit, and a missing byte counts as dark.
        const isDark = column < FOG_GRID_SIDE && ((fog[bit >> 3] ?? 0) & (1 << (bit & 7))) === 0;
        if (isDark && start < 0) start = column;
        if (isDark || start < 0) continue;
        // Row 0 lies at the bottom of the map, so rows are counted up from the lower edge.
        context.rect(start * across, canvas.height - (row + 1) * down, (column - start) * across, down);
        start = -1;
      }
    }
    this.fill('rgb(6 12 18 / 40%)');
  }

  private shadeOutside({ centerX: x, centerY: y, currentRadius }: RoyaleZoneView): void {
    const { context, canvas } = this;
    this.traceCircle({ x, y }, currentRadius * this.scale);
    // The border is drawn before the rectangle joins the path, or the canvas would get an outline
    // as well.
    this.stroke(TEAM_COLORS.red, 1.5);
    context.rect(0, 0, canvas.width, canvas.height);
    context.fillStyle = 'rgb(120 20 20 / 40%)';
    // With the even-odd rule, the inside of the circle lies in two shapes and stays clear, and
    // just the rest is tinted.
    context.fill('evenodd');
  }

  private paintUnit(unit: InterpolatedUnit): void {
    const { kind, team, isEpic } = unit;
    if (kind === 'flag') return;
    const [left, top] = this.place(unit);
    const half = kind === 'nexus' || isEpic ? 5 : isStructure(unit) ? 3.5 : 1.4;
    // Wards and epic units are round, the others square. The minimum keeps a small one visible: a
    // half size of 1.4 becomes a radius of 2.5.
    if (kind === 'ward' || isEpic) this.traceCircle(unit, Math.max(2.5, half));
    else {
      this.context.beginPath();
      this.context.rect(left - half, top - half, 2 * half, 2 * half);
    }
    this.fill(TEAM_COLORS[team]);
    if (isStructure(unit) || isEpic) this.stroke(INK, 1);
  }

  private paintHero(hero: InterpolatedUnit, color: string): void {
    const { context } = this;
    this.traceCircle(hero, 9);
    this.fill(color);
    this.stroke(INK, 1.5);
    context.font = 'bold 11px sans-serif';
    context.textAlign = 'center';
    context.textBaseline = 'middle';
    context.fillStyle = INK;
    const [left, top] = this.place(hero);
    // The first character of the hero's name is enough to tell the circles apart at this size.
    context.fillText(
      sayName(HERO_DATA_TABLE.get(hero.heroId ?? '')?.name ?? '').slice(0, 1),
      left,
      top + 0.5,
    );
  }

  private place({ x, y }: Vec2): [number, number] {
    // At a scale of 0.02 and a height of 300, the point (5000, 2000) lands at (100, 260).
    return [x * this.scale, this.canvas.height - y * this.scale];
  }

  private trace(points: readonly Vec2[]): void {
    this.context.beginPath();
    // On an empty path, the first `lineTo` just sets the starting point. The path stays open, so
    // an outline needs `closePath`, while a fill closes it by itself.
    for (const point of points) this.context.lineTo(...this.place(point));
  }

  private traceCircle(centre: Vec2, pixels: number): void {
    this.context.beginPath();
    this.context.arc(...this.place(centre), pixels, 0, 2 * Math.PI);
  }

  private fill(color: string): void {
    this.context.fillStyle = color;
    this.context.fill();
  }

  private stroke(color: string, pixels: number): void {
    this.context.strokeStyle = color;
    this.context.lineWidth = pixels;
    this.context.stroke();
  }
}
