import { create } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { selectHero, selectSkin } from '#app/shell/selections-model';
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import {
  type HeroRole,
  ROLE_NAMES_ZH,
  type UiHeroRecord,
  type UiHeroSkin,
} from '#catalog/heroes/hero-record';
import { isFoundBy } from '#shared/text/text-search';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

const HERO_ROLE_FILTERS = ['ALL', 'Fighter', 'Assassin', 'Mage', 'Marksman', 'Tank', 'Support'] as const;
export type HeroRoleFilter = HeroRole | 'ALL';

/** A skin that the player is looking at without having chosen it. */
export const useSkinPreview = create<{ skinId?: string }>(() => ({}));

export function roleFilterOptions() {
  return HERO_ROLE_FILTERS.map((value) => ({
    value,
    label: value === 'ALL' ? say('全部', 'All') : say<string>(ROLE_NAMES_ZH[value], value),
  }));
}

export function filterHeroes(role: HeroRoleFilter, search = ''): UiHeroRecord[] {
  return UI_HEROES.filter(
    (hero) =>
      (role === 'ALL' || hero.role === role) &&
      isFoundBy(search, [
        hero.nameZh,
        hero.nameEn,
        hero.titleZh,
        hero.lanesZh,
        hero.race,
        hero.speciesZh,
        hero.factionZh,
      ]),
  );
}

/** Chooses the hero with the first skin. */
export function prepareHero(heroId: string): void {
  useSkinPreview.setState({ skinId: undefined });
  selectHero(heroId);
  selectSkin(getUiHero(heroId).skins[0].id, heroId);
}

export function chooseSkin(hero: UiHeroRecord, skin: UiHeroSkin): void {
  const { id, nameZh, nameEn } = skin;
  const isLocked =
    apiClient.loggedIn && skin !== hero.skins[0] && !useAccount.getState().profile.ownedSkins.includes(id);
  useSkinPreview.setState({ skinId: isLocked ? id : undefined });
  if (isLocked) {
    showToast(
      say(
        `当前仅预览【${nameZh}】（尚未拥有，前往仙宝阁获取后可穿戴出战）`,
        `Previewing locked skin: ${nameEn}`,
      ),
    );
    return;
  }
  selectSkin(id, hero.id);
  showToast(say(`已切换出战外观：【${nameZh}】`, `Equipped skin: ${nameEn}`));
}
