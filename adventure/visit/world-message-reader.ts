/*
 * Turns raw text from the world server into typed messages in two steps. `parseWorldFrame` parses
 * the JSON and checks just the type in `t`; `readWorldPush` then looks that type up in `READERS`
 * and lets the reader found there pick out and check the fields. A reader answers undefined if
 * something is missing that the message is useless without, which drops the whole message, while
 * lesser gaps get a default or stay undefined. No state is kept between messages, and the current
 * time is passed in as `nowMs`.
 */
import {
  isFiniteNumber,
  mapValues,
  readNumber,
  readSeconds,
  readText,
} from '#adventure/common/stored-values';
import {
  CHAT_CHANNELS,
  type WorldBossHit,
  type WorldBossState,
  type WorldBossTelegraph,
  type WorldCombatEffect,
  type WorldCombatVfx,
  type WorldDuel,
  type WorldPlayerRecord,
  type WorldPush,
  type WorldPushes,
  type WorldSharedEvent,
} from '#adventure/visit/world-messages';
import { isRegionId } from '#adventure/world/catalog/region-records';
import { BASE_BOUNTY_GOLD } from '#adventure/world/characters/world-character';
import type { WorldShield } from '#adventure/world/state/fight/sandbox-mirror';
import { fieldsOf, isRecord, listOf } from '#shared/text/outside-values';

/* The messages received over the world socket, validated. Incomplete messages are ignored. */

type Fields = Readonly<Record<string, unknown>>;
/**
 * Demands a reader for each type in `WorldPushes`, so a message type added there does not compile
 * until it is read here. Undefined as a result means that the message is dropped.
 */
type Readers = { [T in keyof WorldPushes]: (fields: Fields, nowMs: number) => WorldPushes[T] | undefined };

const DEFAULT_NAME = '天命者';

/**
 * A `Map` rather than a plain object, because the key comes from outside: a type such as
 * "constructor" finds nothing here, but would find an inherited function on an object.
 */
