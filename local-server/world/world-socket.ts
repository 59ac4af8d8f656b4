/*
 * Carries one player's connection to the world from the first greeting to the close. A message on
 * an open socket has to fit the rate allowance, the length limit and the envelope, or the socket
 * is terminated. A greeting checks the token and places a visitor in an area; other messages are
 * answered for that visitor and are dropped silently while there is none. Refusing a greeting ends
 * the connection, whereas a refused request leaves it open.
 */
import * as v from 'valibot';
import type { WebSocket } from 'ws';
import { isOfArea } from '#adventure/visit/boss-warnings';
import {
  OVERTAKEN_ERROR,
  WORLD_CHANNELS,
  WORLD_LEFT_CODE,
  type WorldPush,
} from '#adventure/visit/world-messages';
import { REGION_IDS } from '#adventure/world/catalog/region-records';
import { authenticate } from '../accounts/sessions';
import { Allowance, type Asker, askForWork } from '../frame/allowance';
import { noteFault } from '../frame/fault-log';
import { Refusal, refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import { HERO_ID, ID, readShape, text, wholeNumber } from '../frame/shapes';
import { roleNamed } from '../roles/roles';
import { admitSocket, dropWhenSilent, readMessage } from '../routes/sockets';
import { areasOf } from './areas';
import { bidFarewell } from './farewells';
import { answerRequest } from './requests';
import { Visitor } from './visitor';

const MAX_MESSAGE_CHARS = 64_000;
const MAX_UNREAD_BYTES = 2_000_000;

/**
 * The loose shape keeps the fields besides t, which ENTER still has to find in the same object.
 */
const ENVELOPE = v.looseObject({ t: ID });
const ENTER = v.object({
  token: text(4096),
  regionId: v.picklist(REGION_IDS),
  channelId: wholeNumber(1, WORLD_CHANNELS),
  name: text(64),
  heroId: HERO_ID,
  skinId: v.optional(text(64)),
  level: wholeNumber(1),
  sectId: v.nullish(text(64)),
});

/** A player's connection to the world. The token determines the player, whatever the messages contain. */
export function acceptWorldSocket(server: Server, socket: WebSocket): void {
  const messages = new Allowance(300, 80);
  const line = new Line(server, socket);
  dropWhenSilent(socket);
  socket.once('close', (code) => line.close(code));
  socket.on('message', (data) => {
    // Messages can still arrive after end has started closing the socket; without this check, a
    // late greeting could put the player back into an area.
    if (socket.readyState !== socket.OPEN) return;
    const message = messages.spend(server.clock.steady())
      ? readMessage(ENVELOPE, String(data), MAX_MESSAGE_CHARS)
      : undefined;
    if (message) line.hear(message);
    else socket.terminate();
  });
}

class Line {
  private owner: Asker | undefined;
  private visitor: Visitor | undefined;

  constructor(
    private readonly server: Server,
    private readonly socket: WebSocket,
  ) {}

  hear(message: { t: string }): void {
    const isGreeting = message.t === 'enter';
    try {
      if (isGreeting) this.enter(readShape(ENTER, message));
      else if (this.visitor) answerRequest(this.server, this.visitor, message);
    } catch (error) {
      if (!(error instanceof Refusal)) noteFault('world', error);
      const code = error instanceof Refusal ? error.errorName : 'INTERNAL';
      // A player who is not admitted is told why; without a reason, the client tries again later.
      if (isGreeting) this.end(code === 'RATE_LIMITED' ? undefined : code);
      else if (message.t === 'chat' && code === 'RATE_LIMITED') this.send({ t: 'world_chat_refused' });
    }
  }

  /**
   * The visitor is set aside because leave clears the field. If end ran first, none is left, so an
   * overtaken connection bids no farewell here, whatever its close code.
   */
  close(code: number): void {
    const { visitor } = this;
    this.leave();
    // Whoever has only lost the connection will be back.
    if (!visitor || code !== WORLD_LEFT_CODE) return;
    try {
      bidFarewell(this.server, visitor);
    } catch (error) {
      noteFault('world', error);
    }
  }

  private leave({ mayReturn = true } = {}): void {
    const { visitor } = this;
    this.visitor = undefined;
    if (visitor) areasOf(this.server).leave(visitor, { mayReturn });
  }

  /**
   * A greeting may be repeated on the same socket, so the account's former visitor can belong to
   * this connection or to another. It is looked up before leave, while it is still registered.
   */
  private enter(wish: v.InferOutput<typeof ENTER>): void {
    const { server } = this;
    const areas = areasOf(server);
    const owner = this.readToken(wish.token);
    const { accountId } = owner;
    askForWork(owner, 'worlds');
    const { roleId, name } = roleNamed({ server, accountId }, wish.name);
    const former = areas.visitors.find(({ identity }) => identity.accountId === accountId);
    if (former && !isOfArea(wish, former.area)) bidFarewell(server, former, wish);
    // Whoever joins another sect enters anew, too, but hasn't given up his duel.
    this.leave({ mayReturn: this.visitor?.sectId !== (wish.sectId ?? null) });
    // An account can only be in one place; the latest connection counts.
    areas.visitors.find(({ identity }) => identity.accountId === accountId)?.identity.end(OVERTAKEN_ERROR);
    // These functions are bound to this connection, so a later greeting on another socket can end
    // this one through the identity it finds.
    const identity = {
      accountId,
      roleId,
      name,
      now: () => server.clock.now(),
      steady: () => server.clock.steady(),
      send: (push: WorldPush) => this.send(push),
      end: (code: string) => this.end(code),
    };
    // The field is set before entering, so that if areas.enter throws, end can still take the
    // visitor out through leave.
    this.visitor = new Visitor(identity, areas.open(wish), wish);
    areas.enter(this.visitor);
  }

  /** Later tokens on the same socket must belong to the same player. */
  private readToken(token: string): Asker {
    const { server, socket, owner } = this;
    if (owner && authenticate(server, token).accountId !== owner.accountId) refuse('FORBIDDEN');
    this.owner ??= admitSocket(server, socket, { token, sayWhy: () => this.end('TOKEN_INVALID') });
    return this.owner;
  }

  private send(push: WorldPush): void {
    const { socket } = this;
    // Counts the bytes queued but not yet sent, so a client that stops reading is cut off instead
    // of filling the server's memory.
    if (socket.bufferedAmount > MAX_UNREAD_BYTES) socket.terminate();
    else if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(push));
  }

  /**
   * Leaving first means that the close event finds no visitor. The error has to go out before the
   * close, since send drops pushes once the socket is no longer open.
   */
  private end(code?: string): void {
    this.leave();
    if (code) this.send({ t: 'error', code });
    this.socket.close();
  }
}
