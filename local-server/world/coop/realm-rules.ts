/*
 * Holds the course of the three realms. Each function places its first enemies, keeps its timers
 * in local variables and returns the callbacks through which the fight drives it, so a set of
 * rules belongs to exactly one fight. In a tick, `onDamage` comes first, for each damage event of
 * a hero, and then `step`, which advances the timers and reports a result. What players are to see
 * goes into the objectives of the fight. Enemy health is given in seconds of the party's damage,
 * so the length of a fight hardly depends on the strength of the heroes.
 */
import { countDown } from '#adventure/common/run-arithmetic';
import { applyCc, removeCcByKey } from '#core/combat/crowd-control-effects';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CoopRealmAction, RealmGate, RealmType } from '#shared/account-api/world-coop';
import type { Fighter, RealmFight } from './realm-fight';

type RealmInteraction = Exclude<CoopRealmAction['type'], 'move' | 'attack_lane' | 'cast'>;

export interface RealmRules {
  /** Returns the result when the fight is over. */
  step(dt: number): 'won' | 'lost' | undefined;
  /** Returns the reason if this is not possible. */
  act(fighter: Fighter, interaction: RealmInteraction): string | undefined;
  /**
   * Only damage by heroes of the party arrives here, after it has been added to their
   * contribution.
   */
  onDamage?(fighter: Fighter, unitId: number, amount: number): void;
}

const LONGEST_SEC = 300;
/**
 * Strikes at the gates are measured from these points, not from the enemy's unit.
 */
const GATES: Record<RealmGate, ScenePoint> = { north: { x: -3, z: 4 }, south: { x: 3, z: 4 } };
const GATE_IDS = ['north', 'south'] as const;

export const REALM_RULES: Record<RealmType, (fight: RealmFight) => RealmRules> = {
  dual_gate_cauldron: guardCauldron,
  relay_array_break: breakArray,
  boss_rescue: rescueFromBoss,
};

/**
 * The first wave is included in the count. Four waves of 7 seconds at two gates need 56 seconds of
 * the whole party's damage.
 */
const WAVES = { count: 4, seconds: 7, pauseSec: 2.5 };
const GUARD = { reach: 5, everySec: 1.6, share: 0.065 };
/** The cauldron's loss per second for each guard; increases while nobody stops it. */
const CAULDRON = { hp: 1000, lossPerSec: 4, growthSec: 12 };

/** Enemies appear at both gates. Each of them damages the cauldron as long as it lives. */
function guardCauldron(fight: RealmFight): RealmRules {
  // The first wave is placed right away, so three remain.
  const gates = GATE_IDS.map((id) => ({
    id,
    wavesLeft: WAVES.count - 1,
    pause: 0,
    age: 0,
    strikeIn: GUARD.everySec,
  }));
  for (const { id } of gates) fight.place(id, { ...GATES[id], seconds: WAVES.seconds });
  fight.objectives.cauldronHp = fight.objectives.cauldronMaxHp = CAULDRON.hp;
  return {
    act: refuseAll,
    step(dt) {
      const { objectives } = fight;
      for (const gate of gates) {
        if (fight.foe(gate.id)) {
          gate.age += dt;
          // Each gate with a living enemy costs 4 per second at first and 8 after 12 seconds.
          objectives.cauldronHp -= CAULDRON.lossPerSec * (1 + gate.age / CAULDRON.growthSec) * dt;
          gate.strikeIn = strikeNear(fight, GATES[gate.id], gate.strikeIn - dt);
          // Reset as long as the enemy lives, so the full pause begins with its death.
          gate.pause = WAVES.pauseSec;
        } else if (gate.wavesLeft > 0) {
          gate.pause = countDown(gate.pause, dt);
          if (gate.pause > 0) continue;
          gate.wavesLeft--;
          // Only the age starts again; the countdown to the next strike continues from the
          // previous wave.
          gate.age = 0;
          fight.place(gate.id, { ...GATES[gate.id], seconds: WAVES.seconds });
        }
      }
      // Stops at exactly 0, on which the comparison below relies.
      objectives.cauldronHp = Math.max(0, objectives.cauldronHp);
      if (objectives.cauldronHp === 0 || fight.elapsedSec > LONGEST_SEC) return 'lost';
      // A gate is finished when no wave is left and the last enemy is dead.
      return gates.every(({ id, wavesLeft }) => wavesLeft === 0 && !fight.foe(id)) ? 'won' : undefined;
    },
  };
}

/**
 * All starting places are within reach: the outermost of four heroes, at x = 3 and z = 12, is 3.6
 * away.
 */
const MEDIUM: ScenePoint = { x: 0, z: 10 };
/**
 * Only the carrier's damage counts, so with two equal heroes the seal takes about 64 seconds of
 * basic attacks instead of 32.
 */
