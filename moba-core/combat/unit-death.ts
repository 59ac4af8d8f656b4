/*
 * Handles everything that follows from a unit's death: its actions stop, and for a hero the
 * credit, gold, experience, buffs and respawn are settled. Control runs straight through
 * `processUnitDeath`: killer and assisters are read from the credits first, rewards are paid next,
 * and only then is the combat state wiped, because that wipe deletes the credits and buffs the
 * earlier steps read. The Kill event and the world's handler come after it and get the results
 * passed in. Streaks and multi-kill counters live on the units and carry over to later deaths.
 */
import { isCreditLive } from '#core/combat/combat-credits';
import {
  buildBlueBuffModifiers,
  buildRedBuffModifiers,
  stolenBuffDurationSec,
} from '#core/combat/jungle-buff-modifiers';
import { resolveLethalCause } from '#core/combat/lethal-cause';
import { respawnDelaySec } from '#core/combat/respawn-times';
import {
  computeKillBounty,
  farmGoldSinceDeath,
  grantGold,
  grantXp,
  isInXpRange,
  levelGapXpFactor,
  xpForHeroKill,
  xpShareFactor,
} from '#core/combat/rewards';
import { clearAllOrders } from '#core/combat/standing-orders';
import { addBuffEntry, findBuffByKey, removeBuffsWhere } from '#core/combat/unit-loadout';
import type { PlayTeam } from '#core/model/basics';
import type { DamageRequest, KillBounty } from '#core/model/damage';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { Unit } from '#core/model/unit';
import { isHeroOf } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * Longest gap between two kills that still counts as a series; a gap of exactly this length is
 * included.
 */
const MULTI_KILL_SEC = 10;
/** From the fourth kill on, the time allowed until the next one is longer. */
const LONG_MULTI_KILL_SEC = 30;
const LONG_MULTI_KILL_FROM = 4;
const TRANSFERRED_BUFF_ID_OFFSET = 100000;

/**
 * Runs once for every unit killed by damage except wards. Stops the unit; for a hero it also determines and
 * rewards the killer, clears combat state and sets the respawn time. The world's own death handling runs
 * last.
 */
export function processUnitDeath(
  ctx: DamageCtx,
  victim: Unit,
  source: Unit | null | undefined,
  request?: DamageRequest,
): void {
  // Done for every kind of unit, before the branch below, so minions and summons stop as well.
  stopActions(victim);
  if (!isMatchHero(victim)) {
    ctx.onUnitDeath(victim, ownerOfSummon(ctx, source) ?? source ?? null, [], request);
    return;
  }
  const enemy: PlayTeam = victim.team === 'blue' ? 'red' : 'blue';
  const killer = findKiller(ctx, victim, source, enemy);
  const assisters = findAssisters(ctx, victim, killer, enemy);
  // Assisters can exist without a killer. Such a death is no execution: the bounty is still
  // computed and the assists are paid.
  const isExecuted = killer === null && assisters.length === 0;
  victim.deaths++;

  let price: KillBounty = { bounty: 0, isShutdown: false };
  let multiKill = 1;
  // Has to be read before `markFirstBlood` below changes the flag. An execution leaves first blood
  // open for a later kill.
  const isFirstBlood = !isExecuted && !ctx.firstBloodTaken;
  if (!isExecuted) {
    if (isFirstBlood) ctx.markFirstBlood();
    price = closeBounty(ctx, victim, isFirstBlood, enemy);
    if (killer !== null) {
      multiKill = countKill(killer, ctx.timeSec);
      payGold(ctx, killer, price.bounty, 'hero_kill');
    }
    // Takes the first blood bonus out again, so that assisters get no part of it.
    payAssists(
      ctx,
      victim,
      assisters,
      isFirstBlood ? price.bounty - ECONOMY_CONFIG.kill.firstBloodBonus : price.bounty,
    );
    shareKillXp(ctx, victim, killer, assisters);
    // Must precede `clearCombatState`, which removes these buffs from the victim. A killer who
    // died in the meantime still gets gold but no buffs.
    if (killer?.alive) takeJungleBuffs(killer, victim, ctx.timeSec);
  }
  clearCombatState(ctx, victim);

  const { causeId, causeKind, skillSlot } = resolveLethalCause(request, source, killer);
  // `bountyGold` is the amount before `goldMult`. Cause id and skill slot are left out entirely
  // when unknown instead of being present as undefined.
  ctx.events.emit({
    type: 'Kill',
    tick: ctx.tick,
    timeSec: ctx.timeSec,
    killerId: killer?.id ?? null,
    victimId: victim.id,
    assisterIds: assisters.map((assister) => assister.id),
    bountyGold: price.bounty,
    isFirstBlood,
    isShutdown: price.isShutdown,
    isExecuted,
    multiKill,
    ...(causeId === undefined ? undefined : { lethalCauseId: causeId }),
    lethalCauseKind: causeKind,
    ...(skillSlot === undefined ? undefined : { lethalSkillSlot: skillSlot }),
  });
  ctx.onUnitDeath(victim, killer, assisters, request);
}

