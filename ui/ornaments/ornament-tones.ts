/** Gold for the player or a win, jade for allies, cinnabar for enemies or a defeat. */
export type OrnamentTone = 'gold' | 'jade' | 'cinnabar';
/**
 * Each component gives these names its own measure: "md" is 20 for a corner bracket and 52 for the
 * flourish of a title plaque.
 */
export type OrnamentSize = 'sm' | 'md' | 'lg';

export interface OrnamentProps {
  size?: OrnamentSize;
  tone?: OrnamentTone;
  className?: string;
}

/**
 * The `Record` makes the compiler ask for an entry when a tone is added, so a lookup by tone needs
 * no fallback.
 */
export const BRACKET_TONES: Record<OrnamentTone, { main: string; hi: string; gem: string }> = {
  gold: { main: 'var(--gold)', hi: 'var(--gold-light)', gem: 'var(--jade)' },
  jade: { main: 'var(--jade)', hi: 'var(--jade-light)', gem: 'var(--gold-light)' },
  cinnabar: { main: 'var(--cinnabar)', hi: 'var(--cinnabar-light)', gem: 'var(--gold-light)' },
};

/**
 * The lines use the same variables as in `BRACKET_TONES`, but the gems of jade and cinnabar are
 * the plain gold, not the light one.
 */
export const ORNAMENT_TONES: Record<OrnamentTone, { bright: string; main: string; gem: string }> = {
  gold: { bright: 'var(--gold-light)', main: 'var(--gold)', gem: 'var(--jade)' },
  jade: { bright: 'var(--jade-light)', main: 'var(--jade)', gem: 'var(--gold)' },
  cinnabar: { bright: 'var(--cinnabar-light)', main: 'var(--cinnabar)', gem: 'var(--gold)' },
};
