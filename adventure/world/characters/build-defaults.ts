import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';

/** Of no use outside a match. */
const MATCH_ONLY_SPELLS: readonly string[] = ['s_tp', 's_clarity', 's_snowball'];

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
  if (!profile) return ['s_flash', 's_ignite'];
  const usable = (id: string) =>
    MATCH_ONLY_SPELLS.includes(id) ? DEFAULTS[profile.archetype].spareSpell : id;
  const first = usable(profile.defaultSpells[0]);
  const second = usable(profile.defaultSpells[1]);
  if (first !== second) return [first, second];
  return ['s_flash', first === 's_flash' ? 's_ignite' : first];
}

export function defaultKeystone(heroId: string): string {
  return DEFAULTS[BotHeroProfiles.get(heroId)?.archetype ?? 'fighter'].keystone;
}
