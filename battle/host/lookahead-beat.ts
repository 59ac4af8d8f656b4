import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** Data about the future of a delayed broadcast for its commentary, as plain JSON data. */
export interface LookaheadBeat {
  simTimeSec: number;
  displayTimeSec: number;
  delaySec: number;
  /** The first wait of the broadcast is over. */
  prerollDone: boolean;

  blueKills: number;
  redKills: number;
  blueGold: number;
  redGold: number;
  /** Turrets that the team has destroyed. */
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  /** 0 while the monster lives. */
  dragonRespawnSec: number;
  baronRespawnSec: number;
  dragonAlive: boolean;
  baronAlive: boolean;
  pioneerAlive: boolean;

  /** A minion has left the surroundings of the bases. */
  minionsInLane: boolean;
  lanePrio: Record<'top' | 'mid' | 'bot', PlayTeam | 'even'>;
  heroes: LookaheadHeroFact[];
  /** Since the beat before, oldest first. */
  events: LookaheadEvent[];
}

export interface LookaheadHeroFact {
  id: number;
  heroId: string;
  name: string;
  team: PlayTeam;
  role: SeatRole;
  archetype: string;
  alive: boolean;
  x: number;
  y: number;
  lv: number;
  hpPct: number;
  kills: number;
  deaths: number;
  assists: number;
  cs: number;
  gold: number;
  /** Seconds; -1 before the ultimate is learned. */
  ultCd: number;
  ultReady: boolean;
  flashCd: number;
  /** -1 without a teleport. */
  tpCd: number;
  completedItems: string[];
  inBush: boolean;
  recalling: boolean;
}

export type LookaheadEventKind =
  | 'match_over'
  | 'kill'
  | 'objective_kill'
  | 'tower_destroy'
  | 'level_6'
  | 'teamfight_peak'
  | 'teamfight_end'
  | 'base_siege'
  | 'epic_engage'
  | 'clutch_escape'
  | 'skirmish_start'
  | 'combat_turn'
  | 'key_cast';

export interface LookaheadEvent {
  kind: LookaheadEventKind;
  timeSec: number;
  x: number;
  y: number;
  /** One Chinese sentence that tells it. */
  detail: string;
  team?: PlayTeam;
  winner?: PlayTeam;
  /** Identifies the event, so that it is never used twice. */
  eventId?: string;
  occurredTick?: number;
  actorId?: number;
  actorName?: string;
  actorHeroId?: string;
  targetId?: number;
  targetName?: string;
  heroIds?: number[];
  isFirstBlood?: boolean;
  isShutdown?: boolean;
  multiKill?: number;
  isAce?: boolean;
  lethalCauseKind?: string;
  skillSlot?: number;
  itemName?: string;
  spellId?: string;
}
