/*
 * Offers the skins of a hero as labelled choices. The caller owns the chosen skin: a press only
 * reports the new id, and `skinId` has to change in return.
 */
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';

interface SkinChipsProps {
  heroId: string;
  skinId: string;
  onSelect: (skinId: string) => void;
}

export function SkinChips({ heroId, skinId, onSelect }: SkinChipsProps) {
  const { say } = useI18n();
  const options = getUiHero(heroId).skins.map(({ id, nameZh, nameEn }) => ({
    value: id,
    label: say(nameZh, nameEn),
  }));
  return <Segmented label={say('皮肤', 'Skin')} options={options} value={skinId} onChange={onSelect} />;
}
