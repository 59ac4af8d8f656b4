import { type AnimationAction, type AnimationMixer, type Bone, Group, type Object3D } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import { coreFacingToSceneYaw, wrapAngle } from '#client/platform/scene-coordinates';
import type { FigureMaterial } from '#client/render/figure-material';
import type { BonePose } from '#client/units/animation/clip-playback';
import { type AttackStyle, BodyPose } from '#client/units/animation/figure-pose';
import type { HeldWeapon } from '#client/units/animation/held-weapon';
import type { FigurePart } from '#client/units/models/figure-detail';
import type { MaterialSnapshot } from '#client/units/models/material-looks';
import type { Sheep } from '#client/units/models/polymorph';
import type { StructureParts } from '#client/units/models/structure-life';
import type { UnitAssetSpec } from '#client/units/models/unit-asset-ids';
import type { WornStatus } from '#client/units/status-wardrobe';
import type { HeroWeaponAttachment } from '#client/units/weapons/weapon-attachment';
import type { Team, UnitKind } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

export const HIT_FLASH_SEC = 0.14;
/** Units already dead when first seen are shown lying; their death animation is not played again. */
const LONG_DEAD_SEC = 60;

/**
 * Everything that is shown of one unit. It is born with a sculpted figure, takes a real model when one arrives,
 * and lives until the unit has been gone for a while. Open to the rooms that animate, dress and prune it.
 */
export class UnitVisualRecord {
  id = 0;
  readonly kind: UnitKind;
  readonly team: Team;
  readonly heroId: string | undefined;
  readonly isStructure: boolean;

  /** The model that the unit should have; it may still be on its way. */
  assetId = '';
  usesDedicatedSkinAsset = false;
  appliedSkinId: string | null = null;
  readonly fallbackSpec: FallbackModelSpec;
  currentLod: ModelLod | 'fallback' = 'fallback';
  lodSwapPending = false;
  lodCooldownSec = 0;
  upgradingModel = false;

  /** Stands at the unit; carries the holder, which has the model's size and lean. */
  readonly root = new Group();
  readonly modelHolder = new Group();
  modelRoot: Object3D;
  isFallback = true;
  /** As its model was made; heads are at this height times the scale. */
  modelHeightM = 1.85;
  heightM = 1.85;
  baseScale = 1;
  /** How the holder leans at the moment. */
  readonly pose = new BodyPose();

  // Sculpted figures are posed by their shader.
  figure: FigureMaterial[] = [];
  figureParts: FigurePart[] = [];
  isDistant = false;
  attackStyle: AttackStyle = 'lunge';
  weapon: HeldWeapon | null = null;
  stride = 0;
  /** Time by which wings, cloth and breath move. */
  clothSec = 0;
  deathSec = 0;
  /** Since the unit was first seen: soldiers and beasts grow into the scene. */
  ageSec = 0;
  flinch = 0;

  // Real models play clips.
  mixer: AnimationMixer | null = null;
  readonly clips = new Map<string, AnimationAction>();
  activeClipName = '';
  activeAction: AnimationAction | null = null;
  animAccumDtSec = 0;
  initialBonePoses: BonePose[] = [];
  footBones: Bone[] = [];
  footGroundLiftY = 0;
  weaponAttachment: HeroWeaponAttachment | null = null;
  isRangedWeaponForm = false;
  readonly minionWeaponRoots: Group[] = [];

  // The animation state, and the one-shot action that owns the model.
  lastAnimState: AnimState = AnimState.Idle;
  isRunningHysteresis = false;
  lastCastSlot = -1;
  attackAlt = false;
  attackComboIdx = 0;
  actionLockClip: string | null = null;
  actionLockTimer = 0;
  actionLockDuration = 0.4;
  actionLockRate = 1;
  /** Share of the running action after which its blow lands. */
  actionHitShare = 0.35;
  lastActionTriggerAt = -10;
  victoryActive = false;
  idleSec = 0;
  idleBreakAt = drawIdleBreakAt();
  idleBreakClip = '';
  idleBreakTimer = 0;
  procPhase = 0;

  // Life and sight.
  lastState: InterpolatedUnit;
  /** The last frame whose list had the unit. */
  lastSeenFrame = 0;
  wasAlive = true;
  lastHp = 0;
  lastShield = 0;
  visionAlpha = 1;
  /** 1 for a structure that stands before a hero, and is seen through. */
  thinness = 0;
  targetVisible = true;
  unseenSec = 0;
  deathHoldTimer = 0;
  /** Late reports of a life that is over are not believed while it runs. */
  deadLatchTimer = 0;
  hitFlashTimer = 0;
  shieldHitFlashTimer = 0;
  /** How much of a hero who arrives has risen. */
  emergence = 1;
  /** Runs after a hero has come back to life. */
  spawnGlowSec = 0;
  airborneLiftM = 0;

