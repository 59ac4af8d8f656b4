import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import type { AdventureCanvases, AdventureView } from '#adventure/world-scene/adventure-view';
import {
  type AdventureSettings,
  adventureQuality,
  createAdventureTouchHud,
} from '#adventure/world-scene/touch-hud-bridge';
import type { FrameLoop } from '#client/pacing/frame-loop';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import type { TouchHudCallbacks } from '#client/touch-hud/touch-hud-callbacks';
import type { HudLayoutStore } from '#shared/hud/hud-layout-store';
import type { HudSceneMode } from '#shared/hud/hud-scene-config';
import type { KeybindMap } from '#shared/input/keybinds';
import { warnBeforeLeaving } from '#ui/files/warn-before-leaving';
import { useI18n } from '#ui/language/use-i18n';
import { Empty } from '#ui/surfaces/list.tsx';
import styles from './adventure-stage.module.css';

/** The player's settings, which may change at any time. */
export interface PlayerWishes {
  settings: AdventureSettings;
  keybinds: KeybindMap;
}

export interface ControlWishes extends PlayerWishes {
  effectiveControlMode: 'pc' | 'mobile';
  hudLayoutStore: HudLayoutStore;
}

interface Adventure {
  readonly view: AdventureView;
  readonly loop: FrameLoop;
  /** Holds the player's settings. */
  readonly setup: PlayerWishes;
  readonly sceneMode: HudSceneMode;
  /** What the touch controls do. */
  readonly touchOrders: TouchHudCallbacks;
  dispose(): void;
}

interface AdventureStageProps<Game extends Adventure> extends ControlWishes {
  /** The global name under which developer tools can access the adventure. */
  name: string;
  /** Called once. A new adventure needs a new instance of the component. */
  create(canvases: AdventureCanvases): Game;
  children(game: Game): ReactNode;
}

/** The full-screen view of an adventure with its panels. */
export function AdventureStage<Game extends Adventure>({
  name,
  create,
  children,
  effectiveControlMode,
  hudLayoutStore,
  settings,
  keybinds,
}: AdventureStageProps<Game>) {
  const host = useRef<HTMLDivElement>(null);
  const [first] = useState(() => create);
  const [game, setGame] = useState<Game>();

  useEffect(() => {
    // Canvases cannot be used again after their renderer has been disposed, so new ones are created.
    const canvases = { scene: document.createElement('canvas'), overlay: document.createElement('canvas') };
    host.current?.replaceChildren(canvases.scene, canvases.overlay);
    const made = first(canvases);
    setGame(made);
    Object.assign(window, { [name]: made });
    // Ctrl+W upgrades a skill, but in most browsers it also closes the page.
    const letPageGo = warnBeforeLeaving();
    return () => {
      letPageGo();
      Object.assign(window, { [name]: undefined });
      made.dispose();
    };
  }, [first, name]);
  useEffect(() => {
    if (!game) return;
    adoptWishes(game, { settings, keybinds });
    setTouchLayout(game, effectiveControlMode === 'mobile' ? hudLayoutStore.mobile : null);
  }, [game, effectiveControlMode, hudLayoutStore, settings, keybinds]);

  return (
    <div className={styles.stage} onMouseDownCapture={leaveKeysToHero}>
      <div ref={host} className={styles.canvases} />
      {game && <PictureNotice view={game.view} />}
      {game && children(game)}
    </div>
  );
}

/** Covers the canvas while it has lost its graphics context, but not the panels, through which one may leave. */
function PictureNotice({ view: { canvases, renderer } }: { view: AdventureView }) {
  const { say } = useI18n();
  const [trouble, setTrouble] = useState(() => renderer.getTrouble());
  useEffect(() => {
    const look = () => setTrouble(renderer.getTrouble());
    const changes = ['webglcontextlost', 'webglcontextrestored'];
    for (const change of changes) canvases.scene.addEventListener(change, look);
    return () => {
      for (const change of changes) canvases.scene.removeEventListener(change, look);
    };
  }, [canvases, renderer]);
  if (!trouble) return null;
  const { title, advice } = PICTURE_TROUBLES[trouble];
  return (
    <div className={styles.blind} role="alert">
      <Empty glyph="warning" title={say(...title)} hint={say(...advice)} />
    </div>
  );
}

function adoptWishes({ view, loop, setup }: Adventure, wishes: PlayerWishes): void {
  Object.assign(setup, wishes);
  view.setQuality(adventureQuality(wishes.settings.quality));
  loop.setFpsCap(wishes.settings.fpsCap);
}

/** Switches to touch controls, or without a layout to keyboard and mouse. */
function setTouchLayout(game: Adventure, layoutProfile: HudLayoutStore['mobile'] | null): void {
  const { view, setup, sceneMode, touchOrders } = game;
  const { width, height } = view;
  const wishes = layoutProfile && { ...setup, layoutProfile, sceneMode, width, height };
  view.setTouchHud(wishes && createAdventureTouchHud(wishes, touchOrders));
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
