/*
 * Handles ground warnings from their appearance to their detonation. registerEnemyTelegraph opens
 * a dodging chance if the player stands inside, and stepTelegraphs lets each warning run for its
 * duration before it takes effect. A player's warning strikes enemies and settles an aiming
 * chance; an enemy's goes through detonate, which moves a charging boss, hits player and allies,
 * and judges the dodge. The chance's id travels on the telegraph itself and connects the two
 * moments.
 */
import { telegraphDepth } from '#adventure/common/arena-geometry';
import { placeAt } from '#adventure/common/ground-geometry';
import type { PveCc, PveTelegraph } from '#adventure/common/pve-records';
import { FIRST_STAGE_ID } from '#adventure/stage/catalog/stage-lessons';
import type { EvasionMethod } from '#adventure/stage/run/lesson-records';
import { damagePlayer, HURT_COLOR, LIGHT_STUN_SHARE, strikeCircle } from '#adventure/stage/run/run-damage';
import { failure, isExamWave, openChance, SUCCESS, settleChance } from '#adventure/stage/run/run-lesson';
import type { StageAlly, StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

/**
 * Pillars are looked for at this many points along a charge, so a line of 8 metres is tested every
 * 0.8 metres.
 */
const CHARGE_STEPS = 10;
const PILLAR_STUN_SEC = 2.6;
/**
 * Longer than the stun by 1.9 seconds, so the boss still takes extra damage after it recovers.
 */
const PILLAR_VULNERABLE_SEC = 4.5;
/**
 * How long after a dodge on foot a hit still counts as a counter-attack in noteCounterAttack.
 */
const COUNTER_WINDOW_TICKS = 60;
/**
 * Allies have a single timer for being held, so a root stops them just as a stun does.
 */
const HOLDS_ALLIES: readonly PveCc[] = ['stun', 'knockup', 'root'];

const CIRCLE_MISSED = failure('projectile_missed', '范围技能未覆盖目标，建议观察目标走位再落技能');
const STAYED_IN_LINE = failure('walked_along_danger_axis', '预警锁定后未向侧方撤出危险线');
const STAYED_IN_AREA = failure('hit_by_telegraph', '未能及时撤出地面预警范围');

/**
 * Only a warning that appears under the player counts as a dodging test, but all warnings hit whoever is
 * inside.
 */
export function registerEnemyTelegraph(run: StageRun, telegraph: PveTelegraph): void {
  const { player } = run;
  telegraph.locked = true;
  // Fixed when the warning appears: one from the practice wave stays practice even if it detonates
  // after the next wave has come.
  telegraph.examWave = isExamWave(run);
  // The hint for a safe exit is the line's direction turned by a right angle: a line along (1, 0)
  // gives an exit along (0, 1), the short way out.
  if (covers(telegraph, player)) {
    telegraph.evasionOpportunityId = openChance(run, 'evasion', {
      targetId: telegraph.sourceId,
      allowedActions: ['move', 'shield', 'skill'],
      criteria: `Evade locked ${telegraph.labelZh ?? telegraph.shape}`,
      source: 'stage_director',
      replayHint: { sx: player.x, sz: player.z, safeExitDx: -telegraph.dirZ, safeExitDz: telegraph.dirX },
    });
  }
  run.telegraphs.push(telegraph);
}

/** Iterates backwards, because entries are removed. */
export function stepTelegraphs(run: StageRun, dt: number): void {
  const { telegraphs } = run;
  for (let index = telegraphs.length - 1; index >= 0; index--) {
    const telegraph = telegraphs[index]!;
    telegraph.elapsed += dt;
    if (telegraph.elapsed < telegraph.duration) continue;
    const { x, z, radius, color } = telegraph;
    run.pushEvent({ kind: 'telegraph_detonate', x, z, radius, color });
    if (telegraph.fromPlayer) {
      // The telegraph serves both as the circle to strike and as the hit to deal.
      const hasHit = strikeCircle(run, telegraph, telegraph);
      // For a player's warning, this field holds the chance of the aimed cast, not of a dodge.
      settleChance(run, telegraph.evasionOpportunityId, hasHit ? SUCCESS : CIRCLE_MISSED);
    } else detonate(run, telegraph);
    // Warnings added during the detonation go to the end of the list, behind this index, so the
    // right entry is still removed.
    telegraphs.splice(index, 1);
  }
}

/** How far a point is inside the enemies' warnings. Negative outside of all. */
export function allyDanger(run: StageRun, { x, z }: ScenePoint): number {
  // With no enemy warning about, the result stays at minus infinity. Otherwise the deepest one
  // counts: depths of -2 and 0.5 give 0.5.
  let danger = Number.NEGATIVE_INFINITY;
  for (const telegraph of run.telegraphs) {
    if (!telegraph.fromPlayer) danger = Math.max(danger, telegraphDepth(telegraph, x, z));
  }
  return danger;
}

function covers(telegraph: PveTelegraph, { x, z }: ScenePoint): boolean {
  // A point exactly on the edge counts as inside.
  return telegraphDepth(telegraph, x, z) >= 0;
}

function detonate(run: StageRun, telegraph: PveTelegraph): void {
  const source = run.livingEnemy(telegraph.sourceId);
  // The boss moves before anyone is hit, but the hits below follow the warned area, not the place
  // where the boss stopped.
  if (source && telegraph.isCharge) charge(run, source, telegraph);
  // After an enemy's death, its attack does not hit a real hero, but still hits others.
  const isHit = covers(telegraph, run.player) && (source !== undefined || !run.combat);
  // damagePlayer reports how the player came through, which may be an escape even inside the area.
  // A player who is outside has dodged by walking.
  const method = isHit ? damagePlayer(run, telegraph) : 'walk_dodge';
  // There is no id if the player was outside when the warning appeared; walking into it later
  // still hurts but is not judged.
  if (telegraph.evasionOpportunityId) {
    if (source) judgeEvasion(run, telegraph, method);
    else
      settleChance(run, telegraph.evasionOpportunityId, {
        outcome: 'invalid',
        failDetailZh: '目标提前被击杀，不计入躲避分母',
      });
  }
  for (const ally of run.allies) if (ally.alive && covers(telegraph, ally)) hitAlly(run, ally, telegraph);
}

/** The boss charges from its current position to the end of the line or the first pillar. */
function charge(run: StageRun, boss: StageEnemy, { dirX, dirZ, length }: PveTelegraph): void {
  // The start is noted because placeAt moves the boss at every step. Measured from its current
  // place, the ten steps would add up to 5.5 times the line's length.
  const { x, z } = boss;
  for (let step = 1; step <= CHARGE_STEPS; step++) {
    const place = run.clampToArena(
      { x: x + (dirX * length * step) / CHARGE_STEPS, z: z + (dirZ * length * step) / CHARGE_STEPS },
      boss.radius,
    );
    placeAt(boss, place);
    if (!place.hitPillar) continue;
    crashIntoPillar(run, boss);
    return;
  }
}

function crashIntoPillar(run: StageRun, boss: StageEnemy): void {
  boss.stunTimer = PILLAR_STUN_SEC;
  boss.vulnerableTimer = PILLAR_VULNERABLE_SEC;
  // This chance is opened and settled at once, since luring the boss only becomes known when it
  // succeeds. Its start is set back by one second, but not before tick 0.
  const bait = openChance(run, 'interrupt_rescue', {
    targetId: boss.id,
    allowedActions: ['move'],
    startTick: Math.max(0, run.tickCount - TICKS_PER_SECOND),
    criteria: 'Bait boss charge into arena pillar',
    source: 'stage_director',
  });
  settleChance(run, bait, SUCCESS);
  run.pushEvent({
    kind: 'pillar_stun',
    x: boss.x,
    z: boss.z,
    label: '撞柱破防！易伤 +35%',
    color: '#fde047',
  });
}

/** In the first stage, only consecutive dodges by walking count. */
function judgeEvasion(run: StageRun, telegraph: PveTelegraph, evasionMethod: EvasionMethod): void {
  const isOnFoot = evasionMethod === 'walk_dodge';
  // Any method other than a hit is an escape, whether on foot or not.
  const hasEscaped = evasionMethod !== 'hit';
  // Practice warnings leave the exam's counters alone, but their chances are still settled below.
  if (telegraph.examWave) {
    if (run.isFirstLesson && isOnFoot) run.counterAttackUntil = run.tickCount + COUNTER_WINDOW_TICKS;
    if (run.isFirstLesson && !isOnFoot) run.examEvasionSuccess = 0;
    // In the first stage, walking twice, escaping by other means and walking again counts 1, 2, 0,
    // 1. Other stages count every kind of escape, and a hit does not reset the number.
    if (run.stage.id === FIRST_STAGE_ID ? isOnFoot : hasEscaped) run.examEvasionSuccess++;
  }
  const fault = telegraph.shape === 'line' ? STAYED_IN_LINE : STAYED_IN_AREA;
  settleChance(run, telegraph.evasionOpportunityId, { ...(hasEscaped ? SUCCESS : fault), evasionMethod });
}

/** Allies have no armour. */
function hitAlly(run: StageRun, ally: StageAlly, { damage, cc, ccDuration }: PveTelegraph): void {
  // At least 1 and at most the life that is left, so life never falls below 0: with 30 left,
  // damage of 45 takes 30, which is also the number shown.
  const value = Math.min(ally.hp, Math.max(1, Math.round(damage)));
  ally.hp -= value;
  if (ally.hp <= 0) ally.alive = false;
  // The longer hold wins; a short one never cuts an earlier one short.
  if (HOLDS_ALLIES.includes(cc)) ally.stunTimer = Math.max(ally.stunTimer, ccDuration * LIGHT_STUN_SHARE);
  run.pushEvent({ kind: 'damage', x: ally.x, z: ally.z, value, color: HURT_COLOR });
}
