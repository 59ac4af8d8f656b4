import type { Mark } from '#client/render/mark-layer';
import { standInForFirstFrame } from '#client/render/shader-prewarm';
import {
  contactShadowSize,
  createGroundLayer,
  factionStyleOf,
  GROUND,
  markRadiusM,
  RING_HEIGHTS_M,
  ringHeightOf,
} from '#client/units/marks/ground-marks';
import { StructureAmbience } from '#client/units/marks/structure-ambience';
import { UnitOutline } from '#client/units/marks/unit-outline';
import { castsShadow } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';

const SHADOW_HEIGHT_M = 0.025;
/** Size of the ring relative to the unit's radius, and of the target's corner marks relative to the ring. */
const RING_SIZE = 1.18;
const PICK_SIZE = 1.35;
/** Fainter, so that the rings of heroes stand out. */
const LESSER_RING_ALPHA = 0.62;

/**
 * Draws the shadows of all units in one call and their rings in another, the effects around a nexus, a flag
 * or a spirit crystal in two more, and the outlines of the target and of the unit under the pointer.
 */
export class UnitMarks {
  private readonly shadows = createGroundLayer('UnitShadows', 14);
  /** Drawn over shadows and over skills on the ground, so that everybody's team stays visible in a fight. */
  private readonly rings = createGroundLayer('UnitRings', 31);
  /** The units with a ring in the current frame. */
  private readonly ringed: UnitVisualRecord[] = [];
  private readonly ambience = new StructureAmbience();
  private readonly selected = new UnitOutline();
  private readonly hovered = new UnitOutline();

  constructor(private readonly stage: UnitStage) {
    stage.root.add(this.shadows.mesh, this.rings.mesh, ...this.ambience.meshes);
    standInForFirstFrame(this.shadows.mesh);
  }

  beginFrame(): void {
    this.shadows.begin(this.stage.elapsedSec);
    this.rings.begin(this.stage.elapsedSec);
    this.ringed.length = 0;
    this.ambience.begin(this.stage.elapsedSec);
  }

  /** Called for every visible unit; allocates nothing. */
  lay(record: UnitVisualRecord): void {
    if (!record.lastState.alive) return;
    this.layShadow(record);
    if (this.hasRing(record)) this.ringed.push(record);
    this.ambience.lay(record, this.stage.viewerTeam, this.stage.elapsedSec);
  }

  endFrame(): void {
    const { stage, shadows, rings, ringed } = this;
    const { selectedUnitId, hoveredUnitId } = stage;
    for (const heightM of RING_HEIGHTS_M) {
      for (const record of ringed) if (ringHeightOf(record, stage) === heightM) this.layRing(record, heightM);
    }
    shadows.end();
    rings.end();
    this.ambience.end();
    this.outline(this.selected, selectedUnitId);
    this.outline(this.hovered, hoveredUnitId === selectedUnitId ? null : hoveredUnitId);
  }

  dispose(): void {
    this.shadows.dispose();
    this.rings.dispose();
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
    const isSunlit = castsShadow(lastState) && !isSummonOf(lastState, SummonTemplate.SpiritCrystal);
    if (this.stage.shadowsEnabled && isSunlit) return;
    const { mark } = this.shadows;
    place(mark, record);
    mark.kind = GROUND.shadow;
    mark.y = record.groundY + SHADOW_HEIGHT_M;
    mark.size = contactShadowSize(record) / 2;
    mark.alpha = record.visionAlpha / (1 + record.airborneLiftM);
    if (mark.size > 0) this.shadows.add();
  }

  /** Rings show the team. Minions wear its colours, so they only get a ring when they are targeted. */
  private hasRing({ id, kind }: UnitVisualRecord): boolean {
    return kind === 'hero' || kind === 'turret' || kind === 'monster' || id === this.stage.selectedUnitId;
  }

  private layRing(record: UnitVisualRecord, heightM: number): void {
    const { stage, rings } = this;
    const { kind, visionAlpha } = record;
    const style = factionStyleOf(record, stage);
    const { mark } = rings;
    place(mark, record);
    mark.kind = style.kind;
    mark.color = style.color;
    mark.y = record.groundY + heightM;
    mark.size = RING_SIZE * markRadiusM(record.lastState.radius) * record.baseScale;
    mark.alpha = visionAlpha * (kind === 'hero' ? 1 : LESSER_RING_ALPHA);
    rings.add();
    if (record.id !== stage.selectedUnitId) return;
    mark.kind = GROUND.pick;
    mark.size *= PICK_SIZE;
    mark.alpha = visionAlpha;
    rings.add();
  }
}

function place(mark: Mark, { root, slopeX, slopeZ }: UnitVisualRecord): void {
  mark.x = root.position.x;
  mark.z = root.position.z;
  mark.a = slopeX;
  mark.b = slopeZ;
}
