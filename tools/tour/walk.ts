/*
 * Takes every given route through a shared browser, one visitor at a time, and gathers pictures
 * and faults. Each walk gets its own server and data folder, and fills a visit record that the
 * visitor is handed at arrival. The record's pictures go into a contact sheet for the route and
 * then one for the whole tour, while its faults are returned with route and visitor in front.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { startLocalServer } from '#server/local-server';
import { writeSheet } from '../scene/contact-sheet.ts';
import { launchBrowser } from '../scene/launch-browser.ts';
import { print } from '../terminal/report-text.ts';
import type { NamedRoute } from './route.ts';
import { type Visit, Visitor } from './visitor.ts';
import { VISITOR_KINDS } from './visitor-kinds.ts';

const ALBUM = '.cache/tour';

/** A microphone that beeps once a second; the browser allows it without asking. */
const FAKE_MICROPHONE = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];

/**
 * Browsers do the same on machines without a graphics card, because emulating one takes seconds for a single
 * page.
 */
const PLAIN_PAGES = '--disable-gpu-compositing';

/** Walks each route once as each kind of visitor, and returns all faults. */
export async function walkTour(
  routes: readonly NamedRoute[],
  visitorNames: readonly string[],
  { isFlat = false } = {},
): Promise<string[]> {
  const browser = await launchBrowser(isFlat ? [...FAKE_MICROPHONE, PLAIN_PAGES] : FAKE_MICROPHONE);
  const faults: string[] = [];
  const pictures: string[] = [];
  for (const route of routes) {
    const folder = join(ALBUM, route.name);
    // Emptied once per route, before the visitors, so pictures of stops that no longer exist do
    // not linger.
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
    const ofRoute: string[] = [];
    for (const visitorName of visitorNames) {
      const { isPhone } = VISITOR_KINDS.get(visitorName)!;
      // A route whose only is 'phone' skips visitors with isPhone false; without only, every
      // visitor walks it.
      if (route.only && route.only !== (isPhone ? 'phone' : 'desktop')) continue;
      const start = Date.now();
      const visit = await walkRoute(browser, route, visitorName, isFlat);
      faults.push(...visit.faults.map((fault) => `${route.name}, ${visitorName}: ${fault}`));
      ofRoute.push(...visit.pictures);
      const seconds = Math.round((Date.now() - start) / 1000);
      print(`${route.name}, ${visitorName}: ${visit.pictures.length} stops in ${seconds} s, in ${folder}/`);
    }
    await writeSheet(ofRoute, `${folder}.jpg`);
    pictures.push(...ofRoute);
  }
  await browser.close();
  await writeSheet(pictures, join(ALBUM, 'all.jpg'));
  return faults;
}

async function walkRoute(
  browser: Browser,
  route: NamedRoute,
  visitorName: string,
  isFlat: boolean,
): Promise<Visit> {
  const dataDir = mkdtempSync(join(tmpdir(), 'tour-'));
  // Port 0 lets the system pick a free port.
  const server = await startLocalServer({ port: 0, dataDir, pageDir: 'dist' });
  const visit: Visit = {
    browser,
    server,
    kind: VISITOR_KINDS.get(visitorName)!,
    isFlat,
    // Stop 'result' becomes result.<visitor>.png in the route's folder, so visitors do not
    // overwrite each other's pictures.
    pictureOf: (stop) => join(ALBUM, route.name, `${stop}.${visitorName}.png`),
    pictures: [],
    faults: [],
  };
  const visitor = await Visitor.arrive(visit);
  try {
    await route.walk(visitor);
  } catch (error) {
    // A broken walk becomes a fault, and the tour goes on with the next visitor.
    visit.faults.push(String(error));
    // If this last picture fails too, the first error still stands.
    await visitor.stop('where-it-broke').catch(() => {});
  }
  // The browser outlives the walk, so its contexts are closed here, before their server and its
  // data go.
  for (const context of browser.contexts()) await context.close();
  await server.close();
  rmSync(dataDir, { recursive: true, force: true });
  return visit;
}
