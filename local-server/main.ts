// The local server as a program. Its settings: PORT, HOST and DATA_DIR.
import { fileURLToPath } from 'node:url';
import { type LocalServer, startLocalServer } from './local-server';

const FIRST_PORT = 4173;
const PORTS_TRIED = 20;

const { PORT, HOST, DATA_DIR } = process.env;
const running = await startFrom(PORT ? Number(PORT) : FIRST_PORT);
console.log(`Vantor Rift is ready: ${running.url}/`);
for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, () => running.close().finally(() => process.exit()));
}

/** A port that was asked for is that one or none; otherwise the next free one will do. */
async function startFrom(port: number): Promise<LocalServer> {
  try {
    return await startLocalServer({
      port,
      host: HOST || undefined,
      dataDir: DATA_DIR || fileURLToPath(new URL('../data', import.meta.url)),
      pageDir: fileURLToPath(new URL('../dist', import.meta.url)),
    });
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === 'EADDRINUSE' && !PORT && port < FIRST_PORT + PORTS_TRIED) return startFrom(port + 1);
    console.error(`The server could not start: ${message}`);
    process.exit(1);
  }
}
