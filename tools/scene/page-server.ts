import { createServer } from 'vite';

/** Serves the pages of this folder as they stand, without a build. */
export async function servePages(): Promise<{ url: string; close(): Promise<void> }> {
  const server = await createServer({ logLevel: 'error', server: { port: 0, watch: null, hmr: false } });
  await server.listen();
  const address = server.httpServer?.address();
  const port = typeof address === 'object' && address ? address.port : 0;
  return { url: `http://127.0.0.1:${port}/tools/scene`, close: () => server.close() };
}
