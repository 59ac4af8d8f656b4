import { type Browser, chromium } from 'playwright-core';
import { findOrInstallBrowser } from '../run/browser.mjs';

/** Time limit for any action in a page, which draws in software on a possibly busy machine. */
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
