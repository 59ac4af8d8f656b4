import type { HeroBuildData } from '#core/heroes/data/hero-data';
import type { SkillKey } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

export type BotArchetype = 'fighter' | 'mage' | 'support' | 'assassin' | 'marksman' | 'tank';

/** What bots know of a hero: what it is for, how it levels and what it buys. */
export interface BotHeroProfile extends BotHeroTraits {
  readonly heroId: string;
  readonly primaryRole: SeatRole;
  /** May be the primary role again. */
  readonly secondaryRole: SeatRole;
  readonly archetype: BotArchetype;
  readonly defaultSpells: readonly [string, string];
  /** The skill to learn at each level from 1 to 18. */
  readonly skillOrder: readonly SkillKey[];
  /** Starter, boots, core items and one more. */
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
  /** Starts fights. */
  readonly isEngage: boolean;
  /** Protects its carries. */
  readonly isPeeler: boolean;
  readonly hasHardCc: boolean;
  /** Can check bushes from afar. */
  readonly hasLongRangeProbe: boolean;
  readonly canSplitPush: boolean;
}

/** A skill order is written as a text of 18 letters with blanks between them. */
export function parseSkillOrder(text: string): readonly SkillKey[] {
  return text.split(' ') as SkillKey[];
}

/** Roles from the lanes of a record, and the plan from its build. */
export function planFrom(
  lanes: readonly string[] = [],
  build: HeroBuildData = {},
): Pick<BotHeroProfile, 'primaryRole' | 'secondaryRole' | 'buildOrder'> {
  const [first = 'mid', second = first] = lanes as readonly SeatRole[];
  const { starter = [], boots = [], core = [], situational = [] } = build;
  return {
    primaryRole: first,
    secondaryRole: second,
    buildOrder: [...starter.slice(0, 1), ...boots.slice(0, 1), ...core, ...situational.slice(0, 1)],
  };
}
