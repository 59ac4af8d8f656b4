/*
 * Chooses who speaks after the first line about a feed entry, in which mood, and how that second
 * line gets its text. The caster and emotion are fixed when the entry is handled, while the text
 * usually comes from a closure that reads a later moment, so scores and hero states are those of
 * the time of speaking. Towers, epic monsters and kills have separate builders, which try their
 * special cases in order and may return undefined for no line. Praise given in a kill line is
 * stored in the desk's state only through whenSaid, and a later death of that hero can then be
 * answered with a jinx line.
 */
import type { FeedNews } from '#app/caster/calls/kill-reactions';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { CASTER_PERSONAS } from '#app/caster/desk/personas';
import { hpPercent } from '#app/caster/facts/hero-facts';
import { describeRecord, describeStanding, multiKillWord, signatureOf } from '#app/caster/facts/wording';
import { praiseOf } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import { drawFrom } from '#app/caster/script/bank';
import type { CasterScript } from '#app/caster/script/script';
import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

type Follow = Pick<CasterLineDraft, 'casterId' | 'emotion' | 'buildText' | 'whenSaid'>;

interface KillNews extends FeedNews {
  /** Takes what the text has praised, which counts once the line has been heard. */
  praised(record: () => void): void;
}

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
    // Mirrors the order inside epicFollow, where a trade is worded before a soul point. If the two
    // orders differed, the tense caster could be given the calm trade analysis. The builder
    // repeats the soul test with its own moment, since the counts may have moved on by then.
    const isCheered = !news.tradeDetail && isSoulPoint(moment, news);
    const buildText = (now: Moment) => epicFollow(desk, now, news);
    return isCheered
      ? { casterId: 'lingxi', emotion: 'tension', buildText }
      : { casterId: 'moyuan', emotion: 'calm', buildText };
  }
  // Stays empty until killFollow runs and streakClause hands over a record. That is why the
  // returned whenSaid is a wrapper: passing the variable itself would copy its value at this
  // point, which is still undefined.
  let whenSaid: Follow['whenSaid'];
  const praised = (record: () => void) => {
    whenSaid = record;
  };
  const buildText = (now: Moment) => killFollow(desk, now, { ...news, praised });
  // No whenSaid is needed here, because killFollow returns its multi-kill line before it reaches
  // the streak praise. Leaving this early also skips jinxReply, so an active praise stays in
  // place.
  if (entry.multiKill >= 3) return { casterId: 'moyuan', emotion: 'poetic', buildText };
  // A callout reply comes first, and jinxReply, which clears the active praise, is then not called
  // at all. Either reply already has its text, so it is spoken as it stands and killFollow is not
  // used.
  const reply = calloutReply ?? jinxReply(desk, news);
  return {
    casterId: reply?.casterId ?? 'lingxi',
    emotion: 'hype',
    buildText: reply ? () => reply.text : buildText,
    whenSaid: () => whenSaid?.(),
  };
}

function structureFollow(
  { state: { discourse }, script: { killLines, remarks, words } }: CasterDirector,
  now: Moment,
  news: FeedNews,
): string | undefined {
  const { entry, tradeDetail, team, enemyTeam } = news;
  if (tradeDetail) {
    const context = { tradeDetail, goldPhrase: describeStanding(now) };
    return discourse.pickLine('res_trade', killLines.resourceTradeAnalyst, context, entry.id);
  }
  // A trade has been answered above without touching this topic. From here on inhibitor and tower
  // remarks share one limit, so a tower remark can also hold back a following inhibitor remark.
  if (!discourse.takeTopic('structure_update', now.nowSec, STRUCTURE_TOPIC_SEC)) return undefined;
  if (news.isInhibitor) return remarks.superMinions(enemyTeam);
  const towers = words.score(now.hud.blueTowers, now.hud.redTowers);
  return discourse.pickLine('tower_analysis', killLines.towerAnalysis, { towers, team, enemyTeam }, entry.id);
}

