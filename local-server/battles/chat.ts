import { Allowance } from '../frame/allowance';
import type { Server } from '../frame/server';
import { neighboursOf } from '../lobby/neighbours';
import type { Line } from './line';
import type { Sent } from './wire';

interface Hearer {
  /** Absent for spectators without a role in the match's region. */
  roleId?: string;
  line?: Line;
}

interface Speaker extends Hearer {
  chat: Allowance;
}

/** How often players and spectators may write during a match. */
export function allowChat(): Allowance {
  return new Allowance(6, 0.5);
}

/** Whoever has blocked the speaker, or is blocked by them, does not hear it. */
export function speak(server: Server, speaker: Speaker, said: Sent, hearers: Iterable<Hearer>): void {
  if (!speaker.chat.spend(server.clock.steady())) {
    speaker.line?.notice('chat_too_fast');
    return;
  }
  const { isBlocked } = neighboursOf(server);
  for (const { roleId = '', line } of hearers) if (!isBlocked(speaker.roleId!, roleId)) line?.send(said);
}
