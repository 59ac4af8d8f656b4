/*
 * Flattens one simulation unit into the record that snapshots carry. `unitToSnapshotEntity` first
 * fills the fields that all kinds share, then a switch on the kind fills subType, templateIdx,
 * ownerId, mp and maxMp, whose meaning differs from kind to kind. As the target record may still
 * hold another unit's values, each branch has to write all five, if only with zero. Hero numbers
 * come from a `HeroTemplateTable` that the caller passes in, so they are stable only while the
 * same table is used. Skill levels, cooldowns and exact stats go into a separate selfDetail
 * record, built on request.
 */
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { holdsPioneerEye } from '#core/jungle/epic/siege-pioneer';
import { SKILL_KEYS, type UnitKind } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT, type InventoryItem, TRINKET_INDEX } from '#core/model/items';
import type { SeatController } from '#core/model/systems';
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
import { DUMMY_SUBTYPE, EntityKind, ShieldType } from '#shared/wire/wire-enums';
import { teamToWire } from '#shared/wire/wire-teams';

/** The match data needed besides the unit; provided by `MatchWorld`. */
export interface EntitySource {
  readonly timeSec: number;
  readonly units: readonly Unit[];
  getUnit(id: number): Unit | undefined;
  readonly ai: { getSeat(playerId: string): { readonly controller: SeatController } | undefined };
}

/**
 * Converts a unit into a snapshot entity. Runs for every unit in every frame. If an earlier entity is
 * given, it is overwritten together with its lists, so that almost nothing is allocated.
 */
export function unitToSnapshotEntity(
  unit: Unit,
  source: EntitySource,
  heroTemplates: HeroTemplateTable,
  withSelfDetail: boolean,
  into: WireEntity = blankEntity(),
): WireEntity {
  const now = source.timeSec;
  const { kind, stats, shields } = unit;
  const shield = shields.length > 0 ? getShieldTotal(unit, now) : 0;
  // `unitAnimState` hands out one shared record, so both values are copied out before another call
  // can overwrite them.
  const { animState, animRate } = unitAnimState(unit, now);

  into.id = unit.id;
  into.kind = entityKindOf(kind);
  into.team = teamToWire(unit.team);
  into.radius = Math.min(255, Math.round(unit.radius));
  into.alive = unit.alive;
  into.x = unit.x;
  into.y = unit.y;
  into.z = unit.z;
  into.facing = unit.facing;
  // Rounding sends a living unit with 0.4 health as hp 0, so `alive` is the field that tells the
  // living from the dead. maxHp is at least 1, which keeps a division by it possible.
  into.hp = Math.max(0, Math.round(unit.hp));
  into.maxHp = Math.max(1, Math.round(stats.maxHp));
  into.shield = Math.round(shield);
  // The test uses the unrounded total: a shield of 0.4 is sent as amount 0, yet its type is still
  // looked up.
  into.shieldType = shield > 0 ? dominantShieldType(shields) : ShieldType.None;
  into.ccFlags = unitToWireCcFlags(unit, kind === 'hero' && isTakenOver(unit, source));
  into.animState = animState;
  into.animRate = animRate;
  into.level = unit.level;
  setCast(into, unit, now);
  // Without icons, a list left by an earlier unit must be replaced, or its icons would appear on
  // this one. A list that is already empty is kept.
  if (hasIcons(unit)) into.buffs = unitToWireBuffs(unit, now);
  else if (into.buffs.length > 0) into.buffs = [];
  if (kind === 'hero') setScore(into, unit, now);
  else clearScore(into);
  // Assigned even when undefined, because a reused record would otherwise pass on the private
  // details of the unit it held before.
  into.selfDetail = withSelfDetail && unit.skills ? buildSelfDetail(unit, source) : undefined;

  switch (kind) {
    case 'hero':
      into.subType = heroSubType(unit);
      into.templateIdx = heroTemplates.indexOf(unit.heroId);
      into.ownerId = unit.ownerId ?? 0;
      setResource(into, unit);
      break;
    case 'minion':
      setMinion(into, unit, source);
      break;
    case 'monster':
      setMonster(into, unit, now);
      break;
    case 'ward':
      setWard(into, unit, now);
      break;
    case 'summon':
    case 'flag':
      // Flags and summons share one wire kind, so the subtype separates them: 3 for a flag, 1 for
      // a trap, 0 for other summons.
      into.subType = kind === 'flag' ? 3 : unit.summonData?.isTrap ? 1 : 0;
      into.templateIdx = summonTemplateWireId(unit.summonData?.templateId, kind);
      into.ownerId = unit.ownerId ?? 0;
      setResource(into, unit);
      break;
    // Turrets, inhibitors, nexuses and whatever else is not named above. `entityKindOf` sends them
    // all as Turret, so only the subtype tells them apart.
    default:
      into.subType = kind === 'inhibitor' ? 1 : kind === 'nexus' ? 2 : 0;
      into.templateIdx = 0;
      // For a turret this is the unit it is targeting, not an owner.
      into.ownerId = (kind === 'turret' ? unit.turretData?.currentTargetId : unit.ownerId) ?? 0;
      into.mp = encodeStructureStatus(unit);
      into.maxMp = STRUCTURE_MAX_MP;
  }
  return into;
}

