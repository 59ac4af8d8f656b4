import { Arena, type ArenaSetup } from '#adventure/stage/arena/arena';
import { ArenaPanels } from '#adventure/stage/arena/arena-panels.tsx';
import type { StageLaunch } from '#adventure/stage/hub/stage-hub';
import { AdventureStage, type ControlWishes } from '#adventure/world-scene/adventure-stage.tsx';

export interface StageArenaProps extends Omit<ArenaSetup, 'ticket'>, ControlWishes {
  launch: StageLaunch;
  onAbort(): void;
}

/** The screen on which one run is played. The run is made when it mounts: another launch needs another mount. */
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
