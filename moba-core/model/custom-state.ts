import type { BotMemory, PerHeroMark } from '#core/bots/awareness/bot-memory';
import type { JianxianMemory } from '#core/heroes/kits/jianxian';
import type { JianxianSpin } from '#core/heroes/kits/jianxian-spin';
import type { GrompScratch } from '#core/jungle/camp/camp-specials';
import type { CrabScratch } from '#core/jungle/camp/river-crab';
import type { EpicScratch } from '#core/jungle/epic/epic-resets';
import type { SiegeScratch } from '#core/jungle/epic/siege-pioneer';
import type { ChaseScratch } from '#core/jungle/monster/monster-chase';
import type { FightScratch } from '#core/jungle/monster/monster-fight';
import type { WalkHomeState } from '#core/jungle/monster/monster-motion';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { DummyTrajectory } from '#core/sessions/training-records';
import type { ChasePath } from '#core/world/movement/unit-routes';

/**
 * What hero kits and single systems remember about a unit; absent until first written. Larger records are
 * declared by the rooms that keep them.
 */
export interface CustomState
  extends Partial<BotMemory>,
    ChaseScratch,
    CrabScratch,
    EpicScratch,
    FightScratch,
    GrompScratch,
    JianxianMemory,
    JianxianSpin,
    SiegeScratch,
    WalkHomeState {
  // What the unit is.
  /** Only for units of stages, the open world and the training ground. */
  pveTag?: string;
  isBoss?: boolean;
  isElite?: boolean;
  isTrainingDummy?: boolean;
  dummyTrajectory?: DummyTrajectory;
  trainingInvincible?: boolean;
  skinId?: string;

  // Hits, kills and rewards.
  xpBonusMult?: number;
  _farmGoldSinceDeath?: number;
  _multiKillCount?: number;
  _lastMultiKillAt?: number;
  _lastKillerId?: number;
  _lastHitWasAoE?: boolean;
  _lastInvulnEvtAt?: number;
  _jgFirstCampXpDone?: boolean;
  hasPioneerEye?: boolean;
  pioneerEyeExpireAt?: number;

  // Conditions for which the stats were last calculated.
  _cloudOoc?: boolean;
  _focusHighHp?: boolean;
  _homeSpeedBonus?: number;
  _ooc5s?: boolean;
  _stormStep?: number;

  // Items.
  _tearCharges?: number;
  _tearTimer?: number;
  _lastEnergizePos?: Vec2;
  supExecCharges?: number;
  supExecTimer?: number;
  _supTributeIcd?: number;
  /** When the sorcery elixir can strike again, by the struck hero's id. */
  _elSorcIcd?: Map<number, number>;

  // Hero kits.
  chilingCannonMode?: boolean;
  shenqiuHeadshotCount?: number;

  // Walking.
  _chasePath?: ChasePath;
  _fountainBarrierLocked?: boolean;
  _goalBeyondBarrier?: Vec2;
  _blockedX?: number;
  _blockedY?: number;
  /** Ticks for which a trapped hero still walks through other units. */
  _unwedgeTicks?: number;
  _cageCheckAt?: number;
  _cageCheckX?: number;
  _cageCheckY?: number;
  _cageSideX?: number;
  _cageSideY?: number;
  _turnedBackAt?: number;
  /** The side on which a hero last steered around others. */
  _minionSteerLatX?: number;
  _minionSteerLatY?: number;

  // Minions, wards, traps and spirit fruits.
  _laneReturnPathAt?: number;
  _laneReturnNextPt?: Vec2;
  _chasePathAt?: number;
  _chaseNextPt?: Vec2;
  _hasSuperAura?: boolean;
  _hasSuperRangedAura?: boolean;
  _hasWarlordAura?: boolean;
  _wardLastRegenAt?: number;
  trapDisabled?: boolean;
  trapDisabledByTeam?: PlayTeam | null;
  /** When a spirit fruit is ripe. */
  collectableAt?: number;

  /** What single heroes keep on other units. */
  [mark: `${PerHeroMark}${number}`]: number | undefined;
}
