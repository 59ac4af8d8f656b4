import { standInForFirstFrame } from '#client/render/shader-prewarm';
import {
  contactShadowSize,
  createGroundLayer,
  factionStyleOf,
  GROUND,
  markRadiusM,
} from '#client/units/marks/ground-marks';
import { StructureAmbience } from '#client/units/marks/structure-ambience';
import { UnitOutline } from '#client/units/marks/unit-outline';
import { castsShadow, isSummonOf } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { SummonTemplate } from '#shared/wire/template-visuals';

const SHADOW_HEIGHT_M = 0.025;
/** Size of the ring relative to the unit's radius, and of the target's corner marks relative to the ring. */
const RING_SIZE = 1.18;
const PICK_SIZE = 1.35;
/** Fainter, so that the rings of heroes stand out. */
const LESSER_RING_ALPHA = 0.62;

/**
 * Draws the shadows and rings of all units in one call, the effects around a nexus, a flag or a spirit
 * crystal in two more, and the outlines of the target and of the unit under the pointer.
 */
export class UnitMarks {
  private readonly ground = createGroundLayer();
  private readonly ambience = new StructureAmbience();
  private readonly selected = new UnitOutline();
  private readonly hovered = new UnitOutline();

  constructor(private readonly stage: UnitStage) {
    stage.root.add(this.ground.mesh, ...this.ambience.meshes);
    standInForFirstFrame(this.ground.mesh);
  }

  beginFrame(): void {
    this.ground.begin(this.stage.elapsedSec);
    this.ambience.begin(this.stage.elapsedSec);
  }

  /** Called for every visible unit; allocates nothing. */
  lay(record: UnitVisualRecord): void {
    if (!record.lastState.alive) return;
    const { mark } = this.ground;
    mark.x = record.root.position.x;
    mark.z = record.root.position.z;
    mark.a = record.slopeX;
    mark.b = record.slopeZ;
    this.layShadow(record);
    this.layRing(record);
    this.ambience.lay(record, this.stage.viewerTeam, this.stage.elapsedSec);
  }

  endFrame(): void {
    const { selectedUnitId, hoveredUnitId } = this.stage;
    this.ground.end();
    this.ambience.end();
    this.outline(this.selected, selectedUnitId);
    this.outline(this.hovered, hoveredUnitId === selectedUnitId ? null : hoveredUnitId);
  }

  dispose(): void {
    this.ground.dispose();
    this.ambience.dispose();
    this.selected.dispose();
    this.hovered.dispose();
  }

  private outline(outline: UnitOutline, id: number | null): void {
    const record = id === null ? undefined : this.stage.records.get(id);
    const isShown = record?.lastState.alive === true && record.root.visible;
    outline.follow(isShown ? record : null, record ? factionStyleOf(record, this.stage).color : 0);
  }

  /** For units without a shadow from the sun. */
  private layShadow(record: UnitVisualRecord): void {
    const { lastState } = record;
    const isSunlit = castsShadow(lastState) && !isSummonOf(SummonTemplate.SpiritCrystal, lastState);
    if (this.stage.shadowsEnabled && isSunlit) return;
    const { mark } = this.ground;
    mark.kind = GROUND.shadow;
    mark.y = record.groundY + SHADOW_HEIGHT_M;
    mark.size = contactShadowSize(record) / 2;
    mark.alpha = record.visionAlpha / (1 + record.airborneLiftM);
    if (mark.size > 0) this.ground.add();
  }

  /** Rings show the team. Minions wear its colours, so they only get a ring when they are targeted. */
  private layRing(record: UnitVisualRecord): void {
    const { stage, ground } = this;
    const { kind, visionAlpha } = record;
    const isSelected = record.id === stage.selectedUnitId;
    if (!isSelected && kind !== 'hero' && kind !== 'turret' && kind !== 'monster') return;
    const style = factionStyleOf(record, stage);
    const { mark } = ground;
    mark.kind = style.kind;
    mark.color = style.color;
    mark.y = record.groundY + style.heightM;
    mark.size = RING_SIZE * markRadiusM(record.lastState.radius) * record.baseScale;
    mark.alpha = visionAlpha * (kind === 'hero' ? 1 : LESSER_RING_ALPHA);
    ground.add();
    if (!isSelected) return;
    mark.kind = GROUND.pick;
    mark.size *= PICK_SIZE;
    mark.alpha = visionAlpha;
    ground.add();
  }
}
