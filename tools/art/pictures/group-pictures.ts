/* Pictures of several figures: the posters of the modes. */
import type { HeroId } from '#core/heroes/data/hero-data-table';
import type { Shot } from '../studio/cutouts';
import { times } from '../svg';
import { heroShot } from './hero-pictures';
import { type Drift, drifting, lightning, rays, seal, streamers } from './power-effects';
import { country, distant, moodOf, terrace } from './scenery';
import type { Figure, Tableau } from './tableau';

/** A figure, its distance to the right of the middle, and how near it stands: 1 is the front row. */
type Part = readonly [who: HeroId | Shot, aside: number, nearness: number];

/**
 * `air` colours the sky and `light` the sign, the streamers and the drift. `cast` goes from far to
 * near: figures are painted in the order listed and nothing sorts them. Without a `sign` the
 * poster gets rays.
 */
interface Group {
  air: string;
  light: string;
  drift: Drift;
  sign?: keyof typeof SIGNS;
  cast: readonly Part[];
}

/**
 * `seal` and `rift` look up `SIGNS.rays` when called, after the object exists.
 */
const SIGNS = {
  rays: (colour: string) => rays({ x: 960, y: 420, radius: 1100, colour }),
  seal: (colour: string) => SIGNS.rays(colour) + seal({ x: 960, y: 470, radius: 410, colour }),
  // The gap between 690 and 1260 leaves the middle to the figures. The count must match the list
  // of places.
  storm: (colour: string) =>
    times(4, (k) => lightning({ x: [420, 690, 1260, 1510][k]!, y: 720, radius: 300, colour })),
  rift: (colour: string) => SIGNS.rays(colour) + lightning({ x: 960, y: 820, radius: 300, colour }),
};

const BLUE = '#7cc8ff';
const RED = '#ff7a55';

/** In the middle of an attack, facing right or left. */
function striking(hero: HeroId, facing: 1 | -1): Shot {
  // A fighter on the left takes a `facing` of 1, which gives a turn of 55 and a blue rim; an
  // opponent on the right gets -55 and red. That tells the sides apart whatever the hero's own
  // colour.
  return { ...heroShot(hero), clip: 'attack1', share: 0.22, turn: facing * 55, rim: facing > 0 ? BLUE : RED };
}

/**
 * Almost no light from the front leaves a dark figure with a bright edge. A rim already in `shot`
 * is replaced.
 */
export function looming(shot: Omit<Shot, 'rim'>, rim: string): Shot {
  return { ...shot, rim, frontLight: 0.05 };
}

/**
 * Unlike `striking`, this keeps the rim from the hero's own sitting.
 */
function running(hero: HeroId, turn: number): Shot {
  return { ...heroShot(hero), clip: 'run', share: 0.2, turn };
}

