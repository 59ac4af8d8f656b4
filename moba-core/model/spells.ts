/** A summoner spell as shown to players; its numbers are in `params`. */
export interface SummonerSpellDefinition {
  id: string;
  name: string;
  /** One character for compact displays. */
  shortName: string;
  cooldown: number;
  /** 0 for spells that act on the caster alone. */
  range: number;
  /** Whether the hero's `mobilitySpellCdrMult` also applies to its cooldown. */
  isMobilitySpell: boolean;
  unlockLevel: number;
  /** Modes that forbid the spell. */
  bannedModes?: readonly string[];
  /** If present, the spell is only available in these modes. */
  onlyModes?: readonly string[];
  color: string;
  description: string;
  params: Readonly<Record<string, number>>;
}

/** The data about a spell that a running match uses. */
export interface SummonerSpellRuntime {
  id: string;
  name: string;
  baseCooldown: number;
  /** Infinite for Teleport. */
  range: number;
  isMobilitySpell: boolean;
}

/** Rules of a mode that change spell cooldowns; included in `SpellCtx` and `ModeRules`. */
export interface SpellCooldownRules {
  aramClarityCd?: number;
  smiteCdMult?: number;
}

/** The spells of a hero whose player has chosen none. */
export const DEFAULT_SPELLS: readonly [string, string] = ['s_ignite', 's_flash'];

/** Whoever flees presses the same key everywhere. */
export function withFlashSecond([first, second]: readonly [string, string]): [string, string] {
  return first === 's_flash' ? [second, first] : [first, second];
}

/** The most charges of Smite that a hero can have. */
export const SMITE_CHARGES = 2;
