/*
 * Checks in a staged battle that each sampled point on an epic monster's figure picks that
 * monster, and that none does after it has moved away.
 */
import { expect, it } from 'vitest';
import { pickUnitAtScreen } from '#client/game-client/unit-picking';
import { StagedBattle } from '#client/testing/staged-battle';
import { showEpicMonster } from '#client/testing/staged-epic';

it.each(['drake_fire', 'drake_elder', 'boss_baron'])(
  'a finger on any part of %s means it, until it has left the picture',
  async (assetId) => {
    const { client } = await new StagedBattle({ hero: { x: 7400, y: 7200 } }).connect();
    const { id, parts } = await showEpicMonster(client, assetId, { x: 7500, y: 7500 });
    // With an empty list of parts, both filters below would pass without testing a single point.
    expect(parts.length).toBeGreaterThan(50);
    expect(parts.filter(({ x, y }) => pickUnitAtScreen(client, x, y)?.id !== id)).toEqual([]);
    client.latestUnits.at(-1)!.x = 12000;
    client.units.syncUnits(client.latestUnits, 0, undefined, client.camera.camera);
    for (const isDrawing of [true, false]) client.units.leaveOutUnseen(isDrawing);
    expect(parts.filter(({ x, y }) => pickUnitAtScreen(client, x, y)?.id === id)).toEqual([]);
  },
);
