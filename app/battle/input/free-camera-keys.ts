/*
 * Translates keys into actions for a spectator with a free camera. A press is offered to playback
 * keys, then to plain letters, fog views, held movement keys and finally digits, and the result
 * tells the caller whether the key was used up. Movement keys are kept as flags, and the whole set
 * goes to the camera after each change, so releases must be reported here as well. Several actions
 * prefer a callback of the HUD and fall back to the engine if there is none.
 */
import { heroesOf } from '#app/battle/hud/hero-estimates';
import type { PcInputController } from '#app/battle/input/pc-input-controller';
import { focusedHeroOf } from '#app/battle/observer/watched-match';
import type { FogViewMode } from '#shared/transport/battle-transport';

type FreeKey = 'w' | 'a' | 's' | 'd' | 'q' | 'e' | 'shift' | 'ctrl';

/**
 * The left and right variants share one flag, so releasing either of them clears it.
 */
const HELD_KEYS: ReadonlyMap<string, FreeKey> = new Map([
  ['KeyW', 'w'],
  ['KeyA', 'a'],
  ['KeyS', 's'],
  ['KeyD', 'd'],
  ['KeyQ', 'q'],
  ['KeyE', 'e'],
  ['ShiftLeft', 'shift'],
  ['ShiftRight', 'shift'],
  ['ControlLeft', 'ctrl'],
  ['ControlRight', 'ctrl'],
]);
const FOG_VIEWS: ReadonlyMap<string, FogViewMode> = new Map([
  ['F1', 'all'],
  ['F2', 'blue'],
  ['F3', 'red'],
]);
const TABS: ReadonlyMap<string, 'gold' | 'damage' | 'teamfight'> = new Map([
  ['KeyG', 'gold'],
  ['KeyX', 'damage'],
  ['KeyT', 'teamfight'],
]);
const SEEK_MS = 15_000;
const LONG_SEEK_MS = 60_000;
const HEROES_PER_SIDE = 5;

/** The keys of the free spectator camera. */
export class FreeCameraKeys {
  private readonly held = {
    w: false,
    a: false,
    s: false,
    d: false,
    q: false,
    e: false,
    shift: false,
    ctrl: false,
  };

  constructor(private readonly input: PcInputController) {}

  /** Returns false for keys that have no function here. */
  press(event: KeyboardEvent): boolean {
    const { engine } = this.input;
    const { code } = event;
    // Shift is left out on purpose of this test: letters keep their function with it.
    const isPlain = !event.ctrlKey && !event.altKey;
    // Letters with Ctrl or Alt fall through to the rules below. Movement keys have to work that
    // way, because Ctrl and Shift are held keys themselves.
    if (this.pressPlayback(event) || (isPlain && this.pressLetter(event))) return true;
    const fogView = FOG_VIEWS.get(code);
    if (fogView) {
      event.preventDefault();
      // The callback replaces the engine call; the default applies only if no callback is set.
      const { onSpectateFogView = (view: FogViewMode) => engine.setFogViewMode(view) } = this.input.callbacks;
      onSpectateFogView(fogView);
      return true;
    }
    const heldKey = HELD_KEYS.get(code);
    if (heldKey) {
      event.preventDefault();
      this.held[heldKey] = true;
      // A modifier alone doesn't move the camera, so it isn't reported as manual control.
      if (heldKey !== 'shift' && heldKey !== 'ctrl') engine.notifyManualCameraInput();
      engine.camera.setFreeKeys(this.held);
      return true;
    }
    if (!/^Digit\d$/.test(code)) return false;
    this.focusHero(Number(code.slice(5)));
    return true;
  }

  release(code: string): void {
    const heldKey = HELD_KEYS.get(code);
    if (!heldKey) return;
    this.held[heldKey] = false;
    this.input.engine.camera.setFreeKeys(this.held);
  }

  /**
   * Clears the flags in one go, so that no key stays held if its release event doesn't arrive.
   */
  letGo(): void {
    for (const key of Object.keys(this.held) as FreeKey[]) this.held[key] = false;
    this.input.engine.camera.setFreeKeys(this.held);
  }

  /** These keys work with any modifier. */
  private pressPlayback(event: KeyboardEvent): boolean {
    const { engine, callbacks } = this.input;
    const { code, repeat } = event;
    switch (code) {
      case 'Space':
        event.preventDefault();
        if (!repeat) callbacks.onReplayTogglePause?.();
        return true;
      case 'Home':
        engine.notifyManualCameraInput();
        engine.camera.resetFreeAngles();
        return true;
      case 'KeyH':
        if (!repeat) callbacks.onHudHideToggle?.();
        return true;
      case 'ArrowLeft':
      case 'ArrowRight': {
        event.preventDefault();
        // Key repeat is not filtered here, so holding an arrow keeps seeking. Left with Shift
        // gives -60000 ms per step.
        const step = event.shiftKey ? LONG_SEEK_MS : SEEK_MS;
        callbacks.onSpectateSeekDelta?.(code === 'ArrowLeft' ? -step : step);
        return true;
      }
      default:
        return false;
    }
  }

  private pressLetter(event: KeyboardEvent): boolean {
    const { engine, callbacks } = this.input;
    const { code, repeat } = event;
    const tab = TABS.get(code);
    if (tab) {
      // A repeat is still reported as handled, otherwise holding the key would pass it on to later
      // rules.
      if (!repeat) callbacks.onSpectateToggleTab?.(tab);
      return true;
    }
    switch (code) {
      case 'KeyO':
      case 'KeyV':
        event.preventDefault();
        if (!repeat) (callbacks.onSpectateToggleDirector ?? (() => engine.toggleDirector()))();
        return true;
      case 'KeyC':
        event.preventDefault();
        if (!repeat) (callbacks.onSpectateCycleDirectorStyle ?? (() => engine.cycleDirectorStyle()))();
        return true;
      case 'KeyK':
        event.preventDefault();
        if (!repeat) engine.nextCinematicShot();
        return true;
      case 'KeyN':
      case 'KeyP':
        if (!repeat) callbacks.onSpectateJumpBookmark?.(code === 'KeyN' ? 1 : -1);
        return true;
      case 'KeyF': {
        const snapshot = engine.getHudSnapshot();
        const focus = snapshot && focusedHeroOf(snapshot, snapshot.selectedTargetId);
        if (focus) engine.focusSpectateHero(focus.id, true);
        return true;
      }
      default:
        return false;
    }
  }

  /** Keys 1 to 5 select the blue heroes, 6 to 9 and 0 the red ones. */
  private focusHero(digit: number): void {
    const { engine } = this.input;
    const snapshot = engine.getHudSnapshot();
    // Shifts the digits so that 0 comes last: 1 gives place 0, 6 gives 5, and 0 gives 9. Places
    // from 5 up belong to red, where the remainder by 5 is the index, so 0 selects the fifth red
    // hero.
    const place = (digit + 9) % 10;
    const side = place < HEROES_PER_SIDE ? 'blue' : 'red';
    const team = snapshot ? heroesOf(snapshot).filter((hero) => hero.team === side) : [];
    const hero = team[place % HEROES_PER_SIDE];
    // Also covers a missing snapshot, which leaves the team empty.
    if (!hero) return;
    engine.focusSpectateHero(hero.id, false);
    this.input.select(hero.id);
  }
}
