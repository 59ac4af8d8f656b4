import { useState } from 'react';
import { WorldHud } from '#adventure/open-world/hud/world-hud.tsx';
import { OpenWorld, type OpenWorldSetup } from '#adventure/open-world/open-world';
import { readLocalSave } from '#adventure/open-world/saving/local-save';
import { AdventureStage, type ControlWishes } from '#adventure/world-scene/adventure-stage.tsx';

export interface OpenWorldProps extends Omit<OpenWorldSetup, 'initialSave'>, ControlWishes {
  onExit(): void;
}

/** The way into the open world. */
export function OpenWorldView(props: OpenWorldProps) {
  const [initialSave] = useState(() => readLocalSave(props.device));
  return <OpenWorldScreen {...props} initialSave={initialSave} />;
}

export function OpenWorldScreen({
  effectiveControlMode,
  hudLayoutStore,
  onExit,
  ...setup
}: OpenWorldProps & Pick<OpenWorldSetup, 'initialSave'>) {
  return (
    <AdventureStage
      name="openWorld"
      create={(canvases) => new OpenWorld(canvases, setup)}
      {...{ effectiveControlMode, hudLayoutStore }}
    >
      {(open) => <WorldHud {...{ open, onExit }} isTouch={effectiveControlMode === 'mobile'} />}
    </AdventureStage>
  );
}
