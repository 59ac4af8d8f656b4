import { advanced, directionTo, groundDistance, placeAt } from '#adventure/common/ground-geometry';
import type { PveCc } from '#adventure/common/pve-records';
import { noteCounterAttack } from '#adventure/stage/run/run-lesson';
import {
  PILLAR_VULNERABILITY,
  type StageAlly,
  type StageEnemy,
  type StageHit,
} from '#adventure/stage/run/run-records';
import type { HitOnPlayer, HitOutcome } from '#adventure/stage/run/stage-hero';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ScenePoint } from '#core/sessions/arena-scene';

export interface HitOnEnemy extends StageHit {
  crit?: boolean;
  /** Set for damage of summoner spells, which is not reduced and gives no life steal. */
  trueDamage?: boolean;
  /** Absent for hits of the player. */
  ally?: StageAlly;
}

export const HURT_COLOR = '#fb7185';
export const HEAL_COLOR = '#22c55e';
/** Factor on the duration of stuns for allies and the legacy hero. */
export const LIGHT_STUN_SHARE = 0.55;

const CRIT_MULT = 1.65;
const BOSS_CC_SHARE = 0.45;
const PULL = { most: 4.5, stopsAt: 2.2 };
const CC_LABELS: Partial<Record<PveCc, string>> = { knockup: '击飞', stun: '眩晕' };
// ---------------------------------------------------------------- hits on enemies

/**
 * Applies all hits except those of heroes with full rules. Enemies have no armour, and these kills give no
 * gold.
 */
export function damageEnemy(run: StageRun, enemy: StageEnemy, hit: HitOnEnemy): void {
  if (!enemy.alive) return;
  const { player } = run;
  const { damage, crit, trueDamage, ally } = hit;
  const vulnerability = enemy.vulnerableTimer > 0 ? 1 + PILLAR_VULNERABILITY : 1;
  const dealt = trueDamage
    ? damage
    : Math.max(1, Math.round(damage * (crit ? CRIT_MULT : 1) * vulnerability));
  enemy.hp = Math.max(0, enemy.hp - dealt);
  if (run.nativeDrill && enemy.hp === 0) enemy.hp = enemy.maxHp;
  const { x, z } = enemy;
  run.pushEvent({ kind: crit ? 'crit' : 'damage', x, z, value: dealt, color: crit ? '#fde047' : '#fb923c' });
  controlEnemy(run, enemy, hit);
  if (!ally && !trueDamage) {
    noteCounterAttack(run);
    if (player.lifesteal > 0)
      player.hp = Math.min(player.maxHp, Math.round(player.hp + dealt * player.lifesteal));
  }
  if (enemy.hp <= 0) killEnemy(run, enemy, '#fde047');
}

/** Hits every enemy that touches the circle; returns whether there was one. */
export function strikeCircle(
  run: StageRun,
  circle: ScenePoint & { radius: number },
  hit: HitOnEnemy & { trialCastIndex?: number },
): boolean {
  const struck = run.enemies.filter(
    (enemy) => enemy.alive && groundDistance(circle, enemy) <= circle.radius + enemy.radius,
  );
  for (const enemy of struck) {
    run.trackTrialHit(hit.trialCastIndex, enemy);
    damageEnemy(run, enemy, hit);
  }
  return struck.length > 0;
}

export function killEnemy(run: StageRun, enemy: StageEnemy, color: string): void {
  enemy.alive = false;
  enemy.hp = 0;
  run.player.kills++;
  run.pushEvent({ kind: 'kill', x: enemy.x, z: enemy.z, color });
}

function controlEnemy(
  run: StageRun,
  enemy: StageEnemy,
  { cc = 'none', ccDuration = 0, ally }: HitOnEnemy,
): void {
  if (cc === 'none' || ccDuration <= 0) return;
  const seconds = enemy.isBoss ? ccDuration * BOSS_CC_SHARE : ccDuration;
  if (cc === 'stun' || cc === 'root') enemy.stunTimer = Math.max(enemy.stunTimer, seconds);
  if (cc === 'knockup') enemy.knockupTimer = Math.max(enemy.knockupTimer, seconds);
  if (cc === 'slow') enemy.slowTimer = Math.max(enemy.slowTimer, seconds);
  if (cc === 'pull' && !enemy.isBoss) {
    const puller = ally ?? run.player;
    const distance = Math.min(PULL.most, Math.max(0, groundDistance(enemy, puller) - PULL.stopsAt));
    placeAt(enemy, advanced(enemy, directionTo(enemy, puller), distance));
  }
  run.pushEvent({ kind: 'cc', x: enemy.x, z: enemy.z, label: CC_LABELS[cc] ?? '减速', color: '#7dd3fc' });
}

// ---------------------------------------------------------------- hits on the player's side

/** All of them are physical. */
export function damagePlayer(run: StageRun, hit: HitOnPlayer): HitOutcome {
  return run.hero.takeHit(hit);
}

// ---------------------------------------------------------------- heals

/** Returns the health gained. */
export function healPlayer(run: StageRun, amount: number, color: string): number {
  return run.hero.heal(amount, color);
}

export function healBody(
  run: StageRun,
  body: Pick<StageAlly, 'x' | 'z' | 'hp' | 'maxHp'>,
  { amount, color }: { amount: number; color: string },
): number {
  const value = Math.max(0, Math.min(body.maxHp - body.hp, Math.round(amount)));
  body.hp += value;
  if (value > 0) run.pushEvent({ kind: 'heal', x: body.x, z: body.z, value, color });
  return value;
}
