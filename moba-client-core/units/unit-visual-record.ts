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
import type { UnitStatusEffects } from '#client/units/status-effects';
import type { HeroWeaponAttachment } from '#client/units/weapons/weapon-attachment';
import type { Team, UnitKind } from '#core/model/basics';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

export const HIT_FLASH_SEC = 0.14;
/** Units already dead when first seen are shown lying; their death animation is not played again. */
const LONG_DEAD_SEC = 60;

/**
 * Everything that is shown of one unit. It starts with a sculpted figure, gets a model file when one has
 * loaded, and is removed some time after the unit has disappeared. The modules for animation, models and
 * effects may change its fields.
 */
export class UnitVisualRecord {
  id = 0;
  readonly kind: UnitKind;
  readonly team: Team;
  readonly heroId: string | undefined;
  readonly isStructure: boolean;

  /** The model that the unit should have. It may still be loading. */
  assetId = '';
  usesDedicatedSkinAsset = false;
  appliedSkinId: string | null = null;
  readonly fallbackSpec: FallbackModelSpec;
  currentLod: ModelLod | 'fallback' = 'fallback';
  lodSwapPending = false;
  lodCooldownSec = 0;
  upgradingModel = false;

  /** Placed at the unit's position. It contains the holder, which carries the scale and the lean. */
  readonly root = new Group();
  readonly modelHolder = new Group();
  modelRoot: Object3D;
  isFallback = true;
  /** Height of the unscaled model. */
  modelHeightM = 1.85;
  heightM = 1.85;
  baseScale = 1;
  /** The current lean of the holder. */
  readonly pose = new BodyPose();

  // The materials of a sculpted figure, whose shader applies the pose.
  figure: FigureMaterial[] = [];
  figureParts: FigurePart[] = [];
  isDistant = false;
  attackStyle: AttackStyle = 'lunge';
  weapon: HeldWeapon | null = null;
  stride = 0;
  /** Time for the movement of wings, cloth and breathing. */
  clothSec = 0;
  deathSec = 0;
  /** Seconds since the unit was first seen. Minions and monsters grow to their size at first. */
  ageSec = 0;
  flinch = 0;

  // For model files, which play clips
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

  // The animation state, and the one-shot action that currently controls the model
  lastAnimState: AnimState = AnimState.Idle;
  isRunningHysteresis = false;
  lastCastSlot = -1;
  attackAlt = false;
  attackComboIdx = 0;
  actionLockClip: string | null = null;
  actionLockTimer = 0;
  actionLockDuration = 0.4;
  actionLockRate = 1;
  /** The running action hits after this share of its duration. */
  actionHitShare = 0.35;
  lastActionTriggerAt = -10;
  victoryActive = false;
  idleSec = 0;
  idleBreakAt = drawIdleBreakAt();
  idleBreakClip = '';
  idleBreakTimer = 0;
  procPhase = 0;

  // Life and visibility
  lastState: InterpolatedUnit;
  /** The last frame that contained the unit. */
  lastSeenFrame = 0;
  wasAlive = true;
  lastHp = 0;
  lastShield = 0;
  visionAlpha = 1;
  /** Hidden while the last frame was drawn, so its figure has no valid place in the scene. */
  isLeftOut = false;
  /** 1 while a structure is transparent because it hides a hero. */
  transparency = 0;
  /** 1 while a hero's figure shines through the scenery that hides him. */
  shine = 0;
  targetVisible = true;
  unseenSec = 0;
  deathHoldTimer = 0;
  /** While this runs, outdated reports that the dead unit is alive are ignored. */
  deadLatchTimer = 0;
  hitFlashTimer = 0;
  shieldHitFlashTimer = 0;
  /** How far an arriving hero has risen, from 0 to 1. */
  emergence = 1;
  airborneLiftM = 0;

  // Materials and effects
  materials: MaterialSnapshot[] = [];
  /** Signature of the current look of the materials. -1 forces an update. */
  lastMatSig = -1;
  statusVfx: UnitStatusEffects | null = null;
  isStatusShown = false;
  /** Created when the unit is first polymorphed. */
  sheep: Sheep | null = null;

  // Position and direction
  currentYaw = 0;
  localFacingOverrideAngle = 0;
  localFacingOverrideTimer = 0;
  groundY = 0;
  /** The terrain revision at which the ground was measured. */
  groundRevision = 0;
  /** Where the ground was last measured. */
  lastCoreX = Number.NaN;
  lastCoreY = Number.NaN;
  /** Slope of the ground along the scene's x and z axes. */
  slopeX = 0;
  slopeZ = 0;

  // Structures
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

  /** Starts the record for a new unit, or for the next minion that reuses this model. */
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
    this.visionAlpha = visible ? 1 : 0;
    this.targetVisible = visible;
    this.unseenSec = 0;
    this.ageSec = 0;
    this.hitFlashTimer = 0;
    this.shieldHitFlashTimer = 0;
    this.animAccumDtSec = 0;
    this.victoryActive = false;
    this.lastActionTriggerAt = -10;
    this.lastCastSlot = -1;
    // Units start at different points of the walk cycle, so that they don't march in step.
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

  /** Ends all actions, clears every effect of a death, and faces in the unit's direction. */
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

  /** Removes the lean from the holder. */
  straighten(): void {
    this.pose.reset();
    this.modelHolder.position.set(0, this.footGroundLiftY, 0);
    this.modelHolder.rotation.set(0, 0, 0);
  }
}

/** How long a hero stands still before an idle variation plays. */
export function drawIdleBreakAt(): number {
  return 8 + 4 * Math.random();
}

/** Structures are aligned with the map, except for turrets that the map rotates. */
function yawOf({ kind, facing }: InterpolatedUnit): number {
  if (kind === 'inhibitor' || kind === 'nexus') return 0;
  if (kind === 'turret') {
    const turn = Math.abs(wrapAngle(facing));
    return Math.min(turn, Math.PI - turn) > 0.05 ? coreFacingToSceneYaw(facing) : 0;
  }
  return coreFacingToSceneYaw(facing);
}
