import { serveStatic } from '@hono/node-server/serve-static';
import type { Hono } from 'hono';

/** The bundler puts a digest into these names, so their content never changes. */
const BUNDLED_FILE = /^\/assets\/[^/]+-[\w-]{8}\.\w+$/;

/** Serves the built game. */
export function routePage(app: Hono, pageDir: string): void {
  app.get(
    '*',
    (context, next) => {
      const lasting = BUNDLED_FILE.test(context.req.path);
      context.header('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache');
      return next();
    },
    serveStatic({
      root: pageDir,
      precompressed: true,
      rewriteRequestPath: (path) => (path === '/play' ? '/play.html' : path),
    }),
  );
}
