import type { CasterDirector } from '#app/caster/caster-director';
import { heroSkillName } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
import { formatCasterClock } from '#app/caster/facts/wording';
import { LANE_NAMES } from '#app/caster/facts/zones';
import {
  type CasterCameraHero,
  type CasterLlmRequest,
  describeScoreboard,
  quoteLine,
} from '#app/caster/language-model/caster-request';
import { type Foresight, goldDiffOf } from '#app/caster/lookahead/foresight';
import type { LookaheadPlan } from '#app/caster/lookahead/plan';
import { nearestFirst } from '#app/caster/moment';
import type { LookaheadBeat, LookaheadHeroFact } from '#battle/host/lookahead-beat';
import { isWithin } from '#core/kernel/geometry';
import { PLAY_TEAMS } from '#core/model/basics';

type Fact = LookaheadHeroFact;
type TeamNames = Foresight['teamNames'];

/** A plan's heroes in their beat. */
interface Focus {
  beat: LookaheadBeat;
  matchSec: number;
  heroes: Fact[];
  isStrict: boolean;
}

const MINIONS_FROM_SEC = 84;
const ROLE_LABELS = { top: '上单', jungle: '打野', mid: '中单', bot: '射手', support: '辅助' } as const;

export function buildLookaheadCasterRequest(
  desk: CasterDirector,
  beat: LookaheadBeat,
  plan: LookaheadPlan,
): CasterLlmRequest {
  const { foresight, recentTranscript } = desk.state;
  const { teamNames } = foresight;
  const { briefing } = plan;
  const { tierKey, aiTier, tierTitle } = desk.matchContext ?? {};
  const matchSec = Math.max(0, Math.round(plan.targetSec));
  const heroes = cameraHeroesOf(beat, plan);
  const goldTrend2m = foresight.goldTrendAt(beat);
  const lines = [...recentTranscript.slice(-8), ...desk.schedule.lines.slice(-8)];
  const storyline =
    briefing.broadcastMode !== 'opening_chat' && buildMatchStorylineZh(beat, goldTrend2m, teamNames);
  return {
    ...describeScoreboard(beat, matchSec, teamNames),
    ...briefing,
    style: desk.style,
    phase: matchSec < 480 ? 'early' : matchSec < 1080 ? 'mid' : 'late',
    combatActive: briefing.scenePhase === 'live_combat',
    minionsInLane: beat.minionsInLane || matchSec >= MINIONS_FROM_SEC,
    minHeroHpPct: Math.min(100, ...heroes.map(({ hpPct }) => hpPct)),
    goldDiff: goldDiffOf(beat),
    goldTrend2m,
    cameraHeroes: heroes.map((hero) => describeHero(hero, teamNames)),
    rosterHeroNames: beat.heroes.map(({ name }) => name),
    laneBoard: briefing.broadcastMode === 'match_recap' ? laneBoard(beat) : [],
    objectiveClock: objectiveClock(beat, matchSec),
    storyChain: storyChain(foresight, plan),
    prevDialogue: lines.slice(-2).map(quoteLine),
    recentLines: lines.slice(-14).map(({ text }) => text),
    tacticalSignals: extractTacticalSignals(
      { beat, matchSec, heroes, isStrict: plan.strictFocusOnly === true },
      teamNames,
    ),
    storyline: storyline || foresight.compThesis,
    tierKey: tierKey || aiTier || undefined,
    tierTitle: tierTitle || undefined,
  };
}

function cameraHeroesOf(
  { heroes }: LookaheadBeat,
  { priorityHeroIds, focusAnchor, strictFocusOnly }: LookaheadPlan,
): Fact[] {
  const listed = priorityHeroIds.flatMap((id) => heroes.find((hero) => hero.id === id) ?? []);
  const others = heroes.filter((hero) => !listed.includes(hero));
  const worthOf = ({ kills, assists, cs }: Fact) => 3 * kills + assists + cs / 15;
  const [reach, enough] = strictFocusOnly ? [1650, 1] : [2200, 2];
  for (const hero of focusAnchor
    ? nearestFirst(others, focusAnchor)
    : others.sort((a, b) => worthOf(b) - worthOf(a))) {
    if (focusAnchor && listed.length >= enough && !isWithin(hero, focusAnchor, reach)) break;
    listed.push(hero);
  }
  return listed.slice(0, 4);
}