// ---------------------------------------------------------------- heroes

function heroSubType({ customState, form }: Unit): number {
  if (customState.isTrainingDummy) return DUMMY_SUBTYPE;
  return form === 'cannon' || form === 'dragon' ? 1 : 0;
}

/**
 * A hero without a player id, or whose player has no seat, counts as not taken over.
 */
function isTakenOver({ playerId }: Unit, { ai }: EntitySource): boolean {
  return !!playerId && ai.getSeat(playerId)?.controller === 'AI_TAKEOVER';
}

function setScore(into: WireEntity, hero: Unit, now: number): void {
  into.kills = hero.kills;
  into.deaths = hero.deaths;
  into.assists = hero.assists;
  // Tenths of a second: a hero dead at 100 with respawnAt 112.34 sends 123. The field is 0 for the
  // living and once the respawn time has passed.
  into.respawnDeci = !hero.alive && hero.respawnAt > now ? Math.round((hero.respawnAt - now) * 10) : 0;
  into.gold = Math.round(hero.gold);
  into.cs = hero.cs;
  listItems(hero, into.items);
}

/**
 * Fills the given list in place, by slot, with 0 for an empty one. Every inventory slot and the
 * trinket's place are written, so no item of an earlier unit survives there.
 */
export function listItems({ inventory, trinket }: Unit, into: number[]): number[] {
  for (let slot = 0; slot < INVENTORY_SLOT_COUNT; slot++) into[slot] = itemNumber(inventory?.[slot]);
  into[TRINKET_INDEX] = itemNumber(trinket);
  return into;
}

function itemNumber(item: InventoryItem | null | undefined): number {
  return item ? getItemNumericId(item.itemId) : 0;
}

/** Only heroes have scores and items. */
function clearScore(into: WireEntity): void {
  into.kills = 0;
  into.deaths = 0;
  into.assists = 0;
  into.respawnDeci = 0;
  into.gold = 0;
  into.cs = 0;
  // The bound includes TRINKET_INDEX, so the trinket's number is cleared too. The list itself is
  // kept for reuse.
  for (let slot = 0; slot <= TRINKET_INDEX; slot++) into.items[slot] = 0;
}

/** Avoids creating a new list for units without icons. */
function hasIcons({ kind, buffs, frostStacks }: Unit): boolean {
  // Frost stacks are counted apart from `buffs`, so a unit with stacks but no buffs must pass as
  // well.
  return kind === 'hero' || buffs.length > 0 || frostStacks > 0;
}

/** Assigns numbers to heroes in order of appearance, starting at 1; 0 means no hero. */
export class HeroTemplateTable {
  private readonly indexById = new Map<string, number>();

  /**
   * Asking for an unknown hero also registers it: the first id gets 1, the second 2, and the first
   * asked again gives 1. The next number comes from the map's size, so removing an entry would
   * lead to duplicates.
   */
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

/** Frames have three bits for the number. */
const MOST_WARDS_SENT = 7;

/** Details that are only sent to the hero's own player and to spectators. */
function buildSelfDetail(
  hero: Unit,
  { units, timeSec }: Pick<EntitySource, 'units' | 'timeSec'>,
): SelfDetail {
  const { skills, spells, stats } = hero;
  const skillLevels: number[] = [];
  // The entries have no names, only positions: skills in SKILL_KEYS order, two spells, the
  // inventory slots, then the trinket. A missing skill or spell therefore pushes 0 instead of
  // being left out, which would shift everything after it.
  const cooldownsDeci: number[] = [];
  for (const key of SKILL_KEYS) {
    skillLevels.push(skills?.[key].rank ?? 0);
    cooldownsDeci.push(toTenths(skills?.[key].cooldownRemaining ?? 0));
  }
  for (let slot = 0; slot < 2; slot++) cooldownsDeci.push(toTenths(spells?.[slot]?.cooldownRemaining ?? 0));
  for (let slot = 0; slot < INVENTORY_SLOT_COUNT; slot++) {
    cooldownsDeci.push(toTenths(getItemSlotCooldown(hero, slot)));
  }
  // The trinket's button is also used for a pioneer eye, which does not depend on the ward's cooldown.
  const trinketSec = holdsPioneerEye(hero, timeSec) ? 0 : getItemSlotCooldown(hero, TRINKET_INDEX);
  cooldownsDeci.push(toTenths(trinketSec));
  // Fractions are sent as whole hundredths: an `as` of 0.658 becomes 66 and a crit of 0.25 becomes
  // 25.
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
    wardCount: Math.min(MOST_WARDS_SENT, countWardsOf(hero, units)),
  };
}

