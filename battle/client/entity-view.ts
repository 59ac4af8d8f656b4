/*
 * Turns a buffered wire entity into the unit that is displayed, except for its position, velocity
 * and facing. The fields that all kinds share are copied first, then the cast and the buffs are
 * worked out, and finally a branch for the entity's kind adds its own fields and overrides shared
 * ones, because several wire fields change their meaning with the kind. What is costly to decode
 * stays in a memory per unit and is decoded again when the signature, word, skill or revision
 * behind it changes. A memory must therefore stay with one unit, and the order of the steps
 * matters.
 */
import { blankHeroDetail, fillHeroDetail, shieldTypeOf } from '#battle/client/hero-hud-detail';
import { formIdOf } from '#battle/client/hero-skills';
import type { PlayerMeta } from '#battle/client/match-roster';
import type { BufferedEntity } from '#battle/client/snapshot-buffer';
import { TRAINING_DUMMY_NAME } from '#core/catalogs/content-names';
import { minionTypeFromSubtype } from '#core/catalogs/minion-skins';
import { minionTypeNameZh } from '#core/lanes/commander/commander-texts';
import type { UnitKind } from '#core/model/basics';
import { resourceMaximum } from '#core/model/hero-definition';
import { decodeWireBuffs } from '#shared/projection/hud-buffs';
import type { HudBuffData } from '#shared/view/hud-buffs';
import type { HeroDetail, InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEntity } from '#shared/wire/entity-record';
import {
  type ChannelWord,
  decodeChannelCastSkillId,
  decodeStructureStatus,
  MonsterStatusFlags,
  type StructureStatus,
} from '#shared/wire/packed-status';
import { MONSTER_TEMPLATE_VISUALS, SUMMON_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';
import { AnimState, DUMMY_SUBTYPE, EntityKind, WireCcFlags } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

/**
 * A subtype has a meaning only together with the entity kind: this one is compared for summons,
 * the next two for monsters, while 1 and 2 stand for other things on structures and wards.
 */
const FLAG_SUBTYPE = 3;
const EPIC_SUBTYPE = 2;
const LARGE_SUBTYPE = 1;
/** Smaller differences between the reported and calculated remaining time are rounding errors. */
const CAST_SLACK_MS = 150;

/** Data about a unit that is kept between frames, so that nothing is decoded twice. */
export interface UnitMemory {
  /**
   * Signature and length of the list that `buffs` was decoded from. Both must match for the
   * decoded result to be reused.
   */
  buffsSig: number;
  buffCount: number;
  /**
   * Undefined for an empty list as well as before the first decoding.
   */
  buffs: HudBuffData | undefined;
  /** Refilled for every frame that is shown. */
  detail: HeroDetail | undefined;
  /**
   * The revision for which `detail` was last filled.
   */
  detailRevision: number;
  /**
   * Zero while nothing is being cast.
   */
  castSkillId: number;
  /**
   * Decoded from `castSkillId`. It is left as it was when a cast ends, since the next cast counts
   * as new and replaces it before it is read.
   */
  channel: ChannelWord | undefined;
  /**
   * The full length of the cast, against which the remaining time is shown.
   */
  castMaxSec: number;
  /** When the running cast or channel ends, on the time scale of the frames. */
  castEndMs: number;
  /**
   * The `mp` value from which `structure` was decoded.
   */
  statusWord: number;
  structure: StructureStatus | undefined;
}

/**
 * No list has the length -1, so the first call of viewBuffs always passes its check and sets
 * `buffs`, even if the list is empty.
 */
export function blankMemory(): UnitMemory {
  return {
    buffsSig: -1,
    buffCount: -1,
    buffs: undefined,
    detail: undefined,
    detailRevision: -1,
    castSkillId: 0,
    channel: undefined,
    castMaxSec: 0,
    castEndMs: 0,
    statusWord: -1,
    structure: undefined,
  };
}

/** The displayed moment and the match it belongs to. */
export interface ViewMoment {
  /** Of the frame that the entity comes from. */
  frameMs: number;
  /**
   * While this number stays the same, a hero's detail is not filled again.
   */
  revision: number;
  /**
   * The moment being shown, on the same scale as `frameMs`. Casts are counted down against it,
   * which keeps them moving between two frames.
   */
  renderMs: number;
  modeId: string | undefined;
  mapId: string | undefined;
}

/**
 * Everything about a unit except its movement. Runs for every unit in every display frame, and allocates
 * only for new status lists or details.
 */
export function viewEntity(
  unit: InterpolatedUnit,
  entity: BufferedEntity,
  memory: UnitMemory,
  meta: PlayerMeta | undefined,
  moment: ViewMoment,
): void {
  // Kind and team have to be set before the branches below, which choose the names of structures
  // by `unit.kind` and those of minions by `unit.team`.
  unit.kind = kindFromSnapshot(entity);
  unit.team = teamFromCode(entity.team);
  unit.subType = entity.subType;
  // For minions, monsters and structures, this field carries the id of their target, which their
  // branches copy to a field of its own.
  unit.ownerId = entity.ownerId;
  unit.templateIdx = entity.templateIdx;
  unit.radius = entity.radius;
  unit.alive = entity.alive;
  unit.visible = true;
  unit.inBush = (entity.ccFlags & WireCcFlags.IN_BUSH) !== 0;
  unit.hp = entity.hp;
  unit.maxHp = entity.maxHp;
  // Raw values for now: the hero branch recalculates the maximum, and wards, monsters and
  // structures clear both.
  unit.mp = entity.mp;
  unit.maxMp = entity.maxMp;
  unit.shield = entity.shield;
  unit.shieldType = shieldTypeOf(entity.shieldType);
  unit.ccFlags = entity.ccFlags;
  unit.animState = entity.animState;
  unit.animRate = entity.animRate;
  unit.level = entity.level;
  unit.respawnSec = entity.respawnDeci / 10;
  viewCast(unit, entity, memory, moment);
  // Must run before viewHero, which passes the decoded buffs on to the hero's detail.
  viewBuffs(unit, entity, memory);
  switch (entity.kind) {
    case EntityKind.Hero:
      viewHero(unit, entity, memory, meta, moment);
      return;
    case EntityKind.Minion:
      unit.name = minionTypeNameZh(minionTypeFromSubtype(entity.subType), unit.team);
      unit.minionAggroTargetId = entity.ownerId;
      return;
    case EntityKind.Monster:
      viewMonster(unit, entity);
      return;
    case EntityKind.Turret:
      viewStructure(unit, entity, memory);
      return;
    case EntityKind.Ward:
      viewWard(unit, entity);
      return;
    default:
      unit.name = SUMMON_TEMPLATE_VISUALS[entity.templateIdx]?.nameZh ?? '灵物';
  }
}

/** Structures share an entity kind; 1 and 10 are inhibitors, 2 and 20 nexuses. */
export function kindFromSnapshot({ kind, subType }: Pick<WireEntity, 'kind' | 'subType'>): UnitKind {
  switch (kind) {
    case EntityKind.Hero:
      return 'hero';
    case EntityKind.Minion:
      return 'minion';
    case EntityKind.Monster:
      return 'monster';
    case EntityKind.Turret:
      if (subType === 1 || subType === 10) return 'inhibitor';
      return subType === 2 || subType === 20 ? 'nexus' : 'turret';
    case EntityKind.Ward:
      return 'ward';
    default:
      // Kinds without a case of their own count as summons. Subtype 3 makes a flag only of a real
      // summon.
      return kind === EntityKind.Summon && subType === FLAG_SUBTYPE ? 'flag' : 'summon';
  }
}

/** Remaining times are sent in tenths of a second; in between, they are counted down smoothly. */
function viewCast(unit: InterpolatedUnit, entity: WireEntity, memory: UnitMemory, moment: ViewMoment): void {
  const { castSkillId, castRemainDeci } = entity;
  unit.castSkillId = castSkillId;
  // Forgetting the id here makes the next cast count as new, even if it is the same skill.
  if (castSkillId === 0) {
    memory.castSkillId = 0;
    unit.castRemainSec = 0;
    unit.castMaxSec = 0;
    unit.channelKind = undefined;
    return;
  }
  // With a frame at 10000 ms and 12 tenths remaining, the cast ends at 11200. If the next frame,
  // at 10066, reports 11 tenths, the result is 11166. These 34 ms are within the slack, so the
  // first end is kept and the countdown does not jitter.
  const endMs = moment.frameMs + castRemainDeci * 100;
  const isNew = memory.castSkillId !== castSkillId;
  if (isNew || Math.abs(endMs - memory.castEndMs) > CAST_SLACK_MS) {
    // The same skill may be cast again before a frame has reported the end of the first cast.
    const isLonger = isNew || endMs > memory.castEndMs;
    memory.castSkillId = castSkillId;
    memory.castEndMs = endMs;
    if (isNew) memory.channel = decodeChannelCastSkillId(castSkillId);
    // A later end means a new cast, which needs a new full length. If the end only moves forward,
    // the old length stays, so that the bar jumps ahead instead of starting again as full.
    if (isLonger) memory.castMaxSec = memory.channel?.maxDurationSec ?? castRemainDeci / 10;
  }
  // The view may pass the end before a frame reports it, hence the lower limit of zero.
  unit.castRemainSec = Math.max(0, (memory.castEndMs - moment.renderMs) / 1000);
  unit.castMaxSec = memory.castMaxSec;
  unit.channelKind = memory.channel?.kind;
}

/**
 * Hands the unit the remembered lists themselves, not copies, so whoever reads the unit must not
 * change them.
 */
function viewBuffs(unit: InterpolatedUnit, entity: BufferedEntity, memory: UnitMemory): void {
  if (memory.buffsSig !== entity.buffsSig || memory.buffCount !== entity.buffs.length) {
    memory.buffsSig = entity.buffsSig;
    memory.buffCount = entity.buffs.length;
    memory.buffs = entity.buffs.length > 0 ? decodeWireBuffs(entity.buffs) : undefined;
  }
  const { buffs } = memory;
  unit.buffs = buffs?.hudBuffs;
  unit.marks = buffs?.marks;
  unit.hasSpentRevive = buffs?.hasSpentRevive;
  unit.lacksUltimate = buffs?.lacksUltimate;
  unit.ccDurationSec = buffs?.ccDurationSec;
  unit.ccMaxDurationSec = buffs?.ccMaxDurationSec;
}

function viewHero(
  unit: InterpolatedUnit,
  entity: BufferedEntity,
  memory: UnitMemory,
  meta: PlayerMeta | undefined,
  { revision, modeId, mapId }: ViewMoment,
): void {
  const def = meta?.def;
  unit.heroId = meta?.heroId;
  unit.skinId = meta?.skinId;
  // With `||`, an empty name is skipped just like a missing one.
  unit.name = meta?.name || def?.name || (entity.subType === DUMMY_SUBTYPE ? TRAINING_DUMMY_NAME : '仙将');
  unit.spells = meta?.spells;
  unit.resourceType = def?.resourceType ?? 'mana';
  unit.maxMp = resourceMaximum(entity, def);
  unit.formId = formIdOf(def, entity.subType);
  // The reported range takes precedence; the base value of the definition serves heroes without
  // self detail.
  unit.attackRange = entity.selfDetail?.attackRange ?? def?.baseStats.range;
  unit.kills = entity.kills;
  unit.deaths = entity.deaths;
  unit.assists = entity.assists;
  unit.gold = entity.gold;
  unit.cs = entity.cs;
  // Copies into the unit's existing array to avoid allocating. Slots beyond the end of the sent
  // list keep their values.
  for (let slot = 0; slot < entity.items.length; slot++) unit.items[slot] = entity.items[slot]!;

  // Several display frames may show the same revision; the detail is filled for the first of them
  // and reused for the others.
  if (entity.selfDetail && memory.detailRevision !== revision) {
    memory.detailRevision = revision;
    memory.detail ??= blankHeroDetail();
    SOURCE.heroId = meta?.heroId;
    SOURCE.spells = meta?.spells;
    SOURCE.def = def;
    SOURCE.buffs = memory.buffs;
    SOURCE.modeId = modeId;
    SOURCE.mapId = mapId;
    fillHeroDetail(memory.detail, entity, SOURCE);
  }
  // The unit shares this object with the memory, so the next filling changes it in place. Without
  // self detail the unit shows none, but the object is kept for later.
  unit.heroDetail = entity.selfDetail ? memory.detail : undefined;
}

/**
 * One scratch object for all heroes, which saves an allocation per filling. All six fields must be
 * assigned before each call, or values of the previous hero would leak into the next.
 */
const SOURCE: Parameters<typeof fillHeroDetail>[2] = {
  heroId: undefined,
  spells: undefined,
  def: undefined,
  buffs: undefined,
  modeId: undefined,
  mapId: undefined,
};

/** For wards, `mp` contains the remaining time, and the flag for disarmed units means that it is disabled. */
function viewWard(unit: InterpolatedUnit, { subType, ccFlags }: WireEntity): void {
  hideResource(unit);
  // Subtypes other than 1 and 2 count as stealth wards.
  unit.wardKind = subType === 1 ? 'control' : subType === 2 ? 'farsight' : 'stealth';
  unit.wardDisabled = (ccFlags & WireCcFlags.DISARM) !== 0;
  // The bit has been moved to `wardDisabled` and is removed here, so that a ward is not also shown
  // as disarmed.
  unit.ccFlags = ccFlags & ~WireCcFlags.DISARM;
  unit.name = unit.wardDisabled ? '失效的守卫' : '守卫';
}

/** For monsters, `mp` contains status bits and `maxMp` the leash radius, so no mana is shown. */
function viewMonster(unit: InterpolatedUnit, { subType, templateIdx, ownerId, mp, maxMp }: WireEntity): void {
  // Clears the unit, not the entity, so `mp` and `maxMp` can still be read below.
  hideResource(unit);
  unit.name = MONSTER_TEMPLATE_VISUALS[templateIdx]?.nameZh ?? '野怪';
  unit.isEpic = subType === EPIC_SUBTYPE;
  unit.isLarge = subType === LARGE_SUBTYPE;
  unit.monsterAggroTargetId = ownerId;
  unit.monsterLeashRadius = maxMp;
  unit.monsterPatience = mp & MonsterStatusFlags.PATIENCE_MASK;
  unit.monsterResetting = (mp & MonsterStatusFlags.RESETTING) !== 0;
  unit.monsterEngaged = (mp & MonsterStatusFlags.HAS_TARGET) !== 0;
  unit.monsterSoftResetting = (mp & MonsterStatusFlags.SOFT_RESET) !== 0;
}

function viewStructure(unit: InterpolatedUnit, entity: WireEntity, memory: UnitMemory): void {
  if (memory.statusWord !== entity.mp) {
    memory.statusWord = entity.mp;
    memory.structure = decodeStructureStatus(entity.mp, entity.maxMp);
  }
  const { structure } = memory;
  hideResource(unit);
  unit.name = STRUCTURE_NAMES.get(unit.kind) ?? '';
  unit.turretInvulnerable = structure?.invulnerable ?? false;
  unit.turretTargetId = entity.ownerId;
  unit.turretTier = structure?.tier;
  unit.turretPlates = structure?.plates;
  unit.turretHeat = structure?.heat;
}

/**
 * Has an entry for each kind that kindFromSnapshot returns for a turret entity.
 */
const STRUCTURE_NAMES: ReadonlyMap<UnitKind, string> = new Map([
  ['turret', '防御塔'],
  ['inhibitor', '高地水晶'],
  ['nexus', '水晶枢纽'],
]);

/**
 * Has to run after viewEntity has copied the raw values, which it would otherwise overwrite again.
 */
function hideResource(unit: InterpolatedUnit): void {
  unit.mp = 0;
  unit.maxMp = 0;
  unit.resourceType = 'none';
}

/** All fields are set from the start, so that units share one internal layout, which is faster. */
export function blankUnit(id: number): InterpolatedUnit {
  // The item array is created anew for each unit, because viewHero writes into it.
  return {
    id,
    kind: 'minion',
    team: 'neutral',
    heroId: undefined,
    skinId: undefined,
    name: '',
    subType: 0,
    ownerId: 0,
    templateIdx: 0,
    x: 0,
    y: 0,
    z: 0,
    vx: 0,
    vy: 0,
    facing: 0,
    radius: 0,
    alive: true,
    visible: true,
    inBush: false,
    hp: 0,
    maxHp: 0,
    mp: 0,
    maxMp: 0,
    resourceType: 'mana',
    shield: 0,
    shieldType: 'none',
    ccFlags: 0,
    ccDurationSec: undefined,
    ccMaxDurationSec: undefined,
    animState: AnimState.Idle,
    animRate: 1,
    level: 1,
    kills: 0,
    deaths: 0,
    assists: 0,
    respawnSec: 0,
    gold: 0,
    cs: 0,
    items: [0, 0, 0, 0, 0, 0, 0],
    castSkillId: 0,
    castRemainSec: 0,
    castMaxSec: 0,
    channelKind: undefined,
    spells: undefined,
    attackRange: undefined,
    formId: undefined,
    buffs: undefined,
    marks: undefined,
    hasSpentRevive: undefined,
    lacksUltimate: undefined,
    heroDetail: undefined,
    turretInvulnerable: undefined,
    turretTargetId: undefined,
    turretTier: undefined,
    turretPlates: undefined,
    turretHeat: undefined,
    minionAggroTargetId: undefined,
    isEpic: undefined,
    isLarge: undefined,
    monsterLeashRadius: undefined,
    monsterPatience: undefined,
    monsterEngaged: undefined,
    monsterAggroTargetId: undefined,
    monsterResetting: undefined,
    monsterSoftResetting: undefined,
    wardKind: undefined,
    wardDisabled: undefined,
  };
}
