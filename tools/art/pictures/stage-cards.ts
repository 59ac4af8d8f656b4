import { looming } from './group-pictures';
import { heroShot } from './hero-pictures';
import { drifting, mistBank, rays } from './power-effects';
import { country, moodOf } from './scenery';
import type { Tableau } from './tableau';

/** The hero, small and seen from behind, in front of the boss of each chapter. */
const CHAPTERS = {
  ch1_wuxing: ['#5aa070', '#e8ffb0', 'petals', 'beast_colossus spirit shade'],
  ch2_heifeng: ['#8a7850', '#ffd98a', 'leaves', 'beast_south gate golem shade'],
  ch3_baigu: ['#6a78a8', '#d8f0ff', 'shards', 'beast_crimson blade shade'],
  ch4_huoyan: ['#d8481c', '#ffb050', 'embers', 'beast_tushita fire sprite shade'],
  ch5_shituo: ['#3a70b8', '#ffe08a', 'sparks', 'beast_golden peng shade'],
  ch6_qiongsha: ['#7a38b0', '#f0a0ff', 'stars', 'boss_baron'],
} as const;

export function stageCards(): Tableau[] {
  return Object.entries(CHAPTERS).map(chapterCard);
}

function chapterCard(
  [name, [air, light, drift, lord]]: [string, (typeof CHAPTERS)[keyof typeof CHAPTERS]],
  seed: number,
): Tableau {
  const focus = { x: 1200, y: 400, colour: light };
  const shot = looming({ model: lord, turn: -24, pixels: 1024 }, light);
  const pilgrim = { ...heroShot('wukong_jade'), clip: 'idle', turn: 115, rim: light };
  return {
    path: `ui/adventure/stage_${name}.webp`,
    width: 960,
    window: [0, 0, 1920, 1080],
    layers: [
      country(moodOf(air), {
        seed: 70 + seed,
        moon: { ...focus, y: 380, radius: 290 },
        settled: 0.15 + seed * 0.1,
        breadth: seed % 2 ? 1.6 : 1,
      }),
      rays({ ...focus, radius: 1100 }),
      { shot, anchor: 'feet', x: focus.x, y: 980, stature: 760 },
      mistBank(850),
      mistBank(900, 5),
      { shot: pilgrim, anchor: 'feet', x: 520, y: 1130, stature: 640 },
      drifting(drift, { ...focus, radius: 240 }),
    ],
  };
}
