// Starts the local server. Settings: PORT, HOST and DATA_DIR.
import { fileURLToPath } from 'node:url';
import { checkerOf } from './checks/checker';
import { dataDir } from './data-folder';
import { noteFault } from './frame/fault-log';
import { type LocalServer, startLocalServer } from './local-server';
import { describeFailure, describeStart } from './operator-words';

const FIRST_PORT = 4173;
const PORTS_TRIED = 20;

const { PORT, HOST } = process.env;
const host = HOST || '127.0.0.1';

// When the disk is full or nobody reads the log any more, only the log is lost.
for (const log of [process.stdout, process.stderr]) log.on('error', () => {});

const running = await startFrom(PORT ? Number(PORT) : FIRST_PORT);
checkerOf(running.server).prepare();
console.log(describeStart({ url: running.url, dataDir, host, usualPort: PORT ? undefined : FIRST_PORT }));
let isStopping = false;
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => stop(0));
process.on('uncaughtException', (error) => {
  noteFault('server', error);
  stop(1);
});

/** A port that was explicitly requested must be free; otherwise the next free one is used. */
async function startFrom(port: number): Promise<LocalServer> {
  try {
    const pageDir = fileURLToPath(new URL('../dist', import.meta.url));
    return await startLocalServer({ port, host, dataDir, pageDir });
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'EADDRINUSE' && !PORT && port < FIRST_PORT + PORTS_TRIED) return startFrom(port + 1);
    console.error(describeFailure(error));
    process.exit(1);
  }
}

function stop(exitCode: number): void {
  if (isStopping) return;
  isStopping = true;
  running
    .close()
    .catch((error) => noteFault('server', error))
    .finally(() => process.exit(exitCode));
}