function describeHero(fact: Fact, teamNames: TeamNames): CasterCameraHero {
  const { name, lv, hpPct, cs, gold, flashCd } = fact;
  return {
    ...{ hero: name, player: name, persona: '', lv, hpPct, cs, gold, flashCd },
    team: teamNames[fact.team],
    role: ROLE_LABELS[fact.role],
    kda: kdaOf(fact),
    ultReady: lv >= 6 && fact.ultReady,
    hasTp: fact.tpCd === 0,
    skills: (lv >= 6 ? [0, 1, 2, 3] : [0, 1, 2]).flatMap((slot) => heroSkillName(fact.heroId, slot) ?? []),
  };
}

function kdaOf({ kills, deaths, assists }: Fact): string {
  return `${kills}/${deaths}/${assists}`;
}

/** Blue's and red's. */
function matchUp({ heroes }: LookaheadBeat, role: string): (Fact | undefined)[] {
  return PLAY_TEAMS.map((side) => heroes.find((hero) => hero.team === side && hero.role === role));
}

function laneBoard(beat: LookaheadBeat): string[] {
  const describe = (hero?: Fact) =>
    hero ? `${hero.name}${kdaOf(hero)}(${hero.completedItems.length}件套)` : '-';
  return Object.entries(ROLE_LABELS).map(
    ([role, label]) => `${label}：${matchUp(beat, role).map(describe).join(' vs ')}`,
  );
}

function objectiveClock(beat: LookaheadBeat, matchSec: number): string {
  const countdown = (name: string, fromSec: number, leftSec: number) =>
    matchSec >= fromSec && leftSec >= 1 && leftSec <= 50 && `${name}还有${leftSec}秒刷新`;
  const inPit = (beat.baronAlive && '九渊大龙在场') || (beat.pioneerAlive && '裂隙先锋在场');
  return [
    beat.dragonAlive ? '元素灵龙在场' : countdown('小龙', 250, beat.dragonRespawnSec),
    inPit || countdown(matchSec < 1100 ? '裂隙先锋' : '九渊大龙', 460, beat.baronRespawnSec),
  ]
    .filter(Boolean)
    .join('；');
}

/** Without the first blood, which the model would claim again. */
function storyChain(
  { events }: Foresight,
  { targetSec, strictFocusOnly, focusAnchor }: LookaheadPlan,
): string[] {
  return events
    .filter(
      ({ kind, timeSec }) => kind !== 'level_6' && timeSec >= targetSec - 16 && timeSec < targetSec - 1.5,
    )
    .filter((event) => !strictFocusOnly || !focusAnchor || isWithin(event, focusAnchor, 2800))
    .slice(-2)
    .map(
      ({ timeSec, detail }) => `${formatCasterClock(timeSec)} ${detail.replace(/，?拿下一血[！!]?/g, '')}`,
    );
}

