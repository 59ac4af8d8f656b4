import type { FeedNews } from '#app/caster/calls/kill-reactions';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { CASTER_PERSONAS } from '#app/caster/desk/personas';
import { hpPercent } from '#app/caster/facts/hero-facts';
import { describeRecord, describeStanding, multiKillWord } from '#app/caster/facts/wording';
import { drawFrom } from '#app/caster/lines/bank';
import { KILL_LINES } from '#app/caster/lines/kill-lines';
import { praiseOf } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import { getHeroCasterFlavor } from '#catalog/heroes/hero-commentary';
import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';

type Follow = Pick<CasterLineDraft, 'casterId' | 'emotion' | 'buildText'>;

const STRUCTURE_TOPIC_SEC = 70;
const STREAK = 3;
const MIRACLE_HP_PCT = 28;
const JINX_SEC = 60;

export function followOf(desk: CasterDirector, moment: Moment, news: FeedNews): Follow {
  const { kind, entry, calloutReply } = news;
  if (kind === 'tower') {
    return { casterId: 'moyuan', emotion: 'calm', buildText: (now) => structureFollow(desk, now, news) };
  }
  if (kind !== 'kill') {
    const isCheered = !news.tradeDetail && isSoulPoint(moment, news);
    const buildText = (now: Moment) => epicFollow(desk, now, news);
    return isCheered
      ? { casterId: 'lingxi', emotion: 'tension', buildText }
      : { casterId: 'moyuan', emotion: 'calm', buildText };
  }
  const buildText = (now: Moment) => killFollow(desk, now, news);
  if (entry.multiKill >= 3) return { casterId: 'moyuan', emotion: 'poetic', buildText };
  const reply = calloutReply ?? jinxReply(desk, news);
  return {
    casterId: reply?.casterId ?? 'lingxi',
    emotion: 'hype',
    buildText: reply ? () => reply.text : buildText,
  };
}

function structureFollow(
  { state: { discourse } }: CasterDirector,
  now: Moment,
  news: FeedNews,
): string | undefined {
  const { entry, tradeDetail, team, enemyTeam } = news;
  if (tradeDetail) {
    const context = { tradeDetail, goldPhrase: describeStanding(now) };
    return discourse.pickLine('res_trade', KILL_LINES.resourceTradeAnalyst, context, entry.id);
  }
  if (!discourse.takeTopic('structure_update', now.nowSec, STRUCTURE_TOPIC_SEC)) return undefined;
  if (news.isInhibitor) return `水晶一破，${enemyTeam}接下来得分人去清超级兵了。`;
  const towers = `${now.hud.blueTowers}比${now.hud.redTowers}`;
  return discourse.pickLine(
    'tower_analysis',
    KILL_LINES.towerAnalysis,
    { towers, team, enemyTeam },
    entry.id,
  );
}

function epicFollow(
  { state: { discourse }, style }: CasterDirector,
  now: Moment,
  news: FeedNews,
): string | undefined {
  const { entry, tradeDetail, team, enemyTeam, victimName: epicName } = news;
  const { blueKills, redKills, blueTowers, redTowers } = now.hud;
  if (!team) return undefined;
  const goldPhrase = describeStanding(now);
  if (tradeDetail) {
    return discourse.pickLine(
      'res_trade_ep',
      KILL_LINES.resourceTradeAnalyst,
      { tradeDetail, goldPhrase },
      entry.id,
    );
  }
  if (isSoulPoint(now, news)) {
    const context = { team, enemyTeam, goldPhrase, dragonCount: dragonsOf(now, news) };
    return discourse.pickLine('soul_point', KILL_LINES.epicSoulPointFemale, context, entry.id);
  }
  const scoreFrag = `${blueKills}比${redKills}`;
  const standing = `${goldPhrase}，人头${scoreFrag}，推塔${blueTowers}比${redTowers}。`;
  if (entry.isSteal && style !== 'tactical') {
    return `${discourse.pickClimaxVerse('epic_steal', entry.id)}！${team}在对手眼皮底下抢走${epicName}，${standing}`;
  }
  const isCrown = news.kind === 'baron' || epicName.includes('远古');
  if (entry.epicContested && isCrown && style !== 'tactical') {
    return `${discourse.pickClimaxVerse('coronation', entry.id)}！${team}顶住争夺拿稳${epicName}，${standing}`;
  }
  return discourse.pickLine(
    'epic_follow',
    KILL_LINES.epicAnalystFollow,
    { team, epicName, goldPhrase, scoreFrag },
    entry.id,
  );
}

function dragonsOf({ hud }: Moment, { entry }: FeedNews): number {
  return entry.killerTeam === 'blue' ? hud.blueDragons : hud.redDragons;
}

