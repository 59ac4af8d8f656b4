/*
 * Builds the request to the language model from a plan and one beat of the match. The match state
 * comes from that beat, which the caller picks for the plan's time, so the text fits the moment
 * when it will be said. The heroes in focus are chosen first, and the hero cards, the lowest
 * health and the tactical signals all rest on that list. The helpers turn one aspect each into
 * script phrases, and blank results are filtered out before phrases are joined or listed.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { heroSkillName } from '#app/caster/facts/hero-facts';
import { bestOf } from '#app/caster/facts/ranking';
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
import type { CasterScript } from '#app/caster/script/script';
import type { LookaheadBeat, LookaheadHeroFact } from '#battle/host/lookahead-beat';
import { isWithin } from '#core/kernel/geometry';
import { PLAY_TEAMS } from '#core/model/basics';

type Fact = LookaheadHeroFact;
type TeamNames = Foresight['teamNames'];

/** The heroes that a plan is about, as they are at its time. */
interface Focus {
  beat: LookaheadBeat;
  matchSec: number;
  heroes: Fact[];
  isStrict: boolean;
}

const MINIONS_FROM_SEC = 84;

export function buildLookaheadCasterRequest(
  desk: CasterDirector,
  beat: LookaheadBeat,
  plan: LookaheadPlan,
): CasterLlmRequest {
  const { foresight, recentTranscript } = desk.state;
  const { teamNames } = foresight;
  const { script } = desk;
  const { briefing } = plan;
  const { tierKey, aiTier, tierTitle } = desk.matchContext ?? {};
  const matchSec = Math.max(0, Math.round(plan.targetSec));
  const heroes = cameraHeroesOf(beat, plan);
  const goldTrend2m = foresight.goldTrendAt(beat);
  // Scheduled lines follow the spoken ones, so the last two, which are quoted as previous
  // dialogue, are scheduled lines whenever there are at least two of them.
  const lines = [...recentTranscript.slice(-8), ...desk.schedule.lines.slice(-8)];
  // The opening gets no storyline. In that case, and when the storyline is empty, the composition
  // thesis takes its place further down.
  const storyline =
    briefing.broadcastMode !== 'opening_chat' &&
    buildMatchStorylineZh(script, { beat, trend: goldTrend2m, teamNames });
  // Later keys override earlier ones, so the spoken zone name has to come after the briefing,
  // which holds the raw one. The lowest health is 100 if no hero is in focus. The phase limits
  // belong to the later phase: second 480 is already 'mid' and 1080 is 'late'.
  return {
    ...describeScoreboard(script, beat, matchSec, teamNames),
    ...briefing,
    zone: script.name(briefing.zone),
    style: desk.style,
    phase: matchSec < 480 ? 'early' : matchSec < 1080 ? 'mid' : 'late',
    combatActive: briefing.scenePhase === 'live_combat',
    minionsInLane: beat.minionsInLane || matchSec >= MINIONS_FROM_SEC,
    minHeroHpPct: Math.min(100, ...heroes.map(({ hpPct }) => hpPct)),
    goldDiff: goldDiffOf(beat),
    goldTrend2m,
    cameraHeroes: heroes.map((hero) => describeHero(script, hero, teamNames)),
    rosterHeroNames: beat.heroes.map(({ name }) => script.name(name)),
    laneBoard: briefing.broadcastMode === 'match_recap' ? laneBoard(script, beat) : [],
    objectiveClock: objectiveClock(script, beat, matchSec),
    storyChain: storyChain(script, foresight, plan),
    prevDialogue: lines.slice(-2).map((line) => quoteLine(script, line)),
    recentLines: lines.slice(-14).map(({ text }) => text),
    tacticalSignals: extractTacticalSignals(
      script,
      { beat, matchSec, heroes, isStrict: plan.strictFocusOnly === true },
      teamNames,
    ),
    storyline: storyline || foresight.compThesis,
    tierKey: tierKey || aiTier || undefined,
    tierTitle: tierTitle ? script.name(tierTitle) : undefined,
  };
}

