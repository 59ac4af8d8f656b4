/*
 * Runs a brawl against four computer-led heroes in a ring that closes as time runs out. Starting
 * it stores the ring on the run and places the rivals around it. Each step narrows the ring from
 * the remaining time, pays or burns the player once per second, and ends the run in victory when
 * no rival is left alive. Other code reads the current ring back from the run through brawlRingOf.
 */
import { groundDistance, pointAround } from '#adventure/common/ground-geometry';
import { BRAWL_RING } from '#adventure/world/catalog/activities';
import { finishActivity } from '#adventure/world/state/activities/activity-end';
import {
  type ActivityRules,
  hasLivingMobs,
  spawnActivityMob,
  VICTORY_SCORE,
} from '#adventure/world/state/activities/activity-rules';
import { damagePlayer } from '#adventure/world/state/fight/player-damage';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { recordPvpKill } from '#adventure/world/state/progress/duels';
import type { WorldActivityRun } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { lerp } from '#core/kernel/geometry';

const RIVALS = [
  {
    modelId: 'hero_pk_jianxian',
    nameZh: '[AI对手] 断江剑宗·玄霄',
    nameEn: '[AI] Xuanxiao',
    attackRange: 3.4,
  },
  { modelId: 'hero_vagner', nameZh: '[AI对手] 奥术重铸·瓦格纳', nameEn: '[AI] Vagner', attackRange: 8.2 },
  { modelId: 'hero_lyra', nameZh: '[AI对手] 织星仙子·莱拉', nameEn: '[AI] Lyra', attackRange: 8.2 },
  {
    modelId: 'hero_pk_jianxian',
    nameZh: '[AI对手] 赤霄剑影·玄霄',
    nameEn: '[AI] Crimson Xuanxiao',
    attackRange: 3.4,
  },
];

const RIVAL_CIRCLE = 16;
const RING_TICK = { everySec: 1, burnShare: 0.08, leastBurn: 35, score: 24 };
/** The bounty is paid in gold. */
const RIVAL_KILL = { score: 360, bounty: 280 } as const;

/** Four enemy heroes in a shrinking ring. */
export const BATTLE_ROYALE: ActivityRules = {
  begin(state, run) {
    const { level, maxHp, mobaStats } = state.player;
    run.aiOpponentOnly = true;
    run.targetX = BRAWL_RING.x;
    run.targetZ = BRAWL_RING.z;
    run.zoneRadius = BRAWL_RING.startRadius;
    // Quarter turns put the rivals at about 0.4, 1.97, 3.54 and 5.11 radians around the ring, so a
    // fifth entry in RIVALS would land on top of the first.
    for (const [index, rival] of RIVALS.entries()) {
      spawnActivityMob(state, {
        id: state.nextId(`act_br_${index}`),
        ...rival,
        ...pointAround(BRAWL_RING, (index * Math.PI) / 2 + 0.4, RIVAL_CIRCLE),
        modelScale: 1.46,
        level: Math.min(HERO_LEVEL_CAP, level + 1),
        hp: Math.round(maxHp * 1.15),
        ad: Math.round(mobaStats.ad * 0.55),
        moveSpeed: 6.4,
        isElite: true,
      });
    }
  },

  step(state, run, dt) {
    const { player } = state;
    // The remaining share of time falls from 1 to 0, which takes the radius from startRadius to
    // endRadius, halfway at half time.
    const radius = lerp(BRAWL_RING.endRadius, BRAWL_RING.startRadius, run.timeRemainingSec / run.durationSec);
    run.zoneRadius = Math.round(radius * 10) / 10;
    state.activitySpawnTimer -= dt;
    if (state.activitySpawnTimer <= 0) {
      state.activitySpawnTimer = RING_TICK.everySec;
      // A player outside who could not have arrived yet neither scores nor burns.
      if (groundDistance(player, BRAWL_RING) <= run.zoneRadius) run.score += RING_TICK.score;
      else if (hadTimeToArrive(state, run)) burn(state);
    }
    if (hasLivingMobs(state, run)) return;
    run.score += VICTORY_SCORE;
    finishActivity(state, true, '🏆 缩圈大乱斗制霸全场！斩获满额夺魁赏金！');
  },

  onKill(state, run) {
    run.score += RIVAL_KILL.score;
    recordPvpKill(state, RIVAL_KILL.bounty);
  },
};

/** Where the safe ring of a brawl lies on the ground. */
export function brawlRingOf(activity: WorldActivityRun | null) {
  // A coordinate of 0 is a valid centre, hence the comparison with undefined, while a radius of 0
  // counts as no ring.
  const { targetX: centerX, targetZ: centerZ, zoneRadius: radius } = activity ?? {};
  return centerX === undefined || centerZ === undefined || !radius ? null : { centerX, centerZ, radius };
}

/** A brawl can be started far from its ring, which therefore burns nobody who could not have walked there yet. */
function hadTimeToArrive({ player }: WorldState, run: WorldActivityRun): boolean {
  const start = { x: run.centerX, z: run.centerZ };
  // With 60 to walk at a speed of 6, the player is spared for 10 seconds. The current speed is
  // applied to the whole elapsed time, so a speed-up shortens the grace at once.
  const elapsedSec = run.durationSec - run.timeRemainingSec;
  return groundDistance(start, BRAWL_RING) <= elapsedSec * player.mobaStats.moveSpeedMps;
}

function burn(state: WorldState): void {
  // The minimum matters for small health pools: 8% of 400 is 32 and becomes 35, while 1000 health
  // burns 80.
  const amount = Math.max(RING_TICK.leastBurn, Math.round(RING_TICK.burnShare * state.player.maxHp));
  damagePlayer(state, { amount, type: 'true' });
  addStylePoints(state, 0, '🔥 毒圈灼烧！快进安全圈！', '#f43f5e');
}
