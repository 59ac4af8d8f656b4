/*
 * Draws unit conditions and ambient sparks as marks in two layers that all units share: flat
 * lights and round shells. In a frame, beginFrame opens both layers and stores the time that
 * drives the motion, rigs and ambiences then add their marks, and endFrame closes the layers. Each
 * helper fills in its layer's mark and calls add before the mark is filled again, so those two
 * steps must stay paired. Nothing is kept per unit: a sign that is not added again in a frame is
 * gone.
 */
import { type Object3D, PlaneGeometry, SphereGeometry } from 'three';
import { nothing } from '#client/game-client/ports/nothing';
import { type Mark, MarkLayer } from '#client/render/mark-layer';
import {
  LIGHT,
  LIGHT_FRAGMENT,
  LIGHT_VERTEX,
  SHELL,
  SHELL_FRAGMENT,
  SHELL_VERTEX,
} from '#client/stand-ins/status-shaders';
import {
  NO_UNIT_EXTRAS,
  type StatusBearer,
  type StatusVfxRig,
  type StatusVisuals,
  type UnitAmbience,
  type UnitExtras,
} from '#client/units/unit-extras';
import { isSummonOf } from '#client/units/unit-scale';
import type { CrownKind, StatusVfxState } from '#client/units/unit-status';
import { SummonTemplate } from '#shared/wire/template-visuals';

export const SIMPLE_UNIT_EXTRAS: UnitExtras = {
  ...NO_UNIT_EXTRAS,
  createStatusVisuals: (root) => new SimpleStatus(root),
};

/** Sparks that circle round a unit and climb. Metres; `from` and `to` are shares of the unit's height. */
interface Sparks {
  count: number;
  color: number;
  reach: number;
  size: number;
  /**
   * 0 is at the unit's feet and 1 at its full height, so 1.1 ends a little above it.
   */
  from: number;
  to: number;
  /** Radians, and climbs, per second. */
  spin: number;
  climb: number;
}

const GOLD = 0xffd76a;
const ICE = 0x7fe3ff;
const FIRE = 0xff5a14;

/**
 * At 0.16 climbs per second, one spark takes 6.25 seconds from bottom to top.
 */
const CLIMB = { from: 0.1, to: 1.1, spin: 0.9, climb: 0.16 };
const HALO: Sparks = { ...CLIMB, count: 5, color: GOLD, reach: 0.5, size: 0.16 };
const CRYSTAL: Sparks = { ...HALO, color: 0x5df2f5 };
const BLUE_NEXUS: Sparks = { ...CLIMB, count: 14, color: 0x4ef2f0, reach: 1.9, size: 0.3, to: 0.8 };
const RED_NEXUS: Sparks = { ...BLUE_NEXUS, color: 0xff7828 };
const CHANNEL: Sparks = { ...HALO, count: 10, color: 0xbfe3ff, reach: 0.9, spin: 2.4, climb: 0.55 };
const FLAMES: Sparks = { ...HALO, count: 7, color: FIRE, reach: 0.42, size: 0.26, from: 0.3, climb: 1.3 };
const POISON: Sparks = { ...FLAMES, color: 0x8ce826, climb: 0.6 };
const BLESSING = { count: 4, reach: 0.75, size: 0.17, from: 0.2, to: 0.4, spin: 2.6, climb: 0.3 };
const RED_BLESSING: Sparks = { ...BLESSING, color: 0xff3a1c };
/**
 * The negative spin makes these circle against the red ones, so a unit with both buffs shows two
 * opposing rings.
 */
const BLUE_BLESSING: Sparks = { ...BLESSING, color: 0x2c7dff, spin: -2.6 };
/**
 * This band starts at 0.45 of the height, above the 0.4 where the red and blue sparks end, so the
 * rings do not mix.
 */
const BARON_BLESSING: Sparks = { ...BLESSING, color: 0xa855f7, from: 0.45, to: 0.65 };
const ELDER_BLESSING: Sparks = { ...BARON_BLESSING, color: 0xdffcff, spin: -2.6 };

/**
 * The 'none' entries only complete the lookup; show tests for 'none' before it reads a colour,
 * here and for channels.
 */
const SHIELD_COLORS = { none: 0, universal: 0xbfe3ff, physical: 0xffb46e, magic: 0xc79bff };
const CHANNEL_COLORS = { none: 0, recall: 0x2c8dff, recall_empowered: 0xc060ff, teleport: 0xa070ff };
/**
 * A kind without an entry gets plain motes in its crown.
 */
const CROWN_SIGNS: Partial<Record<CrownKind, number>> = {
  stun: LIGHT.star,
  sleep: LIGHT.sleep,
  charm: LIGHT.heart,
};
const SIGNS_IN_CROWN = 4;
/** What burns or freezes round its owner. */
const AURA = { radiusM: 1.5, alpha: 0.55 };
const GROUND_M = 0.08;
/** No two sparks of one unit come near each other. */
const GOLDEN_ANGLE = 2.4;

