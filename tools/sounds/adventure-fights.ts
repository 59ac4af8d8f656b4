/*
 * Plays a trial and a hunt in the open world by script and records which sounds the fights would
 * make, without playing them. `note` hands the combat events to the game's own `playFightSound`
 * with an audio object that only writes down each call and its time. `densestOf` then picks the
 * busiest 12 seconds. The result has to survive JSON, as it is sent to a browser page that way.
 */
import type { PveCombatEvent } from '#adventure/common/pve-records';
import { createRunFromTicket } from '#adventure/stage/run/run-from-ticket';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { type AdventureAudio, playFightSound } from '#adventure/world-scene/fight-sounds';
import { ticketFor } from '../stages/played-run.ts';
import { chooseInput } from '../stages/scripted-player.ts';
import { Traveller } from '../world-journey/traveller.ts';

export interface AdventureCall {
  atSec: number;
  name: keyof AdventureAudio;
  args: unknown[];
}

export const WINDOW_SEC = 12;
const HUNT_SEC = 60;

/** The loudest stage for the hero whose blows hit the most enemies at once. */
export function listenToTrial(): AdventureCall[] {
  const run = createRunFromTicket(ticketFor('c6_s6', 'vagner'));
  const calls: AdventureCall[] = [];
  while (!run.result) {
    run.step(chooseInput(run));
    // Draining after each step gives the events the time at which they happened.
    note(run.drainCombatEvents(), run.timeSec, calls);
  }
  return densestOf(calls);
}

export function listenToOpenWorld(): AdventureCall[] {
  const world = new WorldPlayerState({ heroId: 'vagner', now: () => 0 });
  const traveller = new Traveller(world);
  const calls: AdventureCall[] = [];
  // Bound before the method is replaced; otherwise the replacement would call itself without end.
  const drain = world.drainCombatEvents.bind(world);
  world.drainCombatEvents = () => {
    const events = drain();
    note(events, world.simTimeSec, calls);
    // Whoever drains the world still gets the events.
    return events;
  };
  traveller.playUntil(
    'hunt',
    () => world.simTimeSec > HUNT_SEC,
    () => traveller.hunt(() => true),
  );
  return densestOf(calls);
}

function note(events: readonly PveCombatEvent[], atSec: number, calls: AdventureCall[]): void {
  const listen =
    (name: keyof AdventureAudio) =>
    (...args: unknown[]) =>
      void calls.push({ atSec, name, args });
  const audio: AdventureAudio = {
    playHit: listen('playHit'),
    playSkill: listen('playSkill'),
    playExplosion: listen('playExplosion'),
    playKill: listen('playKill'),
    playBuy: listen('playBuy'),
    playVictory: listen('playVictory'),
  };
  for (const event of events) playFightSound(event, audio);
}

/** The seconds with the most sounds, counted from their start. */
function densestOf(calls: readonly AdventureCall[]): AdventureCall[] {
  const from = (startSec: number) =>
    calls.filter(({ atSec }) => atSec >= startSec && atSec < startSec + WINDOW_SEC);
  // A window starts at each call and excludes its end; of equal ones the earliest stays. Calls at
  // 1, 5, 14, 16 and 17 s give the window from 5, returned as 0, 9 and 11. Without calls the
  // result is empty.
  let densest: AdventureCall[] = [];
  for (const { atSec } of calls) {
    const window = from(atSec);
    if (window.length > densest.length) densest = window;
  }
  const startSec = densest[0]?.atSec ?? 0;
  return densest.map((call) => ({ ...call, atSec: call.atSec - startSec }));
}
