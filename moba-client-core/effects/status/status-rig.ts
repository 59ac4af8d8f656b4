/*
 * Turns a unit's status state into visible parts under one parent object. The constructor only
 * registers builders in slots, and a part is built when `sync` first shows it. Each frame, `sync`
 * goes through ice, harms, shields, blessings and channels, decides for each slot whether it is
 * visible, and updates those that are. Stasis, ice and invulnerability take precedence over weaker
 * effects here, so callers can pass the plain state. The rig owns its parts and any geometry it
 * had to create itself, and `dispose` frees both.
 */
import { type BufferGeometry, type Object3D, PlaneGeometry } from 'three';
import { createBurnBodyRig } from '#client/effects/status/burn-body';
import { createChannelColumn, createChannelRing } from '#client/effects/status/channel-parts';
import { createExhaustBodyRig } from '#client/effects/status/exhaust-body';
import { createGoldenStasisAuraRig } from '#client/effects/status/golden-stasis';
import { createFreezeIceRig } from '#client/effects/status/ice-prison';
import {
  createOrbitingBuffsRig,
  type OrbitingBuffFlags,
  showsAnyBuff,
} from '#client/effects/status/orbiting-buffs';
import { createOverheadCcRig } from '#client/effects/status/overhead-icons';
import { type Part, PartSlot } from '#client/effects/status/part-rig';
import { createPoisonBodyRig } from '#client/effects/status/poison-body';
import { createRootSnareRig } from '#client/effects/status/root-snare';
import {
  createDome,
  createShieldBubble,
  createShieldOrbit,
  DOMES,
} from '#client/effects/status/shield-parts';
import { createSlowFrostRig } from '#client/effects/status/slow-frost';
import type { StatusVfxState } from '#client/effects/status/status-state';
import { createSunfireAuraRig } from '#client/effects/status/sunfire-aura';
import { createIcosphereGeometry } from '#client/effects/toolkit/body-geometries';
import type { ScenePoint } from '#client/platform/scene-coordinates';

export interface StatusVfxRigOptions {
  radiusM?: number;
  /** A sphere of radius 1 and a square for the channel's ring, which stay their giver's. */
  sharedDomeGeo?: BufferGeometry;
  sharedChannelQuadGeo?: BufferGeometry;
  /**
   * Counts only together with `sharedChannelQuadGeo`, since the rig's own square stands upright.
   */
  channelQuadAlreadyHorizontal?: boolean;
  enableShieldOrbitRibbons?: boolean;
  enableChannelColumn?: boolean;
  /** Height of the icons for crowd control and of the badge for unstoppable units. */
  overheadCcY?: number;
}

type State = Readonly<StatusVfxState>;

const { max } = Math;
/**
 * Duration in seconds of the ice's growth, including the settling.
 */
const FREEZE_POP_SEC = 0.14;

/** Reused for all units: `syncBlessings` writes every field before it is read. */
const FLAGS = {} as OrbitingBuffFlags;

/**
 * The effects of one unit for shields, crowd control, harmful effects, buffs and channels. Each part is
 * created when it is first needed and only hidden after that. `parent` must follow the unit's position and
 * rotation.
 */
export class StatusVfxRig {
  readonly radiusM: number;
  /**
   * Every slot in order of creation. `hideAll` and `dispose` reach the parts only through this
   * list, so slots have to be made with `slot`.
   */
  private readonly slots: PartSlot<Part>[] = [];
  /**
   * Stays null while no dome has been needed or if the options bring a sphere. The three kinds of
   * dome share it.
   */
  private ownDomeGeo: BufferGeometry | null = null;
  private ownChannelQuadGeo: BufferGeometry | null = null;
  /**
   * The value of the last `sync`, needed to notice the moment when freezing starts.
   */
  private wasFrozen = false;
  /**
   * Seconds left of the ice's growth, from `FREEZE_POP_SEC` down to 0.
   */
  private freezePopTimer = 0;

  private readonly shieldBubble;
  private readonly shieldOrbit;
  private readonly invulnDome;
  private readonly spellShieldOrb;
  private readonly stasisAuraRig;
  private readonly iceClusterRig;
  private readonly slowFrostRig;
  private readonly rootSnareRig;
  private readonly overheadCcRig;
  private readonly burnBodyRig;
  private readonly poisonBodyRig;
  private readonly exhaustBodyRig;
  private readonly sunfireAuraRig;
  private readonly orbitingBuffsRig;
  private readonly channelRing;
  private readonly channelColumn;

