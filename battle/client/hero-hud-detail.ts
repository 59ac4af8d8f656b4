/*
 * Turns a hero's wire entity, with its roster data and decoded buffs, into the flat record the HUD
 * draws. `fillHeroDetail` converts tenths and hundredths to plain units and then lets helpers
 * derive skills, zones and channel; these read fields of the same record, so the order of its
 * steps matters. `SelfHeroDetail` does this for the local hero and keeps the result for as long as
 * the frame count stays the same. On top of the frame it lays the sampler's channel clock and the
 * skills learned moments ago.
 */
import { atRank, formIdOf } from '#battle/client/hero-skills';
import type { MatchRoster } from '#battle/client/match-roster';
import type { UnitSampler } from '#battle/client/unit-sampler';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SHOP_RADIUS } from '#core/content/items/shop-zone';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { clamp, distSq } from '#core/kernel/geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules, MODE_IDS } from '#core/map/mode-rules';
import { RECALL_SEC } from '#core/model/balance-rules';
import type { DoctrineTeamSnapshot } from '#core/model/doctrine';
import {
  DEFAULT_HERO_ID,
  type HeroDefinition,
  resourceMaximum,
  skillOfForm,
} from '#core/model/hero-definition';
import type { MapLayout } from '#core/model/map-layout';
import { FIRST_SPELL_SLOT, TRINKET_SLOT } from '#core/model/unit-command';
import { hasSupports } from '#shared/lanes/lane-defaults';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';
import { decodeWireBuffs } from '#shared/projection/hud-buffs';
import type { HudBuffData } from '#shared/view/hud-buffs';
import type { HeroDetail, ViewShieldType } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeChannelCastSkillId } from '#shared/wire/packed-status';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';
import { ShieldType, WireCcFlags, WireTeam } from '#shared/wire/wire-enums';

/**
 * Slots count from 0 up to and including the trinket, hence one more than its index.
 */
const COOLDOWN_SLOTS = TRINKET_SLOT + 1;
const DEFAULT_COOLDOWNS: readonly number[] = [8, 10, 12, 80];
const DEFAULT_COSTS: readonly number[] = [45, 50, 60, 100];
const DEFAULT_RANGES: readonly number[] = [850, 650, 550, 950];
/**
 * Assumed when an entity carries no owner details: the first skill at rank 1, the others
 * unlearned.
 */
const DEFAULT_RANKS: readonly number[] = [1, 0, 0, 0];
/**
 * As a fraction: a base cooldown of 10 s can't fall below 1.5 s through reduction.
 */
const MOST_COOLDOWN_REDUCTION = 0.85;
/**
 * Applies to reduced cooldowns only; a skill that ignores reduction keeps its base value even if
 * that is shorter.
 */
const SHORTEST_COOLDOWN_SEC = 0.5;

/**
 * In map units, measured from the fountain of the hero's own team.
 */
const DOCTRINE_RADIUS = 2400;

/** How long a skill counts as learned before the match has answered. */
const LEARNING_MS = 1000;

/**
 * Indexed by the numeric `ShieldType` of the wire, so the order has to match that enum.
 */
const SHIELD_TYPES: readonly ViewShieldType[] = ['none', 'universal', 'physical', 'magic'];

/** What a hero's detail is made from besides its entity. */
export interface HeroDetailSource {
  heroId: string | undefined;
  spells: string[] | undefined;
  def: HeroDefinition | undefined;
  /** Absent for a hero without statuses. */
  buffs: HudBuffData | undefined;
  /**
   * If undefined, skills show their normal costs.
   */
  modeId: string | undefined;
  mapId: string | undefined;
}

/**
 * Fills the record from the entity; details known only to the hero's owner get default values if absent.
 */
