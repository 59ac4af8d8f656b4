import { Vector3 } from 'three';
import type { GameClient } from '#client/game-client/game-client';
import { stagedUnit } from '#client/testing/staged-units';
import type { Vec2 } from '#core/model/basics';
import { MONSTER_TEMPLATE_VISUALS } from '#shared/wire/template-visuals';

/** One of so many triangles counts as a part of the figure. */
const STRIDE = 97;

/**
 * Shows a dragon or the baron that has grown to its full size. Also returns where parts of its figure are seen,
 * from 0 to 1 along each side of the view.
 */
export async function showEpicMonster(
  client: GameClient,
  assetId: string,
  place: Vec2,
): Promise<{ id: number; parts: Vec2[] }> {
  const templateIdx = MONSTER_TEMPLATE_VISUALS.findIndex((row) => row?.assetId === assetId);
  const kind = { kind: 'monster', team: 'neutral', heroId: undefined, isEpic: true } as const;
  const id = 900;
  client.latestUnits.push(stagedUnit({ ...kind, id, templateIdx, ...place, radius: 130 }));
  client.units.syncUnits(client.latestUnits, 0);
  await client.assets.whenFiguresLoaded();
  client.units.syncUnits(client.latestUnits, 1);
  client.renderer.scene.updateMatrixWorld(true);

  const parts: Vec2[] = [];
  for (const { mesh } of client.units.records.get(id)!.figureParts) {
    const corners = mesh.geometry.index!.array;
    const cornerAt = (k: number) =>
      new Vector3().fromBufferAttribute(mesh.geometry.attributes.position!, corners[k]!);
    for (let k = 0; k + 2 < corners.length; k += 3 * STRIDE) {
      const middle = cornerAt(k)
        .add(cornerAt(k + 1))
        .add(cornerAt(k + 2))
        .divideScalar(3);
      const { x, y } = mesh.localToWorld(middle).project(client.camera.camera);
      if (Math.abs(x) < 1 && Math.abs(y) < 1) parts.push({ x: (x + 1) / 2, y: (1 - y) / 2 });
    }
  }
  return { id, parts };
}
