import type { Team, Vec2 } from '#core/model/basics';
import type { ConnectionState } from '#shared/transport/battle-transport';

/** Objects of a battle that are not units, as displayed by the client. */

export interface ClientProjectile {
  id: number;
  ownerId: number;
  ownerSubType: number;
  /** Absent if the missile has no target unit. */
  targetId?: number;
  team: Team;
  vfxKey: string;
  /** Missile style, 0 to 7. */
  style: number;
  ownerX: number;
  ownerY: number;
  x: number;
  y: number;
  angle: number;
  speed: number;
  radius: number;
  maxRange: number;
  traveled: number;
}

/** An area effect or a scanner. */
export interface ZoneRecord {
  id: number;
  /** `zoneVfxWireId` of the area; 7 for a scanner. */
  subType: number;
  ownerId: number;
  team: Team;
  x: number;
  y: number;
  radius: number;
  facing: number;
  remainSec: number;
  maxSec: number;
  blinkLanding?: Vec2;
}

/** A ring of terrain around a centre, or a straight barrier. */
export interface WallRecord {
  id: number;
  shape: 'ring' | 'line';
  ownerId: number;
  team: Team;
  /** Centre of the ring, middle of the line. */
  x: number;
  y: number;
  /** Direction of a line. */
  facing: number;
  /** Inner radius of a ring. */
  innerRadius: number;
  /** Length of a line. */
  length: number;
  thickness: number;
  remainSec: number;
  maxSec: number;
}

export interface NetworkQuality {
  state: ConnectionState;
  level: 'good' | 'fair' | 'poor' | 'critical';
  rttMs: number;
  jitterMs: number;
  packetLossPct: number;
  interpDelayMs: number;
  reconnectAttempt: number;
  /** Whether a bot controls the local hero while its player is absent. */
  aiTakeoverActive: boolean;
  degraded: boolean;
}
