/*
 * Turns one moment of the match and one event into the request that the line writer sends to the
 * model. It first chooses the heroes and the zone to talk about; combat, scene phase and broadcast
 * mode are then derived in that order, each from the results before it. Those results decide which
 * optional facts go in, so that the model is not given details that don't suit the scene. Nothing
 * is sent from here.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { heroSkillName, hpPercent, isUltimateReady, spellCooldownLeft } from '#app/caster/facts/hero-facts';
import { describeGoldLead } from '#app/caster/facts/wording';
import { isOnPlayfield } from '#app/caster/facts/zones';
import {
  type BroadcastMode,
  type CasterCameraHero,
  type CasterLlmRequest,
  describeScoreboard,
  quoteLine,
  type ScenePhase,
} from '#app/caster/language-model/caster-request';
import type { CasterDispatchOptions } from '#app/caster/language-model/dispatch-options';
import type { MatchState } from '#app/caster/match-state';
import { type Hero, type Moment, nearestFirst } from '#app/caster/moment';
import { PLAY_TEAMS } from '#core/model/basics';

const MOST_HEROES = 4;
const MINIONS_FROM_SEC = 82;
const WHOLE_MATCH_EVENTS: ReadonlySet<string> = new Set(['draft_open', 'match_recap', 'victory']);
const COMBAT_EVENTS = [
  'first_blood',
  'solo_kill',
  'teamfight_live',
  'epic_fight',
  'epic_objective',
  'skill_clutch',
  'victory',
];
/**
 * The two extra events count as combat but do not bring the burst_combat mode: a teamfight_recap
 * sets combatActive and is still told as desk_flow.
 */
const BURST_EVENTS: ReadonlySet<string> = new Set([...COMBAT_EVENTS, 'teamfight_recap', 'turret_siege']);

export function buildLocalCasterRequest(
  { state, style, script }: Pick<CasterDirector, 'state' | 'style' | 'script'>,
  moment: Moment,
  options: CasterDispatchOptions,
): CasterLlmRequest {
  const { nowSec, hud, roster } = moment;
  const { briefs, name } = script;
  // Only these phases have a fixed storyline; for the others the lookup is undefined and the
  // summary of the match so far is used.
  const openings: Partial<Record<ScenePhase, string>> = {
    fountain_start: briefs.fountain,
    lv1_setup: briefs.levelOne,
  };
  const { event, detail: eventDetail, viewerQuestion, killerName, victimName } = options;
  const { heroes, zone } = focusOf(moment, options);
  // The leading 100 is the answer when there are no heroes; Math.min of nothing would be Infinity.
  const minHeroHpPct = Math.min(100, ...heroes.map(hpPercent));
  const combatActive = BURST_EVENTS.has(event) || isFighting(state, moment, heroes);
  const scenePhase = scenePhaseOf(moment, heroes, combatActive);
  const broadcastMode = broadcastModeOf(event, scenePhase);
  const minionsInLane = nowSec >= MINIONS_FROM_SEC;
  const tellsPersona = scenePhase === 'live_combat' || event === 'downtime_banter';
  const storyChain = state.liveStory.getRelevantStoryChain(
    nowSec,
    zone,
    heroes.map(({ id }) => id),
  );
  const itemNotes = state.liveStory.recentItemSpikes
    .slice(-2)
    .map(({ team, heroName: hero, itemName: item }) => briefs.newItem({ team, hero, item }));
  // When the gold gap is unknown, both gold numbers are sent as 0, so 0 can mean either even or
  // unknown.
  const knowsGold = moment.goldGap !== undefined;
  return {
    ...describeScoreboard(script, hud, nowSec, moment.teamNames),
    style,
    zone: name(zone),
    event,
    eventDetail,
    viewerQuestion,
    killerName,
    victimName,
    scenePhase,
    combatActive,
    minionsInLane,
    minHeroHpPct,
    broadcastMode,
    ...(minionsInLane &&
      event === 'match_recap' && { laneBoard: laneBoard(moment), summonerAlerts: summonerAlerts(moment) }),
    phase: nowSec < 660 ? 'early' : nowSec < 1260 ? 'mid' : 'late',
    goldDiff: knowsGold ? describeGoldLead(moment).diff : 0,
    goldTrend2m: knowsGold ? goldTrend(moment) : 0,
    cameraHeroes: heroes.map((hero) => describeHero(state, moment, { hero, tellsPersona })),
    rosterHeroNames: roster.map((hero) => moment.nameOf(hero)),
    objectiveClock: objectiveClock(moment),
    maxTurns: options.maxTurns ?? (event === 'skill_clutch' && broadcastMode === 'burst_combat' ? 1 : 2),
    storyChain: nowSec >= 22 && storyChain.length > 0 ? storyChain : undefined,
    itemNotes: nowSec >= 180 && itemNotes.length > 0 ? itemNotes : undefined,
    prevDialogue: state.recentTranscript
      .filter(({ startedAtMatchSec }) => nowSec - startedAtMatchSec <= 30)
      .slice(-2)
      .map((line) => quoteLine(script, line)),
    storyline: openings[scenePhase] ?? state.storyline.buildStorylineSummary(moment),
    recentLines: state.recentTranscript.slice(-14).map(({ text }) => text),
  };
}

