import type { StageEnemyKind } from '#adventure/stage/catalog/stage-records';
import { CORE_HIT_COLOR, observeCoreEvent } from '#adventure/stage/run/combat-observer';
import { isSteering, type StageInput } from '#adventure/stage/run/input-trace';
import { killEnemy } from '#adventure/stage/run/run-damage';
import {
  beginOrbWalk,
  endOrbWalk,
  failure,
  hasLeftAttackPos,
  SUCCESS,
  settleChance,
} from '#adventure/stage/run/run-lesson';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import type { StageCombatAdapter } from '#adventure/stage/run/stage-combat-adapter';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const KILL_REWARD = { xp: 60, gold: 35 };
const KILL_WORTH: Record<StageEnemyKind, number> = { imp: 1, archer: 1, guardian: 2, elite: 3, boss: 5 };
/** A skill that has hit nothing by then has missed. */
const SKILL_FLIGHT_TICKS = 60;

const ORB_WALK = { criteria: 'Committed core auto attack followed by movement' };
const STOOD_STILL = failure('no_post_attack_move', '普攻出手后及时侧移');
const SKILL_MISSED = failure('projectile_missed', '技能未命中，尝试预判目标移动方向');

/** A real hero's share of a tick: enemies in, orders, one tick of the sandbox, and everything back. */
export function stepCoreHero(run: StageRun, combat: StageCombatAdapter, input: StageInput): void {
  const { player } = run;
  const { hero } = combat;
  const ranksBefore = player.skillRanks;
  combat.syncTargets(run.enemies);
  combat.input(input, player, chooseTarget(run, input));
  const { events, attackTelemetry } = combat.stepTick();
  combat.syncPlayer(player);
  for (const slot of SKILL_KEYS)
    if (player.skillRanks[slot] !== ranksBefore[slot]) run.updateSkillCooldown(slot);

  if (isOwnStep(hero, input) && hasLeftAttackPos(run)) endOrbWalk(run, SUCCESS, ORB_WALK);
  if (attackTelemetry.committed) {
    endOrbWalk(run, STOOD_STILL, ORB_WALK);
    beginOrbWalk(run);
    const target = run.livingEnemy(combat.enemyId(attackTelemetry.targetId ?? 0));
    const { x, z, heroId } = player;
    run.pushEvent({
      kind: 'skill_cast',
      x,
      z,
      targetX: target?.x,
      targetZ: target?.z,
      heroId,
      color: run.skills.Q.color,
    });
  }
  for (const event of events) observeCoreEvent(run, combat, event);
  for (const cast of run.coreCasts.values()) {
    if (run.tickCount - cast.tick < SKILL_FLIGHT_TICKS) continue;
    settleChance(run, cast.opportunityId, SKILL_MISSED);
    cast.opportunityId = undefined;
  }

  for (const enemy of run.enemies) {
    if (!enemy.alive) continue;
    combat.updateTarget(enemy);
    if (enemy.hp <= 0) settleDeath(run, combat, enemy);
  }
  if (player.xp !== hero.xp || player.gold !== hero.gold) combat.syncPlayer(player);
}

/** The named enemy, else the one nearest to the aim, else the one nearest to the hero. */
function chooseTarget(run: StageRun, { targetId, aimX, aimZ }: StageInput): StageEnemy | null {
  const anywhere = 2 * run.stage.arenaRadius + 1;
  if (!targetId && aimX !== undefined && aimZ !== undefined)
    return run.findNearestEnemyFrom(aimX, aimZ, anywhere);
  return run.selectEnemy(anywhere, targetId);
}

/** Being carried by a dash, a blink or a blow is no footwork. */
function isOwnStep(hero: Unit, input: StageInput): boolean {
  const casts = input.castSkill !== undefined || input.castSpellSlot !== undefined;
  return isSteering(input) && !casts && !hero.activeDash && !hero.activeDisplace;
}

function settleDeath(run: StageRun, combat: StageCombatAdapter, enemy: StageEnemy): void {
  if (!run.nativeDrill) {
    killEnemy(run, enemy, CORE_HIT_COLOR);
    if (run.stage.isHeroTrial) return;
    combat.addXp(KILL_REWARD.xp * KILL_WORTH[enemy.kind]);
    combat.addGold(KILL_REWARD.gold * KILL_WORTH[enemy.kind]);
  } else if (run.executionPos && enemy === run.enemies.at(-1)) enemy.alive = false;
  else {
    // The next mirroring makes a fresh unit of it.
    enemy.hp = enemy.maxHp;
    combat.removeEnemy(enemy.id);
  }
}
