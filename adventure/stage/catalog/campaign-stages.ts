/*
 * Builds the campaign once, when the module loads, from one template per chapter. The template
 * supplies names, models and objectives, while the numbers follow from chapter and index. These
 * two give a scale, which raises enemy stats, experience and recommended power, and a rank, which
 * sets title prefix, base rewards, time limits and whether a third wave with a leader follows. The
 * result is kept both as chapters with their chests and as one flat list of stages.
 */
import { STAGE_ARENA_RADIUS } from '#adventure/common/arena-geometry';
import { chapterTemplates, type StageChapterTemplate } from '#adventure/stage/catalog/campaign-templates';
import {
  ENEMY_KINDS,
  type StageDefinition,
  type StageEnemySpec,
  type StageObjective,
  type StageWave,
} from '#adventure/stage/catalog/stage-records';

export interface StageChest {
  readonly starsRequired: number;
  readonly rewardSpiritStones: number;
  readonly rewardJade: number;
}

export interface StageChapter
  extends Pick<
    StageChapterTemplate,
    'chapter' | 'titleZh' | 'titleEn' | 'subtitleZh' | 'subtitleEn' | 'arenaTheme' | 'themeColor'
  > {
  readonly chests: readonly StageChest[];
  readonly stages: readonly StageDefinition[];
}

type StageRank = 'common' | 'elite' | 'boss';

/**
 * Also the index of the boss stage, so each template needs this many titles and objectives.
 */
const STAGES_PER_CHAPTER = 6;
/**
 * Added for each stage since the start of the campaign, across chapter borders: c2_s1 has 1 + 6 ×
 * 0.16 = 1.96, and c6_s6 has 1 + 35 × 0.16 = 6.6.
 */
const SCALE_PER_STAGE = 0.16;
/**
 * Stone rewards grow by chapter only. A common stage gives 60 in chapter 1 and 60 × (1 + 5 × 0.35)
 * = 165 in chapter 6.
 */
const STONES_PER_CHAPTER = 0.35;

const COMMON_TERMS = { staminaCost: 6, timeLimitSec: 120, threeStarTimeSec: 62 };
const RANKS = {
  common: { prefixZh: '', prefixEn: '', stones: 60, exp: 150, terms: COMMON_TERMS },
  elite: { prefixZh: '精英 · ', prefixEn: 'Elite · ', stones: 110, exp: 150, terms: COMMON_TERMS },
  boss: {
    prefixZh: '首领 · ',
    prefixEn: 'Boss · ',
    stones: 180,
    exp: 360,
    terms: { staminaCost: 10, timeLimitSec: 180, threeStarTimeSec: 95 },
  },
} as const;

/**
 * Runs during module loading. The functions below are hoisted, but the constants they read must be
 * declared above this line.
 */
export const stageChapters: readonly StageChapter[] = chapterTemplates.map((template) => {
  const { chapter, titleZh, titleEn, subtitleZh, subtitleEn, arenaTheme, themeColor } = template;
  // The stones in chests rise with the chapter, from 160, 300 and 510 in the first, while stars
  // and jade stay the same. The last chest needs 18 stars, which is three for each of the six
  // stages.
  return {
    chapter,
    titleZh,
    titleEn,
    subtitleZh,
    subtitleEn,
    arenaTheme,
    themeColor,
    chests: [
      { starsRequired: 6, rewardSpiritStones: 120 + 40 * chapter, rewardJade: 20 },
      { starsRequired: 12, rewardSpiritStones: 240 + 60 * chapter, rewardJade: 40 },
      { starsRequired: 18, rewardSpiritStones: 420 + 90 * chapter, rewardJade: 60 },
    ],
    stages: Array.from({ length: STAGES_PER_CHAPTER }, (_, place) => buildChapterStage(template, place + 1)),
  };
});

export const campaignStages: readonly StageDefinition[] = stageChapters.flatMap(({ stages }) => stages);

/** The difficulty increases steadily through all chapters. `index` starts at 1. */
export function buildChapterStage(template: StageChapterTemplate, index: number): StageDefinition {
  const { chapter } = template;
  // Counts the stages before this one, so the very first has scale 1 and c1_s3 has 1.32.
  const scale = 1 + ((chapter - 1) * STAGES_PER_CHAPTER + index - 1) * SCALE_PER_STAGE;
  const rank = rankOf(chapter, index);
  const { prefixZh, prefixEn, stones, exp, terms } = RANKS[rank];
  // Templates list their stages from 0, while index starts at 1. The assertion hides a missing
  // objective from the compiler.
  const objective = template.objectives[index - 1]!;
  const rewardSpiritStones = Math.round(stones * (1 + (chapter - 1) * STONES_PER_CHAPTER));
  return {
    id: `c${chapter}_s${index}`,
    chapter,
    index,
    titleZh: `${chapter}-${index} ${prefixZh}${template.stageTitlesZh[index - 1]}`,
    titleEn: `${chapter}-${index} ${prefixEn}${template.stageTitlesEn[index - 1]}`,
    chapterTitleZh: template.titleZh,
    chapterTitleEn: template.titleEn,
    ...briefing(template, objective, rank),
    ...terms,
    arenaTheme: template.arenaTheme,
    themeColor: template.themeColor,
    recommendedPower: Math.round(1000 * scale),
    objective,
    arenaRadius: STAGE_ARENA_RADIUS,
    rewardSpiritStones,
    firstClearBonusStones: 2 * rewardSpiritStones,
    rewardExp: Math.round(exp * scale),
    isBossStage: rank !== 'common',
    waves: buildWaves(template, index, scale),
  };
}

