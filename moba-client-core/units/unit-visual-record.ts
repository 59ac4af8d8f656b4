import { type AnimationAction, type AnimationMixer, type Bone, Group, type Object3D } from 'three';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { FallbackModelSpec } from '#client/assets/fallback/fallback-model';
import type { FigureMaterial } from '#client/assets/fallback/figure-material';
import { coreFacingToSceneYaw, wrapAngle } from '#client/platform/scene-coordinates';
import { type AttackStyle, BodyPose } from '#client/units/animation/figure-pose';
import type { HeldWeapon } from '#client/units/animation/held-weapon';
import type { FigurePart } from '#client/units/models/figure-detail';
import type { MaterialSnapshot } from '#client/units/models/material-looks';
import type { StructureParts } from '#client/units/models/structure-life';
import type { UnitAssetSpec } from '#client/units/models/unit-asset-ids';
import type { HeroDress } from '#client/units/unit-extras';
import type { Team, UnitKind } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState } from '#shared/wire/wire-enums';

/**
 * Everything that is shown of one unit. It is born with a sculpted figure, takes a real model when one arrives,
 * and lives until the unit has been gone for a while. Open to the rooms that animate, dress and prune it.
 */
export class UnitVisualRecord {
  id = 0;
  readonly kind: UnitKind;
  team: Team;
  readonly heroId: string | undefined;
  readonly isStructure: boolean;

  /** The model that the unit should have; `installedAssetId` is the one that was last asked for. */
  assetId: string;
  installedAssetId = '';
  usesDedicatedSkinAsset: boolean;
  appliedSkinId: string | null;
  fallbackSpec: FallbackModelSpec;
  currentLod: ModelLod | 'fallback' = 'fallback';
  lodSwapPending = false;
  lodCooldownSec = 0;
  upgradingModel = false;

  /** Stands at the unit; carries the holder, which carries the model. */
  readonly root = new Group();
  readonly modelHolder = new Group();
  modelRoot: Object3D;
  isFallback = true;
  /** As its model was made; heads are at this height times the scale. */
  modelHeightM = 1.85;
  heightM = 1.85;
  baseScale = 1;

  // Sculpted figures are posed by their shader.
  figure: FigureMaterial[] = [];
  figureParts: FigurePart[] = [];
  isDistant = false;
  attackStyle: AttackStyle = 'lunge';
  weapon: HeldWeapon | null = null;
  /** Only a hero's model from a file has one. */
  dress: HeroDress | null = null;
  readonly pose = new BodyPose();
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
  footBones: Bone[] = [];
  footGroundLiftY = 0;
  combatLiftY = 0;
  materials: MaterialSnapshot[] = [];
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
  idleBreakAt = 8 + 4 * Math.random();
  idleBreakClip = '';
  idleBreakTimer = 0;
  procPhase = 0;

  // Life and sight.
  lastState: InterpolatedUnit;
  wasAlive = true;
  lastHp = 0;
  lastShield = 0;
  visionAlpha = 1;
  targetVisible = true;
  unseenSec = 0;
  deathHoldTimer = 0;
  /** Late reports of a life that is over are not believed while it runs. */
  deadLatchTimer = 0;
  hitFlashTimer = 0;
  shieldHitFlashTimer = 0;
  /** Runs after a hero has come back to life. */
  spawnGlowSec = 0;
  airborneLiftM = 0;
  /** Signature of the look that the materials have; -1 has them written anew. */
  lastMatSig = -1;
  castsShadow = true;

  currentYaw = 0;
  localFacingOverrideAngle = 0;
  localFacingOverrideTimer = 0;
  groundY = 0;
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
  structureShakeTimer = 0;
  structureShakeAmp = 0;
  structureSinkM = 0;

  // Shown instead of the unit while it is polymorphed.
  sheepModel: Object3D | null = null;
  sheepFigure: FigureMaterial[] = [];
  sheepVisible = false;

  constructor(
    unit: InterpolatedUnit,
    asset: UnitAssetSpec,
    fallbackSpec: FallbackModelSpec,
    model: Object3D,
  ) {
    const { kind, team, heroId } = unit;
    this.kind = kind;
    this.team = team;
    this.heroId = heroId;
    this.isStructure = kind === 'turret' || kind === 'inhibitor' || kind === 'nexus';
    this.assetId = asset.assetId;
    this.usesDedicatedSkinAsset = asset.usesDedicatedSkinAsset;
    this.appliedSkinId = asset.skinId;
    this.fallbackSpec = fallbackSpec;
    this.modelRoot = model;
    this.root.add(this.modelHolder);
    this.modelHolder.add(model);
    this.lastState = unit;
    this.takeUnit(unit);
  }

  /** Begins the life of a unit, the first one or that of the next minion that wears this model. */
  takeUnit(unit: InterpolatedUnit): void {
    const { id, kind, team, facing, alive, visible, hp, shield } = unit;
    this.id = id;
    this.team = team;
    this.root.name = `unit_${id}_${kind}`;
    this.lastState = unit;
    this.lastAnimState = unit.animState;
    this.wasAlive = alive;
    this.lastHp = hp;
    this.lastShield = shield;
    // Nobody falls anew for a viewer who comes late.
    this.deathSec = alive ? 0 : 60;
    this.visionAlpha = visible && (alive || this.isStructure) ? 1 : 0;
    this.targetVisible = visible;
    this.unseenSec = 0;
    this.deathHoldTimer = 0;
    this.deadLatchTimer = 0;
    this.hitFlashTimer = 0;
    this.shieldHitFlashTimer = 0;
    this.airborneLiftM = 0;
    this.flinch = 0;
    this.ageSec = 0;
    this.stride = 0;
    this.pose.reset();
    this.animAccumDtSec = 0;
    this.footGroundLiftY = 0;
    this.combatLiftY = 0;
    this.isRunningHysteresis = false;
    this.actionLockClip = null;
    this.actionLockTimer = 0;
    this.actionLockDuration = 0.4;
    this.actionLockRate = 1;
    this.lastActionTriggerAt = -10;
    this.lastCastSlot = -1;
    // Units begin apart in their walk, so that no two march alike.
    this.procPhase = (id * 1.37) % (Math.PI * 2);
    this.clothSec = this.procPhase;
    this.currentYaw = yawOf(unit);
    this.localFacingOverrideAngle = facing;
    this.localFacingOverrideTimer = 0;
    this.lastCoreX = Number.NaN;
    this.lastCoreY = Number.NaN;
    this.lastMatSig = -1;
    this.lodCooldownSec = 0;
  }
}

/** Structures stand square to the map, but for turrets that a map turns on purpose. */
export function yawOf({ kind, facing }: InterpolatedUnit): number {
  if (kind === 'inhibitor' || kind === 'nexus') return 0;
  if (kind === 'turret') {
    const turn = Math.abs(wrapAngle(facing));
    return Math.min(turn, Math.PI - turn) > 0.05 ? coreFacingToSceneYaw(facing) : 0;
  }
  return coreFacingToSceneYaw(facing);
}