export function fillHeroDetail(into: HeroDetail, entity: WireEntity, source: HeroDetailSource): void {
  const { heroId, spells, def, buffs } = source;
  const self = entity.selfDetail;
  into.entityId = entity.id;
  into.heroId = heroId ?? DEFAULT_HERO_ID;
  // Any value other than Red becomes blue. `setZones` picks the fountain by this field, so it has
  // to be set first.
  into.team = entity.team === WireTeam.Red ? 'red' : 'blue';
  into.spells = spells;
  into.level = entity.level;
  into.hp = entity.hp;
  into.maxHp = entity.maxHp;
  into.mp = entity.mp;
  into.maxMp = resourceMaximum(entity, def);
  into.shield = entity.shield;
  into.shieldType = shieldTypeOf(entity.shieldType);
  into.gold = entity.gold;
  into.cs = entity.cs;
  into.kills = entity.kills;
  into.deaths = entity.deaths;
  into.assists = entity.assists;
  into.respawnSec = entity.respawnDeci / 10;

  into.skillPoints = self?.skillPoints ?? 0;
  // Covers spells, items and trinket as well as skills. Without owner details each slot reads 0,
  // which is no cooldown left.
  for (let slot = 0; slot < COOLDOWN_SLOTS; slot++) {
    into.cooldownsSec[slot] = (self?.cooldownsDeci[slot] ?? 0) / 10;
  }
  into.ad = self?.ad ?? 65;
  into.ap = self?.ap ?? 0;
  into.armor = self?.armor ?? 35;
  into.mr = self?.mr ?? 32;
  // Sent in hundredths: 70 becomes 0.7.
  into.attackSpeed = (self?.asCenti ?? 70) / 100;
  into.moveSpeed = self?.ms ?? 345;
  into.critPct = self?.critPct ?? 0;
  into.cdrPct = self?.cdrPct ?? 0;
  into.attackRange = self?.attackRange ?? 175;
  into.rangeType = self?.rangeType === 1 ? 'ranged' : 'melee';
  into.undoDepth = self?.undoDepth ?? 0;
  into.wardCount = self?.wardCount ?? 0;
  // Has to come before `fillSkills`, which looks up each skill in this form and also reads
  // `cdrPct` from the record.
  into.formId = formIdOf(def, entity.subType);
  fillSkills(into, self?.skillLevels ?? DEFAULT_RANKS, source);

  // Copies into the existing array, so a slot beyond the entity's list keeps what the record held
  // before.
  for (let slot = 0; slot < entity.items.length; slot++) into.items[slot] = entity.items[slot]!;
  setZones(into, entity, source);
  into.ccFlags = entity.ccFlags;
  // `setChannel` falls back on this flag and therefore runs after it.
  into.recalling = (entity.ccFlags & WireCcFlags.RECALLING) !== 0;
  setChannel(into, entity);

  into.buffs = buffs?.hudBuffs ?? NO_BUFFS;
  into.recastRemainSec = buffs?.recastRemainSec;
  into.recastMaxSec = buffs?.recastMaxSec;
  into.spellRecastRemainSec = buffs?.spellRecastRemainSec;
  into.spellRecastMaxSec = buffs?.spellRecastMaxSec;
  into.itemSlotBadges = buffs?.itemSlotBadges;
  into.itemSlotEnchants = buffs?.itemSlotEnchants;
  into.hasSoldQuestItem = buffs?.hasSoldQuestItem;
  into.xpRatio = levelProgress(entity, buffs?.xpRatio);
}

/** What the local hero's detail reads of the battle client. */
export interface SelfDetailScene {
  readonly frameCount: number;
  readonly localHeroId: number;
  readonly matchModeId: string | undefined;
  readonly matchMapId: string | undefined;
  readonly latestMinionDoctrine: Pick<DoctrineTeamSnapshot, 'supportHeroId'> | undefined;
  readonly decodeState: SnapshotDecodeState;
  readonly roster: MatchRoster;
  readonly sampler: UnitSampler;
  readonly platform: Pick<PlatformAdapter, 'now'>;
}

/** The details of the local hero for the HUD, updated on request if something has changed. */
export class SelfHeroDetail {
  /**
   * Also outlives its frame, as the source of the experience ratio while the hero is dead.
   */
  private latest: HeroDetail | undefined;
  private madeAtFrame = -1;
  /**
   * For each skill slot, the time until which it is shown as learned; 0 means no claim.
   */
  private readonly learnedUntilMs = [0, 0, 0, 0];

  /** Whoever learns a skill may use it at once, because the match receives the orders one after the other. */
  learn(slot: number, nowMs: number): void {
    // Learned at 5000 ms, a skill counts as learned until 6000 ms. If no frame has confirmed it by
    // then, a record built later shows the match's rank again.
    this.learnedUntilMs[slot] = nowMs + LEARNING_MS;
    // Drops the cached record, so that the skill appears learned even before the next frame
    // arrives.
    this.madeAtFrame = -1;
  }

