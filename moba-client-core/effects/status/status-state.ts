import { HASTE_COLOR } from '#client/effects/particles/unit-particle-state';
import type { DragonElement } from '#core/model/systems';
import type { ViewShieldType } from '#shared/view/interpolated-unit';

export type OverheadCcKind = 'none' | 'stun' | 'fear' | 'taunt' | 'silence';
export type ChannelMode = 'none' | 'recall' | 'recall_empowered' | 'teleport';

/** Everything about a unit's condition that is visible, for its status effects and particles. */
export interface StatusVfxState {
  shieldType: ViewShieldType;
  /** Strength of the shield, and how brightly it flashes after a hit. Both from 0 to 1. */
  shieldRatio?: number | undefined;
  shieldHitFlash?: number | undefined;
  isInvulnerable: boolean;
  isStasis: boolean;
  hasSpellShield: boolean;

  isFrozen: boolean;
  isSlowed: boolean;
  isRooted: boolean;
  overheadCcKind: OverheadCcKind;

  isBurning: boolean;
  isTrueBurning: boolean;
  isPoisoned: boolean;
  isExhausted: boolean;

  hasSunfire: boolean;
  sunfireScale?: number | undefined;
  hasRedBuff: boolean;
  hasBlueBuff: boolean;
  hasBaronBuff: boolean;
  hasElderBuff: boolean;
  dragonSoul: DragonElement | 'none';
  /** Additional dragon souls. */
  dragonSouls?: readonly DragonElement[] | undefined;
  hasUnstoppable: boolean;
  hasReviveBuff: boolean;
  hasHaste: boolean;
  hasteMoving: boolean;
  hasteColorHex: number;

  channelMode: ChannelMode;
  /** From 0 to 1. Without it, the ring plays in a loop. */
  channelProgress?: number | undefined;

  /** There are more kinds of sparks around the head than icons above it. By default they match the icon. */
  particleCcCrownKind?: OverheadCcKind | 'sleep' | 'charm' | undefined;
  particleCcCrownColorHex: number;
}

/** The state of a unit without any effects. */
export function createDefaultStatusVfxState(): StatusVfxState {
  return {
    shieldType: 'none',
    shieldRatio: 0.75,
    shieldHitFlash: 0,
    isInvulnerable: false,
    isStasis: false,
    hasSpellShield: false,
    isFrozen: false,
    isSlowed: false,
    isRooted: false,
    overheadCcKind: 'none',
    isBurning: false,
    isTrueBurning: false,
    isPoisoned: false,
    isExhausted: false,
    hasSunfire: false,
    sunfireScale: 1,
    hasRedBuff: false,
    hasBlueBuff: false,
    hasBaronBuff: false,
    hasElderBuff: false,
    dragonSoul: 'none',
    hasUnstoppable: false,
    hasReviveBuff: false,
    hasHaste: false,
    hasteMoving: false,
    hasteColorHex: HASTE_COLOR,
    channelMode: 'none',
    channelProgress: 0,
    particleCcCrownKind: 'none',
    particleCcCrownColorHex: 0xffe04a,
  };
}
