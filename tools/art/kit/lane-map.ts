/*
 * Draws the map behind the lane picker as one SVG: stacked cliffs, the ground with its river,
 * roads, turrets, crags, the two bases and clouds. Roads and bases take their coordinates from the
 * shared lane routes, and the canvas takes the picker's size, so both stay in register. The shore,
 * river, woods and turrets are placed by hand in the same units and have to be moved if the routes
 * change.
 */
import { getLanePath, LANE_PICKER_SIZE } from '#shared/lanes/lane-routes';
import { mix, seeded, softLight, stops, svg, times } from '../svg.ts';
import { MOODS, timberAt } from './mountain-palace.ts';
import { pavilion } from './pavilions.ts';

/**
 * This closed outline serves four times or more over: as the ground, as its clip path and as every
 * layer of the cliffs.
 */
const SHORE =
  'M236 590C196 470 214 290 268 178 330 92 700 70 1040 84 1150 130 1262 360 1254 500 1240 660 1080 676 720 678 420 680 280 670 236 590z';
/**
 * Stroked four times in widths of 62, 46, 30 and 14. The faint strokes add up, so the water is
 * brightest in the middle.
 */
const RIVER = 'M300 150C430 230 520 250 640 310S830 420 930 470 1090 560 1200 630';
/** The four parts of the jungle: centre and radius. */
const WOODS = [
  [425, 360, 90, 85],
  [690, 195, 150, 40],
  [985, 345, 115, 80],
  [700, 505, 175, 60],
] as const;

type Lane = 'top' | 'mid' | 'bot';

/** Two blue turrets on each lane, then two red ones. */
const TOWERS: Record<Lane, readonly (readonly [x: number, y: number])[]> = {
  top: [
    [268, 420],
    [278, 290],
    [800, 118],
    [520, 130],
  ],
  mid: [
    [440, 484],
    [570, 412],
    [930, 200],
    [830, 258],
  ],
  bot: [
    [520, 620],
    [830, 630],
    [1136, 280],
    [1196, 430],
  ],
};

