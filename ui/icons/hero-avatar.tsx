/*
 * Draws a hero's face inside a coloured ring. `HeroAvatar` looks up the hero and the worn skin,
 * picks one frame palette from them and the props, and builds the ring's inline style from it. The
 * face is the portrait where `hasPicture` finds one, otherwise the card picture, with the hero's
 * initial as the fallback.
 */
import { memo } from 'react';
import { heroCardImageUrl, heroPortraitUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { AVATAR_FRAME_PALETTES, type AvatarFrame } from '#ui/icons/icon-palettes';
import type { IconProps } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { hasPicture } from '#ui/pictures/built-pictures';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import { rem, square } from '#ui/theme/rem';
import styles from './hero-avatar.module.css';

interface HeroAvatarProps extends IconProps {
  heroId: string | null | undefined;
  skinId?: string | null;
  /** "gold" for the player, "blue" or "red" by side, "select" for a seat that is picking, or a reward's rarity. */
  frame?: AvatarFrame;
  active?: boolean;
  accentHex?: string;
  shape?: 'circle' | 'square';
}

/** From this size on, the ring is drawn double and with its ornaments. */
const FRAMED_SIZE = 34;

export const HeroAvatar = memo(function HeroAvatar(props: HeroAvatarProps) {
  const {
    heroId,
    skinId,
    size = 48,
    frame = 'default',
    active,
    accentHex,
    shape = 'circle',
    className,
  } = props;
  const { say } = useI18n();
  const hero = getUiHero(heroId);
  const name = say(hero.nameZh, hero.nameEn);
  const skin = hero.skins.find(({ id }) => id === skinId);
  const rarity = skin?.tier === 'legendary' || skin?.tier === 'epic' ? skin.tier : undefined;
  // `active` beats everything, then an epic or legendary skin, then the requested frame: a
  // legendary skin in a 'blue' seat gets the legendary ring, and gold while active.
  const variant = active ? 'gold' : (rarity ?? frame);
  const { outer, inner, glow } = AVATAR_FRAME_PALETTES[variant];
  const framed = size >= FRAMED_SIZE;
  // The padding lets the gradient show around the face, which makes the ring. `accentHex` and the
  // skin's accent replace only the middle colour, not the glow. At size 48 the glow is 0.28 × 48 =
  // 13.44, rounded to 13.
  const ring = {
    ...square(size),
    padding: framed ? 2 : 1,
    background: `linear-gradient(155deg, ${inner}, ${accentHex ?? skin?.accent ?? outer} 52%, #2c1e09)`,
    boxShadow: variant === 'default' ? undefined : `0 0 ${rem(Math.round(0.28 * size))} ${glow}`,
  };
  // The suffixes `eb` and `f5` add an alpha value, so both hero colours must be six-digit hex. The
  // initial grows with the avatar: size 64 gives 24, size 48 gives 18.
  const crest = {
    fontSize: rem((size * 24) / 64),
    background: `radial-gradient(72% 72% at 35% 28%, ${hero.accentColor}eb, ${hero.secondaryColor}f5 55%, #09101f)`,
  };
  const portrait = heroPortraitUrl(hero.id);
  return (
    <span className={classNames(styles.avatar, className)} data-shape={shape} style={ring}>
      <span className={styles.face}>
        <Picture
          src={hasPicture(portrait) ? portrait : heroCardImageUrl(hero.id)}
          alt={name}
          className={hasPicture(portrait) ? undefined : styles.card}
          fallback={
            <span role="img" aria-label={name} className={styles.crest} style={crest}>
              {name.charAt(0)}
            </span>
          }
        />
      </span>
      {framed && (
        <Picture
          src={`/assets/ui/kit/avatar_frame_${variant === 'legendary' || variant === 'epic' ? 'legendary' : 'gold'}.png`}
          className={styles.mounts}
        />
      )}
    </span>
  );
});
