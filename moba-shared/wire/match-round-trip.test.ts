/*
 * Plays a simulated match up to the first fight, then sends its frames through encoder and decoder
 * and compares both ends. Each `Receiver` pairs a sender's state with a receiver's, one for a
 * spectator and one for a blue player. Both get every frame in order, because a frame may build on
 * the one before, while entities are compared only at intervals. Event blocks are checked on each
 * tick. At the end the spectator's decoded entities are encoded and decoded once more.
 */
import { expect, it } from 'vitest';
import { FrameView } from '#shared/projection/frame-view';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import { PlayedMatch } from '#shared/testing/played-match';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeEventBlock, encodeEventBlock } from '#shared/wire/event-codec';
import {
  decodeSnapshotFrame,
  encodeSnapshotFrame,
  type SnapshotFrameInput,
} from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';

/** Time at which the first minions meet. */
const FIRST_FIGHT_SEC = 90;
const WATCHED_SEC = 40;
const COMPARED_EVERY_TICKS = 10;
/**
 * Compared with strict equality, so the simulation must already supply these as whole numbers
 * within the range of the format.
 */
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

/** The first field that differs between sender and receiver by more than the rounding of the format. */
function differenceOf(
  sent: WireEntity,
  held: WireEntity | undefined,
  hidesGold: boolean,
): string | undefined {
  if (!held) return `entity ${sent.id}`;
  // Rounding to the nearest step is off by at most half a step, so a coordinate in thirds may
  // differ by 1/6. The 1e-9 absorbs floating-point error.
  const isOff = (a: number, b: number, step: number) => Math.abs(a - b) > step / 2 + 1e-9;
  // The length of the chord between both directions, which is close to the angle when small and
  // ignores full turns: 0.01 and 2π - 0.01 differ by about 0.02, not 6.26.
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

/** A receiver of the match's frames, whose state must equal what was sent. */
class Receiver {
  readonly held = createSnapshotDecodeState();
  frames = 0;
  bytes = 0;
  /**
   * Belongs to this receiver alone, since changes are computed against what this receiver was
   * sent.
   */
  private readonly sent = createSnapshotEncodeState();

  receive(input: SnapshotFrameInput): void {
    const frame = encodeSnapshotFrame(input, this.sent);
    this.frames++;
    this.bytes += frame.length;
    decodeSnapshotFrame(frame, this.held);
  }

  check({ entities, viewerTeam, serverTick }: SnapshotFrameInput): void {
    const { entities: held } = this.held;
    // A wrong count takes precedence over differences in fields, because `??=` below keeps the
    // first finding.
    let difference = held.size === entities.length ? undefined : 'entities that are gone';
    for (const entity of entities) {
      const isFoe = entity.kind === EntityKind.Hero && entity.team === WireTeam.Red;
      difference ??= differenceOf(entity, held.get(entity.id), isFoe && viewerTeam !== undefined);
    }
    if (difference) expect.fail(`tick ${serverTick}: ${difference}`);
  }
}

it('reaches a spectator and a player as it was sent, in few bytes', () => {
  const match = new PlayedMatch({ spectated: true });
  const { world } = match;
  const heroId = world.heroes[0]!.id;
  const ownView = new FrameView(world, new HeroTemplateTable(), { heroId, team: 'blue', spectates: false });
  const spectator = new Receiver();
  const player = new Receiver();
  // Nothing is encoded until the fight, so the first frame for both receivers introduces all their
  // entities at once.
  while (world.timeSec < FIRST_FIGHT_SEC) match.step();
  let events = 0;
  while (world.timeSec < FIRST_FIGHT_SEC + WATCHED_SEC) {
    match.step();
    const { input, events: records } = match.frame();
    ownView.gather();
    const { entities } = ownView;
    const own = { ...input, entities, viewerTeam: WireTeam.Blue, viewerHeroId: heroId, fogGrid: undefined };
    spectator.receive(input);
    player.receive(own);
    // Comparing the bytes of a second encoding avoids allowing for the rounding done by the first.
    const block = encodeEventBlock(records);
    if (hex(encodeEventBlock(decodeEventBlock(block))) !== hex(block))
      expect.fail(`tick ${world.tick}: events`);
    events += records.length;
    if (world.tick % COMPARED_EVERY_TICKS !== 0) continue;
    spectator.check(input);
    player.check(own);
  }
  expect(events).toBeGreaterThan(500);
  // An average that includes the large first frame.
  expect(player.bytes / player.frames).toBeLessThan(500);

  // Recorders encode decoded frames again, which must not change anything.
  const entities = [...spectator.held.entities.values()];
  // Decoded values are already rounded to the steps of the format, so this time equality must be
  // exact, including the order of the entities.
  const again = createSnapshotDecodeState();
  decodeSnapshotFrame(
    encodeSnapshotFrame({ serverTick: 1, ackCmdSeq: 0, matchTimeDeci: 0, entities }),
    again,
  );
  expect([...again.entities.values()]).toEqual(entities);
});
