import type { HeroBuildData } from '#core/heroes/data/hero-data';
import type { SkillKey } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

export type BotArchetype = 'fighter' | 'mage' | 'support' | 'assassin' | 'marksman' | 'tank';

/** What bots know about a hero: its roles, the order in which it learns skills, and what it buys. */
export interface BotHeroProfile extends BotHeroTraits {
  readonly heroId: string;
  readonly primaryRole: SeatRole;
  /** May equal the primary role. */
  readonly secondaryRole: SeatRole;
  readonly archetype: BotArchetype;
  readonly defaultSpells: readonly [string, string];
  /** The skill to learn at each level from 1 to 18. */
  readonly skillOrder: readonly SkillKey[];
  /** Starting item, boots, core items and one more. */
  readonly buildOrder: readonly string[];
  readonly vsApBoots: string;
  readonly vsApItem: string;
  readonly vsAdBoots: string;
  readonly vsAdItem: string;
  readonly vsTankItem: string;
  readonly vsCcItem: string;
  readonly jungleRoute: 'fast3' | 'full_clear';
  readonly preferredRange: number;
  readonly damageProfile: 'ad' | 'ap' | 'tank';
  readonly powerPhase?: 'early' | 'mid' | 'late';
  readonly winConRole?: 'bully' | 'engage' | 'peel' | 'assassin' | 'scaler' | 'poke';
}

export interface BotHeroTraits {
  /** Whether the hero is suited to starting fights. */
  readonly isEngage: boolean;
  /** Whether the hero protects its damage dealers. */
  readonly isPeeler: boolean;
  readonly hasHardCc: boolean;
  /** Whether the hero can check bushes from a distance. */
  readonly hasLongRangeProbe: boolean;
  readonly canSplitPush: boolean;
}

/** A skill order is written as 18 letters, which may be separated by spaces. */
export function parseSkillOrder(text: string): readonly SkillKey[] {
  return text.split(' ') as SkillKey[];
}

/** Derives roles from the record's lanes and the buying plan from its build. */
export function planFrom(
  lanes: readonly string[] = [],
  build: HeroBuildData = {},
): Pick<BotHeroProfile, 'primaryRole' | 'secondaryRole' | 'buildOrder'> {
  const [first = 'mid', second = first] = lanes as readonly SeatRole[];
  return { primaryRole: first, secondaryRole: second, buildOrder: buildOrderFrom(build) };
}

export function buildOrderFrom({
  starter = [],
  boots = [],
  core = [],
  situational = [],
}: Omit<HeroBuildData, 'spells'>) {
  return [...starter.slice(0, 1), ...boots.slice(0, 1), ...core, ...situational.slice(0, 1)];
}