const RELAY = { pickupReach: 4, afterHitSec: 3, sealSeconds: 32, guardSeconds: 6, guardBackSec: 14 };
const BOLT = { everySec: 2.2, share: 0.07 };

/** Only the player carrying the object can damage the seal, and both guards attack that player. */
function breakArray(fight: RealmFight): RealmRules {
  const { objectives } = fight;
  const seal = fight.place('seal', { x: 0, z: 4, seconds: RELAY.sealSeconds });
  const guards = GATE_IDS.map((id) => ({ id, backIn: 0, strikeIn: BOLT.everySec }));
  // Chosen so that a carrier who has not been hit yet counts as hit too long ago to lose the
  // object.
  let carrierHitAt = -RELAY.afterHitSec;
  objectives.arraySealHp = seal.hp;
  for (const { id } of guards) fight.place(id, { ...GATES[id], seconds: RELAY.guardSeconds });
  return {
    act(fighter, interaction) {
      if (interaction !== 'pickup_medium') return 'TARGET_UNAVAILABLE';
      const carrier = fight.living.find(({ playerId }) => playerId === objectives.mediumCarrierId);
      // After a hit, others may take the object over for 3 seconds. Guards strike every 2.2
      // seconds, so this stays possible while one of them lives.
      if (carrier && fight.elapsedSec - carrierHitAt > RELAY.afterHitSec) return 'MEDIUM_ALREADY_CARRIED';
      // When the carrier is dead, the object lies at its first place again.
      const place = carrier ? carrier.sandbox.getHeroScenePos() : MEDIUM;
      if (!isWithin(fighter, place, RELAY.pickupReach)) return 'E_OUT_OF_RANGE';
      objectives.mediumCarrierId = fighter.playerId;
      return undefined;
    },
    onDamage({ playerId }, unitId, amount) {
      if (unitId !== seal.id) return;
      // The stone itself cannot be destroyed; its strength is counted separately.
      seal.hp = seal.stats.maxHp;
      // Damage by others leaves the seal as it is, although it counts as their contribution.
      if (playerId === objectives.mediumCarrierId) objectives.arraySealHp -= amount;
    },
    step(dt) {
      const carrier = fight.living.find(({ playerId }) => playerId === objectives.mediumCarrierId);
      if (!carrier) objectives.mediumCarrierId = null;
      for (const guard of guards) {
        if (!fight.foe(guard.id)) {
          // Counts up while the guard is dead; after 14 seconds he stands again, and can strike in
          // the same step.
          guard.backIn += dt;
          if (guard.backIn < RELAY.guardBackSec) continue;
          guard.backIn = 0;
          fight.place(guard.id, { ...GATES[guard.id], seconds: RELAY.guardSeconds });
        }
        guard.strikeIn -= dt;
        // The countdown also runs without a carrier and falls below zero, so whoever picks the
        // object up late is struck in the next step.
        if (!carrier || guard.strikeIn > 0) continue;
        guard.strikeIn = BOLT.everySec;
        carrierHitAt = fight.elapsedSec;
        fight.strike(carrier, BOLT.share);
      }
      objectives.arraySealHp = Math.max(0, objectives.arraySealHp);
      if (objectives.arraySealHp === 0) return 'won';
      return fight.elapsedSec > LONGEST_SEC ? 'lost' : undefined;
    },
  };
}

const BOSS = { place: { x: 0, z: 2 }, seconds: 70, reach: 6 };
/**
 * The captive cannot help, so of two equal heroes the other needs about 5 of the 8 seconds to
 * break the shackle.
 */
const SHACKLE = { everySec: 14, holdsSec: 8, seconds: 2.5, share: 0.35, key: 'realm_shackle', bonusSec: 4 };
const CHANNEL = { everySec: 11, lastsSec: 4, share: 0.35, bonusSec: 6 };

/**
 * The boss chains one hero at a time, who can only be freed by others, and sometimes prepares a powerful
 * attack.
 */