  // What it wears and what surrounds it.
  materials: MaterialSnapshot[] = [];
  /** Signature of the look that the materials have; -1 has them written anew. */
  lastMatSig = -1;
  statusVfx: WornStatus | null = null;
  isStatusShown = false;
  /** Made when the unit is first polymorphed. */
  sheep: Sheep | null = null;

  // Where it stands and looks.
  currentYaw = 0;
  localFacingOverrideAngle = 0;
  localFacingOverrideTimer = 0;
  groundY = 0;
  /** Of the terrain that it was measured on. */
  groundRevision = 0;
  /** Where the ground was measured. */
  lastCoreX = Number.NaN;
  lastCoreY = Number.NaN;
  /** Rise of the ground along the scene's x and z. */
  slopeX = 0;
  slopeZ = 0;

  // Structures.
  structureParts: StructureParts | null = null;
  turretRuinModel: Object3D | null = null;
  turretRuinIsReal = false;
  turretRuinLoading = false;
  turretRuinActive = false;
  turretCollapseTimer = 0;
  structureShakeAmp = 0;
  structureSinkM = 0;

  constructor(
    unit: InterpolatedUnit,
    asset: UnitAssetSpec,
    figure: { spec: FallbackModelSpec; root: Object3D },
  ) {
    this.kind = unit.kind;
    this.team = unit.team;
    this.heroId = unit.heroId;
    this.isStructure = isStructure(unit);
    this.fallbackSpec = figure.spec;
    this.modelRoot = figure.root;
    this.root.add(this.modelHolder.add(figure.root));
    this.lastState = unit;
    this.takeUnit(unit, asset);
  }

  /** Begins the life of a unit, the first one or that of the next minion that wears this model. */
  takeUnit(unit: InterpolatedUnit, asset: UnitAssetSpec): void {
    const { id, kind, facing, alive, visible, hp, shield } = unit;
    this.id = id;
    this.root.name = `unit_${id}_${kind}`;
    this.wear(asset);
    this.lastState = unit;
    this.standAtRest();
    this.lastAnimState = unit.animState;
    this.wasAlive = alive;
    this.lastHp = hp;
    this.lastShield = shield;
    this.deathSec = alive ? 0 : LONG_DEAD_SEC;
    this.root.visible = visible;
    this.visionAlpha = visible && (alive || this.isStructure) ? 1 : 0;
    this.targetVisible = visible;
    this.unseenSec = 0;
    this.ageSec = 0;
    this.hitFlashTimer = 0;
    this.shieldHitFlashTimer = 0;
    this.animAccumDtSec = 0;
    this.victoryActive = false;
    this.lastActionTriggerAt = -10;
    this.lastCastSlot = -1;
    // Units begin apart in their walk, so that no two march alike.
    this.procPhase = (id * 1.37) % (Math.PI * 2);
    this.clothSec = this.procPhase;
    this.localFacingOverrideAngle = facing;
    this.localFacingOverrideTimer = 0;
    this.lastCoreX = Number.NaN;
    this.lodCooldownSec = 0;
  }

  wear({ assetId, usesDedicatedSkinAsset, skinId }: UnitAssetSpec): void {
    this.assetId = assetId;
    this.usesDedicatedSkinAsset = usesDedicatedSkinAsset;
    this.appliedSkinId = skinId;
  }

  /** Ends every movement and every trace of a death, and faces where the unit does. */
  standAtRest(): void {
    this.actionLockClip = null;
    this.actionLockTimer = 0;
    this.isRunningHysteresis = false;
    this.deathSec = 0;
    this.deathHoldTimer = 0;
    this.deadLatchTimer = 0;
    this.airborneLiftM = 0;
    this.flinch = 0;
    this.stride = 0;
    this.currentYaw = yawOf(this.lastState);
    this.root.rotation.y = this.currentYaw;
    this.straighten();
  }

  /** Takes the lean out of the holder. */
  straighten(): void {
    this.pose.reset();
    this.modelHolder.position.set(0, this.footGroundLiftY, 0);
    this.modelHolder.rotation.set(0, 0, 0);
  }
}

/** Seconds of standing still after which a hero stirs. */
export function drawIdleBreakAt(): number {
  return 8 + 4 * Math.random();
}

/** Structures stand square to the map, but for turrets that a map turns on purpose. */
function yawOf({ kind, facing }: InterpolatedUnit): number {
  if (kind === 'inhibitor' || kind === 'nexus') return 0;
  if (kind === 'turret') {
    const turn = Math.abs(wrapAngle(facing));
    return Math.min(turn, Math.PI - turn) > 0.05 ? coreFacingToSceneYaw(facing) : 0;
  }
  return coreFacingToSceneYaw(facing);
}