  constructor(
    readonly parent: Object3D,
    private readonly options: StatusVfxRigOptions = {},
  ) {
    // The lower limit keeps effects visible on tiny units. Most sizes below have a limit of their
    // own too: the ice has 1.12 * 0.72, about 0.81, at the default radius, but never less than
    // 0.68.
    const r = max(0.35, options.radiusM ?? 0.72);
    this.radiusM = r;
    // The sphere is requested inside the builder, so a unit that never has a dome never creates
    // one.
    this.shieldBubble = this.slot(() => createShieldBubble(this.domeGeo(), r));
    this.shieldOrbit = this.slot(() => createShieldOrbit(r));
    this.invulnDome = this.slot(() => createDome(DOMES.invulnerable, this.domeGeo(), r));
    this.spellShieldOrb = this.slot(() => createDome(DOMES.spell, this.domeGeo(), r));
    this.stasisAuraRig = this.slot(createGoldenStasisAuraRig);
    this.iceClusterRig = this.slot(() => {
      const ice = createFreezeIceRig(max(0.68, 1.12 * r));
      ice.group.name = 'ice_prison';
      return ice;
    });
    this.slowFrostRig = this.slot(() => createSlowFrostRig(max(0.62, 1.05 * r)));
    this.rootSnareRig = this.slot(() => createRootSnareRig(max(0.68, 1.08 * r)));
    this.overheadCcRig = this.slot(() => {
      const icons = createOverheadCcRig();
      // Without an option, the icons keep the height that their own rig chose.
      icons.group.position.y = options.overheadCcY ?? icons.group.position.y;
      return icons;
    });
    this.burnBodyRig = this.slot(() => createBurnBodyRig(max(0.22, 0.34 * r)));
    this.poisonBodyRig = this.slot(() => createPoisonBodyRig(max(0.38, 0.58 * r)));
    this.exhaustBodyRig = this.slot(() => createExhaustBodyRig(max(0.42, 0.62 * r)));
    this.sunfireAuraRig = this.slot(() => createSunfireAuraRig(max(0.86, 1.28 * r)));
    this.orbitingBuffsRig = this.slot(() => createOrbitingBuffsRig(options.overheadCcY));
    this.channelRing = this.slot(() =>
      createChannelRing({
        quad: this.channelQuadGeo(),
        isFlat: Boolean(options.sharedChannelQuadGeo && options.channelQuadAlreadyHorizontal),
        radiusM: r,
        hasColumn: options.enableChannelColumn ?? false,
      }),
    );
    this.channelColumn = this.slot(createChannelColumn);
  }

  /** Called every frame. Allocates only when a unit gets a status for the first time. */
  sync(
    state: State,
    timeSec: number,
    dtSec: number,
    worldPos: Readonly<ScenePoint> = this.parent.position,
    facingYaw = 0,
  ): void {
    this.syncIce(state.isFrozen, timeSec, dtSec);
    this.syncHarms(state, timeSec);
    this.syncShields(state, timeSec, dtSec);
    // The position defaults to that of the parent in its own parent's space. If the parent sits
    // inside a moved or rotated object, the caller has to pass the world position.
    this.syncBlessings(state, timeSec, worldPos, facingYaw);
    const isChannelling = state.channelMode !== 'none';
    // `show` gives the part only while it is visible, so hidden parts cost no update.
    this.channelRing.show(isChannelling)?.sync(state, timeSec, dtSec);
    this.channelColumn
      .show(isChannelling && this.options.enableChannelColumn === true)
      ?.sync(state, timeSec, dtSec);
  }

  /**
   * For units that leave the view but may return. The parts stay built, and a unit that is still
   * frozen then sees its ice grow again, because the memory of the last frame is cleared.
   */
  hideAll(): void {
    for (const slot of this.slots) slot.hide();
    this.overheadCcRig.part?.setKind('none');
    this.wasFrozen = false;
    this.freezePopTimer = 0;
  }

  /**
   * Ends the rig's life: the fields keep pointing to freed geometries, so it must not be synced
   * afterwards. Shared geometries are left alone, because only the own ones are stored in these
   * fields.
   */
  dispose(): void {
    for (const slot of this.slots) slot.dispose();
    this.ownDomeGeo?.dispose();
    this.ownChannelQuadGeo?.dispose();
  }

  /**
   * Undefined until the unit first had such a shield. After that it also returns the object while
   * it is hidden, so its presence doesn't mean that a shield is active. The getters below behave
   * alike.
   */
  getShieldBubble(): Object3D | undefined {
    return this.shieldBubble.part?.group;
  }

  getInvulnDome(): Object3D | undefined {
    return this.invulnDome.part?.group;
  }

  getSpellShieldOrb(): Object3D | undefined {
    return this.spellShieldOrb.part?.group;
  }

  getIceShell(): Object3D | undefined {
    return this.iceClusterRig.part?.group;
  }

