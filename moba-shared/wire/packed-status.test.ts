/*
 * Checks the bit layouts of the packed entity fields against worked values, including clamped,
 * invalid and unknown input.
 */
import { expect, it } from 'vitest';
import { scenario } from '#core/testing/scenario';
import {
  channelCastSkillId,
  decodeChannelCastSkillId,
  decodeDoctrineTemplateIdx,
  decodeStructureStatus,
  doctrineTemplateIdx,
  encodeStructureStatus,
  packMonsterStatus,
} from '#shared/wire/packed-status';

it('packs what a structure shows into its resource', () => {
  const turret = scenario({ map: 'real', structures: true }).world.allStructures.find(
    ({ turretData }) => turretData?.tier === 'T2',
  )!;
  // Not selectable sets bit 0, T2 has index 1, and the sum is 1 + 2 + 40 + 192 = 235.
  turret.selectable = false;
  Object.assign(turret.turretData!, { platesRemaining: 5, heatLevel: 3 });
  expect(encodeStructureStatus(turret)).toBe(1 | (1 << 1) | (5 << 3) | (3 << 6));
  expect(decodeStructureStatus(encodeStructureStatus(turret), 1)).toEqual({
    invulnerable: true,
    tier: 'T2',
    plates: 5,
    heat: 3,
  });
  expect(encodeStructureStatus({ selectable: true })).toBe(0);
  // A `maxMp` other than 1 marks the entity as no structure.
  expect(decodeStructureStatus(5, 300)).toBeUndefined();
});

it('stores the appearance of an upgraded minion in its template', () => {
  expect(doctrineTemplateIdx()).toBe(0);
  for (const look of [
    { tier: 1, points: 1, dominantStat: 0 },
    { tier: 5, points: 63, dominantStat: 6 },
  ]) {
    expect(decodeDoctrineTemplateIdx(doctrineTemplateIdx(look.tier, look.points, look.dominantStat))).toEqual(
      look,
    );
  }
});

it('tells channels from casts', () => {
  // Code 1 in the upper bits plus 80 tenths: 4096 + 80. The 30 s below are cut to 255 tenths: 8192
  // + 255.
  expect(channelCastSkillId('recall', 8)).toBe(4176);
  expect(channelCastSkillId('teleport', 30)).toBe(8447);
  expect(decodeChannelCastSkillId(4176)).toEqual({ kind: 'recall', maxDurationSec: 8 });
  // 4096 has a kind but no duration; 0x5010 has a valid duration of 16 tenths but an unknown kind.
  expect([0, 4, 4096, 0x5010, 65535].map(decodeChannelCastSkillId)).toEqual(new Array(5).fill(undefined));
});

it('stores the mood of a monster', () => {
  expect(packMonsterStatus(100, false, true)).toBe(356);
  // Invalid patience counts as 0, so only the flags remain.
  expect(packMonsterStatus(Number.NaN, true, false, true, true)).toBe(128 + 512 + 1024);
});