const READERS = new Map(
  Object.entries({
    // Has no required field, so a welcome gets through even if parts of it are unusable. An empty
    // player id or an unknown region becomes undefined, and broken entries of `nearbyPlayers` are
    // left out one by one.
    world_welcome: ({ player, nearbyPlayers, mobs, gatherNodes, character, sharedEvent, boss }) => {
      const { id, regionId, channelId } = fieldsOf(player);
      return {
        player: {
          id: text(id) || undefined,
          regionId: isRegionId(regionId) ? regionId : undefined,
          channelId: number(channelId),
        },
        nearbyPlayers: listOf(nearbyPlayers).map(readPlayer).filter(isPresent),
        mobs: withIds(mobs),
        gatherNodes: withIds(gatherNodes),
        character: isRecord(character) ? character : undefined,
        sharedEvent: readSharedEvent(sharedEvent),
        boss: readBoss(boss),
      };
    },
    error: ({ code }) => ({ code: readText(code, '') }),
    pong: ({ clientTs }) => (isFiniteNumber(clientTs) ? { clientTs } : undefined),
    world_player_enter: ({ player }) => about('player', readPlayer(player)),
    world_player_move: ({ player }) => about('player', readPlayer(player)),
    world_player_leave: ({ playerId }) => about('playerId', text(playerId)),
    // An empty list is still news and gets through; the message is dropped only if `mobs` is no
    // array.
    world_aoi_tick: ({ mobs }) => about('mobs', withIds(mobs)),
    world_nodes_update: ({ gatherNodes }) => about('gatherNodes', withIds(gatherNodes)),
    world_boss_telegraph: ({ telegraph }) => about('telegraph', readTelegraph(fieldsOf(telegraph))),
    // Depends on `castId` alone, which ties the outcome to its telegraph. `hits` stays undefined
    // if no list was sent, which differs from an empty list, and a hit that cannot be read does
    // not discard the others.
    world_boss_resolve: ({ castId, sourceId, regionId, channelId, cancelled, hits, perfectDodge }) =>
      typeof castId === 'string'
        ? {
            castId,
            sourceId: readText(sourceId, ''),
            regionId: readText(regionId, ''),
            channelId: readNumber(channelId, 0),
            cancelled: cancelled === true,
            hits: Array.isArray(hits) ? hits.map(readBossHit).filter(isPresent) : undefined,
            perfectDodge: perfectDodge === true,
          }
        : undefined,
    world_boss_update: ({ boss }) => about('boss', readBoss(boss)),
    world_combat_ack: ({ effect }) => about('effect', readEffect(effect)),
    world_combat_vfx: ({ event }) => about('event', readVfx(event)),
    // Not dropped for missing fields. Without `remainingHp` the target counts as having 1 health,
    // not 0, so a gap does not look like a death; `maxHp` is at least 1, so it can be divided by.
    world_pvp_hit: (hit) => ({
      attackerId: readText(hit.attackerId, ''),
      targetId: readText(hit.targetId, ''),
      damage: readNumber(hit.damage, 0),
      cc: readText(hit.cc, 'none'),
      ccDuration: readSeconds(hit.ccDuration),
      remainingHp: readNumber(hit.remainingHp, 1),
      maxHp: Math.max(1, readNumber(hit.maxHp, 1)),
      shields: readShields(hit.shields),
      isRevived: hit.isRevived === true,
      wounds: number(hit.wounds),
    }),
    world_pvp_kill: (kill) => ({
      killerId: readText(kill.killerId, ''),
      killerName: readText(kill.killerName, ''),
      victimId: readText(kill.victimId, ''),
      victimName: readText(kill.victimName, ''),
      bountyGold: readNumber(kill.bountyGold, BASE_BOUNTY_GOLD),
      killerStreak: readNumber(kill.killerStreak, 1),
      killerNewBounty: readNumber(kill.killerNewBounty, BASE_BOUNTY_GOLD),
    }),
    world_event_state: ({ event }) => about('event', readSharedEvent(event)),
    // The event is required, the payouts are not: without a list they stay undefined.
    world_event_end: ({ event, payouts }) => {
      const ended = readSharedEvent(event);
      return ended && { event: ended, payouts: Array.isArray(payouts) ? payouts.map(readPayout) : undefined };
    },
    // Needs a message object, but fills each gap in it. Without an id, a line read at `nowMs` 5000
    // is called "srv_5000"; an unknown channel becomes "region", and a missing time becomes
    // `nowMs`.
    world_chat: ({ message }, nowMs) => {
      if (!isRecord(message)) return undefined;
      const line = {
        id: readText(message.id, '') || `srv_${nowMs}`,
        channel: CHAT_CHANNELS.find((known) => known === message.channel) ?? 'region',
        senderName: readText(message.senderName, DEFAULT_NAME),
        text: readText(message.text, ''),
        timestampMs: readNumber(message.timestampMs, nowMs),
      };
      return { message: line };
    },
    // The type alone is the news. The empty object is truthy, so it passes the check in
    // `readWorldPush`, where undefined would drop it.
    world_chat_refused: () => ({}),
    world_squad_update: readSquad,
    world_squad_ack: readSquad,
    world_squad_dungeon_start: readLaunch,
    world_squad_dungeon_ack: readLaunch,
    world_duel_invite: readDuel,
    world_duel_started: readDuel,
    world_duel_update: readDuel,
    world_duel_ended: readDuel,
    world_duel_ack: readDuel,
  } satisfies Readers),
);

/**
 * Only `t` has been checked; the other fields remain unknown until a reader has looked at them.
 */
type WorldFrame = Fields & { t: string };

/** Returns nothing if the text is not a message. */
export function parseWorldFrame(text: string): WorldFrame | undefined {
  try {
    // Throws on text that is not JSON, hence the `try`. Valid JSON such as `5` or `{}` gets past
    // this line but fails the check for a string `t`.
    const fields: unknown = JSON.parse(text);
    return isRecord(fields) && typeof fields.t === 'string' ? (fields as WorldFrame) : undefined;
  } catch {
    return undefined;
  }
}

/** Reads a message of the world server. Returns nothing if it is incomplete or unknown. */
export function readWorldPush(fields: WorldFrame, nowMs: number): WorldPush | undefined {
  const message = READERS.get(fields.t)?.(fields, nowMs);
  // `t` and `claimKey` come after the spread, so no field of the same name from a reader can
  // replace them. The cast is needed because the table lookup loses the link between a type and
  // the shape of its message.
  return message && ({ ...message, t: fields.t, claimKey: text(fields.claimKey) } as WorldPush);
}

/**
 * Most gaps stay undefined, which means "unchanged" to whoever applies the record. `pkMode`,
 * `sectId`, the position and `flying` cannot say that: if missing, they become "peace", null, 0
 * and false.
 */
