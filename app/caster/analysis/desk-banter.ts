/*
 * Chooses one exchange between two casters and hands it to the desk at low priority. Three sources
 * are tried in a fixed order: a hero who keeps dying, a hero the script has talk for, and the
 * phase of the match. The first two return undefined when they find no hero or the hero's
 * milestone is already spent, and the last one yields a pair for any roster that is not empty, so
 * the chain needs no further fallback.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { talk } from '#app/caster/desk/exchange';
import { describeTeams } from '#app/caster/facts/wording';
import type { MatchState } from '#app/caster/match-state';
import type { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import type { Hero, Moment } from '#app/caster/moment';
import type { DeskPair } from '#app/caster/script/zh/desk-pairs';

type Banter = { tag: string; pair: DeskPair; whenSaid?: () => void } | undefined;

const FINALS_FROM_SEC = 90;
const HERO_REACH = 1400;

/**
 * The casters talk among themselves about a hero in trouble, a hero in the picture or the phase of the match.
 */
export function tryNarrateDeskBanter(desk: CasterDirector, moment: Moment): boolean {
  const { state } = desk;
  const { roster, nowSec, hud } = moment;
  // With an empty roster, phaseTalk would take a remainder by zero and have no hero to put in the
  // spotlight.
  if (roster.length === 0) return false;
  if (desk.isBrief && (nowSec < FINALS_FROM_SEC || hud.spectateAnalytics?.teamfight?.active)) return false;
  // Evaluation stops at the first source that answers, so the milestones of later sources are not
  // spent on a pair nobody hears.
  const { tag, pair, whenSaid } =
    underdogTalk(state, moment) ?? heroTalk(state, moment) ?? phaseTalk(state, moment);
  return talk(
    desk,
    [
      [pair.leadCaster, 'calm', pair.leadText],
      [pair.replyCaster, 'calm', pair.replyText, whenSaid],
    ],
    {
      keyOf: (turn) => `banter${turn}_${tag}_${Math.round(nowSec)}`,
      priority: 1,
      maxAgeMs: 10_000,
      stepMs: 4000,
    },
  );
}

function underdogTalk({ narrative, discourse }: MatchState, moment: Moment): Banter {
  // The milestone is asked for last because asking spends it. A hero with two deaths must not lose
  // the chance to be mentioned after the third.
  const hero = moment.roster.find(
    ({ id, kills, deaths }) => kills === 0 && deaths >= 3 && narrative.consumeMilestone(`red_${id}`),
  );
  if (!hero) return undefined;
  const [heroName, madeAtSec] = [moment.nameOf(hero), moment.nowSec];
  const { underdogRedemption } = moment.script.phasePairs;
  const pair = pickPair(discourse, 'banter_red', underdogRedemption, contextOf(moment, hero), madeAtSec);
  // Keeps the second in which the pair was chosen, not the one in which the callback runs.
  const whenSaid = () =>
    narrative.setCallout({ topic: 'underdog', heroId: hero.id, heroName, casterId: 'lingxi', madeAtSec });
  return { tag: `red_${hero.id}`, pair, whenSaid };
}

function heroTalk({ narrative, discourse }: MatchState, moment: Moment): Banter {
  // Heroes on camera come first. They may turn up again in the roster, which does no harm, as the
  // tag depends on the heroId alone.
  for (const hero of [...moment.getOnCameraHeroes(HERO_REACH), ...moment.roster]) {
    const known = moment.script.heroTalk(hero.heroId);
    const tag = `hero_${hero.heroId}`;
    if (!known || !narrative.consumeMilestone(tag)) continue;
    const context = { ...known, hero: known.name };
    const { heroPairs } = moment.script;
    return { tag, pair: pickPair(discourse, 'hero_chat', heroPairs, context, moment.nowSec + hero.id) };
  }
  return undefined;
}

function phaseTalk({ discourse }: MatchState, moment: Moment): NonNullable<Banter> {
  const { roster, nowSec, script } = moment;
  // A match may fit no phase. At 300 seconds with a gap of 1200, the gap is too small for a lead
  // and too large for an even match, so general talk is used.
  const { tag, pairs } = phaseOf(moment) ?? {
    tag: 'chem',
    pairs: [...script.phasePairs.casterChemistry, ...script.banterPairs],
  };
  // Moves to the next hero every second: at 127.6 seconds with ten heroes, the index is 127 % 10 =
  // 7. A negative time would give a negative index without the absolute value.
  const spotlight = roster[Math.floor(Math.abs(nowSec)) % roster.length]!;
  return { tag, pair: pickPair(discourse, `banter_${tag}`, pairs, contextOf(moment, spotlight), nowSec) };
}

/** Chooses among finished texts, because only they show whether one mentions something the match lacks. */
function pickPair<Context>(
  discourse: DiscourseMemory,
  poolKey: string,
  templates: readonly ((context: Context) => DeskPair)[],
  context: Context,
  seed: number,
): DeskPair {
  const pairs = templates.map((template) => template(context));
  return discourse.pick(poolKey, pairs, seed);
}

function phaseOf({ nowSec, goldGap, script: { phasePairs } }: Moment) {
  // Tested before the gold gap, so the late phase is recognised even when the gap is unknown.
  if (nowSec >= 780) return { tag: 'late', pairs: phasePairs.lateGameLegacy };
  if (goldGap === undefined) return undefined;
  if (goldGap >= 1800) return { tag: 'lead', pairs: phasePairs.leadDiscipline };
  return nowSec >= 240 && goldGap < 900 ? { tag: 'even', pairs: phasePairs.evenDeadlock } : undefined;
}

/**
 * Both hero roles get the same name, so one context serves templates about a star and about a
 * struggling hero.
 */
function contextOf(moment: Moment, hero: Hero) {
  const { script } = moment;
  const name = moment.nameOf(hero);
  const spotlightFlavor = script.heroTalk(hero.heroId)?.kitFlavor ?? script.words.usualCombo;
  return { ...describeTeams(moment), spotlightHero: name, spotlightFlavor, struggleHero: name };
}
