/*
 * Implements the stage's hero interface for a simple hero with a roll, spells and a plain attack.
 * The class holds the dash, shield and spell state, while health, cooldowns and ranks sit in the
 * player record it shares with the run. Its methods mostly hand over to the functions below, which
 * change both. A tick settles timers, levelling and spells before the stun check, then rolls,
 * moves, casts and attacks. Hits arrive separately through takeHit, and the stun they set takes
 * effect in a later step.
 */
import type { ClampedPoint } from '#adventure/common/arena-geometry';
import { advanced, directionTo, facingTo, facingVector, placeAt } from '#adventure/common/ground-geometry';
import { countDown, fixed2 } from '#adventure/common/run-arithmetic';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { FIRST_STAGE_ID } from '#adventure/stage/catalog/stage-lessons';
import { isSteering, type StageInput } from '#adventure/stage/run/input-trace';
import { executePlayerSkill } from '#adventure/stage/run/legacy-hero/legacy-skills';
import {
  castSpell,
  type LegacySpellState,
  spellHaste,
  tickSpells,
} from '#adventure/stage/run/legacy-hero/legacy-spells';
import { damageEnemy, HURT_COLOR, healBody, LIGHT_STUN_SHARE } from '#adventure/stage/run/run-damage';
import {
  beginOrbWalk,
  endOrbWalk,
  failure,
  hasLeftAttackPos,
  isExamWave,
  SUCCESS,
} from '#adventure/stage/run/run-lesson';
import { launchProjectile } from '#adventure/stage/run/run-projectiles';
import type { StageRunPlayer } from '#adventure/stage/run/run-records';
import type { HitOnPlayer, HitOutcome, StageHero } from '#adventure/stage/run/stage-hero';
import type { StageLoadout } from '#adventure/stage/run/stage-loadout';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { atan2 } from '#core/kernel/deterministic-math';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

const BODY_RADIUS = 0.85;
/**
 * Times are in seconds. At 28 per second for 0.22 seconds a roll covers about 6.2, slightly more
 * when the last tick overshoots.
 */
const ROLL = { cooldown: 3.8, cdrShare: 0.35, invulnerableSec: 0.4, speed: 28, seconds: 0.22 };
const ATTACK_LEEWAY = 1.4;
const SHOT = { speed: 24, radius: 0.75, ttl: 0.85 };
/**
 * Upper limits as shares: a lifesteal of 0.40 blessed with 0.10 ends at 0.45.
 */
const BLESSING_CAPS = { lifesteal: 0.45, cdr: 0.6 };

const ORB_WALK = { criteria: 'AA commit + voluntary reposition before next swing' };
const STOOD_STILL = failure('no_post_attack_move', '出手后原地站桩，建议普攻后立即侧移拉扯');

/**
 * A simplified hero for loadouts without a combat build: no items and no mana, but a dodge roll. Our own
 * server always provides a build, so its players never use it.
 */
export class LegacyHero implements StageHero {
  /**
   * The very object the run holds, so changes on either side are seen by both. The run must have
   * its player before this hero is created.
   */
  readonly player: StageRunPlayer;
  readonly playerArmor: number;
  /** Attacks per second. */
  readonly playerAs: number;
  /**
   * The velocity keeps its old value after a roll; it has a meaning only while dashTimer is above
   * zero.
   */
  dashVelX = 0;
  dashVelZ = 0;
  dashTimer = 0;
  /** Index of the trial cast that has created the current shield. */
  shieldCastIndex: number | undefined;
  /**
   * barrierRemaining is the barrier's part of player.shield, not an amount on top of it. Whoever
   * changes one must keep the other in step.
   */
  readonly spellState: LegacySpellState = {
    smiteRecharge: 0,
    healSpeedTimer: 0,
    ghostTimer: 0,
    barrierTimer: 0,
    barrierRemaining: 0,
    cleanseTimer: 0,
  };

  constructor(
    readonly run: StageRun,
    loadout: StageLoadout,
  ) {
    this.player = run.player;
    const base = sharedHeroRegistry.get(run.player.heroId)?.baseStats;
    // The loadout comes before the hero's base value, and 32 is the last resort. An armor of 0 in
    // the loadout is kept, since only a missing value falls through.
    this.playerArmor = loadout.armor ?? base?.armor ?? 32;
    // The floor keeps the division in attack away from zero and limits the wait between swings to
    // 2.5 seconds.
    this.playerAs = Math.max(0.4, loadout.as ?? base?.as ?? 0.67);
  }

  step(input: StageInput, dt: number): void {
    stepLegacyHero(this, input, dt);
  }

  bless(blessing: StageBlessing): void {
    blessLegacyHero(this.player, blessing);
  }

  takeHit(hit: HitOnPlayer): HitOutcome {
    return damageLegacyHero(this, hit);
  }

