import {
  contactShadowSize,
  type FactionStyle,
  factionStyleOf,
  GROUND,
  type GroundLook,
  GroundMarks,
  markRadiusM,
} from '#client/units/marks/ground-marks';
import { StatusMarks } from '#client/units/marks/status-marks';
import { UnitOutline } from '#client/units/marks/unit-outline';
import { castsShadow } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

const CRYSTAL_TEMPLATE = 11;
const SHADOW_HEIGHT_M = 0.025;

/** Everything that is drawn round the figures: four draws for all units together, and the outline of one or two. */
export class UnitMarks {
  private readonly ground: GroundMarks;
  private readonly status: StatusMarks;
  private readonly selected = new UnitOutline();
  private readonly hovered = new UnitOutline();
  private readonly look: GroundLook = { size: 1, heightM: 0, color: 0, alpha: 1, progress: 0 };

  constructor(private readonly stage: UnitStage) {
    this.ground = new GroundMarks(stage.root);
    this.status = new StatusMarks(stage.root, this.ground);
  }

  begin(): void {
    this.ground.layer.begin(this.stage.elapsedSec);
    this.status.begin(this.stage.elapsedSec);
  }

  show(record: UnitVisualRecord): void {
    if (record.visionAlpha <= 0.02 || !record.root.visible) return;
    this.layShadow(record);
    this.layRing(record);
    this.status.show(record, this.stage.elapsedSec);
  }

  end(): void {
    const { stage } = this;
    this.ground.layer.end();
    this.status.end();
    this.outline(this.selected, stage.selectedUnitId);
    const isOther = stage.hoveredUnitId !== stage.selectedUnitId;
    this.outline(this.hovered, isOther ? stage.hoveredUnitId : null);
  }

  dispose(): void {
    this.ground.dispose();
    this.status.dispose();
    this.selected.dispose();
    this.hovered.dispose();
  }

  private outline(outline: UnitOutline, id: number | null): void {
    const record = id === null ? undefined : this.stage.records.get(id);
    const isShown = record?.lastState.alive === true && record.root.visible;
    outline.follow(isShown ? record : null, record ? factionStyleOf(record, this.stage).color : 0);
  }

  private layShadow(record: UnitVisualRecord): void {
    const { lastState, baseScale, airborneLiftM } = record;
    const isCrystal = lastState.kind === 'summon' && lastState.templateIdx === CRYSTAL_TEMPLATE;
    if (!lastState.alive || (this.stage.shadowsEnabled && castsShadow(lastState) && !isCrystal)) return;
    const { look } = this;
    look.size = 0.5 * contactShadowSize(lastState, isCrystal, baseScale);
    if (look.size === 0) return;
    look.heightM = SHADOW_HEIGHT_M;
    look.alpha = record.visionAlpha / (1 + airborneLiftM);
    this.ground.lay(record, GROUND.shadow, look);
  }

  /** Rings tell friend from foe; soldiers wear their colours and need none unless they are meant. */
  private layRing(record: UnitVisualRecord): void {
    const { lastState, kind, id } = record;
    const { stage, look } = this;
    const isSelected = id === stage.selectedUnitId;
    if (!lastState.alive) return;
    if (!isSelected && kind !== 'hero' && kind !== 'turret' && kind !== 'monster') return;
    const style: FactionStyle = factionStyleOf(record, stage);
    look.size = 1.18 * markRadiusM(lastState.radius) * record.baseScale;
    look.heightM = style.heightM;
    look.color = style.color;
    look.alpha = record.visionAlpha * (kind === 'hero' ? 1 : 0.62);
    look.progress = 0;
    this.ground.lay(record, style.kind, look);
    if (!isSelected) return;
    look.size *= 1.35;
    look.alpha = 1;
    this.ground.lay(record, GROUND.pick, look);
  }
}