function buildMatchStorylineZh(beat: LookaheadBeat, trend: number, teamNames: TeamNames): string {
  if (beat.simTimeSec < 120) return '';
  const who = ({ team, name }: Fact) => teamNames[team] + name;
  const core = bestOf(
    beat.heroes,
    ({ kills, assists, deaths, gold }) => 3 * kills + assists - deaths + gold / 1800,
  );
  const items = core?.completedItems.length ?? 0;
  const starved = bestOf(
    beat.heroes.filter(({ kills, deaths }) => deaths >= 2 && deaths > kills + 1),
    ({ deaths }) => deaths,
  );
  const onSoulPoint = PLAY_TEAMS.find((side) => beat[`${side}Dragons`] >= 3);
  const swing = trend * goldDiffOf(beat) < 0 ? '连续追回经济' : '持续滚大雪球';
  return [
    core &&
      (core.kills >= 2 || items >= 2) &&
      `全场最肥核心：${who(core)}${core.kills}杀${core.deaths}死${items >= 2 ? `(${items}件套)` : ''}`,
    starved && `${who(starved)}已阵亡${starved.deaths}次发育受阻`,
    Math.abs(trend) >= 900 && `近两分钟${teamNames[trend > 0 ? 'blue' : 'red']}${swing}`,
    onSoulPoint && `${teamNames[onSoulPoint]}手握三条小龙进入龙魂听牌`,
  ]
    .filter(Boolean)
    .slice(0, 2)
    .join('；');
}

function extractTacticalSignals(focus: Focus, teamNames: TeamNames): string[] {
  if (focus.matchSec < MINIONS_FROM_SEC) return [];
  const signals = [levelGap(focus), spellSignal(focus), itemSignal(focus)];
  if (!focus.isStrict) signals.push(lanePriority(focus.beat, teamNames), junglers(focus.beat));
  return signals.flatMap((signal) => signal ?? []).slice(0, focus.isStrict ? 2 : 3);
}

function levelGap({ beat, heroes, isStrict }: Focus): string | undefined {
  for (const role of ['top', 'mid', 'bot'] as const) {
    const pair = matchUp(beat, role).flatMap((hero) => (hero?.alive ? hero : []));
    const [high, low] = pair.toSorted((a, b) => b.lv - a.lv);
    const shown = pair.filter((hero) => heroes.includes(hero)).length;
    if (!high || !low || high.lv === low.lv || shown < (isStrict ? 2 : Math.min(1, heroes.length))) continue;
    const note = high.lv >= 6 && low.lv < 6 ? '（有大招，对面还没到六级没有大招）' : '（卡了一波等级差）';
    return `${ROLE_LABELS[role]}${high.name}${high.lv}级打${low.name}${low.lv}级${note}`;
  }
  return undefined;
}

function spellSignal({ heroes, matchSec, isStrict }: Focus): string | undefined {
  for (const { name, role, lv, flashCd, ultCd, tpCd } of heroes.filter(({ alive }) => alive)) {
    if (flashCd >= 15) return `${name}目前没闪现${lv >= 6 && ultCd > 8 ? '也没大招' : ''}，走位不能太深`;
    if (!isStrict && role === 'top' && tpCd === 0 && matchSec >= 180)
      return `${name}手里握着传送，换血或边线支援更主动`;
  }
  return undefined;
}

function itemSignal({ heroes, matchSec, isStrict }: Focus): string | undefined {
  const { name, completedItems: items = [] } =
    bestOf(heroes, ({ completedItems }) => completedItems.length) ?? {};
  const stage = ['第一件成装', '两件套', '三件套'][Math.min(3, items.length) - 1];
  if (stage) return `${name}已做出${stage}（${items.slice(-2).join('、')}），正处强势期`;
  return !isStrict && matchSec >= 300 ? '双方核心还没出齐核心大件，现阶段更偏发育运营' : undefined;
}

function lanePriority({ lanePrio, minionsInLane }: LookaheadBeat, teamNames: TeamNames): string | undefined {
  for (const lane of ['mid', 'bot', 'top'] as const) {
    const side = lanePrio[lane];
    if (minionsInLane && side !== 'even')
      return `${LANE_NAMES[lane]}${teamNames[side]}有线权，可以先推先动靠河道`;
  }
  return undefined;
}

function junglers(beat: LookaheadBeat): string | undefined {
  const [blue, red] = matchUp(beat, 'jungle');
  const where = ({ name, x, y }: Fact) =>
    `${name}在${y - x > 1600 ? '上半区' : x - y > 1600 ? '下半区' : '中路河道附近'}`;
  return blue?.alive && red?.alive ? `打野动向：${where(blue)}，${where(red)}` : undefined;
}
