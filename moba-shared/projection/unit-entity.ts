import type { BotAgent } from '#core/bots/agent/bot-agent';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { getItemNumericId } from '#core/content/catalogs/item-catalog';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { SKILL_KEYS, type Team, type UnitKind } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { unitToWireBuffs } from '#shared/projection/unit-buffs';
import { dominantShieldType, unitAnimState, unitToWireCcFlags } from '#shared/projection/unit-status';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import {
  channelCastSkillId,
  doctrineTemplateIdx,
  encodeStructureStatus,
  packMonsterStatus,
  STRUCTURE_MAX_MP,
} from '#shared/wire/packed-status';
import type { SelfDetail } from '#shared/wire/self-detail';
import {
  minionSubtypeFromType,
  monsterTemplateWireId,
  summonTemplateWireId,
} from '#shared/wire/template-ids';
import { EntityKind, ShieldType, WireTeam } from '#shared/wire/wire-enums';

const TRINKET_SLOT = 6;

/** What the projection reads of the match besides the unit; a `World` fits. */
export interface EntitySource {
  readonly timeSec: number;
  readonly units: readonly Unit[];
  getUnit(id: number): Unit | undefined;
  readonly ai: Pick<BotAgent, 'getSeat'>;
}

/**
 * A unit as its snapshot entity. Runs for every unit of every frame: given an entity of an earlier frame it
 * overwrites that one, lists included, so that a host which keeps its entities allocates next to nothing.
 */
export function unitToSnapshotEntity(
  unit: Unit,
  source: EntitySource,
  heroTemplates: HeroTemplateTable,
  withSelfDetail: boolean,
  into: WireEntity = blankEntity(),
): WireEntity {
  const now = source.timeSec;
  const { stats } = unit;
  const shield = unit.shields.length > 0 ? getShieldTotal(unit, now) : 0;
  const { animState, animRate } = unitAnimState(unit, now);

  into.id = unit.id;
  into.kind = entityKindOf(unit.kind);
  into.team = teamToWire(unit.team);
  into.subType = subTypeOf(unit);
  into.templateIdx = templateIdxOf(unit, heroTemplates);
  into.ownerId = relatedIdOf(unit, source);
  into.radius = Math.min(255, Math.round(unit.radius));
  into.alive = unit.alive;
  into.x = unit.x;
  into.y = unit.y;
  into.z = unit.z;
  into.facing = unit.facing;
  into.hp = Math.max(0, Math.round(unit.hp));
  into.maxHp = Math.max(1, Math.round(stats.maxHp));
  setResource(into, unit, now);
  into.shield = Math.round(shield);
  into.shieldType = shield > 0 ? dominantShieldType(unit.shields) : ShieldType.None;
  into.ccFlags = unitToWireCcFlags(unit, isTakenOver(unit, source));
  into.animState = animState;
  into.animRate = animRate;
  into.level = unit.level;
  into.kills = unit.kills;
  into.deaths = unit.deaths;
  into.assists = unit.assists;
  into.respawnDeci = !unit.alive && unit.respawnAt > now ? Math.round((unit.respawnAt - now) * 10) : 0;
  into.gold = Math.round(unit.gold);
  into.cs = unit.cs;
  for (let slot = 0; slot < TRINKET_SLOT; slot++) {
    into.items[slot] = getItemNumericId(unit.inventory?.[slot]?.itemId ?? '');
  }
  into.items[TRINKET_SLOT] = getItemNumericId(unit.trinket?.itemId ?? '');
  setCast(into, unit, now);
  into.buffs = unitToWireBuffs(unit, now);
  into.selfDetail = withSelfDetail && unit.skills ? buildSelfDetail(unit, source) : undefined;
  return into;
}

/** Numbers heroes from 1 in the order in which they are first met; 0 is no hero. */
export class HeroTemplateTable {
  private readonly indexById = new Map<string, number>();

  indexOf(heroId: string | undefined): number {
    if (!heroId) return 0;
    let index = this.indexById.get(heroId);
    if (index === undefined) {
      index = this.indexById.size + 1;
      this.indexById.set(heroId, index);
    }
    return index;
  }
}

/** What only the hero's own player and spectators are told. */
export function buildSelfDetail(hero: Unit, { units }: Pick<EntitySource, 'units'>): SelfDetail {
  const { skills, spells, stats } = hero;
  const skillLevels: number[] = [];
  const cooldownsDeci: number[] = [];
  for (const key of SKILL_KEYS) {
    skillLevels.push(skills?.[key].rank ?? 0);
    cooldownsDeci.push(toTenths(skills?.[key].cooldownRemaining ?? 0));
  }
  for (let slot = 0; slot < 2; slot++) cooldownsDeci.push(toTenths(spells?.[slot]?.cooldownRemaining ?? 0));
  for (let slot = 0; slot <= TRINKET_SLOT; slot++) {
    cooldownsDeci.push(toTenths(getItemSlotCooldown(hero, slot)));
  }
  return {
    skillLevels,
    cooldownsDeci,
    skillPoints: hero.skillPoints,
    ad: Math.round(stats.ad),
    ap: Math.round(stats.ap),
    armor: Math.round(stats.armor),
    mr: Math.round(stats.mr),
    asCenti: Math.round(stats.as * 100),
    ms: Math.round(stats.ms),
    critPct: Math.round(stats.crit * 100),
    cdrPct: Math.round(stats.cdr * 100),
    attackRange: Math.round(stats.range),
    rangeType: stats.rangeType === 'ranged' ? 1 : 0,
    undoDepth: hero.undoStack.length,
    wardCount: countWardsOf(hero, units),
  };
}