function epicFollow(
  { state: { discourse }, style, script: { killLines, remarks, words } }: CasterDirector,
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
      killLines.resourceTradeAnalyst,
      { tradeDetail, goldPhrase },
      entry.id,
    );
  }
  // This check stands before those for steals and crowns, so a stolen dragon that brings a team to
  // soul point is told as a soul point.
  if (isSoulPoint(now, news)) {
    const context = { team, enemyTeam, goldPhrase, dragonCount: dragonsOf(now, news) };
    return discourse.pickLine('soul_point', killLines.epicSoulPointFemale, context, entry.id);
  }
  const scoreFrag = words.score(blueKills, redKills);
  const towers = words.score(blueTowers, redTowers);
  const standing = remarks.epicStanding({ goldPhrase, scoreFrag, towers });
  if (entry.isSteal && style !== 'tactical') {
    const verse = discourse.pickClimaxVerse('epic_steal', entry.id);
    return remarks.stealFollow({ verse, team, epicName, standing });
  }
  // The tactical style goes without verses in both the steal and the crown branch and ends up with
  // the plain analyst line. A contested ancient dragon is crowned like a baron, recognised by its
  // name because its kind is not baron.
  const isCrown = news.kind === 'baron' || epicName.includes('远古');
  if (entry.epicContested && isCrown && style !== 'tactical') {
    const verse = discourse.pickClimaxVerse('coronation', entry.id);
    return remarks.crownFollow({ verse, team, epicName, standing });
  }
  return discourse.pickLine(
    'epic_follow',
    killLines.epicAnalystFollow,
    { team, epicName, goldPhrase, scoreFrag },
    entry.id,
  );
}

function dragonsOf({ hud }: Moment, { entry }: FeedNews): number {
  return entry.killerTeam === 'blue' ? hud.blueDragons : hud.redDragons;
}

/**
 * The rift pioneer and the elder dragon are listed as dragons too, but do not count towards a dragon soul.
 */
function isSoulPoint(now: Moment, news: FeedNews): boolean {
  // Compares the killer team's present count with one less than the soul needs: if soulAt were 4,
  // a count of 3 would match. The count is taken from the moment as it stands, without adding this
  // entry to it.
  const isOneShort = dragonsOf(now, news) === JUNGLE_CONFIG.dragons.soulAt - 1;
  return isOneShort && news.victimName.includes('灵龙') && !now.isSoulTaken;
}

function killFollow(desk: CasterDirector, now: Moment, news: KillNews): string | undefined {
  const { discourse } = desk.state;
  const { script } = desk;
  const { killLines, remarks, words } = script;
  const { entry, team, victimName: victim } = news;
  const killer = now.hero(entry.killerEntityId);
  // A living killer who is out of sight gets no line, whereas a dead one still does, visible or
  // not.
  if (!killer || (killer.alive && !killer.visible)) return undefined;
  const hero = now.nameOf(killer);
  const record = describeRecord(script, killer);
  const goldPhrase = describeStanding(now);
  if (entry.multiKill >= 3) {
    const multiLabel = multiKillWord(script, entry.multiKill);
    if (desk.style === 'tactical') return remarks.multiKillTactical({ multiLabel, hero, record, goldPhrase });
    const extra = discourse.pickClimaxVerse('solo_carry', entry.id);
    const scoreFrag = words.score(now.hud.blueKills, now.hud.redKills);
    const context = { hero, multiLabel, kdaFrag: record, goldPhrase, extra, team, scoreFrag };
    return discourse.pickLine('mk_poetic', killLines.multiKillPoeticAnalyst, context, entry.id);
  }
  // The pair line is consumed on being fetched, so this must stay below the multi-kill branch,
  // which would otherwise use it up unspoken. It also outranks first blood and streaks.
  const pairLine = discourse.consumePairFlavor(killer.heroId, entry.victimHeroId);
  if (pairLine) return remarks.rivalKill({ pairLine, hero, record, goldPhrase });
  if (entry.isFirstBlood) {
    const hpPct = killer.alive ? hpPercent(killer) : undefined;
    const context = {
      hero,
      victim,
      team,
      hpPct,
      kdaFrag: words.firstBloodRecord({ level: killer.level, record }),
    };
    return discourse.pickLine('fb_female', killLines.firstBloodFemale, context, entry.id);
  }
  const extra = streakClause(desk, now, { ...news, killer });
  // The trade line replaces the whole text, so it is used only when no streak, nemesis or death
  // streak has supplied a clause.
  if (!extra && news.tradeLine) return news.tradeLine;
  const context = {
    detail: stateOf(killer, hero, script),
    kdaFrag: words.leveledRecord({ level: killer.level, record }),
    goldPhrase,
    extra,
  };
  return discourse.pickLine('kill_follow', killLines.killFollowFemale, context, entry.id);
}