  heal(amount: number, color: string): number {
    return healBody(this.run, this.player, { amount, color });
  }

  /**
   * Takes the value as it is, without limits or a damage event. The drill setup already caps it at
   * the current health.
   */
  setHealth(hp: number): void {
    this.player.hp = hp;
  }

  clampToArena(point: ScenePoint): ClampedPoint {
    return this.run.clampToArena(point, BODY_RADIUS);
  }
}

function stepLegacyHero(hero: LegacyHero, input: StageInput, dt: number): void {
  const { player } = hero;
  player.attackCooldown = countDown(player.attackCooldown, dt);
  player.dodgeCooldown = countDown(player.dodgeCooldown, dt);
  player.invulnTimer = countDown(player.invulnTimer, dt);
  player.stunTimer = countDown(player.stunTimer, dt);
  for (const slot of SKILL_KEYS) player.cooldowns[slot] = countDown(player.cooldowns[slot], dt);
  tickSpells(hero, dt);
  // Still possible while stunned, as is the spell below. The stun timer is read after both, so a
  // spell that clears it frees the hero in the same tick.
  if (input.levelUpSkill) learn(hero.run, input.levelUpSkill);
  if (input.castSpellSlot !== undefined) castSpell(hero, input.castSpellSlot, input);
  if (player.stunTimer > 0) return;

  const stick = isSteering(input)
    ? directionTo({ x: 0, z: 0 }, { x: input.moveX ?? 0, z: input.moveZ ?? 0 })
    : null;
  // The fallback to the facing direction lets the hero roll without steering. The roll only sets
  // velocity and timers; the move that follows does the travelling.
  if (input.dodge && player.dodgeCooldown === 0) roll(hero, stick ?? facingVector(player.facing));
  move(hero, stick, dt);
  if (input.castSkill) executePlayerSkill(hero, input.castSkill, input);
  // Holding the button is enough: the hero swings again in the first tick in which the cooldown
  // has reached 0.
  if (input.attack && player.attackCooldown === 0) attack(hero, input.targetId);
}

function blessLegacyHero(player: StageRunPlayer, blessing: StageBlessing): void {
  const { bonusAdPct, bonusMaxHpPct, bonusSpeedPct, lifestealPct, cdrPct, healNowPct } = blessing;
  if (bonusAdPct) player.ad = Math.round(player.ad * (1 + bonusAdPct));
  if (bonusMaxHpPct) {
    const gain = Math.round(player.maxHp * bonusMaxHpPct);
    // The maximum has to rise first, or a hero at full health would gain nothing from the min
    // below.
    player.maxHp += gain;
    player.hp = Math.min(player.maxHp, player.hp + gain);
  }
  if (bonusSpeedPct) player.speed = fixed2(player.speed * (1 + bonusSpeedPct));
  if (lifestealPct) player.lifesteal = Math.min(BLESSING_CAPS.lifesteal, player.lifesteal + lifestealPct);
  if (cdrPct) player.cdr = Math.min(BLESSING_CAPS.cdr, player.cdr + cdrPct);
  // Uses the maximum after any bonus above: 500 of 1200 with a heal of 0.3 becomes 860.
  if (healNowPct) player.hp = Math.min(player.maxHp, Math.round(player.hp + player.maxHp * healNowPct));
}

function learn(run: StageRun, slot: SkillKey): void {
  const { player } = run;
  if (
    player.skillPoints < 1 ||
    !canRankUpSkill(player.level, SKILL_KEYS.indexOf(slot), player.skillRanks[slot])
  )
    return;
  // The rank goes up before the cooldown is updated, because that call is told only the slot.
  player.skillRanks[slot]++;
  player.skillPoints--;
  run.updateSkillCooldown(slot);
}

function roll(hero: LegacyHero, direction: ScenePoint): void {
  const { run, player } = hero;
  // Cooldown reduction counts for about a third here: 0.4 shortens the roll's cooldown by 14%, to
  // about 3.27 seconds.
  player.dodgeCooldown = ROLL.cooldown * (1 - player.cdr * ROLL.cdrShare);
  player.invulnTimer = ROLL.invulnerableSec;
  player.facing = atan2(direction.x, direction.z);
  hero.dashVelX = direction.x * ROLL.speed;
  hero.dashVelZ = direction.z * ROLL.speed;
  hero.dashTimer = ROLL.seconds;
  run.pushEvent({ kind: 'dodge', x: player.x, z: player.z, color: '#7dd3fc', heroId: player.heroId });
}