  /**
   * Returns undefined while the local hero has no entity. Otherwise callers get the same object
   * until a new frame or a learned skill, except during a channel, whose clock moves on between
   * frames and needs a new record on each call.
   */
  get(scene: SelfDetailScene): SelfHeroHudDetail | undefined {
    const { frameCount, localHeroId, roster, sampler } = scene;
    const entity = scene.decodeState.entities.get(localHeroId);
    if (!entity) return undefined;
    const shown = sampler.getLastSeen(localHeroId);
    // The sampler's channel counts only if it belongs to the cast the entity reports now;
    // otherwise a finished channel could linger over a newer one.
    const isChanneling = shown?.channelKind !== undefined && shown.castSkillId === entity.castSkillId;
    if (this.latest && this.madeAtFrame === frameCount && !isChanneling) return this.latest;

    const meta = roster.get(localHeroId);
    const detail = blankHeroDetail();
    fillHeroDetail(detail, entity, {
      heroId: meta?.heroId,
      spells: meta?.spells,
      def: meta?.def ?? sharedHeroRegistry.get(DEFAULT_HERO_ID),
      buffs: entity.buffs.length > 0 ? decodeWireBuffs(entity.buffs) : undefined,
      modeId: scene.matchModeId,
      mapId: scene.matchMapId,
    });
    detail.isSupport = isSupport(scene);
    // Frames don't tell the experience of the dead.
    const { latest } = this;
    // The old ratio is kept only for the same hero at the same level, since after a level-up it
    // would describe the wrong level.
    if (!entity.alive && latest?.entityId === localHeroId && latest.level === detail.level) {
      detail.xpRatio = latest.xpRatio;
    }
    // Overrides what `setChannel` derived from the frame, because the sampler's clock is the one
    // that runs between frames.
    if (isChanneling) {
      detail.channelKind = shown.channelKind;
      detail.castRemainSec = shown.castRemainSec;
      detail.castMaxSec = shown.castMaxSec;
    }
    const nowMs = scene.platform.now();
    // Comes after `fillHeroDetail`, as it changes the ranks and skill points written there.
    for (const [slot, untilMs] of this.learnedUntilMs.entries())
      if (nowMs < untilMs) showLearned(detail, slot);
    this.latest = detail;
    this.madeAtFrame = frameCount;
    return detail;
  }
}

/** Whoever commands the waves, but in teams without a support somebody else does. */
function isSupport({ localHeroId, latestMinionDoctrine, matchModeId, matchMapId }: SelfDetailScene): boolean {
  const isCommander = latestMinionDoctrine?.supportHeroId === localHeroId;
  return isCommander && hasSupports(matchModeId ?? '', matchMapId ?? '');
}

function showLearned(detail: HeroDetail, slot: number): void {
  const { skillPoints, level, skillLevels } = detail;
  // Once a frame reports the new rank, the first condition ends the claim, so the point isn't
  // deducted twice. With one point and rank 0 the HUD shows rank 1 and no points; a frame that
  // already says rank 1 is left alone.
  if (skillLevels[slot] !== 0 || skillPoints <= 0 || !canRankUpSkill(level, slot, 0)) return;
  skillLevels[slot] = 1;
  detail.skillPoints--;
}

/**
 * Shared by all records without buffs, so nobody may add to it.
 */
const NO_BUFFS: HudBuffData['hudBuffs'] = [];

/**
 * Creates new arrays on every call, because `fillHeroDetail` writes into them slot by slot and two
 * records must not share them.
 */
export function blankHeroDetail(): HeroDetail {
  return {
    entityId: 0,
    heroId: '',
    team: 'blue',
    spells: undefined,
    level: 1,
    hp: 0,
    maxHp: 0,
    mp: 0,
    maxMp: 0,
    shield: 0,
    shieldType: 'none',
    gold: 0,
    cs: 0,
    kills: 0,
    deaths: 0,
    assists: 0,
    respawnSec: 0,
    skillPoints: 0,
    skillLevels: [0, 0, 0, 0],
    cooldownsSec: new Array<number>(COOLDOWN_SLOTS).fill(0),
    skillMaxCooldownsSec: [0, 0, 0, 0],
    skillCosts: [0, 0, 0, 0],
    skillRanges: [0, 0, 0, 0],
    ad: 0,
    ap: 0,
    armor: 0,
    mr: 0,
    attackSpeed: 0,
    moveSpeed: 0,
    critPct: 0,
    cdrPct: 0,
    attackRange: 0,
    rangeType: 'melee',
    items: [0, 0, 0, 0, 0, 0, 0],
    undoDepth: 0,
    wardCount: 0,
    inShopZone: false,
    inBaseDoctrineZone: false,
    recalling: false,
    channelKind: undefined,
    castRemainSec: 0,
    castMaxSec: 0,
    ccFlags: 0,
    formId: undefined,
    buffs: NO_BUFFS,
    recastRemainSec: undefined,
    recastMaxSec: undefined,
    spellRecastRemainSec: undefined,
    spellRecastMaxSec: undefined,
    itemSlotBadges: undefined,
    itemSlotEnchants: undefined,
    hasSoldQuestItem: undefined,
    isSupport: undefined,
    xpRatio: 0,
  };
}