/** Heroes that a sandbox session spawns as opponents give no bounty and do not respawn. */
export function isMatchHero(unit: Unit): boolean {
  return unit.kind === 'hero' && unit.customState.pveTag === undefined;
}

function stopActions(victim: Unit): void {
  victim.castState = null;
  // The channel is detached before its callback runs, so the callback already finds the victim
  // without one.
  const channel = victim.channelState;
  victim.channelState = null;
  channel?.onInterrupt?.('dead');
  victim.activeDash = null;
  victim.activeDisplace = null;
  clearAllOrders(victim);
  victim.autoAttack.phase = 'idle';
  victim.vx = 0;
  victim.vy = 0;
  victim.z = 0;
}

function ownerOfSummon(ctx: DamageCtx, source: Unit | null | undefined): Unit | undefined {
  if (source?.kind !== 'summon' || source.ownerId === undefined) return undefined;
  return ctx.getUnit(source.ownerId);
}

/** The hero who dealt the killing blow, or else the enemy hero who damaged the victim last. */
function findKiller(
  ctx: DamageCtx,
  victim: Unit,
  source: Unit | null | undefined,
  enemy: PlayTeam,
): Unit | null {
  // The team check keeps a hero from being credited with an ally's death or his own; such a source
  // falls through to the credits below.
  if (isHeroOf(source, enemy)) return source;
  const owner = ownerOfSummon(ctx, source);
  if (isHeroOf(owner, enemy)) return owner;
  const credits = victim.recentDamageCredits;
  // Searches from the end, where the latest hit is. Expired credits and those of non-heroes or the
  // victim's own team are passed over.
  for (let i = credits.length - 1; i >= 0; i--) {
    const credit = credits[i]!;
    if (!credit.isHero || credit.team !== enemy || !isCreditLive(credit, ctx.timeSec)) continue;
    const attacker = ctx.getUnit(credit.attackerId);
    if (attacker) return attacker;
  }
  return null;
}

/** Everyone who hurt the victim or helped the killer, and whoever helped one of these. The chain ends there. */
function findAssisters(ctx: DamageCtx, victim: Unit, killer: Unit | null, enemy: PlayTeam): Unit[] {
  const assisters: Unit[] = [];
  // Drops the killer, non-heroes and duplicates, so somebody who both hurt the victim and healed
  // the killer is paid once.
  const add = (id: number) => {
    const unit = ctx.getUnit(id);
    if (isHeroOf(unit, enemy) && unit !== killer && !assisters.includes(unit)) assisters.push(unit);
  };
  const addHelpers = (helped: Unit) => {
    for (const credit of helped.recentHelpCredits)
      if (isCreditLive(credit, ctx.timeSec)) add(credit.helperId);
  };
  for (const credit of victim.recentDamageCredits) {
    if (isCreditLive(credit, ctx.timeSec)) add(credit.attackerId);
  }
  if (killer !== null) addHelpers(killer);
  // Loops over a copy because `add` appends to `assisters`. Looping over the array itself would
  // also reach the helpers of helpers and extend the chain.
  for (const assister of [...assisters]) addHelpers(assister);
  return assisters;
}

/** Computes the victim's bounty from its streaks and farm lead, then resets both. */
function closeBounty(ctx: DamageCtx, victim: Unit, isFirstBlood: boolean, enemy: PlayTeam): KillBounty {
  let enemyFarm = 0;
  let enemies = 0;
  for (const unit of ctx.units) {
    if (!isHeroOf(unit, enemy)) continue;
    enemyFarm += farmGoldSinceDeath(unit);
    enemies++;
  }
  // The lead is measured against the average enemy hero and is never negative: 900 against an
  // average of 600 gives 300, 500 against 600 gives 0.
  const farmLead = Math.max(0, farmGoldSinceDeath(victim) - (enemies > 0 ? enemyFarm / enemies : 0));
  // Has to come before the resets below; the death streak used here does not yet include this
  // death.
  const price = computeKillBounty(victim.killStreak, victim.deathStreak, isFirstBlood, farmLead);
  victim.killStreak = 0;
  victim.deathStreak++;
  victim.customState._farmGoldSinceDeath = 0;
  return price;
}

