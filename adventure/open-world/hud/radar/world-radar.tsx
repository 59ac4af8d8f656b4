/*
 * Shows the radar as a canvas inside a button, with buttons for the compass and the world map.
 * Each render makes a view from the half size, the north lock and the camera's yaw. An effect
 * draws with that view, and a click uses it in reverse to turn a pixel into a world position. The
 * layers go from ground through duel ring and markers to the frame, and only the frame is drawn
 * without the clipping area.
 */
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { projectMinimapMarkers, RADAR_PX, radarView } from '#adventure/open-world/hud/radar/radar-blips';
import {
  type DuelCircle,
  drawDuelRing,
  drawRadarGround,
  drawRadarRim,
} from '#adventure/open-world/hud/radar/radar-face';
import { drawRadarBlips } from '#adventure/open-world/hud/radar/radar-glyphs';
import { mapClientPointToElement } from '#client/viewport/virtual-landscape';
import type { MinimapMarkerKind } from '#shared/world/minimap-markers';
import { minimapPxToWorld, minimapRotationRad, worldToMinimapPx } from '#shared/world/minimap-projection';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './world-radar.module.css';

export interface RadarMark {
  /**
   * If it is missing, the kind and the position in the list form the id, such as "mob_3".
   */
  id?: string;
  /**
   * A peer is drawn as an ally, since the shared marker kinds are used for projecting.
   */
  kind: MinimapMarkerKind | 'peer';
  x: number;
  z: number;
  label?: string;
  radiusM?: number;
}

interface WorldRadarProps {
  regionName: string;
  /** In metres. */
  halfSize: number;
  playerX: number;
  playerZ: number;
  playerFacing: number;
  cameraYaw: number;
  blips: readonly RadarMark[];
  duelRing?: DuelCircle | null;
  /** "magma", "cloud_sea"; anything else is water. */
  waterType: string;
  layer?: string;
  /** The key that opens the world map. */
  mapKey: string;
  onNavigate?(worldX: number, worldZ: number): void;
  onOpenWorldMap?(): void;
}

const FACE_PX = RADAR_PX / 2;
const CLUSTER_PX = 9;
/** Canvas pixels per drawing unit, so that the radar is sharp on high-resolution screens. */
const FINENESS = 2;

/** The region from above. Only drawn when something has changed. A click sets a destination. */
export function WorldRadar({ layer = 'compact_radar', ...radar }: WorldRadarProps) {
  // The locale is needed as a dependency of the drawing: the letters on the frame are painted and
  // would otherwise stay in the old language.
  const { say, locale } = useI18n();
  const { regionName, halfSize, playerX, playerZ, playerFacing, cameraYaw } = radar;
  const { blips, duelRing, waterType, mapKey, onNavigate, onOpenWorldMap } = radar;
  const canvas = useRef<HTMLCanvasElement>(null);
  const [northUp, setNorthUp] = useState(true);
  // A new object on each render. As a dependency it would cause a drawing every time, so the
  // effect lists the values it is made of.
  const view = radarView(halfSize, northUp, cameraYaw);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the view is made of what is listed.
  useEffect(() => {
    const pen = canvas.current?.getContext('2d');
    if (!pen) return;
    // Replaces the previous transformation instead of adding to it, so repeated drawing does not
    // enlarge the picture further.
    pen.setTransform(FINENESS, 0, 0, FINENESS, 0, 0);
    pen.clearRect(0, 0, RADAR_PX, RADAR_PX);
    // Paired with the restore below, which removes the clipping area that the ground leaves
    // behind.
    pen.save();
    drawRadarGround(pen, waterType);
    if (duelRing) drawDuelRing(pen, duelRing, view);
    // The marks are copied, so the caller's list stays unchanged.
    const markers = blips.map(({ id, kind, ...mark }, index) => ({
      ...mark,
      id: id ?? `${kind}_${index}`,
      kind: kind === 'peer' ? ('ally' as const) : kind,
    }));
    const projected = projectMinimapMarkers(
      markers,
      view,
      { x: playerX, z: playerZ },
      { clusterRadiusPx: CLUSTER_PX, filterCtx: { layer } },
    );
    const { px, py } = worldToMinimapPx(playerX, playerZ, view);
    drawRadarBlips(pen, projected, px, py, playerFacing, cameraYaw, minimapRotationRad(view));
    pen.restore();
    // Inside the clipping area of radius 80, the outer half of the frame's line would be cut off.
    drawRadarRim(pen, view);
  }, [
    halfSize,
    playerX,
    playerZ,
    playerFacing,
    cameraYaw,
    blips,
    duelRing,
    waterType,
    northUp,
    layer,
    locale,
  ]);

  const navigate = ({ clientX, clientY, currentTarget }: MouseEvent<HTMLElement>) => {
    const at = mapClientPointToElement(currentTarget, clientX, clientY);
    // Scales from the button's size to drawing units: on a face 200 px wide, a click at 100 gives
    // 100 * 164 / 200 = 82, the middle. The lower limit of 1 prevents a division by zero.
    const px = (at.x * RADAR_PX) / Math.max(1, currentTarget.clientWidth);
    const py = (at.y * RADAR_PX) / Math.max(1, currentTarget.clientHeight);
    // The button's box is square but the map is round, so clicks in the corners are ignored.
    if (Math.hypot(px - FACE_PX, py - FACE_PX) > FACE_PX) return;
    const { wx, wz } = minimapPxToWorld(px, py, view);
    onNavigate?.(wx, wz);
  };
  // The position is rounded to whole metres and serves both as the accessible name and as the
  // start of the tooltip.
  const name = `${regionName} (${Math.round(playerX)}, ${Math.round(playerZ)})`;
  return (
    <div className={styles.radar}>
      <button
        type="button"
        className={styles.face}
        aria-label={name}
        title={`${name} · ${say('点击小地图自动寻路', 'Click to walk there')}`}
        onClick={navigate}
      >
        <canvas ref={canvas} width={FINENESS * RADAR_PX} height={FINENESS * RADAR_PX} />
      </button>
      <button
        type="button"
        className={styles.north}
        aria-pressed={northUp}
        aria-label={say('锁定正北', 'Lock north')}
        title={
          northUp ? say('切换为随视角旋转', 'Turn with the view') : say('切换为正北朝上', 'Keep north up')
        }
        onClick={() => setNorthUp(!northUp)}
      >
        <span style={{ rotate: `${minimapRotationRad(view)}rad` }}>
          <LineGlyphIcon name="compass" size={16} />
        </span>
      </button>
      {onOpenWorldMap && (
        <button
          type="button"
          className={styles.map}
          aria-label={say('舆图', 'Map')}
          title={`${say('打开九州舆图', 'Open the world map')} (${mapKey})`}
          onClick={onOpenWorldMap}
        >
          <LineGlyphIcon name="map" size={16} />
        </button>
      )}
    </div>
  );
}
