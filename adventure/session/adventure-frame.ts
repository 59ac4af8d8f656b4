/*
 * Turns the current state of a session into the one object that `AdventureSession.frame`
 * serialises after its simulation steps. The outer frame holds units, shots and ground effects,
 * taken from the stage if there is one and otherwise from the world, while a nested block holds
 * texts, panel cells, map and pins. Building has a side effect: the fresh cells are stored in
 * `session.lastCells`. The caller clears the pending save and the socket's packets right
 * afterwards, so each of them reaches the app in a single frame.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import { type AdventureEffectRow, type AdventureShotRow, shotRow } from '#adventure/session/ground-marks';
import { type AdventureHeroBlock, buildHeroBlock } from '#adventure/session/hero-block';
import { type AdventurePin, buildObjective, buildPins } from '#adventure/session/map-pins';
import { buildPanelCells, type PanelName } from '#adventure/session/panels/session-panels';
import type { AdventureHttpRequest } from '#adventure/session/request-relay';
import type { AdventureUnitRow } from '#adventure/session/unit-poses';
import { buildUnitRows } from '#adventure/session/unit-rows';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import { shownProjectiles } from '#adventure/stage/run/run-snapshot';
import type { PanelCell } from '#adventure/visit/panel-cell';
import { worldRegions } from '#adventure/world/catalog/regions';
import { brawlRingOf } from '#adventure/world/state/activities/battle-royale';
import { UNITS_PER_METRE } from '#core/sessions/arena-scene';
import { tell, translate } from '#shared/text/translate';

/*
 * The data from which native apps display an adventure. These apps are released separately, so fields,
 * units and the order within rows must not change.
 */

export interface AdventureHostFrame {
  /**
   * Fields with a literal type have the same value in every frame. The two `as const` spreads
   * below supply them, except for `outgoing`.
   */
  id: 1;
  /** Time simulated by the adventure, in seconds. */
  time: number;
  winner: null;
  team: 'blue';
  status: '';
  /** Number of units in the frame. */
  roster: number;
  socketEpoch: number;
  closeSocketEpoch: number;
  connection: 'connected' | 'reconnecting';
  rtt: number;
  units: AdventureUnitRow[];
  hero?: AdventureHeroBlock;
  effects: AdventureEffectRow[];
  ended: false;
  invalid: false;
  barrier: 0;
  gate: null;
  shots: AdventureShotRow[];
  outgoing: [];
  adventure: AdventureFrame;
}

export interface AdventureFrame {
  title: string;
  objective: string;
  message: string;
  /**
   * Missing if the panel has no cells: an empty list becomes undefined, which JSON leaves out.
   */
  cells?: AdventureCell[];
  panel?: PanelName;
  /** Left, bottom, width and height in centimetres. */
  map: [x: number, y: number, w: number, h: number];
  pins: AdventurePin[];
  region: string;
  /** A save to be stored by the native app. */
  save?: string;
  /** Set when the adventure is over. */
  exit: boolean;
  /** A request to be sent by the native app. */
  request?: AdventureHttpRequest;
  /** Messages for the world server, the oldest first. */
  packets: string[];
  heroId?: string;
  flying: boolean;
  dodgeCd: number;
  /** 0 until the server has welcomed the player. */
  channel: number;
}

/**
 * The app learns only whether a cell can be tapped. What the tap does stays in the session, in
 * `lastCells`.
 */
export type AdventureCell = Omit<PanelCell, 'tap'> & { tap: boolean };

/**
 * Used where no region gives a `halfSize`, as in a stage. The map is then a square with sides of
 * 60 metres around the origin.
 */
const ARENA_HALF_M = 30;

export function buildAdventureFrame(session: AdventureSession): AdventureHostFrame {
  const { stage, world, socket, marks, time } = session;
  const telegraphs = (stage ?? world)?.telegraphs ?? [];
  const projectiles = stage ? shownProjectiles(stage) : (world?.projectiles ?? []);
  const units = buildUnitRows(session);
  // True while an online world with a socket has no server id yet. Without a socket, a server or a
  // world there is nothing to wait for, so the frame says "connected".
  const isAlone = session.hasSocket && session.online && world && !socket.serverId;
  return {
    ...({ id: 1, time, winner: null, team: 'blue', status: '' } as const),
    roster: units.length,
    socketEpoch: socket.epoch,
    closeSocketEpoch: socket.closedEpoch,
    connection: isAlone ? 'reconnecting' : 'connected',
    rtt: socket.ping,
    units,
    hero: buildHeroBlock(session),
    effects: marks.rows(
      time,
      [...telegraphs, ...socket.warnings.live.values()],
      brawlRingOf(world?.activity ?? null),
    ),
    ...({ ended: false, invalid: false, barrier: 0, gate: null } as const),
    shots: projectiles.map(shotRow),
    outgoing: [],
    adventure: buildAdventureBlock(session),
  };
}

function buildAdventureBlock(session: AdventureSession): AdventureFrame {
  const { stage, world, busy, socket } = session;
  const region = world && worldRegions[world.player.region];
  const half = (region?.halfSize ?? ARENA_HALF_M) * UNITS_PER_METRE;
  // The running stage decides, then the chapter being looked at. The first chapter covers an index
  // without an entry.
  const theme = (stage?.stage ?? stageChapters[session.chapter] ?? stageChapters[0]!).arenaTheme;
  session.lastCells = buildPanelCells(session);
  // Text marked as typed is passed on as it is, since translating could change it. While the
  // session is busy each cell is disabled, whatever its own flag says.
  const cells = session.lastCells.map(({ tap, disabled, ...cell }) => ({
    ...cell,
    title: cell.isTyped ? cell.title : translate(cell.title),
    detail: cell.isDetailTyped ? cell.detail : cell.detail && translate(cell.detail),
    tap: tap !== undefined,
    disabled: busy !== '' || disabled,
  }));
  // The busy text hides a notice, and a notice counts only until `noticeUntil`: one said at second
  // 10 is gone from 13.5 on.
  return {
    title: stage ? tell(stage.stage.titleZh, stage.stage.titleEn) : translate(region?.nameZh ?? '渡劫闯关'),
    objective: translate(buildObjective(session)),
    message: translate(busy || (session.elapsed < session.noticeUntil ? session.notice : '')),
    cells: cells.length > 0 ? cells : undefined,
    panel: session.panel ?? undefined,
    map: [-half, -half, 2 * half, 2 * half],
    pins: buildPins(session),
    region: region?.mapAssetId ?? stageArenaAssetId(theme),
    save: session.pendingSave,
    exit: session.exit,
    request: session.relay.request(),
    packets: socket.packets,
    heroId: (stage ?? world)?.player.heroId,
    flying: world?.player.flying ?? false,
    dodgeCd: world?.player.dodgeCooldown ?? 0,
    channel: socket.serverId ? socket.channel : 0,
  };
}
