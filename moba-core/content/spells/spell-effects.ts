/*
 * Maps spell ids to functions that apply a summoner spell at once and answer with a command code.
 * The caller starts the cooldown or spends a charge only on 'OK', so a function has to return its
 * refusal before it changes anything. Targeted spells get either their unit or the refusal from
 * findSpellTarget, and buffs go through one helper that fills in the caster and the time. Teleport
 * and the snowball are not in the map, because castReadySpell sends them elsewhere.
 */
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { applyCc, cleanseCcs } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield, applyHeal, restoreMana } from '#core/combat/heals-and-shields';
import { levelScaledValue } from '#core/combat/stat-growth';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { getSmiteDamage } from '#core/content/spells/spell-cooldowns';
import {
  findSpellTarget,
  isHostileHero,
  isSmiteTarget,
  type SpellCast,
} from '#core/content/spells/spell-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import { distSq } from '#core/kernel/geometry';
import type { BuffRequest } from '#core/model/buffs';
import { isOutOfPlay } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CommandCode } from '#core/model/unit-command';

/** The spells that take effect immediately, by spell id. */
export const SPELL_EFFECTS: ReadonlyMap<string, (cast: SpellCast) => CommandCode> = new Map([
  ['s_flash', flash],
  ['s_ignite', ignite],
  ['s_heal', heal],
  ['s_barrier', raiseBarrier],
  ['s_exhaust', exhaust],
  ['s_cleanse', cleanse],
  ['s_ghost', turnGhost],
  ['s_smite', smite],
  ['s_clarity', clarify],
]);

/**
 * An ordered point takes precedence over the angle, and the hero's facing is the last resort. A
 * failed blink becomes 'E_STATE', which leaves the cooldown untouched.
 */
function flash({ hero, order, ctx }: SpellCast): CommandCode {
  const { range } = SPELL_PARAMS.s_flash;
  const angle = order.angle ?? hero.facing;
  const x = order.x ?? hero.x + cos(angle) * range;
  const y = order.y ?? hero.y + sin(angle) * range;
  return ctx.primitives.executeBlink(ctx.primCtx, hero, x, y, range, true).ok ? 'OK' : 'E_STATE';
}

/**
 * Spreads the total over one tick per second, the first a second after the cast. At level 6 with
 * 70 base, 20 per level and 5 s, that is 190 / 5 = 38 per tick. As duration is also the number of
 * ticks, it must be a whole number. The hero's id in the keys tells the burns of different casters
 * apart.
 */
function ignite(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const { range, baseDmg, dmgPerLevel, duration, grievous } = SPELL_PARAMS.s_ignite;
  const target = findSpellTarget(cast, range, (unit) => isHostileHero(hero, unit));
  if (typeof target === 'string') return target;
  const now = ctx.timeSec;
  give(cast, target, {
    key: `s_ignite_${hero.id}`,
    duration,
    grievousWounds: grievous,
    cleansableSpellDebuff: true,
    dot: {
      interval: 1,
      nextTickAt: now + 1,
      damagePerTick: (baseDmg + dmgPerLevel * hero.level) / duration,
      damageType: 'true',
      remainingTicks: duration,
    },
  });
  applyCc(
    target,
    {
      type: 'true_sight',
      duration,
      sourceId: hero.id,
      sourceTeam: hero.team,
      key: `s_ignite_ts_${hero.id}`,
      isDebuff: true,
      isSpellDebuff: true,
    },
    now,
  );
  noteHostileCast(cast, target);
  return 'OK';
}

/**
 * Both units get the same amount, based on the caster's level. Without a suitable ally the spell
 * still succeeds and heals the caster alone.
 */
function heal(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const { range, baseHeal, healPerLevel, msPct, msDuration } = SPELL_PARAMS.s_heal;
  const amount = baseHeal + healPerLevel * hero.level;
  const { events, tick } = ctx.damageCtx;
  const ally = findWeakestAlly(cast, range);
  for (const unit of ally ? [hero, ally] : [hero]) {
    applyHeal(hero, unit, amount, ctx.timeSec, { isHealSpell: true, events, tick });
    give(cast, unit, { key: 's_heal_ms', duration: msDuration, modifiers: { msPct } });
  }
  return 'OK';
}

/**
 * The other allied hero in range with the smallest share of its health left. One who is being revived gets its
 * health at the end, so that a heal would be lost.
 */
function findWeakestAlly({ hero, ctx }: SpellCast, range: number): Unit | undefined {
  let weakest: Unit | undefined;
  let smallestShare = Number.POSITIVE_INFINITY;
  for (const unit of ctx.getUnits()) {
    if (unit === hero || isOutOfPlay(unit) || !isAllyWithin(hero, unit, range)) continue;
    // Compares shares, not points: 300 of 1000 health (0.3) goes before 200 of 400 (0.5). On a tie
    // the unit found first stays chosen.
    const share = unit.hp / unit.stats.maxHp;
    if (share >= smallestShare) continue;
    weakest = unit;
    smallestShare = share;
  }
  return weakest;
}