function readPlayer(value: unknown): WorldPlayerRecord | undefined {
  const player = fieldsOf(value);
  const { id, pkMode, items, sectId } = player;
  // Ids may be strings or numbers and leave as strings: 42 becomes "42", and 0 is valid, but an
  // empty string is not.
  if ((typeof id !== 'string' && !isFiniteNumber(id)) || id === '') return undefined;
  // Kept apart so that a missing maximum stays undefined, while a sent one is raised to at least
  // 1.
  const maxHp = number(player.maxHp);
  return {
    id: String(id),
    name: text(player.name),
    heroId: text(player.heroId) || undefined,
    skinId: text(player.skinId),
    level: number(player.level),
    hp: number(player.hp),
    maxHp: maxHp === undefined ? undefined : Math.max(1, maxHp),
    items: Array.isArray(items) ? items.filter((item) => typeof item === 'string') : undefined,
    bountyGold: number(player.bountyGold),
    killStreak: number(player.killStreak),
    pkMode: pkMode === 'karma' || pkMode === 'free' ? pkMode : 'peace',
    sinValue: number(player.sinValue),
    action: text(player.action),
    sectId: text(sectId) ?? null,
    x: readNumber(player.x, 0),
    y: readNumber(player.y, 0),
    z: readNumber(player.z, 0),
    facing: number(player.facing),
    flying: player.flying === true,
    regionId: text(player.regionId),
    channelId: number(player.channelId),
  };
}

/**
 * A warning without an id, a known shape or a finite place and radius could not be drawn or
 * matched to its outcome, so it is dropped. Without a direction it points along positive z.
 */
function readTelegraph(telegraph: Fields): WorldBossTelegraph | undefined {
  const { castId, shape, x, z, radius } = telegraph;
  if (typeof castId !== 'string' || castId === '') return undefined;
  if (shape !== 'circle' && shape !== 'line' && shape !== 'cone') return undefined;
  if (!isFiniteNumber(x) || !isFiniteNumber(z) || !isFiniteNumber(radius)) return undefined;
  return {
    castId,
    shape,
    x,
    z,
    radius,
    sourceId: readText(telegraph.sourceId, ''),
    regionId: readText(telegraph.regionId, ''),
    channelId: readNumber(telegraph.channelId, 0),
    dirX: readNumber(telegraph.dirX, 0),
    dirZ: readNumber(telegraph.dirZ, 1),
    duration: readSeconds(telegraph.duration),
    color: readText(telegraph.color, '#fb7185'),
  };
}

/**
 * Without `maxHp`, the remaining health serves as the maximum: 300 left gives 300 of 300, and 0
 * left gives 0 of 1.
 */
function readBossHit(value: unknown): WorldBossHit | undefined {
  const hit = fieldsOf(value);
  const { targetId, remainingHp, maxHp } = hit;
  if (typeof targetId !== 'string' || !isFiniteNumber(remainingHp)) return undefined;
  return {
    targetId,
    remainingHp,
    maxHp: Math.max(1, readNumber(maxHp, remainingHp)),
    damage: readNumber(hit.damage, 0),
    cc: readText(hit.cc, 'none'),
    ccDuration: readSeconds(hit.ccDuration),
    respawnSec: number(hit.respawnSec),
    shields: readShields(hit.shields),
    isRevived: hit.isRevived === true,
    wounds: number(hit.wounds),
  };
}

/**
 * Health and mana are required. The lists are read by position, so an unusable entry is replaced
 * and not removed: items "a", 7, "b" become "a", null, "b", and the later slots keep their index.
 * Missing shields become an empty list here, unlike in the other messages.
 */
function readEffect(value: unknown): WorldCombatEffect | undefined {
  const effect = fieldsOf(value);
  const { hp, mp } = effect;
  if (!isFiniteNumber(hp) || !isFiniteNumber(mp)) return undefined;
  return {
    hp,
    mp,
    regionId: readText(effect.regionId, ''),
    channelId: readNumber(effect.channelId, 0),
    heroId: readText(effect.heroId, ''),
    spells: listOf(effect.spells).map((id) => readText(id, '')),
    items: listOf(effect.items).map((id) => text(id) || null),
    spellCooldowns: listOf(effect.spellCooldowns).map(readSeconds),
    smiteCharges: readNumber(effect.smiteCharges, 0),
    smiteChargeTimer: readSeconds(effect.smiteChargeTimer),
    itemSlotCooldowns: listOf(effect.itemSlotCooldowns).map(readSeconds),
    stasisSec: readSeconds(effect.stasisSec),
    shields: readShields(effect.shields) ?? [],
    wounds: number(effect.wounds),
    struckSec: number(effect.struckSec),
  };
}

/**
 * Only the place is required. `damage` and `targetHp` stay undefined if missing, so that no number
 * is not mistaken for 0.
 */
