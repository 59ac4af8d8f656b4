import { lanesOf } from '#core/map/map-layouts';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { DoctrineUnitUpgrade } from '#core/model/doctrine';
import type { MapLayout, ModeRules } from '#core/model/map-layout';
import type { MinionType } from '#core/model/minions';
import type { LaneDoctrineForWave } from '#core/model/systems';

/** One minion of a started wave that has not spawned yet. */
export interface PendingMinionSpawn {
  spawnAt: number;
  team: PlayTeam;
  lane: LaneId;
  minionType: MinionType;
  scaleCount: number;
  /** Position across the lane: 0 is the centre line, negative and positive numbers are the two sides. */
  formationSlot: number;
  unitUpgrade: DoctrineUnitUpgrade | undefined;
  isDoctrineWave: boolean;
  isCannonWave: boolean;
}

/** Properties shared by all minions of one wave. */
export interface WaveTraits {
  scaleCount: number;
  isCannonWave: boolean;
}

export interface LaneWaveRequest extends WaveTraits {
  team: PlayTeam;
  lane: LaneId;
  /** When the first minion appears. */
  startAt: number;
  /** 0 unless the lane's enemy inhibitor is destroyed. */
  superCount: number;
  doctrine: LaneDoctrineForWave | undefined;
}

const SPAWN_INTERVAL_SEC = 0.8;
const PLAIN_GROUP = 3;
const PAIR_SLOTS: readonly number[] = [-1, 1];
const GROUP_SLOTS: readonly number[] = [0, -1, 1, -2];

/** Match times from which every wave, or every second one, includes a cannon minion. */
const EVERY_WAVE_SEC = 1500;
const EVERY_SECOND_WAVE_SEC = 900;

/** The lanes with minions; empty in a mode without waves. */
export function waveLanesOf(map: MapLayout, { firstWaveSec }: Pick<ModeRules, 'firstWaveSec'>): LaneId[] {
  return firstWaveSec < Infinity ? lanesOf(map) : [];
}

export function waveTraits(waveNumber: number, now: number, mode: ModeRules): WaveTraits {
  const steps = Math.floor((now - mode.firstWaveSec) / mode.minionScaleIntervalSec);
  return { scaleCount: Math.max(0, steps), isCannonWave: isCannonWave(waveNumber, now) };
}

function isCannonWave(waveNumber: number, now: number): boolean {
  if (now >= EVERY_WAVE_SEC) return true;
  return waveNumber % (now >= EVERY_SECOND_WAVE_SEC ? 2 : 3) === 0;
}

/** Adds one lane's part of a wave to the queue, in marching order. */
export function callUpLaneWave(request: LaneWaveRequest, pending: PendingMinionSpawn[]): void {
  const { doctrine, superCount } = request;
  const config = doctrine?.laneConfig;
  const isSuperLane = superCount > 0;
  const first = pending.length;

  const add = (minionType: MinionType, count: number): void => {
    for (let i = 0; i < count; i++) {
      pending.push({
        spawnAt: request.startAt + SPAWN_INTERVAL_SEC * (pending.length - first),
        team: request.team,
        lane: request.lane,
        minionType,
        scaleCount: request.scaleCount,
        formationSlot: slotInGroup(i, count),
        unitUpgrade: doctrine?.units[minionType],
        isDoctrineWave: config !== undefined,
        isCannonWave: request.isCannonWave,
      });
    }
  };

  add('super', superCount);
  if (!config) {
    add('melee', PLAIN_GROUP);
    if (request.isCannonWave && !isSuperLane) add('cannon', 1);
    add('ranged', PLAIN_GROUP);
    return;
  }
  const { composition, specialUnit } = config;
  add('melee', composition.melee);
  if (specialUnit !== 'healer' && !isSuperLane) add(specialUnit, 1);
  add('ranged', composition.ranged);
  add('mage', composition.mage);
  if (specialUnit === 'healer' && !isSuperLane) add('healer', 1);
}

function slotInGroup(index: number, count: number): number {
  if (count === 1) return 0;
  const slots = count === 2 ? PAIR_SLOTS : GROUP_SLOTS;
  return slots[index % slots.length]!;
}
