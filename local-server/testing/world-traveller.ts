import type { WorldSocketCallbacks } from '#adventure/open-world/socket/socket-callbacks';
import { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import type { PveCombatEvent } from '#adventure/pve-records';
import { HeroReport, vitalsOf } from '#adventure/session/hero-report';
import { WORLD_WS_PATH } from '#adventure/session/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldStepInput } from '#adventure/world/state/world-records';
import type { TestPlayer, TestServer } from './test-server';

type Heard<Name extends keyof WorldSocketCallbacks> = Parameters<Required<WorldSocketCallbacks>[Name]>;

/** A player in the open world with the page's own socket client, connected as on the real screen. */
export interface WorldTraveller extends TestPlayer {
  world: WorldPlayerState;
  socket: WorldSocketClient;
  heard<Name extends keyof WorldSocketCallbacks>(name: Name): Heard<Name>[];
  /** Plays in real time until the condition is met. */
  play(isDone: () => unknown, decide?: () => Partial<WorldStepInput>): Promise<void>;
  /** Plays a single step. Returns what has happened in it. */
  step(input: Partial<WorldStepInput>): PveCombatEvent[];
}

const STEP_MS = 1000 / 30;
const pause = () => new Promise((resolve) => setTimeout(resolve, STEP_MS));

export async function enterOpenWorld(
  server: TestServer,
  options: {
    regionId?: RegionId;
    channelId?: number;
    known?: TestPlayer;
    save?: object;
    lineUrl?: string;
  } = {},
): Promise<WorldTraveller> {
  const { regionId = 'taoyuan', channelId = 1, known, save, lineUrl = server.url } = options;
  const player = known ?? (await server.player());
  const { name } = player.role;
  const world = new WorldPlayerState({ playerName: name, save, now: Date.now });
  if (world.player.region !== regionId) world.enterRegion(regionId);
  const calls: [name: string, values: unknown[]][] = [];
  const reactions: WorldSocketCallbacks = {
    onStatusChange: ({ mode }) => world.setOnline(mode === 'online'),
    onMobsUpdate: (mobs) => world.applyServerMobs(mobs),
    onNodesUpdate: (nodes) => world.applyServerGatherNodes(nodes),
    onCharacterLoaded: () => hero.begin(),
    onCombatEffect: (effect) => world.applyServerCombatEffect(effect),
    onBossResolve: (warning, hit) => world.applyServerBossImpact(warning, hit),
    onCombatVfx: (event) => {
      const { targetHp } = event;
      if (event.kind === 'mob_hit' && socket.isSelf(event.targetId) && targetHp !== undefined)
        world.applyServerMobImpact({ ...event, targetHp });
    },
  };
  const callbacks = new Proxy(reactions, {
    get:
      (known, callback: keyof WorldSocketCallbacks) =>
      (...values: unknown[]) => {
        calls.push([callback, values]);
        (known[callback] as ((...values: unknown[]) => void) | undefined)?.(...values);
      },
  });
  const playerInfo = { name, heroId: world.player.heroId, level: world.player.level };
  const url = lineUrl.replace('http', 'ws') + WORLD_WS_PATH;
  const socket = new WorldSocketClient({ account: player.client, regionId, playerInfo, url }, callbacks);
  socket.channelId = channelId;
  const hero = new HeroReport(world, (build) => void socket.sendBuildSync(build));
  await socket.connectIfAuthenticated();
  // Not by the test runner, because tools also use this function.
  for (const deadline = Date.now() + 5000; socket.getStatus().mode !== 'online'; await pause()) {
    if (Date.now() > deadline) throw new Error('not in the world yet');
  }
  const step = (input: Partial<WorldStepInput>) => {
    world.step({ moveX: 0, moveZ: 0, ...input });
    const events = world.drainCombatEvents();
    if (world.onlineAuthoritative) {
      for (const event of events) {
        socket.sendCombatCommand(event);
        if (event.kind === 'gather') socket.sendGatherComplete(event.targetId!);
        if (event.dodgeInput) socket.sendDodge();
      }
      hero.follow();
      const { x, y, z, facing, flying } = world.player;
      socket.sendPlayerMove({ x, y, z, facing, flying, ...vitalsOf(world), action: 'run' }, Date.now());
    }
    socket.step(STEP_MS / 1000);
    return events;
  };
  return {
    ...player,
    world,
    socket,
    step,
    heard: (name) => calls.filter(([called]) => called === name).map(([, values]) => values as never),
    async play(isDone, decide = () => ({})) {
      const deadline = Date.now() + 25_000;
      while (!isDone()) {
        if (Date.now() > deadline) throw new Error(`Still not done: ${isDone}`);
        step(decide());
        await pause();
      }
    },
  };
}
