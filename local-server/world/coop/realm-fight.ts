/*
 * Runs one fight of several heroes in a single shared match world. The constructor puts the heroes
 * into the scene and then creates the rules of the realm, which place the enemies and keep the
 * objectives up to date. Orders arrive through `act`, which moves or casts at once, but for an
 * attack only remembers the target. `step` turns remembered targets into commands, advances the
 * world, credits its events to the heroes and finally lets the rules decide the outcome.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { bringIntoScene } from '#adventure/world/characters/character-sandbox';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { type CommandCode, FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';
import type { CoopRealmAction, CoopRealmInstance, RealmAim, RealmType } from '#shared/account-api/world-coop';
import { REALM_RULES, type RealmRules } from './realm-rules';

/** The displayed state of a fight, except for the heroes. */
export type RealmObjectives = Pick<
  CoopRealmInstance,
  | 'cauldronHp'
  | 'cauldronMaxHp'
  | 'mediumCarrierId'
  | 'arraySealHp'
  | 'shackledPlayerId'
  | 'shackleRemainSec'
  | 'bossChanneling'
>;

export interface Fighter {
  playerId: string;
  sandbox: CombatSandbox;
  /** The target that the hero keeps attacking. */
  foe?: RealmAim;
  /**
   * Damage, healing of others in full and shields for others at 60 %, plus bonuses from the rules:
   * 100 damage and a shield of 50 for a friend make 130.
   */
  contribution: number;
  /**
   * If set, `pursue` chooses a new target whenever the old one is gone.
   */
  isRunByServer: boolean;
}

const ARENA = { id: 'coop_realm', halfExtentM: 18, playableRadiusM: 16 };
/**
 * Heroes stand in a row centred on x = 0: two at -1 and 1, four at -3, -1, 1 and 3.
 */
const START = { z: 12, apart: 2 };
const SHIELD_SHARE = 0.6;
/**
 * Codes that are not listed reach the caller unchanged.
 */
const REFUSALS: Partial<Record<CommandCode, string>> = {
  E_OUT_OF_RANGE: 'E_OUT_OF_RANGE',
  E_NO_TARGET: 'TARGET_UNAVAILABLE',
  E_NOT_VISIBLE: 'TARGET_UNAVAILABLE',
};

/** The fight of two to four heroes in a match world against the enemies of their realm. */
export class RealmFight {
  readonly fighters: Fighter[] = [];
  /**
   * The rules write to this same object during the fight, so it must not be replaced. Values that
   * a realm does not use stay as they are here.
   */
  readonly objectives: RealmObjectives = {
    cauldronHp: 0,
    cauldronMaxHp: 0,
    mediumCarrierId: null,
    arraySealHp: 0,
    shackledPlayerId: null,
    shackleRemainSec: 0,
    bossChanneling: false,
  };
  elapsedSec = 0;
  /**
   * Each `step` sets this again, so the caller has to stop stepping once there is a result.
   */
  outcome: 'won' | 'lost' | undefined;
  /** Damage per second of a group that only uses basic attacks; the realm's difficulty is based on it. */
  readonly partyDps: number;
  /**
   * Holds the unit placed last for each aim, even after its death; `foe` filters out the dead.
   */
  private readonly foes = new Map<string, Unit>();
  private readonly rules: RealmRules;

  constructor(realmType: RealmType, party: readonly { playerId: string; character: WorldCharacter }[]) {
    for (const [index, { playerId, character }] of party.entries()) {
      const first = this.fighters[0]?.sandbox;
      // The first hero opens the arena and the others join its world, so that one tick moves all
      // of them.
      const scene = first ? { sharedScene: { origin: first.origin, world: first.world } } : { arena: ARENA };
      const spawn = { x: START.apart * (index - (party.length - 1) / 2), z: START.z };
      const sandbox = bringIntoScene(character, { ...scene, playerId, inShopZone: false }, spawn);
      this.fighters.push({ playerId, sandbox, contribution: 0, isRunByServer: false });
    }
    // Attack speed counts as at least 0.6: 100 attack damage at a speed of 0.5 gives 60, not 50.
    this.partyDps = this.fighters.reduce(
      (sum, { sandbox }) => sum + sandbox.hero.stats.ad * Math.max(0.6, sandbox.hero.stats.as),
      0,
    );
    // Must come last, because the rules place enemies at once, and their health depends on
    // `partyDps`.
    this.rules = REALM_RULES[realmType](this);
  }