/** Plain signs of the units' conditions. All are drawn anew each frame, in two draws, and allocate nothing. */
class SimpleStatus implements StatusVisuals {
  /**
   * The plane reaches from -1 to 1, so a mark's size is half its width. It is two-sided because
   * the vertex shader maps the plane's y to scene z for ground drawings, which turns the front
   * face downwards.
   */
  private readonly lights = new MarkLayer({
    name: 'UnitLights',
    geometry: new PlaneGeometry(2, 2),
    vertexShader: LIGHT_VERTEX,
    fragmentShader: LIGHT_FRAGMENT,
    renderOrder: 34,
    isTwoSided: true,
  });
  private readonly shells = new MarkLayer({
    name: 'UnitShells',
    geometry: new SphereGeometry(1, 20, 14),
    vertexShader: SHELL_VERTEX,
    fragmentShader: SHELL_FRAGMENT,
    renderOrder: 30,
  });
  private timeSec = 0;

  constructor(root: Object3D) {
    root.add(this.lights.mesh, this.shells.mesh);
  }

  beginFrame(timeSec: number): void {
    this.timeSec = timeSec;
    this.lights.begin(timeSec);
    this.shells.begin(timeSec);
  }

  /**
   * Syncing draws at once and leaves nothing behind, so there is nothing to hide or dispose of for
   * a single unit.
   */
  createRig(unit: StatusBearer): StatusVfxRig {
    return { sync: (status) => this.show(unit, status), hideAll: nothing, dispose: nothing };
  }

  /**
   * The sparks are chosen once, from the state at creation; later changes of that state do not
   * alter them. A nexus of any team but red gets the blue set.
   */
  createAmbience(unit: StatusBearer): UnitAmbience | null {
    const { kind, team } = unit.lastState;
    let sparks = isSummonOf(SummonTemplate.SpiritCrystal, unit.lastState) ? CRYSTAL : null;
    if (kind === 'flag') sparks = HALO;
    if (kind === 'nexus') sparks = team === 'red' ? RED_NEXUS : BLUE_NEXUS;
    return sparks && { update: () => this.sparkle(unit, sparks), dispose: nothing };
  }

  endFrame(): void {
    this.lights.end();
    this.shells.end();
  }

  dispose(): void {
    this.lights.dispose();
    this.shells.dispose();
  }

  private show(unit: StatusBearer, status: Readonly<StatusVfxState>): void {
    // Stasis replaces every other sign of the unit.
    if (status.isStasis) {
      this.shell(unit, GOLD, 0.9);
      return;
    }
    // Half a shield that was just hit (ratio 0.5, flash 1) gives 0.25 + 0.175 + 0.2 = 0.625.
    const shield = 0.25 + 0.35 * status.shieldRatio + 0.2 * status.shieldHitFlash;
    if (status.shieldType !== 'none') this.shell(unit, SHIELD_COLORS[status.shieldType], shield);
    if (status.isInvulnerable) this.shell(unit, GOLD, 0.6);
    if (status.hasSpellShield) this.shell(unit, 0x8fe9ff, 0.5);
    // Only the strongest of the three shows: ice hides the thorns, and thorns hide the swirl.
    if (status.isFrozen) this.shell(unit, ICE, 1);
    else if (status.isRooted) this.lay(unit, LIGHT.thorns, 0x9a7bff);
    else if (status.isSlowed) this.lay(unit, LIGHT.swirl, 0x66b8ff);
    if (status.overheadCcKind !== 'none') this.crown(unit, status);

    if (status.isBurning) this.sparkle(unit, FLAMES);
    if (status.isPoisoned) this.sparkle(unit, POISON);
    if (status.hasRedBuff) this.sparkle(unit, RED_BLESSING);
    if (status.hasBlueBuff) this.sparkle(unit, BLUE_BLESSING);
    if (status.hasBaronBuff) this.sparkle(unit, BARON_BLESSING);
    if (status.hasBaronMinionAura) this.lay(unit, LIGHT.swirl, BARON_BLESSING.color);
    if (status.hasElderBuff) this.sparkle(unit, ELDER_BLESSING);
    if (status.hasReviveBuff) this.sparkle(unit, HALO);
    if (status.hasSunfire || status.hasBami) this.aura(unit, FIRE);
    else if (status.hasFrostAura) this.aura(unit, ICE);

    // A channel takes precedence over the glow of a return, so a unit never has two pillars. The
    // beam's strength grows from 0.35 to 0.95 with progress.
    if (status.channelMode !== 'none') {
      const { channelMode, channelProgress } = status;
      this.pillar(unit, CHANNEL_COLORS[channelMode], channelProgress, 0.35 + 0.6 * channelProgress);
      this.sparkle(unit, CHANNEL);
    } else if (status.returnGlow > 0) this.pillar(unit, 0xffe9a8, 1, 1.2 * status.returnGlow);
  }

