/*
 * Turns the loose facts about a hit into a tag, an optional key and a label for the player. The
 * decision is a chain in which the first match wins: fountain, a label supplied by the caller,
 * basic attack, turret, then the key, and last the bare flags. Keys are looked up as exact
 * catalogue entries before their prefixes are tried, and then among the hero's skills. The order
 * of the tests is therefore part of the result, and moving one changes how hits are grouped.
 */
import {
  DAMAGE_SOURCE_LABELS,
  RUNE_NAMES_ZH,
  SUMMONER_SPELL_TRACE_NAMES,
} from '#core/catalogs/content-names';
import { getItemDef } from '#core/catalogs/item-catalog';
import { findSkillForSourceKey } from '#core/combat/skill-keys';
import { SKILL_KEYS } from '#core/model/basics';
import type { ActiveCastLabel, DamageSourceInfo, DamageSourceTag } from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';

/** What is known of the source of a hit; absent flags count as false. */
export interface DamageSourceFacts {
  source: Unit | null;
  sourceKey?: string;
  sourceLabel?: string;
  isAutoAttack?: boolean;
  isAbility?: boolean;
  isDoT?: boolean;
  isProc?: boolean;
  isSummonerSpell?: boolean;
  isFountainLaser?: boolean;
  activeCast?: ActiveCastLabel;
}

/** Names the source of a hit for the player: what kind of thing it was, its id, and a Chinese label. */
export function classifyDamageSource(info: DamageSourceFacts): DamageSourceInfo {
  const { source, sourceLabel, activeCast } = info;
  if (info.isFountainLaser) {
    return { tag: 'fountain', key: 'fountain_laser', label: sourceLabel ?? '泉水禁制激光' };
  }
  // The running cast lends its skill id only to plain ability hits. Without this test, a basic
  // attack or proc landing during a cast would be booked under that skill.
  const ownCast = info.isAbility && !info.isAutoAttack && !info.isProc ? activeCast : undefined;
  const key = info.sourceKey ?? ownCast?.skillId;
  if (sourceLabel) return named(tagOfLabelled(info), key, sourceLabel);
  if (info.isAutoAttack) return named('auto_attack', key ?? 'auto_attack', attackLabel(source));
  // Reached only by turret hits that are not flagged as basic attacks; flagged ones were tagged
  // 'auto_attack' just above.
  if (source?.kind === 'turret') return named('turret', key ?? 'turret_shot', '防御塔攻击');
  return key ? classifyKey(key, info) : classifyWithoutKey(info);
}

/**
 * Leaves the key property out altogether when there is none, instead of setting it to undefined.
 */
function named(tag: DamageSourceTag, key: string | undefined, label: string): DamageSourceInfo {
  return key === undefined ? { tag, label } : { tag, key, label };
}

/**
 * The label is already settled, so only the tag is chosen. A summoner spell that burns over time
 * stays 'summoner', because that flag is tested before isDoT.
 */
function tagOfLabelled(info: DamageSourceFacts): DamageSourceTag {
  if (info.isAutoAttack) return 'auto_attack';
  if (info.isSummonerSpell) return 'summoner';
  if (info.isDoT) return 'dot';
  if (info.source?.kind === 'turret') return 'turret';
  return info.isAbility ? 'ability' : 'other';
}

function attackLabel(source: Unit | null): string {
  if (source?.kind === 'minion') return '小兵普攻';
  return source?.kind === 'monster' ? '野怪普攻' : '普通攻击';
}

function classifyKey(key: string, info: DamageSourceFacts): DamageSourceInfo {
  const isItemKey = key.startsWith('i_') || key.startsWith('c_');
  const lasting = info.isDoT ? 'dot' : undefined;
  const fixedLabel = DAMAGE_SOURCE_LABELS.get(key);
  // Exact entries come first, so a listed key never reaches the prefix rules below. A listed item
  // key is tagged 'dot' if the hit is a damage over time, otherwise 'item_proc'.
  if (fixedLabel !== undefined) {
    const tag = info.isSummonerSpell ? 'summoner' : (lasting ?? (isItemKey ? 'item_proc' : 'other'));
    return { tag, key, label: fixedLabel };
  }
  if (key.startsWith('red_burn')) return { tag: 'dot', key, label: '红Buff灼烧' };
  if (key.startsWith('elder_burn')) return { tag: 'dot', key, label: '远古龙灼烧' };
  // Has to stand before the general 's_' rule, which would also match this key and tag it
  // 'summoner' even without the flag.
  if (key.startsWith('s_ignite')) {
    return { tag: info.isSummonerSpell ? 'summoner' : 'dot', key, label: '仙术·焚天灼烧' };
  }
  if (key.startsWith('r_k_') || key.startsWith('r_m_')) {
    return { tag: 'rune_proc', key, label: catalogLabel('符文', key, RUNE_NAMES_ZH.get(key)) };
  }
  if (isItemKey) return { tag: 'item_proc', key, label: catalogLabel('装备', key, getItemDef(key)?.name) };
  if (key.startsWith('s_')) {
    return { tag: 'summoner', key, label: catalogLabel('仙术', key, SUMMONER_SPELL_TRACE_NAMES.get(key)) };
  }
  // The cast's label is used only if the cast belongs to this very key; a lingering effect of
  // another skill is looked up in the hero's definition.
  const skillLabel =
    info.activeCast?.skillId === key ? info.activeCast.label : heroKeyLabel(info.source, key);
  if (skillLabel !== undefined) return { tag: lasting ?? 'ability', key, label: skillLabel };
  const tag = lasting ?? (info.isProc ? 'item_proc' : info.isAbility ? 'ability' : 'other');
  // An unrecognised key serves as its own label, so the hit can still be told apart.
  return { tag, key, label: key };
}

/**
 * A key the catalogue does not know is shown in brackets, so the label is never left without a
 * name.
 */
function catalogLabel(word: string, key: string, name: string | undefined): string {
  return name === undefined ? `${word}(${key})` : `${word}·${name}`;
}

/** A key made from the id of one of the hero's skills, or from its passive. */
function heroKeyLabel(source: Unit | null, key: string): string | undefined {
  const hero = source?.heroDef;
  if (!source || !hero) return undefined;
  const found = findSkillForSourceKey(source, key);
  if (found !== undefined) {
    const slot = SKILL_KEYS[found.slot]!;
    // A rank that is missing or 0 is shown as level 1.
    const label = `[${slot}] ${found.def.name} Lv.${source.skills?.[slot].rank || 1}`;
    // The rest of a longer key is kept as a suffix: with skill id 'ada_q', the key 'ada_q_burn'
    // ends in ' · burn'. The extra 1 skips the separator, which takes the key to begin with the
    // id.
    return key === found.def.id ? label : `${label} · ${key.slice(found.def.id.length + 1)}`;
  }
  const isPassive = key.includes('_p_') || key.endsWith('_p');
  return isPassive ? `被动·${hero.passive?.name ?? key}` : undefined;
}

/**
 * The flags can overlap, so the most specific are tested first: an ability that deals damage over
 * time is reported as 'dot'.
 */
function classifyWithoutKey(info: DamageSourceFacts): DamageSourceInfo {
  if (info.isSummonerSpell) return { tag: 'summoner', label: '仙术伤害' };
  if (info.isDoT) return { tag: 'dot', label: '持续伤害' };
  if (info.isAbility) return { tag: 'ability', label: info.activeCast?.label ?? '技能伤害' };
  if (info.isProc) return { tag: 'item_proc', label: '特效触发伤害' };
  return { tag: 'other', label: info.source ? `${info.source.name} 攻击` : '环境伤害' };
}
