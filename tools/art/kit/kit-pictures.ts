/*
 * Collects the general pictures of the interface, backdrops, lane maps, app icons, mist and avatar
 * frames, as SVG strings with output paths. Landscapes and maps come from the neighbouring
 * modules; the frames and the icon are drawn here.
 */
import { type Painting, stops, svg, times } from '../svg.ts';
import { paintLaneMap } from './lane-map.ts';
import { MOODS, paintMist, paintPalace } from './mountain-palace.ts';

/** Every file in "/assets/ui/kit/". */
export function paintKitPictures(): Painting[] {
  // Unlike a bare name, a key here includes the extension, which decides the ending of the path.
  // Backdrops follow from MOODS, so a new mood adds a picture: `night` gives
  // `backdrop_night.webp`.
  const pictures = {
    ...Object.fromEntries(
      Object.entries(MOODS).map(([name, mood]) => [`backdrop_${name}.webp`, paintPalace(mood)]),
    ),
    // By the number of players in a team.
    'lane_map_5.webp': paintLaneMap(['top', 'mid', 'bot']),
    'lane_map_3.webp': paintLaneMap(['top', 'bot']),
    'lane_map_1.webp': paintLaneMap(['mid']),
    'app_icon_192.png': paintAppIcon(192),
    'app_icon_512.png': paintAppIcon(512),
    'mist.webp': paintMist(),
    'avatar_frame_gold.png': paintAvatarFrame(false),
    'avatar_frame_legendary.png': paintAvatarFrame(true),
  };
  return Object.entries(pictures).map(([name, svg]) => ({ path: `ui/kit/${name}`, svg }));
}

/**
 * Ornaments around a ring with a radius of 100. The ring itself stays free, because its colour shows the
 * avatar's team.
 */
function paintAvatarFrame(legendary: boolean): string {
  // Feathers start at the bottom and climb the right side in steps of 13 degrees: three end at
  // -31, seven at -83. The outer point of a legendary feather, 27 by 121, lies about 124 from the
  // centre. That is half of the 248 canvas, so a longer one would be cut off.
  const feathers = times(
    legendary ? 7 : 3,
    (feather) =>
      `<path d="M0 99Q22 100 27 ${legendary ? 121 : 113} 6 117 0 99" transform="rotate(${-5 - feather * 13})"/>`,
  );
  const crest = legendary
    ? '<path d="M0-96Q20-98 34-90 30-104 34-114 22-112 16-106 12-118 0-123z"/>'
    : '<path d="M0-98Q16-99 30-94 18-107 0-113z"/>';
  // Only the right half is described; `scale(-1 1)` below mirrors it. The gems sit on the axis and
  // are drawn once, after both halves, to cover the seam.
  const half = feathers + crest;
  const gem = (y: number) =>
    `<path d="m0 ${y - 12} 10 12-10 12-10-12z" fill="${legendary ? '#e8503a' : '#3fb394'}" stroke="#fff3cd" stroke-width="3"/>`;
  return svg(
    248,
    248,
    `<linearGradient id="gilt" x2="0" y2="1">${stops([0, '#fff3cd'], [0.5, '#e6c377'], [1, '#9a6a26'])}</linearGradient>
    <g transform="translate(124 124)" fill="url(#gilt)" stroke="#3a2708" stroke-width="1.5" stroke-linejoin="round">
      ${half}<g transform="scale(-1 1)">${half}</g>${gem(106)}${legendary ? gem(-104) : ''}
    </g>`,
  );
}

/**
 * A glowing sword in front of the moon, above mountains. Everything important lies within the circle to which
 * launchers crop the icon.
 */
function paintAppIcon(size: number): string {
  // The drawing uses 100 units whatever the size, so 192 only means a scale of 1.92 and both icons
  // stay identical. The order gives the depth: moon, mountains, sword.
  return svg(
    size,
    size,
    `<radialGradient id="sky">${stops([0, '#1f6068'], [1, '#040b10'])}</radialGradient>
    <linearGradient id="gilt" x2="0" y2="1">${stops([0, '#fff3cd'], [0.6, '#e6c377'], [1, '#a87b32'])}</linearGradient>
    <g transform="scale(${size / 100})">
      <rect width="100" height="100" fill="url(#sky)"/>
      <circle cx="50" cy="48" r="30" fill="#bdf5df" opacity=".16"/>
      <circle cx="50" cy="48" r="33" fill="none" stroke="url(#gilt)" stroke-width="2"/>
      <path d="M0 100V76l14-16 9 10 10-15 17 24 16-27 12 18 8-8 14 16v22z" fill="#06151b"/>
      <path d="M50 9l4.5 9v42h8l3 4H53v13l2 3-5 5-5-5 2-3V64H34.5l3-4h8V18z" fill="url(#gilt)"/>
      <path d="M50 16v44" stroke="#a87b32" stroke-width=".7"/>
    </g>`,
  );
}
