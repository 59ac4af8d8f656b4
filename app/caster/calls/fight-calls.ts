import { HEAD_COUNT } from '#app/caster/calls/clash-calls';
import { cueAt } from '#app/caster/calls/cues';
import { fightHeadlineKey } from '#app/caster/calls/headline-keys';
import { findRecentSkillByHero } from '#app/caster/calls/skill-calls';
import type { CasterDirector } from '#app/caster/caster-director';
import { fightTrade } from '#app/caster/facts/wording';
import type { MatchState } from '#app/caster/match-state';
import type { Hero, Moment } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import type { TeamfightSummary } from '#shared/view/spectate-records';

/** A hero who is fighting, followed by the other fighters around it. */
type Cluster = [anchor: Hero, ...others: Hero[]];

interface FightHeadline {
  fight: TeamfightSummary;
  headlineKey: string;
  stillValid(moment: Moment): boolean;
}

const CLUSTER_REACH = 1800;
const LEAST_DAMAGE = 450;
const RECAP_WITHIN_SEC = 15;
const JUMP_SLACK_SEC = 2;
const GREAT_DAMAGE = 1800;

/** Announces a fight of several heroes once while it lasts, and sums it up once afterwards. */
export function reportTeamfight(desk: CasterDirector, moment: Moment, hasKillNews: boolean): boolean {
  const { state } = desk;
  const fight = moment.hud.spectateAnalytics?.teamfight;
  if (!fight || fight.heroes.length < 3 || !isWorthCalling(state, fight, moment)) return false;
  const { active, startTimeSec } = fight;
  const headlineKey = fightHeadlineKey(state, fight, moment);
  if ((active && hasKillNews) || !desk.reserveHeadline(headlineKey)) return false;

  state.lastHeadlineSec = moment.nowSec;
  const stillValid = ({ hud }: Moment) => {
    const shown = hud.spectateAnalytics?.teamfight;
    return shown?.startTimeSec === startTimeSec && shown.active === active;
  };
  const headline = { fight, headlineKey, stillValid };
  if (active) callLiveTeamfight(desk, moment, headline);
  else enqueueTeamfightRecap(desk, moment, headline);
  return true;
}

function isWorthCalling(
  { watchingSinceSec }: MatchState,
  fight: TeamfightSummary,
  { nowSec }: Moment,
): boolean {
  const kills = fight.blueKills + fight.redKills;
  if (fight.active) return kills > 0 || fight.blueDamage + fight.redDamage >= LEAST_DAMAGE;
  if (nowSec - fight.startTimeSec - fight.durationSec > RECAP_WITHIN_SEC) return false;
  // The summary of a fight that was under way at a jump in time begins with the jump, so it is incomplete.
  if (Math.abs(fight.startTimeSec - watchingSinceSec) <= JUMP_SLACK_SEC) return false;
  return kills >= 2 || (kills === 1 && fight.heroes.length >= 5);
}

function largestCluster(fighters: readonly Hero[]): Cluster | undefined {
  let largest: Cluster | undefined;
  for (const hero of fighters) {
    const others = fighters.filter((other) => other !== hero && isWithin(other, hero, CLUSTER_REACH));
    if (others.length >= (largest?.length ?? 0) && others.some(({ team }) => team !== hero.team))
      largest = [hero, ...others];
  }
  return largest;
}

function livingFighters(moment: Moment, { heroes }: TeamfightSummary): Hero[] {
  return heroes.flatMap(({ entityId }) => {
    const hero = moment.hero(entityId);
    return hero?.alive ? hero : [];
  });
}

function callLiveTeamfight(desk: CasterDirector, moment: Moment, { fight, ...guards }: FightHeadline): void {
  const { briefs, captions, heroLines, words } = moment.script;
  const living = livingFighters(moment, fight);
  const cluster = largestCluster(living);
  const anchor = cluster?.[0] ?? living[0] ?? moment.hero(fight.heroes[0]?.entityId);
  const zone = cluster ? moment.describeLiveZoneZh(cluster[0]) : '';
  const all = fight.heroes.length;
  const detail = briefs.liveFight({ count: all, blue: fight.blueKills, red: fight.redKills });
  if (desk.localLlmOnline) {
    desk.writer.queueOrDispatchLocal4b(moment, {
      ...guards,
      zone,
      detail,
      priority: 4,
      maxTurns: 2,
      triggerCheer: true,
      event: 'teamfight_live',
      focusAnchor: anchor && { x: anchor.x, y: anchor.y },
      priorityHeroIds: (cluster ?? []).slice(0, 4).map(({ id }) => id),
      cameraCue:
        anchor &&
        cueAt(anchor, anchor.id, {
          moveCamera: cluster !== undefined,
          priority: 3,
          caption: captions.brawl({ zone, count: cluster?.length === 2 ? 2 : all }),
        }),
    });
    return;
  }
  const line = {
    ...guards,
    casterId: 'xuanxiao',
    emotion: 'climax',
    priority: 4,
    maxAgeMs: 4500,
    key: `tf_live_${Math.round(fight.startTimeSec)}`,
  } as const;
  if (!anchor || !cluster) {
    desk.queue.enqueueSequence([{ ...line, text: detail }]);
    return;
  }
  const count = cluster.length;
  const blue = cluster.filter(({ team }) => team === 'blue').length;
  const sides = { blue, red: count - blue };
  const fightWord = words.fightWord[count >= 3 ? 'teamfight' : 'duel'];
  const matchUp = words.matchUp(sides);
  const context = {
    zone,
    count,
    fightWord,
    matchUp,
    hero: moment.nameOf(anchor),
    skill: findRecentSkillByHero(moment, anchor.id, 2),
  };
  const { discourse } = desk.state;
  const leads = heroLines.fightLead.map((template) => template(context));
  const text = discourse.canEmitTopic(HEAD_COUNT.topic, moment.nowSec, HEAD_COUNT.everySec)
    ? desk.queue.pickUnheard('fight_lead', leads, fight.startTimeSec)
    : desk.queue.pickUnheard(
        'counted_fight_lead',
        leads.filter((lead) => !lead.includes(matchUp)),
        fight.startTimeSec,
      );
  if (text.includes(matchUp)) discourse.markTopic(HEAD_COUNT.topic, moment.nowSec);
  desk.queue.enqueueSequence([
    {
      ...line,
      text,
      cameraCue: cueAt(anchor, anchor.id, {
        heroIds: cluster.map(({ id }) => id),
        moveCamera: !moment.isOnCamera(anchor, 1450),
        priority: count > 2 ? 3 : 2,
        caption: captions.fight({ zone, fightWord, sides: `${sides.blue}v${sides.red}` }),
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
    const cluster = largestCluster(livingFighters(moment, fight));
    const zone = cluster ? moment.describeLiveZoneZh(cluster[0]) : '';
    desk.writer.queueOrDispatchLocal4b(moment, {
      ...guards,
      zone,
      priority: 4,
      maxTurns: 2,
      event: 'teamfight_recap',
      detail: briefs.fightOver({ zone, trade }),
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
  const bank = top.damage >= GREAT_DAMAGE ? 'fightCarried' : 'fightRecap';
  const recaps = heroLines[bank].map((template) => template(context));
  const text = desk.queue.pickUnheard(bank, recaps, fight.startTimeSec);
  const key = `tf_recap_${Math.round(fight.startTimeSec)}`;
  desk.queue.enqueueSequence([
    { ...guards, key, text, casterId: 'moyuan', emotion: 'calm', priority: 4, maxAgeMs: 8500 },
  ]);
}
