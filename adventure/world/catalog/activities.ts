/**
 * Defines the open-world activities as fixed data: their texts in Chinese and English, length,
 * colour and base rewards. The array sets the order and is the only source, and the map by id is
 * derived from it, so both hold the same objects. A new activity needs its id in this union and an
 * entry in the array. The compiler rejects an entry with an unknown id, but it doesn't notice an
 * id without an entry.
 */
export type ActivityId =
  'combo_dojo' | 'bullet_hell' | 'treasure_goblin' | 'demon_tide' | 'sky_chest' | 'battle_royale';

/**
 * All fields are read-only because the array and the map share these objects, so a change made
 * through one would show up in the other.
 */
export interface WorldActivity {
  readonly id: ActivityId;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly tagZh: string;
  readonly tagEn: string;
  readonly trainsZh: string;
  readonly trainsEn: string;
  readonly descZh: string;
  readonly descEn: string;
  /**
   * Some descriptions repeat this number in both languages, such as the 35 s of the dojo and the
   * 40 s of the dodge trial. They are plain strings, so they have to be changed together with it.
   * The same goes for the brawl, whose text also names the 24 m and 8 m of its ring.
   */
  readonly durationSec: number;
  readonly accentColor: string;
  /**
   * Ranges from 220 to 300, except for the brawl with 680, which also gives the most experience.
   */
  readonly rewardStonesBase: number;
  readonly rewardExpBase: number;
}

/**
 * Three times as long as the longest activity, which takes 60 s. If the six take turns at this
 * pace, a full round lasts 1080 s, or 18 minutes.
 */
export const ACTIVITY_ROTATION_SEC = 180;

