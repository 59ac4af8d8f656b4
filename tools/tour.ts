/*
 * Walks through the built game as a player would, with the real local server, and photographs each stop.
 *
 *   npm run tour                          every route, on a desktop and a phone, in both languages
 *   npm run tour -- store lobby           only routes whose names begin with these words
 *   npm run tour -- store --as phone-zh   only as these visitors (several: --as phone-zh,desktop-en)
 *   npm run tour -- --built               uses `dist/` as it is, without building first
 *   npm run tour -- gate --flat           does not draw 3D scenes: faster if only texts matter
 *
 * The pictures, and a sheet for each route, are saved in `.cache/tour/`.
 */
import { parseArgs } from 'node:util';
import { build } from 'vite';
import { known, orFail } from './terminal/cli-options.ts';
import { print } from './terminal/report-text.ts';
import { loadRoutes } from './tour/route.ts';
import { USUAL_VISITORS, VISITOR_KINDS } from './tour/visitor-kinds.ts';
import { walkTour } from './tour/walk.ts';

const { values, positionals } = orFail(() =>
  parseArgs({
    allowPositionals: true,
    options: { as: { type: 'string' }, built: { type: 'boolean' }, flat: { type: 'boolean' } },
  }),
);
const visitors = (values.as?.split(',') ?? USUAL_VISITORS).map((name) =>
  known('visitor', name, [...VISITOR_KINDS.keys()]),
);
const routes = await loadRoutes(positionals);

if (!values.built) await build({ logLevel: 'warn' });
const faults = await walkTour(routes, visitors, { isFlat: values.flat });
for (const fault of faults) print(`FAULT ${fault}`);
process.exit(faults.length > 0 ? 1 : 0);
