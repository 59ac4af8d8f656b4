/*
 * Builds just enough of an `OpenWorld` for tests of its actions: a real world state, store,
 * controls and duel ring, with empty functions in place of display and connection. What a test
 * wants to check is recorded in `strikes` and `saves`. Unless a world is passed in, its clock
 * stands still at 0.
 */
import { createStore } from 'zustand';
import { settleDuel } from '#adventure/open-world/actions/duels';
import { type DuelHost, DuelRing } from '#adventure/open-world/duels/duel-ring';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';

/** A visit to the open world for tests: without a screen, and with a server that hears nothing. */
export function stageVisit(world = new WorldPlayerState({ now: () => 0 })) {
  const nothing = () => {};
  const strikes: Parameters<DuelHost['strike']>[] = [];
  const visit = { strikes, saves: 0 };
  const open = Object.assign(visit, {
    world,
    store: createStore(() => ({ sharedEvent: null, invitations: [] })),
    controls: new WorldControls(world, new WorldOrbitCamera()),
    scene: { player: { swapAppearance: nothing }, readySkills: nothing },
    view: { nameplates: { pushFloatText: nothing } },
    socket: {
      regionId: world.player.region,
      isSelf: (id: string) => id === 'self',
      updatePlayerHero: nothing,
      getStatus: () => ({ mode: 'local' }),
      getVisiblePeers: () => [],
    },
    link: { follow: nothing },
    claimer: { pending: false },
    keeper: { writer: {} },
    setup: { skinOf: nothing },
    closePanel: nothing,
    publish: nothing,
    shake: nothing,
    notice: nothing,
    // `Object.assign` returns `visit` itself, so this count can be read from the finished visit.
    save: () => void visit.saves++,
  }) as unknown as OpenWorld & typeof visit;
  // Created after `open`, which `onEnd` passes to `settleDuel`, and then added to that same
  // object.
  const ring = new DuelRing({
    world,
    findPeer: () => undefined,
    strike: (...blow) => void strikes.push(blow),
    onEnd: (hasWon) => settleDuel(open, hasWon),
  });
  return Object.assign(open, { ring });
}
