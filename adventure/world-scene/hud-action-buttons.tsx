import { actionRowOf } from '#adventure/world-scene/touch-hud-bridge';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { Button } from '#ui/controls/button.tsx';

export interface HudAction {
  label: string;
  run(): void;
  disabled?: boolean;
  /** Whether the action starts when the button is touched, not when it is released. */
  isUrgent?: boolean;
}

/**
 * Buttons for actions available at the current position, below the touch controls. The first action is the
 * outermost.
 */
export function HudActionButtons({ hud, actions }: { hud: TouchHud | null; actions: readonly HudAction[] }) {
  if (!hud) return null;
  const { left, step, ...box } = actionRowOf(hud);
  return actions.map(({ label, run, disabled, isUrgent }, index) => (
    <Button
      key={label}
      size="small"
      disabled={disabled}
      onPointerDown={isUrgent && !disabled ? run : undefined}
      // Clicks with a detail of 0 come from a keyboard.
      onClick={({ detail }) => (!isUrgent || detail === 0) && run()}
      style={{
        ...box,
        position: 'absolute',
        left: left + index * step,
        minWidth: 0,
        padding: 0,
        opacity: disabled ? 0.75 : 1,
      }}
    >
      {label}
    </Button>
  ));
}
