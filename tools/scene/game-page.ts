import type { Page } from 'playwright-core';
import { createServer, preview } from 'vite';
import { launchBrowser, PATIENCE_MS } from './launch-browser.ts';

/** Environment variables with the addresses of servers that several pages share. */
export const BUILT_URL = 'VANTOR_BUILT_URL';
export const SOURCE_URL = 'VANTOR_SOURCE_URL';

export interface GamePage {
  page: Page;
  /** Errors that the page has thrown or logged. */
  errors: string[];
  close(): Promise<void>;
}

export interface GamePageOptions {
  path?: string;
  width?: number;
  height?: number;
  locale?: string;
  fromSource?: boolean;
  /** Another checkout whose built game is opened. */
  root?: string;
  /** Emulates a phone with a touch screen. */
  isPhone?: boolean;
  /** A script that runs before those of the page. */
  beforeScripts?: string;
}

/** Opens a page of the built game, or a development page from the sources, in its own Chromium. */
export async function openGame(options: GamePageOptions = {}): Promise<GamePage> {
  const { fromSource = false } = options;
  const sharedUrl = options.root ? undefined : process.env[fromSource ? SOURCE_URL : BUILT_URL];
  const server = sharedUrl ? undefined : await serveGame(fromSource, options.root);
  const browser = await launchBrowser();
  const page = await browser.newPage({
    viewport: { width: options.width ?? 1280, height: options.height ?? 720 },
    locale: options.locale,
    ...(options.isPhone && { hasTouch: true, isMobile: true }),
  });
  page.setDefaultTimeout(PATIENCE_MS);
  if (options.locale?.startsWith('en')) await page.addInitScript("localStorage.vantor_rift_locale = 'en-US'");
  if (options.beforeScripts) await page.addInitScript(options.beforeScripts);
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
  });
  await page.goto(`${sharedUrl ?? server?.url}/${options.path ?? ''}`);
  return {
    page,
    errors,
    close: async () => {
      await browser.close();
      await server?.close();
    },
  };
}

/** Serves the built game, or the sources. */
export async function serveGame(
  fromSource: boolean,
  root?: string,
): Promise<{ url: string; close(): Promise<void> }> {
  const server = fromSource
    ? await createServer({ logLevel: 'error', server: { port: 0, watch: null, hmr: false } })
    : await preview({ root, logLevel: 'error', preview: { port: 0, host: '127.0.0.1' } });
  if ('listen' in server) await server.listen();
  const address = server.httpServer?.address();
  if (!address || typeof address === 'string') throw new Error('The server has no port.');
  return { url: `http://127.0.0.1:${address.port}`, close: () => server.close() };
}
