import { Arena, type ArenaSetup } from '#adventure/stage/arena/arena';
import { ArenaPanels } from '#adventure/stage/arena/arena-panels.tsx';
import type { StageLaunch } from '#adventure/stage/hub/stage-hub';
import { AdventureStage, type ControlWishes } from '#adventure/world-scene/adventure-stage.tsx';

export interface StageArenaProps extends Omit<ArenaSetup, 'ticket'>, ControlWishes {
  launch: StageLaunch;
  onAbort(): void;
}

/**
 * The screen for one run. The run is created when the component mounts, so every launch needs a new instance.
 */
export function StageArenaRunner({
  launch,
  effectiveControlMode,
  hudLayoutStore,
  onAbort,
  ...setup
}: StageArenaProps) {
  return (
    <AdventureStage
      name="arena"
      create={(canvases) => new Arena(canvases, { ...setup, ticket: launch })}
      {...{ effectiveControlMode, hudLayoutStore }}
    >
      {(arena) => (
        <ArenaPanels
          {...{ arena, launch, onAbort }}
          isTouch={effectiveControlMode === 'mobile'}
          keybinds={setup.keybinds}
        />
      )}
    </AdventureStage>
  );
}