  /** The ice grows slightly beyond its size and then settles. */
  private syncIce(isFrozen: boolean, timeSec: number, dtSec: number): void {
    // Only the change to frozen starts the timer. Otherwise it would restart each frame and the
    // ice would never settle.
    if (isFrozen && !this.wasFrozen) this.freezePopTimer = FREEZE_POP_SEC;
    this.wasFrozen = isFrozen;
    const ice = this.iceClusterRig.show(isFrozen);
    if (!ice) return;
    this.freezePopTimer = max(0, this.freezePopTimer - dtSec);
    const popped = 1 - this.freezePopTimer / FREEZE_POP_SEC;
    // Grows from 0.58 to 1.06 in the first 70 percent, then shrinks to 1. After 0.07 seconds
    // `popped` is 0.5 and the scale about 0.92, after 0.112 seconds it is 0.8 and the scale 1.04.
    // Both formulas give 1.06 at 0.7, so there is no jump.
    ice.group.scale.setScalar(popped < 0.7 ? 0.58 + (0.48 * popped) / 0.7 : 1 + 0.2 * (1 - popped));
    ice.update(timeSec);
  }

  /** Units in stasis are immune, and for frozen ones other effects are hidden. */
  private syncHarms(state: State, timeSec: number): void {
    const isExposed = !state.isStasis;
    // Slows, roots and icons need a unit that is neither in stasis nor frozen. Burning, poison and
    // exhaustion use `isExposed` and remain visible on ice.
    const isLoose = isExposed && !state.isFrozen;
    this.stasisAuraRig.show(state.isStasis)?.update(timeSec);
    this.slowFrostRig.show(isLoose && state.isSlowed)?.update(timeSec);
    this.rootSnareRig.show(isLoose && state.isRooted)?.update(timeSec);
    this.burnBodyRig.show(isExposed && state.isBurning)?.update(timeSec);
    this.poisonBodyRig.show(isExposed && state.isPoisoned)?.update(timeSec);
    this.exhaustBodyRig.show(isExposed && state.isExhausted)?.update(timeSec);
    const kind = isLoose ? state.overheadCcKind : 'none';
    const icons = this.overheadCcRig.show(kind !== 'none');
    // Goes through `part` and not through `icons`, so that a hidden rig also learns that the kind
    // is now 'none'. It has to follow `show`, which builds the rig: before that, a first stun
    // would have no part to receive its kind.
    this.overheadCcRig.part?.setKind(kind);
    icons?.update(timeSec);
  }

  /** Of stasis, invulnerability and a shield, only the strongest is shown. */
  private syncShields(state: State, timeSec: number, dtSec: number): void {
    const isShielded = state.shieldType !== 'none' && !state.isInvulnerable && !state.isStasis;
    this.invulnDome.show(state.isInvulnerable && !state.isStasis)?.update(timeSec, dtSec);
    // Independent of the others: a spell shield is shown even during stasis or invulnerability.
    this.spellShieldOrb.show(state.hasSpellShield)?.update(timeSec, dtSec);
    this.shieldBubble.show(isShielded)?.sync(state, timeSec, dtSec);
    this.shieldOrbit
      .show(isShielded && this.options.enableShieldOrbitRibbons === true)
      ?.sync(state, timeSec, dtSec);
  }

  private syncBlessings(state: State, timeSec: number, worldPos: Readonly<ScenePoint>, yaw: number): void {
    // The object is shared between units, so its values hold only until the next unit is synced. A
    // new field must be written here on every call, or it would keep the value of another unit.
    FLAGS.red = state.hasRedBuff;
    FLAGS.blue = state.hasBlueBuff;
    FLAGS.baron = state.hasBaronBuff;
    FLAGS.elder = state.hasElderBuff;
    FLAGS.soul = state.dragonSoul;
    FLAGS.souls = state.dragonSouls;
    FLAGS.unstoppable = state.hasUnstoppable;
    FLAGS.revive = state.hasReviveBuff;
    FLAGS.hasteMoving = state.hasteMoving;
    this.orbitingBuffsRig.show(showsAnyBuff(FLAGS))?.sync(FLAGS, timeSec, worldPos, yaw);
    const sunfire = this.sunfireAuraRig.show(state.hasSunfire);
    // Set each frame, since the scale can change while the aura is visible. The glow and the
    // flames' positions follow it.
    sunfire?.group.scale.setScalar(state.sunfireScale ?? 1);
    sunfire?.update(timeSec);
  }

  /**
   * Registers a part without building it. The type parameter keeps each part's own methods, such
   * as `setKind`, available to callers.
   */
  private slot<Built extends Part>(build: () => Built): PartSlot<Built> {
    const slot = new PartSlot(this.parent, build);
    this.slots.push(slot);
    return slot;
  }

  private domeGeo(): BufferGeometry {
    if (this.options.sharedDomeGeo) return this.options.sharedDomeGeo;
    // Created once, with a radius of 1, because the domes bring their size as a scale.
    this.ownDomeGeo ??= createIcosphereGeometry(1, 3);
    return this.ownDomeGeo;
  }

  private channelQuadGeo(): BufferGeometry {
    if (this.options.sharedChannelQuadGeo) return this.options.sharedChannelQuadGeo;
    // A plane in three.js faces along z, so it still has to be laid flat. That is why `isFlat` is
    // false for it.
    this.ownChannelQuadGeo ??= new PlaneGeometry(2.65, 2.65);
    return this.ownChannelQuadGeo;
  }
}