  get world() {
    return this.fighters[0]!.sandbox.world;
  }

  get living(): Fighter[] {
    return this.fighters.filter(({ sandbox }) => sandbox.hero.alive);
  }

  /**
   * The world advances by one tick of its own, whatever `dt` is; `dt` only drives the clock and
   * the rules. Events are credited before the rules step, so that a seal or shackle broken in this
   * tick already counts.
   */
  step(dt: number): void {
    this.elapsedSec += dt;
    for (const fighter of this.living) this.pursue(fighter);
    this.world.stepTick();
    for (const event of this.world.drainEvents()) this.credit(event);
    // Dead heroes do not revive before the end.
    for (const { sandbox } of this.fighters) if (!sandbox.hero.alive) sandbox.hero.respawnAt = 0;
    // A party without living heroes has lost, even if the last enemy fell in the same tick. The
    // rules can therefore rely on at least one living hero in their step.
    this.outcome = this.living.length === 0 ? 'lost' : this.rules.step(dt);
  }

  /** Returns the reason if this is not possible. */
  act(fighter: Fighter, action: CoopRealmAction): string | undefined {
    const { sandbox } = fighter;
    if (!sandbox.hero.alive) return 'TARGET_UNAVAILABLE';
    switch (action.type) {
      case 'move':
        // Otherwise `pursue` would send the hero back to the old target.
        fighter.foe = undefined;
        return reasonOf(sandbox.moveToScene(action.x, action.z).code);
      case 'attack_lane':
        return this.pick(fighter, action.gate);
      case 'attack_boss':
        return this.pick(fighter, 'boss');
      case 'break_shackle':
        // The captive cannot free himself.
        return this.objectives.shackledPlayerId === fighter.playerId
          ? 'TARGET_UNAVAILABLE'
          : this.pick(fighter, 'shackle');
      case 'break_medium':
        return this.objectives.mediumCarrierId === fighter.playerId
          ? this.pick(fighter, 'seal')
          : 'TARGET_UNAVAILABLE';
      case 'cast':
        return this.cast(fighter, action);
      default:
        return this.rules.act(fighter, action.type);
    }
  }

  // ---------------------------------------------------------------- for the rules of the realms

  foe(aim: RealmAim): Unit | undefined {
    const unit = this.foes.get(aim);
    return unit?.alive ? unit : undefined;
  }

  hpOf(aim: RealmAim): number {
    return this.foe(aim)?.hp ?? 0;
  }

  /** Places an enemy with so much health that the party needs this many seconds to defeat it. */
  place(aim: RealmAim, { x, z, seconds }: ScenePoint & { seconds: number }): Unit {
    const [{ sandbox }] = this.fighters as [Fighter];
    // With a `partyDps` of 120, 7 seconds give 840 health.
    const hp = Math.round(this.partyDps * seconds);
    // Each aim stands for at most one unit, so the previous one goes first.
    this.remove(aim);
    const unit = sandbox.upsertEnemy({ id: aim, x, z, hp, maxHp: hp, radiusM: 0.8, tag: 'monster' });
    this.foes.set(aim, unit);
    return unit;
  }

  remove(aim: RealmAim): void {
    this.fighters[0]!.sandbox.removeEnemy(aim);
    this.foes.delete(aim);
  }

  placeOf(unit: Unit): ScenePoint {
    return this.fighters[0]!.sandbox.coreToScene(unit.x, unit.y);
  }

