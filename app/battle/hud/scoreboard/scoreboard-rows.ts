/*
 * Turns a HUD snapshot into the values that the scoreboard shows. `boardOf` sorts the heroes by
 * team and works out the figures that rows share, once per snapshot. `atSeat` combines a seat with
 * a function such as `identityOf` or `economyOf` into a selector for `useHud`. Those functions
 * return new records of plain values, which can be compared and kept after the snapshot has been
 * replaced.
 */
import {
  estimateScoreboardStats,
  estimateTotalExperience,
  exactStats,
  heroesOf,
} from '#app/battle/hud/hero-estimates';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { HeroRole } from '#catalog/heroes/hero-record';
import { SPELL_INFO } from '#catalog/spell-texts';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { clamp } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { type InterpolatedUnit, isAllyUltimateReady } from '#shared/view/interpolated-unit';
import { bagOf, netWorthAmong } from '#shared/view/net-worth';

/**
 * The order is that of the tabs in the header. Without `as const`, the ids would be plain strings
 * and ScoreboardTab would accept any text.
 */
export const SCOREBOARD_TABS = [
  { id: 'record', zh: '战绩', en: 'Match', glyph: 'sword_clash' },
  { id: 'stats', zh: '属性', en: 'Stats', glyph: 'shield' },
  { id: 'exp', zh: '经验', en: 'EXP', glyph: 'star' },
  { id: 'economy', zh: '经济', en: 'Gold', glyph: 'spirit_stone' },
] as const;
export type ScoreboardTab = (typeof SCOREBOARD_TABS)[number]['id'];

/** Data shared by all rows of a scoreboard. */
interface Board {
  hud: HudSnapshot;
  teams: Record<PlayTeam, InterpolatedUnit[]>;
  worthOf: (hero: InterpolatedUnit) => number;
  largestGold: number;
  minutes: number;
}

/**
 * A place in the list of a team, not a particular hero. The same index in the other team is taken
 * as the opponent.
 */
export interface Seat {
  team: PlayTeam;
  index: number;
}

/**
 * Many selectors ask for the same snapshot, so its board is kept. The key is the snapshot object
 * itself: new data must come in a new object to get a new board, and a dropped snapshot can be
 * collected with its board.
 */
const boards = new WeakMap<HudSnapshot, Board>();

export function boardOf(hud: HudSnapshot): Board {
  const known = boards.get(hud);
  if (known) return known;
  const heroes = heroesOf(hud);
  const of = (side: PlayTeam) => heroes.filter(({ team }) => team === side);
  const worthOf = netWorthAmong(heroes);
  // Both lower limits protect divisions. `largestGold` covers both teams and is at least 1.
  // `minutes` counts whole seconds and is at least 1, so 500 gold after 30 seconds is shown as 500
  // per minute, not 1000; after 150.7 seconds it is 2.5.
  const board = {
    hud,
    teams: { blue: of('blue'), red: of('red') },
    worthOf,
    largestGold: Math.max(1, ...heroes.map(worthOf)),
    minutes: Math.max(1, Math.floor(hud.matchTimeSec) / 60),
  };
  boards.set(hud, board);
  return board;
}

/** Passes the hero of a seat and the opposing hero to `show`. */
export function atSeat<Shown>(
  { team, index }: Seat,
  show: (hero: InterpolatedUnit, board: Board, opponent: InterpolatedUnit | undefined) => Shown,
): (hud: HudSnapshot) => Shown | undefined {
  return (hud) => {
    const board = boardOf(hud);
    const hero = board.teams[team][index];
    return hero && show(hero, board, board.teams[team === 'blue' ? 'red' : 'blue'][index]);
  };
}

export function identityOf(hero: InterpolatedUnit, { hud }: Board) {
  const { id, heroId, name, level, alive } = hero;
  const isLocal = id === hud.localHeroId;
  const self = isLocal ? hud.self : null;
  // For the local hero, the skill at index 3 must have been learned and its cooldown be down to
  // 0.05 seconds or less. Other heroes lack this detail and use the state carried by their unit.
  const isReady = self
    ? (self.skillLevels[3] ?? 0) > 0 && (self.cooldownsSec[3] ?? 0) <= 0.05
    : isAllyUltimateReady(hero);
  // Undefined means that the viewer may not know, and `Row` then draws no dot. False draws an
  // unlit one.
  const ultimate = hero.team === hud.viewerTeam ? isReady : undefined;
  // Rounding up shows 1 until the last second is over, and changes the row once per second at
  // most.
  return { id, heroId, name, level, alive, isLocal, ultimate, respawnSec: Math.ceil(hero.respawnSec) };
}

export function statsOf(hero: InterpolatedUnit, { hud: { self } }: Board) {
  return self?.entityId === hero.id ? exactStats(self) : estimateScoreboardStats(hero);
}

/**
 * Without an opponent, the hero is compared with itself, which gives a lead of 0.
 */
export function experienceOf(hero: InterpolatedUnit, { hud, minutes }: Board, opponent?: InterpolatedUnit) {
  const { level, cs } = hero;
  return {
    level,
    cs,
    lead: level - (opponent ?? hero).level,
    share: Math.min(1, level / HERO_LEVEL_CAP),
    perMinute: Math.round(estimateTotalExperience(hero, Math.floor(hud.matchTimeSec)) / minutes),
  };
}

export function economyOf(
  hero: InterpolatedUnit,
  { worthOf, largestGold, minutes }: Board,
  opponent?: InterpolatedUnit,
) {
  const gold = worthOf(hero);
  // The share is measured against the richest hero of both teams, with a floor that keeps the
  // gauge from looking empty: 500 of 10000 would be 0.05 and becomes 0.08.
  return {
    gold,
    lead: gold - worthOf(opponent ?? hero),
    share: clamp(gold / largestGold, 0.08, 1),
    perMinute: Math.round(gold / minutes),
  };
}

const SPELL_OF_ROLE: Partial<Record<HeroRole, string>> = {
  Marksman: 's_heal',
  Support: 's_exhaust',
  Mage: 's_barrier',
  Assassin: 's_ignite',
};

/** The spells that a hero is known to have, otherwise the usual ones for this hero. A dummy has none. */
export function effectiveSummonerSpells(
  { heroId, spells, items }: Pick<InterpolatedUnit, 'heroId' | 'spells' | 'items'>,
  localSpells: readonly string[] | undefined,
): string[] {
  // The sources are tried from the surest to a guess. The unit's own spells count only if there
  // are exactly two and both are in SPELL_INFO.
  if (localSpells) return [...localSpells];
  if (spells?.length === 2 && spells.every((id) => SPELL_INFO.has(id))) return [...spells];
  if (!heroId) return [];
  const { lanesEn, role } = getUiHero(heroId);
  // A jungle item or a lane text that starts with "jungle" is enough. This takes precedence over
  // the role; roles missing from SPELL_OF_ROLE get `s_tp`.
  const jungles = bagOf(items).some(({ category }) => category === 'jungle') || /^jungle/i.test(lanesEn);
  return [jungles ? 's_smite' : (SPELL_OF_ROLE[role] ?? 's_tp'), 's_flash'];
}