/** In the order in which they are featured. */
export const worldActivities: readonly WorldActivity[] = [
  {
    id: 'combo_dojo',
    nameZh: '穹沙演武桩 · MOBA连招挑战',
    nameEn: 'Celestial Combo Dojo',
    tagZh: '练连招 · 光速QA · R闪',
    tagEn: 'Combos · Fast QA · R-Flash',
    trainsZh: '英雄连招 / 光速QA / 技能闪现',
    trainsEn: 'Hero Combos / Fast QA / Skill-Flash',
    descZh:
      '召唤可击飞/位移的玄铁演武傀儡与移动靶，35秒实时统计总伤、峰值DPS、光速QA与招牌连招完成度，支持娱乐刷新CD！',
    descEn:
      'Summon interactive 3D dummies for 35s live DPS, Fast-QA, and Signature MOBA Combo scoring with instant CD refresh!',
    durationSec: 35,
    accentColor: '#38bdf8',
    rewardStonesBase: 220,
    rewardExpBase: 360,
  },
  {
    id: 'bullet_hell',
    nameZh: '曜岚剑冢 · 走位弹幕试炼',
    nameEn: 'Starfall Dodge Trial',
    tagZh: '练走位 · 极限闪避',
    tagEn: 'Dodging · Perfect i-Frames',
    trainsZh: '走位扭技能 / 极限闪避 / 闪现躲控',
    trainsEn: 'Sidestepping / Perfect Dodge / Flash',
    descZh:
      '40秒高频天劫弹幕：旋转剑气、收缩火环与预判落雷交错袭来！靠走位与极限闪避生存并吃金色灵珠冲高分！',
    descEn:
      '40s intense barrage of rotating beams, shrinking rings & aimed bolts — sidestep, Perfect-Dodge & scoop Golden Spirit Orbs!',
    durationSec: 40,
    accentColor: '#a78bfa',
    rewardStonesBase: 240,
    rewardExpBase: 380,
  },
  {
    id: 'treasure_goblin',
    nameZh: '九霄夺宝 · 幻灵盗宝妖追猎',
    nameEn: 'Golden Treasure Sprite Hunt',
    tagZh: '练追击 · 预判留人',
    tagEn: 'Chasing · Skillshots · CC',
    trainsZh: '位移追击 / 预判技能 / 减速定身留人',
    trainsEn: 'Gap-Closers / Leading Skillshots / CC',
    descZh:
      '鎏金盗宝妖会急停变向甚至闪现逃跑！用硬控与预判技能留住它，每打掉10%血量就会满地喷射3D发光灵石球！',
    descEn:
      'Hunt a juking, blinking Golden Treasure Sprite — land CC & skillshots as it showers 3D pickupable Spirit Stone orbs!',
    durationSec: 35,
    accentColor: '#fbbf24',
    rewardStonesBase: 300,
    rewardExpBase: 400,
  },
  {
    id: 'demon_tide',
    nameZh: '裂隙妖潮 · 百妖无双割草',
    nameEn: 'Rift Demon Tide (Haste +45%)',
    tagZh: '爽快割草 · 疾风+45%急速',
    tagEn: 'Rapid-Fire Haste · AoE Kiting',
    trainsZh: '团战拉扯 / AOE聚怪 / 硬控打断妖王',
    trainsEn: 'Teamfight Kiting / AoE / Interrupts',
    descZh:
      '全场加持「疾风律动（技能急速+45%）」！3波递增妖潮伴随蓄力妖王来袭，体验极致丝滑连招割草与打断破韧快感！',
    descEn:
      'Permanent +45% Ability Haste! Cleave through 3 escalating waves & interrupt the channeling Demon Warlord!',
    durationSec: 45,
    accentColor: '#f43f5e',
    rewardStonesBase: 280,
    rewardExpBase: 450,
  },
  {
    id: 'sky_chest',
    nameZh: '天降仙缘 · 灵脉宝箱抢夺',
    nameEn: 'Skybound Relic Chest Drop',
    tagZh: '探索寻宝 · 御剑竞速',
    tagEn: 'Sword Flight · Treasure Rush',
    trainsZh: '御剑机动 / 地形穿梭 / 极速抢点',
    trainsEn: 'Aerial Mobility / Rapid Objective Rush',
    descZh: '仙域天降带冲天金光的九霄灵脉宝箱！御剑疾驰抢先开启并清理守箱妖灵，爆出大量仙材与高额灵石！',
    descEn:
      'A golden-beamed Skybound Chest drops in the realm — fly there, clear the guardians, and claim jackpot rewards!',
    durationSec: 60,
    accentColor: '#34d399',
    rewardStonesBase: 260,
    rewardExpBase: 350,
  },
  {
    id: 'battle_royale',
    nameZh: '天穹大乱斗 · 缩圈决胜混战',
    nameEn: 'Celestial Battle Royale',
    tagZh: '全英雄乱斗 · 缩圈夺金',
    tagEn: 'Hero Brawl · Shrinking Zone',
    trainsZh: '英雄对拼 / 走位进圈 / 残血反杀',
    trainsEn: 'Hero Duels / Zone Control / Outplays',
    descZh:
      '安全圈 60 秒内由 24m 持续收缩至 8m！多位 MOBA 敌方英雄与同线真人同场激战，圈外承受天劫灼烧，击败英雄斩获丰厚悬赏金币！',
    descEn:
      'Safe ring shrinks from 24m to 8m over 60s! Fight rival MOBA heroes and peers inside the ring for massive bounty gold!',
    durationSec: 60,
    accentColor: '#f97316',
    rewardStonesBase: 680,
    rewardExpBase: 620,
  },
];

/**
 * Keys are plain strings, so ids from outside can be looked up without a cast. An unknown one
 * gives undefined. If two entries had the same id, the later would win here, while the array would
 * still hold both.
 */
export const activitiesById: ReadonlyMap<string, WorldActivity> = new Map(
  worldActivities.map((activity) => [activity.id, activity]),
);

/** The brawl always takes place in the same open area, which exists in every region. */
export const BRAWL_RING = { x: 0, z: 14, startRadius: 24, endRadius: 8 } as const;