/**
 * Goes by the owner in wardData and skips dead wards. Each call walks the whole unit list. The
 * caller caps the result, so nine wards are sent as 7.
 */
function countWardsOf(hero: Unit, units: readonly Unit[]): number {
  let count = 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind === 'ward' && unit.alive && unit.wardData?.ownerId === hero.id) count++;
  }
  return count;
}

function entityKindOf(kind: UnitKind): EntityKind {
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

// ---------------------------------------------------------------- other units

/** Includes the hero it is attacking. */
function setMinion(into: WireEntity, unit: Unit, source: EntitySource): void {
  const { minionData } = unit;
  into.subType = minionSubtypeFromType(minionData?.minionType);
  into.templateIdx = doctrineTemplateIdx(
    minionData?.doctrineTier,
    minionData?.doctrinePoints,
    minionData?.dominantStat,
  );
  // The hero in aggroHeroId comes first, then the attack target if it is a hero. A minion hitting
  // another minion sends 0.
  into.ownerId = minionData?.aggroHeroId ?? heroTargetOf(unit, source);
  setResource(into, unit);
}

function heroTargetOf({ autoAttack }: Unit, source: EntitySource): number {
  const { targetId } = autoAttack;
  // The target may be gone from the match; `getUnit` then yields undefined and the result is 0.
  return targetId && source.getUnit(targetId)?.kind === 'hero' ? targetId : 0;
}

function setMonster(into: WireEntity, unit: Unit, now: number): void {
  const { monsterData } = unit;
  // Epic is tested first, so a monster marked both epic and large is sent as 2.
  into.subType = monsterData?.isEpic ? 2 : monsterData?.isLarge ? 1 : 0;
  into.templateIdx = monsterData
    ? monsterTemplateWireId(monsterData.monsterType, monsterData.dragonElement)
    : 0;
  into.ownerId = monsterData?.aggroTargetId ?? 0;
  if (!monsterData) {
    setResource(into, unit);
    return;
  }
  // The default lies far below zero, so a monster without this value counts as having its eye
  // closed.
  const { monsterType, resetting, eyeOpenUntil = -999 } = monsterData;
  // Here mp holds packed status bits and maxMp the leash radius, not mana. A missing patience is
  // sent as 100, and a target of null or undefined both count as none.
  into.mp = packMonsterStatus(
    monsterData.patience ?? 100,
    resetting,
    (monsterData.aggroTargetId ?? null) !== null,
    monsterType === 'pioneer' && !resetting && now < eyeOpenUntil,
    monsterData.resetPhase === 'soft',
  );
  into.maxMp = Math.max(0, Math.round(monsterData.leashRadius));
}

/** The remaining lifetime of a temporary ward is sent in the field for mana. */
function setWard(into: WireEntity, unit: Unit, now: number): void {
  const { wardData } = unit;
  into.subType = wardData?.kind === 'control' ? 1 : wardData?.kind === 'farsight' ? 2 : 0;
  into.templateIdx = 0;
  into.ownerId = unit.ownerId ?? 0;
  // A ward with an infinite expiry has no remaining time to send and falls through to its ordinary
  // mana.
  if (wardData && wardData.expireAt < Infinity) {
    // In tenths of a second, capped at 65535. A ward placed at 60 that expires at 150 sends, at
    // time 100, mp 500 of maxMp 900.
    into.mp = Math.min(65535, Math.max(0, toTenths(wardData.expireAt - now)));
    into.maxMp = Math.min(65535, Math.max(1, toTenths(wardData.expireAt - wardData.placedAt)));
  } else setResource(into, unit);
}

function setResource(into: WireEntity, { mp, stats }: Unit): void {
  into.mp = Math.max(0, Math.round(mp));
  into.maxMp = Math.max(0, Math.round(stats.maxMp));
}

function setCast(into: WireEntity, { channelState, castState }: Unit, now: number): void {
  const running = channelState ?? castState;
  // Reset first, since neither branch below runs for an idle unit. Because 0 means no cast, a cast
  // in slot 3 is sent as 4. A channel takes precedence over a cast, both here and for the
  // remaining time.
  into.castSkillId = 0;
  if (channelState) {
    into.castSkillId = channelCastSkillId(channelState.kind, channelState.endTime - channelState.startTime);
  } else if (castState) into.castSkillId = castState.slot + 1;
  // Capped at 255, so anything longer than 25.5 seconds reads as 25.5. A cast whose end has passed
  // reads 0.
  into.castRemainDeci = running ? Math.min(255, Math.max(0, toTenths(running.endTime - now))) : 0;
}

function toTenths(seconds: number): number {
  return Math.round(seconds * 10);
}
