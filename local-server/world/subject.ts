/*
 * Connects the world to the server: its socket, its start hook and the operations of co-op realms.
 * A co-op call is read in two stages, first for its `op` and then, in `answerCoop`, against the
 * shape which that `op` requires. The realms do the work and return either nothing or the reason
 * for a refusal, which becomes the reply.
 */
import * as v from 'valibot';
import { WORLD_WS_PATH } from '#adventure/visit/world-messages';
import { TRINKET_SLOT } from '#core/model/unit-command';
import type { COOP_OPERATIONS, CoopRequests } from '#shared/account-api/world-coop';
import type { Adventurer } from '../adventure/stage-profiles';
import { payRealmShares } from '../adventure/world-rewards';
import { refuse } from '../frame/refusal';
import { HERO_ID, ID, NOTHING, readShape, text, wholeNumber } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { type Realms, realmsOf } from './coop/realms';
import { acceptWorldSocket } from './world-socket';

const ENTRY = { heroId: HERO_ID, name: text(64) };
const METRES = v.pipe(v.number(), v.finite());
const AIM = v.picklist(['north', 'south', 'seal', 'boss', 'shackle']);
/**
 * Spread into each variant of an action, so none can come without its realm and a sequence number
 * from 1 upwards.
 */
const ORDER = { instanceId: ID, clientSeq: wholeNumber(1) };

/**
 * The mapped type demands a shape for each operation and checks that it yields what the realms
 * expect. Actions are told apart by `type`, so `x` and `z` are required for a move, but not for an
 * attack. The slots of `cast` end just before the trinket.
 */
const REQUESTS: { [Op in keyof CoopRequests]: v.GenericSchema<unknown, CoopRequests[Op]> } = {
  create: v.object({
    ...ENTRY,
    realmType: v.picklist(['dual_gate_cauldron', 'relay_array_break', 'boss_rescue']),
  }),
  join: v.object({ ...ENTRY, instanceId: ID }),
  leave: NOTHING,
  start: v.object({ instanceId: ID }),
  action: v.variant('type', [
    v.object({ ...ORDER, type: v.literal('move'), x: METRES, z: METRES }),
    v.object({ ...ORDER, type: v.literal('attack_lane'), gate: v.picklist(['north', 'south']) }),
    v.object({
      ...ORDER,
      type: v.picklist(['pickup_medium', 'break_medium', 'attack_boss', 'break_shackle', 'interrupt_boss']),
    }),
    v.object({
      ...ORDER,
      type: v.literal('cast'),
      slot: wholeNumber(0, TRINKET_SLOT - 1),
      target: v.nullish(AIM),
      targetPlayerId: v.nullish(ID),
    }),
  ]),
};

const handlers: Handlers<typeof COOP_OPERATIONS> = {
  worldCoopState: { shape: NOTHING, answer: (call) => realmsOf(call.server).stateOf(call) },
  worldCoop: {
    shape: v.looseObject({ op: ID }),
    // The loose shape keeps the fields it does not know. A strict one would lose them before
    // `answerCoop` could read them.
    answer(call, { op, ...request }) {
      // Undefined means success here, so a realm method must return a reason if it declines.
      const reason = answerCoop(realmsOf(call.server), call, { op, request });
      return reason === undefined ? {} : { ok: false, reason };
    },
  },
};

export const WORLD = {
  name: 'world',
  handlers,
  start: payRealmShares,
  sockets: { [WORLD_WS_PATH]: acceptWorldSocket },
} satisfies Subject;

function answerCoop(
  realms: Realms,
  player: Adventurer,
  { op, request }: { op: string; request: object },
): string | undefined {
  // Each case reads its own shape, which gives the realm method a typed request. Leaving has no
  // fields to read.
  switch (op) {
    case 'create':
      return realms.create(player, readShape(REQUESTS.create, request));
    case 'join':
      return realms.join(player, readShape(REQUESTS.join, request));
    case 'leave':
      return realms.leave(player);
    case 'start':
      return realms.start(player, readShape(REQUESTS.start, request));
    case 'action':
      return realms.act(player, readShape(REQUESTS.action, request));
    default:
      return refuse('NOT_FOUND');
  }
}
