import { describe, expect, it } from 'vitest';
import { PlayedMatch } from '#shared/testing/played-match';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeEventBlock, encodeEventBlock } from '#shared/wire/event-codec';
import { decodeSnapshotFrame, encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';

const MATCH_SEC = 120;
const COMPARED_EVERY_TICKS = 10;
const WHOLE_FIELDS = [
  'kind',
  'team',
  'subType',
  'templateIdx',
  'ownerId',
  'radius',
  'alive',
  'hp',
  'maxHp',
  'mp',
  'maxMp',
  'shield',
  'ccFlags',
  'animState',
  'level',
  'kills',
  'deaths',
  'assists',
  'respawnDeci',
  'cs',
  'castSkillId',
  'castRemainDeci',
] as const;

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/** The first thing that the receiver holds otherwise than it was sent, beyond the wire's steps. */
function differenceOf(
  sent: WireEntity,
  held: WireEntity | undefined,
  hidesGold: boolean,
): string | undefined {
  if (!held) return `entity ${sent.id}`;
  const isOff = (a: number, b: number, step: number) => Math.abs(a - b) > step / 2 + 1e-9;
  const turn = Math.abs(Math.sin((sent.facing - held.facing) / 2)) * 2;
  const field =
    WHOLE_FIELDS.find((name) => held[name] !== sent[name]) ??
    (isOff(sent.x, held.x, 1 / 3) || isOff(sent.y, held.y, 1 / 3) ? 'place' : undefined) ??
    (isOff(sent.z, held.z, 1 / 3) ? 'z' : undefined) ??
    (isOff(turn, 0, Math.PI / 128) ? 'facing' : undefined) ??
    (isOff(sent.animRate, held.animRate, 1 / 64) ? 'animRate' : undefined) ??
    (held.gold !== (hidesGold ? 0 : sent.gold) ? 'gold' : undefined) ??
    (JSON.stringify([sent.items, sent.buffs]) !== JSON.stringify([held.items, held.buffs])
      ? 'lists'
      : undefined);
  return field && `${field} of entity ${sent.id}`;
}

describe('a real match', () => {
  it.each([
    ['a spectator', true],
    ['a player', false],
  ])('reaches %s as it was sent', (_, spectated) => {
    const match = new PlayedMatch({ spectated });
    const sent = createSnapshotEncodeState();
    const held = createSnapshotDecodeState();
    let events = 0;
    for (let tick = 1; tick <= MATCH_SEC * 30; tick++) {
      match.step();
      const { input, events: records } = match.frame();
      decodeSnapshotFrame(encodeSnapshotFrame(input, sent), held);
      const block = encodeEventBlock(records);
      if (hex(encodeEventBlock(decodeEventBlock(block))) !== hex(block)) expect.fail(`tick ${tick}: events`);
      events += records.length;

      if (tick % COMPARED_EVERY_TICKS !== 0) continue;
      const difference =
        input.entities
          .map((entity) => {
            const isFoe = entity.kind === EntityKind.Hero && entity.team === WireTeam.Red;
            return differenceOf(entity, held.entities.get(entity.id), isFoe && !spectated);
          })
          .find((found) => found !== undefined) ??
        (held.entities.size === input.entities.length ? undefined : 'entities that are gone');
      if (difference) expect.fail(`tick ${tick}: ${difference}`);
    }
    expect(events).toBeGreaterThan(500);
    expect(held.globalStats).toEqual(match.frame().input.globalStats);

    // Recorders encode anew what they decoded: that must change nothing.
    const entities = [...held.entities.values()];
    const again = createSnapshotDecodeState();
    decodeSnapshotFrame(
      encodeSnapshotFrame({ serverTick: 1, ackCmdSeq: 0, matchTimeDeci: 0, entities }),
      again,
    );
    expect([...again.entities.values()]).toEqual(entities);
  });
});
