import type { PveTelegraph } from '#adventure/common/pve-records';
import type {
  WorldBossHit,
  WorldBossState,
  WorldBossTelegraph,
  WorldChatLine,
  WorldCombatEffect,
  WorldCombatVfx,
  WorldDuel,
  WorldEventPayout,
  WorldPvpHit,
  WorldPvpKill,
  WorldSharedEvent,
} from '#adventure/visit/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import type { ServerGatherNode, ServerMob } from '#adventure/world/state/server-patches';

export interface WorldSocketStatus {
  mode: 'local' | 'online';
  regionId: RegionId;
  channelId: number;
  /** Includes simulated figures. */
  peerCount: number;
  realPeerCount: number;
  /** The latency; null while offline. */
  pingMs: number | null;
}

/** Optional notifications about the connection. */
export interface WorldSocketCallbacks {
  onStatusChange?(status: WorldSocketStatus): void;
  /**
   * The player has left the area, or lost the connection. The server has ended everything that the player had there
   * with others.
   */
  onAreaLeft?(): void;
  /** Returns whether to follow a message with this key, which happens once. */
  onClaimKey?(claimKey: string): boolean;
  /** The account has entered the world on another device. */
  onOvertaken?(): void;
  onMobsUpdate?(mobs: ServerMob[]): void;
  onNodesUpdate?(nodes: ServerGatherNode[]): void;
  /** The server requests the hero's build. */
  onCharacterLoaded?(character: object): void;
  /** Without an event, there is none in the area. */
  onSharedEventUpdate?(event: WorldSharedEvent | undefined, payouts?: WorldEventPayout[]): void;
  onBossUpdate?(boss: WorldBossState): void;
  onBossTelegraph?(cast: WorldBossTelegraph): void;
  onPerfectDodge?(): void;
  onBossResolve?(warning: PveTelegraph, ownHit?: WorldBossHit): void;
  onCombatEffect?(effect: WorldCombatEffect): void;
  onCombatVfx?(event: WorldCombatVfx): void;
  onPvpHit?(hit: WorldPvpHit): void;
  onPvpKill?(kill: WorldPvpKill): void;
  onChat?(line: Omit<WorldChatLine, 'senderName'> & { sender: string }): void;
  onChatRefused?(): void;
  onSquadUpdate?(squad: object | null): void;
  onDungeonStart?(launch: object): void;
  onDuelUpdate?(duel: WorldDuel): void;
}
