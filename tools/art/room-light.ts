/**
 * Writes the light that glossy surfaces reflect in a battle: `npx tsx tools/art/room-light.ts` (committed).
 * Preparing it in the page would need six more shader programs, and a second of drawing without a graphics
 * card.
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
