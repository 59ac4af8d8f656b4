/*
 * Turns the messages of a visitor who is already in the world into calls on that visitor, his area
 * or the duels. `answerRequest` finds the answer by the message type, and `on` has wrapped it so
 * that the message is read against its shape before the answer sees any field. Orders for the hero
 * are passed to `visitor.order`, while chat goes out from here to all who may hear it. Squads are
 * merely acknowledged to the sender, without any state being kept.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { groundDistance } from '#adventure/common/ground-geometry';
import {
  CHAT_CHANNELS,
  SHARED_EVENT_KINDS,
  type WorldAim,
  type WorldBuild,
  type WorldChatChannel,
  type WorldRequest,
} from '#adventure/visit/world-messages';
import { SKILL_KEYS } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { EquipmentState } from '#core/sessions/equipment-state';
import type { Server } from '../frame/server';
import { HERO_ID, ID, list, readShape, text, wholeNumber } from '../frame/shapes';
import { shownText } from '../frame/shown-text';
import { requirePatience } from '../lobby/chat';
import { neighboursOf } from '../lobby/neighbours';
import { areasOf } from './areas';
import type { Visitor } from './visitor';

/**
 * The message is merely an object at this point. The wrapper made by `on` gives it its type.
 */
type Answer = (visitor: Visitor, message: object, server: Server) => void;

/**
 * `v.number()` refuses NaN but lets Infinity through, which would spoil any distance calculated
 * from it.
 */
const NUMBER = v.pipe(v.number(), v.finite());
/**
 * Plain entries instead of a schema, so that they can be spread into the shapes of several
 * requests. A single coordinate passes here, and `aimed` drops it later.
 */
const AIM = { targetId: v.optional(ID), aimX: v.optional(NUMBER), aimZ: v.optional(NUMBER) };
const RANK = wholeNumber(0, 9);
const DAMAGE = wholeNumber(1);
const POSE = {
  x: NUMBER,
  y: NUMBER,
  z: NUMBER,
  facing: NUMBER,
  flying: v.boolean(),
  action: text(16),
  heroId: HERO_ID,
  skinId: v.optional(text(64)),
  hp: v.optional(NUMBER),
  mp: v.optional(NUMBER),
  wounds: v.optional(NUMBER),
};
/** More than any player can craft. */
const BONUS = wholeNumber(0, 2000);
/** More than any hero can gather. */
const GAIN = v.pipe(v.number(), v.minValue(0), v.maxValue(1000));
/** Souls are gathered without end, but with more of them one blow would decide a fight. */
const RUNE_STACKS = v.pipe(
  GAIN,
  v.transform((stacks) => Math.min(stacks, 250)),
);
/**
 * 400 rune stacks pass and become 250, but 1001 exceed the range of `GAIN` before the cap is
 * applied. As `BUILD` falls back to undefined, one such value discards all the gains, while the
 * rest of the build is still accepted.
 */
const GAINS = v.object({
  buffs: list(
    v.object({
      key: text(64),
      persistThroughDeath: v.optional(v.boolean()),
      leftSec: v.optional(GAIN),
    }),
    20,
  ),
  counts: v.optional(v.record(text(64), GAIN)),
  runes: v.optional(
    v.object({
      nearbyDeaths: wholeNumber(),
      bootsDelivered: v.boolean(),
      biscuitsDelivered: wholeNumber(),
      permanentBonusHp: GAIN,
      permanentBonusMp: GAIN,
      stacks: v.record(text(64), RUNE_STACKS),
      uniqueVictims: list(v.number(), 100),
    }),
  ),
});
/**
 * `satisfies` demands an entry for each field of `WorldBuild`, so a field added there does not
 * compile until it has a shape here.
 */
