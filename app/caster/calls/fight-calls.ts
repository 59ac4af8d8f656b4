import { cueAt } from '#app/caster/calls/cues';
import { fightHeadlineKey } from '#app/caster/calls/headline-keys';
import { findRecentSkillByHero } from '#app/caster/calls/skill-calls';
import type { CasterDirector } from '#app/caster/caster-director';
import { hpPercent } from '#app/caster/facts/hero-facts';
import { countHeads, describeHpStateZh, fightTrade } from '#app/caster/facts/wording';
import type { MatchState } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import type { TeamfightSummary } from '#shared/view/spectate-records';

/** A hero who is fighting, followed by the heroes of both teams around it. */
type Cluster = [anchor: Hero, ...others: Hero[]];

interface FightHeadline {
  fight: TeamfightSummary;
  headlineKey: string;
  stillValid(moment: Moment): boolean;
}

const CLUSTER_REACH = 1800;
const LEAST_DAMAGE = 450;
/**
 * How much health a cluster must have lost just now to count as a fight and not as heroes standing close
 * together.
 */
const LEAST_HEALTH_LOST = 20;
const RECAP_WITHIN_SEC = 15;
const JUMP_SLACK_SEC = 2;
const LONE_KILL_RECAP_SEC = 120;
const LIVE_CALL_GAP_SEC = 12;
const LINE_GRACE_MS = 1500;
/**
 * Calls of fights cannot be interrupted, so time is reserved for upcoming events known from a delayed
 * broadcast.
 */
const NEXT_CALL_SEC = 4;
const GREAT_DAMAGE = 1800;
const BRAWL = { leastHeroes: 4, cameraReach: 1650 };

/**
 * The summary of a fight contains all damage on the map, so a fight is only announced when several of its
 * heroes are really close together and losing health.
 */
export function reportTeamfight(desk: CasterDirector, moment: Moment, hasKillNews: boolean): boolean {
  const { state } = desk;
  const fight = moment.hud.spectateAnalytics?.teamfight;
  if (!fight || fight.heroes.length < 3 || !canInterject(desk, fight.active)) return false;
  const { active, startTimeSec } = fight;
  if (state.foresight.isNewsWithin(moment.nowSec, NEXT_CALL_SEC)) return false;
  if (active && (hasKillNews || desk.schedule.isPlayDueWithin(NEXT_CALL_SEC))) return false;
  if (active && moment.nowSec - state.lastFightCallSec < LIVE_CALL_GAP_SEC) return false;
  const headlineKey = fightHeadlineKey(state, fight, moment);
  if (desk.isHeadlineTaken(headlineKey)) return false;
  const cluster = active ? largestCluster(desk, moment) : undefined;
  if ((active && !cluster) || !isWorthCalling(state, fight, moment)) return false;

  desk.reserveHeadline(headlineKey);
  state.lastHeadlineSec = moment.nowSec;
  const stillValid = ({ hud }: Moment) => {
    const shown = hud.spectateAnalytics?.teamfight;
    return shown?.startTimeSec === startTimeSec && shown.active === active;
  };
  if (cluster) callLiveTeamfight(desk, moment, { fight, headlineKey, stillValid, cluster });
  else enqueueTeamfightRecap(desk, moment, { fight, headlineKey, stillValid });
  return true;
}

/** Comments on a fight in the picture between its kills. */
export function tryCallOngoingFight(desk: CasterDirector, moment: Moment): boolean {
  const { state, script } = desk;
  const cluster = largestCluster(desk, moment);
  if (!cluster || cluster.length < BRAWL.leastHeroes || !moment.isOnCamera(cluster[0], BRAWL.cameraReach))
    return false;
  const leaderIn = (change: 'hpDropPct' | 'dmgDelta', heroes: Hero[]) => {
    const changeOf = (hero: Hero) => state.telemetry.getHeroDelta(hero, moment.nowSec)[change];
    return heroes.reduce((best, hero) => (changeOf(hero) > changeOf(best) ? hero : best));
  };
  const victim = leaderIn('hpDropPct', cluster);
  const dealer = leaderIn(
    'dmgDelta',
    cluster.filter(({ team }) => team !== victim.team),
  );
  const context = {
    ...describeCluster(moment, cluster, victim),
    hero: moment.nameOf(dealer),
    victim: moment.nameOf(victim),
    hpState: describeHpStateZh(script, hpPercent(victim)),
  };
  const text = state.discourse.pickLine('fight_on', script.heroLines.fightGoesOn, context, moment.nowSec);
  state.lastFightCallSec = moment.nowSec;
  desk.queue.enqueueSequence([
    {
      key: `tf_on_${Math.round(moment.nowSec)}`,
      casterId: 'xuanxiao',
      emotion: 'hype',
      text,
      priority: 2,
      maxAgeMs: 3000,
    },
  ]);
  return true;
}

/**
 * Whether a fight may be commented on now. While it lasts, the call may interrupt a line that has run long
 * enough to be understood; afterwards, it waits for a pause.
 */
function canInterject({ playback, wallMs }: CasterDirector, active: boolean): boolean {
  const { activeLine, busy } = playback;
  return !busy || (active && activeLine !== undefined && wallMs - activeLine.startedAtMs >= LINE_GRACE_MS);
}

