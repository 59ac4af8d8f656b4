import type { Team } from '#core/model/basics';
import type { HeroDefinition } from '#core/model/hero-definition';

export interface NamedHero {
  id: number;
  name: string;
  heroDef?: Pick<HeroDefinition, 'name'>;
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

/** The name of the hero, even if the unit has the name of its player. */
export function ownHeroName({ heroDef, name }: Pick<NamedHero, 'heroDef' | 'name'>): string {
  return heroDef?.name ?? name;
}

/** Tells heroes of the same name apart: by team, then by lane or role, and finally by number. */
export function disambiguateHeroName(hero: NamedHero, heroes: readonly NamedHero[]): string {
  const name = ownHeroName(hero);
  const namesakes = heroes.filter((other) => ownHeroName(other) === name);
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