function countWardsOf(hero: Unit, units: readonly Unit[]): number {
  let count = 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind === 'ward' && unit.alive && unit.wardData?.ownerId === hero.id) count++;
  }
  return count;
}

export function teamToWire(team: Team): WireTeam {
  if (team === 'blue') return WireTeam.Blue;
  return team === 'red' ? WireTeam.Red : WireTeam.Neutral;
}

export function entityKindOf(kind: UnitKind): EntityKind {
  switch (kind) {
    case 'hero':
      return EntityKind.Hero;
    case 'minion':
      return EntityKind.Minion;
    case 'monster':
      return EntityKind.Monster;
    case 'ward':
      return EntityKind.Ward;
    case 'summon':
    case 'flag':
      return EntityKind.Summon;
    default:
      return EntityKind.Turret;
  }
}

function subTypeOf(unit: Unit): number {
  switch (unit.kind) {
    case 'hero':
      if (unit.customState.isTrainingDummy) return 2;
      return unit.form === 'cannon' || unit.form === 'dragon' ? 1 : 0;
    case 'minion':
      return minionSubtypeFromType(unit.minionData?.minionType);
    case 'monster':
      return unit.monsterData?.isEpic ? 2 : unit.monsterData?.isLarge ? 1 : 0;
    case 'ward':
      return unit.wardData?.kind === 'control' ? 1 : unit.wardData?.kind === 'farsight' ? 2 : 0;
    case 'summon':
      return unit.summonData?.isTrap ? 1 : 0;
    case 'flag':
      return 3;
    case 'inhibitor':
      return 1;
    case 'nexus':
      return 2;
    default:
      return 0;
  }
}

function templateIdxOf(unit: Unit, heroTemplates: HeroTemplateTable): number {
  const { monsterData, minionData } = unit;
  switch (unit.kind) {
    case 'monster':
      return monsterData ? monsterTemplateWireId(monsterData.monsterType, monsterData.dragonElement) : 0;
    case 'summon':
    case 'flag':
      return summonTemplateWireId(unit.summonData?.templateId, unit.kind);
    case 'minion':
      return doctrineTemplateIdx(
        minionData?.doctrineTier,
        minionData?.doctrinePoints,
        minionData?.dominantStat,
      );
    default:
      return heroTemplates.indexOf(unit.heroId);
  }
}

/** The current target of what fights by itself, else the owner. */
function relatedIdOf(unit: Unit, source: EntitySource): number {
  switch (unit.kind) {
    case 'turret':
      return unit.turretData?.currentTargetId ?? 0;
    case 'monster':
      return unit.monsterData?.aggroTargetId ?? 0;
    case 'minion':
      return unit.minionData?.aggroHeroId ?? heroTargetOf(unit, source);
    default:
      return unit.ownerId ?? 0;
  }
}

function heroTargetOf({ autoAttack }: Unit, source: EntitySource): number {
  const { targetId } = autoAttack;
  return targetId && source.getUnit(targetId)?.kind === 'hero' ? targetId : 0;
}

function setResource(into: WireEntity, unit: Unit, now: number): void {
  const { monsterData, wardData } = unit;
  if (into.kind === EntityKind.Turret) {
    into.mp = encodeStructureStatus(unit);
    into.maxMp = STRUCTURE_MAX_MP;
  } else if (unit.kind === 'monster' && monsterData) {
    const isEyeOpen =
      monsterData.monsterType === 'pioneer' &&
      !monsterData.resetting &&
      now < (monsterData.eyeOpenUntil ?? -999);
    into.mp = packMonsterStatus(
      monsterData.patience ?? 100,
      monsterData.resetting,
      (monsterData.aggroTargetId ?? null) !== null,
      isEyeOpen,
      monsterData.resetPhase === 'soft',
    );
    into.maxMp = Math.max(0, Math.round(monsterData.leashRadius));
  } else if (unit.kind === 'ward' && wardData && wardData.expireAt < Infinity) {
    into.mp = Math.min(65535, Math.max(0, toTenths(wardData.expireAt - now)));
    into.maxMp = Math.min(65535, Math.max(1, toTenths(wardData.expireAt - wardData.placedAt)));
  } else {
    into.mp = Math.max(0, Math.round(unit.mp));
    into.maxMp = Math.max(0, Math.round(unit.stats.maxMp));
  }
}

function setCast(into: WireEntity, { channelState, castState }: Unit, now: number): void {
  const running = channelState ?? castState;
  into.castSkillId = 0;
  if (channelState) {
    into.castSkillId = channelCastSkillId(channelState.kind, channelState.endTime - channelState.startTime);
  } else if (castState) into.castSkillId = castState.slot + 1;
  into.castRemainDeci = running ? Math.min(255, Math.max(0, toTenths(running.endTime - now))) : 0;
}

function isTakenOver({ kind, playerId }: Unit, { ai }: EntitySource): boolean {
  return kind === 'hero' && !!playerId && ai.getSeat(playerId)?.controller === 'AI_TAKEOVER';
}

function toTenths(seconds: number): number {
  return Math.round(seconds * 10);
}
