import { readdirSync } from 'node:fs';
import { fail } from '../terminal/cli-options.ts';
import type { Visitor } from './visitor.ts';

/** A walk through several screens. Each file in `routes/` exports one as `route`, named after the file. */
export interface Route {
  /** Set if the screen exists only on one kind of device. */
  only?: 'desktop' | 'phone';
  /** Starts on a blank page with empty storage and a new server. */
  walk(visitor: Visitor): Promise<void>;
}

export type NamedRoute = Route & { name: string };

/** The routes whose names begin with one of the given words; all routes if there are none. */
export async function loadRoutes(wishes: readonly string[] = []): Promise<NamedRoute[]> {
  const all = readdirSync(new URL('routes/', import.meta.url)).map((file) => file.replace(/\.ts$/, ''));
  const names = all.filter((name) => wishes.length === 0 || wishes.some((wish) => name.startsWith(wish)));
  if (names.length === 0) fail(`no route "${wishes.join('", "')}"; known: ${all.join(', ')}`);
  return Promise.all(
    names.map(async (name) => ({ name, ...((await import(`./routes/${name}.ts`)).route as Route) })),
  );
}
