import { SPELL_PARAMS, SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { RAPID_FIRE_COOLDOWN_SHARE } from '#core/model/balance-rules';
import type { ModeRules } from '#core/model/map-layout';
import type { SpellCooldownRules } from '#core/model/spells';
import type { SummonerSpellSlot, Unit } from '#core/model/unit';

/** For a spell that the catalog does not know. */
const UNKNOWN_SPELL_COOLDOWN_SEC = 180;

/** The cooldown that a cast starts, in seconds. Ability cooldown reduction does not apply. */
export function getSummonerSpellCooldown(hero: Unit, spellId: string, rules: SpellCooldownRules): number {
  const { spellCdrMult, mobilitySpellCdrMult } = hero.stats;
  const isMobilitySpell = SUMMONER_SPELL_RUNTIME.get(spellId)?.isMobilitySpell;
  return ruledCooldown(spellId, rules) * spellCdrMult * (isMobilitySpell ? mobilitySpellCdrMult : 1);
}

/** The same for screens, which know the mode, but not what the hero's items and runes save. */
export function getSpellCooldownInMode(
  spellId: string,
  mode: SpellCooldownRules & Pick<ModeRules, 'urfMode'>,
): number {
  return ruledCooldown(spellId, mode) * (mode.urfMode ? RAPID_FIRE_COOLDOWN_SHARE : 1);
}

function ruledCooldown(spellId: string, { aramClarityCd, smiteCdMult }: SpellCooldownRules): number {
  const cooldown = SUMMONER_SPELL_RUNTIME.get(spellId)?.baseCooldown ?? UNKNOWN_SPELL_COOLDOWN_SEC;
  if (spellId === 's_clarity' && aramClarityCd) return aramClarityCd;
  return spellId === 's_smite' && smiteCdMult ? cooldown * smiteCdMult : cooldown;
}

/** Teleport can't be cast early in a match or at a low level, except in training. */
export function isTeleportUnlocked(heroLevel: number, timeSec: number, isTrainingMode: boolean): boolean {
  const { unlockSec, minHeroLevel } = SPELL_PARAMS.s_tp;
  return isTrainingMode || (timeSec >= unlockSec && heroLevel >= minHeroLevel);
}

/** Smite's true damage at a hero level. */
export function getSmiteDamage(level: number): number {
  const { tier1Dmg, tier2Dmg, tier3Dmg } = SPELL_PARAMS.s_smite;
  if (level >= 11) return tier3Dmg;
  return level >= 6 ? tier2Dmg : tier1Dmg;
}

/** Updates the cooldowns of both spells and the charges of Smite; also while the hero is dead. */
export function tickSummonerSpellCooldowns(hero: Unit, dt: number, smiteCdMult = 1): void {
  const { spells } = hero;
  if (!spells) return;
  for (let i = 0; i < spells.length; i++) {
    const slot = spells[i]!;
    if (slot.cooldownRemaining > 0) slot.cooldownRemaining = Math.max(0, slot.cooldownRemaining - dt);
    if (slot.spellId === 's_smite') refillSmite(hero, slot, dt, smiteCdMult);
  }
}

function refillSmite(hero: Unit, slot: SummonerSpellSlot, dt: number, smiteCdMult: number): void {
  const { maxCharges, charges = 0 } = slot;
  if (!maxCharges || charges >= maxCharges) return;
  slot.chargeTimer = Math.max(0, (slot.chargeTimer ?? 0) - dt);
  if (slot.chargeTimer > 0) return;
  slot.charges = charges + 1;
  if (slot.charges < maxCharges)
    slot.chargeTimer = getSummonerSpellCooldown(hero, 's_smite', { smiteCdMult });
}
