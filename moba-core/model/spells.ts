/** A summoner spell as players see it, with its numbers in `params`. */
export interface SummonerSpellDefinition {
  id: string;
  name: string;
  /** One character for compact displays. */
  shortName: string;
  cooldown: number;
  /** 0 for spells that act on the caster alone. */
  range: number;
  /** A movement spell: its cooldown also takes the hero's `mobilitySpellCdrMult`. */
  isMobilitySpell: boolean;
  unlockLevel: number;
  /** Play modes in which the spell may not be taken. */
  bannedModes?: readonly string[];
  /** The only play modes in which the spell may be taken. */
  onlyModes?: readonly string[];
  color: string;
  description: string;
  params: Readonly<Record<string, number>>;
}

/** What a running match needs of a spell. */
export interface SummonerSpellRuntime {
  id: string;
  name: string;
  baseCooldown: number;
  /** Infinite for the teleport. */
  range: number;
  isMobilitySpell: boolean;
}

/** The rules of a mode that touch spell cooldowns; `SpellCtx` and `ModeRules` both carry them. */
export interface SpellCooldownRules {
  aramClarityCd?: number;
  smiteCdMult?: number;
}
