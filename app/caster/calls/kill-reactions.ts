/*
 * Turns a feed entry into a pair of queued lines. The lead is worded at once from a bank chosen by
 * the kind of entry and its feats, and gets the staging for crowd and camera. The follow is queued
 * behind it with a builder from followOf. The wording of the lead is shared with foretellKill,
 * which shapes a lookahead event like a feed entry so that it passes through the same reading and
 * bank choice.
 */
import { cueAt } from '#app/caster/calls/cues';
import { type FeedFacts, readFeedEntry } from '#app/caster/calls/feed-facts';
import { followOf } from '#app/caster/calls/kill-follows';
import type { CasterDirector } from '#app/caster/caster-director';
import type { CasterLineDraft } from '#app/caster/desk/caster-line';
import { multiKillWord } from '#app/caster/facts/wording';
import type { Meaning } from '#app/caster/memory/kill-ledger';
import type { Moment } from '#app/caster/moment';
import type { LookaheadEvent } from '#battle/host/lookahead-beat';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

export type FeedNews = FeedFacts & Meaning & { headlineKey: string };

/** The fall of a turret or an epic monster has to wait for the kills around it and still matters after them. */
const LEAD_AGE_MS = { kill: 10_000, tower: 20_000, dragon: 20_000, baron: 20_000 };
const FOLLOW_LATER_MS = 2000;

/** The first line says what happened. The second one, worded only when it is due, says what it means. */
export function handleRealKillFeedEvent(desk: CasterDirector, moment: Moment, news: FeedNews): void {
  const { entry, kind, headlineKey } = news;
  const staging = stagingOf(moment, news);
  const enqueuedAtMatchMs = entry.timeSec * 1000;
  // Only an explicit false takes a kill out of the score; an entry without the field counts as
  // scored.
  const isScoredKill = kind === 'kill' && entry.scored !== false;
  const lead: CasterLineDraft = {
    ...staging,
    headlineKey,
    enqueuedAtMatchMs,
    key: `feed_${entry.id}`,
    kill: isScoredKill ? (entry.isFirstBlood ? 'first' : 'scored') : undefined,
    casterId: 'xuanxiao',
    emotion: staging.triggerCheer ? 'climax' : 'hype',
    text: leadOf(desk, news),
    maxAgeMs: LEAD_AGE_MS[kind],
  };
  // Carries none of the staging, so the cheer and the camera cue belong to the lead alone. The age
  // limit is 2 seconds longer because this line has to wait for the first: 12 seconds for a kill
  // and 22 for a tower, both on the entry's own match time.
  const follow = {
    key: `feed_f_${entry.id}`,
    text: '',
    priority: 2,
    enqueuedAtMatchMs,
    maxAgeMs: LEAD_AGE_MS[kind] + FOLLOW_LATER_MS,
  };
  // The result of followOf is spread last, so its fields win over those prepared above.
  desk.queue.enqueueSequence([lead, { ...follow, ...followOf(desk, moment, news) }]);
}

/** Decides how much attention an entry gets from the casters, the crowd and the camera. */
export function stagingOf(
  { script: { captions } }: Moment,
  { entry, kind, killer, victim, killerName, place, zone }: FeedFacts,
) {
  // A double kill is enough for a feat. Dragons and barons reach the same priority of 4 without
  // one, but cheer only when stolen or when the entry is also a feat.
  const isFeat = entry.isFirstBlood || entry.multiKill >= 2;
  const wishes = { moveCamera: true, priority: 3, caption: captions.event({ zone, what: killerName }) };
  return {
    priority: isFeat || kind === 'dragon' || kind === 'baron' ? 4 : 3,
    triggerCheer: isFeat || entry.isSteal,
    cameraCue: place && (killer || victim) && cueAt(place, killer?.alive ? killer.id : undefined, wishes),
  };
}

/** Words a kill that a delayed broadcast has not shown yet. */
export function foretellKill(desk: CasterDirector, kill: LookaheadEvent): string {
  // The spread comes first so that the fields below replace its own. The event time serves as the
  // id, and a missing kill count becomes 1, which keeps the entry out of the multi-kill bank.
  const entry: KillFeedEntry = {
    ...kill,
    id: kill.timeSec,
    kind: 'kill',
    killerEntityId: kill.actorId,
    killerName: kill.actorName ?? '',
    killerTeam: kill.team ?? 'neutral',
    victimEntityId: kill.targetId,
    victimName: kill.targetName ?? '',
    victimTeam: 'neutral',
    coreX: kill.x,
    coreY: kill.y,
    lethalSkillSlot: kill.skillSlot,
    multiKill: kill.multiKill ?? 1,
  };
  // Needs a latest moment in the desk's state; the assertion does not check for one.
  return leadOf(desk, readFeedEntry(desk.state.latest!, entry));
}

function leadOf({ queue, script }: CasterDirector, news: FeedFacts): string {
  const { words, remarks } = script;
  const { entry, kind, killer, killerName, victimName, team, zone } = news;
  const context = {
    hero: killerName,
    killer: killerName || undefined,
    who: killer ? killerName : team,
    victim: victimName,
    towerLabel: victimName,
    epicName: victimName,
    team,
    at: zone && words.at(zone),
    skill: news.lethalSkillName,
    multiLabel: multiKillWord(script, entry.multiKill),
  };
  // The tower and epic banks speak of a team, so without one only the fall itself is told. A kill
  // goes on, since bankOf has a bank for deaths without a killer.
  if (kind !== 'kill' && !team) return remarks.fell(victimName);
  const bank = bankOf(news);
  const lines = script.killLines[bank].map((template) => template(context));
  const text = queue.pickUnheard(bank, lines, entry.id);
  return news.isTeamWiped ? remarks.teamWiped(text) : text;
}

function bankOf({ entry, kind, killer }: FeedFacts) {
  if (kind === 'tower') return 'towerLead';
  if (kind !== 'kill') return entry.isSteal ? 'stealLead' : 'epicLead';
  // The order decides between overlapping feats: a missing killer beats everything, first blood
  // beats a multi-kill, and a double kill that is also a shutdown is told as a double kill.
  if (!killer) return 'fallLead';
  if (entry.isFirstBlood) return 'firstBloodLead';
  if (entry.multiKill >= 2) return 'multiKillLead';
  return entry.isShutdown ? 'shutdownLead' : 'killLead';
}
