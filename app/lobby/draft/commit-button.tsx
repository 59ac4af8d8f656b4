import type { ComponentProps } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useRecentChange } from './use-recent-change';

const ASLEEP_MS = 800;

/**
 * Ends the choice of a hero. The screen before had its own button in the same place and may have ended by
 * itself, so a press that was meant for that one must not lock a hero in.
 */
export function CommitButton({ disabled, ...button }: ComponentProps<typeof Button>) {
  const hasJustAppeared = useRecentChange(true, ASLEEP_MS);
  return <Button variant="gold" size="large" disabled={disabled || hasJustAppeared} {...button} />;
}
