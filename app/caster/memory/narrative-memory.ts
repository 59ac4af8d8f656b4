/*
 * Keeps what the match has told so far: who killed whom, when each team last struck, which
 * warnings are open, which lenses and milestones were used, and where heroes stood during laning.
 * A warning enters through setCallout and is closed by recordKill, once fulfilled or outdated, or
 * by resolveExpiredCallouts, once its time is up; being replaced or crowded out also ends it.
 * Replies come from a different caster than the one who warned. Times are match seconds, and a
 * clock that jumps back more than 3 seconds before a warning voids it.
 */
import { CASTER_PERSONAS, type CasterId } from '#app/caster/desk/personas';
import { isJungler } from '#app/caster/facts/hero-facts';
import { laneOfPoint } from '#app/caster/facts/zones';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import type { LaneId, Team } from '#core/model/basics';

/** A warning that a later kill may prove right. */
export interface NarrativeCallout {
  /**
   * Forms part of the key in activeCallouts and selects the payoff line, if the script has one for
   * it.
   */
  topic: string;
  /**
   * The hero expected to die, except for the topic underdog, where it is the hero expected to
   * kill.
   */
  heroId?: number;
  heroName?: string;
  /** How often the hero had died by then. */
  deaths?: number;
  zone?: string;
  team?: Team;
  casterId: CasterId;
  madeAtSec: number;
  /**
   * Read by resolveExpiredCallouts, which takes madeAtSec plus 50 if this is left out.
   */
  expiresAtSec?: number;
}

export interface NarrativeKill {
  matchSec: number;
  killerId: number | null;
  victimId: number | null;
  killerTeam: Team;
  killerName: string;
  victimName: string;
  zone: string;
}

export interface CasterReply {
  casterId: CasterId;
  text: string;
}

export interface NarrativeKillOutcome {
  /**
   * Includes the present kill, and is 0 if the killer or the victim is unknown.
   */
  nemesisCount: number;
  isQuickTrade: boolean;
  tradeLine: string | null;
  nemesisLine: string | null;
  calloutReply: CasterReply | null;
}

type Payoff = keyof CasterScript['payoffLines'];

const CALLOUT = { lastsSec: 50, most: 12, rewindSec: 3 };
const QUICK_TRADE_SEC = 6.5;
const LANING = { fromSec: 75, untilSec: 340, leastSamples: 2 };
const KEPT_LENSES = 5;

/** Remembers what the casters have said about the match, so that later lines can refer to it. */
export class NarrativeMemory {
  /**
   * Keys have a direction: "1->2" and "2->1" are counted apart, so revenge does not raise the
   * count of the first killer.
   */
  private readonly nemesisMap = new Map<string, number>();
  private readonly lastKillSec = new Map<Team, number>();
  private readonly recentLenses: string[] = [];
  private readonly usedMilestones = new Set<string>();
  /**
   * A Map keeps the order of insertion, on which both dropping the oldest warning and choosing the
   * first reply depend.
   */
  private readonly activeCallouts = new Map<string, NarrativeCallout>();
  private readonly baselineLaneSamples = new Map<number, Record<LaneId, number>>();

  constructor(private readonly script: CasterScript) {}

  /**
   * A new warning with the same topic and subject replaces the old one but keeps its place in the
   * order. The subject is the hero, else the zone, else the team.
   */
  setCallout(callout: NarrativeCallout): void {
    const { activeCallouts } = this;
    activeCallouts.set(
      `${callout.topic}:${callout.heroId ?? callout.zone ?? callout.team ?? 'global'}`,
      callout,
    );
    // A call adds at most one entry, so removing one is enough to get back to 12.
    if (activeCallouts.size > CALLOUT.most) activeCallouts.delete(activeCallouts.keys().next().value!);
  }

  /** Praises a hero who has survived a warning. */
  resolveExpiredCallouts(moment: Moment, discourse: DiscourseMemory): CasterReply | null {
    for (const [key, callout] of this.activeCallouts) {
      const { topic, heroName, madeAtSec, expiresAtSec = madeAtSec + CALLOUT.lastsSec } = callout;
      const hero = moment.hero(callout.heroId);
      // Nobody commentates while the page is hidden or the viewer jumps ahead, so a death may have been missed.
      const hasSurvived = hero?.alive && hero.deaths === callout.deaths;
      // With the default duration, a warning made at 100 is over from 150 on.
      const isOver = moment.nowSec >= expiresAtSec;
      // A warning made at 100 is also dropped, without a word, if the clock now shows less than
      // 97. This happens before the praise below, so a warning is judged once at most.
      if (isOver || madeAtSec - moment.nowSec > CALLOUT.rewindSec) this.activeCallouts.delete(key);
      if (isOver && (topic === 'no_flash' || topic === 'bounty') && heroName && hasSurvived) {
        // Keeps casters from answering themselves: moyuan replies to lingxi, and lingxi to
        // everybody else.
        const casterId = callout.casterId === 'lingxi' ? 'moyuan' : 'lingxi';
        const { callbackLines, words } = this.script;
        const facts = { hero: heroName, danger: words.dangers[topic] };
        const text = discourse.pickLine('nar_survivor', callbackLines.survivor, facts, moment.nowSec);
        return { casterId, text };
      }
    }
    return null;
  }

