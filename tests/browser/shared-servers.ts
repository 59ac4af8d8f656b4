import { BUILT_URL, SOURCE_URL, serveGame } from '../../tools/scene/game-page.ts';

/** One server for the built game and one for the sources, whose pages many tests open at the same time. */
export default async function startSharedServers(): Promise<() => Promise<void>> {
  const [built, source] = await Promise.all([serveGame(false), serveGame(true)]);
  process.env[BUILT_URL] = built.url;
  process.env[SOURCE_URL] = source.url;
  return async () => void (await Promise.all([built.close(), source.close()]));
}
