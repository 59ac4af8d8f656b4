/*
 * Gives heroes, items and skills a simple picture made of a colour and a letter or sign. The tiles
 * look up their subject by id and hand its colour to the styles through one CSS variable, set by
 * tinted. Signs are chosen by what an item or skill does, so a new one gets a picture without an
 * entry of its own.
 */
import type { CSSProperties } from 'react';
import { describeItem } from '#app/plain-hud/item-words';
import { Sign, type SignName } from '#app/plain-hud/signs.tsx';
import { sayName } from '#app/plain-hud/texts';
import { getItemByNumericId } from '#core/content/catalogs/item-catalog';
import type { SkillData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { ItemDefinition } from '#core/model/items';

/** Pictures of heroes, skills and items until there are painted ones: a sign on their own colour. */

export function CharacterTile({ heroId, level }: { heroId: string | undefined; level?: number }) {
  // An unknown or absent hero still gets a tile, with a question mark and a muted green.
  const hero = HERO_DATA_TABLE.get(heroId ?? '');
  const name = sayName(hero?.name ?? '?');
  return (
    <div className="character" style={tinted(hero?.primaryColor ?? '#4b6a5a')} title={name}>
      <span>{name.slice(0, 1)}</span>
      {level !== undefined && <b>{level}</b>}
    </div>
  );
}

interface ItemTileProps {
  numericId: number;
  cooldownSec?: number;
  /** Of potions, wards and whatever else an item counts. */
  count?: number;
}

export function ItemTile({ numericId, cooldownSec = 0, count = 0 }: ItemTileProps) {
  const item = getItemByNumericId(numericId);
  // An id without an item is drawn as an empty place, so a row of tiles keeps its length.
  if (!item) return <span className="item empty" />;
  const [sign, color] = lookOf(item);
  return (
    <span className={`item ${item.category}`} style={tinted(color)} title={describeItem(item)}>
      <Sign name={sign} tint={color} />
      {count > 0 && <i>{count}</i>}
      {cooldownSec > 0.05 && <b>{Math.ceil(cooldownSec)}</b>}
    </span>
  );
}

/**
 * The cast is needed because the CSSProperties type has no custom properties.
 */
export function tinted(color: string): CSSProperties {
  return { '--tint': color } as CSSProperties;
}

/**
 * The first match wins, so the order is the rule: category goes before stats, and attack before
 * defence. An item with both ap and hp gets the staff, not the heart; one with none of these stats
 * gets the star.
 */
function lookOf({ id, category, stats }: ItemDefinition): readonly [SignName, string] {
  if (category === 'boots' || category === 'enchant') return ['boot', '#c9a35c'];
  if (category === 'trinket' || id.endsWith('ward')) return ['eye', '#e9c46a'];
  if (category === 'consumable') return ['flask', '#ee8fa0'];
  if (category === 'jungle') return ['flame', '#f0954a'];
  if (stats.ap) return ['staff', '#b493ff'];
  if (stats.ad) return ['sword', '#f2795c'];
  if (stats.as || stats.crit) return ['bow', '#f3b04e'];
  if (stats.armor) return ['shield', '#d8c37a'];
  if (stats.mr) return ['veil', '#62c7dd'];
  if (stats.hp) return ['heart', '#62d394'];
  return stats.mp ? ['drop', '#6aa8ff'] : ['star', '#9fd8c0'];
}

const SKILL_SIGNS: ReadonlyMap<string, SignName> = new Map([
  ['dash', 'dash'],
  ['blink_strike', 'star'],
  ['skillshot', 'shot'],
  ['cone_volley', 'fan'],
  ['targeted', 'aim'],
  ['aoe_self', 'whirl'],
  ['sanctuary', 'veil'],
]);

/**
 * A buff_heal says too little by itself, so it is told apart by its numbers: a shield first, then
 * damage, else the bolt. Any other behaviour goes through the table, and one that is not there
 * gets 'fall'.
 */
export function signOfSkill({ behavior = '', shieldAmount, damage }: SkillData): SignName {
  if (behavior !== 'buff_heal') return SKILL_SIGNS.get(behavior) ?? 'fall';
  return shieldAmount ? 'shield' : damage > 0 ? 'sword' : 'bolt';
}

/**
 * Keyed by spell id, since spells have no behaviour to judge by here.
 */
export const SPELL_SIGNS: ReadonlyMap<string, SignName> = new Map([
  ['s_flash', 'star'],
  ['s_ignite', 'flame'],
  ['s_tp', 'portal'],
  ['s_heal', 'cross'],
  ['s_barrier', 'shield'],
  ['s_exhaust', 'down'],
  ['s_cleanse', 'veil'],
  ['s_ghost', 'boot'],
  ['s_smite', 'bolt'],
  ['s_clarity', 'drop'],
  ['s_snowball', 'shot'],
]);
