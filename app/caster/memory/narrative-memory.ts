import { CASTER_PERSONAS, type CasterId } from '#app/caster/desk/personas';
import { isJungler } from '#app/caster/facts/hero-facts';
import { laneOfPoint } from '#app/caster/facts/zones';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { Moment } from '#app/caster/moment';
import type { LaneId, Team } from '#core/model/basics';

/** A warning that a later kill may prove right. */
export interface NarrativeCallout {
  topic: string;
  heroId?: number;
  heroName?: string;
  zone?: string;
  team?: Team;
  casterId: CasterId;
  madeAtSec: number;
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
  nemesisCount: number;
  isQuickTrade: boolean;
  tradeLine: string | null;
  nemesisLine: string | null;
  calloutReply: CasterReply | null;
}

interface Payoff {
  about: 'victim' | 'killer' | 'zone';
  say(caller: string, kill: NarrativeKill): string;
}

const PAYOFFS = new Map<string, Payoff>(
  Object.entries({
    no_flash: {
      about: 'victim',
      say: (caller, kill) => `${caller}刚说${kill.victimName}没闪现不能靠前，这就应验了！`,
    },
    no_ult: {
      about: 'victim',
      say: (caller, kill) => `${caller}刚提过${kill.victimName}大招没转好，对面抓的就是这个空当！`,
    },
    no_tp: { about: 'victim', say: (_, kill) => `才说${kill.victimName}没有传送，转眼就被抓了！` },
    unspent_gold: {
      about: 'victim',
      say: (caller, kill) => `${caller}说${kill.victimName}揣着钱没花，差的可能就是这一件装备！`,
    },
    bush: { about: 'zone', say: (_, kill) => `这片草丛果然有文章，${kill.victimName}没能走出去！` },
    bounty: { about: 'victim', say: (_, kill) => `赏金兑现了！${kill.victimName}这颗人头可是金子做的！` },
    underdog: {
      about: 'killer',
      say: (caller, kill) => `${caller}说过${kill.killerName}开局再难也会站出来，这个人头太提气了！`,
    },
  } satisfies Record<string, Payoff>),
);
const TRADE_LINES = [
  '有来有回，这个人头马上就讨了回来！',
  '你拿一个我还一个，谁都不肯吃亏！',
  '还以颜色！两边都有人倒下！',
];

const CALLOUT = { lastsSec: 50, most: 12, rewindSec: 3 };
const QUICK_TRADE_SEC = 6.5;
const LANING = { fromSec: 75, untilSec: 340, leastSamples: 2 };
const KEPT_LENSES = 5;

/** The match as the casters have told it. */
export class NarrativeMemory {
  private readonly nemesisMap = new Map<string, number>();
  private readonly lastKillSec = new Map<Team, number>();
  private readonly recentLenses: string[] = [];
  private readonly usedMilestones = new Set<string>();
  private readonly activeCallouts = new Map<string, NarrativeCallout>();
  private readonly baselineLaneSamples = new Map<number, Record<LaneId, number>>();

  setCallout(callout: NarrativeCallout): void {
    const { activeCallouts } = this;
    activeCallouts.set(
      `${callout.topic}:${callout.heroId ?? callout.zone ?? callout.team ?? 'global'}`,
      callout,
    );
    if (activeCallouts.size > CALLOUT.most) activeCallouts.delete(activeCallouts.keys().next().value!);
  }

  /** A hero that has outlived a warning is praised for it. */
  resolveExpiredCallouts(moment: Moment, discourse: DiscourseMemory): CasterReply | null {
    for (const [key, callout] of this.activeCallouts) {
      const { topic, heroId, heroName, madeAtSec, expiresAtSec = madeAtSec + CALLOUT.lastsSec } = callout;
      const isOver = moment.nowSec >= expiresAtSec;
      if (isOver || madeAtSec - moment.nowSec > CALLOUT.rewindSec) this.activeCallouts.delete(key);
      if (isOver && (topic === 'no_flash' || topic === 'bounty') && heroName && moment.hero(heroId)?.alive) {
        const casterId = callout.casterId === 'lingxi' ? 'moyuan' : 'lingxi';
        return { casterId, text: discourse.pick('nar_survivor', survivorLines(heroName), moment.nowSec) };
      }
    }
    return null;
  }

