import { detectWebPlatform } from '#client/platform/web-platform-adapter';

/**
 * Switches to fullscreen and locks the landscape orientation. Browsers only allow this when the player has
 * just pressed something.
 */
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
