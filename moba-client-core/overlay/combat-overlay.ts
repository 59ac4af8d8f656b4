import { type Camera, Vector3 } from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

export interface CombatOverlayOptions {
  isMobile: boolean;
  spectateMode: boolean;
}

export interface FloatingTextSpec {
  unitId: number;
  sourceId?: number;
  kind: string;
  value: number;
  label?: string;
  coreX: number;
  coreY: number;
  heightM?: number;
}

const HEAD_M: Readonly<Record<string, number>> = { turret: 4.5, nexus: 6, inhibitor: 3.2, minion: 1.2 };

/** The 2D layer over the 3D view: health bars and floating numbers. */
export class CombatOverlay {
  private readonly options: CombatOverlayOptions;
  private viewerTeam: PlayTeam = 'blue';
  private readonly texts: (FloatingTextSpec & { ageSec: number })[] = [];
  private readonly point = new Vector3();

  constructor(options: Partial<CombatOverlayOptions> = {}) {
    this.options = { isMobile: false, spectateMode: false, ...options };
  }

  setOptions(options: Partial<CombatOverlayOptions>): void {
    Object.assign(this.options, options);
  }

  setViewerContext(team: PlayTeam, _localHeroId: number): void {
    this.viewerTeam = team;
  }

  spawnFloatingText(spec: FloatingTextSpec): void {
    this.texts.push({ ...spec, ageSec: 0 });
    if (this.texts.length > 64) this.texts.shift();
  }

  /** Sizes are layout pixels; the canvas may be denser. */
  render(
    ctx: CanvasRenderingContext2D,
    width: number,
    height: number,
    camera: Camera,
    units: readonly InterpolatedUnit[],
    dtSec: number,
  ): void {
    const density = ctx.canvas.width / width;
    ctx.setTransform(density, 0, 0, density, 0, 0);
    ctx.clearRect(0, 0, width, height);
    for (const { alive, visible, hp, maxHp, kind, team, x, y } of units) {
      if (!alive || !visible || maxHp <= 0 || (kind === 'minion' && hp >= maxHp)) continue;
      this.point
        .set(x / 100, terrainElevationAtCore(x, y) + (HEAD_M[kind] ?? 2.35), -y / 100)
        .project(camera);
      if (Math.abs(this.point.z) > 1) continue;
      const wide = kind === 'hero' ? 84 : 46;
      const left = (this.point.x / 2 + 0.5) * width - wide / 2;
      const top = (0.5 - this.point.y / 2) * height;
      ctx.fillStyle = 'rgba(10, 14, 22, 0.85)';
      ctx.fillRect(left - 1, top - 1, wide + 2, kind === 'hero' ? 10 : 6);
      ctx.fillStyle = team === this.viewerTeam ? '#4fb6d6' : team === 'neutral' ? '#c9b458' : '#e04040';
      ctx.fillRect(left, top, (wide * hp) / maxHp, kind === 'hero' ? 8 : 4);
    }
    ctx.textAlign = 'center';
    ctx.font = 'bold 18px sans-serif';
    for (const text of this.texts) {
      text.ageSec += dtSec;
      if (text.ageSec > 1) continue;
      const { coreX, coreY, heightM = 2, label, value, ageSec } = text;
      this.point
        .set(coreX / 100, terrainElevationAtCore(coreX, coreY) + heightM, -coreY / 100)
        .project(camera);
      ctx.fillStyle = `rgba(255, 240, 200, ${1 - ageSec})`;
      const top = (0.5 - this.point.y / 2) * height - 40 * ageSec;
      ctx.fillText(label ?? String(Math.round(value)), (this.point.x / 2 + 0.5) * width, top);
    }
  }
}