/** The battlefield as a floating island. Its roads match the routes that the lane picker draws. */
export function paintLaneMap(lanes: readonly Lane[]): string {
  // Crags, moss and clouds draw from this one generator in that order, so an extra call shifts
  // whatever comes later. The lanes use no random numbers, which gives maps with different lanes
  // the same scenery.
  const random = seeded(3);
  const { mist, rock, summit } = MOODS.night;
  // One path for all roads, because a single stroke paints overlapping parts once. Separate
  // half-transparent roads would darken where they meet.
  const roads = lanes
    .map((lane) => getLanePath(lane, 'blue').pathD + getLanePath(lane, 'red').pathD)
    .join('');
  // Sorted by y before drawing, so that crags lower in the picture cover those behind them. The
  // mirroring is drawn after the sort, so its random numbers follow the sorted order.
  const crags = WOODS.flatMap(([x, y, wide, deep]) =>
    Array.from({ length: 46 }, () => {
      // The square root spreads the crags evenly over the ellipse. A quarter of them fall within
      // half the radius, which is a quarter of the area; without the root they would crowd the
      // centre.
      const [angle, reach] = [random() * 2 * Math.PI, Math.sqrt(random())];
      return {
        x: x + Math.cos(angle) * reach * wide,
        y: y + 14 + Math.sin(angle) * reach * deep,
        size: 0.5 + random() ** 2 * 1.2,
      };
    }),
  )
    .sort((a, b) => a.y - b.y)
    .map(
      ({ x, y, size }) =>
        `<path d="M-18 8Q-12-4-10-16T-2-30 7-19 12-8 18 8" transform="translate(${x} ${y}) scale(${random() < 0.5 ? size : -size} ${size})" fill="url(#crag)" stroke="url(#ridge)" stroke-width=".7"/>`,
    );
  const bases = (['blue', 'red'] as const).map((team) => {
    // The base stands at the start of the middle route even on a map that shows no middle lane.
    const { x, y } = getLanePath('mid', team).origin;
    return `<g transform="translate(${x} ${y})"><ellipse rx="150" ry="90" fill="url(#${team})"/><ellipse rx="66" ry="32" fill="${rock}" fill-opacity=".6" stroke="#e6c377" stroke-width="2"/><g transform="translate(0 6) scale(.72)">${pavilion(timberAt(MOODS.night, 0), 80, 2)}</g></g>`;
  });
  // Painted from the bottom up. Layer 0 lies 154 lower at a scale of 0.888 and an opacity of 0.1;
  // layer 13 lies 11 lower at 0.992. Scaling pulls towards the left edge, and the shift of 5.8 per
  // layer undoes that at x = 725 (725 x 0.008 = 5.8), so the island tapers evenly.
  const cliffs = times(
    14,
    (layer) =>
      `<path d="${SHORE}" transform="translate(${(14 - layer) * 5.8} ${(14 - layer) * 11}) scale(${1 - (14 - layer) * 0.008})" fill="${mix(rock, summit, layer % 2 ? 0.2 : 0.1)}" opacity="${0.1 + layer * 0.065}"/>`,
  );
  // The patches are strewn over a rectangle that reaches beyond the island; the clip path cuts
  // them at the shore.
  const moss = times(
    700,
    () =>
      `<ellipse cx="${210 + random() * 1050}" cy="${80 + random() * 600}" rx="${4 + random() * 26}" ry="${2 + random() * 8}" fill="${random() < 0.5 ? rock : '#3fa58c'}" opacity=".09"/>`,
  );
  // The position in TOWERS decides the colour: indexes 0 and 1 glow blue, the rest red. Reordering
  // a lane's turrets changes their team.
  const towers = lanes.flatMap((lane) =>
    TOWERS[lane].map(
      ([x, y], index) =>
        `<g transform="translate(${x} ${y})"><ellipse rx="34" ry="20" fill="url(#${index < 2 ? 'blue' : 'red'})"/><g transform="scale(.3)">${pavilion(timberAt(MOODS.night, 0), 44, 3)}</g></g>`,
    ),
  );
  const clouds = times(
    14,
    () =>
      `<ellipse cx="${260 + random() * 900}" cy="${690 + random() * 40}" rx="${110 + random() * 90}" ry="${14 + random() * 22}" fill="url(#mist)" opacity=".5"/>`,
  );
  // The "weathered" filter displaces the cliffs, ground and river only. Roads and buildings stay
  // outside its group, because displaced roads would no longer match the picker's routes.
  return svg(
    LANE_PICKER_SIZE.width,
    LANE_PICKER_SIZE.height,
    `
    ${softLight('mist', mist)}${softLight('lamp', '#ffa94d')}${softLight('blue', '#46aaf0')}${softLight('red', '#e0503c')}
    <radialGradient id="land">${stops([0, mix(summit, rock, 0.3)], [1, mix(summit, rock, 0.68)])}</radialGradient>
    <linearGradient id="crag" x2="0" y2="1">${stops([0, '#35a08c'], [0.55, mix(summit, rock, 0.6)], [1, mix(summit, rock, 0.7), 0.2])}</linearGradient>
    <linearGradient id="ridge" x2="0" y2="1">${stops([0, '#e6c377', 0.7], [0.7, '#e6c377', 0])}</linearGradient>
    <filter id="weathered"><feTurbulence baseFrequency=".018 .03" numOctaves="3" type="fractalNoise"/><feDisplacementMap in="SourceGraphic" scale="30" xChannelSelector="R" yChannelSelector="G"/></filter>
    <clipPath id="shore"><path d="${SHORE}"/></clipPath>
    <g filter="url(#weathered)">${cliffs}<path d="${SHORE}" fill="url(#land)" stroke="#e6c377" stroke-opacity=".6" stroke-width="2"/>
    <g fill="none" stroke-linecap="round" clip-path="url(#shore)">
      ${moss}${times(4, (band) => `<path d="${RIVER}" stroke="#58c4e0" stroke-width="${62 - band * 16}" opacity=".13"/>`)}
    </g></g>
    <g fill="none"><path d="${roads}" stroke="${rock}" stroke-width="28" opacity=".5"/><path d="${roads}" stroke="#a39d7c" stroke-width="19" stroke-dasharray="11 2" opacity=".5"/></g>
    ${towers.join('')}${crags.join('')}${bases.join('')}${clouds}`,
  );
}
