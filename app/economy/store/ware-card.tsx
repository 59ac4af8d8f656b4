/*
 * Lays out one product as a card: art on top, then badges, name, detail and the buttons passed as
 * children. It holds no state and knows nothing of prices or ownership; the caller decides those
 * through the props.
 */
import type { CSSProperties, ReactNode } from 'react';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import type { Tone } from '#ui/theme/tone';
import styles from './store.module.css';

interface WareCardProps {
  /** The art of a hero fills the card; other pictures are centred. */
  art: { heroId: string; tint?: string } | { picture: ReactNode };
  tone: Tone;
  badges: ReactNode;
  name: string;
  detail: string;
  /** The buttons for getting the product. */
  children: ReactNode;
}

export function WareCard({ art, tone, badges, name, detail, children }: WareCardProps) {
  // Only hero art can carry a tint. Without one, React leaves out the `--tint` property, while
  // `data-tinted` is still written as "false" for the styles to match. The cast is needed because
  // `CSSProperties` has no custom properties.
  const tint = 'heroId' in art ? art.tint : undefined;
  return (
    <article
      aria-label={name}
      className={styles.ware}
      data-tone={tone}
      data-tinted={Boolean(tint)}
      style={{ '--tint': tint } as CSSProperties}
    >
      <div className={styles.art}>
        {'heroId' in art ? (
          <Picture
            src={heroCardImageUrl(art.heroId)}
            className={styles.cardArt}
            fallback={<HeroAvatar heroId={art.heroId} size={72} />}
          />
        ) : (
          art.picture
        )}
      </div>
      <header>{badges}</header>
      <strong className={text.oneLine} title={name}>
        {name}
      </strong>
      <small>{detail}</small>
      <footer>{children}</footer>
    </article>
  );
}

/**
 * Card tone by rarity. Other rarities have no entry, so a caller needs a tone of its own for them.
 */
export const RARITY_TONES = { legendary: 'gold', epic: 'violet', rare: 'azure' } as const;
