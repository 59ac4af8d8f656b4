/*
 * Turns game events into particles. Each event method places the one shared burst with `at`, adds
 * what the event needs (colours, scale, anchor, heading or target), and then plays a recipe or
 * hands the burst to a helper that picks one. Streams run through the same burst, but also take
 * the frame time to work out how much to emit. Because the burst is shared, one chain has to be
 * played before the next `at`.
 */
import { BillboardParticles } from '#client/effects/particles/billboard-particles';
import { BuffParticleShape } from '#client/effects/particles/buff-particle';
import { Burst } from '#client/effects/particles/burst';
import {
  burnTick,
  ccOnset,
  FREEZE,
  ICE_SHATTER,
  POISON_TICK,
  ROOT,
  slow,
  WEAKENINGS,
  type WeakenKind,
} from '#client/effects/particles/bursts/bane-bursts';
import {
  buffAcquire,
  HEALS,
  type HealBurstMode,
  haste,
  playShield,
  type ShieldBurstMode,
} from '#client/effects/particles/bursts/boon-bursts';
import {
  cleanse,
  DEATH,
  FLASH,
  IGNITE,
  LEVEL_UP,
  SMITE,
} from '#client/effects/particles/bursts/event-bursts';
import {
  type HeroActionKind,
  heroAction,
  playMorphology,
} from '#client/effects/particles/bursts/hero-bursts';
import {
  critImpact,
  ELDER_EXECUTE,
  HIT_IMPACT,
  INVULN_CLANG,
  type MinionHitOptions,
  minionHitImpact,
} from '#client/effects/particles/bursts/hit-bursts';
import { playItemActive } from '#client/effects/particles/bursts/item-bursts';
import { type MinionVfxKind, playMinionAttack } from '#client/effects/particles/bursts/minion-bursts';
import { monsterAttack } from '#client/effects/particles/bursts/monster-bursts';
import {
  fountainLaser,
  playTurretShot,
  type TurretVfxKind,
  towerCollapse,
} from '#client/effects/particles/bursts/structure-bursts';
import { ZONE_LOOKS, type ZonePhase } from '#client/effects/particles/bursts/zone-bursts';
import { streamDragonSoul } from '#client/effects/particles/dragon-soul-motes';
import { zoneStreamKey } from '#client/effects/particles/stream-keys';
import { streamAmbience } from '#client/effects/particles/unit-ambience';
import type { BuffParticleUnitState } from '#client/effects/particles/unit-particle-state';
import { clamp } from '#core/kernel/geometry';

/** From this scale on, haste and slow effects fill an area instead of surrounding a unit. */
const WIDE_SCALE = 2.2;

/**
 * The particles of one view, with a method for each event in the game that emits some. Positions are in scene
 * metres, and `y` is the height of the ground unless noted otherwise. Directions are in the plane of the map.
 */
export class BuffParticleSystem extends BillboardParticles {
  /**
   * Field initializers run after the base constructor, so the system passed in here already has
   * its base state. Don't keep the burst for later: the next event sets the same object up again.
   */
  private readonly burst = new Burst(this);

  /** Starts a burst. The recipe may also come from the caller. */
  at(x: number, y: number, z: number): Burst {
    return this.burst.at(x, y, z);
  }

  // ---------------------------------------------------------------- streams, asked for every frame

  /** Emits everything that surrounds a visible unit. Its anchor must have been set before. */
  emitUnitParticles(unit: Readonly<BuffParticleUnitState>, dtSec: number): void {
    // A unit lifted 0.5 m above ground at 1.2 m has its feet at 1.7 m. Both streams start there,
    // so the dragon soul rises with the unit too.
    const feetY = unit.groundY + unit.liftY;
    streamAmbience(this.at(unit.x, feetY, unit.z), unit, dtSec);
    this.emitDragonSoulParticles(unit, feetY, dtSec);
  }

  emitDragonSoulParticles(unit: Readonly<BuffParticleUnitState>, groundY: number, dtSec: number): void {
    streamDragonSoul(this.at(unit.x, groundY, unit.z), unit, dtSec);
  }