function stateOf(killer: Hero, hero: string, { words: { killerState } }: CasterScript): string {
  const facts = { hero, hpPct: hpPercent(killer) };
  if (!killer.alive) return killerState.dead(facts);
  if (killer.channelKind === 'recall') return killerState.recalling(facts);
  // Death and recall are ruled out first, as either says more than health does. Of the rest, 28
  // percent still counts as barely alive and 29 does not.
  return killerState[facts.hpPct <= MIRACLE_HP_PCT ? 'barely' : 'alive'](facts);
}

function streakClause(
  { state, script }: CasterDirector,
  now: Moment,
  news: KillNews & { killer: Hero },
): string | undefined {
  const { killer, killerName: heroName, victimName, killStreak = 0, deathStreak = 0, nemesisLine } = news;
  // Streak counts are meaningful only if no kill was missed, so without that certainty the whole
  // clause is dropped, the nemesis line included.
  if (!state.kills.hasSeenEveryKill(now.hud)) return undefined;
  const draw = drawFrom(script.killLines, state.discourse, news.entry.id);
  if (killStreak >= STREAK) {
    const caster = CASTER_PERSONAS.lingxi.nameZh;
    // Wording a line does not mean it is heard. The prediction and the storyline therefore change
    // inside this callback, so that a dropped line leaves no praise behind for jinxReply to pick
    // up.
    news.praised(() => {
      state.activePrediction = praiseOf(now, killer, 'lingxi');
      state.storyline.recordPrediction(script.briefs.believes({ caster, hero: heroName }));
    });
    // The hero's text describes a blow of its ultimate.
    const isItsMoment = news.entry.lethalSkillSlot === ULTIMATE_SLOT;
    const signature = signatureOf(killer, now, state.recentTranscript);
    // Without a signature there is no cue. With one, a kill by the ultimate takes the hero's carry
    // cue, and a kill by another slot keeps the signature.
    const cue = signature && isItsMoment ? script.heroTalk(killer.heroId)?.carryCue : signature;
    const streak = draw('killStreak', { hero: heroName, count: killStreak });
    return script.words.streak({ streak, cue: cue && script.words.clause(cue) });
  }
  // A nemesis line wins over a death streak of whatever length, and a null one becomes undefined.
  // A killer's streak of 3 or more has already returned above and outranks both.
  if (nemesisLine || deathStreak < STREAK) return nemesisLine ?? undefined;
  return draw('deathStreak', { victim: victimName, count: deathStreak });
}

/** A hero who dies right after being praised is mentioned. */
function jinxReply({ state, script }: CasterDirector, { victim, entry }: FeedNews) {
  const praise = state.activePrediction;
  if (!praise || praise.heroId !== victim?.id) return undefined;
  // Cleared before the age is tested, so a praise that is too old is dropped as well and cannot
  // match a later death. Praise given at 300 seconds is still answered for a death at 360, but not
  // for one at 361.
  state.activePrediction = undefined;
  if (entry.timeSec - praise.madeAtSec > JINX_SEC) return undefined;
  const caller = CASTER_PERSONAS[praise.casterId].nameZh;
  const facts = { caller, hero: praise.heroName };
  // The reply goes to the other of the two casters, so nobody comments on their own praise.
  const casterId = praise.casterId === 'moyuan' ? ('lingxi' as const) : ('moyuan' as const);
  return { casterId, text: state.discourse.pickLine('jinx', script.callbackLines.jinx, facts, entry.id) };
}
