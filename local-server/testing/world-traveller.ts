/*
 * Puts a player without a page into the open world of a test server and plays it in steps.
 * `enterOpenWorld` loads the save, builds the world state, socket, duel ring and save keeper
 * around one shared `open` object, and returns once the socket is online. From then on the caller
 * sets the pace through `step` or `play`. Server callbacks pass through a proxy that records them
 * before the real reactions run, so tests can check both what arrived and what it did.
 */
import { createStore } from 'zustand';
import type { PveCombatEvent } from '#adventure/common/pve-records';
import { settleDuel } from '#adventure/open-world/actions/duels';
import { DuelRing } from '#adventure/open-world/duels/duel-ring';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { createServerEvents } from '#adventure/open-world/server/server-events';
import { WorldLink } from '#adventure/open-world/server/world-link';
import type { WorldSocketCallbacks } from '#adventure/open-world/socket/socket-callbacks';
import { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import { CloudSaves } from '#adventure/save/cloud-saves';
import type { DeviceRecords } from '#adventure/save/local-world-save';
import { SaveKeeper } from '#adventure/save/save-keeper';
import { WORLD_WS_PATH } from '#adventure/visit/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldStepInput } from '#adventure/world/state/world-records';
import type { TestPlayer, TestServer } from './test-server';

/**
 * `Required` strips the `undefined` of optional callbacks, which `Parameters` would not accept.
 */
type Heard<Name extends keyof WorldSocketCallbacks> = Parameters<Required<WorldSocketCallbacks>[Name]>;

/**
 * A player in the open world without a screen: with the page's own connection, reactions to the server, duels and saves.
 */
export interface WorldTraveller extends TestPlayer {
  world: WorldPlayerState;
  socket: WorldSocketClient;
  link: WorldLink;
  ring: DuelRing;
  keeper: SaveKeeper;
  /** For another visit with the same device. */
  device: DeviceRecords;
  /** What the player was told, in English. */
  notices: string[];
  /**
   * The arguments of each call so far, oldest first, including callbacks that have no reaction.
   */
  heard<Name extends keyof WorldSocketCallbacks>(name: Name): Heard<Name>[];
  /** Plays in real time until the condition is met. */
  play(isDone: () => unknown, decide?: () => Partial<WorldStepInput>): Promise<void>;
  /** Plays a single step. Returns what has happened in it. */
  step(input: Partial<WorldStepInput>): PveCombatEvent[];
}

/**
 * About 33 ms. It is both the real pause between steps and, divided by 1000, the seconds that the
 * link and keeper are told have passed.
 */
const STEP_MS = 1000 / 30;
/** Long enough for a busy machine. */
const PATIENCE_MS = 60_000;
const pause = () => new Promise((resolve) => setTimeout(resolve, STEP_MS));

export async function enterOpenWorld(
  server: TestServer,
  options: {
    regionId?: RegionId;
    channelId?: number;
    known?: TestPlayer;
    /** By default, the one on the server. */
    save?: object;
    device?: DeviceRecords;
    /**
     * Used for the world connection only; account and save requests still go through the player's
     * client.
     */
    lineUrl?: string;
  } = {},
): Promise<WorldTraveller> {
  const { regionId, channelId = 1, known, device = createDevice(), lineUrl = server.url } = options;
  const player = known ?? (await server.player());
  const { name } = player.role;
  const cloud = new CloudSaves(player.client, player.accountId);
  const stored = await cloud.load(device, { heroId: 'pk_jianxian', playerName: name });
  // A given save wins over the stored one, but the cloud is loaded either way.
  const world = new WorldPlayerState({ playerName: name, save: options.save ?? stored, now: Date.now });
  if (regionId && world.player.region !== regionId) world.enterRegion(regionId);

  const nothing = () => {};
  const notices: string[] = [];
  const calls: [name: string, values: unknown[]][] = [];
  // Holds just the parts of the page that are needed here, with empty functions for what would be
  // drawn. The cast hides that `socket`, `ring`, `keeper` and `link` are absent until
  // `Object.assign` below adds them, so nothing may use those before.
  const open = {
    world,
    scene: { mobs: new Map() },
    view: { nameplates: { pushFloatText: nothing } },
    controls: { halt: nothing, letGo: nothing, select: nothing },
    store: createStore(() => ({ invitations: [], sharedEvent: null })),
    notice: (_zh: string, en: string) => void notices.push(en),
    publish: nothing,
    shake: nothing,
    showPanel: nothing,
    // Refers to `keeper` before its declaration, which works because it is first called after the
    // keeper exists.
    save: () => void keeper.save(true),
  } as unknown as OpenWorld;
  const reactionsOfKeeper = { isClaiming: () => false, onFailure: nothing, loadAgain: nothing };
  const keeper = new SaveKeeper({ world, device, cloud, ...reactionsOfKeeper });
  const reactions = createServerEvents(open);
  const callbacks = new Proxy(reactions, {
    // Returns a function for any name, so a callback without a reaction is still recorded and then
    // yields undefined.
    get:
      (known, callback: keyof WorldSocketCallbacks) =>
      (...values: unknown[]) => {
        calls.push([callback, values]);
        return (known[callback] as ((...values: unknown[]) => unknown) | undefined)?.(...values);
      },
  });
  const { heroId, level } = world.player;
  const playerInfo = { name, heroId, level, sectId: world.sect.sectId };
  const url = lineUrl.replace('http', 'ws') + WORLD_WS_PATH;
  const setup = { account: player.client, regionId: world.player.region, playerInfo, url };
  const socket = new WorldSocketClient(setup, callbacks);
  socket.channelId = channelId;
  const ring = new DuelRing({
    world,
    findPeer: (id) => socket.getVisiblePeers().find((peer) => peer.id === id),
    strike: (...blow) => void socket.sendDuelStrike(...blow),
    onEnd: (hasWon) => settleDuel(open, hasWon),
  });
  const link = new WorldLink(socket, world, keeper);
  // The reactions and the ring hold this same object, so they see the added parts without being
  // created again.
  Object.assign(open, { socket, ring, keeper, link });
  keeper.step(0);
  // Not by the test runner, because tools also use this function.
  for (const deadline = Date.now() + PATIENCE_MS; socket.getStatus().mode !== 'online'; await pause()) {
    link.step(STEP_MS / 1000, Date.now());
    if (Date.now() < deadline) continue;
    // Otherwise, this visit could still begin, and displace the next one.
    socket.dispose();
    throw new Error('not in the world yet');
  }
  const step = (input: Partial<WorldStepInput>) => {
    // The hero stands still unless the input says otherwise.
    world.step({ moveX: 0, moveZ: 0, ...input });
    ring.step();
    // Drained once per step, after the duel, so that the link gets each event once. Callers have
    // to take them from the return value.
    const events = world.drainCombatEvents();
    for (const event of events) link.report(event);
    link.step(STEP_MS / 1000, Date.now(), 'run');
    keeper.step(STEP_MS / 1000);
    return events;
  };
  return {
    ...player,
    ...{ world, socket, link, ring, keeper, device, notices, step },
    heard: (name) => calls.filter(([called]) => called === name).map(([, values]) => values as never),
    async play(isDone, decide = () => ({})) {
      const deadline = Date.now() + PATIENCE_MS;
      // Checked before the first step, so a condition that already holds plays nothing, and before
      // the deadline, so a late success still counts.
      while (!isDone()) {
        if (Date.now() > deadline) throw new Error(`Still not done: ${isDone}`);
        step(decide());
        await pause();
      }
    },
  };
}

function createDevice(): DeviceRecords {
  const records = new Map<string, string>();
  return {
    // A key that was never written reads as null.
    read: (key) => JSON.parse(records.get(key) ?? 'null'),
    // Kept as text, so changing the object later does not change the record, and each read gives a
    // new copy.
    write: (key, value) => void records.set(key, JSON.stringify(value)),
  };
}
