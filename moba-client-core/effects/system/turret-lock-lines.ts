/*
 * Draws the line that shows which target a turret has locked, as a narrow core, a wider glow, an
 * orb at the muzzle and a reticle on the target. A line is taken from the stage's pool on a
 * turret's first call and then only moved and recoloured, until clearing it lets the pool end it.
 * The map from turret id to line is the only state that lasts between frames.
 */
import { Group, Mesh, Sprite, SpriteMaterial, Vector3 } from 'three';
import { type EffectKind, type Lifetime, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { getEffectTextures } from '#client/effects/system/effect-textures';
import { stretchBetween } from '#client/effects/system/energy-beam';
import { createGlowMaterial, createPaintMaterial, SHAPES } from '#client/effects/system/shared-shapes';
import { CHEST_M, TURRET_MUZZLE_M } from '#client/effects/system/structure-effects';
import { clamp } from '#core/kernel/geometry';
import type { Team } from '#core/model/basics';

const QUIET = {
  coreWidth: 0.12,
  coreOpacity: 0.82,
  glowWidth: 0.28,
  glowOpacity: 0.2,
  orbScale: 0.18,
  orbOpacity: 0.62,
};
/**
 * The calm looks differ only in colour. They apply whenever the target is not the player.
 */
const FRIENDLY = { ...QUIET, coreHex: 0x38c8ff, glowHex: 0x52dcff };
const HOSTILE = { ...QUIET, coreHex: 0xe82d20, glowHex: 0xff3b24 };
const AT_THE_PLAYER = {
  coreWidth: 0.16,
  coreOpacity: 0.96,
  glowWidth: 0.4,
  glowOpacity: 0.34,
  orbScale: 0.26,
  orbOpacity: 0.88,
  coreHex: 0xff261b,
  glowHex: 0xff4d24,
};
const SHORTEST_M = 0.2;
/**
 * Scratch vector shared by all lines. Its value holds only within one call, so it must be copied
 * and never kept.
 */
const FROM = new Vector3();

/** A line from each turret to its target. It pulses if the target is the player. */
export class TurretLockLines {
  private readonly lockLines = new Map<number, LockLine & Lifetime>();

  constructor(private readonly stage: EffectStage) {}

  /** Called every frame while the turret has a target. Allocates only the first time. */
  setTurretLockLine(
    turretId: number,
    fromCoreX: number,
    fromCoreY: number,
    toCoreX: number,
    toCoreY: number,
    targetsLocalHero: boolean,
    team: Team = 'red',
    heat = 0,
  ): void {
    const { stage } = this;
    // The infinite life keeps the pool from ending the line by itself, so each line needs a
    // matching clear.
    const line = this.lockLines.get(turretId) ?? stage.take(LOCK_LINE, Infinity);
    this.lockLines.set(turretId, line);
    const { coreBeam, glowBeam, chargeOrb, targetReticle } = line;
    const calm = stage.isHostile(team) ? HOSTILE : FRIENDLY;
    const look = targetsLocalHero ? AT_THE_PLAYER : calm;
    // Swings between 0.80 and 1.04, nearly twice a second, and stays at 1 for other targets.
    const pulse = targetsLocalHero ? 0.92 + 0.12 * Math.sin(12 * stage.elapsedSec) : 1;
    // Heat shows only on the player's own line and counts up to 3, where the core is 12 percent
    // wider (0.16 becomes 0.179) and the reticle 9 percent larger.
    const level = targetsLocalHero ? clamp(heat, 0, 3) : 0;

    groundPoint(fromCoreX, fromCoreY, TURRET_MUZZLE_M, FROM);
    // Places the reticle as well, because the end point is written straight into its position.
    // That is why the position is updated even while the reticle is hidden.
    stretchBetween(coreBeam, FROM, groundPoint(toCoreX, toCoreY, CHEST_M, targetReticle.position));
    // The stretch leaves the length in the z scale, so it has to be read before the scale is set
    // again below.
    const lengthM = Math.max(SHORTEST_M, coreBeam.scale.z);
    const coreWidth = look.coreWidth * (1 + 0.04 * level);
    coreBeam.scale.set(coreWidth, coreWidth, lengthM);
    coreBeam.material.color.setHex(look.coreHex);
    coreBeam.material.opacity = look.coreOpacity;

    // The glow borrows the pose of the core, so the core must be stretched first.
    glowBeam.position.copy(coreBeam.position);
    glowBeam.quaternion.copy(coreBeam.quaternion);
    glowBeam.scale.set(look.glowWidth * pulse, look.glowWidth * pulse, lengthM);
    glowBeam.material.color.setHex(look.glowHex);
    glowBeam.material.opacity = look.glowOpacity * pulse;

    chargeOrb.position.copy(FROM);
    chargeOrb.scale.setScalar(look.orbScale * pulse);
    chargeOrb.material.color.setHex(look.glowHex);
    chargeOrb.material.opacity = look.orbOpacity;

    targetReticle.visible = targetsLocalHero;
    targetReticle.scale.setScalar((0.46 + 0.03 * Math.sin(10 * stage.elapsedSec)) * (1 + 0.03 * level));
  }

  clearTurretLockLine(turretId: number): void {
    const line = this.lockLines.get(turretId);
    if (!line) return;
    // Ends the line at the pool's next update rather than at once. The entry is dropped in the
    // same step, so a later lock takes a line afresh instead of writing to one that has ended.
    line.life = 0;
    this.lockLines.delete(turretId);
  }

  clear(): void {
    // Deleting the current key while iterating over a map is allowed and skips no other entry.
    for (const turretId of this.lockLines.keys()) this.clearTurretLockLine(turretId);
  }
}

type LockLine = ReturnType<typeof createLockLine>;

export const LOCK_LINE: EffectKind<LockLine> = { spares: 6, create: createLockLine };

/**
 * The geometries are shared, but each line needs materials of its own, since colour and opacity
 * are written into them every frame. The values given here for the beams and the orb last only
 * until that first write.
 */
function createLockLine() {
  const coreBeam = ordered(new Mesh(SHAPES.beamGeo, createPaintMaterial(0xff2b1f, 0.94)), 26);
  const glowBeam = ordered(new Mesh(SHAPES.beamGeo, createGlowMaterial(0xff3b22, 0.34)), 25);
  const chargeOrb = ordered(new Mesh(SHAPES.projHaloGeo, createGlowMaterial(0xff7043, 0.88)), 26);
  const map = getEffectTextures().turretCrosshairTex;
  // Without a depth test the reticle stays visible through the target's model and the terrain.
  const reticle = new SpriteMaterial({ map, opacity: 0.96, depthTest: false, depthWrite: false, fog: false });
  const targetReticle = ordered(new Sprite(reticle), 35);
  const root = new Group().add(coreBeam, glowBeam, chargeOrb, targetReticle);
  return { root, coreBeam, glowBeam, chargeOrb, targetReticle };
}
