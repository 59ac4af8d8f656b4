/*
 * Builds the small particle bursts that show healing, shields, crowd control and damage over time.
 * Each exported function comes from burst, which converts the map position to the scene, checks
 * the range, calls one emitter of the particle system and adds a ring if a colour was given. The
 * functions keep no state, so they can be called in any order.
 */
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import type { WeakenKind } from '#client/effects/particles/bursts/bane-bursts';
import type { ShieldBurstMode } from '#client/effects/particles/bursts/boon-bursts';
import type { MinionHitOptions } from '#client/effects/particles/bursts/hit-bursts';
import { SHIELD_PALETTE } from '#client/effects/status/shield-colors';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { spawnSoftPulseRing } from '#client/effects/system/pooled-shapes';
import type { ShieldType } from '#core/model/damage';

/**
 * Bursts of particles at a unit, some with a ring at its feet. Each takes the stage, a position on the map,
 * and its own options.
 */

export const spawnManaRestoreBurst = burst((p, x, y, z, wide?: boolean) =>
  p.emitHealBurst(x, y, z, wide ? 'mana_wide' : 'mana'),
);
export const spawnVampSiphonBurst = burst((p, x, y, z) => p.emitHealBurst(x, y, z, 'vamp'));

/**
 * The three shield bursts differ only in the mode; the caller's shield type selects the palette.
 */
export const spawnShieldGainBurst = shieldBurst('gain');
export const spawnShieldHitSpark = shieldBurst('hit');
export const spawnShieldBreakBurst = shieldBurst('break');
/**
 * Has a fixed palette and a ring, so it does not go through shieldBurst and takes no shield type.
 */
export const spawnSpellBlockBurst = burst(
  (p, x, y, z) => p.emitShieldBurst(x, y, z, SHIELD_PALETTE.magic, 'spell_block'),
  0x9333ea,
);
export const spawnInvulnClang = burst((p, x, y, z) => p.emitInvulnClangBurst(x, y, z));

export type CcOnsetKind = 'stun' | 'fear' | 'taunt' | 'charm' | 'silence' | 'polymorph';

export const spawnCcOnsetBurst = burst((p, x, y, z, kind: CcOnsetKind) => p.emitCcOnsetBurst(x, y, z, kind));
export const spawnRootBurst = burst((p, x, y, z) => p.emitRootBurst(x, y, z), 0x7b5bff);
export const spawnSlowBurst = burst((p, x, y, z, radiusScale: number) =>
  p.emitSlowBurst(x, y, z, radiusScale),
);
export const spawnFreezeBurst = burst((p, x, y, z) => p.emitFreezeBurst(x, y, z), 0x0ea5e9);
export const spawnIceShatterBurst = burst((p, x, y, z) => p.emitIceShatterBurst(x, y, z));
export const spawnWeakenBurst = burst((p, x, y, z, kind: WeakenKind) => p.emitWeakenBurst(x, y, z, kind));

export const spawnBurnTickSparks = burst((p, x, y, z, isTrueDamage?: boolean) =>
  p.emitBurnTickBurst(x, y, z, isTrueDamage),
);
export const spawnPoisonTickSparks = burst((p, x, y, z) => p.emitPoisonTickBurst(x, y, z));
/** There are many hits within a wave of minions, so they have no flash. */
export const spawnMinionHitImpact = burst((p, x, y, z, colorHex: number, hit: MinionHitOptions) =>
  p.emitMinionHitImpactBurst(x, y, z, colorHex, hit),
);

function shieldBurst(mode: ShieldBurstMode) {
  return burst((p, x, y, z, shieldType: ShieldType) =>
    p.emitShieldBurst(x, y, z, SHIELD_PALETTE[shieldType], mode),
  );
}

/**
 * The parameters an emitter declares after x, y and z become the typed options of the returned
 * function. It is a function declaration, so the constants above can already call it while the
 * module loads.
 */
function burst<Rest extends unknown[]>(
  emit: (particles: BuffParticleSystem, x: number, y: number, z: number, ...rest: Rest) => void,
  ringHex?: number,
) {
  return (stage: EffectStage, coreX: number, coreY: number, ...rest: Rest): void => {
    const { x, y, z } = groundPoint(coreX, coreY);
    // Out of range both the particles and the ring are skipped.
    if (!stage.isWithinBillboardRange(x, z)) return;
    emit(stage.billboards, x, y, z, ...rest);
    // Compared with undefined so that black, which is 0, would still count as a colour. The ring
    // grows from 0.4 to 1.5 m in 0.4 s.
    if (ringHex !== undefined) spawnSoftPulseRing(stage, x, z, y, ringHex, 0xffffff, 0.4, 1.5, 0.4, 0.88);
  };
}