function raiseBarrier(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const { baseShield, shieldPerLevel, duration } = SPELL_PARAMS.s_barrier;
  const amount = baseShield + shieldPerLevel * hero.level;
  addShield(hero, hero, 'universal', amount, duration, ctx.timeSec, 's_barrier', ctx.damageCtx);
  // The shield itself has no icon; this buff makes it visible to players.
  give(cast, hero, { key: 's_barrier', duration });
  return 'OK';
}

/**
 * Two separate effects: the slow is crowd control, the weaker damage a buff. Both carry a spell
 * debuff flag. A dmgReduce of 0.35 leaves a multiplier of 0.65.
 */
function exhaust(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const { range, slowPct, dmgReduce, duration } = SPELL_PARAMS.s_exhaust;
  const target = findSpellTarget(cast, range, (unit) => isHostileHero(hero, unit));
  if (typeof target === 'string') return target;
  applyCc(
    target,
    {
      type: 'slow',
      duration,
      magnitude: slowPct,
      sourceId: hero.id,
      sourceTeam: hero.team,
      key: 's_exhaust',
      isSpellDebuff: true,
    },
    ctx.timeSec,
  );
  give(cast, target, {
    key: 's_exhaust_dmg',
    duration,
    modifiers: { outgoingDamageMult: 1 - dmgReduce },
    cleansableSpellDebuff: true,
  });
  noteHostileCast(cast, target);
  return 'OK';
}

function cleanse(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const { tenacity, duration } = SPELL_PARAMS.s_cleanse;
  // Existing effects go first; the tenacity then covers what comes later. With nothing to remove
  // the cast still counts.
  cleanseCcs(hero, 'cleanse', ctx.getUnit);
  give(cast, hero, { key: 's_cleanse_tenacity', duration, modifiers: { tenacity } });
  return 'OK';
}

function turnGhost(cast: SpellCast): CommandCode {
  const { hero } = cast;
  const { msPct, maxMsPct, duration } = SPELL_PARAMS.s_ghost;
  // Fixed at the cast, so a level gained meanwhile does not change the running bonus.
  const haste = levelScaledValue(msPct, maxMsPct, hero.level);
  give(cast, hero, { key: 's_ghost', duration, modifiers: { msPct: haste }, ghosted: true });
  return 'OK';
}

function smite(cast: SpellCast): CommandCode {
  const { hero, ctx } = cast;
  const target = findSpellTarget(cast, SPELL_PARAMS.s_smite.range, (unit) => isSmiteTarget(hero, unit));
  // The refusal must come back unchanged: castCharged keeps the charge on anything but 'OK'.
  if (typeof target === 'string') return target;
  // Not marked as a reaction, because the jungle must know who hit the monster.
  applyDamage(ctx.damageCtx, {
    source: hero,
    target,
    amount: getSmiteDamage(hero.level),
    damageType: 'true',
    sourceKey: 's_smite',
    isSummonerSpell: true,
    canCrit: false,
  });
  return 'OK';
}

function clarify({ hero, ctx }: SpellCast): CommandCode {
  const { range, selfPct, allyPct } = SPELL_PARAMS.s_clarity;
  restoreMana(hero, selfPct * hero.stats.maxMp);
  // Each ally regains a share of its own maximum mana. The caster is skipped because it has
  // already received its own share.
  for (const unit of ctx.getUnits()) {
    if (unit !== hero && isAllyWithin(hero, unit, range)) restoreMana(unit, allyPct * unit.stats.maxMp);
  }
  return 'OK';
}

/**
 * Measures from centre to centre, without the target radius and margin that findSpellTarget adds.
 * The hero itself passes the check, so callers exclude it.
 */
function isAllyWithin(hero: Unit, unit: Unit, range: number): boolean {
  if (!unit.alive || unit.kind !== 'hero' || unit.team !== hero.team) return false;
  return distSq(unit.x, unit.y, hero.x, hero.y) <= range * range;
}

function give({ hero, ctx }: SpellCast, unit: Unit, buff: Omit<BuffRequest, 'sourceId' | 'now'>): void {
  applyBuff(unit, { sourceId: hero.id, now: ctx.timeSec, ...buff });
}

/** Turrets and minions react as they do whenever a hero attacks another one. */
function noteHostileCast({ hero, ctx }: SpellCast, target: Unit): void {
  // A sandbox opponent that is not a hero can be a valid target too, but does not trigger this
  // reaction.
  if (target.kind === 'hero') ctx.onHeroHarmHero(hero, target);
}