const BUILD = {
  heroId: HERO_ID,
  level: wholeNumber(1, 99),
  items: list(v.nullable(text(64)), INVENTORY_SLOT_COUNT),
  keystone: text(64),
  skillRanks: v.object({ Q: RANK, W: RANK, E: RANK, R: RANK }),
  spells: list(text(64), 2),
  bonuses: v.optional(
    v.object({ bonusAttack: BONUS, bonusMaxHp: BONUS, equippedArtifactId: v.nullable(text(64)) }),
  ),
  // Repaired together with the items.
  equipment: v.optional(v.custom<EquipmentState>((value) => typeof value === 'object')),
  gains: v.fallback(v.optional(GAINS), undefined),
  killStreak: v.optional(wholeNumber()),
  bountyGold: v.optional(wholeNumber()),
  sinValue: v.optional(NUMBER),
} satisfies Record<keyof WorldBuild, v.GenericSchema>;
/**
 * How far the `nearby` channel carries. A hearer at exactly this distance still hears.
 */
const NEARBY = 40;

/**
 * The server does not trust a client's damage or saved state: it calculates hits itself, and saves have
 * revisions.
 */
const ignore: Answer = () => {};

/**
 * The record type demands an answer for each request type but `enter`, so a new type does not
 * compile until it is handled or ignored here.
 */
const ANSWERS: Record<Exclude<WorldRequest['t'], 'enter'>, Answer> = {
  ping: on({ clientTs: NUMBER }, (visitor, { clientTs }) => {
    // A ping shows that the line works even if no moves arrive, and beasts then stop waiting for a
    // stalled hero. The client's time goes back unchanged, so the round trip can be measured by
    // one clock.
    visitor.notePing();
    visitor.identity.send({ t: 'pong', clientTs });
  }),
  move: on(POSE, (visitor, pose) => visitor.area.move(visitor, pose)),
  sync_build: on(BUILD, (visitor, build) => visitor.sync(build)),
  attack: on(AIM, (visitor, aim) => visitor.order({ attack: true, ...aim })),
  cast_skill: on(
    { slot: v.picklist(SKILL_KEYS), givenSec: v.optional(NUMBER), ...AIM },
    (visitor, { slot, givenSec, ...aim }) => visitor.order({ castSkill: slot, ...aimed(aim) }, givenSec),
  ),
  cast_spell: on({ index: wholeNumber(0, 1), ...AIM }, (visitor, { index, ...aim }) =>
    visitor.order({ castSpellSlot: index, ...aimed(aim) }),
  ),
  use_item: on({ index: wholeNumber(0, INVENTORY_SLOT_COUNT - 1), ...AIM }, (visitor, { index, ...aim }) =>
    visitor.order({ useItemSlot: index, ...aimed(aim) }),
  ),
  gather_complete: on({ nodeId: ID }, (visitor, { nodeId }) => visitor.area.gather(visitor, nodeId)),
  dodge: on({}, (visitor) => visitor.order({ dodge: true })),
  pk_mode: on({ pkMode: v.picklist(['peace', 'karma', 'free']) }, ({ state }, { pkMode }) =>
    state.setPkMode(pkMode),
  ),
  save_character: ignore,
  boss_hit: ignore,
  chat: on({ channel: v.picklist(CHAT_CHANNELS), text: shownText(200, 1) }, say),
  squad_create: on({ dungeonStageId: v.optional(ID) }, ({ roleId, identity }, { dungeonStageId }) => {
    // The squad exists in this reply alone, with the sender as leader and sole member. That is why
    // leaving needs nothing but a reply with null.
    const squad = { leaderId: roleId, members: [{ id: roleId, name: identity.name }], dungeonStageId };
    identity.send({ t: 'world_squad_ack', squad });
  }),
  squad_leave: on({}, ({ identity }) => identity.send({ t: 'world_squad_ack', squad: null })),
  squad_start_dungeon: on({ stageId: ID }, ({ roleId, identity }, { stageId }) =>
    identity.send({ t: 'world_squad_dungeon_ack', launch: { stageId, leaderId: roleId } }),
  ),
  duel_challenge: on({ targetId: ID }, (visitor, { targetId }, server) => {
    // This comes first, so that a refusal thrown here stops the challenge before anything reaches
    // the other player. A block, however, does not end the request: it is handed on to
    // `challenge`.
    requirePatience(server, visitor.roleId);
    const isUnwanted = neighboursOf(server).isBlocked(visitor.roleId, targetId);
    areasOf(server).duels.challenge(visitor, { targetId, isUnwanted });
  }),
  duel_respond: on({ duelId: ID, accept: v.boolean() }, (visitor, answer, server) =>
    areasOf(server).duels.respond(visitor, answer),
  ),
  duel_strike: on({ duelId: ID, damage: DAMAGE, stunSec: v.optional(NUMBER) }, (visitor, strike, server) =>
    areasOf(server).duels.strike(visitor, strike),
  ),
  event_start: on({ kind: v.picklist(SHARED_EVENT_KINDS) }, (visitor, { kind }) =>
    visitor.area.events.start(visitor, kind),
  ),
  event_action: on({ damage: DAMAGE, claimChest: v.boolean() }, (visitor, action) =>
    visitor.area.events.act(visitor, action),
  ),
};

