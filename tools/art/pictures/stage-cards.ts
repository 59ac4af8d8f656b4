/*
 * Describes two sets of cards as tableaus: one for each entry of CHAPTERS and one for each stage
 * of the campaign. Both are layered alike, with country and rays at the back, then enemies, mist
 * and drifting particles. Nothing is drawn here; figures are only named as shots, which
 * composeTableau later has taken. Stage cards find their colours by the position of their chapter
 * in CHAPTERS, so the order of its keys matters.
 */
import { type StageChapter, stageChapters } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition, StageEnemySpec } from '#adventure/stage/catalog/stage-records';
import { figureOf } from '#adventure/world-scene/actors/beast-looks';
import { looming } from './group-pictures';
import { heroShot } from './hero-pictures';
import { drifting, mistBank, rays } from './power-effects';
import { country, moodOf } from './scenery';
import type { Figure, Tableau } from './tableau';

/** The hero, small and seen from behind, in front of the boss of each chapter, and last of the daily realm. */
const CHAPTERS = {
  ch1_wuxing: ['#5aa070', '#e8ffb0', 'petals', 'beast_colossus spirit shade'],
  ch2_heifeng: ['#8a7850', '#ffd98a', 'leaves', 'beast_south gate golem shade'],
  ch3_baigu: ['#6a78a8', '#d8f0ff', 'shards', 'beast_crimson blade shade'],
  ch4_huoyan: ['#d8481c', '#ffb050', 'embers', 'beast_tushita fire sprite shade'],
  ch5_shituo: ['#3a70b8', '#ffe08a', 'sparks', 'beast_golden peng shade'],
  ch6_qiongsha: ['#7a38b0', '#f0a0ff', 'stars', 'boss_baron'],
  daily: ['#1f7f92', '#b0f4ff', 'shards', 'drake_water'],
} as const;

export function stageCards(): Tableau[] {
  return [...Object.entries(CHAPTERS).map(chapterCard), ...stageChapters.flatMap(cardsOfStages)];
}

/**
 * The seed is the index that map passes along. For daily it is 6, which gives the country seed 76,
 * 0.75 for settled and a breadth of 1.
 */
function chapterCard(
  [name, [air, light, drift, lord]]: [string, (typeof CHAPTERS)[keyof typeof CHAPTERS]],
  seed: number,
): Tableau {
  const focus = { x: 1200, y: 400, colour: light };
  const shot = looming({ model: lord, turn: -24, pixels: 1024 }, light);
  // A turn beyond 90 degrees shows the back, here towards the boss on the right. With its feet at
  // 1130 the figure is cut off by the lower edge.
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

/** Each stage shows an enemy that no earlier one of its chapter does; if it has a boss, that one. */
function cardsOfStages({ stages }: StageChapter): Tableau[] {
  const shown = new Set<string>();
  return stages.map((stage) => {
    const enemies = stage.waves.flatMap((wave) => wave.enemies);
    // flatMap has made a new list, so the catalogue keeps its order. Reversed, the search begins
    // with the last enemy of the last wave.
    if (stage.isBossStage) enemies.reverse();
    // Compares figures, not enemies, as different enemies can share a model. Every stage needs a
    // figure that is new to its chapter, or find returns undefined and figureOf gets no enemy.
    const enemy = enemies.find((one) => !shown.has(figureOf(one)))!;
    shown.add(figureOf(enemy));
    return stageCard(stage, enemy);
  });
}

function stageCard({ id, chapter, index, objective }: StageDefinition, enemy: StageEnemySpec): Tableau {
  // Chapters count from 1, so chapter 1 takes the first entry.
  const [air, light, drift] = Object.values(CHAPTERS)[chapter - 1]!;
  // As 10 * chapter is a multiple of 5, the moon's place below depends on the index alone: index 3
  // puts it at 700 + 130 * 3 = 1090.
  const seed = 10 * chapter + index;
  const focus = { x: 960, y: 400, colour: light };
  const stand = (
    x: number,
    y: number,
    stature: number,
    turn: number,
    frontLight = 0.5,
    model = figureOf(enemy),
  ): Figure => ({
    shot: { model, turn, rim: light, frontLight, pixels: 768 },
    anchor: 'feet',
    x,
    y,
    stature,
    longestSide: 2.2 * stature,
  });
  // One, two, or three and more enemies. The darker ones at the sides come first so that the
  // bright leader is drawn over them.
  const groups = [
    [stand(960, 900, 760, -20)],
    [stand(700, 800, 540, 30, 0.12), stand(1080, 880, 680, -20)],
    [stand(600, 790, 500, 35, 0.12), stand(1320, 790, 500, -35, 0.12), stand(960, 880, 660, -20)],
  ];
  const siege = [
    stand(540, 800, 560, 40),
    stand(1380, 800, 560, -40),
    stand(960, 900, 560, 0, 0.15, 'fountain_shrine'),
  ];
  return {
    path: `world/arena-cards/${id}.webp`,
    width: 560,
    window: [240, 0, 1440, 1080],
    layers: [
      country(moodOf(air), { seed, moon: { ...focus, x: 700 + 130 * (seed % 5), radius: 230 } }),
      rays({ ...focus, radius: 900 }),
      ...(objective === 'escort' ? siege : groups[Math.min(enemy.count, groups.length) - 1]!),
      mistBank(860),
      drifting(drift, { ...focus, radius: 240 }),
    ],
  };
}
