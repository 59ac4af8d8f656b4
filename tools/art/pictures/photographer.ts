/*
 * Answers a shot from a JSON file on disk when the same shot was taken before with the same
 * manifest, and otherwise draws it in a studio page. That page opens on the first miss and serves
 * all later ones, so a run that finds everything on disk never starts it. Callers end with close,
 * which does nothing if no page was opened.
 */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { type GamePage, openGame } from '../../scene/game-page';
import type { Cutout, Shot } from '../studio/cutouts';

const KEPT = '.cache/cutouts';

/** Takes cutouts in Chromium and keeps them until the shot or the model files change. */
export class Photographer {
  private readonly catalog = readFileSync('public/assets/manifest.json');
  private studio?: GamePage;

  async take(shot: Shot): Promise<Cutout> {
    const order = JSON.stringify(shot);
    const file = `${KEPT}/${createHash('sha1').update(this.catalog).update(order).digest('hex')}.json`;
    if (existsSync(file)) return JSON.parse(readFileSync(file, 'utf8'));
    this.studio ??= await openGame({ path: 'tools/art/studio/cutouts.html', fromSource: true });
    const { page, errors } = this.studio;
    await page.waitForFunction('window.drawCutout', undefined, { timeout: 90_000 });
    const cutout: Cutout = await page.evaluate(`drawCutout(${order})`);
    // Checked before the write, so a cutout from a page that reported errors is not kept.
    if (errors.length > 0) throw new Error(`The studio failed at ${order}: ${errors.join('\n')}`);
    mkdirSync(KEPT, { recursive: true });
    writeFileSync(file, JSON.stringify(cutout));
    return cutout;
  }

  async close(): Promise<void> {
    await this.studio?.close();
  }
}
