import { heroesOf } from '#app/battle/hud/hero-estimates';
import { formatCompactGold } from '#app/battle/hud/hud-texts';
import { type TeamNames, teamNamesOf } from '#app/shell/team-names';
import type { PlayTeam } from '#core/model/basics';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { netWorthAmong } from '#shared/view/net-worth';
import type { HighlightMoment } from '#shared/view/spectate-records';

export const SIDES = ['blue', 'red'] as const;
const SHOWN_PER_SIDE = 5;
const USUAL_NAMES = { blue: ['天庭', 'CELESTIAL'], red: ['妖盟', 'DEMON'] } as const;
const FRESH_HIGHLIGHT = { score: 78, sec: 6.5 };

export interface WatchedSide {
  name: string;
  /** Those who have room on the screen. */
  heroes: InterpolatedUnit[];
  /** Theirs together. */
  gold: number;
}

/** Data from one snapshot for all parts of the observer's HUD. */
export interface WatchedMatch extends Record<PlayTeam, WatchedSide> {
  hud: HudSnapshot;
  roster: InterpolatedUnit[];
  focused: InterpolatedUnit | undefined;
  worthOf: (hero: InterpolatedUnit) => number;
  /** Follows damage and healing of which a viewer who came late or jumped ahead knows only a part. */
  orMore: '+' | '';
}

/** How all of a match's screens call its teams for whoever watches it. */
export function watchedTeamNames(names: Partial<TeamNames>): TeamNames {
  return teamNamesOf(names, USUAL_NAMES);
}

export function watchedMatchOf(
  hud: HudSnapshot,
  selectedHeroId: number | null | undefined,
  names: Partial<TeamNames>,
): WatchedMatch {
  const roster = heroesOf(hud);
  const worthOf = netWorthAmong(roster);
  const sideOf = (side: PlayTeam, name: string): WatchedSide => {
    const heroes = roster.filter(({ team }) => team === side).slice(0, SHOWN_PER_SIDE);
    return { name, heroes, gold: heroes.reduce((sum, hero) => sum + worthOf(hero), 0) };
  };
  const { blueTeamName, redTeamName } = watchedTeamNames(names);
  const blue = sideOf('blue', blueTeamName);
  const red = sideOf('red', redTeamName);
  const orMore = hud.spectateAnalytics?.hasFullTotals === false ? '+' : '';
  return { hud, roster, blue, red, focused: focusedHeroOf(hud, selectedHeroId), worthOf, orMore };
}

/** The hero whose details are shown: the viewer's choice, unless that is no hero, or else the director's. */
export function focusedHeroOf(
  hud: HudSnapshot,
  selectedId: number | null | undefined,
): InterpolatedUnit | undefined {
  const roster = heroesOf(hud);
  const find = (heroId: number | null | undefined) => roster.find(({ id }) => id === heroId);
  const first = roster.find(({ team }) => team === 'blue') ?? roster[0];
  return find(selectedId) ?? find(hud.spectatorDirector?.focusHeroId) ?? first;
}

/** After rewinding, later highlights have not happened yet: a broadcast has no recording of them any more. */
export function pastHighlightsOf({
  highlights = [],
  matchTimeSec,
}: Pick<HudSnapshot, 'highlights' | 'matchTimeSec'>): HighlightMoment[] {
  return highlights.filter(({ timeSec }) => timeSec <= matchTimeSec);
}

/** The latest highlight, if it is recent enough to be offered for a replay. */
export function recentHighlightOf(
  hud: Pick<HudSnapshot, 'highlights' | 'matchTimeSec'>,
): HighlightMoment | undefined {
  return pastHighlightsOf(hud).findLast(({ score, timeSec, notedSec = timeSec }) => {
    const ageSec = hud.matchTimeSec - notedSec;
    return score >= FRESH_HIGHLIGHT.score && ageSec >= 0 && ageSec <= FRESH_HIGHLIGHT.sec;
  });
}

export function isNarrowWindow({ width, height }: { width: number; height: number }): boolean {
  return height <= 560 || width <= 960;
}

/** In a replay of the player's own match, the cooldowns of other heroes are unknown. */
export function ultimateOf({ heroDetail, level }: InterpolatedUnit): {
  state: 'unlearned' | 'cooling' | 'ready' | 'unknown';
  seconds: number;
} {
  const rank = heroDetail?.skillLevels[3] ?? (level >= 6 ? 1 : 0);
  const cooldownSec = heroDetail?.cooldownsSec[3] ?? 0;
  const learned = heroDetail ? 'ready' : 'unknown';
  return {
    state: rank === 0 ? 'unlearned' : cooldownSec > 0.1 ? 'cooling' : learned,
    seconds: Math.ceil(cooldownSec),
  };
}

export function spellsOf({ spells, heroDetail }: InterpolatedUnit): { id: string; cooldownSec: number }[] {
  const ids = spells ?? heroDetail?.spells ?? ['s_ignite', 's_flash'];
  return [0, 1].map((index) => ({
    id: ids[index] ?? 's_flash',
    cooldownSec: heroDetail?.cooldownsSec[FIRST_SPELL_SLOT + index] ?? 0,
  }));
}

export function formatSigned(gold: number): string {
  return `${gold < 0 ? '-' : '+'}${formatCompactGold(Math.abs(gold))}`;
}