  /**
   * The limit of the reach is included; at equal distance the hero who is earlier in the party is
   * chosen.
   */
  nearest(place: ScenePoint, reach: number): Fighter | undefined {
    const distanceOf = ({ sandbox }: Fighter) => groundDistance(place, sandbox.getHeroScenePos());
    const near = this.living.filter((fighter) => distanceOf(fighter) <= reach);
    return near.sort((a, b) => distanceOf(a) - distanceOf(b))[0];
  }

  /** Damages a hero by a share of its maximum health, before armour. */
  strike({ sandbox }: Fighter, share: number): void {
    sandbox.damageHero(undefined, share * sandbox.hero.stats.maxHp);
  }

  // ---------------------------------------------------------------- orders

  private pick(fighter: Fighter, aim: RealmAim): string | undefined {
    const unit = this.foe(aim);
    if (!unit) return 'TARGET_UNAVAILABLE';
    // Only remembered here; `pursue` gives the command in the next step.
    fighter.foe = aim;
    // A waiting cast at this same unit is kept, so repeating the attack order does not cancel it.
    const { hero } = fighter.sandbox;
    // Whoever is on the way to help a friend turns back.
    if (hero.pendingCast?.targetId !== unit.id) hero.pendingCast = null;
    return undefined;
  }

  /** Heroes attack until their target is dead. Heroes controlled by the server then choose the next one. */
  private pursue(fighter: Fighter): void {
    const { sandbox } = fighter;
    if (fighter.isRunByServer && !(fighter.foe && this.foe(fighter.foe)))
      fighter.foe = (['shackle', 'north', 'south', 'boss'] as const).find((aim) => this.foe(aim));
    // The aim outlives its unit, so whoever attacked the north gate also attacks the next enemy
    // placed there.
    const unit = fighter.foe && this.foe(fighter.foe);
    const { autoAttack, castState, pendingCast } = sandbox.hero;
    // No new command while the hero already attacks this unit, casts or walks to a cast.
    if (unit && autoAttack.targetId !== unit.id && !castState && !pendingCast)
      sandbox.dispatchCommand({ type: 'AttackUnit', targetId: unit.id });
  }

  private cast(
    { sandbox, foe }: Fighter,
    { slot, target, targetPlayerId }: Extract<CoopRealmAction, { type: 'cast' }>,
  ): string | undefined {
    const { hero } = sandbox;
    if (slot >= FIRST_SPELL_SLOT && slot < FIRST_ITEM_SLOT && !hero.spells?.[slot - FIRST_SPELL_SLOT])
      return 'SPELL_NOT_EQUIPPED';
    // A dead friend is not found, and the cast then falls back to the choice below.
    const ally = this.living.find(({ playerId }) => playerId === targetPlayerId)?.sandbox.hero;
    // The target named in the order comes first, then the one being attacked, then whichever of
    // the rest is alive.
    const aims = [target, foe, 'boss', 'north', 'south', 'seal'] as const;
    const enemy = aims.map((aim) => aim && this.foe(aim)).find((unit) => unit);
    const unit = ally ?? (sandbox.isForAllies(slot) ? hero : enemy);
    // Without a target the skill is aimed at the hero's own position.
    const { x, z } = unit ? this.placeOf(unit) : sandbox.getHeroScenePos();
    return reasonOf(sandbox.castSlotAtScene(slot, x, z, unit?.id).code);
  }

  private credit(event: MatchEvent): void {
    if (event.type !== 'Damage' && event.type !== 'Heal' && event.type !== 'ShieldGain') return;
    // Events caused by enemies match no hero and earn nothing.
    const fighter = this.fighters.find(({ sandbox }) => sandbox.hero.id === event.sourceId);
    if (!fighter) return;
    const isOwn = event.targetId === event.sourceId;
    if (event.type === 'Damage') {
      fighter.contribution += event.amount;
      this.rules.onDamage?.(fighter, event.targetId, event.amount);
    } else if (!isOwn) fighter.contribution += event.amount * (event.type === 'Heal' ? 1 : SHIELD_SHARE);
  }
}

/** Returns the reason for a refusal, or its code if there is no text. */
function reasonOf(code: CommandCode): string | undefined {
  return code === 'OK' ? undefined : (REFUSALS[code] ?? code);
}
