import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { Team } from '#core/model/basics';

export interface NamedHero {
  id: number;
  name: string;
  heroId?: string;
  team: Team;
  lane?: string;
  role?: string;
}

export const TEAM_LABELS_ZH: Readonly<Record<Team, string>> = { blue: '蓝方', red: '红方', neutral: '' };

export const LaneRoleLabelsZh: ReadonlyMap<string, string> = new Map([
  ['top', '上路'],
  ['jungle', '打野'],
  ['mid', '中路'],
  ['bot', '下路'],
  ['adc', '下路'],
  ['support', '辅助'],
]);

/**
 * The hero's own name, by which screens and casters call it. The unit may have the name of a player instead.
 * Units that are not heroes keep theirs.
 */
export function heroNameOf(heroId: string | undefined, unitName: string): string {
  return (heroId && sharedHeroRegistry.get(heroId)?.name) || unitName;
}

/** Tells heroes of the same name apart: by team, then by lane or role, and finally by number. */
export function disambiguateHeroName(hero: NamedHero, heroes: readonly NamedHero[]): string {
  const name = heroNameOf(hero.heroId, hero.name);
  const namesakes = heroes.filter((other) => heroNameOf(other.heroId, other.name) === name);
  if (namesakes.length <= 1) return name;

  const prefix = TEAM_LABELS_ZH[hero.team];
  const teammates = namesakes.filter(({ team }) => team === hero.team);
  if (teammates.length <= 1) return prefix + name;

  const place = placeOf(hero);
  const label = LaneRoleLabelsZh.get(place);
  const isAloneThere = teammates.filter((other) => placeOf(other) === place).length <= 1;
  return label && isAloneThere ? prefix + label + name : `${prefix}${name}#${hero.id}`;
}

function placeOf({ lane, role }: NamedHero): string {
  return lane ?? role ?? '';
}
