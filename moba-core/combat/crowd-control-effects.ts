import { hasMinorRune, holdsItem } from '#core/combat/unit-loadout';
import { copyPoint } from '#core/kernel/geometry';
import {
  CC_DEFINITIONS,
  type CcDefinition,
  type CcEntry,
  type CcRequest,
  hasCc,
  isHostileCc,
  isOutOfPlay,
  rebuildCcMask,
} from '#core/model/crowd-control';
import type { ChannelInterruptReason } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

// All crowd control is applied here, and normally removed here as well.

type UnitLookup = (id: number) => Unit | null | undefined;

/**
 * Applies crowd control to a unit, or refreshes an existing entry. Returns the entry that holds the effect,
 * or null when the unit is immune or its spell shield blocked it.
 */
export function applyCc(unit: Unit, request: CcRequest, now: number): CcEntry | null {
  if (!unit.alive) return null;
  const definition = CC_DEFINITIONS[request.type];
  const hostile = isHostileCc(request.type);
  if (isImmune(unit, request, definition, hostile)) return null;
  if (request.fromEnemyAbility && hostile && popSpellShield(unit)) return null;

  const shortened = definition.affectedByTenacity && !request.isZone && !request.isSelfSlow;
  const duration = applyTenacity(request.duration ?? Infinity, unit.stats.tenacity, shortened);
  const expiresAt = Number.isFinite(duration) ? now + duration : Infinity;
  if (hostile) triggerFlinchRune(unit, now);

  const held = findRefreshable(unit, request);
  if (held) {
    refresh(unit, held, request, expiresAt);
    return held;
  }

  const entry: CcEntry = {
    id: unit.ids.nextRecordId++,
    type: request.type,
    sourceId: request.sourceId ?? 0,
    sourceTeam: request.sourceTeam,
    key: request.key,
    appliedAt: now,
    expiresAt,
    magnitude: request.magnitude ?? 0,
    isZone: request.isZone,
    isDebuff: request.isDebuff,
    stealthKind: request.stealthKind,
    originPos: copyPoint(request.originPos),
    channelSourceId: request.channelSourceId,
    damageAmp: request.damageAmp,
    damageAmpSourceId: request.damageAmpSourceId,
    isSelfSlow: request.isSelfSlow,
    isSpellDebuff: request.isSpellDebuff,
  };
  unit.ccs.push(entry);
  rebuildCcMask(unit);
  applyCcSideEffects(unit, definition, request.type === 'suppression');
  unit.dirtyStats = true;
  return entry;
}

/** Tenacity never reduces a duration below half a second. */
export function applyTenacity(duration: number, tenacity: number, affected: boolean): number {
  if (!affected || duration <= MIN_SHORTENED_SEC || tenacity <= 0) return duration;
  return Math.max(MIN_SHORTENED_SEC, duration * (1 - tenacity));
}

const MIN_SHORTENED_SEC = 0.5;

/** Interrupts whatever the unit may no longer do. Runs whenever crowd control is applied or refreshed. */
export function applyCcSideEffects(unit: Unit, definition: CcDefinition, isSuppression: boolean): void {
  const { type } = definition;
  if (definition.interruptsCastWindup && unit.castState?.phase === 'windup') unit.castState = null;

  if (unit.channelState && breaksChannel(definition, unit.channelState)) interruptChannel(unit);

  const dash = unit.activeDash;
  if (definition.interruptsDash && dash && (isSuppression || !dash.unstoppable)) {
    unit.activeDash = null;
    unit.pendingSnapOutOfWall = true;
    unit.dirtyStats = true;
    dash.onInterrupted?.({ x: unit.x, y: unit.y });
  }
  if (type === 'stasis' && unit.activeDisplace) {
    unit.activeDisplace = null;
    unit.pendingSnapOutOfWall = true;
    unit.z = 0;
  }

  if (definition.blocksMove) {
    // A rooted unit keeps its path and walks on when the root ends.
    if (type !== 'root') {
      unit.moveWaypoints.length = 0;
      unit.moveQueue.length = 0;
      unit.analogDir = null;
    }
    unit.vx = 0;
    unit.vy = 0;
  }
  if (definition.blocksAttack && unit.autoAttack.phase === 'windup') {
    unit.autoAttack.phase = 'idle';
    unit.autoAttack.phaseRemaining = 0;
  }
  if (definition.category === 'hard' || definition.category === 'displacement') {
    unit.bufferedCmd = null;
    unit.bufferedCmds.length = 0;
  }
}

