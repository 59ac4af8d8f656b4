/**
 * Writes the light that glossy things reflect in a battle: `npx tsx tools/art/room-light.ts` (committed). To prepare it
 * in the page would take six more shader programs, and a processor that paints a second.
 */
import { writeFileSync } from 'node:fs';
import { openGame } from '../scene/game-page';

const { page, close } = await openGame({ path: 'tools/art/studio/studio.html', fromSource: true });
try {
  const light = await page.evaluate<string>(
    `import('/tools/art/studio/room-light.ts').then(({ photographRoom }) => photographRoom())`,
  );
  const file = 'moba-client-core/render/room-light-texels.ts';
  writeFileSync(
    file,
    `/** Written by tools/art/room-light.ts. */\nexport const ROOM_LIGHT_TEXELS =\n  '${light}';\n`,
  );
} finally {
  await close();
}
