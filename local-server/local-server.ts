import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { dataFileIn } from './data-folder';
import { Refusal } from './frame/refusal';
import { awaitTurn } from './frame/request-turns';
import { Server } from './frame/server';
import { addressOf, answerFailure, routeOperation } from './routes/api-routes';
import { routePage } from './routes/page-routes';
import { attachSockets } from './routes/sockets';
import { openDatabase } from './storage/database';
import { migrate } from './storage/migrations';
import { ROUTED_OPERATIONS, SUBJECTS } from './subjects';

export interface LocalServerOptions {
  /** With 0, any free port is used. */
  port: number;
  host?: string;
  /** Created if it does not exist. */
  dataDir: string;
  /** The folder of the built game. Without it, only the API and the sockets are available. */
  pageDir?: string;
}

export interface LocalServer {
  /** Without a slash at the end. */
  url: string;
  /** The server's clock and database, for tests and tools. */
  server: Server;
  close(): Promise<void>;
}

/**
 * Longer than clients keep connections open. If the server closed one first, it could interrupt a request.
 */
const IDLE_CONNECTION_MS = 10 * 60_000;

/** One port for the page, the account server's operations and the sockets. */
export async function startLocalServer(options: LocalServerOptions): Promise<LocalServer> {
  const { port, host = '127.0.0.1', dataDir, pageDir } = options;
  const server = await openServer(dataDir);
  const http = createServer(
    getRequestListener(createApp(server, pageDir).fetch, { overrideGlobalObjects: false }),
  );
  http.keepAliveTimeout = IDLE_CONNECTION_MS;
  const dropSockets = attachSockets(http, server, SUBJECTS);
  try {
    await once(http.listen(port, host), 'listening');
  } catch (error) {
    server.close();
    throw error;
  }
  // Browsers keep guests by address, so opening the game to a network must not change that of its operator.
  const isForAll = host === '0.0.0.0' || host === '::';
  const reachedAt = isForAll ? '127.0.0.1' : host.includes(':') ? 'localhost' : host;
  return {
    url: `http://${reachedAt}:${(http.address() as AddressInfo).port}`,
    server,
    async close() {
      const closed = once(http.close(), 'close');
      http.closeAllConnections();
      await Promise.all([closed, dropSockets()]);
      server.close();
    },
  };
}

async function openServer(dataDir: string): Promise<Server> {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const server = new Server(await openDatabase(dataFileIn(dataDir)), dataDir);
  for (const { name, migrations = [] } of SUBJECTS) migrate(server.db, name, migrations);
  for (const subject of SUBJECTS) subject.start?.(server);
  return server;
}

function createApp(server: Server, pageDir: string | undefined): Hono {
  const app = new Hono();
  app.use(async (context, next) => {
    await awaitTurn(server, addressOf(context));
    await next();
  });
  for (const routed of ROUTED_OPERATIONS) routeOperation(app, server, routed);
  for (const subject of SUBJECTS) subject.routes?.(app, server);
  if (pageDir) routePage(app, pageDir);
  app.notFound((context) => answerFailure(new Refusal('NOT_FOUND'), context));
  app.onError(answerFailure);
  return app;
}