function rescueFromBoss(fight: RealmFight): RealmRules {
  const { objectives } = fight;
  fight.place('boss', { ...BOSS.place, seconds: BOSS.seconds });
  let strikeIn = GUARD.everySec;
  let shackleIn = SHACKLE.everySec;
  let channelIn = CHANNEL.everySec;
  // Above zero while the boss prepares the powerful attack.
  let channelLeft = 0;
  let turn = 0;

  // Also finds a dead captive, so that `release` can remove his stun.
  const captive = () => fight.fighters.find(({ playerId }) => playerId === objectives.shackledPlayerId);
  // Without an ultimate, a party could only endure the powerful attack, and would always lose.
  const canInterrupt = fight.fighters.some(({ sandbox }) => sandbox.state().skillRanks.R > 0);
  // Serves all three endings: the shackle is broken, the time is up or the captive has died.
  const release = () => {
    const fighter = captive();
    if (fighter) removeCcByKey(fighter.sandbox.hero, SHACKLE.key);
    objectives.shackledPlayerId = null;
    objectives.shackleRemainSec = 0;
    fight.remove('shackle');
  };
  const shackle = () => {
    const { living } = fight;
    // Heroes take turns: with two living, the first, the second, then the first again. The caller
    // makes sure that somebody is living.
    const { playerId, sandbox } = living[turn++ % living.length]!;
    const { hero, world } = sandbox;
    objectives.shackledPlayerId = playerId;
    objectives.shackleRemainSec = SHACKLE.holdsSec;
    const hold = { type: 'stun', sourceId: 0, duration: SHACKLE.holdsSec, key: SHACKLE.key } as const;
    applyCc(hero, hold, world.timeSec);
    // It stands where the captive stands, so his friends have to come to him.
    fight.place('shackle', { ...sandbox.getHeroScenePos(), seconds: SHACKLE.seconds });
  };

  return {
    act(fighter, interaction) {
      const boss = fight.foe('boss');
      if (interaction !== 'interrupt_boss' || !boss) return 'TARGET_UNAVAILABLE';
      if (channelLeft <= 0) return 'NO_BOSS_CHANNEL';
      // The fight handles a cast itself and does not come back here. If it is refused, the boss
      // carries on.
      const refusal = fight.act(fighter, { type: 'cast', slot: ULTIMATE_SLOT, target: 'boss' });
      if (refusal) return refusal;
      channelLeft = 0;
      fighter.contribution += fight.partyDps * CHANNEL.bonusSec;
      return undefined;
    },
    onDamage(fighter) {
      // A captive without a living shackle means that it has been broken. `release` clears the
      // captive, so the bonus is paid only once.
      const isFreed = objectives.shackledPlayerId !== null && !fight.foe('shackle');
      if (!isFreed) return;
      fighter.contribution += fight.partyDps * SHACKLE.bonusSec;
      release();
    },
    step(dt) {
      // Checked first, so a boss killed in this tick no longer strikes.
      if (!fight.foe('boss')) return 'won';
      strikeIn = strikeNear(fight, BOSS.place, strikeIn - dt, BOSS.reach);
      if (objectives.shackledPlayerId) {
        objectives.shackleRemainSec = countDown(objectives.shackleRemainSec, dt);
        const fighter = captive();
        // The punishment has to come before `release`, which forgets the captive.
        if (objectives.shackleRemainSec === 0 && fighter) fight.strike(fighter, SHACKLE.share);
        if (objectives.shackleRemainSec === 0 || !fighter?.sandbox.hero.alive) release();
      } else {
        // Runs only while nobody is chained: chained at 14 seconds and held until 22, the next
        // hero follows at about 36.
        shackleIn -= dt;
        // A lone hero is never chained, as nobody could free him.
        if (shackleIn <= 0 && fight.living.length > 1) {
          shackleIn = SHACKLE.everySec;
          shackle();
        }
      }
      if (channelLeft > 0) {
        channelLeft -= dt;
        if (channelLeft <= 0) for (const fighter of fight.living) fight.strike(fighter, CHANNEL.share);
      } else if (canInterrupt) {
        // Stands still during the preparation: it begins at 11 seconds, strikes at 15, and begins
        // again at about 26.
        channelIn -= dt;
        if (channelIn <= 0) {
          channelIn = CHANNEL.everySec;
          channelLeft = CHANNEL.lastsSec;
        }
      }
      objectives.bossChanneling = channelLeft > 0;
      return fight.elapsedSec > LONGEST_SEC ? 'lost' : undefined;
    },
  };
}

/**
 * At the gates there is nothing to do but move, attack and cast.
 */
function refuseAll(): string {
  return 'TARGET_UNAVAILABLE';
}

/** Returns the seconds until the next attack. */
function strikeNear(fight: RealmFight, place: ScenePoint, strikeIn: number, reach = GUARD.reach): number {
  // The wait starts anew even if nobody was near, so a strike can pass without effect, and a hero
  // who arrives just afterwards has up to 1.6 seconds.
  if (strikeIn > 0) return strikeIn;
  const fighter = fight.nearest(place, reach);
  if (fighter) fight.strike(fighter, GUARD.share);
  return GUARD.everySec;
}

function isWithin({ sandbox }: Fighter, { x, z }: ScenePoint, reach: number): boolean {
  const at = sandbox.getHeroScenePos();
  return Math.hypot(at.x - x, at.z - z) <= reach;
}