/** Returns the length of the killer's current kill streak. */
function countKill(killer: Unit, now: number): number {
  killer.kills++;
  killer.killStreak++;
  killer.deathStreak = 0;
  const state = killer.customState;
  const previous = state._multiKillCount ?? 0;
  // The window depends on the kills so far: the fourth must follow the third within 10 s, the
  // fifth may take 30 s. This count is separate from `killStreak`, which has no time limit and
  // ends with the hero's death.
  const window = previous >= LONG_MULTI_KILL_FROM ? LONG_MULTI_KILL_SEC : MULTI_KILL_SEC;
  const count = now - (state._lastMultiKillAt ?? -999) <= window ? previous + 1 : 1;
  state._multiKillCount = count;
  state._lastMultiKillAt = now;
  return count;
}

function payGold(ctx: DamageCtx, hero: Unit, amount: number, reason: 'hero_kill' | 'hero_assist'): number {
  return grantGold(hero, amount, reason, ctx.events, ctx.tick, ctx.timeSec, ctx.goldMult);
}

function payAssists(ctx: DamageCtx, victim: Unit, assisters: readonly Unit[], bounty: number): void {
  // Limited to the base gold, so a high bounty does not raise assist pay, and a negative one costs
  // nobody anything.
  const pool = Math.max(0, Math.min(ECONOMY_CONFIG.kill.baseGold, bounty));
  // Without assisters this divides by zero, which does no harm because the loop then never uses
  // the share.
  const share = (pool * ECONOMY_CONFIG.assist.goldPct) / assisters.length;
  for (const assister of assisters) {
    assister.assists++;
    if (assister.deathStreak > 0) assister.deathStreak--;
    const goldAwarded = payGold(ctx, assister, share, 'hero_assist');
    const { tick, timeSec } = ctx;
    ctx.events.emit({
      type: 'Assist',
      tick,
      timeSec,
      assisterId: assister.id,
      victimId: victim.id,
      goldAwarded,
    });
  }
}

function shareKillXp(ctx: DamageCtx, victim: Unit, killer: Unit | null, assisters: readonly Unit[]): void {
  // Assisters must be alive and near the victim; the killer only has to be alive, at whatever
  // distance. He is put first and so receives his share first.
  const receivers = assisters.filter((unit) => unit.alive && isInXpRange(unit, victim.x, victim.y));
  if (killer?.alive) receivers.unshift(killer);
  const part = xpForHeroKill(victim.level) * xpShareFactor(receivers.length);
  for (const hero of receivers) {
    // The part is the same for all receivers, but the level factor is each hero's own, so a shared
    // kill can pay different amounts.
    const amount = part * levelGapXpFactor(hero.level, victim.level);
    grantXp(hero, amount, ctx.events, ctx.tick, ctx.timeSec, ctx.xpMult);
  }
}

function takeJungleBuffs(killer: Unit, victim: Unit, now: number): void {
  for (const buff of victim.buffs) {
    if (buff.key !== 'buff_blue' && buff.key !== 'buff_red') continue;
    const victimRemaining = buff.expireAt - now;
    // Written as a negation so that NaN is skipped too, along with buffs that end exactly now.
    if (!(victimRemaining > 0)) continue;
    const modifiers = buff.key === 'buff_blue' ? buildBlueBuffModifiers(killer) : buildRedBuffModifiers();
    const own = findBuffByKey(killer, buff.key);
    // An expired buff that is still listed counts as 0 s rather than as a negative time.
    const ownRemaining = own ? Math.max(0, own.expireAt - now) : 0;
    const expireAt = now + stolenBuffDurationSec(victimRemaining, ownRemaining);
    // An existing buff is renewed in place, so the killer does not end up with two entries of the
    // same key.
    if (own) {
      own.expireAt = expireAt;
      own.modifiers = modifiers;
    } else {
      addBuffEntry(killer, {
        id: TRANSFERRED_BUFF_ID_OFFSET + killer.ids.nextRecordId++,
        key: buff.key,
        sourceId: killer.id,
        appliedAt: now,
        expireAt,
        stacks: 1,
        maxStacks: 1,
        modifiers,
      });
    }
    killer.dirtyStats = true;
  }
}

function clearCombatState(ctx: DamageCtx, victim: Unit): void {
  // List and mask describe the same effects and are emptied together.
  victim.ccs.length = 0;
  victim.ccMask = 0;
  victim.shields.length = 0;
  removeBuffsWhere(victim, (buff) => !buff.persistThroughDeath);
  // Credits end with the life they were earned in; otherwise old hits could count towards the next
  // death.
  victim.recentDamageCredits.length = 0;
  victim.recentHelpCredits.length = 0;
  victim.form = victim.heroDef?.defaultForm ?? victim.form;
  const delay = respawnDelaySec(victim.level, ctx.timeSec, ctx.maxRespawnSec, ctx.maxRespawnMult);
  // An absolute time, not a countdown: a 16 s delay for a death at 100 s gives 116.
  victim.respawnAt = ctx.timeSec + delay;
  // The removed buffs and the changed form affect the stats, so they are marked for recomputation.
  victim.dirtyStats = true;
}
