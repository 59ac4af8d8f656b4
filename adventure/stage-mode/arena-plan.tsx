/*
 * Paints a snapshot of a run on a canvas, seen from above with the centre of the arena in the
 * middle. The component renders an empty canvas, and an effect repaints the whole plan when the
 * frame, the size or the hint changes. Later layers cover earlier ones: ground, pillars, warnings,
 * the exit hint, enemies and at last the player.
 */
import { type CSSProperties, useEffect, useRef } from 'react';
import { stageArenaPillars } from '#adventure/common/arena-geometry';
import type { TelegraphArea } from '#adventure/common/pve-records';
import type { ReplayHint } from '#adventure/stage/run/lesson-records';
import type { StageSnapshot } from '#adventure/stage/run/run-snapshot';

interface ArenaPlanProps {
  frame: StageSnapshot;
  width: number;
  height: number;
  hint?: ReplayHint;
  /** Whether every warning is drawn as a circle around its origin. */
  hasRoundWarnings?: boolean;
  className?: string;
  style?: CSSProperties;
}

/**
 * The canvas has twice as many pixels as the plan's own units, and setTransform makes up for it,
 * so the drawing code works in plan units.
 */
const PIXEL_RATIO = 2;
/** The plan shows this many metres to each side, with a margin of ten percent. */
const REACH_M = 32;
/**
 * In plan units, not metres, so the hint is equally long at any scale if its direction has length
 * 1.
 */
const HINT_LENGTH = 26;
const WARNING = { fill: 'rgba(251, 113, 133, 0.25)', rim: '#fb7185' };

/** Draws one moment of a run from above. */
export function ArenaPlan({ frame, width, height, hint, hasRoundWarnings, ...look }: ArenaPlanProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const pen = canvas.current?.getContext('2d');
    if (pen) paintPlan(pen, { frame, width, height, hint, hasRoundWarnings });
  }, [frame, width, height, hint, hasRoundWarnings]);
  return <canvas ref={canvas} width={PIXEL_RATIO * width} height={PIXEL_RATIO * height} {...look} />;
}

function paintPlan(
  pen: CanvasRenderingContext2D,
  { frame, width, height, hint, hasRoundWarnings }: ArenaPlanProps,
): void {
  // Plan units per metre: a width of 320 gives 0.45 * 320 / 32 = 4.5, so 32 metres take 144 of the
  // 160 units on either side.
  const [scaleX, scaleZ] = [(0.45 * width) / REACH_M, (0.45 * height) / REACH_M];
  const disc = ({ x, z }: { x: number; z: number }, radius: number, fill: string, rim = 'transparent') => {
    pen.beginPath();
    pen.arc(x * scaleX, z * scaleZ, radius, 0, 2 * Math.PI);
    pen.fillStyle = fill;
    pen.strokeStyle = rim;
    pen.lineWidth = 1.5;
    pen.fill();
    pen.stroke();
  };
  pen.setTransform(PIXEL_RATIO, 0, 0, PIXEL_RATIO, (PIXEL_RATIO * width) / 2, (PIXEL_RATIO * height) / 2);
  pen.fillStyle = '#071b22';
  pen.fillRect(-width / 2, -height / 2, width, height);
  disc({ x: 0, z: 0 }, 0.42 * width, 'transparent', 'rgba(94, 234, 212, 0.3)');
  pen.fillStyle = '#d8b970';
  for (const { x, z } of stageArenaPillars) pen.fillRect(x * scaleX - 3, z * scaleZ - 3, 6, 6);
  for (const warning of frame.telegraphs) {
    if (hasRoundWarnings) {
      // Small warnings get at least 6 units, so that they stay visible on a small plan.
      disc(warning, Math.max(6, warning.radius * scaleX), WARNING.fill, WARNING.rim);
      continue;
    }
    // The path is traced in metres and keeps its shape after the restore, because a canvas
    // transforms points as they are added.
    pen.save();
    pen.scale(scaleX, scaleZ);
    traceWarning(pen, warning);
    // Without the scale, the rim is equally thick everywhere.
    pen.restore();
    pen.fillStyle = WARNING.fill;
    pen.strokeStyle = WARNING.rim;
    pen.lineWidth = 1.5;
    pen.fill();
    pen.stroke();
  }
  // A hint without a direction draws no line.
  if (hint && (hint.safeExitDx || hint.safeExitDz)) {
    pen.beginPath();
    pen.moveTo(hint.sx * scaleX, hint.sz * scaleZ);
    pen.lineTo(
      hint.sx * scaleX + HINT_LENGTH * hint.safeExitDx,
      hint.sz * scaleZ + HINT_LENGTH * hint.safeExitDz,
    );
    pen.strokeStyle = '#4ade80';
    pen.lineWidth = 2;
    pen.stroke();
  }
  for (const enemy of frame.enemies)
    if (enemy.alive) disc(enemy, enemy.isBoss ? 6 : 4, enemy.isBoss ? '#e879f9' : '#f43f5e');
  disc(frame.player, 5, '#38bdf8', '#ffffff');
}

function traceWarning(
  pen: CanvasRenderingContext2D,
  { shape, x, z, dirX, dirZ, radius, length, angleRad }: TelegraphArea,
): void {
  pen.translate(x, z);
  // From here on the x axis points along the warning, so the shapes below need no direction: a
  // line starts at the origin and runs forward, and a sector opens by half its angle to either
  // side.
  pen.rotate(Math.atan2(dirZ, dirX));
  pen.beginPath();
  if (shape === 'line') pen.rect(0, -radius, length, 2 * radius);
  else if (shape === 'circle') pen.arc(0, 0, radius, 0, 2 * Math.PI);
  else {
    pen.moveTo(0, 0);
    pen.arc(0, 0, radius, -angleRad / 2, angleRad / 2);
    pen.closePath();
  }
}