// biome-ignore format: a table
const MODES: Record<string, Group> = {
  '10v10': { air: '#d89a48', light: '#ffe0a0', drift: 'embers', cast: [['vagner', -600, 0.62], ['kazim', 590, 0.62], ['agis', -430, 0.72], ['vespera', 430, 0.74], ['kazar', -240, 0.84], ['libai', 250, 0.86], ['wukong_jade', 0, 1]] },
  '5v5': { air: '#2f86c0', light: '#a8e8ff', drift: 'stars', sign: 'seal', cast: [['orik', -590, 0.72], ['kazar', 580, 0.72], ['valeria_hex_sheriff', -270, 0.86], ['aeria_frost_archer', 260, 0.86], [{ ...heroShot('pk_jianxian'), clip: 'victory', turn: 25 }, 0, 1.05]] },
  training: { air: '#2a9c8c', light: '#9af5d8', drift: 'leaves', sign: 'seal', cast: [['lan_zephyr', 0, 1.1]] },
  reward: { air: '#7a48c8', light: '#ffd98a', drift: 'stars', sign: 'seal', cast: [['vagner', -310, 0.82], ['lyra', 310, 0.82], ['vespera', 0, 1.05]] },
  '1v1': { air: '#b04038', light: '#ffd0a0', drift: 'embers', sign: 'rift', cast: [[striking('libai', 1), -260, 1], [striking('pk_jianxian', -1), 260, 1]] },
  '3v3': { air: '#3a9a70', light: '#c8ffb0', drift: 'leaves', cast: [['agis', -320, 0.82], ['kazim', 320, 0.82], ['valeria_hex_sheriff', 0, 1.05]] },
  quick5v5: { air: '#d08048', light: '#ffe0a0', drift: 'petals', cast: [[running('valeria_hex_sheriff', -20), -320, 0.8], [running('libai', 35), 320, 0.8], [running('lan_zephyr', 20), 0, 1.1]] },
  aram: { air: '#2aa8d0', light: '#d4f4ff', drift: 'shards', sign: 'rift', cast: [[striking('kazar', 1), -500, 0.75], [striking('vespera', -1), 500, 0.75], [striking('wukong_jade', 1), -270, 0.98], [striking('lan_zephyr', -1), 270, 0.98]] },
  urf: { air: '#e0702c', light: '#ffd05a', drift: 'sparks', sign: 'storm', cast: [['lyra', -320, 0.8], ['kazar', 330, 0.8], ['vagner', 0, 1.08]] },
  clone: { air: '#c84890', light: '#ffb8e0', drift: 'petals', sign: 'seal', cast: [['wukong_jade', -480, 0.7], ['wukong_jade', 480, 0.7], ['wukong_jade', -260, 0.85], ['wukong_jade', 260, 0.85], ['wukong_jade', 0, 1.05]] },
  doom: { air: '#a02030', light: '#ff6a50', drift: 'embers', sign: 'storm', cast: [[looming(heroShot('kazar'), RED), -400, 0.8], [looming(heroShot('vespera'), RED), 400, 0.8], [{ ...heroShot('agis'), rim: RED, frontLight: 0.25 }, 0, 1.1]] },
  royale: { air: '#5058c8', light: '#c8b8ff', drift: 'sparks', sign: 'storm', cast: [[striking('kazim', 1), -400, 0.68], [striking('lan_zephyr', -1), 400, 0.68], ['libai', 0, 1.05]] },
};

/** Their cards are tall. Only a few large, dense screens show the others wider than 640 pixels. */
const TALL: readonly string[] = ['10v10', '5v5', 'training', 'reward'];

/**
 * `map` passes the index as `seed`, so a mode inserted into the table changes the scenery and
 * streamers of those after it.
 */
export function groupPictures(): Tableau[] {
  return Object.entries(MODES).map(modePoster);
}

/**
 * Screens crop it to any shape, from a tall card to a strip, so the faces are in the middle, a third of the
 * way down.
 */
function modePoster(
  [name, { air, light, drift, sign = 'rays', cast }]: [string, Group],
  seed: number,
): Tableau {
  const mood = moodOf(air);
  const [behind, before] = streamers({ x: 960, y: 800, radius: 640, colour: light }, seed);
  // A nearness of 1 puts the feet at 1040 with a stature of 860; 0.62 gives 812, a stature of 533
  // and a haze of 0.114. The line y = 440 crosses each figure at the same 600/860 of its height,
  // so they seem to stand on one floor. Above 1 the haze would turn negative, hence the clamp.
  const figures = cast.map(
    ([who, aside, nearness]): Figure => ({
      shot: typeof who === 'string' ? heroShot(who) : who,
      anchor: 'feet',
      x: 960 + aside,
      y: 440 + 600 * nearness,
      stature: 860 * nearness,
      haze: Math.max(0, 1 - nearness) * 0.3,
    }),
  );
  // The window is 1440 wide about x = 960, so a figure with an `aside` of 720 would stand right on
  // its edge. The streamers come in two parts, so that they wind around the whole group.
  return {
    path: `ui/modes/mode_${name}.webp`,
    width: TALL.includes(name) ? 960 : 640,
    window: [240, 0, 1440, 1080],
    layers: [
      distant(country(mood, { seed: 40 + seed, moon: { x: 960, y: 330, radius: 190 } })),
      SIGNS[sign](light),
      distant(terrace(mood, 730)),
      behind,
      ...figures,
      before,
      drifting(drift, { x: 960, y: 360, radius: 220, colour: light }),
    ],
  };
}
