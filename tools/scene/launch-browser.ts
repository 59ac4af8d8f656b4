import { type Browser, chromium } from 'playwright-core';
import { findOrInstallBrowser } from '../run/browser.mjs';

/** How long a page may take for anything: it draws with a processor that it may share. */
export const PATIENCE_MS = 120_000;

/** A Chromium that draws 3D without a graphics card. */
export function launchBrowser(moreArgs: readonly string[] = []): Promise<Browser> {
  return chromium.launch({
    executablePath: findOrInstallBrowser(),
    args: [
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--disable-background-networking',
      ...moreArgs,
    ],
  });
}
