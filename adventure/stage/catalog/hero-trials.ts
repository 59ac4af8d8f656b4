/*
 * Builds one trial for each hero, when the module loads. Three heroes are described by hand and
 * the others are derived from HERO_TEMPLATES, all in the same TrialSource form. Each source then
 * becomes a complete stage with fixed terms and two waves: the same puppets for everyone, followed
 * by a shade with the hero's own model.
 */
import { STAGE_ARENA_RADIUS } from '#adventure/common/arena-geometry';
import {
  arenaThemeAt,
  ENEMY_KINDS,
  type StageDefinition,
  type StageEnemySpec,
} from '#adventure/stage/catalog/stage-records';
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';

interface TrialSubject {
  readonly heroId: string;
  readonly heroNameZh: string;
  readonly heroNameEn: string;
  readonly focusZh: string;
  readonly focusEn: string;
  readonly standardPoolEligible: boolean;
}

/** A stage for practising a hero's combo. Costs no stamina. */
export interface HeroTrial extends TrialSubject {
  readonly trialTitleZh: string;
  readonly trialTitleEn: string;
  readonly stage: StageDefinition;
}

/**
 * The boss name is only needed to build the stage and is not part of the finished trial.
 */
interface TrialSource extends TrialSubject {
  readonly bossName: string;
}

const TRIAL_COLOR = '#fde047';

/**
 * The position in this list sets the index and arena theme of a trial, so inserting an entry in
 * the middle changes those of all later ones. The id depends on heroId alone, which must therefore
 * be unique.
 */
const SOURCES: readonly TrialSource[] = [
  {
    heroId: 'pk_jianxian',
    heroNameZh: '玄霄',
    heroNameEn: 'Xuanxiao',
    focusZh: '普攻接 Q 破风重剑重置 + E 旋风剑轮跟进换向靶 + 多目标选敌 R 天穹断剑真伤斩杀撤离',
    focusEn: 'AA -> Q Reset + E Spin Chase + Multi-Target R True Execute & Retreat',
    bossName: '断江剑宗试炼影',
    standardPoolEligible: true,
  },
  {
    heroId: 'vagner',
    heroNameZh: '瓦格纳',
    heroNameEn: 'Vagner',
    focusZh: 'Q 烈焰点燃持续灼烧 + W 护盾加速进场 + E 烈焰界域封走位 + R 位置互换拉敌入火',
    focusEn: 'Q Flame Ignite + W Shield Haste + E Flame Domain + R Position Swap',
    bossName: '奥术重铸者试炼影',
    standardPoolEligible: false,
  },
  {
    heroId: 'lyra',
    heroNameZh: '莱拉',
    heroNameEn: 'Lyra',
    focusZh: 'Q 织梦星梭弹射消耗 + W 星佑之绫护盾反制 + E 织网束缚定身 + R 命运交织群体护盾定身',
    focusEn: 'Q Star Shuttle Bounce + W Astral Shield + E Star Web Root + R Fate Weave',
    bossName: '织星者试炼影',
    standardPoolEligible: false,
  },
  ...HERO_TEMPLATES.map(sourceOfTemplate),
];

/**
 * All trials share this array, so it must not be changed for a single one.
 */
const PUPPETS: readonly StageEnemySpec[] = [
  {
    ...ENEMY_KINDS.imp,
    name: '演武木偶兵',
    nameEn: 'Wooden Soldier',
    modelId: 'minion_melee_red',
    modelScale: 1.35,
    count: 3,
    hp: 220,
    ad: 16,
    speed: 5.2,
  },
  {
    ...ENEMY_KINDS.archer,
    name: '演武箭偶',
    nameEn: 'Wooden Archer',
    modelId: 'minion_ranged_red',
    modelScale: 1.35,
    count: 2,
    hp: 165,
    ad: 20,
    speed: 4.8,
  },
];

/**
 * The part of the boss that is equal in all trials. Name and model are added for each hero, and
 * nothing is scaled by position.
 */
const MASTER = {
  ...ENEMY_KINDS.boss,
  modelScale: 1.65,
  hp: 1650,
  ad: 38,
  speed: 5.4,
  range: 3.8,
  radius: 1.55,
  color: TRIAL_COLOR,
};

/**
 * Taking bossName out here keeps it from being spread into the trial with the rest of the subject.
 */
export const heroTrials: readonly HeroTrial[] = SOURCES.map(({ bossName, ...subject }, position) => {
  const { heroId, heroNameZh, heroNameEn, focusZh, focusEn } = subject;
  // Used for both the trial and its stage, whereas their Chinese titles differ.
  const titleEn = `${heroNameEn} · Mastery Trial`;
  return {
    ...subject,
    trialTitleZh: `${heroNameZh} · 悟道宗师试炼`,
    trialTitleEn: titleEn,
    stage: {
      id: `trial_${heroId}`,
      chapter: 0,
      index: position + 1,
      titleZh: `${heroNameZh} · 宗师试炼`,
      titleEn,
      chapterTitleZh: '英雄宗师试炼',
      chapterTitleEn: 'Hero Mastery Trials',
      descZh: `零体力消耗技巧考核：${focusZh}`,
      descEn: `Zero-stamina mastery challenge: ${focusEn}`,
      arenaTheme: arenaThemeAt(position),
      staminaCost: 0,
      recommendedPower: 1500,
      objective: 'defeat_boss',
      timeLimitSec: 120,
      threeStarTimeSec: 55,
      arenaRadius: STAGE_ARENA_RADIUS,
      themeColor: TRIAL_COLOR,
      rewardSpiritStones: 200,
      firstClearBonusStones: 200,
      rewardExp: 500,
      isBossStage: true,
      isHeroTrial: true,
      requiredHeroId: heroId,
      waves: [
        { delaySec: 0, enemies: PUPPETS },
        {
          delaySec: 7,
          enemies: [
            { ...MASTER, name: bossName, nameEn: `${heroNameEn}'s Shade`, modelId: `hero_${heroId}` },
          ],
        },
      ],
    },
  };
});

/**
 * Called while SOURCES is being created, which works because function declarations are hoisted.
 * English texts fall back to the Chinese ones if the template has none.
 */
function sourceOfTemplate(hero: HeroTemplate): TrialSource {
  // Lists the skills in the order W, E, Q, R, whichever hero it is.
  const focus = ({ Q, W, E, R }: HeroTemplate['skillNamesZh']) => `W ${W} + E ${E} + Q ${Q} + R ${R}`;
  return {
    heroId: hero.id,
    heroNameZh: hero.nameZh,
    heroNameEn: hero.nameEn ?? hero.nameZh,
    focusZh: focus(hero.skillNamesZh),
    focusEn: focus(hero.skillNamesEn ?? hero.skillNamesZh),
    bossName: `${hero.titleZh}试炼影`,
    standardPoolEligible: false,
  };
}
