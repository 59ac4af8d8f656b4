/**
 * Renders what players hear offline in Chromium, through the game's own mixes: all cues, all music, fights of
 * ten and twenty heroes, and the densest seconds of a trial and of the open world.
 *
 *   npx tsx tools/sounds.ts [OUT_DIR]
 *
 * Writes WAV files and a sheet of spectrograms. Fails if a sound is silent, distorts, clicks, equals another
 * one or leaves audio nodes connected, if music is faint, drowned or has holes, if a fight covers a signal, or
 * if an important sound is left out.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createServer } from 'vite';
import { launchBrowser, PATIENCE_MS } from './scene/launch-browser.ts';
import { listenToOpenWorld, listenToTrial } from './sounds/adventure-fights.ts';
import type { Fights, Take } from './sounds/studio.ts';
import { listenToDistantPing, listenToTeamfight } from './sounds/teamfight.ts';

/** The lobby's melody ends with three rests, after a note that fades during its beat. Battles have drums. */
const LONGEST_REST_SEC = { lobby: 4 * 0.84, battle: 1 };

const FAULTS: Record<string, (take: Take) => boolean> = {
  silent: ({ loudest }) => loudest < -50,
  distorts: ({ truePeak }) => truePeak > -1,
  clicks: ({ edge }) => edge > 0.005,
  'equals another': ({ nearest }) => nearest !== undefined && nearest[1] < 1,
  'leaves nodes': ({ leftConnected }) => leftConnected > 0,
  faint: ({ holeSec, lufs }) => holeSec !== undefined && lufs < -31,
  'has holes': ({ name, holeSec = 0 }) =>
    holeSec > LONGEST_REST_SEC[name.includes('battle') ? 'battle' : 'lobby'],
  'drowns the music': ({ musicBelow = 0 }) => musicBelow > 11,
  'is drowned': ({ overFight = Infinity }) => overFight < 8,
  'leaves out': ({ dropped = [] }) => dropped.length > 0,
};

const [outDir = '.cache/sounds'] = process.argv.slice(2);
await mkdir(outDir, { recursive: true });
const fights: Fights = {
  teamfight: await listenToTeamfight(5),
  bigFight: await listenToTeamfight(10),
  distantPing: await listenToDistantPing(),
  trial: listenToTrial(),
  openWorld: listenToOpenWorld(),
};
const server = await createServer({
  logLevel: 'error',
  configFile: false,
  optimizeDeps: { noDiscovery: true },
  server: { port: 0, watch: null, hmr: false },
});
await server.listen();
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: { width: 1580, height: 2500 } });
  page.on('pageerror', (error) => console.error(error));
  page.setDefaultTimeout(PATIENCE_MS);
  await page.goto(`${server.resolvedUrls!.local[0]}tools/sounds/studio.html`);
  const takes = await page.evaluate<Take[]>(`renderAll(${JSON.stringify(fights)})`);
  await page.screenshot({ path: join(outDir, 'spectrograms.png') });
  for (const take of takes) {
    const { name, lufs, truePeak, nearest, overFight, musicBelow, holeSec, dropped } = take;
    await writeFile(join(outDir, `${name}.wav`), wavOf(take));
    const faults = Object.keys(FAULTS).filter((fault) => FAULTS[fault]!(take));
    const facts = [
      `${lufs.toFixed(1)} LUFS`,
      `peak ${truePeak.toFixed(1)} dB`,
      nearest && `nearest ${nearest[0]} ${nearest[1].toFixed(1)}`,
      overFight && `${overFight.toFixed(0)} dB over a fight`,
      musicBelow && `music ${musicBelow.toFixed(0)} dB below`,
      holeSec && `silent for ${holeSec} s`,
      dropped?.length && `without ${dropped.join(' ')}`,
      faults.join(', ').toUpperCase(),
    ];
    console.log(name.padEnd(25), facts.filter(Boolean).join(' · '));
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
