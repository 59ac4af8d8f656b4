import { detectWebPlatform } from '#client/platform/web-platform-adapter';

/** Asks for the whole screen and holds it across. Browsers grant that only to a player's own press. */
export async function requestLandscapeOrientation(): Promise<'locked' | 'unsupported'> {
  if (typeof window === 'undefined' || typeof document === 'undefined') return 'unsupported';
  if (!document.fullscreenElement) await detectWebPlatform().requestFullscreen();
  try {
    await (screen.orientation as ScreenOrientation & { lock(to: string): Promise<void> }).lock('landscape');
    return 'locked';
  } catch {
    return window.innerWidth > window.innerHeight ? 'locked' : 'unsupported';
  }
}