function readVfx(value: unknown): WorldCombatVfx | undefined {
  const event = fieldsOf(value);
  const { x, z, hits } = event;
  if (!isFiniteNumber(x) || !isFiniteNumber(z)) return undefined;
  return {
    x,
    z,
    kind: readText(event.kind, ''),
    sourceId: readText(event.sourceId, ''),
    targetId: text(event.targetId),
    aimX: number(event.aimX),
    aimZ: number(event.aimZ),
    color: text(event.color),
    damage: number(event.damage),
    hits: Array.isArray(hits)
      ? hits
          .map(fieldsOf)
          .map((hit) => ({ targetId: readText(hit.targetId, ''), damage: readNumber(hit.damage, 0) }))
      : undefined,
    targetHp: number(event.targetHp),
    targetMaxHp: number(event.targetMaxHp),
    respawnSec: number(event.respawnSec),
    shields: readShields(event.shields),
    isRevived: event.isRevived === true,
    wounds: number(event.wounds),
  };
}

/**
 * Undefined means that nothing was said about shields, an empty list that there are none. An entry
 * without an amount is kept with 0.
 */
function readShields(value: unknown): WorldShield[] | undefined {
  if (!Array.isArray(value)) return undefined;
  return value.map(fieldsOf).map(({ amount, key, remainingSec }) => ({
    amount: readNumber(amount, 0),
    key: text(key),
    remainingSec: number(remainingSec),
  }));
}

/**
 * Counts as alive only if the server says exactly `true`. The entries of the leaderboard are
 * passed on unchecked.
 */
function readBoss(value: unknown): WorldBossState | undefined {
  if (!isRecord(value)) return undefined;
  return {
    bossId: readText(value.bossId, ''),
    hp: readNumber(value.hp, 0),
    maxHp: Math.max(1, readNumber(value.maxHp, 1)),
    alive: value.alive === true,
    leaderboard: listOf(value.leaderboard),
  };
}

/**
 * Details that differ between events are kept as sent and unchecked. The spread must come first,
 * so that the three checked fields replace their raw values.
 */
function readSharedEvent(value: unknown): WorldSharedEvent | undefined {
  if (!isRecord(value)) return undefined;
  return {
    ...value,
    eventId: readText(value.eventId, ''),
    status: readText(value.status, ''),
    starterName: readText(value.starterName, ''),
  };
}

function readPayout(value: unknown) {
  const { name, playerId, stones } = fieldsOf(value);
  return { name: readText(name, ''), playerId: text(playerId), stones: readNumber(stones, 0) };
}

/**
 * Null is a valid answer and means no squad, so it gets through; a missing field drops the
 * message. What the squad contains is not checked here.
 */
function readSquad({ squad }: Fields) {
  return squad === null || isRecord(squad) ? { squad } : undefined;
}

function readLaunch({ launch }: Fields) {
  return isRecord(launch) ? { launch } : undefined;
}

/**
 * Any duel object is accepted. The arena's centre and radius and the winner stay undefined until
 * they are sent, and a health value that is no number counts as 0.
 */
function readDuel({ duel }: Fields): { duel: WorldDuel } | undefined {
  if (!isRecord(duel)) return undefined;
  return {
    duel: {
      duelId: readText(duel.duelId, ''),
      status: readText(duel.status, ''),
      challengerId: readText(duel.challengerId, ''),
      challengerName: readText(duel.challengerName, ''),
      targetId: readText(duel.targetId, ''),
      targetName: readText(duel.targetName, ''),
      centerX: number(duel.centerX),
      centerZ: number(duel.centerZ),
      radius: number(duel.radius),
      hpByPlayer: mapValues(fieldsOf(duel.hpByPlayer), (hp) => readNumber(hp, 0)),
      maxHp: Math.max(1, readNumber(duel.maxHp, 1)),
      winnerId: text(duel.winnerId),
      stunSec: readSeconds(duel.stunSec),
    },
  };
}

/** Mobs and nodes are read field by field where they are applied. */
function withIds(value: unknown): { id: string }[] | undefined {
  // Entries without a string id are left out, which can leave an empty list; undefined is kept for
  // a value that is no array.
  return Array.isArray(value)
    ? value.filter((entry): entry is { id: string } => isRecord(entry) && typeof entry.id === 'string')
    : undefined;
}

/**
 * Wraps a required field, so that its absence drops the message. Only undefined counts as absent:
 * an empty list or empty string gets through.
 */
function about<Name extends string, Value>(name: Name, value: Value | undefined) {
  return value === undefined ? undefined : ({ [name]: value } as Record<Name, Value>);
}

/**
 * A type guard, so that `filter` also removes undefined from the element type.
 */
function isPresent<Value>(value: Value | undefined): value is Value {
  return value !== undefined;
}

function number(value: unknown): number | undefined {
  return isFiniteNumber(value) ? value : undefined;
}

/**
 * Keeps an empty string. Callers to whom that means "missing" add `|| undefined` or `|| null`.
 */
function text(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