function isWorthCalling(
  { discourse, watchingSinceSec }: MatchState,
  fight: TeamfightSummary,
  { nowSec }: Moment,
): boolean {
  const kills = fight.blueKills + fight.redKills;
  if (fight.active) return kills > 0 || fight.blueDamage + fight.redDamage >= LEAST_DAMAGE;
  if (nowSec - fight.startTimeSec - fight.durationSec > RECAP_WITHIN_SEC) return false;
  // The summary of a fight that was under way at a jump in time begins with the jump, so it is incomplete.
  if (Math.abs(fight.startTimeSec - watchingSinceSec) <= JUMP_SLACK_SEC) return false;
  // A single kill has already been announced, so it is not summarised again.
  const isLone = kills === 1 && fight.heroes.length >= 5;
  return kills >= 2 || (isLone && discourse.takeTopic('lone_kill_recap', nowSec, LONE_KILL_RECAP_SEC));
}

function largestCluster({ state: { telemetry } }: CasterDirector, moment: Moment): Cluster | undefined {
  const fight = moment.hud.spectateAnalytics?.teamfight;
  if (!fight?.active) return undefined;
  const changeOf = (hero: Hero) => telemetry.getHeroDelta(hero, moment.nowSec);
  let largest: Cluster | undefined;
  for (const hero of moment.inSight) {
    if (changeOf(hero).dmgDelta <= 0) continue;
    const others = moment.inSight.filter((other) => other !== hero && isWithin(other, hero, CLUSTER_REACH));
    const cluster: Cluster = [hero, ...others];
    if (cluster.length < (largest?.length ?? 0) || others.every(({ team }) => team === hero.team)) continue;
    if (cluster.reduce((heat, one) => heat + changeOf(one).hpDropPct, 0) >= LEAST_HEALTH_LOST)
      largest = cluster;
  }
  return largest;
}

function describeCluster(moment: Moment, cluster: Cluster, named: Hero = cluster[0]) {
  const count = cluster.length;
  const heads = countHeads(cluster, named.team);
  const { words } = moment.script;
  return {
    count,
    zone: moment.describeLiveZoneZh(cluster[0]),
    sides: heads.sides,
    matchUp: words.matchUp(heads),
    fightWord: words.fightWord[count >= 3 ? 'teamfight' : 'duel'],
  };
}

function callLiveTeamfight(
  desk: CasterDirector,
  moment: Moment,
  headline: FightHeadline & { cluster: Cluster },
): void {
  const { fight, cluster, ...guards } = headline;
  const [anchor] = cluster;
  const words = describeCluster(moment, cluster);
  const { zone, count } = words;
  const heroIds = cluster.map(({ id }) => id);
  const { briefs, captions, heroLines } = moment.script;
  desk.state.lastFightCallSec = moment.nowSec;
  if (desk.localLlmOnline) {
    desk.writer.queueOrDispatchLocal4b(moment, {
      ...guards,
      zone,
      priority: 4,
      maxTurns: 2,
      triggerCheer: true,
      event: 'teamfight_live',
      detail: briefs.liveFight({ count, blue: fight.blueKills, red: fight.redKills }),
      focusAnchor: { x: anchor.x, y: anchor.y },
      priorityHeroIds: heroIds.slice(0, 4),
      cameraCue: cueAt(anchor, anchor.id, {
        moveCamera: true,
        priority: 3,
        caption: captions.brawl({ zone, count }),
      }),
    });
    return;
  }
  const context = {
    ...words,
    hero: moment.nameOf(anchor),
    skill: findRecentSkillByHero(moment, anchor.id, 2),
  };
  const leads = heroLines.fightLead.map((template) => template(context));
  desk.queue.enqueueSequence([
    {
      ...guards,
      casterId: 'xuanxiao',
      emotion: 'climax',
      priority: 4,
      maxAgeMs: 4500,
      key: `tf_live_${Math.round(fight.startTimeSec)}`,
      text: desk.queue.pickUnheard('fight_lead', leads, fight.startTimeSec),
      cameraCue: cueAt(anchor, anchor.id, {
        heroIds,
        moveCamera: !moment.isOnCamera(anchor, 1450),
        priority: count > 2 ? 3 : 2,
        caption: captions.fight(words),
      }),
    },
  ]);
}

function enqueueTeamfightRecap(
  desk: CasterDirector,
  moment: Moment,
  { fight, ...guards }: FightHeadline,
): void {
  const trade = fightTrade(fight, moment);
  const { briefs, heroLines, words } = moment.script;
  if (desk.localLlmOnline) {
    desk.writer.queueOrDispatchLocal4b(moment, {
      ...guards,
      zone: '',
      priority: 4,
      maxTurns: 2,
      event: 'teamfight_recap',
      detail: briefs.fightOver(trade),
      triggerCheer: Math.abs(fight.blueKills - fight.redKills) >= 2,
    });
    return;
  }
  const top = fight.heroes.reduce((best, row) => (row.damage > best.damage ? row : best));
  const dealer = moment.hero(top.entityId);
  // Directly after the winners' name, a hero mentioned alone would seem to belong to them.
  const hasLost = (fight.blueKills - fight.redKills) * (top.team === 'blue' ? 1 : -1) < 0;
  const name = dealer ? moment.nameOf(dealer) : top.name;
  const hero = hasLost ? words.ofLosers(name) : name;
  const damage = Math.round(top.damage);
  const context = { trade, hero, damage, count: fight.heroes.length, seconds: Math.round(fight.durationSec) };
  // The fight's summary covers the whole map, so a hero without a kill may have fought elsewhere.
  const bank = top.kills > 0 && damage >= GREAT_DAMAGE ? 'fightCarried' : 'fightRecap';
  const recaps = heroLines[bank].map((template) => template(context));
  const text = desk.queue.pickUnheard(bank, recaps, fight.startTimeSec);
  const key = `tf_recap_${Math.round(fight.startTimeSec)}`;
  desk.queue.enqueueSequence([
    { ...guards, key, text, casterId: 'moyuan', emotion: 'calm', priority: 4, maxAgeMs: 8500 },
  ]);
}
