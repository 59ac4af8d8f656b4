/*
 * Draws the square plate behind a glyph as one SVG: ground, glow, optional ring, the glyph, then
 * corners and border. `IconPlate` defines four gradients under ids made from `id`, and a glyph
 * refers to two of them through `glyphPaints`. Both must get the same `id`, or the glyph's paint
 * points at nothing.
 */
import type { ReactNode } from 'react';
import type { IconPalette } from '#catalog/icon-palette';

export interface IconPlateProps {
  /** Must be unique on the page, because the ids of the plate's gradients are derived from it. */
  id: string;
  palette: IconPalette;
  ornate?: boolean;
  dashedRing?: boolean;
  /** The glyph, drawn in a 64 × 64 square. */
  children: ReactNode;
}

/** The two gradients of the plate with this id, for the glyph to paint with. */
export function glyphPaints(id: string): { first: string; second: string } {
  // The gradients are measured against the bounding box of the painted shape. A purely horizontal
  // or vertical line has a box without area, so they do not paint it.
  return { first: `url(#${id}-first)`, second: `url(#${id}-second)` };
}

/**
 * SVG paints in document order, so the corners and the border lie over `children`.
 */
export function IconPlate({ id, palette, ornate = false, dashedRing = false, children }: IconPlateProps) {
  const { bgInner, bgMid, bgOuter, rim, accent, bright, sub } = palette;
  // `fill="none"` and the round line ends are inherited, so a glyph shape without a fill of its
  // own is an outline.
  return (
    <svg viewBox="0 0 64 64" fill="none" strokeLinecap="round" strokeLinejoin="round" aria-hidden="true">
      <radialGradient id={`${id}-ground`} cx="35%" cy="28%" r="76%">
        <stop stopColor={bgInner} />
        <stop offset={0.56} stopColor={bgMid} />
        <stop offset={1} stopColor={bgOuter} />
      </radialGradient>
      <radialGradient id={`${id}-glow`}>
        <stop stopColor={bright} stopOpacity={0.48} />
        <stop offset={0.65} stopColor={accent} stopOpacity={0.14} />
        <stop offset={1} stopColor={accent} stopOpacity={0} />
      </radialGradient>
      <linearGradient id={`${id}-first`} x2={1} y2={1}>
        <stop stopColor={bright} />
        <stop offset={0.55} stopColor={accent} />
        <stop offset={1} stopColor={sub} />
      </linearGradient>
      <linearGradient id={`${id}-second`} y1={1} x2={1} y2={0}>
        <stop stopColor={sub} />
        <stop offset={0.5} stopColor={bright} />
        <stop offset={1} stopColor="#fffbeb" />
      </linearGradient>
      <rect width={64} height={64} rx={10} fill={`url(#${id}-ground)`} />
      <circle cx={32} cy={32} r={26} fill={`url(#${id}-glow)`} />
      {dashedRing && <circle cx={32} cy={32} r={25} stroke={rim} strokeDasharray={3} opacity={0.28} />}
      {children}
      <path
        d="M6 13V6h7M51 6h7v7M58 51v7h-7M13 58H6v-7"
        stroke={rim}
        strokeWidth={ornate ? 1.8 : 1.2}
        opacity={ornate ? 0.85 : 0.48}
      />
      {ornate && <path d="m32 2 3 3-3 3-3-3zM32 56l3 3-3 3-3-3z" fill={bright} opacity={0.75} />}
      <rect
        x={1}
        y={1}
        width={62}
        height={62}
        rx={9}
        stroke={rim}
        strokeWidth={ornate ? 1.6 : 1.1}
        opacity={ornate ? 0.72 : 0.42}
      />
    </svg>
  );
}