/**
 * Returns up to four heroes: those named by the plan in its own order, then others by distance
 * from the anchor or, without an anchor, by how well they are doing.
 */
function cameraHeroesOf(
  { heroes }: LookaheadBeat,
  { priorityHeroIds, focusAnchor, strictFocusOnly }: LookaheadPlan,
): Fact[] {
  // Ids that the beat does not contain are skipped.
  const listed = priorityHeroIds.flatMap((id) => heroes.find((hero) => hero.id === id) ?? []);
  const others = heroes.filter((hero) => !listed.includes(hero));
  // Two kills, three assists and 60 cs are worth 6 + 3 + 4 = 13.
  const worthOf = ({ kills, assists, cs }: Fact) => 3 * kills + assists + cs / 15;
  const [reach, enough] = strictFocusOnly ? [1650, 1] : [2200, 2];
  // Sorting in place is harmless to the beat, because the filter above has already made a new
  // array.
  for (const hero of focusAnchor
    ? nearestFirst(others, focusAnchor)
    : others.sort((a, b) => worthOf(b) - worthOf(a))) {
    // Stopping at the first hero out of reach relies on the nearest-first order. Until enough
    // heroes are listed, even a distant one is taken, so a strict plan whose ids are all missing
    // still gets one hero.
    if (focusAnchor && listed.length >= enough && !isWithin(hero, focusAnchor, reach)) break;
    listed.push(hero);
  }
  return listed.slice(0, 4);
}

function describeHero(
  { briefs, name: say }: CasterScript,
  fact: Fact,
  teamNames: TeamNames,
): CasterCameraHero {
  const name = say(fact.name);
  const { lv, hpPct, cs, gold, flashCd } = fact;
  // Below level 6, slot 3 is left out and the ultimate counts as not ready, whatever the beat
  // says.
  return {
    hero: name,
    player: name,
    persona: '',
    lv,
    hpPct,
    cs,
    gold,
    flashCd,
    team: teamNames[fact.team],
    role: briefs.roles[fact.role],
    kda: kdaOf(fact),
    ultReady: lv >= 6 && fact.ultReady,
    hasTp: fact.tpCd === 0,
    skills: (lv >= 6 ? [0, 1, 2, 3] : [0, 1, 2])
      .flatMap((slot) => heroSkillName(fact.heroId, slot) ?? [])
      .map(say),
  };
}

function kdaOf({ kills, deaths, assists }: Fact): string {
  return `${kills}/${deaths}/${assists}`;
}

/** The heroes of both teams in a role, the blue one first. */
function matchUp({ heroes }: LookaheadBeat, role: string): (Fact | undefined)[] {
  // A missing hero leaves undefined in its place, so that callers can still take the first entry
  // as blue and the second as red.
  return PLAY_TEAMS.map((side) => heroes.find((hero) => hero.team === side && hero.role === role));
}

function laneBoard({ briefs }: CasterScript, beat: LookaheadBeat): string[] {
  const describe = (hero?: Fact) =>
    hero ? briefs.roleHero({ hero: hero.name, kda: kdaOf(hero), items: hero.completedItems.length }) : '-';
  return Object.entries(briefs.roles).map(([id, role]) => {
    const [blue, red] = matchUp(beat, id);
    return briefs.roleRow({ role, blue: describe(blue), red: describe(red) });
  });
}

