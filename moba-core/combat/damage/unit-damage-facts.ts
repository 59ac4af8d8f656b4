/*
 * Gathers the state of both units, their buffs and the world into one flat record for the modifier
 * chain. `readDamageFacts` rewrites every field of a single module-level object on each call, and
 * the minion and monster readers reset their own fields before any early return. A new field needs
 * the same treatment, because otherwise it would carry over the value of the previous hit.
 */
import {
  type DamageFacts,
  MODIFIER_FACTORS,
  minionStructureFactor,
} from '#core/combat/damage/damage-modifiers';
import { hasLiveBuff, hasMinorRune, holdsItem } from '#core/combat/unit-loadout';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * Collects what the damage modifiers need to know about this hit. The record is shared by all hits, so it
 * must be used before anything else deals damage.
 */
export function readDamageFacts(ctx: DamageCtx, request: DamageRequest): DamageFacts {
  const { source, target } = request;
  const { stats } = target;
  const facts = FACTS;
  facts.isAutoAttack = request.isAutoAttack === true;
  facts.ignoresReduction = request.ignoresReduction === true;
  facts.damageReductionPct = stats.damageReductionPct;
  facts.aaDamageTakenMult = stats.aaDamageTakenMult;
  facts.flatAaBlock = request.isProc ? 0 : stats.flatAaBlock;
  facts.outgoingDamageMult = source === null ? 1 : source.stats.outgoingDamageMult;
  facts.isTurretFortified = target.turretData?.fortified === true;
  facts.isTurretBackdoor = target.turretData?.backdoorActive === true && source?.kind === 'hero';
  facts.vulnerability = stats.damageAmpPct;
  facts.ownVulnerability = source === null ? 0 : vulnerabilityTo(target, source.id);
  readMinionFacts(facts, ctx, source, target);
  readMonsterFacts(facts, ctx, source, target);
  const isHeroTarget = target.kind === 'hero';
  // The health comparison is strict: with 1000 maximum health, 399 qualifies and 400 does not. It
  // uses the target's health at the moment of this call.
  facts.isCoupHit =
    isHeroTarget &&
    source !== null &&
    source.kind === 'hero' &&
    !request.isProc &&
    target.hp < MODIFIER_FACTORS.coupHealthShare * stats.maxHp &&
    hasMinorRune(source, 'r_m_coup');
  // The attacker may be any kind of unit; only the target, whose rune caused the slow, has to be a
  // hero.
  facts.isGlacialHit = isHeroTarget && source !== null && isSlowedByGlacial(source, target.id, ctx.timeSec);
  return facts;
}

/**
 * Starts out neutral, with multipliers at 1 and additions at 0. Callers receive this very object,
 * not a copy.
 */
const FACTS: DamageFacts = {
  isAutoAttack: false,
  ignoresReduction: false,
  damageReductionPct: 0,
  aaDamageTakenMult: 1,
  flatAaBlock: 0,
  outgoingDamageMult: 1,
  isTurretFortified: false,
  isTurretBackdoor: false,
  minionFactor: 1,
  minionType: undefined,
  isBaronGaze: false,
  dragonReductionStacks: 0,
  dragonAmpStacks: 0,
  isJungleItemHit: false,
  vulnerability: 0,
  ownVulnerability: 0,
  isCoupHit: false,
  isGlacialHit: false,
};

function readMinionFacts(facts: DamageFacts, ctx: DamageCtx, source: Unit | null, target: Unit): void {
  facts.minionFactor = 1;
  facts.minionType = undefined;
  if (source === null || source.kind !== 'minion' || !isStructure(target)) return;
  const minion = source.minionData;
  // Either sign is enough, the mark on the minion's own data or a live aura buff. It raises a
  // cannon minion from 1.5 to 2 and changes no other type.
  const isEmpowered =
    minion?.baronEmpowered === true || hasLiveBuff(source, 'baron_minion_aura', ctx.timeSec);
  facts.minionType = minion?.minionType;
  facts.minionFactor = minionStructureFactor(minion?.minionType, isEmpowered);
}

function readMonsterFacts(facts: DamageFacts, ctx: DamageCtx, source: Unit | null, target: Unit): void {
  facts.isBaronGaze = false;
  facts.isJungleItemHit = false;
  facts.dragonReductionStacks = 0;
  facts.dragonAmpStacks = 0;
  // Damage without a source keeps the neutral values set above.
  if (source === null) return;
  if (target.kind === 'monster') {
    const type = target.monsterData?.monsterType;
    facts.isBaronGaze = type === 'baron' && hasLiveBuff(source, 'baron_gaze', ctx.timeSec);
    facts.isJungleItemHit = source.kind === 'hero' && holdsItem(source, 'i_jg');
    // Both directions count the dragons of the side fighting the dragon. With 3 of them, its hits
    // on a dragon are scaled by 0.79 and a dragon's hits on it by 1.45.
    if (type === 'dragon') facts.dragonReductionStacks = dragonStacks(ctx, source);
  }
  if (source.kind === 'monster' && source.monsterData?.monsterType === 'dragon') {
    facts.dragonAmpStacks = dragonStacks(ctx, target);
  }
}

function dragonStacks(ctx: DamageCtx, fighter: Unit): number {
  // Neutral units belong to no team with a dragon count, so they get no stacks.
  if (fighter.team === 'neutral') return 0;
  // The cap limits the factors to 0.72 and 1.6, however many dragons the team has slain.
  return Math.min(MODIFIER_FACTORS.maxDragonStacks, ctx.getTeamDragonTotal(fighter.team));
}

/**
 * Entries from the same source add up: 0.1 and 0.05 give 0.15. Those tied to other attackers are
 * left out.
 */
function vulnerabilityTo(target: Unit, sourceId: number): number {
  let sum = 0;
  for (let i = 0; i < target.ccs.length; i++) {
    const cc = target.ccs[i]!;
    if (cc.damageAmpSourceId === sourceId) sum += cc.damageAmp ?? 0;
  }
  return sum;
}

const GLACIAL_PREFIX = 'glacial_debuff_';

/**
 * The frost rune's slow is stored on the attacker under a key that ends with the id of the unit that slowed
 * it.
 */
function isSlowedByGlacial(attacker: Unit, targetId: number, now: number): boolean {
  for (let i = 0; i < attacker.buffs.length; i++) {
    const buff = attacker.buffs[i]!;
    // An entry still in the list counts only before its expiry; at exactly `expireAt` it is over.
    if (now < buff.expireAt && buff.key.startsWith(GLACIAL_PREFIX) && endsInId(buff.key, targetId))
      return true;
  }
  return false;
}

/** Compares digit by digit, which avoids building a string for every hit. */
function endsInId(key: string, id: number): boolean {
  // For a key ending in 42 the value goes 4, then 42. Comparing the whole number keeps 142 from
  // matching id 42, as a plain suffix test would allow.
  let value = 0;
  for (let i = GLACIAL_PREFIX.length; i < key.length; i++) {
    // 48 is the character code of the digit 0.
    const digit = key.charCodeAt(i) - 48;
    if (digit < 0 || digit > 9) return false;
    value = value * 10 + digit;
  }
  // The length check rejects a key with nothing after the prefix, whose value of 0 would otherwise
  // match id 0.
  return key.length > GLACIAL_PREFIX.length && value === id;
}
