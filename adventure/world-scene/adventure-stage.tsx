import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import type { AdventureCanvases, AdventureView } from '#adventure/world-scene/adventure-view';
import type { HudLayoutStore } from '#shared/hud/hud-layout-store';
import styles from './adventure-stage.module.css';

/** How the player holds the controls. */
export interface ControlWishes {
  effectiveControlMode: 'pc' | 'mobile';
  hudLayoutStore: HudLayoutStore;
}

interface Adventure {
  readonly view: AdventureView;
  /** With a layout it is played by touch, without one by keys and mouse. */
  setTouchLayout(layout: HudLayoutStore['mobile'] | null): void;
  dispose(): void;
}

interface AdventureStageProps<Game extends Adventure> extends ControlWishes {
  /** What the console and the tools that play find it under. */
  name: string;
  /** Called once: another adventure needs another mount. */
  create(canvases: AdventureCanvases): Game;
  children(game: Game): ReactNode;
}

/** A full screen that an adventure draws on, with its panels over it. */
export function AdventureStage<Game extends Adventure>({
  name,
  create,
  children,
  effectiveControlMode,
  hudLayoutStore,
}: AdventureStageProps<Game>) {
  const host = useRef<HTMLDivElement>(null);
  const [first] = useState(() => create);
  const [game, setGame] = useState<Game>();

  useEffect(() => {
    // A canvas whose renderer was freed is not to be drawn on again.
    const canvases = { scene: document.createElement('canvas'), overlay: document.createElement('canvas') };
    host.current?.replaceChildren(canvases.scene, canvases.overlay);
    const made = first(canvases);
    setGame(made);
    Object.assign(window, { [name]: made });
    return () => {
      Object.assign(window, { [name]: undefined });
      made.dispose();
    };
  }, [first, name]);
  useEffect(
    () => game?.setTouchLayout(effectiveControlMode === 'mobile' ? hudLayoutStore.mobile : null),
    [game, effectiveControlMode, hudLayoutStore],
  );

  return (
    <main className={styles.stage} onMouseDownCapture={leaveKeysToHero}>
      <div ref={host} className={styles.canvases} />
      {game && children(game)}
    </main>
  );
}

/**
 * If a button kept the focus, it would react to the hero's keys. Windows are mounted elsewhere and keep the
 * normal behaviour.
 */
function leaveKeysToHero(event: MouseEvent<HTMLElement>): void {
  const { target, currentTarget } = event;
  if (target instanceof Element && currentTarget.contains(target) && target.closest('button'))
    event.preventDefault();
}