function objectiveClock({ briefs }: CasterScript, beat: LookaheadBeat, matchSec: number): string {
  // Gives false unless the match has reached the given second and between 1 and 50 seconds remain.
  // False notes are dropped before joining.
  const countdown = (epicName: string, fromSec: number, seconds: number) =>
    matchSec >= fromSec && seconds >= 1 && seconds <= 50 && briefs.respawn({ epicName, seconds });
  const holder = (beat.baronAlive && '九渊大龙') || (beat.pioneerAlive && '裂隙先锋');
  // An epic that is alive is named instead of a countdown, and the baron goes before the pioneer.
  // Both share one respawn timer, so the match time decides the name: with 40 s left, second 1000
  // announces '裂隙先锋' and second 1100 announces '九渊大龙'.
  const notes = [
    beat.dragonAlive ? briefs.spiritUp : countdown(briefs.smallDragon, 250, beat.dragonRespawnSec),
    holder
      ? briefs.epicUp(holder)
      : countdown(matchSec < 1100 ? '裂隙先锋' : '九渊大龙', 460, beat.baronRespawnSec),
  ];
  return briefs.joined(notes.flatMap((note) => note || []));
}

/** Earlier events of the same story. First blood is not mentioned, because the model would claim it again. */
function storyChain(
  { briefs, words }: CasterScript,
  { events }: Foresight,
  { targetSec, strictFocusOnly, focusAnchor }: LookaheadPlan,
): string[] {
  // For a target at 200, events from 184 up to but not including 198.5 count, which keeps the
  // event of the plan itself out. Only the last two are told, and a strict plan ignores those far
  // from its anchor.
  return events
    .filter(
      ({ kind, timeSec }) => kind !== 'level_6' && timeSec >= targetSec - 16 && timeSec < targetSec - 1.5,
    )
    .filter((event) => !strictFocusOnly || !focusAnchor || isWithin(event, focusAnchor, 2800))
    .slice(-2)
    .map((event) => `${words.clock(event.timeSec)} ${briefs.past(event)}`);
}

function buildMatchStorylineZh(
  { briefs }: CasterScript,
  { beat, trend, teamNames }: { beat: LookaheadBeat; trend: number; teamNames: TeamNames },
): string {
  if (beat.simTimeSec < 120) return '';
  const who = ({ team, name, kills, deaths }: Fact) => ({ team: teamNames[team], hero: name, kills, deaths });
  // Four kills, two assists, one death and 9000 gold give 12 + 2 - 1 + 5 = 18.
  const core = bestOf(
    beat.heroes,
    ({ kills, assists, deaths, gold }) => 3 * kills + assists - deaths + gold / 1800,
  );
  const items = core?.completedItems.length ?? 0;
  // Two deaths without a kill qualify, but three deaths with two kills do not.
  const starved = bestOf(
    beat.heroes.filter(({ kills, deaths }) => deaths >= 2 && deaths > kills + 1),
    ({ deaths }) => deaths,
  );
  const onSoulPoint = PLAY_TEAMS.find((side) => beat[`${side}Dragons`] >= 3);
  // Both numbers are positive when they favour blue, so a negative product means that the team
  // behind is catching up, as with a trend of 1000 and a difference of -2000.
  const isRally = trend * goldDiffOf(beat) < 0;
  // The order is a ranking, because only the first two stories that apply are kept.
  const stories = [
    core && (core.kills >= 2 || items >= 2) && briefs.richest({ ...who(core), items }),
    starved && briefs.starved(who(starved)),
    Math.abs(trend) >= 900 && briefs.swing({ team: teamNames[trend > 0 ? 'blue' : 'red'], isRally }),
    onSoulPoint && briefs.soulPoint(teamNames[onSoulPoint]),
  ];
  return briefs.joined(stories.flatMap((story) => story || []).slice(0, 2));
}

function extractTacticalSignals(script: CasterScript, focus: Focus, teamNames: TeamNames): string[] {
  if (focus.matchSec < MINIONS_FROM_SEC) return [];
  // The order matters here too: a strict plan keeps two signals and others keep three, so lane
  // priority and junglers get in only when earlier signals are missing.
  const signals = [levelGap(script, focus), spellSignal(script, focus), itemSignal(script, focus)];
  if (!focus.isStrict)
    signals.push(lanePriority(script, focus.beat, teamNames), junglers(script, focus.beat));
  return signals.flatMap((signal) => signal ?? []).slice(0, focus.isStrict ? 2 : 3);
}

