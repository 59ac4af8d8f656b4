/* The cards of the trials: one for each chapter and one for each stage. */
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition, StageEnemyKind } from '#adventure/stage/catalog/stage-records';
import { figureOf } from '#adventure/world-scene/actors/beast-looks';
import type { Shot } from '../studio/cutouts';
import { mix } from '../svg';
import { looming } from './group-pictures';
import { heroShot } from './hero-pictures';
import { drifting, mistBank, rays } from './power-effects';
import { country, distant, moodOf, terrace } from './scenery';
import type { Figure, Tableau } from './tableau';

/** The hero, small and seen from behind, in front of the boss of each chapter. */
const CHAPTERS = {
  ch1_wuxing: ['#5aa070', '#e8ffb0', 'petals', 'beast_colossus spirit shade'],
  ch2_heifeng: ['#8a7850', '#ffd98a', 'leaves', 'beast_south gate golem shade'],
  ch3_baigu: ['#6a78a8', '#d8f0ff', 'shards', 'beast_crimson blade shade'],
  ch4_huoyan: ['#d8481c', '#ffb050', 'embers', 'beast_tushita fire sprite shade'],
  ch5_shituo: ['#3a70b8', '#ffe08a', 'sparks', 'beast_golden peng shade'],
  ch6_qiongsha: ['#7a38b0', '#f0a0ff', 'stars', 'boss_baron'],
} as const;

/** The stages of a chapter take place at successive hours from dawn to midnight. */
const HOURS = ['#ffc9a0', '#9fe0c0', '#ff8a5a', '#7aa8ff', '#e0c070', '#6a4ad0'];

export function stageCards(): Tableau[] {
  return [...Object.entries(CHAPTERS).map(chapterCard), ...campaignStages.map(stageCard)];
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

// ---------------------------------------------------------------- stages

type Who = StageEnemyKind | 'hero' | 'cauldron';

/**
 * A figure, its distance to the right of the middle, and how near it stands: 1 is the front row. Listed from
 * far to near.
 */
type Place = readonly [who: Who, aside: number, nearness: number];

// biome-ignore format: a table
const SCENES = {
  pack: [['archer', -470, 0.6], ['archer', 500, 0.62], ['imp', -270, 0.8], ['imp', 340, 0.82], ['imp', 20, 1.1]],
  ambush: [['imp', -360, 0.66], ['imp', 130, 0.62], ['archer', 430, 0.84], ['archer', -100, 1.15]],
  siege: [['imp', -520, 0.6], ['imp', 540, 0.6], ['elite', 0, 0.8], ['guardian', -370, 1], ['guardian', 390, 1.02]],
  survive: [['elite', 250, 0.66], ['imp', -250, 0.66], ['archer', 520, 0.8], ['guardian', -520, 0.95], ['hero', 0, 1.1]],
  escort: [['imp', -560, 0.68], ['imp', 600, 0.7], ['cauldron', 60, 0.9], ['archer', 520, 0.95], ['hero', -330, 1.12]],
  elite: [['guardian', -530, 0.66], ['guardian', 550, 0.66], ['boss', 0, 1]],
  boss: [['boss', 130, 1.2], ['hero', -480, 0.95]],
} satisfies Record<string, readonly Place[]>;

const STATURES: Record<Who, number> = {
  imp: 430,
  archer: 480,
  guardian: 470,
  elite: 640,
  boss: 720,
  hero: 540,
  cauldron: 520,
};

function sceneOf({ chapter, index, objective, isBossStage }: StageDefinition): readonly Place[] {
  if (isBossStage) return index === 6 ? SCENES.boss : SCENES.elite;
  if (objective === 'survive' || objective === 'escort') return SCENES[objective];
  const earlier = campaignStages.filter(
    (other) => other.chapter === chapter && other.index < index && other.objective === objective,
  );
  return [SCENES.pack, SCENES.ambush, SCENES.siege][earlier.length]!;
}

function stageCard(stage: StageDefinition, seed: number): Tableau {
  const { id, chapter, index, waves } = stage;
  const [air, light, drift] = Object.values(CHAPTERS)[chapter - 1]!;
  const hour = mix(air, HOURS[index - 1]!, 0.2);
  const focus = { x: 960 + 150 * Math.sin(2.4 * seed), y: 330, colour: mix(light, HOURS[index - 1]!, 0.35) };
  const enemies = waves.flatMap((wave) => wave.enemies);
  const shotOf = (who: Who, aside: number): Shot => {
    const turn = aside === 0 ? 12 : -Math.sign(aside) * 28;
    if (who === 'hero') return { ...heroShot('wukong_jade'), clip: 'idle', turn: 150, rim: focus.colour };
    const enemy = enemies.find(({ kind }) => kind === who);
    const model = enemy ? figureOf(enemy) : 'fountain_shrine';
    return { model, turn, rim: focus.colour, frontLight: 0.22, pixels: 1024 };
  };
  return {
    path: `ui/adventure/stages/${id}.webp`,
    width: 640,
    window: [240, 0, 1440, 1080],
    layers: [
      country(moodOf(hour), {
        seed: 200 + seed,
        moon: { ...focus, radius: 150 + 30 * (seed % 5) },
        settled: 0.1 + 0.15 * (index % 4),
        breadth: 1 + 0.3 * (index % 3),
      }),
      rays({ ...focus, radius: 1000 }),
      distant(terrace(moodOf(hour), 690)),
      ...sceneOf(stage).map(
        ([who, aside, nearness]): Figure => ({
          shot: shotOf(who, aside),
          anchor: 'feet',
          x: 960 + aside,
          y: 470 + 420 * nearness,
          stature: STATURES[who] * nearness,
          haze: Math.max(0, 1 - nearness) * 0.5,
        }),
      ),
      mistBank(1000, seed + 5),
      drifting(drift, { ...focus, radius: 240 }),
    ],
  };
}
