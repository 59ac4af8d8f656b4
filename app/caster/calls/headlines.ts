import { type FeedFacts, readFeedEntry, recordFeedEntry } from '#app/caster/calls/feed-facts';
import { reportTeamfight } from '#app/caster/calls/fight-calls';
import { feedHeadlineKey } from '#app/caster/calls/headline-keys';
import { handleRealKillFeedEvent, stagingOf } from '#app/caster/calls/kill-reactions';
import type { CasterDirector } from '#app/caster/caster-director';
import { hpPercent } from '#app/caster/facts/hero-facts';
import { describeHpStateZh } from '#app/caster/facts/wording';
import { SIDE_NAMES } from '#app/caster/facts/zones';
import type { CasterDispatchOptions } from '#app/caster/language-model/dispatch-options';
import type { Moment } from '#app/caster/moment';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

const NEWS_SEC = 6.5;
/** What has not been said in the language model's words by then is told by the rules, while it is still news. */
const MODEL_SEC = 5.5;

/**
 * Announces kills, towers, epic monsters and fights, each of them once and at once. Returns whether there
 * were any.
 */
export function reportHeadlines(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const { killFeed } = moment.hud;
  const isNews = ({ timeSec }: KillFeedEntry) => moment.nowSec - timeSec <= NEWS_SEC;
  const forgotten = state.news.filter(({ id }) => !killFeed.some((entry) => entry.id === id));
  state.news = [...forgotten.filter(isNews), ...killFeed].sort(
    (a, b) => a.timeSec - b.timeSec || a.id - b.id,
  );
  let hasNews = false;
  for (const entry of state.news) {
    const headlineKey = feedHeadlineKey(state, entry);
    const facts = readFeedEntry(moment, entry);
    const meaning = recordFeedEntry(state, facts, desk.script);
    const isLate = moment.nowSec - entry.timeSec > MODEL_SEC;
    const isLeftOver = isLate && desk.writer.takeBack(headlineKey);
    if (!isLeftOver && !(isNews(entry) && desk.reserveHeadline(headlineKey))) continue;
    hasNews = true;
    state.lastHeadlineSec = moment.nowSec;
    if (!isLate && desk.localLlmOnline && isPlain(facts)) {
      desk.writer.queueOrDispatchLocal4b(moment, { ...dispatchOf(moment, facts), headlineKey });
    } else handleRealKillFeedEvent(desk, moment, { ...facts, ...meaning, headlineKey });
  }
  return reportTeamfight(desk, moment, hasNews) || hasNews;
}

/**
 * Only events with a known position and killer and without any doubt are described by the language model.
 */
function isPlain({ entry, place, team }: FeedFacts): boolean {
  return Boolean(place && team) && !entry.isExecuted && entry.scored !== false && !entry.objectiveVerdict;
}

function dispatchOf(moment: Moment, facts: FeedFacts): CasterDispatchOptions {
  const { entry, kind, killer, victim, killerName, victimName, zone, lethalSkillName } = facts;
  const { multiKill, isFirstBlood } = entry;
  const { briefs } = moment.script;
  const isKill = kind === 'kill';
  const detail = briefs.feedHeadline({
    killer: killerName,
    killerSide: SIDE_NAMES[entry.killerTeam],
    killerTeam: moment.teamName(entry.killerTeam),
    zone,
    verb: briefs.verbs[kind],
    victim: victimName,
    victimSide: SIDE_NAMES[entry.victimTeam],
    // The name of a turret contains its team.
    victimTeam: isKill ? moment.teamName(entry.victimTeam) : '',
    isFirstBlood: isFirstBlood === true,
    multiKill,
    isSteal: entry.isSteal === true,
    health: killer?.alive ? describeHpStateZh(moment.script, hpPercent(killer)) : undefined,
  });
  return {
    ...stagingOf(moment, facts),
    detail,
    zone,
    multiKill,
    lethalSkillName,
    ...(kind === 'kill' && { killerName, victimName }),
    event: eventOf(facts),
    eventTimeMs: entry.timeSec * 1000,
    focusAnchor: facts.place,
    priorityHeroIds: [killer, victim].flatMap((hero) => hero?.id ?? []),
  };
}

function eventOf({ kind, entry }: FeedFacts): string {
  if (entry.isFirstBlood) return 'first_blood';
  if (kind !== 'kill') return kind === 'tower' ? 'turret_siege' : 'epic_objective';
  return entry.multiKill >= 2 ? 'teamfight_live' : 'solo_kill';
}
