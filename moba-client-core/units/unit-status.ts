import { HASTE_COLOR } from '#client/effects/particles/unit-particle-state';
import { parseCssHexColor } from '#client/effects/toolkit/css-color';
import { shedParticles } from '#client/units/unit-particles';
import type { UnitStage } from '#client/units/unit-stage';
import { HIT_FLASH_SEC, type UnitVisualRecord } from '#client/units/unit-visual-record';
import { getItemNumericId } from '#core/content/catalogs/item-catalog';
import type { DragonElement } from '#core/model/systems';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { InterpolatedUnit, ViewShieldType } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** What circles over the head of somebody who is not himself. */
export type CrownKind = 'none' | 'stun' | 'sleep' | 'charm' | 'fear' | 'taunt' | 'silence';

/** All that is to be seen of a unit's condition, as rigs and particles read it. */
export interface StatusVfxState {
  shieldType: ViewShieldType;
  /** Strength of the shield, and the flash of a hit on it: 0 to 1. */
  shieldRatio: number;
  shieldHitFlash: number;
  isInvulnerable: boolean;
  isStasis: boolean;
  hasSpellShield: boolean;
  hasUnstoppable: boolean;

  isFrozen: boolean;
  isSlowed: boolean;
  isRooted: boolean;
  overheadCcKind: CrownKind;
  particleCcCrownColorHex: number;

  isBurning: boolean;
  isTrueBurning: boolean;
  isPoisoned: boolean;
  isExhausted: boolean;
  hasHaste: boolean;
  hasteColorHex: number;
  hasRedBuff: boolean;
  hasBlueBuff: boolean;
  hasBaronBuff: boolean;
  hasBaronMinionAura: boolean;
  hasElderBuff: boolean;
  dragonSoul: DragonElement | 'none';
  /** A soul whose element the match does not tell. */
  genericDragonSoul: boolean;

  hasSunfire: boolean;
  hasBami: boolean;
  hasFrostAura: boolean;
  hasReviveBuff: boolean;

  channelMode: 'none' | 'recall' | 'recall_empowered' | 'teleport';
  /** 0 to 1. */
  channelProgress: number;
  /** Falls from 1 to 0 over a hero who has come back to life. */
  returnGlow: number;
}

const CC = WireCcFlags;

/** The first that a unit has is shown. */
const CROWNS: readonly { flags: number; kind: CrownKind; color: number }[] = [
  { flags: CC.SUPPRESS, kind: 'stun', color: 0xe05cff },
  { flags: CC.STUN, kind: 'stun', color: 0xffe04a },
  { flags: CC.SLEEP, kind: 'sleep', color: 0xb3a6ff },
  { flags: CC.CHARM, kind: 'charm', color: 0xff6faf },
  { flags: CC.FEAR, kind: 'fear', color: 0xb070ff },
  { flags: CC.TAUNT, kind: 'taunt', color: 0xff4d4d },
  { flags: CC.SILENCE, kind: 'silence', color: 0xd08aff },
];

const SUNFIRE = getItemNumericId('i_sun');
const BAMI = getItemNumericId('i_bami');
const FROST_AURA = getItemNumericId('i_iceheart');
const REVIVE = getItemNumericId('i_ga');

const DRAGON_SOULS: ReadonlyMap<string, DragonElement> = new Map(
  (['fire', 'mountain', 'ocean', 'cloud', 'thunder'] as const).map((one) => [`buff_dragon_soul_${one}`, one]),
);
/** A shield of this share of the unit's health looks as strong as shields can. */
const FULL_SHIELD = 0.3;
const NO_BUFFS: HudBuffEntry[] = [];

/** One record for all units. `showStatus` writes every member before anybody reads it. */
const STATUS = {} as StatusVfxState;

/** Hands a unit's condition to its rig, which is made when it is first needed, and to the particles. */
export function showStatus(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const unit = record.lastState;
  const mayHaveAny =
    unit.kind === 'hero' || unit.ccFlags !== 0 || unit.shield > 0 || unit.buffs !== undefined;
  if (!unit.alive || !mayHaveAny) {
    hideStatus(record);
    return;
  }
  readFlags(unit, STATUS);
  readBuffs(unit, STATUS);
  readItems(unit, STATUS);
  readChannel(unit, STATUS);
  STATUS.shieldType = unit.shield > 0 ? unit.shieldType : 'none';
  STATUS.shieldRatio = Math.min(1, unit.shield / Math.max(1, FULL_SHIELD * unit.maxHp));
  STATUS.shieldHitFlash = record.shieldHitFlashTimer / HIT_FLASH_SEC;
  STATUS.returnGlow = Math.min(1, record.spawnGlowSec);

  record.statusVfx ??= stage.statusVisuals.createRig(record);
  record.statusVfx.sync(STATUS, stage.elapsedSec, dtSec);
  record.isStatusShown = true;
  shedParticles(stage, record, STATUS, dtSec);
}

export function hideStatus(record: UnitVisualRecord): void {
  if (record.isStatusShown) record.statusVfx?.hideAll();
  record.isStatusShown = false;
}

function readFlags({ ccFlags, kind }: InterpolatedUnit, status: StatusVfxState): void {
  // A structure that cannot be harmed yet says so on its bar.
  status.isInvulnerable = (ccFlags & CC.INVULNERABLE) !== 0 && kind === 'hero';
  status.isStasis = (ccFlags & CC.STASIS) !== 0;
  status.hasSpellShield = (ccFlags & CC.SPELLSHIELD) !== 0;
  status.hasUnstoppable = (ccFlags & CC.UNSTOPPABLE) !== 0;
  status.isFrozen = (ccFlags & CC.FREEZE) !== 0;
  status.isSlowed = (ccFlags & CC.SLOW) !== 0;
  status.isRooted = (ccFlags & (CC.ROOT | CC.GROUNDED)) !== 0;
  let at = 0;
  while (at < CROWNS.length && (ccFlags & CROWNS[at]!.flags) === 0) at += 1;
  const crown = at < CROWNS.length ? CROWNS[at] : undefined;
  status.overheadCcKind = crown?.kind ?? 'none';
  status.particleCcCrownColorHex = crown?.color ?? 0;
}

function readBuffs({ buffs = NO_BUFFS }: InterpolatedUnit, status: StatusVfxState): void {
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

function readItems({ items }: InterpolatedUnit, status: StatusVfxState): void {
  status.hasSunfire = items.includes(SUNFIRE);
  status.hasBami = items.includes(BAMI);
  status.hasFrostAura = items.includes(FROST_AURA);
  status.hasReviveBuff = items.includes(REVIVE);
}

/** After the buffs: the baron's blessing hastens a recall. */
function readChannel(unit: InterpolatedUnit, status: StatusVfxState): void {
  const { channelKind, castRemainSec, castMaxSec } = unit;
  if (channelKind === 'recall') status.channelMode = status.hasBaronBuff ? 'recall_empowered' : 'recall';
  else status.channelMode = channelKind === 'teleport' ? 'teleport' : 'none';
  status.channelProgress = castMaxSec > 0 ? 1 - castRemainSec / castMaxSec : 0;
}
