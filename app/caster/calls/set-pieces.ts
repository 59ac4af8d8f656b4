/*
 * Handles the planned moments of a broadcast: the opening, warnings before a spawn, comebacks,
 * survivors and the final result. Most of them end in announce, which starts an exchange at low
 * priority and returns whether it was taken on. The victory clears the queue and stops the current
 * speech instead. The comeback depends on noteGoldLead having stored a peak in the desk's state
 * earlier, since it compares the present leader with that peak.
 */
import { VICTORY_KEY } from '#app/caster/calls/headline-keys';
import type { CasterDirector } from '#app/caster/caster-director';
import { type Turn, talk } from '#app/caster/desk/exchange';
import { describeGoldLead, describeRecord, labelTeamComp } from '#app/caster/facts/wording';
import type { GoldLead } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import type { PlayTeam } from '#core/model/basics';

const OPENING_SEC = 40;
const COMEBACK_GOLD = 2500;
const WARNING = { fromSec: 40, untilSec: 15, everySec: 90 };
const TALK_AGE_MS = 20_000;

/** Welcomes the viewers and then presents the line-ups. */
export function tryCallOpening(desk: CasterDirector, moment: Moment): boolean {
  const { narrative } = desk.state;
  const { nowSec, teamNames, roster, script } = moment;
  const { remarks } = script;
  // An empty roster returns before a milestone is consumed, so the welcome can still come once
  // heroes are known, up to second 40.
  if (nowSec > OPENING_SEC || roster.length === 0) return false;
  // The opening takes two calls: the first consumes the welcome and returns, and a later one
  // within the time limit goes on to the line-ups.
  if (narrative.consumeMilestone('welcome')) {
    return announce(desk, 'welcome', [
      ['xuanxiao', 'hype', remarks.welcome(teamNames)],
      ['lingxi', 'calm', remarks.introduction],
    ]);
  }
  if (!narrative.consumeMilestone('line_ups')) return false;
  const lineUp = (team: PlayTeam) => {
    const heroes = roster.filter((hero) => hero.team === team);
    const heroIds = heroes.map(({ heroId }) => heroId);
    // Equal names are merged before the list is cut to five, while hasMore counts heroes. A team
    // composition is named from three heroes upwards.
    return remarks.lineUp({
      team: teamNames[team],
      heroes: [...new Set(heroes.map((hero) => moment.nameOf(hero)))].slice(0, 5),
      hasMore: heroes.length > 5,
      comp: heroes.length >= 3 ? labelTeamComp(script, heroIds) : undefined,
    });
  };
  return announce(desk, 'line_ups', [
    ['moyuan', 'calm', lineUp('blue')],
    ['lingxi', 'calm', remarks.otherLineUp(lineUp('red'))],
  ]);
}

/** Announces the winner once, interrupting whatever is being said. */
export function callVictory(desk: CasterDirector, moment: Moment, winner: PlayTeam): void {
  // Taken before the headline is reserved, so planned lines leave the schedule even when the
  // victory has been announced already.
  const planned = desk.schedule.takeVictoryLines(winner);
  if (!desk.reserveHeadline(VICTORY_KEY)) return;
  const { hud, roster, nowSec, script } = moment;
  const { remarks, words } = script;
  // A hero with 8 kills, 3 deaths and 10 assists is worth 16 + 10 - 3 = 23. The best of the
  // winners is still not named without a kill.
  const worthOf = ({ kills, deaths, assists }: Hero) => 2 * kills + assists - deaths;
  const [best] = roster.filter(({ team }) => team === winner).sort((a, b) => worthOf(b) - worthOf(a));
  const star = best && best.kills > 0 ? best : undefined;
  const both = { priority: 4, maxAgeMs: TALK_AGE_MS };
  const lead = remarks.victory(moment.teamName(winner));
  const follow = remarks.farewell({
    clock: words.clock(nowSec),
    score: words.score(hud.blueKills, hud.redKills),
    hero: star && moment.nameOf(star),
    record: star ? describeRecord(script, star) : '',
    poem: desk.state.discourse.pickPoem(nowSec),
  });
  const farewell = {
    ...both,
    key: 'victory_f',
    casterId: 'moyuan',
    emotion: 'poetic',
    text: follow,
  } as const;
  // Has to happen before the new lines are queued, as it would remove them too. It stands after
  // the reservation, so a repeated call does not cut off the announcement in progress.
  desk.queue.waiting = [];
  desk.playback.stopCurrentPlaybackOnly();
  if (planned.length > 0) {
    // Only the first planned line carries the headline key, so the sequence counts as one
    // headline.
    const lines = planned.map((line, turn) => ({
      ...line,
      headlineKey: turn === 0 ? VICTORY_KEY : undefined,
    }));
    desk.queue.enqueueSequence([...lines, farewell]);
    return;
  }
  if (desk.localLlmOnline) {
    // Lead and farewell go to the writer together as one detail, which is why the farewell is not
    // queued separately here.
    const piece = { event: 'victory', detail: lead + follow, zone: '', priority: 4, triggerCheer: true };
    desk.writer.queueOrDispatchLocal4b(moment, { ...piece, headlineKey: VICTORY_KEY });
    return;
  }
  desk.queue.enqueueSequence([
    {
      ...both,
      key: 'victory',
      headlineKey: VICTORY_KEY,
      casterId: 'xuanxiao',
      emotion: 'climax',
      text: lead,
      triggerCheer: true,
    },
    farewell,
  ]);
}

