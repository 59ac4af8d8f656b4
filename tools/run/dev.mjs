// `npm run dev`: installs what is missing, and serves the sources with hot reload and, at the same address, the
// local server, which restarts when its code changes.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer as createProbe } from 'node:net';
import { fileURLToPath } from 'node:url';
import { installPackages, requireNode } from './prepare.mjs';

requireNode();
await installPackages();
const { createServer } = await import('vite');

const { PORT, HOST } = process.env;
const serverPort = await freePort();
const localServer = spawn(
  process.execPath,
  [fileURLToPath(import.meta.resolve('tsx/cli')), 'watch', '--clear-screen=false', 'local-server/main.ts'],
  {
    env: { ...process.env, PORT: String(serverPort), HOST: '127.0.0.1' },
    stdio: ['ignore', 'ignore', 'inherit'],
  },
);
process.on('exit', () => localServer.kill());

const target = `http://127.0.0.1:${serverPort}`;
const pageServer = await createServer({
  // Missing files give an error, as on the local server, instead of the start page.
  appType: 'mpa',
  server: {
    port: PORT ? Number(PORT) : undefined,
    host: HOST || undefined,
    proxy: { '/api/': target, '/ws/': { target, ws: true } },
    // Vite serves the whole project folder, which also contains the server's data.
    fs: { deny: ['.env', '.env.*', '**/.git/**', '*.sqlite*'] },
  },
});
await pageServer.listen();
pageServer.printUrls();

async function freePort() {
  const probe = createProbe().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address();
  await once(probe.close(), 'close');
  return port;
}
