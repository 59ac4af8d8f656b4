import type { Page } from 'playwright-core';
import { createServer, preview } from 'vite';
import { launchBrowser } from './launch-browser.ts';

export interface GamePage {
  page: Page;
  /** Errors that the page threw or logged. */
  errors: string[];
  close(): Promise<void>;
}

export interface GamePageOptions {
  path?: string;
  width?: number;
  height?: number;
  locale?: string;
  fromSource?: boolean;
  /** A phone, which is played by touch. */
  isPhone?: boolean;
  /** Runs in the page before its own scripts. */
  beforeScripts?: string;
}

/** Serves the built game, or the sources for pages that are no part of it, and opens it in Chromium. */
export async function openGame(options: GamePageOptions = {}): Promise<GamePage> {
  const server = options.fromSource
    ? await createServer({ logLevel: 'error', server: { port: 0, watch: null, hmr: false } })
    : await preview({ logLevel: 'error', preview: { port: 0, host: '127.0.0.1' } });
  if ('listen' in server) await server.listen();
  const address = server.httpServer?.address();
  if (!address || typeof address === 'string') throw new Error('The preview server has no port.');
  const browser = await launchBrowser();
  const page = await browser.newPage({
    viewport: { width: options.width ?? 1280, height: options.height ?? 720 },
    locale: options.locale,
    ...(options.isPhone && { hasTouch: true, isMobile: true }),
  });
  if (options.locale?.startsWith('en')) await page.addInitScript("localStorage.vantor_rift_locale = 'en-US'");
  if (options.beforeScripts) await page.addInitScript(options.beforeScripts);
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });
  await page.goto(`http://127.0.0.1:${address.port}/${options.path ?? ''}`);
  return {
    page,
    errors,
    close: async () => {
      await browser.close();
      await server.close();
    },
  };
}