function levelGap({ briefs }: CasterScript, { beat, heroes, isStrict }: Focus): string | undefined {
  for (const role of ['top', 'mid', 'bot'] as const) {
    // Dead heroes are left out, so the pair may have fewer than two members, and the role is then
    // skipped.
    const pair = matchUp(beat, role).flatMap((hero) => (hero?.alive ? hero : []));
    const [high, low] = pair.toSorted((a, b) => b.lv - a.lv);
    const shown = pair.filter((hero) => heroes.includes(hero)).length;
    // A strict plan needs both opponents in focus. Otherwise one is enough, and none is needed if
    // the focus is empty. The first role with a gap wins, even if a later one has a larger gap.
    if (!high || !low || high.lv === low.lv || shown < (isStrict ? 2 : Math.min(1, heroes.length))) continue;
    const levels = { highLevel: high.lv, lowLevel: low.lv };
    return briefs.levelGap({ role: briefs.roles[role], high: high.name, low: low.name, ...levels });
  }
  return undefined;
}

/**
 * Reports on the first living hero in focus order who has something to tell. A teleport held by an
 * earlier hero therefore wins over a missing flash of a later one.
 */
function spellSignal({ briefs }: CasterScript, { heroes, matchSec, isStrict }: Focus): string | undefined {
  for (const { name, role, lv, flashCd, ultCd, tpCd } of heroes.filter(({ alive }) => alive)) {
    // A flash that returns in under 15 s is not worth a line. The ultimate is mentioned as missing
    // only if the hero has learned it and more than 8 s remain.
    if (flashCd >= 15) return briefs.noFlash({ hero: name, noUltimate: lv >= 6 && ultCd > 8 });
    if (!isStrict && role === 'top' && tpCd === 0 && matchSec >= 180) return briefs.holdsTeleport(name);
  }
  return undefined;
}

function itemSignal({ briefs }: CasterScript, { heroes, matchSec, isStrict }: Focus): string | undefined {
  // The defaults cover an empty focus, where there is no best hero to take apart.
  const { name: hero = '', completedItems: items = [] } =
    bestOf(heroes, ({ completedItems }) => completedItems.length) ?? {};
  // The count stops at 3 and only the last two items are named, so five items are reported as 3
  // with the two last in the list.
  if (items.length > 0)
    return briefs.itemSpike({ hero, count: Math.min(3, items.length), items: items.slice(-2) });
  return !isStrict && matchSec >= 300 ? briefs.noItems : undefined;
}

function lanePriority(
  { briefs }: CasterScript,
  { lanePrio, minionsInLane }: LookaheadBeat,
  teamNames: TeamNames,
): string | undefined {
  // Mid is checked first, then bot and top, and only the first lane with a clear side is
  // mentioned.
  for (const lane of ['mid', 'bot', 'top'] as const) {
    const side = lanePrio[lane];
    if (minionsInLane && side !== 'even')
      return briefs.lanePriority({ lane: LANE_NAMES[lane], team: teamNames[side] });
  }
  return undefined;
}

function junglers({ briefs }: CasterScript, beat: LookaheadBeat): string | undefined {
  const [blue, red] = matchUp(beat, 'jungle');
  // The distance from the diagonal decides: x 3000 and y 6000 is 'top', while x 5000 and y 4000
  // differ by only 1000 and count as 'mid'.
  const where = ({ name: hero, x, y }: Fact) =>
    briefs.junglerAt({ hero, half: y - x > 1600 ? 'top' : x - y > 1600 ? 'bot' : 'mid' });
  return blue?.alive && red?.alive ? briefs.junglers({ blue: where(blue), red: where(red) }) : undefined;
}
