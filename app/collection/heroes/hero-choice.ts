import { create } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { selectHero, selectSkin } from '#app/shell/selections-model';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { UiHeroRecord, UiHeroSkin } from '#catalog/heroes/hero-record';
import type { SkillKey } from '#core/model/basics';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

interface HeroLook {
  /** Without one, the skin that the hero wears is shown. */
  skinId?: string;
  skillKey: SkillKey | 'P';
}

/** What the player is looking at, without having chosen it. */
export const useHeroLook = create<HeroLook>(() => ({ skinId: undefined, skillKey: 'Q' }));

export function forgetHeroLook(): void {
  useHeroLook.setState(useHeroLook.getInitialState());
}

/** Chooses the hero with the first skin. */
export function prepareHero(heroId: string): void {
  showHero(heroId);
  useHeroLook.setState({ skillKey: 'Q' });
  selectSkin(getUiHero(heroId).skins[0].id, heroId);
}

/** Chooses the hero, whose skin stays as it is. */
export function showHero(heroId: string, skinId?: string): void {
  useHeroLook.setState({ skinId });
  selectHero(heroId);
}

export function chooseSkin(hero: UiHeroRecord, skin: UiHeroSkin): void {
  const { id, nameZh, nameEn } = skin;
  const isLocked =
    apiClient.loggedIn && skin !== hero.skins[0] && !useAccount.getState().profile.ownedSkins.includes(id);
  useHeroLook.setState({ skinId: isLocked ? id : undefined });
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
