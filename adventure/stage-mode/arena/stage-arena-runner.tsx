/*
 * Connects a launch to the common adventure stage, which is given a function that creates the
 * arena and then a function that renders the panels over it. Settings and callbacks that aren't
 * needed here travel on to the arena in setup.
 */
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { Arena, type ArenaSetup } from '#adventure/stage-mode/arena/arena';
import { ArenaPanels } from '#adventure/stage-mode/arena/arena-panels.tsx';
import type { StageLaunch } from '#adventure/stage-mode/hub/stage-hub';
import { AdventureStage, type ControlWishes } from '#adventure/world-scene/adventure-stage.tsx';

/**
 * The ticket is left out because the launch takes its place when the arena is created.
 */
export interface StageArenaProps extends Omit<ArenaSetup, 'ticket'>, ControlWishes {
  launch: StageLaunch;
  device: DeviceRecords;
  onAbort(): void;
  onOpenSettings(): void;
}

/**
 * The screen for one run. The run is created when the component mounts, so every launch needs a new instance.
 */
export function StageArenaRunner({
  launch,
  effectiveControlMode,
  hudLayoutStore,
  device,
  onAbort,
  onOpenSettings,
  ...setup
}: StageArenaProps) {
  return (
    <AdventureStage
      name="arena"
      create={(canvases) => new Arena(canvases, { ...setup, ticket: launch })}
      {...{ effectiveControlMode, hudLayoutStore }}
      settings={setup.settings}
      keybinds={setup.keybinds}
    >
      {(arena) => (
        <ArenaPanels
          {...{ arena, launch, device, onAbort, onOpenSettings }}
          isTouch={effectiveControlMode === 'mobile'}
          keybinds={setup.keybinds}
        />
      )}
    </AdventureStage>
  );
}