  emitZoneEffectParticles(
    zoneId: number,
    templateIdx: number,
    x: number,
    y: number,
    z: number,
    radiusM: number,
    phase: ZonePhase,
    dtSec = 0.016,
  ): void {
    const look = ZONE_LOOKS.get(templateIdx);
    if (!look) return;
    // Only ticks are a stream. Their rate is tracked under a key made from the zone's id, not its
    // template, so zones of the same kind don't share a count. A frame counts for at most 0.1 s:
    // after a 2 s stall, a rate of 30 per second is charged for 0.1 s instead of releasing 60
    // particles at once. For the other phases, undefined leaves the count to the recipe.
    const due =
      phase === 'tick'
        ? this.consumeRate(zoneStreamKey(zoneId), look.perSecond, Math.min(0.1, dtSec))
        : undefined;
    // The radius serves as the scale, but not below 0.8, so a zone of radius 0 still gets
    // particles with a size.
    this.at(x, y, z).scaled(Math.max(0.8, radiusM)).play(look[phase], due);
  }

  // ---------------------------------------------------------------- hits

  emitHitImpactBurst(x: number, y: number, z: number, colorHex: number): void {
    this.at(x, y, z).colored(colorHex).play(HIT_IMPACT);
  }

  emitCritImpactBurst(x: number, y: number, z: number, colorHex: number, isMagic = false): void {
    this.at(x, y, z).colored(colorHex).play(critImpact(isMagic));
  }

  emitMinionHitImpactBurst(
    x: number,
    y: number,
    z: number,
    colorHex: number,
    hit: MinionHitOptions = {},
  ): void {
    // Missing options count as false. The four flags are passed on by position and share a type,
    // so the compiler would not notice if two were swapped.
    const { isCrit = false, isMagic = false, isFromMinion = false, isHeavyMinion = false } = hit;
    this.at(x, y, z)
      .colored(colorHex)
      .play(minionHitImpact(isCrit, isMagic, isFromMinion, isHeavyMinion));
  }

  emitInvulnClangBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(INVULN_CLANG);
  }

  emitElderExecuteBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(ELDER_EXECUTE);
  }

  // ---------------------------------------------------------------- boons

  emitBuffAcquireBurst(
    x: number,
    y: number,
    z: number,
    colorHex: number,
    secondaryHex: number,
    large = false,
    shape: BuffParticleShape = BuffParticleShape.STAR,
  ): void {
    this.at(x, y, z).colored(colorHex, secondaryHex).play(buffAcquire(large, shape));
  }

  emitShieldBurst(x: number, y: number, z: number, colorHex: number, mode: ShieldBurstMode): void {
    // The colour is handed over instead of being set with `colored`, which leaves its use in each
    // mode to the helper.
    playShield(this.at(x, y, z), colorHex, mode);
  }

  emitHealBurst(x: number, y: number, z: number, mode: HealBurstMode, scale = 1, anchorUnitId = 0): void {
    // Keeps the scale between 0.6 and 1.8, so 3 becomes 1.8. An anchor id of 0 is the same as a
    // particle's default when none is given.
    this.at(x, y, z)
      .scaled(clamp(scale, 0.6, 1.8))
      .anchored(anchorUnitId)
      .play(HEALS[mode]);
  }

  emitHasteBurst(
    x: number,
    y: number,
    z: number,
    colorHex = 0x0284c7,
    secondaryHex = 0x67e8f9,
    scale = 1,
  ): void {
    // The scale is used twice: it sizes the burst and chooses the recipe. The comparison is
    // strict, so 2.2 still surrounds a unit and 2.3 fills an area.
    this.at(x, y, z)
      .colored(colorHex, secondaryHex)
      .scaled(scale)
      .play(haste(scale > WIDE_SCALE));
  }

  // ---------------------------------------------------------------- banes

  emitBurnTickBurst(x: number, y: number, z: number, trueDamage = false): void {
    this.at(x, y, z).play(burnTick(trueDamage));
  }

  emitPoisonTickBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(POISON_TICK);
  }

  emitSlowBurst(x: number, y: number, z: number, radiusScale = 1.2): void {
    // The default of 1.2 gives the variant around a unit; only a scale above 2.2 gives the wide
    // one.
    this.at(x, y, z)
      .scaled(radiusScale)
      .play(slow(radiusScale > WIDE_SCALE));
  }

  emitFreezeBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(FREEZE);
  }

  emitIceShatterBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(ICE_SHATTER);
  }

  emitRootBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(ROOT);
  }

  emitWeakenBurst(x: number, y: number, z: number, kind: WeakenKind): void {
    this.at(x, y, z).play(WEAKENINGS[kind]);
  }

  emitCcOnsetBurst(x: number, y: number, z: number, kind: string): void {
    this.at(x, y, z).play(ccOnset(kind));
  }

  // ---------------------------------------------------------------- events, spells and items

  emitLevelUpBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(LEVEL_UP);
  }

  emitDeathBurst(x: number, y: number, z: number, colorHex: number): void {
    this.at(x, y, z).colored(colorHex).play(DEATH);
  }

  emitIgniteBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(IGNITE);
  }

  emitFlashBurst(x: number, y: number, z: number, toX: number, toY: number, toZ: number): void {
    // Both points may be equal, and the particles must still get finite values.
    this.at(x, y, z).to(toX, toY, toZ).aimed(Number.EPSILON).play(FLASH);
  }

  emitCleanseBurst(x: number, y: number, z: number, grey = false): void {
    this.at(x, y, z).play(cleanse(grey));
  }

  emitSmiteBurst(x: number, y: number, z: number): void {
    this.at(x, y, z).play(SMITE);
  }

  emitItemActiveBurst(
    itemId: string,
    x: number,
    y: number,
    z: number,
    tx: number,
    ty: number,
    tz: number,
  ): void {
    // An unknown item id emits nothing. The target is only stored here, because its use depends on
    // the item: for `i_protobelt` particles fly towards it, for `i_botrk` they come back from it.
    playItemActive(this.at(x, y, z).to(tx, ty, tz), itemId);
  }

  // ---------------------------------------------------------------- heroes

  emitHeroMorphologyBurst(
    morphology: string,
    x: number,
    y: number,
    z: number,
    colorHex: number,
    secondaryHex: number,
    scale: number,
    strong: boolean,
    angle?: number,
    compact = false,
  ): void {
    // An angle of 0 is a real direction, so the heading alone can't tell whether one was given.
    // Both 0 and a missing angle set heading 0, but only the first makes `isHeaded` true. A
    // truthiness test would lose that difference.
    const burst = this.at(x, y, z)
      .colored(colorHex, secondaryHex)
      .scaled(scale)
      .headed(angle ?? 0);
    playMorphology(burst, morphology, { strong, compact, isHeaded: angle !== undefined });
  }

  /** `y` is the height of the action. */
  emitHeroActionSparks(
    kind: HeroActionKind,
    morphology: string,
    x: number,
    y: number,
    z: number,
    angle: number,
    colorHex: number,
    secondaryHex: number,
    scale = 1,
  ): void {
    // The scale goes to the burst for its sizes and also into the choice of recipe, so both must
    // get the same value.
    this.at(x, y, z)
      .colored(colorHex, secondaryHex)
      .scaled(scale)
      .headed(angle)
      .play(heroAction(kind, morphology, scale));
  }

  // ---------------------------------------------------------------- creatures and structures

  emitMonsterAttackVfx(
    code: number,
    x: number,
    y: number,
    z: number,
    toX: number,
    toY: number,
    toZ: number,
  ): void {
    // Codes without an attack of their own still get a recipe, so a new monster is not left
    // without an effect.
    this.at(x, y, z).to(toX, toY, toZ).aimed(0.25).play(monsterAttack(code));
  }

  /** `y` is the height of the shot or hit. */
  emitMinionAttackVfx(
    kind: MinionVfxKind,
    x: number,
    y: number,
    z: number,
    angle: number,
    isRed: boolean,
    minionSkinId?: string,
  ): void {
    // A heading of PI / 2 points up the map, which is -z in the scene.
    playMinionAttack(this.at(x, y, z).headed(angle), kind, isRed, minionSkinId);
  }

  /** `y` is the height of the shot, `yaw` its direction. */
  emitTurretVfx(
    kind: TurretVfxKind,
    x: number,
    y: number,
    z: number,
    yaw: number,
    isRed: boolean,
    heat = 0,
  ): void {
    // The trail flies against `yaw`. From a heat of 2 it alternates between flame and spark over
    // successive calls, so its look depends on earlier shots; at heat 0 it stays a spark.
    playTurretShot(this.at(x, y, z).headed(yaw), kind, isRed, heat);
  }

  emitTowerCollapseBurst(
    x: number,
    y: number,
    z: number,
    isRed: boolean,
    large: boolean,
    low: boolean,
  ): void {
    this.at(x, y, z).play(towerCollapse(isRed, large, low));
  }

  /** Emits particles between the two ends of the beam. */
  emitFountainLaserParticles(
    x: number,
    y: number,
    z: number,
    toX: number,
    toY: number,
    toZ: number,
    isBlue: boolean,
  ): void {
    // Positions along the beam run from 0 at the first point to 1 at the second. Ends that
    // coincide must still give finite values.
    this.at(x, y, z).to(toX, toY, toZ).aimed(0.5, 'straight').play(fountainLaser(isBlue));
  }
}