function move(hero: LegacyHero, stick: ScenePoint | null, dt: number): void {
  const { run, player } = hero;
  // A dash takes precedence over steering and ignores movement speed and spell haste.
  if (hero.dashTimer > 0) {
    hero.dashTimer = countDown(hero.dashTimer, dt);
    placeAt(player, advanced(player, { x: hero.dashVelX, z: hero.dashVelZ }, dt));
  } else if (stick) {
    placeAt(player, advanced(player, stick, player.speed * (1 + spellHaste(hero)) * dt));
    player.facing = atan2(stick.x, stick.z);
  }
  // Runs even when the hero stands still, so each move ends inside the arena.
  placeAt(player, hero.clampToArena(player));
  // During a dash the lesson stays open, so leaving the spot by rolling is credited once the dash
  // is over.
  if (hero.dashTimer === 0 && hasLeftAttackPos(run)) endOrbWalk(run, SUCCESS, ORB_WALK);
}

function attack({ run, player, playerAs }: LegacyHero, targetId: string | undefined): void {
  const target = run.selectEnemy(player.attackRange + ATTACK_LEEWAY, targetId);
  if (!target) return;
  // The previous orb walk must be closed before a new one begins. Had the hero moved away in time,
  // move would already have ended it as a success.
  endOrbWalk(run, STOOD_STILL, { ...ORB_WALK, targetId: target.id });
  beginOrbWalk(run);
  if (run.stage.id === FIRST_STAGE_ID && !isExamWave(run))
    run.activeHintZh = '等出手，再移动（侧移离开冲扑预警线）';
  player.attackCooldown = Number((1 / playerAs).toFixed(3));
  player.facing = facingTo(player, target);

  const { x, z, heroId, ad: damage } = player;
  const { color } = run.skills.Q;
  // The index links this swing to its later hit: an arrow takes it along, while a melee swing uses
  // it at once.
  const trialCastIndex = run.trackTrialCast('A');
  if (player.isRanged) {
    const direction = directionTo(player, target);
    launchProjectile(run, player, {
      ...SHOT,
      direction,
      fromPlayer: true,
      heroId,
      damage,
      color,
      trialCastIndex,
    });
  } else {
    run.trackTrialHit(trialCastIndex, target);
    damageEnemy(run, target, { damage });
  }
  run.pushEvent({ kind: 'skill_cast', x, z, targetX: target.x, targetZ: target.z, heroId, color });
}

// ---------------------------------------------------------------- hits on the hero

function damageLegacyHero(hero: LegacyHero, { damage, cc, ccDuration = 0 }: HitOnPlayer): HitOutcome {
  const { run, player, playerArmor, spellState } = hero;
  const { x, z } = player;
  // Returns before anything else, so an evaded hit costs no health or shield and cannot stun.
  if (player.invulnTimer > 0) {
    run.pushEvent({ kind: 'dodge', x, z, label: '闪避', color: '#7dd3fc', heroId: player.heroId });
    return 'invuln_evade';
  }
  // With 32 armor, 100 damage becomes 76. Negative armor counts as 0, and a hit is worth at least
  // 1 before the shield.
  const mitigated = Math.max(1, Math.round((damage * 100) / (100 + Math.max(0, playerArmor))));
  const lost = mitigated - absorb(hero, mitigated);
  if (lost > 0) {
    player.hp = Math.max(0, player.hp - lost);
    // Counts the whole loss, even the part that exceeds the health left.
    player.damageTaken += lost;
    run.pushEvent({ kind: 'damage', x, z, value: lost, color: HURT_COLOR });
  }
  // Applies even if the shield took all the damage. Other kinds of control have no effect on this
  // hero.
  if (cc === 'stun' || cc === 'knockup') {
    const tenacity = cc === 'stun' && spellState.cleanseTimer > 0 ? SPELL_PARAMS.s_cleanse.tenacity : 0;
    // A shorter stun never cuts a longer one, and the two do not add up. Cleanse shortens stuns
    // but not knockups.
    player.stunTimer = Math.max(player.stunTimer, ccDuration * LIGHT_STUN_SHARE * (1 - tenacity));
  }
  return lost > 0 ? 'hit' : 'shield_absorb';
}

/** Damage uses up the barrier spell first. Only the rest counts as absorbed by the skill. */
function absorb({ run, player, spellState, shieldCastIndex }: LegacyHero, damage: number): number {
  // Say the shield is 100, of which the barrier is 60. Damage of 80 takes 60 from the barrier and
  // 20 from the skill, leaving 20. Damage of 40 makes bySkill -20, so the skill gets no credit.
  const absorbed = Math.min(player.shield, damage);
  const bySkill = absorbed - spellState.barrierRemaining;
  const cast = run.trialCastAt(shieldCastIndex);
  if (cast && bySkill > 0) cast.absorbedDamage = (cast.absorbedDamage ?? 0) + bySkill;
  // A negative bySkill is what the barrier has left, so -20 leaves 20. Once the skill's part is
  // touched, the barrier is used up.
  spellState.barrierRemaining = Math.max(0, -bySkill);
  player.shield -= absorbed;
  return absorbed;
}
