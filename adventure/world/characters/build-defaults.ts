/*
 * Chooses the spells, keystone and item presets that a hero starts with. Each choice begins with
 * the hero's bot profile and is then adapted to the open world: match spells are exchanged by
 * archetype, and items without use there are dropped and replaced from a fallback build. Heroes
 * without a profile still get a complete result. The returned arrays are new, so a character may
 * change its own without affecting the tables here.
 */
import { deepCopy } from '#adventure/common/stored-values';
import { getItemDef } from '#core/catalogs/item-catalog';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';
import { DEFAULT_SPELLS, withFlashSecond } from '#core/model/spells';

/** Of little or no use outside matches. */
const MATCH_SPELLS: readonly string[] = ['s_tp', 's_clarity', 's_snowball'];

const DEFAULTS: Record<BotArchetype, { spareSpell: string; keystone: string }> = {
  marksman: { spareSpell: 's_heal', keystone: 'r_k_tempo' },
  assassin: { spareSpell: 's_ignite', keystone: 'r_k_shock' },
  mage: { spareSpell: 's_ignite', keystone: 'r_k_comet' },
  tank: { spareSpell: 's_ghost', keystone: 'r_k_grasp' },
  support: { spareSpell: 's_ignite', keystone: 'r_k_aery' },
  fighter: { spareSpell: 's_ignite', keystone: 'r_k_conq' },
};

export function defaultSummonerSpells(heroId: string): [string, string] {
  const profile = BotHeroProfiles.get(heroId);
  if (!profile) return [...DEFAULT_SPELLS];
  // For a mage with s_tp and s_ignite, s_tp becomes s_ignite, so both slots now hold the same
  // spell. The comparison below must therefore come after the exchange.
  const usable = (id: string) => (MATCH_SPELLS.includes(id) ? DEFAULTS[profile.archetype].spareSpell : id);
  const first = usable(profile.defaultSpells[0]);
  const second = usable(profile.defaultSpells[1]);
  if (first !== second) return withFlashSecond([first, second]);
  // Resolves a duplicate: two s_ignite become s_ignite and s_flash. If both are s_flash, the first
  // one gives way to s_ignite.
  return [first === 's_flash' ? 's_ignite' : first, 's_flash'];
}

export function defaultKeystone(heroId: string): string {
  return DEFAULTS[BotHeroProfiles.get(heroId)?.archetype ?? 'fighter'].keystone;
}

export interface BuildPreset {
  name: string;
  items: string[];
}

export const PRESET_LIMITS = { count: 3, nameLength: 18, items: 6 } as const;

const FALLBACK_BUILD = ['i_boot_tabi', 'i_bc', 'i_ie', 'i_bt', 'i_lw', 'i_ga'];

/** The presets offered for a hero: its own build and two others. */
const PRESET_SETS = {
  ap: {
    ownName: '推荐法爆神装',
    others: [
      { name: '极速金身秒杀', items: ['i_boot_sorc', 'i_lich', 'i_rab', 'i_void', 'i_qiankun', 'i_banshee'] },
      { name: '法坦持久拉扯', items: ['i_boot_merc', 'i_qiankun', 'i_banshee', 'i_rab', 'i_void', 'i_wm'] },
    ],
  },
  tank: {
    ownName: '推荐重装开团',
    others: [
      { name: '反甲日炎肉搏', items: ['i_boot_tabi', 'i_sun', 'i_thorn', 'i_rand', 'i_banshee', 'i_wm'] },
      { name: '黑煞半肉战神', items: ['i_boot_merc', 'i_bc', 'i_sun', 'i_rand', 'i_msci', 'i_ga'] },
    ],
  },
  other: {
    ownName: '推荐核心神装',
    others: [
      { name: '暴击吸血极致', items: ['i_boot_zerk', 'i_ie', 'i_bow', 'i_bt', 'i_lw', 'i_msci'] },
      { name: '穿甲半肉单挑', items: ['i_boot_tabi', 'i_bc', 'i_botrk', 'i_lw', 'i_rand', 'i_ga'] },
    ],
  },
};

export function defaultBuildPresets(heroId: string): BuildPreset[] {
  const profile = BotHeroProfiles.get(heroId);
  const own = (profile?.buildOrder ?? FALLBACK_BUILD).filter(isOfUseInTheWorld);
  // Leaves out fallback items that clash with the hero's own. If own is i_boot_sorc and i_ie, then
  // i_ie is dropped as a duplicate and i_boot_tabi as a second pair of boots.
  const spare = FALLBACK_BUILD.filter((id) => !own.some((held) => rulesOut(held, id)));
  // Own items come first, so the cut at six removes spares before it removes anything from the
  // hero's build order. In the example above, the four remaining spares fill the build to exactly
  // six.
  const items = [...own, ...spare].slice(0, PRESET_LIMITS.items);
  const physical = profile?.archetype === 'tank' ? PRESET_SETS.tank : PRESET_SETS.other;
  // The damage profile has priority over the archetype: a tank with the 'ap' profile gets the ap
  // set.
  const { ownName, others } = profile?.damageProfile === 'ap' ? PRESET_SETS.ap : physical;
  // The other presets are copied because PRESET_SETS is shared by all heroes, and editing a
  // character's preset would otherwise change it for everyone.
  return [{ name: ownName, items }, ...deepCopy(others)];
}

/** A build has each item once, and only one of a group, such as boots. */
function rulesOut(heldId: string, itemId: string): boolean {
  // Without the check for undefined, two different items that both have no group would count as
  // members of the same one.
  const group = getItemDef(itemId)?.limitGroup;
  return heldId === itemId || (group !== undefined && getItemDef(heldId)?.limitGroup === group);
}

function isOfUseInTheWorld(itemId: string): boolean {
  const item = getItemDef(itemId);
  return !!item && !item.notDirectlyPurchasable && item.category !== 'jungle' && item.category !== 'support';
}
