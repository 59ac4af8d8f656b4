import { BrowserPlatformAdapter } from '#client/platform/browser-adapter';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';

/** The given adapter, else the one that fits the scope the code runs in. */
export function choosePlatformAdapter(adapter?: PlatformAdapter | null): PlatformAdapter {
  if (adapter) return adapter;
  const hasPage = typeof document !== 'undefined' && typeof window !== 'undefined';
  return hasPage ? new BrowserPlatformAdapter() : new HeadlessPlatformAdapter();
}