export interface CcRemovalResult {
  /** Crowd-control entries and buffs removed. */
  removedCount: number;
  /** Units whose suppression was removed. */
  interruptedSuppressors: number[];
}

/**
 * Removes what a cleanse spell ("cleanse") or a quicksilver item ("qss") may remove, and breaks the
 * channels of suppressors. Any other mode removes what a cleanse does, but no spell debuffs.
 */
export function cleanseCcs(unit: Unit, mode: string, getUnit?: UnitLookup): CcRemovalResult {
  const interruptedSuppressors: number[] = [];
  let removedCount = 0;
  for (let i = unit.ccs.length - 1; i >= 0; i--) {
    const entry = unit.ccs[i] as CcEntry;
    if (!isCleansable(entry, mode)) continue;
    if (entry.type === 'suppression' && entry.channelSourceId !== undefined) {
      interruptedSuppressors.push(entry.channelSourceId);
    }
    unit.ccs.splice(i, 1);
    removedCount++;
  }
  if (mode === 'cleanse' || mode === 'qss') {
    for (let i = unit.buffs.length - 1; i >= 0; i--) {
      if (!unit.buffs[i]?.cleansableSpellDebuff) continue;
      unit.buffs.splice(i, 1);
      removedCount++;
    }
  }
  if (removedCount > 0) {
    rebuildCcMask(unit);
    unit.dirtyStats = true;
  }
  // Done last, because the hooks of a broken channel may read or change this unit.
  for (const id of interruptedSuppressors) {
    const suppressor = getUnit?.(id);
    if (suppressor) interruptChannel(suppressor);
  }
  return { removedCount, interruptedSuppressors };
}

/** Whether a cleanse spell at that time would still have something to remove. */
export function isCleansableAt({ ccs, buffs }: Unit, timeSec: number): boolean {
  return (
    ccs.some((entry) => entry.expiresAt > timeSec && isCleansable(entry, 'cleanse')) ||
    buffs.some((buff) => buff.cleansableSpellDebuff && buff.expireAt > timeSec)
  );
}

/**
 * Removes entries that have ended or lost their source, and updates the height of airborne units. Runs once
 * per tick for every unit with entries or a height; allocates nothing.
 */
export function stepCcExpiry(unit: Unit, now: number, getUnit: UnitLookup): void {
  const { ccs } = unit;
  let height = 0;
  let removed = false;
  for (let i = ccs.length - 1; i >= 0; i--) {
    const entry = ccs[i] as CcEntry;
    if (now >= entry.expiresAt || hasLostSource(entry, getUnit)) {
      ccs.splice(i, 1);
      removed = true;
    } else if (entry.type === 'airborne') {
      height = Math.max(height, airborneHeight(entry, now));
    }
  }
  unit.z = height;
  if (removed) {
    rebuildCcMask(unit);
    unit.dirtyStats = true;
  }
}

/** Uses up the unit's spell shield; false when it has none. */
export function popSpellShield(unit: Unit): boolean {
  if (!hasCc(unit, 'spell_shield')) return false;
  const index = unit.ccs.findIndex((entry) => entry.type === 'spell_shield');
  if (index < 0) return false;
  unit.ccs.splice(index, 1);
  rebuildCcMask(unit);
  if (holdsItem(unit, 'i_banshee')) {
    const rearmSec = SPELL_SHIELD_REARM_SEC * (1 - unit.stats.cdr);
    unit.spellShieldCooldown = Math.max(unit.spellShieldCooldown, rearmSec);
  }
  return true;
}

const SPELL_SHIELD_REARM_SEC = 40;

export function removeCcByKey(unit: Unit, key: string): boolean {
  return removeEntries(unit, (entry) => entry.key === key);
}

export function wakeFromSleep(unit: Unit): boolean {
  return hasCc(unit, 'sleep') && removeEntries(unit, (entry) => entry.type === 'sleep');
}

function isImmune(unit: Unit, request: CcRequest, definition: CcDefinition, hostile: boolean): boolean {
  switch (unit.kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
    case 'flag':
      return true;
    case 'ward':
      if (request.type !== 'invulnerable') return true;
      break;
    case 'monster':
      if (hostile && unit.monsterData?.isEpic) return true;
      break;
  }
  if (hasCc(unit, 'stasis') && request.type !== 'stasis') return true;
  const unstoppable = unit.stats.unstoppable || unit.activeDash?.unstoppable === true;
  if (unstoppable && definition.blockedByUnstoppable) return true;
  return request.type === 'slow' && !request.isSelfSlow && unit.stats.slowImmunity;
}

