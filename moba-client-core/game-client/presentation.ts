import type { Scene } from 'three';
import { SimpleEffects } from '#client/game-client/simple-effects';
import { SimpleIndicators } from '#client/game-client/simple-indicators';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/*
 * The parts of a battle's presentation that other rooms own: effects, ground indicators, sound and the spectators'
 * director. A view is given factories for them; without one it gets the plain part below.
 */

/** Effects in the 3D world. */
export interface BattleEffects {
  spawnMoveOrderPing(x: number, y: number, attackMove: boolean): void;
  spawnAttackTargetPulse(x: number, y: number, radius: number): void;
  spawnWorldPing(x: number, y: number, pingType: number): void;
  syncProjectiles(projectiles: readonly ClientProjectile[]): void;
  syncZones(zones: readonly ZoneRecord[]): void;
  update(dtSec: number): void;
  dispose(): void;
}

/** What the aim of a skill looks like on the ground. */
export interface IndicatorSpec {
  kind: 'rangeRing' | 'target' | 'circle' | 'cone' | 'vector' | 'line' | 'rect' | 'global';
  originX: number;
  originY: number;
  /** Radians. */
  angle?: number;
  range?: number;
  radius?: number;
  width?: number;
  coneAngleRad?: number;
  targetX?: number;
  targetY?: number;
  targetEntityId?: number;
  vectorEndX?: number;
  vectorEndY?: number;
  tone?: 'self' | 'ally' | 'enemy' | 'neutral' | 'disabled';
  snapped?: boolean;
}

export interface GroundIndicators {
  /** Null hides it. */
  setActiveIndicator(spec: IndicatorSpec | null): void;
  setRangeRing(x: number, y: number, radius: number | undefined, color?: number): void;
  update(dtSec: number): void;
  dispose(): void;
}

export interface BattleSound {
  /** Browsers stay silent until the player's first gesture. */
  unlock(): void;
  playSfx(cue: string, at?: { x: number; y: number }): void;
  update(dtSec: number, listener: { x: number; y: number }): void;
  dispose(): void;
}

/** Chooses what spectators see. */
export interface Director {
  setEnabled(on: boolean): void;
  toggle(): void;
  cycleStyle(): void;
  nextCinematicShot(): void;
  notifyManualOverride(): void;
  update(dtSec: number, units: readonly InterpolatedUnit[]): void;
}

export interface PresentationFactories {
  createEffects(scene: Scene): BattleEffects;
  createIndicators(scene: Scene): GroundIndicators;
  createSound(): BattleSound;
  createDirector(): Director;
}

const nothing = (): void => {};

export const PLAIN_PRESENTATION: PresentationFactories = {
  createEffects: (scene) => new SimpleEffects(scene),
  createIndicators: (scene) => new SimpleIndicators(scene),
  createSound: () => ({ unlock: nothing, playSfx: nothing, update: nothing, dispose: nothing }),
  createDirector: () => ({
    setEnabled: nothing,
    toggle: nothing,
    cycleStyle: nothing,
    nextCinematicShot: nothing,
    notifyManualOverride: nothing,
    update: nothing,
  }),
};
