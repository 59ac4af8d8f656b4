import { create } from 'zustand';
import type { ControlMode } from '#app/settings/client-settings';
import { changeSettings, useSettings } from '#app/settings/settings-model';
import { isMobileDevice, isTouchDevice } from '#client/viewport/device-kind';
import { requestLandscapeOrientation } from '#client/viewport/landscape-lock';
import {
  getLogicalViewportSize,
  isPortraitViewport,
  setLandscapePromptShown,
  setVirtualLandscapeActive,
  shouldShowLandscapePrompt,
} from '#client/viewport/virtual-landscape';

interface ViewportState {
  /** Size of the app from the player's view, also while it is rotated. */
  width: number;
  height: number;
  /** The chosen control mode, or that of the device if it is set to "auto". */
  controlMode: ControlMode;
  /** Whether the app is rotated by 90 degrees to fit a portrait screen. */
  isTurned: boolean;
  showsLandscapePrompt: boolean;
}

export const useViewport = create<ViewportState>(() => ({
  width: 1280,
  height: 720,
  controlMode: 'pc',
  isTurned: false,
  showsLandscapePrompt: false,
}));

let mayTurn = true;

/** Updates the model when the window or the settings change. */
export function followViewport(): void {
  measure();
  addEventListener('resize', measure);
  useSettings.subscribe(measure);
  // If the screen itself can rotate to portrait, the app is not rotated. The player is asked to turn the
  // device instead.
  screen.orientation?.addEventListener('change', () => {
    if (screen.orientation.type.startsWith('portrait')) mayTurn = false;
    measure();
  });
}

export function forceVirtualLandscape(): void {
  mayTurn = true;
  measure();
}

/** Rotates the app if the device cannot rotate its screen. */
export async function enterLandscape(): Promise<void> {
  if ((await requestLandscapeOrientation()) === 'unsupported') forceVirtualLandscape();
}

export function toggleControlMode(): void {
  changeSettings({ controlMode: useViewport.getState().controlMode === 'pc' ? 'mobile' : 'pc' });
}

function measure(): void {
  const { innerWidth: width, innerHeight: height } = window;
  const controlPref = useSettings.getState().settings.controlMode;
  const isTouch = isTouchDevice();
  const isTurned = mayTurn && isPortraitViewport(width, height) && (isTouch || controlPref === 'mobile');
  const showsLandscapePrompt = shouldShowLandscapePrompt({
    width,
    height,
    controlPref,
    virtualLandscape: isTurned,
  });
  setVirtualLandscapeActive(isTurned);
  setLandscapePromptShown(showsLandscapePrompt);
  // A small window or a laptop with a touch screen still uses the mouse.
  const ownMode = isTouch && isMobileDevice() ? 'mobile' : 'pc';
  useViewport.setState({
    ...getLogicalViewportSize(),
    controlMode: controlPref === 'auto' ? ownMode : controlPref,
    isTurned,
    showsLandscapePrompt,
  });
}
