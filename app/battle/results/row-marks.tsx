/*
 * Small pieces for drawing a player's row, kept together so that the stages agree on names, awards
 * and signs. The components depend on their props and the language, not on the results model.
 * Where the two layouts differ, isDesktop chooses between ornaments and plain badges or icons.
 */
import { heroName, unitName } from '#app/battle/hud/hud-texts';
import type { MatchResultRow } from '#app/battle/results/match-rows';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { TRAINING_DUMMY_NAME } from '#core/catalogs/content-names';
import { translate } from '#shared/text/translate';
import { MedalIcon, ObjectiveIcon } from '#ui/icons/icons.tsx';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { RibbonLabel } from '#ui/ornaments/plaques.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';

/* Parts of a player's row that several stages use. */

export function CardArt({ heroId, className }: { heroId: string; className?: string }) {
  return <Picture className={className} src={heroCardImageUrl(heroId)} alt={heroName(heroId)} />;
}

export function PlayerName({ row: { name, isBot } }: { row: MatchResultRow }) {
  // The name of a bot goes through unitName for display, while a person's name is shown as it is.
  return <b className={text.oneLine}>{isBot ? unitName(name) : name}</b>;
}

/** Undefined for practice dummies. */
export function playedHero({ name, heroId }: MatchResultRow): string | undefined {
  // A dummy is recognised by its name, as its row has a hero id too. Callers can drop the
  // undefined from their list of texts.
  return name === TRAINING_DUMMY_NAME ? undefined : heroName(heroId);
}

export function titledHeroName(heroId: string): string {
  const { nameZh, titleZh, nameEn } = getUiHero(heroId);
  // Only the Chinese text includes the hero's title.
  return say(`${nameZh} · ${titleZh}`, nameEn);
}

export function Award({
  row,
  isDesktop,
  label,
}: {
  row: MatchResultRow;
  isDesktop: boolean;
  label?: string;
}) {
  if (!row.isMvp && !row.isSvp) return null;
  // If a row had both marks, MVP would win, here as well as in the colours below.
  const kind = row.isMvp ? 'mvp' : 'svp';
  // A label replaces the letters MVP or SVP, and also makes the desktop ribbon one size larger.
  const shown = label ?? kind.toUpperCase();
  if (isDesktop)
    return <RibbonLabel label={shown} variant={row.isMvp ? 'gold' : 'purple'} size={label ? 'sm' : 'xs'} />;
  return (
    <Badge tone={row.isMvp ? 'gold' : 'violet'}>
      <MedalIcon kind={kind} size={16} />
      {shown}
    </Badge>
  );
}

export function Titles({ titles }: { titles: readonly string[] }) {
  // The title serves as the key, so a row must not hold the same title twice.
  return titles.map((title) => <Badge key={title}>{translate(title)}</Badge>);
}

export function LikeSign({ isDesktop }: { isDesktop: boolean }) {
  return isDesktop ? <LineGlyphIcon name="salute" /> : <ObjectiveIcon kind="thumbs_up" size={18} />;
}
