/*
 * Paints a small panel of frame, memory and network figures onto a 2D canvas. `perfLines` turns
 * the caller's measurements into text, and `drawPerfPanel` sets those strings in a box of fixed
 * size; nothing is kept between calls.
 */
import type { QualityName } from '#client/render/quality-presets';

export interface PerfMetrics {
  fps: number;
  frameMs: number;
  drawCalls: number;
  triangles: number;
  geometries: number;
  textures: number;
  jsHeapMB: number;
  tickMs: number;
  netBytesPerSec: number;
  renderScale: number;
  quality: QualityName;
  activeParticles: number;
}

export type OverlayContext = Pick<
  CanvasRenderingContext2D,
  'save' | 'restore' | 'fillRect' | 'strokeRect' | 'fillText'
> & {
  fillStyle: unknown;
  strokeStyle: unknown;
  lineWidth: number;
  font: string;
  textAlign: string;
  textBaseline: string;
};

/** Four lines of performance figures for developers. */
export function drawPerfPanel(
  context: OverlayContext,
  metrics: PerfMetrics,
  at: { x: number; y: number },
): void {
  // Paired with `restore` below, so that the colours, font and alignment set here do not leak into
  // the caller's later drawing.
  context.save();
  context.fillStyle = 'rgba(8, 14, 26, 0.86)';
  context.fillRect(at.x, at.y, 276, 78);
  context.strokeStyle = 'rgba(227, 182, 89, 0.8)';
  context.lineWidth = 1;
  context.strokeRect(at.x, at.y, 276, 78);
  context.font = '11px monospace';
  context.fillStyle = '#EEF2F5';
  context.textAlign = 'left';
  context.textBaseline = 'top';
  for (const [index, line] of perfLines(metrics).entries()) {
    // The fourth line starts 8 + 16 * 3 = 56 pixels down and fits the height of 78; a fifth, at
    // 72, would need a taller box.
    context.fillText(line, at.x + 8, at.y + 8 + 16 * index);
  }
  context.restore();
}

function perfLines(m: PerfMetrics): string[] {
  const quality = `${m.quality.toUpperCase()} x${m.renderScale.toFixed(2)}`;
  // `fps` and `jsHeapMB` are printed unrounded. Triangles divide by 1000, bytes by 1024: 1536
  // bytes give 1.5 KB/s.
  return [
    `FPS: ${m.fps} (${m.frameMs.toFixed(1)}ms) | ${quality}`,
    `DC: ${m.drawCalls} | Tris: ${(m.triangles / 1000).toFixed(1)}k | VFX: ${m.activeParticles}`,
    `Geo: ${m.geometries} | Tex: ${m.textures} | Heap: ${m.jsHeapMB}MB`,
    `Tick: ${m.tickMs.toFixed(2)}ms | Net: ${(m.netBytesPerSec / 1024).toFixed(1)} KB/s`,
  ];
}
