import { parseArgs } from 'node:util';
import type { Visitor } from '../tour/visitor.ts';
import { walkTour } from '../tour/walk.ts';
import { lockIn, seeLobby, startMode } from '../tour/ways-in.ts';

/*
 * What a first visit downloads from the local server up to the gate, the lobby and a battle:
 *
 *   npx vite build && npx tsx tools/bench/first-visit.ts [--as phone-en] [--files 20]
 *
 * The release that the browser keeps for later visits is not included.
 */

const { values } = parseArgs({
  options: { as: { type: 'string', default: 'desktop-zh' }, files: { type: 'string', default: '20' } },
});
const arrived: { path: string; bytes: number }[] = [];
const faults = await walkTour([{ name: 'first-visit', walk }], [values.as]);
for (const fault of faults) console.log(`FAULT ${fault}`);
process.exit(faults.length > 0 ? 1 : 0);

async function walk(visitor: Visitor): Promise<void> {
  const { page } = visitor;
  // Without cache storage, the page does not keep a release.
  await page.addInitScript('delete window.caches');
  page.context().on('requestfinished', async (request) => {
    const { responseBodySize: bytes } = await request.sizes();
    arrived.push({ path: new URL(request.url()).pathname, bytes });
  });
  await visitor.open();
  await visitor.see('游客进入', 'Play as guest');
  await report(visitor, 'the gate');
  await visitor.see(/\d+ ms/);
  await visitor.press('游客进入', 'Play as guest');
  await seeLobby(visitor);
  await report(visitor, 'the lobby');
  await startMode(visitor, '问道台', 'Solo Duel');
  await lockIn(visitor);
  await report(visitor, 'a battle');
}

async function report({ page }: Visitor, place: string): Promise<void> {
  await page.waitForLoadState('networkidle');
  const files = arrived.splice(0).sort((a, b) => b.bytes - a.bytes);
  const kilobytes = (bytes: number) => `${Math.round(bytes / 1024)} KB`.padStart(8);
  const total = files.reduce((sum, { bytes }) => sum + bytes, 0);
  console.log(`\n${kilobytes(total)} in ${files.length} files up to ${place}`);
  for (const { path, bytes } of files.slice(0, Number(values.files)))
    console.log(`${kilobytes(bytes)}  ${path}`);
}
