import { serveStatic } from '@hono/node-server/serve-static';
import type { Hono, MiddlewareHandler } from 'hono';
import { isBundledFile } from '#shared/release/release-manifest';

/** Serves the built game. */
export function routePage(app: Hono, pageDir: string): void {
  app.get(
    '*',
    letBrowsersKeep,
    serveStatic({
      root: pageDir,
      precompressed: true,
      rewriteRequestPath: (path) => (path === '/play' ? '/play.html' : path),
    }),
  );
}

/** Without HTTPS there is no service worker, so models and pictures are cached by the browser itself. */
const letBrowsersKeep: MiddlewareHandler = async (context, next) => {
  await next();
  const { req, res } = context;
  if (!res.ok) return;
  if (res.headers.get('last-modified') === req.header('if-modified-since')) {
    await res.body?.cancel();
    context.res = new Response(null, { status: 304 });
  }
  context.header(
    'cache-control',
    isBundledFile(req.path.slice(1)) ? 'public, max-age=31536000, immutable' : 'no-cache',
  );
};
