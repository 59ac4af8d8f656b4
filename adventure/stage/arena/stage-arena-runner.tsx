import { useEffect, useRef, useState } from 'react';
import { Arena, type ArenaSetup } from '#adventure/stage/arena/arena';
import { ArenaPanels } from '#adventure/stage/arena/arena-panels.tsx';
import type { StageLaunch } from '#adventure/stage/hub/stage-hub';
import type { HudLayoutStore } from '#shared/hud/hud-layout-store';
import styles from './arena.module.css';

export interface StageArenaProps extends Omit<ArenaSetup, 'ticket'> {
  launch: StageLaunch;
  effectiveControlMode: 'pc' | 'mobile';
  hudLayoutStore: HudLayoutStore;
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
  const host = useRef<HTMLDivElement>(null);
  const [first] = useState({ ...setup, ticket: launch });
  const [arena, setArena] = useState<Arena>();
  const isTouch = effectiveControlMode === 'mobile';

  useEffect(() => {
    // A canvas whose renderer was freed is not to be drawn on again.
    const canvases = { scene: document.createElement('canvas'), overlay: document.createElement('canvas') };
    host.current?.replaceChildren(canvases.scene, canvases.overlay);
    const made = new Arena(canvases, first);
    setArena(made);
    // For the console, and for tools that play.
    Object.assign(window, { arena: made });
    return () => {
      Object.assign(window, { arena: undefined });
      made.dispose();
    };
  }, [first]);
  useEffect(
    () => arena?.setTouchLayout(isTouch ? hudLayoutStore.mobile : null),
    [arena, isTouch, hudLayoutStore],
  );

  return (
    <main className={styles.arena}>
      <div ref={host} className={styles.canvases} />
      {arena && <ArenaPanels {...{ arena, launch, isTouch, onAbort }} keybinds={setup.keybinds} />}
    </main>
  );
}