/** The pioneer and the elder dragon come as dragons too, but bring no soul nearer. */
function isSoulPoint(now: Moment, news: FeedNews): boolean {
  const isOneShort = dragonsOf(now, news) === JUNGLE_CONFIG.dragons.soulAt - 1;
  return isOneShort && news.victimName.includes('灵龙') && !now.hud.spectateAnalytics?.dragonSoulTeam;
}

function killFollow(desk: CasterDirector, now: Moment, news: FeedNews): string | undefined {
  const { discourse } = desk.state;
  const { entry, team, victimName: victim } = news;
  const killer = now.hero(entry.killerEntityId);
  if (!killer || (killer.alive && !killer.visible)) return undefined;
  const hero = now.nameOf(killer);
  const record = describeRecord(killer);
  const goldPhrase = describeStanding(now);
  if (entry.multiKill >= 3) {
    const multiLabel = multiKillWord(entry.multiKill);
    if (desk.style === 'tactical')
      return `这波${multiLabel}输出和收割都拉满了，${hero}${record}，${goldPhrase}，对面阵型已经散了。`;
    const extra = discourse.pickClimaxVerse('solo_carry', entry.id);
    const scoreFrag = `${now.hud.blueKills}比${now.hud.redKills}`;
    const context = { hero, multiLabel, kdaFrag: record, goldPhrase, extra, team, scoreFrag };
    return discourse.pickLine('mk_poetic', KILL_LINES.multiKillPoeticAnalyst, context, entry.id);
  }
  const pairLine = discourse.consumePairFlavor(killer.heroId, entry.victimHeroId);
  if (pairLine) return `哈哈，${pairLine}打完${hero}${record}，${goldPhrase}。`;
  if (entry.isFirstBlood) {
    const hpPct = killer.alive ? hpPercent(killer) : undefined;
    const context = { hero, victim, team, hpPct, kdaFrag: `${killer.level}级拿到${record}` };
    return discourse.pickLine('fb_female', KILL_LINES.firstBloodFemale, context, entry.id);
  }
  const extra = streakClause(desk, now, { ...news, killer });
  if (!extra && news.tradeLine) return news.tradeLine;
  const context = {
    detail: hero + stateOf(killer),
    kdaFrag: `${killer.level}级${record}`,
    goldPhrase,
    extra,
  };
  return discourse.pickLine('kill_follow', KILL_LINES.killFollowFemale, context, entry.id);
}

function stateOf(killer: Hero): string {
  const percent = hpPercent(killer);
  if (!killer.alive) return '自己也被换掉了';
  if (killer.channelKind === 'recall') return `带着${percent}%的血见好就收`;
  if (percent >= 100) return '还是满血';
  return percent <= MIRACLE_HP_PCT ? `只剩${percent}%的血居然活了下来` : `还有${percent}%的血`;
}

function streakClause(
  { state }: CasterDirector,
  now: Moment,
  news: FeedNews & { killer: Hero },
): string | undefined {
  const { killer, killerName: heroName, victimName, killStreak = 0, deathStreak = 0, nemesisLine } = news;
  if (!state.kills.hasSeenEveryKill(now.hud)) return undefined;
  const draw = drawFrom(KILL_LINES, state.discourse, news.entry.id);
  if (killStreak >= STREAK && killer.alive) {
    state.activePrediction = praiseOf(now, killer, 'lingxi');
    state.storyline.recordPrediction(`灵汐看好${heroName}`);
    // The hero's own cue tells of its ultimate, so it needs a kill by the ultimate.
    const isItsMoment =
      news.entry.lethalSkillSlot === 3 && state.narrative.consumeMilestone(`carry_${killer.id}`);
    const cue = isItsMoment && getHeroCasterFlavor(killer.heroId)?.carryCue.replace(/！$/, '');
    const streak = draw('killStreak', { hero: heroName, count: killStreak });
    return `${streak}${cue ? `！${cue}` : ''}`;
  }
  if (nemesisLine || deathStreak < STREAK) return nemesisLine ?? undefined;
  return draw('deathStreak', { victim: victimName, count: deathStreak });
}

/** Praise that is followed by a fall does not go unremarked. */
function jinxReply({ state }: CasterDirector, { victim, entry }: FeedNews) {
  const praise = state.activePrediction;
  if (!praise || praise.heroId !== victim?.id) return undefined;
  state.activePrediction = undefined;
  if (entry.timeSec - praise.madeAtSec > JINX_SEC) return undefined;
  const caller = CASTER_PERSONAS[praise.casterId].nameZh;
  const lines = [
    `${caller}刚夸完${praise.heroName}，这口奶也太准了。`,
    `${praise.heroName}不经夸啊，${caller}你下回悠着点。`,
  ];
  const casterId = praise.casterId === 'moyuan' ? ('lingxi' as const) : ('moyuan' as const);
  return { casterId, text: state.discourse.pick('jinx', lines, entry.id) };
}
