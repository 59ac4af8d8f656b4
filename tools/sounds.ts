/**
 * Renders all cues, all music and ten seconds of a real teamfight offline in Chromium:
 * `npx tsx tools/sounds.ts [OUT_DIR]`. Writes them as WAV files with a sheet of spectrograms. Fails if a
 * sound is silent, clips, clicks at its start or end, equals another one, or leaves audio nodes connected.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createServer } from 'vite';
import { launchBrowser } from './scene/launch-browser.ts';
import type { Take } from './sounds/studio.ts';
import { listenToTeamfight } from './sounds/teamfight.ts';

const FAULTS: Record<string, (take: Take) => boolean> = {
  silent: ({ loudnessDb }) => loudnessDb < -50,
  clips: ({ peak }) => peak >= 1,
  clicks: ({ edge }) => edge > 0.005,
  'equals another': ({ nearest }) => nearest !== undefined && nearest[1] < 0.3,
  'leaves nodes': ({ leftConnected }) => leftConnected > 0,
};

const [outDir = '.cache/sounds'] = process.argv.slice(2);
await mkdir(outDir, { recursive: true });
const teamfight = await listenToTeamfight();
const server = await createServer({
  logLevel: 'error',
  configFile: false,
  optimizeDeps: { noDiscovery: true },
  server: { port: 0, watch: null, hmr: false },
});
await server.listen();
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: { width: 1580, height: 1710 } });
  page.on('pageerror', (error) => console.error(error));
  await page.goto(`${server.resolvedUrls!.local[0]}tools/sounds/studio.html`);
  const takes = await page.evaluate<Take[]>(`renderAll(${JSON.stringify(teamfight)})`);
  await page.screenshot({ path: join(outDir, 'spectrograms.png') });
  for (const take of takes) {
    const { name, peak, loudnessDb, nearest } = take;
    await writeFile(join(outDir, `${name}.wav`), wavOf(take));
    const faults = Object.keys(FAULTS).filter((fault) => FAULTS[fault]!(take));
    const likeness = nearest ? `nearest ${nearest[0]} ${nearest[1].toFixed(1)}` : '';
    console.log(
      name.padEnd(25),
      `peak ${peak.toFixed(2)}`,
      `${loudnessDb.toFixed(0)} dB`,
      likeness,
      faults.join(', ').toUpperCase(),
    );
    if (faults.length > 0) process.exitCode = 1;
  }
} finally {
  await browser.close();
  await server.close();
}

function wavOf({ pcm, sampleRate }: Take): Buffer {
  const data = Buffer.from(pcm, 'base64');
  const words = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer);
  const pair = (low: number, high: number) => low | (high << 16);
  const format = words(16, pair(1, 2), sampleRate, 4 * sampleRate, pair(4, 16));
  return Buffer.concat([
    Buffer.from('RIFF'),
    words(36 + data.length),
    Buffer.from('WAVEfmt '),
    format,
    Buffer.from('data'),
    words(data.length),
    data,
  ]);
}