  sampleBaselineLanes({ nowSec, inSight, map }: Moment): void {
    if (nowSec < LANING.fromSec || nowSec > LANING.untilSec) return;
    // Heroes in the fog are left out, since their last known position would be counted again and
    // again.
    for (const hero of inSight) {
      const lane = laneOfPoint(map, hero);
      if (lane === 'other' || isJungler(hero)) continue;
      const samples = this.baselineLaneSamples.get(hero.id) ?? { top: 0, mid: 0, bot: 0 };
      samples[lane]++;
      this.baselineLaneSamples.set(hero.id, samples);
    }
  }

  /**
   * The lane with the most samples wins, and null means fewer than two samples. A tie goes to top
   * before mid and mid before bot: one sample each in mid and bot gives mid.
   */
  getBaselineLane(heroId: number): LaneId | null {
    const { top = 0, mid = 0, bot = 0 } = this.baselineLaneSamples.get(heroId) ?? {};
    if (top + mid + bot < LANING.leastSamples) return null;
    if (top >= mid && top >= bot) return 'top';
    return mid >= bot ? 'mid' : 'bot';
  }

  recordLens(lensId: string): void {
    // push returns the new length, so the oldest lens goes as soon as there are six.
    if (this.recentLenses.push(lensId) > KEPT_LENSES) this.recentLenses.shift();
  }

  wasLensRecent(lensId: string, lastN = 4): boolean {
    return this.recentLenses.slice(-lastN).includes(lensId);
  }

  /** Returns true the first time a key is used, then false. */
  consumeMilestone(key: string): boolean {
    // Set.add returns the set, which is truthy, so an unused key is stored and reported as new in
    // one expression.
    return !this.usedMilestones.has(key) && Boolean(this.usedMilestones.add(key));
  }

  /**
   * Updates the trade and rivalry records before it builds the outcome, so this kill is already
   * part of the count. It must be called in the order of the kills, once for each, because a
   * second call would count as another kill.
   */
  recordKill(kill: NarrativeKill, discourse: DiscourseMemory): NarrativeKillOutcome {
    const { matchSec, killerId, victimId, killerTeam, killerName, victimName } = kill;
    if (killerTeam !== 'neutral') this.lastKillSec.set(killerTeam, matchSec);
    // Without an earlier kill by the other team the gap is infinite, which is never a quick trade.
    const answeredSec = this.lastKillSec.get(killerTeam === 'blue' ? 'red' : 'blue') ?? -Infinity;
    const isQuickTrade = killerTeam !== 'neutral' && matchSec - answeredSec <= QUICK_TRADE_SEC;
    const pair = `${killerId}->${victimId}`;
    const nemesisCount = killerId === null || victimId === null ? 0 : (this.nemesisMap.get(pair) ?? 0) + 1;
    this.nemesisMap.set(pair, nemesisCount);
    const { trade, nemesis } = this.script.callbackLines;
    const feud = { killer: killerName, victim: victimName, count: nemesisCount };
    return {
      nemesisCount,
      isQuickTrade,
      tradeLine: isQuickTrade ? discourse.pickLine('nar_trade', trade, {}, matchSec) : null,
      nemesisLine:
        nemesisCount >= 2 ? discourse.pickLine('nar_nemesis', nemesis, feud, matchSec + nemesisCount) : null,
      calloutReply: this.payOff(kill),
    };
  }

  /**
   * Walks through all warnings even after a reply is found, because each one that came true or ran
   * out has to be removed. The earliest stored warning with a payoff line gets the reply.
   */
  private payOff(kill: NarrativeKill): CasterReply | null {
    const { payoffLines } = this.script;
    let reply: CasterReply | null = null;
    for (const [key, callout] of this.activeCallouts) {
      const ageSec = kill.matchSec - callout.madeAtSec;
      // From 3 seconds before the warning to 50 seconds after it, both included, a kill can fulfil
      // it.
      const isOutdated = ageSec > CALLOUT.lastsSec || ageSec < -CALLOUT.rewindSec;
      const isTrue = concerns(callout, kill);
      // Even if another warning gets the reply, a hero who died must not be praised for surviving this one.
      if (isOutdated || isTrue) this.activeCallouts.delete(key);
      // The topic is free text, so hasOwn keeps a name inherited from Object.prototype from being
      // taken for a line.
      const say = Object.hasOwn(payoffLines, callout.topic) && payoffLines[callout.topic as Payoff];
      if (!reply && say && isTrue && !isOutdated) {
        const casterId = callout.casterId === 'lingxi' ? 'xuanxiao' : 'lingxi';
        const text = say({
          caller: CASTER_PERSONAS[callout.casterId].nameZh,
          killer: kill.killerName,
          victim: kill.victimName,
        });
        reply = { casterId, text };
      }
    }
    return reply;
  }
}

/**
 * Most warnings come true when the hero they name is killed, a warning of an ambush only if that happens there.
 */
function concerns({ topic, heroId, zone }: NarrativeCallout, kill: NarrativeKill): boolean {
  if (topic === 'underdog') return heroId === kill.killerId;
  // A warning without a hero never matches here, even if the victim is unknown, since undefined is
  // not equal to null.
  return heroId === kill.victimId && (topic !== 'bush' || zone === kill.zone);
}
