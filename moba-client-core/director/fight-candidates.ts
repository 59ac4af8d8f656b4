import type { DirectorCandidate } from '#client/director/director-records';
import { bestOf, type DirectorState, insideMap, meanPoint } from '#client/director/director-state';
import { atPlace, hasRecentCombat, heatOnHero, sumImpulseHeatNear } from '#client/director/event-intake';
import { velocityOf } from '#client/director/hero-watch';
import { clamp01, distanceBetween, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { TextPair } from '#shared/text/text-pair';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { HeatLevel } from '#shared/view/spectate-records';

/** Enemies start to threaten each other at `far`, and fully at `near`. */
const THREAT = { near: 600, far: 1500 };
/** Heroes this close to the most endangered one belong to the fight. */
const FIGHT_REACH = 1400;
/** Above the first value a fight may lead to a death, above the second it probably will. */
const DANGER = { grave: 0.45, mortal: 0.85 };
const LEAST_HEAT = 14;

export const FIGHTS = {
  teamfight: { tier: 3, score: 90, heatLevel: 'teamfight', words: ['团战爆发', 'Teamfight'] },
  skirmish: { tier: 2, score: 40, heatLevel: 'skirmish', words: ['激烈交锋', 'Skirmish'] },
  gank: { tier: 2, score: 40, heatLevel: 'skirmish', words: ['包夹伏击', 'Gank Brewing'] },
  standoff: { tier: 2, score: 40, heatLevel: 'skirmish', words: ['双方对峙', 'Standoff'] },
  matchup: { tier: 1, score: 48, heatLevel: 'calm', words: ['对线博弈', 'Lane Matchup'] },
} as const satisfies Record<string, { tier: number; score: number; heatLevel: HeatLevel; words: TextPair }>;

interface Fighter extends Vec2 {
  hero: InterpolatedUnit;
  peril: number;
}

/**
 * One candidate for each place where enemies meet. Heat only appears once a fight has started, so the
 * danger of the weakest hero is used to find it in time.
 */
export function fightCandidates(
  state: DirectorState,
  heroes: readonly InterpolatedUnit[],
): DirectorCandidate[] {
  const candidates: DirectorCandidate[] = [];
  let left = heroes.map((hero) => ({ hero, x: hero.x, y: hero.y, peril: dangerOf(state, hero) }));
  for (;;) {
    const prey = bestOf(left, ({ peril }) => peril);
    if (!prey?.peril) return candidates;
    const fighters = left.filter((fighter) => isWithin(fighter, prey, FIGHT_REACH));
    left = left.filter((fighter) => !fighters.includes(fighter));
    if (fighters.some(({ hero }) => hero.team !== prey.hero.team))
      candidates.push(fightAround(state, prey, fighters));
  }
}

/** About 1 for a hero who is about to die: injured, under attack and outnumbered. */
function dangerOf(state: DirectorState, hero: InterpolatedUnit): number {
  let enemies = 0;
  let friends = 0;
  for (const other of state.lastAliveHeroes) {
    if (other === hero) continue;
    const nearness = clamp01((THREAT.far - distanceBetween(hero, other)) / (THREAT.far - THREAT.near));
    if (other.team === hero.team) friends += nearness;
    else enemies += nearness;
  }
  if (enemies === 0) return 0;
  const hurt = 1 - hpShare(hero);
  const blows = clamp01(heatOnHero(state, hero.id) / 45);
  const odds = clamp01((enemies - friends - 0.5) / 1.5);
  return (
    Math.min(1, enemies) *
    (0.02 + 0.6 * hurt * hurt + blows * (0.15 + 0.7 * hurt) + odds * (0.15 + 0.3 * hurt))
  );
}

function fightAround(state: DirectorState, prey: Fighter, fighters: readonly Fighter[]): DirectorCandidate {
  const { hero, peril } = prey;
  const centre = meanPoint(fighters, (fighter) => 0.25 + fighter.peril);
  const heat = sumImpulseHeatNear(state, centre, FIGHT_REACH, 'pvp');
  const hunters = fighters.filter((fighter) => fighter.hero.team !== hero.team);
  const kind = kindOfFight(
    fighters.length - hunters.length,
    hunters.length,
    heat >= LEAST_HEAT || peril >= DANGER.grave,
  );
  const { tier, score, heatLevel, words } = FIGHTS[kind];
  const [reasonZh, reasonEn] = atPlace(state, centre, words);
  const { vx, vy } = velocityOf(state, hero.id);
  const pack = meanPoint(hunters);
  const isChase = peril >= DANGER.grave && vx * (hero.x - pack.x) + vy * (hero.y - pack.y) > 0;
  const isEngage = hasRecentCombat(state, centre) && hpShare(hero) > 0.75;
  return {
    id: `fight_${hero.id}`,
    score: score + 130 * peril + 0.2 * Math.min(200, heat) + 4 * fighters.length,
    priorityTier: Math.max(tier, peril >= DANGER.mortal ? 4 : peril >= DANGER.grave ? 3 : 1),
    ...insideMap(centre),
    ...extentOf(fighters, 340),
    heatLevel,
    focusHeroId: hero.id,
    reasonZh,
    reasonEn,
    isUrgent: peril >= DANGER.grave,
    hasLaneOpponent: fighters.length === 2,
    minHeroHpRatio: Math.min(...fighters.map((fighter) => hpShare(fighter.hero))),
    isGankAmbush: kind === 'gank',
    fightPhase: isChase ? 'chase' : isEngage && kind !== 'matchup' ? 'engage' : 'brawl',
  };
}

function kindOfFight(hunted: number, hunters: number, isHot: boolean): keyof typeof FIGHTS {
  const isCrowd = hunted + hunters >= 5 && Math.min(hunted, hunters) >= 2;
  if (isHot) return isCrowd ? 'teamfight' : 'skirmish';
  if (isCrowd) return 'standoff';
  return hunters > hunted ? 'gank' : 'matchup';
}

/** The bounding box of some points, and the radius that contains it. No size is smaller than `least`. */
export function extentOf(
  points: readonly Vec2[],
  least: number,
): { spread: number; spanX: number; spanY: number } {
  const span = (values: number[]) => Math.max(...values) - Math.min(...values);
  const width = span(points.map(({ x }) => x));
  const height = span(points.map(({ y }) => y));
  return {
    spread: Math.max(least, 0.55 * Math.hypot(width, height)),
    spanX: Math.max(least, width),
    spanY: Math.max(least, height),
  };
}
