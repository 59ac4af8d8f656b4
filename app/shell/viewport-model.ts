import { create } from 'zustand';
import type { ControlMode } from '#app/settings/client-settings';
import { changeSettings, useSettings } from '#app/settings/settings-model';
import { isMobileDevice, isTouchDevice } from '#client/viewport/device-kind';
import { requestLandscapeOrientation } from '#client/viewport/landscape-lock';
import {
  getLogicalViewportSize,
  isPortraitViewport,
  setVirtualLandscapeActive,
  shouldShowLandscapePrompt,
} from '#client/viewport/virtual-landscape';

interface ViewportState {
  /** As the player sees the app, turned or not. */
  width: number;
  height: number;
  /** The one in force: the player's choice, else the device's. */
  controlMode: ControlMode;
  /** The app lies a quarter turn inside a portrait screen. */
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

/** Keeps the model in step with the window and the settings, for the life of the page. */
export function followViewport(): void {
  measure();
  addEventListener('resize', measure);
  useSettings.subscribe(measure);
  // A screen that has followed its phone upright is not locked: its player had better turn back than tilt the head.
  screen.orientation?.addEventListener('change', () => {
    if (screen.orientation.type.startsWith('portrait')) mayTurn = false;
    measure();
  });
}

export function forceVirtualLandscape(): void {
  mayTurn = true;
  measure();
}

/** Where the device will not turn its screen, the app turns itself. */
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
  setVirtualLandscapeActive(isTurned);
  // Neither a small window nor a laptop's touch screen takes the mouse from its player.
  const ownMode = isTouch && isMobileDevice() ? 'mobile' : 'pc';
  useViewport.setState({
    ...getLogicalViewportSize(),
    controlMode: controlPref === 'auto' ? ownMode : controlPref,
    isTurned,
    showsLandscapePrompt: shouldShowLandscapePrompt({
      width,
      height,
      controlPref,
      virtualLandscape: isTurned,
    }),
  });
}