/**
 * A map finds nothing for a type such as `constructor`, whereas a plain object would return an
 * inherited member.
 */
const ANSWERS_BY_NAME = new Map(Object.entries(ANSWERS));

/**
 * A type without an answer, `enter` included, is dropped silently. Errors thrown while reading or
 * answering pass through to the caller.
 */
export function answerRequest(server: Server, visitor: Visitor, message: { t: string }): void {
  ANSWERS_BY_NAME.get(message.t)?.(visitor, message, server);
}

/**
 * Ties an answer to the shape of its message: the parameter type is inferred from the entries, so
 * the two cannot drift apart.
 */
function on<Entries extends v.ObjectEntries>(
  entries: Entries,
  answer: (
    visitor: Visitor,
    message: v.InferOutput<v.ObjectSchema<Entries, undefined>>,
    server: Server,
  ) => void,
): Answer {
  // Built once for each request type when the module loads, not for each message. `v.object`
  // leaves out unlisted keys, so the `...aim` of an answer cannot bring other fields into an
  // order.
  const shape = v.object(entries);
  return (visitor, message, server) => answer(visitor, readShape(shape, message), server);
}

/** Both coordinates of the aim are required. */
function aimed({ targetId, aimX, aimZ }: WorldAim): WorldAim {
  // With `aimX` 5 and no `aimZ`, the target alone remains. Comparing with undefined keeps a
  // coordinate of 0, which is a valid place.
  return aimX === undefined || aimZ === undefined ? { targetId } : { targetId, aimX, aimZ };
}

/**
 * Sends a line of chat to the visitors whom the channel reaches, except where a block stands
 * between the two. The speaker is not left out of the loop, so his own line comes back to him by
 * the same tests.
 */
function say(
  speaker: Visitor,
  { channel, text }: { channel: WorldChatChannel; text: string },
  server: Server,
): void {
  const { roleId, identity, area, sectId, state } = speaker;
  // Called below without its object, so it must not depend on `this`.
  const { isBlocked } = neighboursOf(server);
  // Several areas can share a region, so `nearby` compares the area itself before the distance:
  // positions in different areas say nothing about each other. Without the null check, all players
  // without a sect would hear one another as if they formed one.
  const hears: Record<WorldChatChannel, (hearer: Visitor) => boolean> = {
    nearby: (hearer) => hearer.area === area && groundDistance(hearer.state.player, state.player) <= NEARBY,
    region: (hearer) => hearer.area.regionId === area.regionId,
    sect: (hearer) => sectId !== null && hearer.sectId === sectId,
    world: () => true,
  };
  // Required before the line is created or sent, so a refusal thrown here reaches no hearer. It is
  // asked even if nobody turns out to hear the line.
  requirePatience(server, roleId);
  // Created once outside the loop, so that all hearers get the same id and time for it.
  const line = { id: randomUUID(), channel, text, senderName: identity.name, timestampMs: identity.now() };
  for (const hearer of areasOf(server).visitors) {
    if (hears[channel](hearer) && !isBlocked(roleId, hearer.roleId))
      hearer.identity.send({ t: 'world_chat', message: line });
  }
}
