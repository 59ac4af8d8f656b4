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
import { HiddenHeroes } from '#client/units/marks/hidden-heroes';
import { StructureAmbience } from '#client/units/marks/structure-ambience';
import { castsShadow } from '#client/units/unit-scale';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { isSummonOf, SummonTemplate } from '#shared/wire/template-visuals';

const SHADOW_HEIGHT_M = 0.025;
/** Size of the ring relative to the unit's radius. */
const RING_SIZE = 1.18;
/** Fainter, so that the rings of heroes stand out. */
const LESSER_RING_ALPHA = 0.62;

/**
 * Draws the shadows of all units in one call and their rings in another, and the effects around a nexus, a
 * flag or a spirit crystal in two more.
 */
export class UnitMarks {
  private readonly shadows = createGroundLayer('UnitShadows', 14);
  /** Drawn over shadows and over skills on the ground, so that everybody's team stays visible in a fight. */
  private readonly rings = createGroundLayer('UnitRings', 31);
  /** The units with a ring in the current frame. */
  private readonly ringed: UnitVisualRecord[] = [];
  private readonly ambience = new StructureAmbience();
  private readonly hidden = new HiddenHeroes();

  constructor(private readonly stage: UnitStage) {
    stage.root.add(this.shadows.mesh, this.rings.mesh, this.hidden.group, ...this.ambience.meshes);
    standInForFirstFrame(this.shadows.mesh);
  }

  beginFrame(): void {
    this.shadows.begin(this.stage.elapsedSec);
    this.rings.begin(this.stage.elapsedSec);
    this.ringed.length = 0;
    this.ambience.begin(this.stage.elapsedSec);
    this.hidden.begin();
  }

  /** Called for every visible unit; allocates nothing. */
  lay(record: UnitVisualRecord): void {
    if (!record.lastState.alive) return;
    this.layShadow(record);
    if (hasRing(record)) this.ringed.push(record);
    this.ambience.lay(record, this.stage.viewerTeam, this.stage.elapsedSec);
    this.hidden.lay(record, this.stage);
  }

  endFrame(): void {
    const { stage, shadows, rings, ringed } = this;
    for (const heightM of RING_HEIGHTS_M) {
      for (const record of ringed) if (ringHeightOf(record, stage) === heightM) this.layRing(record, heightM);
    }
    shadows.end();
    rings.end();
    this.ambience.end();
  }

  dispose(): void {
    this.shadows.dispose();
    this.rings.dispose();
    this.ambience.dispose();
    this.hidden.dispose();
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
  }
}

/** Rings show the team. Minions wear its colours and need none. */
function hasRing({ kind }: UnitVisualRecord): boolean {
  return kind === 'hero' || kind === 'turret' || kind === 'monster';
}

function place(mark: Mark, { root, slopeX, slopeZ }: UnitVisualRecord): void {
  mark.x = root.position.x;
  mark.z = root.position.z;
  mark.a = slopeX;
  mark.b = slopeZ;
}
