/*
 * Stacks buttons in a column whose place and spacing come from the touch HUD, and renders nothing
 * without one.
 */
import { actionColumnOf } from '#adventure/world-scene/touch-hud-bridge';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { Button } from '#ui/controls/button.tsx';

export interface HudAction {
  /**
   * Also the React key, so labels must differ within one list.
   */
  label: string;
  run(): void;
  disabled?: boolean;
}

/** Buttons for actions available at the current position. The first action is the lowest. */
export function HudActionButtons({ hud, actions }: { hud: TouchHud | null; actions: readonly HudAction[] }) {
  if (!hud) return null;
  const { top, step, ...box } = actionColumnOf(hud);
  // With a top of 300 and a step of 40, the buttons start at 300, 260 and 220.
  return actions.map(({ label, run, disabled }, index) => (
    <Button
      key={label}
      size="small"
      disabled={disabled}
      onClick={run}
      style={{
        ...box,
        position: 'absolute',
        top: top - index * step,
        minWidth: 0,
        padding: 0,
        opacity: disabled ? 0.75 : 1,
      }}
    >
      {label}
    </Button>
  ));
}
