import type { ItemDefinition } from '#core/model/items';
import type { TextPair } from '#shared/text/text-pair';

/** Also true of the heroes who are met in adventures. */
const BLOWS_ARE_SKILLS: TextPair = [
  '在此受到的攻击都算技能，不算普攻，也不会暴击。',
  'Blows here count as skills, not basic attacks, and never crit.',
];
export const BEASTS_ARE_NO_HEROES: TextPair = [
  '妖兽不算英雄，也不算小兵。',
  'Beasts are neither heroes nor minions.',
];
const NO_TEAMWORK: TextPair = [
  '此地无法助益同伴，也无隐形之物。',
  "It can't help companions here, and nothing is hidden.",
];
/** What is different in trials and in the open world, by passive or active. */
const NOTES: ReadonlyMap<string, TextPair> = new Map([
  ['act_ward_control', NO_TEAMWORK],
  ['act_ward_stealth', NO_TEAMWORK],
  ['p_ench_capt', NO_TEAMWORK],
  ['p_sup1', NO_TEAMWORK],
  ['p_boot_tabi', BLOWS_ARE_SKILLS],
  ['p_cold_steel', BLOWS_ARE_SKILLS],
  ['p_rand', BLOWS_ARE_SKILLS],
  ['p_thorn', BLOWS_ARE_SKILLS],
  ['p_bc', BEASTS_ARE_NO_HEROES],
  ['p_collector', BEASTS_ARE_NO_HEROES],
  ['p_doran_ring', BEASTS_ARE_NO_HEROES],
  ['p_doran_shield', BEASTS_ARE_NO_HEROES],
  ['p_ench_furor', BEASTS_ARE_NO_HEROES],
  ['p_gargoyle_fortify', BEASTS_ARE_NO_HEROES],
  ['p_glory_mejai', BEASTS_ARE_NO_HEROES],
  ['p_glory_seal', BEASTS_ARE_NO_HEROES],
  ['p_gw_magic', BEASTS_ARE_NO_HEROES],
  ['p_gw_phys', BEASTS_ARE_NO_HEROES],
  ['p_winter_aura', BEASTS_ARE_NO_HEROES],
  ['p_banshee', ['对妖兽只抵挡控制，不抵挡伤害。', 'Against beasts it stops control, not damage.']],
]);

/** Where the item does less in an adventure than its text promises. */
export function beastNotesOf({ passives = [], uniquePassives = [], active }: ItemDefinition): TextPair[] {
  const notes = [...uniquePassives, ...passives, active?.id ?? ''].map((effect) => NOTES.get(effect));
  return [...new Set(notes)].filter((note) => note !== undefined);
}