/**
 * The first list with anyone in it wins, and the lists are not merged: heroes named by the event
 * and those near its anchor, then those on camera, then, for whole-match events, everyone in
 * sight.
 */
function focusOf(moment: Moment, options: CasterDispatchOptions): { heroes: Hero[]; zone: string } {
  const { event, zone, focusAnchor, priorityHeroIds = [] } = options;
  // Ids that match no hero are dropped. Named heroes come first in the Set below, so they survive
  // the cut to four.
  const named = priorityHeroIds.flatMap((id) => moment.hero(id) ?? []);
  const near = focusAnchor ? nearestFirst(moment.heroesNear(focusAnchor, 1850), focusAnchor) : [];
  const heroes = [
    [...new Set([...named, ...near])],
    moment.getOnCameraHeroes(1750),
    WHOLE_MATCH_EVENTS.has(event) ? moment.inSight : [],
  ].find(({ length }) => length > 0);
  if (heroes) return { heroes: heroes.slice(0, MOST_HEROES), zone };
  // With nobody in focus, the two heroes nearest the camera are used, and the zone becomes that of
  // the nearest, so that place and heroes agree.
  const nearest = nearestFirst(moment.inSight, moment.camera).slice(0, 2);
  return { heroes: nearest, zone: nearest[0] ? moment.describeLiveZoneZh(nearest[0]) : zone };
}

/**
 * A health drop of 10 points is enough by itself. A smaller one needs two enemies within 960 of
 * each other, both in focus, and then either a drop of 6 or somebody below 88%. So a drop of 7
 * counts between close enemies but not for a hero alone.
 */
function isFighting({ telemetry }: MatchState, moment: Moment, heroes: Hero[]): boolean {
  const drop = Math.max(0, ...heroes.map((hero) => telemetry.getHeroDelta(hero, moment.nowSec).hpDropPct));
  const isClose = heroes.some((hero) =>
    moment.enemiesNear(hero.team, hero, 960).some((foe) => heroes.includes(foe)),
  );
  return drop >= 10 || (isClose && (drop >= 6 || heroes.some((hero) => hpPercent(hero) < 88)));
}

function scenePhaseOf({ nowSec, map }: Moment, heroes: Hero[], combatActive: boolean): ScenePhase {
  // Later in the match, heroes in the fountain have come home; it does not mean that the match has just
  // begun.
  const areHome = nowSec < 85 && heroes.length > 0 && heroes.every((hero) => !isOnPlayfield(map, hero));
  // Tested before combat, so the first 18 seconds are fountain_start whatever the event.
  if (nowSec < 18 || areHome) return 'fountain_start';
  if (combatActive) return 'live_combat';
  return nowSec < 85 ? 'lv1_setup' : 'peaceful_farm';
}

/**
 * The fountain phase outranks the event, so even a combat event there is told as opening_chat.
 */
function broadcastModeOf(event: string, scenePhase: ScenePhase): BroadcastMode {
  if (event === 'draft_open' || scenePhase === 'fountain_start') return 'opening_chat';
  if (event === 'match_recap') return event;
  return COMBAT_EVENTS.includes(event) ? 'burst_combat' : 'desk_flow';
}

function describeHero(
  { storyline }: MatchState,
  moment: Moment,
  { hero, tellsPersona }: { hero: Hero; tellsPersona: boolean },
): CasterCameraHero {
  const { handle, roleHint, playstyleZh, offGameTraitZh } = storyline.getProfile(hero, moment.roster);
  const { briefs, name: say } = moment.script;
  const name = moment.nameOf(hero);
  return {
    hero: name,
    player: name.endsWith(say(hero.name)) ? handle : hero.name,
    persona: tellsPersona ? briefs.joined([playstyleZh, offGameTraitZh]) : roleHint,
    team: moment.teamName(hero.team),
    role: roleHint,
    lv: hero.level,
    hpPct: hpPercent(hero),
    kda: `${hero.kills}/${hero.deaths}/${hero.assists}`,
    cs: hero.cs,
    gold: Math.round(hero.gold),
    ultReady: isUltimateReady(hero),
    flashCd: flashSecOf(hero),
    skills: [0, 1, 2, 3].flatMap((slot) => heroSkillName(hero.heroId, slot) ?? []).map(say),
  };
}

