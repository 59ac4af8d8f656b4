/*
 * A picture is a section of a canvas of 1920 x 1080 units: painted scenery, photographed figures, and painted
 * light in front of them.
 */
import type { Cutout, Shot } from '../studio/cutouts';
import { softLight, stops } from '../svg';

export interface Tableau {
  /** Path below "/assets/". */
  path: string;
  /** Size of the file in pixels. */
  width: number;
  window: readonly [x: number, y: number, width: number, height: number];
  /** Drawings and figures, from far to near. */
  layers: readonly (string | Figure)[];
}

export interface Figure {
  shot: Shot;
  /** Which part of the figure is placed at the point. */
  anchor: 'feet' | 'head';
  x: number;
  y: number;
  stature: number;
  /** If the side of its cutout would be longer, the figure is made smaller around its middle. */
  longestSide?: number;
  /** How strongly the figure fades into the colour of its light, from 0 to 1. */
  haze?: number;
  /** Clockwise, in degrees. */
  lean?: number;
}

export const CANVAS = [0, 0, 1920, 1080] as const;

export async function composeTableau(
  { width, window, layers }: Tableau,
  take: (shot: Shot) => Promise<Cutout>,
): Promise<string> {
  let body = '';
  for (const [k, layer] of layers.entries()) {
    body += typeof layer === 'string' ? layer : placeFigure(layer, await take(layer.shot), `figure${k}`);
  }
  const [x, y, across, down] = window;
  const box = `x="${x}" y="${y}" width="${across}" height="${down}"`;
  const blur = (id: string, deviation: number) =>
    `<filter id="${id}" filterUnits="userSpaceOnUse" ${box}><feGaussianBlur stdDeviation="${deviation}"/></filter>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${Math.round((width * down) / across)}" viewBox="${window.join(' ')}" color-interpolation-filters="sRGB">
    ${blur('soft', 2.2)}${blur('haze', 14)}${softLight('shade', '#02050a')}
    <radialGradient id="vignette" cy=".42" r=".8">${stops([0.5, '#02050a', 0], [1, '#02050a', 0.7])}</radialGradient>
    <rect ${box} fill="#02050a"/>${body}<rect ${box} fill="url(#vignette)"/></svg>`;
}

/** Adds an aura behind the figure and a glow to its brightest parts. */
function placeFigure(
  { shot, anchor, x, y, stature, longestSide = Infinity, haze = 0, lean = 0 }: Figure,
  cutout: Cutout,
  id: string,
): string {
  const side = Math.min(stature / cutout.stature, longestSide);
  const ground = y - (stature - side * cutout.stature) / 2;
  const [atX, atY] = cutout[anchor];
  const bright = ['R', 'G', 'B'].map(
    (channel) => `<feFunc${channel} type="linear" slope="1.5" intercept="-1"/>`,
  );
  const shadow = `<ellipse cx="${x}" cy="${ground}" rx="${stature * 0.36}" ry="${stature * 0.06}" fill="url(#shade)"/>`;
  return `<filter id="${id}" x="0" y="0" width="1" height="1">
      <feFlood flood-color="${shot.rim}" flood-opacity="${haze}"/><feComposite in2="SourceGraphic" operator="atop" result="figure"/>
      <feComponentTransfer>${bright.join('')}</feComponentTransfer><feGaussianBlur stdDeviation="${stature * 0.009}"/>
      <feComposite in2="figure" operator="arithmetic" k2=".55" k3="1"/><feComposite in2="SourceAlpha" operator="in" result="lit"/>
      <feGaussianBlur in="SourceAlpha" stdDeviation="${stature * 0.016}" result="aura"/>
      <feFlood flood-color="${shot.rim}" flood-opacity=".7"/><feComposite in2="aura" operator="in"/>
      <feMerge><feMergeNode/><feMergeNode in="lit"/></feMerge>
    </filter>${anchor === 'feet' ? shadow : ''}
    <image href="${cutout.png}" x="${x - atX * side}" y="${ground - atY * side}" width="${side}" height="${side}" transform="rotate(${lean} ${x} ${y})" filter="url(#${id})"/>`;
}
