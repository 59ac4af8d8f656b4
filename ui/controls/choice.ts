import type { KeyboardEvent, ReactNode } from 'react';

export interface Option<Value> {
  value: Value;
  label: string;
  icon?: ReactNode;
  /** A number of new things to see there; `true` shows a plain dot, a string is shown as it is. */
  badge?: number | boolean | string;
  disabled?: boolean;
}

/** The props that tabs, segmented controls and selects share: one of several options is selected. */
export interface ChoiceProps<Value> {
  /** The accessible name of the whole control. */
  label: string;
  options: readonly Option<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  className?: string;
}

const STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowUp', -1],
  ['ArrowRight', 1],
  ['ArrowDown', 1],
]);

/** The arrow keys select the option next to the focused one, and wrap around at both ends. */
export function selectByArrowKey(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS.get(event.key);
  if (!step) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const next = buttons.at((buttons.indexOf(event.target as HTMLElement) + step) % buttons.length);
  next?.focus();
  next?.click();
}
