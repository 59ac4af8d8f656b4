import { Vector3 } from 'three';
import { expect, it } from 'vitest';
import { pickUnitAtScreen } from '#client/game-client/unit-picking';
import { StagedBattle } from '#client/testing/staged-battle';
import { stagedUnit } from '#client/testing/staged-units';

const BARON = 20;

it('finds a dragon under a finger on any part of its body', async () => {
  const { client } = await new StagedBattle({ hero: { x: 7400, y: 7400 } }).connect();
  const baron = stagedUnit({
    id: 900,
    kind: 'monster',
    team: 'neutral',
    heroId: undefined,
    isEpic: true,
    templateIdx: BARON,
    x: 7500,
    y: 7500,
    radius: 150,
  });
  client.latestUnits.push(baron);
  client.units.syncUnits(client.latestUnits, 1 / 60);
  await client.assets.whenFiguresLoaded();
  client.renderer.scene.updateMatrixWorld(true);

  const { mesh } = client.units.records.get(baron.id)!.figureParts[0]!;
  const { position } = mesh.geometry.attributes;
  const corners = mesh.geometry.index!.array;
  const missed: Vector3[] = [];
  for (let first = 0; first + 2 < corners.length; first += 3 * 97) {
    const middle = new Vector3();
    for (let k = 0; k < 3; k += 1)
      middle.add(new Vector3().fromBufferAttribute(position!, corners[first + k]!).divideScalar(3));
    const { x, y, z } = mesh.localToWorld(middle.clone()).project(client.camera.camera);
    if (Math.abs(x) > 1 || Math.abs(y) > 1 || Math.abs(z) > 1) continue;
    if (pickUnitAtScreen(client, (x + 1) / 2, (1 - y) / 2)?.id !== baron.id) missed.push(middle);
  }
  expect(missed).toEqual([]);
});
