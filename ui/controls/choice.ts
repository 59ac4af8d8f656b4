import type { KeyboardEvent, ReactNode } from 'react';

export interface Option<Value> {
  value: Value;
  label: string;
  icon?: ReactNode;
  /** How many new things wait behind it; `true` is a plain dot, a text a short word. */
  badge?: number | boolean | string;
  disabled?: boolean;
}

/** What tabs, segments and selects have in common: one of several options is chosen. */
export interface ChoiceProps<Value> {
  /** Names the choice to assistive technology. */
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

/** The arrow keys choose the neighbour of the focused button, round the ends. */
export function walkChoices(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS.get(event.key);
  if (!step) return;
  event.preventDefault();
  const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>('button:enabled')];
  const next = buttons.at((buttons.indexOf(event.target as HTMLElement) + step) % buttons.length);
  next?.focus();
  next?.click();
}
