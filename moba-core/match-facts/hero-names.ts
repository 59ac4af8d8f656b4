/*
 * Builds the display name of a hero, adding team, lane, role or number only as far as namesakes in
 * the given list make it necessary.
 */
import type { Team } from '#core/model/basics';

export interface NamedHero {
  id: number;
  name: string;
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

/** Tells heroes of the same name apart: by team, then by lane or role, and finally by number. */
export function disambiguateHeroName(hero: NamedHero, heroes: readonly NamedHero[]): string {
  const { name } = hero;
  // The list is expected to contain the hero itself, so one match means that nobody else has the
  // name.
  const namesakes = heroes.filter((other) => other.name === name);
  if (namesakes.length <= 1) return name;

  const prefix = TEAM_LABELS_ZH[hero.team];
  const teammates = namesakes.filter(({ team }) => team === hero.team);
  if (teammates.length <= 1) return prefix + name;

  const place = placeOf(hero);
  const label = LaneRoleLabelsZh.get(place);
  // A label helps only if no teammate of that name shares the place; otherwise the id decides, as
  // in 蓝方X#1.
  const isAloneThere = teammates.filter((other) => placeOf(other) === place).length <= 1;
  return label && isAloneThere ? prefix + label + name : `${prefix}${name}#${hero.id}`;
}

function placeOf({ lane, role }: NamedHero): string {
  return lane ?? role ?? '';
}
