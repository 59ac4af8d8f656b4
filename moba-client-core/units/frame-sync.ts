import type { Camera } from 'three';
import type { ScenePoint } from '#client/platform/scene-coordinates';
import type { UnitMarks } from '#client/units/marks/unit-marks';
import { ensureTurretRuinModel } from '#client/units/models/structure-ruins';
import {
  asDead,
  collapseOnce,
  createUnitRecord,
  disposeUnitRecord,
  refreshSkin,
  type UnitHousehold,
} from '#client/units/record-life';
import { resetPostureOnRespawn, updateUnitRecord } from '#client/units/record-update';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { UnitKind } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** A transient unit stays this long after it was last reported. */
const UNSEEN_PRUNE_SEC = 2;
const NEW_SOLDIERS_PER_FRAME = 5;
const TRANSIENT: ReadonlySet<UnitKind> = new Set(['minion', 'ward', 'summon', 'flag', 'monster']);
/** A tower this badly hurt may fall soon: its ruin is made ready. */
const RUIN_SOON = 0.4;

/** Brings all figures in line with the units of one frame. Allocates only for units that are new. */
export class FrameSync {
  private readonly seenIds = new Set<number>();
  private readonly pruned: number[] = [];
  private newSoldiers = 0;

  constructor(
    private readonly household: UnitHousehold,
    private readonly marks: UnitMarks,
  ) {}

  run(
    units: readonly InterpolatedUnit[],
    dtSec: number,
    listener: ScenePoint | undefined,
    camera: Camera | undefined,
  ): void {
    const { seenIds, marks, household } = this;
    const { stage, buffParticles } = household;
    stage.beginFrame(dtSec, camera);
    buffParticles.beginFrame();
    seenIds.clear();
    this.newSoldiers = 0;
    for (let k = 0; k < units.length; k += 1) this.takeReport(units[k]!, dtSec);
    stage.focus = listener ?? stage.records.get(stage.localHeroId)?.root.position ?? null;
    marks.begin();
    this.pruned.length = 0;
    for (const record of stage.records.values()) {
      if (!seenIds.has(record.id)) this.missUnit(record, dtSec);
      updateUnitRecord(stage, record, dtSec);
      marks.show(record);
      const { visible, position } = record.root;
      if (visible) buffParticles.setUnitAnchor(record.id, position.x, position.y, position.z);
    }
    marks.end();
    for (const id of this.pruned) this.prune(id);
    buffParticles.update(dtSec);
  }

  private takeReport(reported: InterpolatedUnit, dtSec: number): void {
    const { household, seenIds } = this;
    const { stage, skins } = household;
    seenIds.add(reported.id);
    let record = stage.records.get(reported.id);
    if (!record) {
      // Waves come at once; a frame later here and there nobody sees.
      if (reported.kind === 'minion' && dtSec > 0 && ++this.newSoldiers > NEW_SOLDIERS_PER_FRAME) return;
      record = createUnitRecord(household, reported);
    }
    const { wasAlive } = record;
    let state = reported;
    if (record.deadLatchTimer > 0) {
      record.deadLatchTimer = Math.max(0, record.deadLatchTimer - dtSec);
      if (record.deadLatchTimer > 0 && state.alive && !hasComeBack(state)) state = asDead(state);
    }
    record.lastState = state;
    record.wasAlive = state.alive;
    if (record.kind === 'hero') {
      skins.note(state);
      if (skins.ofHero(state.id, state.skinId) !== record.appliedSkinId) refreshSkin(household, record);
    } else if (record.kind === 'minion' && record.appliedSkinId !== skins.localMinionSkinId) {
      refreshSkin(household, record);
    }
    record.targetVisible = state.visible;
    record.unseenSec = 0;
    if (!state.alive) {
      if (record.isStructure && wasAlive) collapseOnce(stage, record);
      else if (wasAlive) record.deathHoldTimer = Math.max(DEATH_HOLD_SEC, record.deathHoldTimer);
      return;
    }
    record.deathHoldTimer = 0;
    if (!wasAlive) resetPostureOnRespawn(record);
    else if (record.kind === 'turret' && !record.turretRuinModel && state.hp <= RUIN_SOON * state.maxHp) {
      ensureTurretRuinModel(stage, record);
    }
  }

  /** The dead lie a while after the match has forgotten them; all others are out of sight. */
  private missUnit(record: UnitVisualRecord, dtSec: number): void {
    if (record.deathHoldTimer > 0) {
      record.deathHoldTimer = Math.max(0, record.deathHoldTimer - dtSec);
      record.targetVisible = true;
      return;
    }
    record.targetVisible = false;
    record.unseenSec += dtSec;
    const isGone = record.visionAlpha <= 0.005 && record.unseenSec >= UNSEEN_PRUNE_SEC;
    if (isGone && TRANSIENT.has(record.kind)) this.pruned.push(record.id);
  }

  private prune(id: number): void {
    const { stage, pool, buffParticles } = this.household;
    const record = stage.records.get(id);
    if (!record) return;
    stage.records.delete(id);
    buffParticles.removeUnitAnchor(id);
    if (!pool.release(record)) disposeUnitRecord(record);
  }
}

const DEATH_HOLD_SEC = 1.3;

/** An inhibitor that stands again is no late report of the old one. */
function hasComeBack({ kind, hp, maxHp }: InterpolatedUnit): boolean {
  return kind === 'inhibitor' && hp >= maxHp / 2;
}
