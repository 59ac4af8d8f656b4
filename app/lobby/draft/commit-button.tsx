import type { ComponentProps } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { ASLEEP_MS, useRecentChange } from '#ui/controls/use-recent-change';

/**
 * Ends a step towards the match. The step before had its own button in the same place and may have ended by
 * itself, so a press that was meant for that one must not count here.
 */
export function CommitButton({ disabled, ...button }: ComponentProps<typeof Button>) {
  const hasJustAppeared = useRecentChange(true, ASLEEP_MS);
  return <Button variant="gold" size="large" disabled={disabled || hasJustAppeared} {...button} />;
}