/**
 * The last stage of a chapter is tested first and is always a boss stage. The third is elite, and
 * so is the drake stage, which would otherwise be common.
 */
function rankOf(chapter: number, index: number): StageRank {
  if (index === STAGES_PER_CHAPTER) return 'boss';
  return index === 3 || isDrakeStage(chapter, index) ? 'elite' : 'common';
}

/** Whether this is the second to last stage of the campaign, in which the elder drake is the boss. */
function isDrakeStage(chapter: number, index: number): boolean {
  return chapter === 6 && index === 5;
}

function buildWaves(template: StageChapterTemplate, index: number, scale: number): StageWave[] {
  const { chapter } = template;
  const rank = rankOf(chapter, index);
  const hasDrake = isDrakeStage(chapter, index);
  // Rounds after scaling, so health and attack are whole numbers: 165 and 16 become 218 and 21 at
  // scale 1.32.
  const might = (hp: number, ad: number) => ({ hp: Math.round(hp * scale), ad: Math.round(ad * scale) });
  // The count is 3 to 6. Odd stages get one more until the cap: chapter 4 has 6 in odd and 5 in
  // even stages, but chapter 6 has 6 in all of them.
  const imps: StageEnemySpec = {
    ...ENEMY_KINDS.imp,
    ...might(165, 16),
    name: template.impName,
    nameEn: template.impNameEn,
    modelId: template.impModel,
    modelScale: 1.35,
    count: 3 + Math.min(3, Math.floor(chapter / 2) + (index % 2)),
    speed: 5.5,
  };
  const archers: StageEnemySpec = {
    ...ENEMY_KINDS.archer,
    ...might(130, 20),
    name: template.archerName,
    nameEn: template.archerNameEn,
    modelId: template.archerModel,
    modelScale: 1.35,
    count: 1 + Math.floor((index + 1) / 3),
    speed: 4.8,
  };
  const guardians: StageEnemySpec = {
    ...ENEMY_KINDS.guardian,
    ...might(290, 22),
    name: template.guardName,
    nameEn: template.guardNameEn,
    modelId: template.guardModel,
    modelScale: 1.45,
    count: 2 + Math.floor(chapter / 3),
    speed: 4.6,
  };
  // Present in stages of every rank, and not to be confused with the leader of an elite stage.
  // ENEMY_KINDS.elite already sets the count to 1.
  const elite: StageEnemySpec = {
    ...ENEMY_KINDS.elite,
    ...might(480, 30),
    ...(hasDrake
      ? { name: '元素灾龙', nameEn: 'Calamity Drake', modelId: 'drake_elder', modelScale: 1.55 }
      : { name: '炼气妖将', nameEn: 'Fiend Captain', modelId: 'minion_super_red', modelScale: 1.5 }),
    speed: 5.4,
  };
  const waves = [
    { delaySec: 0, enemies: [imps, archers] },
    { delaySec: 8, enemies: [guardians, elite] },
  ];
  if (rank === 'common') return waves;

  // The boss kind has no range, radius or colour, so these must be supplied here and below. In the
  // drake stage only the model of the leader is replaced; its name is still the one from the
  // template.
  const leader =
    rank === 'boss'
      ? {
          ...might(1580, 48),
          name: template.bossNameZh,
          nameEn: template.bossNameEn,
          modelId: template.bossModel,
          modelScale: template.bossScale,
          range: 4.4,
          radius: 1.8,
        }
      : {
          ...might(940, 36),
          name: template.eliteNameZh,
          nameEn: template.eliteNameEn,
          modelId: hasDrake ? 'drake_elder' : template.eliteModel,
          modelScale: 1.65,
          range: 3.6,
          radius: 1.5,
        };
  // Leaders of elite stages are also of kind "boss" and have isBoss set.
  const boss: StageEnemySpec = { ...ENEMY_KINDS.boss, ...leader, speed: 5.3, color: template.themeColor };
  return [...waves, { delaySec: 15, enemies: [boss] }];
}

function briefing(
  template: StageChapterTemplate,
  objective: StageObjective,
  rank: StageRank,
): Pick<StageDefinition, 'descZh' | 'descEn'> {
  // The objective goes before the rank, so an escort or survive stage that has a leader doesn't
  // name it in its description.
  if (objective === 'escort') {
    return {
      descZh: '守护中央镇灵仙鼎免受妖兽摧毁，清剿全部来犯敌军。',
      descEn: 'Protect the central Spirit Cauldron until all hostile waves fall.',
    };
  }
  if (objective === 'survive') {
    return {
      descZh: '在妖潮围攻下坚持至倒计时结束或全歼妖兽！',
      descEn: 'Survive the demon onslaught or eliminate every wave!',
    };
  }
  // Handles every StageRank, which is why no return is needed after the switch. A new rank needs
  // its own case.
  switch (rank) {
    case 'boss':
      return {
        descZh: `直面章节妖王「${template.bossNameZh}」，躲避红圈并将冲锋引撞石柱破防！`,
        descEn: `Defeat chapter boss ${template.bossNameEn} — dodge telegraphs and bait charges into pillars!`,
      };
    case 'elite':
      return {
        descZh: `精英妖王「${template.eliteNameZh}」镇守此地，躲避地面红圈并利用四角石柱撞柱破防！`,
        descEn: `Defeat elite guardian ${template.eliteNameEn} — dodge telegraphs and stun against pillars!`,
      };
    case 'common':
      return {
        descZh: '运用英雄真实 Q/W/E/R 连招清剿全部波次妖兽，力争三星通关解锁扫荡。',
        descEn:
          'Clear all enemy waves with your hero Q/W/E/R combo to earn 3 stars and unlock instant sweep.',
      };
  }
}
