/*
 * Shows a hero's skins as cards, with the story of the skin on display below them and a way to the
 * store. A click passes the skin to `chooseSkin`; this view keeps no state of its own, so the
 * selection moves only when the parent passes another `shown`.
 */
import layout from '#app/collection/prep/prep.module.css';
import { openPanel } from '#app/shell/shell-model';
import { getHeroGuideProfile } from '#catalog/heroes/hero-guides';
import type { UiHeroRecord, UiHeroSkin } from '#catalog/heroes/hero-record';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import { chooseSkin } from './hero-choice';
import styles from './heroes.module.css';

/**
 * Needs an entry for each tier a skin can have, since the view reads `tone` without a check. `as
 * const` keeps the tones as literal types instead of plain strings.
 */
const SKIN_RARITY_LABELS = {
  classic: { zh: '经典', en: 'Classic', tone: 'plain' },
  epic: { zh: '史诗', en: 'Epic', tone: 'violet' },
  legendary: { zh: '传说', en: 'Legendary', tone: 'gold' },
  collector: { zh: '典藏', en: 'Collector', tone: 'cinnabar' },
} as const;

export function SkinsView({ hero, shown }: { hero: UiHeroRecord; shown: UiHeroSkin }) {
  const { say, translate } = useI18n();
  // Stories exist in Chinese only, so the text goes through `translate`, unlike the names, which
  // come in both languages. A skin without a story gets no paragraph.
  const lore = getHeroGuideProfile(hero.id).skinLoreZh.get(shown.id);
  return (
    <div className={layout.page}>
      {hero.skins.map((skin) => {
        // The same tone colours the card and its badge. The card is selected by identity, so
        // `shown` must be the very object from `hero.skins`: a copy with the same id would leave
        // every card unselected.
        const rarity = SKIN_RARITY_LABELS[skin.tier];
        return (
          <Card
            key={skin.id}
            tone={rarity.tone}
            selected={skin === shown}
            className={styles.skin}
            onClick={() => chooseSkin(hero, skin)}
          >
            <Picture src={hero.splashUrl} />
            <span className={layout.line}>
              <Badge tone={rarity.tone}>{say<string>(rarity.zh, rarity.en)}</Badge>
              <b>{say(skin.nameZh, skin.nameEn)}</b>
            </span>
          </Card>
        );
      })}
      {lore && <p className={text.soft}>{translate(lore)}</p>}
      <Button onClick={() => openPanel('store')}>{say('前往仙宝阁', 'Visit the store')}</Button>
    </div>
  );
}