/**
 * A number outside the table counts as no shield.
 */
export function shieldTypeOf(shieldType: ShieldType): ViewShieldType {
  return SHIELD_TYPES[shieldType] ?? SHIELD_TYPES[ShieldType.None]!;
}

/** Collected once, because details are filled for every frame. */
const MODES_WITHOUT_COSTS = new Set(MODE_IDS.filter((modeId) => getModeRules(modeId).zeroSkillCost));

/** Cooldowns with the hero's reduction, costs and ranges of the four skills at their ranks. */
function fillSkills(into: HeroDetail, ranks: readonly number[], { def, modeId }: HeroDetailSource): void {
  const isFree = modeId !== undefined && MODES_WITHOUT_COSTS.has(modeId);
  // 40 percent becomes 0.4; negative values count as 0 and anything above 85 percent as 0.85.
  const reduction = clamp(into.cdrPct / 100, 0, MOST_COOLDOWN_REDUCTION);
  for (let slot = 0; slot < FIRST_SPELL_SLOT; slot++) {
    const rank = ranks[slot] ?? 0;
    const skill = skillOfForm(def, into.formId, slot);
    const base = atRank(skill?.cooldown, rank, DEFAULT_COOLDOWNS[slot]!);
    // Rounds to tenths and then applies the minimum. A base of 9 s with 25 percent gives 6.75 and
    // is shown as 6.8; a base of 2 s with 85 percent gives 0.3 and is raised to 0.5.
    const reduced = Math.max(SHORTEST_COOLDOWN_SEC, Math.round(base * (1 - reduction) * 10) / 10);
    into.skillLevels[slot] = rank;
    into.skillMaxCooldownsSec[slot] = !skill || skill.ignoreCdr ? base : reduced;
    into.skillCosts[slot] = isFree ? 0 : atRank(skill?.cost, rank, DEFAULT_COSTS[slot]!);
    into.skillRanges[slot] = atRank(skill?.castRange, rank, DEFAULT_RANGES[slot]!);
  }
}

/**
 * An undefined map id is a key like any other, so the layout used without a map is kept too.
 */
const fountainsByMap = new Map<string | undefined, MapLayout['fountain']>();

/** The layout is only built once for each map. */
function fountainsOf(mapId: string | undefined): MapLayout['fountain'] {
  const fountains = fountainsByMap.get(mapId) ?? buildMapLayout(mapId).fountain;
  fountainsByMap.set(mapId, fountains);
  return fountains;
}

function setZones(
  into: HeroDetail,
  { alive, x, y }: WireEntity,
  { modeId, mapId, buffs }: HeroDetailSource,
): void {
  const base = fountainsOf(mapId)[into.team];
  const fromBaseSq = distSq(x, y, base.x, base.y);
  // The dead and heroes in training count as inside both zones wherever they are, even if the shop
  // is locked for them.
  const isEverywhere = !alive || modeId === 'training';
  // Compares squared distances, which spares the root. A shop lock closes only the shop and leaves
  // the doctrine zone alone.
  into.inShopZone = isEverywhere || (!buffs?.isShopLocked && fromBaseSq <= SHOP_RADIUS * SHOP_RADIUS);
  into.inBaseDoctrineZone = isEverywhere || fromBaseSq <= DOCTRINE_RADIUS * DOCTRINE_RADIUS;
}

function setChannel(into: HeroDetail, { castSkillId, castRemainDeci }: WireEntity): void {
  const channel = decodeChannelCastSkillId(castSkillId);
  // A decoded channel takes precedence; a recall is otherwise recognised by its status flag. An
  // ordinary cast gets no kind and a maximum of 0, but still its remaining time.
  into.channelKind = channel?.kind ?? (into.recalling ? 'recall' : undefined);
  into.castMaxSec = channel?.maxDurationSec ?? (into.recalling ? RECALL_SEC : 0);
  into.castRemainSec = castRemainDeci / 10;
}

/** If the match does not report it, progress is estimated from minions and kills. */
function levelProgress({ level, cs, kills }: WireEntity, told: number | undefined): number {
  // Comes first, so the bar is full at the highest level whatever the match reports.
  if (level >= HERO_LEVEL_CAP) return 1;
  // Ten minions and one kill give 300, which wraps at 280 to 20 and shows about 7 percent. The
  // estimate stops at 95 percent, so it never claims a full bar.
  return told ?? clamp(((cs * 18 + kills * 120) % 280) / 280, 0, 0.95);
}
