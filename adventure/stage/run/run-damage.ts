import { advanced, directionTo, groundDistance, placeAt } from '#adventure/ground-geometry';
import type { PveCc } from '#adventure/pve-records';
import type { EvasionMethod } from '#adventure/stage/run/lesson-records';
import { noteCounterAttack } from '#adventure/stage/run/run-lesson';
import {
  PILLAR_VULNERABILITY,
  type StageAlly,
  type StageEnemy,
  type StageHit,
} from '#adventure/stage/run/run-records';
import type { StageCombatAdapter } from '#adventure/stage/run/stage-combat-adapter';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { applyCc } from '#core/combat/crowd-control-effects';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { SPELL_PARAMS } from '#core/content/catalogs/spell-catalog';
import { type CcType, hasCc } from '#core/model/crowd-control';
import type { ScenePoint } from '#core/sessions/arena-scene';

export interface HitOnEnemy extends StageHit {
  crit?: boolean;
  /** Of summoner spells: dealt as it is, and no life is stolen with it. */
  trueDamage?: boolean;
  /** The player's hit when absent. */
  ally?: StageAlly;
}

export interface HitOnPlayer extends StageHit {
  sourceId?: string;
}

export type HitOutcome = Exclude<EvasionMethod, 'walk_dodge'>;

export const HURT_COLOR = '#fb7185';
/** Allies and the legacy hero suffer this share of a stun. */
export const LIGHT_STUN_SHARE = 0.55;

const CRIT_MULT = 1.65;
const BOSS_CC_SHARE = 0.45;
const PULL = { most: 4.5, stopsAt: 2.2 };
const CC_LABELS: Partial<Record<PveCc, string>> = { knockup: '击飞', stun: '眩晕' };
const HERO_SLOW = 0.35;
const HERO_IMMUNITIES: readonly CcType[] = ['invulnerable', 'stasis', 'untargetable', 'spell_shield'];
/** The buff of a stance whose combo lesson asks how much it kept off. */
const GUARD_STANCE_KEY = 'daomei_w_guard';

// ---------------------------------------------------------------- hits on enemies

/** Every hit that is not a real hero's. Enemies have no armour, and such a kill pays nothing. */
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

// ---------------------------------------------------------------- hits on the player

/** All of them are physical. */
export function damagePlayer(run: StageRun, hit: HitOnPlayer): HitOutcome {
  return run.combat ? damageCoreHero(run, run.combat, hit) : damageLegacyHero(run, hit);
}

function damageCoreHero(run: StageRun, combat: StageCombatAdapter, hit: HitOnPlayer): HitOutcome {
  const { damage, cc = 'none', ccDuration = 0, sourceId = '' } = hit;
  const { player } = run;
  const { hero } = combat;
  const now = combat.world.timeSec;
  const shieldBefore = getShieldTotal(hero, now);
  const wasImmune = HERO_IMMUNITIES.some((type) => hasCc(hero, type));
  const dealt = combat.damageHero(sourceId, damage);
  if (dealt > 0) {
    creditGuardStance(run, combat, dealt);
    player.damageTaken += dealt;
    run.pushEvent({ kind: 'damage', x: player.x, z: player.z, value: Math.round(dealt), color: '#DFB45E' });
  }
  if (!wasImmune && cc !== 'none' && ccDuration > 0 && hero.alive) {
    const type = cc === 'knockup' ? 'airborne' : cc;
    const magnitude = cc === 'slow' ? HERO_SLOW : 0;
    applyCc(
      hero,
      {
        type,
        sourceId: combat.enemy(sourceId)?.id ?? 0,
        duration: ccDuration,
        magnitude,
        fromEnemyAbility: true,
      },
      now,
    );
  }
  if (dealt > 0) return 'hit';
  return getShieldTotal(hero, now) < shieldBefore ? 'shield_absorb' : 'invuln_evade';
}

function creditGuardStance(run: StageRun, { hero }: StageCombatAdapter, dealt: number): void {
  const reduction = findBuffByKey(hero, GUARD_STANCE_KEY)?.modifiers?.damageReductionPct;
  const cast = run.trialCastAt(run.coreCasts.get('W')?.trialIndex);
  if (cast && reduction) cast.absorbedDamage = (dealt * reduction) / Math.max(0.01, 1 - reduction);
}

function damageLegacyHero(run: StageRun, { damage, cc, ccDuration = 0 }: HitOnPlayer): HitOutcome {
  const { player, spellState } = run;
  const { x, z } = player;
  if (player.invulnTimer > 0) {
    run.pushEvent({ kind: 'dodge', x, z, label: '闪避', color: '#7dd3fc' });
    return 'invuln_evade';
  }
  const mitigated = Math.max(1, Math.round((damage * 100) / (100 + Math.max(0, run.playerArmor))));
  const lost = mitigated - absorb(run, mitigated);
  if (lost > 0) {
    player.hp = Math.max(0, player.hp - lost);
    player.damageTaken += lost;
    run.pushEvent({ kind: 'damage', x, z, value: lost, color: HURT_COLOR });
  }
  if (cc === 'stun' || cc === 'knockup') {
    const tenacity = cc === 'stun' && spellState.cleanseTimer > 0 ? SPELL_PARAMS.s_cleanse.tenacity : 0;
    player.stunTimer = Math.max(player.stunTimer, ccDuration * LIGHT_STUN_SHARE * (1 - tenacity));
  }
  return lost > 0 ? 'hit' : 'shield_absorb';
}

/** The barrier is used up first; only the rest is a skill's merit. */
function absorb(run: StageRun, damage: number): number {
  const { player, spellState } = run;
  const absorbed = Math.min(player.shield, damage);
  const bySkill = absorbed - spellState.barrierRemaining;
  const cast = run.trialCastAt(run.shieldCastIndex);
  if (cast && bySkill > 0) cast.absorbedDamage = (cast.absorbedDamage ?? 0) + bySkill;
  spellState.barrierRemaining = Math.max(0, -bySkill);
  player.shield -= absorbed;
  return absorbed;
}

// ---------------------------------------------------------------- heals

/** Returns the health gained. */
export function healPlayer(run: StageRun, amount: number, color: string): number {
  // A real hero's health is the sandbox's, which also tells of the heal.
  return run.combat ? run.combat.healHero(Math.round(amount)) : healBody(run, run.player, { amount, color });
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
