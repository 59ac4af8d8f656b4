/*
 * Turns a hero record into a picker tile: picture, role, rarity or difficulty, name, and a veil
 * when the hero is banned. `HeroCard` settles the language, the lock and the colours first, then
 * hands the lock and the click to `Card` and layers the rest inside it. It keeps no state, so
 * selection and bans come from the caller on each render.
 */
import type { CSSProperties } from 'react';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { ROLE_NAMES_ZH, type UiHeroRecord } from '#catalog/heroes/hero-record';
import { Card } from '#ui/controls/card.tsx';
import {
  HERO_RARITY_BADGES,
  type HeroCardRarity,
  ROLE_ACCENT_COLORS,
  rarityOfHero,
} from '#ui/heroes/hero-marks';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-card.module.css';

interface HeroCardProps {
  hero: UiHeroRecord;
  selected?: boolean;
  /**
   * Locks the tile as `disabled` does, but also lays the veil over it and takes away the ban tag.
   */
  banned?: boolean;
  disabled?: boolean;
  /** The picker is choosing bans, so available heroes are labelled as such. */
  banMode?: boolean;
  isZh?: boolean;
  /** A shorter tile without the hero's title. */
  compact?: boolean;
  /**
   * Left out, it comes from `rarityOfHero`, which never returns 'classic'. The difficulty pips
   * therefore appear only when the caller passes 'classic' and the tile is not compact.
   */
  rarity?: HeroCardRarity;
  onClick?: () => void;
}

/** The tile of the hero pickers. It fills the width of its grid cell. */
export function HeroCard({
  hero,
  selected = false,
  banned = false,
  disabled = false,
  banMode = false,
  isZh = true,
  compact = false,
  rarity = rarityOfHero(hero),
  onClick,
}: HeroCardProps) {
  const name = isZh ? hero.nameZh : hero.nameEn;
  // A locked tile is not drawn as selected, even if `selected` is still true from before the ban.
  const locked = banned || disabled;
  // Custom properties are inherited, so elements inside the card can read both colours.
  // `CSSProperties` has no such names, hence the cast.
  const colors = { '--accent': hero.accentColor, '--role': ROLE_ACCENT_COLORS[hero.role] } as CSSProperties;
  return (
    <Card
      selected={selected && !locked}
      disabled={locked}
      onClick={onClick}
      style={colors}
      className={classNames(styles.hero, compact && styles.compact, banned && styles.banned)}
    >
      <span className={styles.face}>
        <Picture
          src={heroCardImageUrl(hero.id)}
          alt={name}
          className={styles.art}
          fallback={
            <span className={classNames(styles.art, styles.initial)} aria-hidden="true">
              {name[0]}
            </span>
          }
        />
        <span className={styles.top}>
          <span className={styles.role}>
            <Picture src={`/assets/icons/roles/${hero.role}.webp`} />
            {isZh ? ROLE_NAMES_ZH[hero.role] : hero.role}
          </span>
          {rarity === 'classic' ? (
            !compact && <DifficultyPips difficulty={hero.difficulty} isZh={isZh} />
          ) : (
            <span className={styles.rarity} data-rarity={rarity}>
              {HERO_RARITY_BADGES[rarity][isZh ? 'zh' : 'en']}
            </span>
          )}
        </span>
        <span className={styles.words}>
          <span className={styles.name} lang={isZh ? 'zh' : 'en'}>
            {name}
          </span>
          {!compact && <span className={styles.title}>{isZh ? hero.titleZh : hero.titleEn}</span>}
          {banMode && !banned && <span className={styles.banTag}>{isZh ? '点击禁用' : 'BAN'}</span>}
        </span>
      </span>
      {banned && (
        <span className={styles.veil}>
          <LineGlyphIcon name="ban" size={24} />
          {isZh ? '已禁用' : 'BANNED'}
        </span>
      )}
    </Card>
  );
}

const PIPS = [1, 2, 3];

/**
 * Difficulty 2 lights pips 1 and 2 and reads "2/3". React writes `data-lit` as "true" or "false"
 * on each pip, so a style has to test the value and not just the attribute's presence.
 */
function DifficultyPips({ difficulty, isZh }: { difficulty: number; isZh: boolean }) {
  const label = `${isZh ? '上手难度' : 'Difficulty'} ${difficulty}/${PIPS.length}`;
  return (
    <span className={styles.pips} role="img" aria-label={label} title={label}>
      {PIPS.map((pip) => (
        <i key={pip} data-lit={pip <= difficulty} />
      ))}
    </span>
  );
}
