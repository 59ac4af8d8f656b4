import type { Scene } from 'three';
import type { SceneryFactories } from '#client/map/scenery';
import { createSimpleBarrier } from '#client/stand-ins/simple-barrier';
import { SimpleEffects } from '#client/stand-ins/simple-effects';
import { SimpleIndicators } from '#client/stand-ins/simple-indicators';
import { type BuffParticles, NO_UNIT_EXTRAS, type UnitExtras } from '#client/units/unit-extras';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEvent } from '#shared/wire/event-record';

/*
 * The parts of a battle's presentation that other rooms own: effects, ground indicators, sound, the spectators'
 * director, scenery and what units wear. A view is given factories for them; without one it gets the plain part below:
 * nothing at all, or where a player could not do without it, a stand-in.
 */

/** Effects in the 3D world. */
export interface BattleEffects {
  spawnMoveOrderPing(x: number, y: number, attackMove: boolean): void;
  spawnAttackTargetPulse(x: number, y: number, radius: number): void;
  spawnWorldPing(x: number, y: number, pingType: number): void;
  spawnCast(caster: InterpolatedUnit, slot: number, aim: Vec2): void;
  /** A hero's blow or skill has struck. */
  spawnHit(target: InterpolatedUnit, source: InterpolatedUnit): void;
  spawnTowerCollapse(structure: Pick<InterpolatedUnit, 'x' | 'y' | 'team'>, kind: 'turret' | 'nexus'): void;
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
  /** Answers whether the hero has such a line. */
  playVoice(heroId: string, line: string): boolean;
  /** Of two lines that are due, the one of higher priority is heard. */
  announce(line: string, priority: number): void;
  startMusic(music: string, ambience: string): void;
  stopMusic(): void;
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
  notifyEvent(event: WireEvent, matchTimeSec: number): void;
  update(dtSec: number, units: readonly InterpolatedUnit[]): void;
}

export interface PresentationFactories {
  createEffects(scene: Scene, particles: BuffParticles): BattleEffects;
  createIndicators(scene: Scene): GroundIndicators;
  createSound(): BattleSound;
  createDirector(): Director;
  scenery: Partial<SceneryFactories>;
  unitExtras: UnitExtras;
}

const nothing = (): void => {};

export const PLAIN_PRESENTATION: PresentationFactories = {
  createEffects: (scene) => new SimpleEffects(scene),
  createIndicators: (scene) => new SimpleIndicators(scene),
  createSound: () => ({
    unlock: nothing,
    playSfx: nothing,
    playVoice: () => false,
    announce: nothing,
    startMusic: nothing,
    stopMusic: nothing,
    update: nothing,
    dispose: nothing,
  }),
  createDirector: () => ({
    setEnabled: nothing,
    toggle: nothing,
    cycleStyle: nothing,
    nextCinematicShot: nothing,
    notifyManualOverride: nothing,
    notifyEvent: nothing,
    update: nothing,
  }),
  scenery: { createFountainBarrier: createSimpleBarrier },
  unitExtras: NO_UNIT_EXTRAS,
};