/** Remembers the greatest lead, also while the casters are busy, until a comeback has been told. */
export function noteGoldLead({ state }: CasterDirector, moment: Moment): void {
  const lead = goldLeadOf(moment);
  const peak = state.peakGoldLead;
  // A lead that would be a comeback is not stored, because it would erase the peak it has to be
  // measured against. With a blue peak of 3000, a red lead of 4000 leaves the peak alone until
  // tryCallComeback has run. Against a blue peak of 2000, a red lead of 2100 simply replaces it.
  if (lead && !isComeback(lead, peak) && lead.gold > (peak?.gold ?? 0)) state.peakGoldLead = lead;
}

export function tryCallComeback(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const lead = goldLeadOf(moment);
  const peak = state.peakGoldLead;
  if (!lead || !peak || !isComeback(lead, peak)) return false;
  // Storing the new lead makes its team the leader of the peak, so the same comeback is not told
  // again. The text still uses the old peak: 3000 gold made up, not the present margin.
  state.peakGoldLead = lead;
  const { remarks, words } = desk.script;
  const text = remarks.comeback({ team: moment.teamName(lead.leader), gold: words.gold(peak.gold) });
  return announce(desk, 'comeback', [['moyuan', 'hype', text]]);
}

function isComeback({ leader }: GoldLead, peak: GoldLead | undefined): boolean {
  return peak !== undefined && peak.leader !== leader && peak.gold >= COMEBACK_GOLD;
}

function goldLeadOf(moment: Moment): GoldLead | undefined {
  const { diff, leader } = describeGoldLead(moment);
  // Without a view of both teams the gold difference is not relied on, so neither a peak nor a
  // comeback arises from it.
  if (leader === 'even' || moment.hud.fogViewMode !== 'all') return undefined;
  return { leader, gold: Math.abs(diff) };
}

export function tryWarnOfObjective(desk: CasterDirector, { hud, nowSec, missing }: Moment): boolean {
  if (missing.includes('dragons')) return false;
  const { discourse } = desk.state;
  // A missing timer becomes 0, which lies below the 15 second limit and is skipped. The baron pit
  // comes first and wins if both are due.
  for (const [pit, leftSec = 0] of [
    ['大龙坑', hud.baronRespawnSec],
    ['灵龙坑', hud.dragonRespawnSec],
  ] as const) {
    if (leftSec > WARNING.fromSec || leftSec < WARNING.untilSec) continue;
    // Asked only inside the window, so the 90 second limit starts with a real warning. It outlasts
    // the 25 second window, which leaves one warning per pit and spawn.
    if (!discourse.takeTopic(`spawn:${pit}`, nowSec, WARNING.everySec)) continue;
    // Rounded to steps of five: 38 seconds is announced as 40, and 17 as 15.
    const facts = { pit, seconds: Math.round(leftSec / 5) * 5 };
    const casterId = discourse.pickAlternateCaster('moyuan', ['moyuan', 'lingxi']);
    const text = discourse.pickLine('spawn', desk.script.callbackLines.spawn, facts, nowSec);
    return announce(desk, 'spawn', [[casterId, 'calm', text]]);
  }
  return false;
}

export function tryPraiseSurvivor(desk: CasterDirector, moment: Moment): boolean {
  const reply = desk.state.narrative.resolveExpiredCallouts(moment, desk.state.discourse);
  // A null reply means no callout has been resolved, and announce is then not called.
  return reply !== null && announce(desk, 'survivor', [[reply.casterId, 'calm', reply.text]]);
}

function announce(desk: CasterDirector, key: string, turns: readonly Turn[]): boolean {
  return talk(desk, turns, { keyOf: (turn) => `${key}_${turn}`, priority: 2, maxAgeMs: TALK_AGE_MS });
}
