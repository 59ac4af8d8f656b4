import type { ComponentProps } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useRecentChange } from './use-recent-change';

/** For so long, a new step takes no press that may have been meant for the one before. */
export const ASLEEP_MS = 800;

/**
 * Ends a step towards the match. The step before had its own button in the same place and may have ended by
 * itself, so a press that was meant for that one must not count here.
 */
export function CommitButton({ disabled, ...button }: ComponentProps<typeof Button>) {
  const hasJustAppeared = useRecentChange(true, ASLEEP_MS);
  return <Button variant="gold" size="large" disabled={disabled || hasJustAppeared} {...button} />;
}