/**
 * A hero for whom no cooldown is found reads as 0, the same as one whose spell is ready.
 */
function flashSecOf(hero: Hero): number {
  return Math.max(0, Math.round(spellCooldownLeft(hero, 's_flash') ?? 0));
}

/**
 * Compares the last sample with the earliest one at most 125 seconds older. If the last is at 600
 * with a diff of 1500, and the first from 475 on has 900, the trend is 600. A lone sample is its
 * own base and gives 0.
 */
function goldTrend({ hud }: Moment): number {
  const timeline = hud.spectateAnalytics?.goldTimeline ?? [];
  const last = timeline.at(-1);
  const base = last && timeline.find(({ timeSec }) => last.timeSec - timeSec <= 125);
  return last && base ? Math.round(last.diff - base.diff) : 0;
}

/**
 * Pairs the two teams by their order in the roster, not by role. If one side is shorter, its
 * remaining seats are described as empty.
 */
function laneBoard(moment: Moment): string[] {
  const { briefs } = moment.script;
  const [blue = [], red = []] = PLAY_TEAMS.map((side) => moment.roster.filter(({ team }) => team === side));
  const describe = (hero: Hero | undefined): string => {
    if (!hero) return briefs.seatEmpty;
    const { level, cs, kills, deaths, assists, respawnSec } = hero;
    const form = briefs.seatForm({ cs, record: `${kills}-${deaths}-${assists}` });
    return hero.alive
      ? briefs.seatHero({ hero: moment.nameOf(hero), level, form, hpPct: hpPercent(hero) })
      : briefs.seatDead({ hero: moment.nameOf(hero), form, seconds: Math.ceil(respawnSec) });
  };
  return Array.from({ length: Math.max(blue.length, red.length) }, (_, seat) =>
    briefs.seatRow({
      seat: briefs.seats[seat] ?? briefs.seat(seat + 1),
      blue: describe(blue[seat]),
      red: describe(red[seat]),
    }),
  );
}

/**
 * Gives a hero at most one alert. A flash with 15 seconds or more to go comes first; a ready
 * ultimate is added only from level 6 and while there are fewer than four alerts.
 */
function summonerAlerts(moment: Moment): string[] {
  const { briefs } = moment.script;
  const alerts: string[] = [];
  for (const hero of moment.inSight) {
    const who = { team: moment.teamName(hero.team), hero: moment.nameOf(hero) };
    const seconds = flashSecOf(hero);
    if (seconds >= 15) alerts.push(briefs.flashDown({ ...who, seconds }));
    else if (hero.level >= 6 && isUltimateReady(hero) && alerts.length < 4)
      alerts.push(briefs.ultimateReady(who));
  }
  return alerts.slice(0, 5);
}

function objectiveClock({ hud, nowSec, roster, script: { briefs } }: Moment): string {
  const [blue, red] = PLAY_TEAMS.map(
    (side) => roster.filter(({ team, alive }) => alive && team === side).length,
  ) as [number, number];
  // Looks for living monsters by their raw Chinese unit names, so the patterns must follow those
  // names, whatever the language of the script.
  const find = (called: RegExp) =>
    hud.units.find(({ kind, alive, name }) => kind === 'monster' && alive && called.test(name));
  const [dragon, baron] = [find(/元素|灵龙|太古|远古/), find(/大龙|先锋/)];
  // Gives false outside its window, and the last step drops it. With 42.3 seconds left it tells
  // 43; with 66 left it says nothing yet.
  const countdown = (tell: (seconds: number) => string, fromSec: number, leftSec = 0) =>
    nowSec >= fromSec && leftSec > 0 && leftSec <= 65 && tell(Math.ceil(leftSec));
  // Before 250 seconds, with neither monster up, the laning note replaces both countdowns, even
  // though the dragon's may start at 240.
  const notes =
    nowSec < 250 && !dragon && !baron
      ? [briefs.laning]
      : [
          dragon ? briefs.dragonUp : countdown(briefs.dragonDue, 240, hud.dragonRespawnSec),
          baron ? briefs.epicUp(baron.name) : countdown(briefs.baronDue, 440, hud.baronRespawnSec),
        ];
  return briefs.joined([briefs.standing({ blue, red }), ...notes].flatMap((note) => note || []));
}
