import { readdirSync } from 'node:fs';
import { fail } from '../terminal/cli-options.ts';
import type { Visitor } from './visitor.ts';

/** A walk through some screens. Each file of `routes/` exports one as `route`, and gives it its name. */
export interface Route {
  /** Where a screen exists for one shape only. */
  only?: 'desktop' | 'phone';
  /** The visitor arrives with empty storage, at a server of their own, before a blank page. */
  walk(visitor: Visitor): Promise<void>;
}

export type NamedRoute = Route & { name: string };

/** The routes whose names begin with one of the wishes; all of them without a wish. */
export async function loadRoutes(wishes: readonly string[] = []): Promise<NamedRoute[]> {
  const all = readdirSync(new URL('routes/', import.meta.url)).map((file) => file.replace(/\.ts$/, ''));
  const names = all.filter((name) => wishes.length === 0 || wishes.some((wish) => name.startsWith(wish)));
  if (names.length === 0) fail(`no route "${wishes.join('", "')}"; known: ${all.join(', ')}`);
  return Promise.all(
    names.map(async (name) => ({ name, ...((await import(`./routes/${name}.ts`)).route as Route) })),
  );
}
