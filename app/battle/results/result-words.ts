/*
 * Holds the wording of the results screens as data, together with the paths of the team crests.
 * The results view picks an entry by name, then the touch or desktop pair, and lets the chosen
 * language decide within the pair. Reasons for the end of a match have one pair for both layouts
 * and are looked up by the reason's code.
 */
import type { TextPair } from '#shared/text/text-pair';

/**
 * The touch pair comes first, the desktop pair second, and each pair is Chinese, then English. All
 * four are plain strings, so swapped texts would still compile. Some entries are fragments: share
 * starts with the percent sign because the number is put right before it, as in 30% DMG.
 */
const words = (touch: TextPair, desktop: TextPair) => ({ touch, desktop });

/** Texts that differ between the touch and the desktop layout. */
export const RESULT_WORDS = {
  skip: words(['跳过直接看战绩', 'Skip to Scorecard'], ['直达玉册', 'Chronicle']),
  victory: words(['凯旋大捷', 'VICTORY'], ['天庭大捷 · 凯旋', 'VICTORY']),
  goOn: words(
    ['点击屏幕继续', 'Tap anywhere to continue'],
    ['点击屏幕继续 · 进入道友论功', 'Click anywhere to continue'],
  ),
  /** Without teammates, their honours are passed over. */
  goOnAlone: words(
    ['点击屏幕继续', 'Tap anywhere to continue'],
    ['点击屏幕继续', 'Click anywhere to continue'],
  ),
  teamWon: words(['凯旋风采 · 队友点赞', 'TEAM SHOWCASE'], ['凯旋风采 · 道友论功', 'VICTORY HONORS']),
  teamLost: words(['并肩作战 · 队友点赞', 'TEAM SHOWCASE'], ['并肩作战 · 道友论功', 'TEAMMATE HONORS']),
  toPersonal: words(['查看个人结算', 'Personal Stats'], ['前往个人修为', 'Personal Stats']),
  continue: words(['继续', 'Continue'], ['继续 · 个人修为', 'Continue']),
  likeHint: words(
    ['点赞可提升道友人气与局后评价', 'Send likes to boost teammate popularity'],
    ['为道友点赞可增进人气与局后评价', 'Honoring allies boosts popularity & match commendation'],
  ),
  likeAll: words(
    ['队友都很棒~！', 'Praise All Teammates!'],
    ['道友皆英豪 · 一键全赞', 'Honor All Teammates'],
  ),
  allLiked: words(['已全部点赞！', 'All Praised!'], ['已全员赞誉！', 'All Honored!']),
  like: words(['点赞', 'Like'], ['赞誉道友', 'Honor']),
  liked: words(['已赞', 'Liked'], ['已授赞誉', 'Honored']),
  likePlayer: words(['为道友点赞', 'Like player'], ['赞誉道友', 'Honor player']),
  you: words(['本局英姿', 'YOU'], ['本局英姿', 'YOUR HERO']),
  mvp: words(['MVP', 'MVP'], ['全场最佳 · MVP', 'MVP']),
  svp: words(['SVP', 'SVP'], ['败方核心 · SVP', 'SVP']),
  goldBadge: words(['金牌', 'GOLD'], ['金牌', 'GOLD']),
  cs: words(['补刀', 'CS'], ['补刀', 'CS']),
  share: words(['% 输出', '% DMG'], ['% 输出', '% DMG']),
  blue: words(['蓝方', 'Blue'], ['天庭阵营（蓝方）', 'Celestial Faction']),
  red: words(['红方', 'Red'], ['妖盟阵营（红方）', 'Demon Alliance']),
  figures: words(
    ['输出 · 承伤 · 经济', 'DMG · Taken · Gold'],
    ['对仙输出 · 承受伤害 · 推塔 · 仙币', 'DMG · Taken · Tower · Gold'],
  ),
  heroDamage: words(['伤', 'DMG'], ['输出', 'DMG']),
  damageTaken: words(['承', 'TKN'], ['承伤', 'TKN']),
  buildingDamage: words(['塔', 'TWR'], ['推塔', 'TWR']),
  gold: words(['金', 'GLD'], ['仙币', 'GLD']),
};

/**
 * Derived from the table, so a new entry can be used at once and a misspelt name fails to compile.
 */
export type ResultWord = keyof typeof RESULT_WORDS;

/**
 * The unknown key lets callers look up any reason, also a missing one. For a reason not listed
 * here, the results view shows the reason itself.
 */
export const END_REASONS: ReadonlyMap<unknown, TextPair> = new Map([
  ['surrender', ['提前结算', 'Surrender']],
  ['nexus_destroyed', ['主水晶告破', 'Nexus Destroyed']],
  // A duel also ends if a turret or minions kill the hero.
  ['duel_first_blood', ['一方阵亡', 'Hero Slain']],
  ['duel_first_tower', ['先破一塔', 'First Turret']],
  ['duel_100_cs', ['先补百兵', '100 Minions']],
  ['royale_last_team', ['一方尽殁', 'Last Team Standing']],
  ['replay_end', ['回放播放完毕', 'Replay Finished']],
]);

export const DESKTOP_ART = '/assets/ui/pc-xianxia';
/**
 * Keyed by the same blue and red that the rows carry as their team.
 */
export const TEAM_CRESTS = {
  blue: `${DESKTOP_ART}/crest_celestial_jade.webp`,
  red: `${DESKTOP_ART}/crest_demon_cinnabar.webp`,
};
