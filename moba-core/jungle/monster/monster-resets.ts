import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { removeBuffsWhere } from '#core/combat/unit-loadout';
import { forgetWalkHome } from '#core/jungle/monster/monster-motion';
import type { BuffEntry } from '#core/model/buffs';
import { rebuildCcMask } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/*
 * How monsters give up a fight. In a soft reset the monster walks home, and a hit near its camp makes it
 * fight again. In a hard reset it loses all debuffs, is briefly invulnerable and cannot be called back.
 * Both end in a full reset.
 */

const SOFT_RESET_SEC = 6;
const MONSTER_RESET_KEY = 'monster_reset';
const UNTARGETABLE_SEC = 2;

/**
 * After an interrupted soft reset the monster has at least this much patience, and does not lose any for a
 * moment.
 */
const PATIENCE_AFTER_INTERRUPTION = 35;
const GRACE_SEC = 1.5;

export interface ResetScratch {
  /**
   * Ensures that consecutive resets are counted once in the telemetry, until the monster is home or fights
   * again.
   */
  _resetTelemetryCounted?: boolean | undefined;
  _backWallSince?: number | undefined;
}

export function enterSoftReset(monster: Unit, data: MonsterData, now: number): void {
  data.resetPhase = 'soft';
  data.resetting = false;
  data.softResetUntil = now + SOFT_RESET_SEC;
  giveUp(monster, data);
}

export function enterHardReset(monster: Unit, data: MonsterData, now: number): void {
  data.resetPhase = 'hard';
  data.resetting = true;
  data.softResetUntil = undefined;
  data.resetUntargetableUntil = now + UNTARGETABLE_SEC;
  giveUp(monster, data);
  cleanseMonsterOnReset(monster);
  applyCc(
    monster,
    { type: 'untargetable', duration: UNTARGETABLE_SEC, sourceId: monster.id, key: MONSTER_RESET_KEY },
    now,
  );
}

function giveUp(monster: Unit, data: MonsterData): void {
  data.aggroTargetId = null;
  monster.autoAttack.targetId = null;
  data.patience = 0;
  data.inCampSince = undefined;
  forgetWalkHome(monster);
}

/** The monster is home: restores its health and clears everything about the fight. */
export function enterFullReset(monster: Unit, data: MonsterData): void {
  placeAtHome(monster, data);
  monster.hp = monster.stats.maxHp;
  data.resetting = false;
  data.resetPhase = 'none';
  data.softResetUntil = undefined;
  data.patienceGraceUntil = undefined;
  data.inCampSince = undefined;
  data.aggroTargetId = null;
  monster.autoAttack.targetId = null;
  data.patience = 100;
  data.threatTable?.clear();
  data.attackCount = 0;
  data.aggroSwitchCount = 0;
  const scratch: ResetScratch = monster.customState;
  scratch._resetTelemetryCounted = false;
  scratch._backWallSince = undefined;
  forgetWalkHome(monster);
  removeCcByKey(monster, MONSTER_RESET_KEY);
}

export function placeAtHome(monster: Unit, data: MonsterData): void {
  monster.x = data.spawnX;
  monster.y = data.spawnY;
  monster.vx = 0;
  monster.vy = 0;
  if (data.spawnFacing !== undefined) monster.facing = data.spawnFacing;
}

/** Makes a monster in a soft reset fight again; the caller sets its target. */
export function interruptSoftReset(monster: Unit, data: MonsterData, now: number): void {
  data.resetPhase = 'none';
  data.softResetUntil = undefined;
  data.patience = Math.max(data.patience ?? 0, PATIENCE_AFTER_INTERRUPTION);
  data.patienceGraceUntil = now + GRACE_SEC;
  data.inCampSince = now;
  const scratch: ResetScratch = monster.customState;
  scratch._resetTelemetryCounted = false;
}

export function isInHardReset(data: MonsterData): boolean {
  return data.resetting || data.resetPhase === 'hard';
}

/** Returns true for the first reset since the monster was last idle or fighting. */
export function countReset(monster: Unit, telemetry: TelemetrySink | undefined): boolean {
  const scratch: ResetScratch = monster.customState;
  if (scratch._resetTelemetryCounted) return false;
  scratch._resetTelemetryCounted = true;
  telemetry?.incEnv('monsterPatienceResets');
  return true;
}

/** Removes all crowd control and harmful buffs. */
export function cleanseMonsterOnReset(unit: Unit): void {
  const { ccs } = unit;
  let kept = 0;
  for (let i = 0; i < ccs.length; i++) {
    const entry = ccs[i]!;
    if (entry.key === MONSTER_RESET_KEY) ccs[kept++] = entry;
  }
  if (kept < ccs.length) unit.dirtyStats = true;
  ccs.length = kept;
  rebuildCcMask(unit);
  unit.activeDisplace = null;
  removeBuffsWhere(unit, isHarmful);
}

function isHarmful({ dot, grievousWounds, cleansableSpellDebuff, modifiers }: BuffEntry): boolean {
  if (dot || grievousWounds || cleansableSpellDebuff) return true;
  if (!modifiers) return false;
  const { armorShredFlat = 0, armorShredPct = 0, mrShredFlat = 0, mrShredPct = 0 } = modifiers;
  const { outgoingDamageMult = 1, damageAmpPct = 0 } = modifiers;
  const { armor = 0, mr = 0, ad = 0, as = 0, ms = 0, msPct = 0 } = modifiers;
  return (
    Math.max(armorShredFlat, armorShredPct, mrShredFlat, mrShredPct, damageAmpPct) > 0 ||
    outgoingDamageMult < 1 ||
    Math.min(armor, mr, ad, as, ms, msPct) < 0
  );
}
