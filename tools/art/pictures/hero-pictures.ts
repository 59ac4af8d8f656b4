import type { Shot } from '../studio/cutouts';
import { mix } from '../svg';
import { type Drift, drifting, mistBank, rays, seal, streamers } from './qi';
import { country, distant, moodOf } from './scenery';
import { CANVAS, type Tableau } from './tableau';

type Sitting = readonly [clip: string, share: number, turn: number, light: string, air: string, drift: Drift];

/** How each hero poses, the colour of its power and of the night about it. */
const SITTINGS = {
  pk_jianxian: ['victory', 0.3, -14, '#ff7a45', '#c8372d', 'embers'],
  vagner: ['victory', 0.3, -14, '#b79bff', '#5b4bd0', 'sparks'],
  lyra: ['victory', 0.3, -24, '#8bdcfa', '#3f62e0', 'stars'],
  libai: ['victory', 0.3, -24, '#8ff5dc', '#2a9c8c', 'petals'],
  aeria_frost_archer: ['victory', 0.3, 10, '#a8e8ff', '#3a86d0', 'shards'],
  valeria_hex_sheriff: ['victory', 0.3, 14, '#6df1ff', '#c06a48', 'sparks'],
  agis: ['victory', 0.3, -16, '#70e8f3', '#b08a3c', 'shards'],
  orik: ['victory', 0.3, -10, '#ffa63d', '#c4481c', 'embers'],
  kazar: ['victory', 0.3, -14, '#80e7ff', '#3c58a8', 'stars'],
  vespera: ['victory', 0.3, -14, '#f09bff', '#9038b8', 'shards'],
  kazim: ['victory', 0.3, -10, '#ffd98a', '#d09040', 'stars'],
  wukong_jade: ['victory', 0.3, -14, '#ffd05a', '#e0702c', 'petals'],
  lan_zephyr: ['victory', 0.3, -14, '#9af5d8', '#3a94b0', 'leaves'],
} satisfies Record<string, Sitting>;

export type HeroId = keyof typeof SITTINGS;

export function heroShot(hero: HeroId): Shot {
  const [clip, share, turn, rim] = SITTINGS[hero];
  return { model: `hero_${hero}`, clip, share, turn, rim, pixels: 2048 };
}

export function heroPictures(): Tableau[] {
  return (Object.keys(SITTINGS) as HeroId[]).flatMap((hero, seed) => [
    { path: `portraits/${hero}.png`, width: 224, ...portrait(hero, seed) },
    { path: `cards/${hero}.webp`, width: 600, window: [630, 90, 660, 880], layers: poster(hero, seed, 960) },
    { path: `ui/hero_splash_${hero}.jpg`, width: 1440, window: CANVAS, layers: poster(hero, seed, 1200) },
  ]);
}

/** From the knees up, before the moon. */
function poster(hero: HeroId, seed: number, x: number): Tableau['layers'] {
  const [, , , colour, air, drift] = SITTINGS[hero];
  const head = { x, y: 350, colour };
  const [behind, before] = streamers({ x, y: 760, radius: 520, colour }, seed);
  return [
    distant(country(moodOf(air), { seed, moon: { x: x + 130, y: 300, radius: 170 } })),
    rays({ ...head, radius: 1000, colour: mix(air, colour, 0.5) }),
    seal({ ...head, y: 400, radius: 350 }),
    behind,
    { shot: heroShot(hero), anchor: 'head', x, y: head.y, stature: 1040 },
    before,
    mistBank(1020),
    drifting(drift, { ...head, radius: 170 }),
  ];
}

function portrait(hero: HeroId, seed: number): Pick<Tableau, 'window' | 'layers'> {
  const [, , , colour, air] = SITTINGS[hero];
  const head = { x: 960, y: 440, colour };
  const shot: Shot = { ...heroShot(hero), clip: 'idle', turn: 16, isBust: true, pixels: 768 };
  return {
    window: [660, 140, 600, 600],
    layers: [
      distant(country(moodOf(air), { seed, moon: { ...head, radius: 60 } })),
      rays({ ...head, radius: 620, colour: air }),
      { shot, anchor: 'head', ...head, stature: 2300 },
    ],
  };
}
