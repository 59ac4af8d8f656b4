/*
 * Shows skill, spell and item icons as a drawn plate that gives way to the real picture. Each of
 * the three works out a picture address, a palette and the plate's ornaments from its ids, and
 * passes a glyph as the child of `LayeredIcon`. That component alone keeps state: which picture
 * has arrived, and whether it already covers the plate.
 */
import { memo, useId, useState } from 'react';
import { HERO_PALETTES } from '#catalog/heroes/hero-palettes';
import { SPELL_INFO } from '#catalog/spell-texts';
import { iconUrl, resolveItemIconCategory, skillIconThemeKey, spellIconKey } from '#ui/icons/icon-keys';
import { ITEM_ICON_PALETTES, SPELL_ICON_PALETTES } from '#ui/icons/icon-palettes';
import { IconPlate, type IconPlateProps } from '#ui/icons/icon-plate.tsx';
import type { IconProps } from '#ui/icons/icons.tsx';
import { drawItemGlyph, drawSkillGlyph, drawSpellGlyph } from '#ui/icons/plate-glyphs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import { square } from '#ui/theme/rem';
import styles from './layered-icons.module.css';

export type SkillIconSlot = 'Q' | 'W' | 'E' | 'R' | 'R2' | 'P';

/* Memoised, because the HUD renders several times a second and these icons seldom change. */

export const SkillIcon = memo(function SkillIcon({
  heroId,
  slot,
  ...box
}: IconProps & { heroId?: string | null; slot: SkillIconSlot }) {
  // Made per instance, not per skill, because the same skill can be on the page twice and the
  // plate's gradient ids must not clash.
  const id = `sk-${useId()}`;
  const theme = skillIconThemeKey(heroId);
  const palette = HERO_PALETTES.get(theme) ?? HERO_PALETTES.get('pk_jianxian')!;
  // 'R2' has a picture address of its own, ending in `_R2`, but its plate is that of 'R', with
  // ornaments and ring.
  const drawn = slot === 'R2' ? 'R' : slot;
  const plate = { id, palette, ornate: drawn === 'R', dashedRing: drawn === 'R' || drawn === 'P' };
  return (
    <LayeredIcon src={iconUrl('skills', `${theme}_${slot}`)} urgent {...plate} {...box}>
      {drawSkillGlyph(drawn, id, palette)}
    </LayeredIcon>
  );
});

export const SpellIcon = memo(function SpellIcon({ spellId, ...box }: IconProps & { spellId: string }) {
  const id = `sp-${useId()}`;
  const key = spellIconKey(spellId);
  const palette = SPELL_ICON_PALETTES.get(key) ?? SPELL_ICON_PALETTES.get('s_flash')!;
  return (
    <LayeredIcon src={iconUrl('spells', key)} urgent id={id} palette={palette} ornate dashedRing {...box}>
      {drawSpellGlyph(key, id)}
    </LayeredIcon>
  );
});

export const ItemIcon = memo(function ItemIcon({
  itemId,
  category,
  ...box
}: IconProps & { itemId: string; category?: string }) {
  const id = `it-${useId()}`;
  // A category from the caller wins over the id. Without one, 'i_bf' is 'basic' by its pattern,
  // and an id that matches no pattern is 'legendary', with gold colours, ornaments and ring.
  const family = resolveItemIconCategory(itemId, category);
  const plate = {
    id,
    palette: ITEM_ICON_PALETTES.get(family) ?? ITEM_ICON_PALETTES.get('basic')!,
    ornate: ['legendary', 'trinket'].includes(family),
    dashedRing: ['legendary', 'epic', 'enchant'].includes(family),
  };
  return (
    <LayeredIcon src={iconUrl('items', itemId)} {...plate} {...box}>
      {drawItemGlyph(itemId, id)}
    </LayeredIcon>
  );
});

export function SpellBadge(props: IconProps & { spellId: string; shape?: 'square' | 'circle' }) {
  const { spellId, size = 28, shape = 'square', className } = props;
  const { say } = useI18n();
  const { nameZh, nameEn } = SPELL_INFO.get(spellId) ?? SPELL_INFO.get('s_flash')!;
  return (
    <span
      className={classNames(styles.badge, className)}
      data-shape={shape}
      style={square(size)}
      title={say(nameZh, nameEn)}
    >
      <SpellIcon spellId={spellId} />
    </span>
  );
}

/**
 * Shows a drawn plate at once and fades the picture in over it, then removes the plate. A picture that is
 * already loaded is shown without a plate from the start, because gradients and dashed lines are the most
 * expensive things to paint. Without a size it fills its box.
 */
function LayeredIcon({
  src,
  urgent,
  size,
  className,
  ...plate
}: IconProps & IconPlateProps & { src: string; urgent?: boolean }) {
  // Undefined until the picture has loaded. Then `covers: false` means it is fading in over the
  // plate, and `covers: true` that the plate is gone.
  const [seen, setSeen] = useState<{ src: string; covers: boolean }>();
  // Setting state while rendering makes React start over at once with the new value. Otherwise a
  // new `src` would inherit `covers: true` and have no plate while it loads. The reset leaves
  // `seen` undefined, so this cannot loop.
  if (seen && seen.src !== src) setSeen(undefined);
  return (
    <span className={classNames(styles.icon, className)} style={size ? square(size) : undefined} aria-hidden>
      {!seen?.covers && <IconPlate {...plate} />}
      <Picture
        key={src}
        src={src}
        fetchPriority={urgent ? 'high' : 'auto'}
        ref={(image) => {
          // A failed picture is `complete` too, but has width 0, so the plate stays. The `!seen`
          // test keeps a later call from ending a fade that `onLoad` has begun.
          if (!seen && image?.complete && image.naturalWidth > 0) setSeen({ src, covers: true });
        }}
        className={seen ? (seen.covers ? undefined : styles.loaded) : styles.loading}
        onLoad={() => setSeen((known) => known ?? { src, covers: false })}
        onAnimationEnd={() => setSeen({ src, covers: true })}
      />
    </span>
  );
}
