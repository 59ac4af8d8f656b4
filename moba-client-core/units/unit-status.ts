import { HASTE_COLOR } from '#client/effects/particles/unit-particle-state';
import {
  createDefaultStatusVfxState,
  type OverheadCcKind,
  type StatusVfxState,
} from '#client/effects/status/status-state';
import { parseCssHexColor } from '#client/effects/toolkit/css-color';
import { emitParticles } from '#client/units/unit-particles';
import type { UnitStage } from '#client/units/unit-stage';
import { HIT_FLASH_SEC, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import type { DragonElement } from '#core/model/systems';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** The state of a unit that its status effects show, with fields that only the particles of a battle use. */
export interface BattleStatus extends StatusVfxState {
  hasBaronMinionAura: boolean;
  /** The unit has a dragon soul, but the match has not reported its element. */
  genericDragonSoul: boolean;
  /** The sunfire effect comes from the smaller of the two items. */
  hasBami: boolean;
}

/** The sparks around the head, and the icon above it. */
interface Crown {
  flags: number;
  kind: StatusVfxState['particleCcCrownKind'];
  icon: OverheadCcKind;
  color: number;
}

const CC = WireCcFlags;

/** Only the first matching entry is shown. */
const CROWNS: readonly Crown[] = [
  { flags: CC.SUPPRESS, kind: 'stun', icon: 'stun', color: 0xe05cff },
  { flags: CC.STUN, kind: 'stun', icon: 'stun', color: 0xffe04a },
  { flags: CC.SLEEP, kind: 'sleep', icon: 'stun', color: 0xb3a6ff },
  { flags: CC.CHARM, kind: 'charm', icon: 'taunt', color: 0xff6faf },
  { flags: CC.FEAR, kind: 'fear', icon: 'fear', color: 0xb070ff },
  { flags: CC.TAUNT, kind: 'taunt', icon: 'taunt', color: 0xff4d4d },
  { flags: CC.SILENCE, kind: 'silence', icon: 'silence', color: 0xd08aff },
];

const SUNFIRE = getItemNumericId('i_sun');
const BAMI = getItemNumericId('i_bami');
const REVIVE = getItemNumericId('i_ga');

const DRAGON_SOULS: ReadonlyMap<string, DragonElement> = new Map(
  (['fire', 'mountain', 'ocean', 'cloud', 'thunder'] as const).map((one) => [`buff_dragon_soul_${one}`, one]),
);
/** A shield with this share of the unit's health already has the strongest look. */
const FULL_SHIELD = 0.25;
const BAMI_SCALE = 0.75;
/** Speed in map units per second above which haste draws a trail. */
const MOVING = 50;
const NO_BUFFS: HudBuffEntry[] = [];

/** Reused for all units: `showStatus` writes every field before it is read. */
const STATUS = createDefaultStatusVfxState() as BattleStatus;

/**
 * Passes a unit's state to its status effects, which are created when first needed, and to the particles.
 * Effects end in the frame in which the unit leaves sight, although its figure is still fading.
 */
export function showStatus(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const unit = record.lastState;
  const mayHaveAny =
    unit.kind === 'hero' || unit.ccFlags !== 0 || unit.shield > 0 || unit.buffs !== undefined;
  if (!unit.alive || !mayHaveAny || !record.targetVisible || stage.attentionTo(record) !== 'shown') {
    hideStatus(record);
    return;
  }
  readFlags(unit, STATUS);
  readBuffs(unit, STATUS);
  readItems(unit, STATUS);
  readChannel(unit, STATUS);
  if (STATUS.isStasis) pauseHarm(STATUS);
  STATUS.shieldType = unit.shield > 0 ? unit.shieldType : 'none';
  STATUS.shieldRatio = Math.min(1, unit.shield / Math.max(1, FULL_SHIELD * unit.maxHp));
  STATUS.shieldHitFlash = record.shieldHitFlashTimer / HIT_FLASH_SEC;
  STATUS.hasteMoving = STATUS.hasHaste && unit.vx * unit.vx + unit.vy * unit.vy > MOVING * MOVING;

  record.statusVfx ??= stage.statusEffects.create(record, record.id === stage.localHeroId);
  record.statusVfx.sync(STATUS, stage.elapsedSec, dtSec);
  record.isStatusShown = true;
  emitParticles(stage, record, STATUS, dtSec * stage.pace);
}

export function hideStatus(record: UnitVisualRecord): void {
  if (record.isStatusShown) record.statusVfx?.hideAll();
  record.isStatusShown = false;
}

function readFlags({ ccFlags }: InterpolatedUnit, status: BattleStatus): void {
  // Minions and wards are invulnerable while a hero teleports to them.
  status.isInvulnerable = (ccFlags & CC.INVULNERABLE) !== 0;
  status.isStasis = (ccFlags & CC.STASIS) !== 0;
  status.hasSpellShield = (ccFlags & CC.SPELLSHIELD) !== 0;
  status.hasUnstoppable = (ccFlags & CC.UNSTOPPABLE) !== 0;
  status.isFrozen = (ccFlags & CC.FREEZE) !== 0;
  status.isSlowed = (ccFlags & CC.SLOW) !== 0;
  status.isRooted = (ccFlags & (CC.ROOT | CC.GROUNDED)) !== 0;
  let at = 0;
  while (at < CROWNS.length && (ccFlags & CROWNS[at]!.flags) === 0) at += 1;
  const crown = at < CROWNS.length ? CROWNS[at] : undefined;
  status.overheadCcKind = crown?.icon ?? 'none';
  status.particleCcCrownKind = crown?.kind ?? 'none';
  status.particleCcCrownColorHex = crown?.color ?? 0;
}

function readBuffs({ buffs = NO_BUFFS }: InterpolatedUnit, status: BattleStatus): void {
  status.isBurning = status.isTrueBurning = status.isPoisoned = status.isExhausted = status.hasHaste = false;
  status.hasRedBuff = status.hasBlueBuff = status.hasBaronBuff = status.hasElderBuff = false;
  status.hasBaronMinionAura = status.genericDragonSoul = false;
  status.hasteColorHex = HASTE_COLOR;
  status.dragonSoul = 'none';
  for (let k = 0; k < buffs.length; k += 1) {
    const { key, category, color } = buffs[k]!;
    status.isBurning ||= category === 'burn';
    status.isTrueBurning ||= key === 's_ignite_dot' || key === 'elder_burn' || key === 'red_burn';
    status.isPoisoned ||= category === 'poison';
    status.isExhausted ||= category === 'exhaust';
    status.hasHaste ||= category === 'haste';
    if (category === 'haste') status.hasteColorHex = parseCssHexColor(color, HASTE_COLOR);
    if (category !== 'objective') continue;
    status.hasRedBuff ||= key === 'buff_red';
    status.hasBlueBuff ||= key === 'buff_blue';
    status.hasBaronBuff ||= key === 'buff_baron';
    status.hasElderBuff ||= key === 'buff_elder';
    status.hasBaronMinionAura ||= key === 'baron_minion_aura';
    status.genericDragonSoul ||= key === 'buff_dragon_soul';
    status.dragonSoul = DRAGON_SOULS.get(key) ?? status.dragonSoul;
  }
}

/** Nothing harms a unit in stasis, not even what already burned it. */
function pauseHarm(status: BattleStatus): void {
  status.isSlowed = status.isRooted = status.isBurning = status.isPoisoned = status.isExhausted = false;
  status.overheadCcKind = status.particleCcCrownKind = 'none';
}

function readItems({ items, hasSpentRevive }: InterpolatedUnit, status: BattleStatus): void {
  const hasGreater = items.includes(SUNFIRE);
  status.hasBami = !hasGreater && items.includes(BAMI);
  status.hasSunfire = hasGreater || status.hasBami;
  status.sunfireScale = status.hasBami ? BAMI_SCALE : 1;
  status.hasReviveBuff = items.includes(REVIVE) && !hasSpentRevive;
}

/** Must follow the buffs, because the baron's buff shortens a recall. */
function readChannel(unit: InterpolatedUnit, status: BattleStatus): void {
  const { channelKind, castRemainSec, castMaxSec } = unit;
  if (channelKind === 'recall') status.channelMode = status.hasBaronBuff ? 'recall_empowered' : 'recall';
  else status.channelMode = channelKind === 'teleport' ? 'teleport' : 'none';
  status.channelProgress = castMaxSec > 0 ? 1 - castRemainSec / castMaxSec : 0;
}