function triggerFlinchRune(unit: Unit, now: number): void {
  const { runeState } = unit;
  if (!runeState || !hasMinorRune(unit, 'r_m_flinch')) return;
  runeState.flinchUntil = Math.max(runeState.flinchUntil, now + FLINCH_RUNE_SEC);
  unit.dirtyStats = true;
}

const FLINCH_RUNE_SEC = 4;

/** The existing entry that the request refreshes, if any. */
function findRefreshable(unit: Unit, request: CcRequest): CcEntry | undefined {
  const { type, key } = request;
  if (!hasCc(unit, type)) return undefined;
  switch (type) {
    case 'stasis':
    case 'spell_shield':
      return unit.ccs.find((entry) => entry.type === type);
    case 'slow':
    case 'cripple': {
      if (key === undefined) return undefined;
      const sourceId = request.sourceId ?? 0;
      return unit.ccs.find(
        (entry) => entry.type === type && entry.key === key && entry.sourceId === sourceId,
      );
    }
    case 'true_sight':
      return unit.ccs.find(
        (entry) => entry.type === type && entry.key === key && entry.sourceTeam === request.sourceTeam,
      );
    default:
      return unit.ccs.find((entry) => entry.type === type && (key === undefined || entry.key === key));
  }
}

function refresh(unit: Unit, entry: CcEntry, request: CcRequest, expiresAt: number): void {
  const { type } = entry;
  // A unit has at most one of these, and it cannot be extended.
  if (type === 'stasis' || type === 'spell_shield') return;

  entry.expiresAt = Math.max(entry.expiresAt, expiresAt);
  if (type === 'true_sight') return;

  if (type === 'slow' || type === 'cripple') {
    entry.magnitude = request.magnitude ?? entry.magnitude;
    unit.dirtyStats = true;
    return;
  }
  if (type === 'taunt' || type === 'charm' || type === 'fear') {
    entry.sourceId = request.sourceId ?? entry.sourceId;
    entry.originPos = copyPoint(request.originPos) ?? entry.originPos;
    if (request.damageAmp !== undefined) {
      entry.damageAmp = Math.max(entry.damageAmp ?? 0, request.damageAmp);
    }
    entry.damageAmpSourceId = request.damageAmpSourceId ?? entry.damageAmpSourceId;
  }
  applyCcSideEffects(unit, CC_DEFINITIONS[type], type === 'suppression');
  unit.dirtyStats = true;
}

function breaksChannel(definition: CcDefinition, channel: NonNullable<Unit['channelState']>): boolean {
  if (channel.kind === 'recall' && definition.interruptsRecall) return true;
  if (definition.interruptsChannel) {
    return definition.type !== 'silence' || channel.interruptibleBySilence === true;
  }
  return definition.type === 'root' && channel.kind === 'teleport';
}

export function interruptChannel(unit: Unit, reason: ChannelInterruptReason = 'cc'): void {
  const channel = unit.channelState;
  unit.channelState = null;
  channel?.onInterrupt?.(reason);
}

function isCleansable(entry: CcEntry, mode: string): boolean {
  if (entry.isZone) return false;
  const definition = CC_DEFINITIONS[entry.type];
  if (mode === 'qss') {
    return entry.type === 'true_sight' ? entry.isDebuff === true : definition.cleansableByQss;
  }
  return definition.cleansableByCleanse || (mode === 'cleanse' && entry.isSpellDebuff === true);
}

/** Taunt and charm end with their source; fear outlasts it. */
function hasLostSource(entry: CcEntry, getUnit: UnitLookup): boolean {
  if (entry.type !== 'taunt' && entry.type !== 'charm') return false;
  const source = getUnit(entry.sourceId);
  return !source?.alive || isOutOfPlay(source);
}

/** Rises to its peak at half time and falls back; longer knock-ups go higher. */
function airborneHeight(entry: CcEntry, now: number): number {
  const span = Math.max(0.05, entry.expiresAt - entry.appliedAt);
  const progress = Math.min(1, Math.max(0, (now - entry.appliedAt) / span));
  const peak = Math.min(180, Math.max(95, span * 180));
  return peak * 4 * progress * (1 - progress);
}

function removeEntries(unit: Unit, matches: (entry: CcEntry) => boolean): boolean {
  const countBefore = unit.ccs.length;
  for (let i = countBefore - 1; i >= 0; i--) {
    if (matches(unit.ccs[i] as CcEntry)) unit.ccs.splice(i, 1);
  }
  if (unit.ccs.length === countBefore) return false;
  rebuildCcMask(unit);
  unit.dirtyStats = true;
  return true;
}