  sampleBaselineLanes({ nowSec, inSight, map }: Moment): void {
    if (nowSec < LANING.fromSec || nowSec > LANING.untilSec) return;
    for (const hero of inSight) {
      const lane = laneOfPoint(map, hero);
      if (lane === 'other' || isJungler(hero)) continue;
      const samples = this.baselineLaneSamples.get(hero.id) ?? { top: 0, mid: 0, bot: 0 };
      samples[lane]++;
      this.baselineLaneSamples.set(hero.id, samples);
    }
  }

  getBaselineLane(heroId: number): LaneId | null {
    const { top = 0, mid = 0, bot = 0 } = this.baselineLaneSamples.get(heroId) ?? {};
    if (top + mid + bot < LANING.leastSamples) return null;
    if (top >= mid && top >= bot) return 'top';
    return mid >= bot ? 'mid' : 'bot';
  }

  recordLens(lensId: string): void {
    if (this.recentLenses.push(lensId) > KEPT_LENSES) this.recentLenses.shift();
  }

  wasLensRecent(lensId: string, lastN = 4): boolean {
    return this.recentLenses.slice(-lastN).includes(lensId);
  }

  /** True once for each key. */
  consumeMilestone(key: string): boolean {
    return !this.usedMilestones.has(key) && Boolean(this.usedMilestones.add(key));
  }

  recordKill(kill: NarrativeKill, discourse: DiscourseMemory): NarrativeKillOutcome {
    const { matchSec, killerId, victimId, killerTeam, killerName, victimName } = kill;
    if (killerTeam !== 'neutral') this.lastKillSec.set(killerTeam, matchSec);
    const answeredSec = this.lastKillSec.get(killerTeam === 'blue' ? 'red' : 'blue') ?? -Infinity;
    const isQuickTrade = killerTeam !== 'neutral' && matchSec - answeredSec <= QUICK_TRADE_SEC;
    const pair = `${killerId}->${victimId}`;
    const nemesisCount = killerId === null || victimId === null ? 0 : (this.nemesisMap.get(pair) ?? 0) + 1;
    this.nemesisMap.set(pair, nemesisCount);
    const nemesisLines = [
      `这是${killerName}本局第${nemesisCount}次击杀${victimName}了`,
      `${victimName}已经第${nemesisCount}次倒在${killerName}手里`,
      `第${nemesisCount}次了，${killerName}简直是${victimName}的克星`,
    ];
    return {
      nemesisCount,
      isQuickTrade,
      tradeLine: isQuickTrade ? discourse.pick('nar_trade', TRADE_LINES, matchSec) : null,
      nemesisLine:
        nemesisCount >= 2 ? discourse.pick('nar_nemesis', nemesisLines, matchSec + nemesisCount) : null,
      calloutReply: this.payOff(kill),
    };
  }

  private payOff(kill: NarrativeKill): CasterReply | null {
    let reply: CasterReply | null = null;
    for (const [key, callout] of this.activeCallouts) {
      const ageSec = kill.matchSec - callout.madeAtSec;
      const payoff = PAYOFFS.get(callout.topic);
      if (ageSec > CALLOUT.lastsSec || ageSec < -CALLOUT.rewindSec) this.activeCallouts.delete(key);
      else if (!reply && payoff && concerns(callout, kill, payoff)) {
        this.activeCallouts.delete(key);
        const casterId = callout.casterId === 'lingxi' ? 'xuanxiao' : 'lingxi';
        reply = { casterId, text: payoff.say(CASTER_PERSONAS[callout.casterId].nameZh, kill) };
      }
    }
    return reply;
  }
}

function survivorLines(hero: string): string[] {
  return [
    `刚才还替${hero}捏把汗，这段最危险的时间处理得真沉得住气。`,
    `${hero}没给对面机会，该躲的时候躲得住。`,
    `最难熬的一段过去了，${hero}稳稳地活着。`,
    `都等着抓${hero}，结果人家一步都没走错。`,
  ];
}

function concerns({ heroId, zone }: NarrativeCallout, kill: NarrativeKill, { about }: Payoff): boolean {
  return about === 'zone' ? zone === kill.zone : heroId === kill[`${about}Id`];
}
