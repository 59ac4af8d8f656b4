import { type PointerEvent, useEffect, useRef } from 'react';
import type { BattleView } from '#app/battle/battle-view';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { FOG_GRID_SIDE } from '#shared/wire/fog-codec';

const SIZE = 256;
/** Thousands of tiny shapes on a small picture: no work for a graphics card. */
const BY_PROCESSOR: CanvasRenderingContext2DSettings = { willReadFrequently: true };
const COLORS = { blue: '#5fd8ff', red: '#ff7455', neutral: '#e9d27a' } as const;

/** The whole map in a corner: a click looks there, a right click walks there. */
export function Minimap({ view, snapshot }: { view: BattleView; snapshot: HudSnapshot }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const ground = useRef<HTMLCanvasElement>(undefined);
  const { client, input } = view;
  const { riftMap } = client.mapScene;

  useEffect(() => {
    const context = canvas.current?.getContext('2d', BY_PROCESSOR);
    if (!context) return;
    ground.current ??= paintGround(riftMap);
    context.clearRect(0, 0, SIZE, SIZE);
    context.drawImage(ground.current, 0, 0);
    shadeFog(context, client.session.getCurrentFogGrid());
    for (const unit of snapshot.units) drawUnit(context, riftMap, unit, unit.id === snapshot.localHeroId);
    const { x, y } = client.camera.getFocusCore();
    const width = (client.camera.getDistanceMeters() / 19) * 2600;
    const [left, top] = place(riftMap, x - width / 2, y + width * 0.3);
    context.strokeStyle = 'rgb(255 255 255 / 80%)';
    context.strokeRect(left, top, (width / riftMap.width) * SIZE, ((width * 0.6) / riftMap.height) * SIZE);
  }, [client, riftMap, snapshot]);

  const pointOf = (event: PointerEvent<HTMLCanvasElement>): readonly [number, number] => {
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
    const x = ((event.clientX - left) / width) * riftMap.width;
    return [x, (1 - (event.clientY - top) / height) * riftMap.height];
  };
  return (
    <canvas
      ref={canvas}
      className="minimap"
      width={SIZE}
      height={SIZE}
      onContextMenu={(event) => event.preventDefault()}
      onPointerDown={(event) => {
        const [x, y] = pointOf(event);
        if (event.button === 2) input.handleMinimapRightClick(x, y, event.shiftKey);
        else if (input.handleMinimapLeftAction(x, y, true) === 'camera') {
          event.currentTarget.setPointerCapture(event.pointerId);
        }
      }}
      onPointerMove={(event) => {
        if (event.currentTarget.hasPointerCapture(event.pointerId)) {
          client.camera.moveMinimapDrag(...pointOf(event));
        }
      }}
      onPointerUp={() => input.handleMinimapLeftEnd()}
    />
  );
}

function place({ width, height }: MapLayout, x: number, y: number): [number, number] {
  return [(x / width) * SIZE, (1 - y / height) * SIZE];
}

function paintGround(map: MapLayout): HTMLCanvasElement {
  const picture = document.createElement('canvas');
  picture.width = SIZE;
  picture.height = SIZE;
  const context = picture.getContext('2d', BY_PROCESSOR);
  if (!context) return picture;
  context.fillStyle = '#4c8055';
  context.fillRect(0, 0, SIZE, SIZE);
  const trace = (points: readonly { x: number; y: number }[]): void => {
    context.beginPath();
    for (const { x, y } of points) context.lineTo(...place(map, x, y));
  };
  context.lineJoin = 'round';
  context.lineWidth = 12;
  context.strokeStyle = '#3f8ea0';
  trace(map.riverSpine);
  context.stroke();
  context.lineWidth = 8;
  context.strokeStyle = '#b8a27a';
  for (const lane of Object.values(map.lanes)) {
    trace(lane);
    context.stroke();
  }
  context.fillStyle = '#26342f';
  for (const { polygon } of map.walls) {
    trace(polygon);
    context.fill();
  }
  context.fillStyle = '#2f8a4a';
  for (const { polygon } of map.bushes) {
    trace(polygon);
    context.fill();
  }
  return picture;
}

function shadeFog(context: CanvasRenderingContext2D, fog: Uint8Array | null): void {
  if (!fog) return;
  context.fillStyle = 'rgb(6 12 18 / 40%)';
  const cell = SIZE / FOG_GRID_SIDE;
  for (let row = 0; row < FOG_GRID_SIDE; row++) {
    // Whole runs of cells at once: the bitmap has 22,000 of them.
    let start = -1;
    for (let column = 0; column <= FOG_GRID_SIDE; column++) {
      const bit = row * FOG_GRID_SIDE + column;
      const isDark = column < FOG_GRID_SIDE && ((fog[bit >> 3] ?? 0) & (1 << (bit & 7))) === 0;
      if (isDark && start < 0) start = column;
      if (isDark || start < 0) continue;
      context.fillRect(start * cell, SIZE - (row + 1) * cell, (column - start) * cell, cell);
      start = -1;
    }
  }
}

function drawUnit(
  context: CanvasRenderingContext2D,
  map: MapLayout,
  { kind, team, x, y, alive, visible }: InterpolatedUnit,
  isSelf: boolean,
): void {
  if (!alive || !visible || kind === 'ward' || kind === 'flag') return;
  const [left, top] = place(map, x, y);
  context.fillStyle = COLORS[team];
  if (kind === 'minion' || kind === 'monster' || kind === 'summon') {
    context.fillRect(left - 1, top - 1, 2.5, 2.5);
    return;
  }
  context.beginPath();
  if (kind === 'hero') context.arc(left, top, isSelf ? 6 : 5, 0, Math.PI * 2);
  else context.rect(left - 3, top - 3, 6, 6);
  context.fill();
  context.lineWidth = isSelf ? 2 : 1;
  context.strokeStyle = isSelf ? '#fff6c8' : '#0b1210';
  context.stroke();
}
