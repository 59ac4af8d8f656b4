import type { CSSProperties, ReactNode } from 'react';
import { Badge } from '#ui/marks/badge.tsx';

/** A badge in a colour defined by the game's data. */
export function TintedChip({ color, children }: { color: string; children: ReactNode }) {
  const tones = { '--tone': color, '--tone-light': color, '--tone-deep': `${color}55` } as CSSProperties;
  return <Badge style={tones}>{children}</Badge>;
}