  private sparkle(unit: StatusBearer, { count, color, reach, size, from, to, spin, climb }: Sparks): void {
    for (let k = 0; k < count; k += 1) {
      // The share k / count spaces the sparks evenly along the climb, and the remainder sends each
      // back to the start. For HALO at 10 seconds, spark 1 has 1.6 + 0.2 = 1.8, so it is at 0.8 of
      // its way and at 0.9 of the unit's height.
      const way = (climb * this.timeSec + k / count) % 1;
      const angle = spin * this.timeSec + k * GOLDEN_ANGLE;
      const mark = this.markAt(unit, LIGHT.mote, color);
      mark.x += reach * Math.cos(angle);
      mark.z += reach * Math.sin(angle);
      mark.y += unit.heightM * (from + (to - from) * way);
      mark.size = size;
      // Alpha is 0 at both ends of the way, which hides the jump from top to bottom. It is full
      // between one sixth and five sixths.
      mark.alpha *= Math.min(1, 2 * Math.sin(Math.PI * way));
      this.lights.add();
    }
  }

  /** Round the head and not over it, where the health bar is. */
  private crown(unit: StatusBearer, status: Readonly<StatusVfxState>): void {
    const sign = CROWN_SIGNS[status.overheadCcKind] ?? LIGHT.mote;
    for (let k = 0; k < SIGNS_IN_CROWN; k += 1) {
      // The four signs stay a quarter turn apart. For a unit 2 m high they circle at a radius of
      // 0.5 m and a height of 1.9 m.
      const angle = 3.4 * this.timeSec + (2 * Math.PI * k) / SIGNS_IN_CROWN;
      const mark = this.markAt(unit, sign, status.particleCcCrownColorHex);
      mark.x += 0.25 * unit.heightM * Math.cos(angle);
      mark.z += 0.25 * unit.heightM * Math.sin(angle);
      mark.y += 0.95 * unit.heightM;
      mark.size = 0.13 + 0.02 * unit.heightM;
      this.lights.add();
    }
  }

  /** A beam that grows out of a closing circle. */
  private pillar(unit: StatusBearer, color: number, progress: number, strength: number): void {
    // The beam has to be added before markUnder is called, because both drawings are written into
    // the same mark.
    const beam = this.markAt(unit, LIGHT.beam, color);
    beam.size = 1.05;
    // The beam grows from 2.6 m to 5 m, while the circle below shrinks from 1.75 to 1.45 and its
    // ring closes with c.
    beam.a = 2.6 + 2.4 * progress;
    beam.alpha *= strength;
    this.lights.add();
    const circle = this.markUnder(unit, LIGHT.circle, color);
    circle.size = 1.75 - 0.3 * progress;
    circle.c = progress;
    circle.alpha *= Math.min(1, 2 * strength);
    this.lights.add();
  }

  private aura(unit: StatusBearer, color: number): void {
    const mark = this.markUnder(unit, LIGHT.swirl, color);
    mark.size = AURA.radiusM;
    mark.alpha *= AURA.alpha;
    this.lights.add();
  }

  private lay(unit: StatusBearer, sign: number, color: number): void {
    // Scales with the unit, whereas an aura has a fixed radius.
    this.markUnder(unit, sign, color).size = 0.5 * unit.heightM + 0.1;
    this.lights.add();
  }

  private shell({ root, heightM, visionAlpha }: StatusBearer, color: number, alpha: number): void {
    const { mark } = this.shells;
    mark.x = root.position.x;
    // For a height of 2 m the centre is at 1.04 and the radius 1.24, so the shell reaches from
    // just below the feet to above the head.
    mark.y = root.position.y + 0.52 * heightM;
    mark.z = root.position.z;
    mark.size = 0.62 * heightM;
    // The colour decides the surface: any shell drawn in ICE gets facets.
    mark.kind = color === ICE ? SHELL.ice : SHELL.smooth;
    mark.color = color;
    mark.alpha = alpha * visionAlpha;
    this.shells.add();
  }

  /** The lights' own mark, at the unit's feet. */
  private markAt({ root, visionAlpha }: StatusBearer, sign: number, color: number): Mark {
    // Leaves size, a, b and c unset. Callers must set the size, and those of the values that their
    // drawing reads.
    const { mark } = this.lights;
    mark.x = root.position.x;
    mark.y = root.position.y;
    mark.z = root.position.z;
    mark.kind = sign;
    mark.color = color;
    mark.alpha = visionAlpha;
    return mark;
  }

  private markUnder(unit: StatusBearer, sign: number, color: number): Mark {
    const mark = this.markAt(unit, sign, color);
    // Uses the ground's height instead of the root's, so the mark stays on the ground when the two
    // differ. The slopes let the shader tilt it.
    mark.y = unit.groundY + GROUND_M;
    mark.a = unit.slopeX;
    mark.b = unit.slopeZ;
    return mark;
  }
}
