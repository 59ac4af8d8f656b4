import { advanced, facingVector, groundDistance, placeAt } from '#adventure/common/ground-geometry';
import { countDown, TIME_SLACK } from '#adventure/common/run-arithmetic';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { LegacyHero } from '#adventure/stage/run/legacy-hero/legacy-hero';
import { damageEnemy, HEAL_COLOR, healBody, healPlayer } from '#adventure/stage/run/run-damage';
import type { StageAlly, StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { SPELL_PARAMS, SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { getSmiteDamage } from '#core/content/spells/spell-cooldowns';
import { atan2, hypot } from '#core/kernel/deterministic-math';
import { TICKS_PER_SECOND } from '#core/model/basics';
import { SMITE_CHARGES } from '#core/model/spells';
import { coreToMeters } from '#core/sessions/arena-scene';

/** Lasting effects of spells. Times are in seconds. */
export interface LegacySpellState {
  smiteRecharge: number;
  healSpeedTimer: number;
  ghostTimer: number;
  barrierTimer: number;
  /** The part of the shield that comes from the barrier spell. */
  barrierRemaining: number;
  cleanseTimer: number;
  exhaustion?: { enemy: StageEnemy; initialAd: number; timer: number };
  ignite?: { enemy: StageEnemy; ticksLeft: number; untilTick: number; damage: number };
}

/** Returns false without changing anything if the spell cannot be used. */
type Spell = (hero: LegacyHero, input: StageInput, rangeM: number) => boolean;

const SMITE = {
  rechargeSec: SUMMONER_SPELL_RUNTIME.get('s_smite')!.baseCooldown,
  gapSec: 15,
  healShare: 0.1,
};
const LEAST_BLINK = 0.001;
const CASTABLE_STUNNED = ['s_cleanse', 's_smite'];

const SPELLS: ReadonlyMap<string, Spell> = new Map([
  ['s_flash', flash],
  ['s_heal', heal],
  ['s_barrier', barrier],
  ['s_ghost', ghost],
  ['s_cleanse', cleanse],
  ['s_smite', atEnemy(smite)],
  ['s_ignite', atEnemy(ignite)],
  ['s_exhaust', atEnemy(exhaust)],
]);

export function castSpell(hero: LegacyHero, slot: 0 | 1, input: StageInput): void {
  const { player } = hero;
  const spellId = player.spells[slot]!;
  if (player.spellCooldowns[slot]! > TIME_SLACK) return;
  if (player.stunTimer > 0 && !CASTABLE_STUNNED.includes(spellId)) return;
  const { range, baseCooldown } = SUMMONER_SPELL_RUNTIME.get(spellId)!;
  if (!SPELLS.get(spellId)?.(hero, input, coreToMeters(range))) return;
  player.spellCooldowns[slot] = spellId === 's_smite' ? smiteCooldown(hero) : baseCooldown;
}

/** The speed bonus by spells. Only the largest one counts. */
export function spellHaste({ spellState, player }: LegacyHero): number {
  const { msPct, maxMsPct } = SPELL_PARAMS.s_ghost;
  return Math.max(
    spellState.healSpeedTimer > 0 ? SPELL_PARAMS.s_heal.msPct : 0,
    spellState.ghostTimer > 0 ? msPct + ((maxMsPct - msPct) * (player.level - 1)) / 17 : 0,
  );
}

// ---------------------------------------------------------------- what lingers

export function tickSpells(hero: LegacyHero, dt: number): void {
  const { player, spellState: state } = hero;
  player.spellCooldowns = player.spellCooldowns.map((seconds) => countDown(seconds, dt));
  if (state.smiteRecharge > 0) {
    state.smiteRecharge -= dt;
    if (state.smiteRecharge <= TIME_SLACK) {
      player.smiteCharges++;
      state.smiteRecharge = player.smiteCharges < SMITE_CHARGES ? SMITE.rechargeSec : 0;
    }
  }
  state.healSpeedTimer = countDown(state.healSpeedTimer, dt);
  state.ghostTimer = countDown(state.ghostTimer, dt);
  state.cleanseTimer = countDown(state.cleanseTimer, dt);
  if (state.barrierTimer > 0) {
    state.barrierTimer -= dt;
    if (state.barrierTimer <= TIME_SLACK) {
      player.shield = Math.max(0, player.shield - state.barrierRemaining);
      state.barrierRemaining = 0;
      state.barrierTimer = 0;
    }
  }
  if (state.exhaustion) {
    state.exhaustion.timer -= dt;
    if (state.exhaustion.timer <= TIME_SLACK) {
      state.exhaustion.enemy.ad = state.exhaustion.initialAd;
      state.exhaustion = undefined;
    }
  }
  burn(hero);
}

function burn({ run, spellState }: LegacyHero): void {
  const fire = spellState.ignite;
  if (!fire || --fire.untilTick > 0) return;
  const pulse = Math.ceil(fire.damage / fire.ticksLeft);
  damageEnemy(run, fire.enemy, { damage: pulse, trueDamage: true });
  fire.damage -= pulse;
  fire.untilTick = TICKS_PER_SECOND;
  if (!fire.enemy.alive || --fire.ticksLeft === 0) spellState.ignite = undefined;
}

// ---------------------------------------------------------------- on the hero

/** Moves the hero towards the aim, otherwise in the joystick's direction or straight ahead. */
function flash(hero: LegacyHero, { aimX, aimZ, moveX = 0, moveZ = 0 }: StageInput, rangeM: number): boolean {
  const { run, player } = hero;
  const isAimed = aimX !== undefined && aimZ !== undefined;
  const wanted = isAimed ? { x: aimX - player.x, z: aimZ - player.z } : { x: moveX, z: moveZ };
  const way = hypot(wanted.x, wanted.z) < LEAST_BLINK ? facingVector(player.facing) : wanted;
  const length = hypot(way.x, way.z);
  const distance = isAimed ? Math.min(rangeM, length) : rangeM;
  const landing = hero.clampToArena(advanced(player, way, distance / length));
  if (groundDistance(player, landing) < LEAST_BLINK) return false;
  placeAt(player, landing);
  player.facing = atan2(way.x, way.z);
  run.pushEvent({
    kind: 'dodge',
    x: player.x,
    z: player.z,
    color: '#facc15',
    label: '闪现',
    heroId: player.heroId,
  });
  return true;
}

function heal({ run, player, spellState }: LegacyHero): boolean {
  const { baseHeal, healPerLevel, msDuration } = SPELL_PARAMS.s_heal;
  const amount = baseHeal + healPerLevel * player.level;
  healPlayer(run, amount, HEAL_COLOR);
  spellState.healSpeedTimer = msDuration;
  const weakest = findWeakestAlly(run);
  if (weakest) healBody(run, weakest, { amount, color: HEAL_COLOR });
  return true;
}

/** The companion in the heal spell's range with the smallest share of its health left. */
function findWeakestAlly({ player, allies }: StageRun): StageAlly | undefined {
  let weakest: StageAlly | undefined;
  for (const ally of allies) {
    if (!ally.alive || groundDistance(player, ally) > coreToMeters(SPELL_PARAMS.s_heal.range)) continue;
    if (!weakest || ally.hp / ally.maxHp < weakest.hp / weakest.maxHp) weakest = ally;
  }
  return weakest;
}

function barrier({ player, spellState }: LegacyHero): boolean {
  const { baseShield, shieldPerLevel, duration } = SPELL_PARAMS.s_barrier;
  spellState.barrierTimer = duration;
  spellState.barrierRemaining = baseShield + shieldPerLevel * player.level;
  player.shield += spellState.barrierRemaining;
  return true;
}

function ghost({ spellState }: LegacyHero): boolean {
  spellState.ghostTimer = SPELL_PARAMS.s_ghost.duration;
  return true;
}

function cleanse({ player, spellState }: LegacyHero): boolean {
  player.stunTimer = 0;
  spellState.cleanseTimer = SPELL_PARAMS.s_cleanse.duration;
  return true;
}

// ---------------------------------------------------------------- on an enemy

function atEnemy(cast: (hero: LegacyHero, enemy: StageEnemy) => boolean): Spell {
  return (hero, { targetId }, rangeM) => {
    const enemy = hero.run.selectEnemy(rangeM, targetId);
    return enemy !== null && cast(hero, enemy);
  };
}

function smite({ run, player, spellState }: LegacyHero, enemy: StageEnemy): boolean {
  if (player.smiteCharges === 0) return false;
  damageEnemy(run, enemy, { damage: getSmiteDamage(player.level), trueDamage: true });
  if (player.smiteCharges === SMITE_CHARGES) spellState.smiteRecharge = SMITE.rechargeSec;
  player.smiteCharges--;
  healPlayer(run, player.maxHp * SMITE.healShare, HEAL_COLOR);
  return true;
}

/** Without charges, the cooldown ends when the next charge is available. */
function smiteCooldown({ player, spellState: { smiteRecharge } }: LegacyHero): number {
  return player.smiteCharges > 0 ? Math.min(SMITE.gapSec, smiteRecharge) : smiteRecharge;
}

function ignite({ player, spellState }: LegacyHero, enemy: StageEnemy): boolean {
  const { baseDmg, dmgPerLevel, duration } = SPELL_PARAMS.s_ignite;
  const damage = baseDmg + dmgPerLevel * player.level;
  spellState.ignite = { enemy, ticksLeft: duration, untilTick: TICKS_PER_SECOND, damage };
  return true;
}

function exhaust({ spellState }: LegacyHero, enemy: StageEnemy): boolean {
  const { dmgReduce, duration } = SPELL_PARAMS.s_exhaust;
  spellState.exhaustion = { enemy, initialAd: enemy.ad, timer: duration };
  enemy.ad = Math.round(enemy.ad * (1 - dmgReduce));
  enemy.slowTimer = Math.max(enemy.slowTimer, duration);
  return true;
}
