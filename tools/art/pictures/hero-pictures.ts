/*
 * Turns one table of poses and colours into a portrait, a card and a splash for each hero. The
 * table also feeds `heroShot`, from which the mode posters and backdrops start before they
 * override parts of it, so a new pose here shows there too. Card and splash share the layers of
 * `poster` and differ in where the hero stands and which window is cut out.
 */
import type { HeroId } from '#core/heroes/data/hero-data-table';
import type { Shot } from '../studio/cutouts';
import { mix, times } from '../svg';
import { type Drift, drifting, lightning, mistBank, rays, seal, streamers } from './power-effects';
import { country, distant, moodOf } from './scenery';
import { CANVAS, type Tableau } from './tableau';

type Sitting = readonly [clip: string, share: number, turn: number, light: string, air: string, drift: Drift];

/** The pose of each hero, and the colours of its power and of the sky around it. */
const SITTINGS: Readonly<Record<HeroId, Sitting>> = {
  pk_jianxian: ['idle', 0.3, 34, '#ff7a45', '#c8372d', 'embers'],
  vagner: ['cast_q', 0.27, 28, '#b79bff', '#c8602c', 'sparks'],
  lyra: ['victory', 0.3, 8, '#8bdcfa', '#3f62e0', 'stars'],
  libai: ['attack1', 0.27, 22, '#8ff5dc', '#2a9c8c', 'petals'],
  aeria_frost_archer: ['idle', 0.3, 28, '#a8e8ff', '#3a86d0', 'shards'],
  valeria_hex_sheriff: ['idle', 0.3, 18, '#6df1ff', '#a84858', 'sparks'],
  agis: ['idle', 0.3, 16, '#70e8f3', '#c06a2c', 'shards'],
  orik: ['idle', 0.3, 22, '#ffa63d', '#4a5a8c', 'embers'],
  kazar: ['cast_q', 0.27, 8, '#80e7ff', '#3c58a8', 'stars'],
  vespera: ['idle', 0.3, 4, '#f09bff', '#9038b8', 'shards'],
  kazim: ['cast_w', 0.27, 36, '#ffd98a', '#c8782c', 'stars'],
  wukong_jade: ['victory', 0.3, 12, '#ffd05a', '#2c8c94', 'petals'],
  lan_zephyr: ['victory', 0.3, 18, '#9af5d8', '#3a94b0', 'leaves'],
};

export function heroShot(hero: HeroId): Shot {
  const [clip, share, turn, rim] = SITTINGS[hero];
  return { model: `hero_${hero}`, clip, share, turn, rim, pixels: 2048 };
}

/**
 * `seed` is the row's place in the table, so a hero inserted midway changes the look of those
 * after it. The card's window is centred on 960, where its hero stands; the splash moves the hero
 * to 1200 and leaves the left free.
 */
export function heroPictures(): Tableau[] {
  return (Object.keys(SITTINGS) as HeroId[]).flatMap((hero, seed) => [
    { path: `portraits/${hero}.png`, width: 224, ...portrait(hero) },
    { path: `cards/${hero}.webp`, width: 600, window: [630, 90, 660, 880], layers: poster(hero, seed, 960) },
    { path: `ui/hero_splash_${hero}.jpg`, width: 1440, window: CANVAS, layers: poster(hero, seed, 1200) },
  ]);
}

/** The hero from the knees up, in front of the moon. */
function poster(hero: HeroId, seed: number, x: number): Tableau['layers'] {
  const [, , , colour, air, drift] = SITTINGS[hero];
  const head = { x, y: 350, colour };
  const [behind, before] = streamers({ x, y: 760, radius: 520, colour }, seed);
  const bolts = times(2, (side) => lightning({ x: x + (side ? 250 : -230), y: 900, radius: 300, colour }));
  // Drifts not listed here, such as embers, get an empty layer instead.
  const sign: Partial<Record<Drift, string>> = {
    sparks: bolts,
    stars: seal({ ...head, y: 400, radius: 350 }),
    shards: seal({ ...head, radius: 290 }),
  };
  // Odd seeds put the moon on the right and lean the figure by 5, even ones the reverse. From a
  // head at 350 a stature of 960 reaches well below the canvas, which cuts off the feet.
  return [
    distant(
      country(moodOf(air), {
        seed,
        moon: { x: x + (seed % 2 ? 90 : -90), y: 330, radius: 215 },
        settled: 0.5,
      }),
    ),
    rays({ ...head, radius: 1000, colour: mix(air, colour, 0.5) }),
    sign[drift] ?? '',
    behind,
    { shot: heroShot(hero), anchor: 'head', x, y: head.y, stature: 960, lean: seed % 2 ? 5 : -5 },
    before,
    mistBank(1020),
    drifting(drift, { ...head, radius: 170 }),
  ];
}

/**
 * 768 pixels are enough for a file 224 wide.
 */
function portrait(hero: HeroId): Pick<Tableau, 'window' | 'layers'> {
  return bustBefore(SITTINGS[hero][4], { ...heroShot(hero), pixels: 768 });
}

/** Head and shoulders in front of light in the given colour. */
export function bustBefore(air: string, shot: Shot): Pick<Tableau, 'window' | 'layers'> {
  // The window starts at 660 and 140, so the head lies at 300, 300, its exact middle. Clip and
  // turn are fixed below: a bust ignores those of the shot but keeps its `share`.
  const head = { x: 960, y: 440, colour: shot.rim };
  return {
    window: [660, 140, 600, 600],
    layers: [
      rays({ ...head, radius: 1200, colour: air }),
      seal({ ...head, radius: 290 }),
      { shot: { ...shot, clip: 'idle', turn: 16, isBust: true }, anchor: 'head', ...head, stature: 2050 },
    ],
  };
}
