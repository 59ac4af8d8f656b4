/*
 * Puts test players into a battle and talks to it over real sockets. `openBattle` builds the
 * line-up directly in the server's arena, without matchmaking. A player then connects with
 * `dialBattle`, or with `joinBattle` to look at what the server sends.
 */
import { once } from 'node:events';
import { WebSocket } from 'ws';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { arenaOf } from '#server/battles/arena';
import type { Battle } from '#server/battles/battle';
import type { LineUpSeat } from '#server/lobby/neighbours';
import { LANE_FILL_ORDER } from '#shared/lanes/lane-defaults';
import { GAME_MODES } from '#shared/matchmaking/game-modes';
import {
  BATTLE_WS_PATH,
  type ClientMessage,
  decodeServerMessage,
  encodeClientMessage,
  type HelloMessage,
  type ServerMessage,
} from '#shared/transport/battle-messages';
import { HELLO_VERSION } from '#shared/wire/wire-enums';
import type { TestPlayer, TestServer } from './test-server';

/** Opens a match as the lobby would, with bots in the remaining seats. */
export function openBattle(
  { server }: TestServer,
  modeId: string,
  people: Record<'blue' | 'red', TestPlayer[]>,
): Battle {
  const { mapMode, ruleset, teamSize } = GAME_MODES.get(modeId)!;
  const seats = (['blue', 'red'] as const).flatMap((team, side) =>
    Array.from({ length: teamSize }, (_, place): LineUpSeat => {
      // A place without a person leaves `role` undefined, which makes it a bot. People beyond the
      // team size are left out.
      const { role, accountId } = people[team][place] ?? {};
      return {
        team,
        accountId,
        roleId: role?.roleId,
        partyId: role?.roleId,
        isBot: !role,
        name: role?.name ?? `散仙${place}`,
        playerId: role ? `r_${role.roleId}` : `bot_${team}_${place}`,
        heroId: DEFAULT_HERO_ROSTER_IDS[side * teamSize + place]!,
        lane: LANE_FILL_ORDER[place]!,
        skinId: '',
        spells: ['s_flash', 's_ignite'],
        rank: null,
      };
    }),
  );
  // The region is that of the first blue player, so blue needs at least one person even if red has
  // some.
  const { regionId } = people.blue[0]!.role;
  return arenaOf(server).open({ regionId, modeId, mapMode, ruleset, aiTier: 'normal', seats });
}

/** A plain battle socket that has introduced itself. */
export async function dialBattle({ url }: TestServer, { client }: TestPlayer, hello: Partial<HelloMessage>) {
  // Replacing only `http` also turns `https` into `wss`.
  const socket = new WebSocket(url.replace('http', 'ws') + BATTLE_WS_PATH);
  const send = (message: ClientMessage) => socket.send(encodeClientMessage(message));
  // Sending before the socket is open would throw.
  await once(socket, 'open');
  // `hello` comes last, so a test can replace the version or token as well as name a match.
  send({ t: 'hello', hello: { version: HELLO_VERSION, token: client.accessToken!, matchId: '', ...hello } });
  return { socket, send };
}

/** The same, with a record of all received messages. */
export async function joinBattle(...dialling: Parameters<typeof dialBattle>) {
  const { socket, send } = await dialBattle(...dialling);
  const messages: ServerMessage[] = [];
  // No message is missed: an answer to the greeting can't be delivered before this code has run up
  // to its next wait.
  socket.on('message', (data: Buffer) => messages.push(decodeServerMessage(new Uint8Array(data))));
  // Created before the wait below, so that an early close is noted too.
  const closed = once(socket, 'close');
  const heard = <Kind extends ServerMessage['t']>(kind: Kind) =>
    messages.filter((message): message is Extract<ServerMessage, { t: Kind }> => message.t === kind);
  // The recording listener was added first, so the first message is already in `messages` when
  // this wait ends.
  await once(socket, 'message');
  return { socket, send, heard, closed };
}
