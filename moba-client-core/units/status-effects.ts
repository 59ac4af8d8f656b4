import { Group, type Object3D, PlaneGeometry, Vector3 } from 'three';
import { PartSlot } from '#client/effects/status/part-rig';
import { createStatusKeeper } from '#client/effects/status/status-keeper';
import { StatusVfxRig, type StatusVfxRigOptions } from '#client/effects/status/status-rig';
import type { StatusVfxState } from '#client/effects/status/status-state';
import { createTrueSightVisionRig } from '#client/effects/status/true-sight-eye';
import { createIcosphereGeometry } from '#client/effects/toolkit/body-geometries';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { clamp } from '#core/kernel/geometry';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** Status effects are built for a body of this height and scaled to each unit. */
const FITTED_HEIGHT_M = 1.6;
const FIT = { least: 0.6, most: 2.2 };
/** In the effect's own metres, before scaling. */
const RADIUS_M = 0.66;
/** Around the head and not above it, where the health bar is. The eye floats above the bar and its tags. */
const ICONS_Y = 1.5;
const EYE_Y = 3.6;

const PLACE = new Vector3();

/**
 * Shared by all status effects of a view: their geometries, and the object that keeps their shaders compiled.
 */
export class StatusEffects {
  private readonly options = {
    sharedDomeGeo: createIcosphereGeometry(1, 5),
    sharedChannelQuadGeo: new PlaneGeometry(2, 2).rotateX(-Math.PI / 2),
    channelQuadAlreadyHorizontal: true,
    radiusM: RADIUS_M,
    overheadCcY: ICONS_Y,
  };
  private readonly keeper = createStatusKeeper({ ...this.options, enableChannelColumn: true });

  constructor(root: Object3D) {
    root.add(this.keeper.group);
  }

  /**
   * Only the viewer's own hero gets ribbons around the shield. On every unit they would make a fight too
   * bright.
   */
  create(record: UnitVisualRecord, isOwnHero: boolean): UnitStatusEffects {
    const enableChannelColumn = record.kind === 'hero';
    return new UnitStatusEffects(record, {
      ...this.options,
      enableChannelColumn,
      enableShieldOrbitRibbons: isOwnHero,
    });
  }

  dispose(): void {
    this.keeper.dispose();
    this.options.sharedDomeGeo.dispose();
    this.options.sharedChannelQuadGeo.dispose();
  }
}

/** The status effects of one unit, and the eye above it while it is revealed, scaled to its body. */
export class UnitStatusEffects {
  private readonly rig: StatusVfxRig;
  private readonly anchor = new Group();
  private readonly eye = new PartSlot(this.anchor, () => createTrueSightVisionRig());

  constructor(
    private readonly record: UnitVisualRecord,
    options: StatusVfxRigOptions,
  ) {
    this.anchor.name = 'status';
    this.rig = new StatusVfxRig(this.anchor, options);
    record.root.add(this.anchor);
  }

  sync(status: Readonly<StatusVfxState>, timeSec: number, dtSec: number): void {
    const { root, heightM, currentYaw, lastState, procPhase } = this.record;
    const fit = clamp(heightM / FITTED_HEIGHT_M, FIT.least, FIT.most);
    this.anchor.scale.setScalar(fit);
    // The haste trail records the path in the unscaled metres of the effect.
    PLACE.copy(root.position).divideScalar(fit);
    this.rig.sync(status, timeSec + procPhase, dtSec, PLACE, currentYaw);
    const eye = this.eye.show((lastState.ccFlags & WireCcFlags.REVEALED) !== 0);
    eye?.group.position.setY(EYE_Y);
    eye?.update(dtSec);
  }

  hideAll(): void {
    this.rig.hideAll();
    this.eye.hide();
  }

  dispose(): void {
    this.rig.dispose();
    this.eye.dispose();
  }
}
