import { BrowserPlatformAdapter } from '#client/platform/browser-adapter';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** The given adapter, or else the one for the environment in which the code runs. */
export function choosePlatformAdapter(adapter?: PlatformAdapter | null): PlatformAdapter {
  if (adapter) return adapter;
  const hasPage = typeof document !== 'undefined' && typeof window !== 'undefined';
  return hasPage ? new BrowserPlatformAdapter() : new HeadlessPlatformAdapter();
}
