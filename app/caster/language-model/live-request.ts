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
const BURST_EVENTS: ReadonlySet<string> = new Set([...COMBAT_EVENTS, 'teamfight_recap', 'turret_siege']);
const SEAT_LABELS = ['上单', '打野', '中单', '下路', '辅助'];
const OPENING_STORIES: Partial<Record<ScenePhase, string>> = {
  fountain_start: '比赛刚开局，双方仍在泉水购买出门装等待结界开启。',
  lv1_setup: '双方刚出泉水正在进行一级野区站位与视野防守，小兵尚未到达线上。',
};

export function buildLocalCasterRequest(
  { state, style }: Pick<CasterDirector, 'state' | 'style'>,
  moment: Moment,
  options: CasterDispatchOptions,
): CasterLlmRequest {
  const { nowSec, hud, roster } = moment;
  const { event, detail: eventDetail, viewerQuestion, killerName, victimName } = options;
  const { heroes, zone } = focusOf(moment, options);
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
    .map(({ team, heroName, itemName }) => `${team}${heroName}刚做出【${itemName}】`);
  const knowsGold = moment.goldGap !== undefined;
  return {
    ...describeScoreboard(hud, nowSec, moment.teamNames),
    ...{ style, zone, event, eventDetail, viewerQuestion, killerName, victimName },
    ...{ scenePhase, combatActive, minionsInLane, minHeroHpPct, broadcastMode },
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
      .map(quoteLine),
    storyline: OPENING_STORIES[scenePhase] ?? state.storyline.buildStorylineSummary(moment),
    recentLines: state.recentTranscript.slice(-14).map(({ text }) => text),
  };
}

function focusOf(moment: Moment, options: CasterDispatchOptions): { heroes: Hero[]; zone: string } {
  const { event, zone, focusAnchor, priorityHeroIds = [] } = options;
  const named = priorityHeroIds.flatMap((id) => moment.hero(id) ?? []);
  const near = focusAnchor ? nearestFirst(moment.heroesNear(focusAnchor, 1850), focusAnchor) : [];
  const heroes = [
    [...new Set([...named, ...near])],
    moment.getOnCameraHeroes(1750),
    WHOLE_MATCH_EVENTS.has(event) ? moment.inSight : [],
  ].find(({ length }) => length > 0);
  if (heroes) return { heroes: heroes.slice(0, MOST_HEROES), zone };
  const nearest = nearestFirst(moment.inSight, moment.camera).slice(0, 2);
  return { heroes: nearest, zone: nearest[0] ? moment.describeLiveZoneZh(nearest[0]) : zone };
}

function isFighting({ telemetry }: MatchState, moment: Moment, heroes: Hero[]): boolean {
  const drop = Math.max(0, ...heroes.map((hero) => telemetry.getHeroDelta(hero, moment.nowSec).hpDropPct));
  const isClose = heroes.some((hero) =>
    moment.enemiesNear(hero.team, hero, 960).some((foe) => heroes.includes(foe)),
  );
  return drop >= 10 || (isClose && (drop >= 6 || heroes.some((hero) => hpPercent(hero) < 88)));
}

function scenePhaseOf({ nowSec, map }: Moment, heroes: Hero[], combatActive: boolean): ScenePhase {
  // Later on, heroes in a fountain have only come home: the match has not just begun.
  const areHome = nowSec < 85 && heroes.length > 0 && heroes.every((hero) => !isOnPlayfield(map, hero));
  if (nowSec < 18 || areHome) return 'fountain_start';
  if (combatActive) return 'live_combat';
  return nowSec < 85 ? 'lv1_setup' : 'peaceful_farm';
}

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
  const name = moment.nameOf(hero);
  return {
    hero: name,
    player: name.endsWith(hero.name) ? handle : hero.name,
    persona: tellsPersona ? `${playstyleZh}；${offGameTraitZh}` : roleHint,
    team: moment.teamName(hero.team),
    role: roleHint,
    lv: hero.level,
    hpPct: hpPercent(hero),
    kda: `${hero.kills}/${hero.deaths}/${hero.assists}`,
    cs: hero.cs,
    gold: Math.round(hero.gold),
    ultReady: isUltimateReady(hero),
    flashCd: flashSecOf(hero),
    skills: [0, 1, 2, 3].flatMap((slot) => heroSkillName(hero.heroId, slot) ?? []),
  };
}

function flashSecOf(hero: Hero): number {
  return Math.max(0, Math.round(spellCooldownLeft(hero, 's_flash') ?? 0));
}

function goldTrend({ hud }: Moment): number {
  const timeline = hud.spectateAnalytics?.goldTimeline ?? [];
  const last = timeline.at(-1);
  const base = last && timeline.find(({ timeSec }) => last.timeSec - timeSec <= 125);
  return last && base ? Math.round(last.diff - base.diff) : 0;
}

function laneBoard(moment: Moment): string[] {
  const [blue = [], red = []] = PLAY_TEAMS.map((side) => moment.roster.filter(({ team }) => team === side));
  const describe = (hero: Hero | undefined): string => {
    if (!hero) return '空缺';
    const form = `${hero.cs}刀/${hero.kills}-${hero.deaths}-${hero.assists}`;
    const state = hero.alive
      ? `${hero.level}级/${form}/${hpPercent(hero)}%血`
      : `阵亡${Math.ceil(hero.respawnSec)}秒/${form}`;
    return `${moment.nameOf(hero)}(${state})`;
  };
  return Array.from(
    { length: Math.max(blue.length, red.length) },
    (_, seat) =>
      `${SEAT_LABELS[seat] ?? `分路${seat + 1}`}: 蓝[${describe(blue[seat])}] vs 红[${describe(red[seat])}]`,
  );
}

function summonerAlerts(moment: Moment): string[] {
  const alerts: string[] = [];
  for (const hero of moment.inSight) {
    const who = moment.teamName(hero.team) + moment.nameOf(hero);
    if (flashSecOf(hero) >= 15) alerts.push(`${who}闪现冷却剩${flashSecOf(hero)}秒`);
    else if (hero.level >= 6 && isUltimateReady(hero) && alerts.length < 4) alerts.push(`${who}大招已就绪`);
  }
  return alerts.slice(0, 5);
}

function objectiveClock({ hud, nowSec, roster }: Moment): string {
  const [blue, red] = PLAY_TEAMS.map(
    (side) => roster.filter(({ team, alive }) => alive && team === side).length,
  );
  const find = (called: RegExp) =>
    hud.units.find(({ kind, alive, name }) => kind === 'monster' && alive && called.test(name));
  const [dragon, baron] = [find(/元素|灵龙|太古|远古/), find(/大龙|先锋/)];
  const countdown = (name: string, fromSec: number, leftSec = 0) =>
    nowSec >= fromSec && leftSec > 0 && leftSec <= 65 && `${name}${Math.ceil(leftSec)}秒后刷新`;
  const notes =
    nowSec < 250 && !dragon && !baron
      ? ['前期对线阶段']
      : [
          dragon ? '小龙在场可争夺' : countdown('小龙', 240, hud.dragonRespawnSec),
          baron ? `${baron.name}在场` : countdown('大龙/先锋', 440, hud.baronRespawnSec),
        ];
  return [`存活蓝${blue}v红${red}`, ...notes].filter(Boolean).join('；');
}
