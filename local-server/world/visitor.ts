import {
  WORLD_SILENCE_SEC,
  type WorldBuild,
  type WorldCombatEffect,
  type WorldPlayerRecord,
  type WorldPush,
  type WorldRequests,
  type WorldVitals,
} from '#adventure/visit/world-messages';
import { markPlayerDead, placePlayer } from '#adventure/world/state/bodies';
import { fightHealthOf } from '#adventure/world/state/fight/player-fights';
import type { WorldShield } from '#adventure/world/state/fight/sandbox-mirror';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { STICK_AT_REST, type WorldStepInput } from '#adventure/world/state/world-records';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { CastRhythm, LATEST_CAST_SEC } from '../frame/cast-rhythm';
import type { Area } from './area';
import { isRival } from './player-fights';

/** The data that identifies a player in the world. */
export interface VisitorIdentity {
  accountId: string;
  /** The id visible to other players. */
  roleId: string;
  name: string;
  now(): number;
  /** For waiting times: never runs backwards. */
  steady(): number;
  send(push: WorldPush): void;
  /** Removes the player from the world and sends the reason. */
  end(code: string): void;
}

type Order = Omit<WorldStepInput, 'moveX' | 'moveZ'>;
type Dress = Pick<WorldRequests['enter'], 'heroId' | 'skinId' | 'sectId' | 'level'>;

const MOST_WAITING_ORDERS = 8;
const UNTIL_DEVICE_REVIVES = Infinity;
const LEAST_BUILD_GAP_SEC = 0.5;
/** Longer than the pause between two attacks, or a beast would walk home in the middle of a fight. */
const WAITS_AFTER_SEC = 3;
/** Longer than a step. */
const SHELTER_SEC = 0.2;
const LONGEST_LOADING_SEC = 60;
/** Devices report 20 times a second. */
const CUT_OFF_AFTER_SEC = 2;

/**
 * A player in an area. The hero is simulated here with the same rules as on the player's device.
 *
 * The device decides about the hero's health, because the hero also fights in activities and duels there, takes elixirs
 * and recalls. Hits that it has not heard of yet are subtracted from what it reports (`followHealth`). Only for a while
 * after a hit by another player (`PLAYER_FIGHT_SEC`), the server decides.
 */
export class Visitor {
  readonly roleId: string;
  state: WorldPlayerState;
  skinId: string | undefined;
  sectId: string | null;
  action = 'idle';
  /** Number of position messages received. */
  moves = 0;
  /** What other players were last told of a move. */
  lastReport = '';
  /** The health that all hits in this area have taken from the hero. */
  wounds = 0;
  /** When the last stun by another player would end on a beast. */
  stunEndSec = 0;
  /** The wounds with which the hero last fell to another player. */
  private woundsAtFall = 0;
  /** The opponent in the current duel. */
  duelist: Visitor | undefined;
  private height = 0;
  private lastPlace: ScenePoint = { x: 0, z: 0 };
  /** When the player last moved or gave an order. */
  private lastDeedSec = 0;
  private shelterEndSec = 0;
  /** When the device last reported the hero's position. */
  private reportedSec = 0;
  private wantedBuild: WorldBuild | undefined;
  private sinceBuildSec = Infinity;
  private readonly orders: { order: Order; atSec: number }[] = [];
  private readonly rhythm = new CastRhythm();

  constructor(
    readonly identity: VisitorIdentity,
    readonly area: Area,
    { heroId, skinId, sectId = null, level }: Dress,
  ) {
    this.roleId = identity.roleId;
    this.skinId = skinId;
    this.sectId = sectId;
    this.state = this.createState({ heroId, level });
  }

  /** Not immediately: changing a hero is expensive, and players often learn several skills at once. */
  sync(build: WorldBuild): void {
    this.wantedBuild = build;
  }

  /** Applies a new build or another hero. Position and state stay the same. */
  private take(build: WorldBuild): void {
    const former = this.state;
    const isSameHero = former.player.heroId === build.heroId;
    const { hp, mp, maxHp, pkMode, x, z, flying, lastCombatAtSec } = former.player;
    const { fightHealth } = this;
    this.state = this.createState({ ...(isSameHero && former.syncActiveHeroToRoster()), ...build });
    this.state.simTimeSec = former.simTimeSec;
    this.state.struckByPlayerAtSec = former.struckByPlayerAtSec;
    const { player } = this.state;
    Object.assign(player, { pkMode, flying, lastCombatAtSec });
    placePlayer(player, { x, z });
    if (!player.alive) return;
    if (isSameHero) {
      player.hp = Math.min(player.maxHp, hp + Math.max(0, player.maxHp - maxHp));
      player.mp = Math.min(player.maxMp, mp);
    }
    if (fightHealth !== undefined) player.hp = fightHealth * player.maxHp;
  }

  /**
   * Not while the region is still loading on the player's device. Whoever acts has arrived, and nobody can hide by
   * loading forever.
   */
  get hasArrived(): boolean {
    return this.moves > 0 || this.lastDeedSec > 0 || this.state.simTimeSec > LONGEST_LOADING_SEC;
  }

  get fightHealth(): number | undefined {
    return fightHealthOf(this.state);
  }

  /** Counts what a hit took from the hero, and returns what the device must know of it. */
  noteWound(lost: number) {
    this.wounds += lost;
    // Nothing hurts a hero in stasis, so this one has just begun.
    return { isRevived: this.state.player.stasisTimer > 0, shields: this.shields(), wounds: this.wounds };
  }

  /** Called if the player has left during a fight and returns. */
  resumeFight(health: number): void {
    const { state } = this;
    state.player.hp = health * state.player.maxHp;
    state.struckByPlayerAtSec = state.simTimeSec;
  }

  /** Revives a hero who fell to another player. The fight is over, so the device decides about its health again. */
  riseAt({ x, z }: ScenePoint): void {
    const { state } = this;
    this.woundsAtFall = this.wounds;
    state.recordPvpDeath();
    state.teleportTo(this.area.regionId, x, z);
  }

  /**
   * Whether the line holds up what the device reports. Its player sees the beasts stand still, so they do, until the
   * device gives up the connection. Other players can still attack him.
   */
  get isCutOff(): boolean {
    const silentSec = this.state.simTimeSec - this.reportedSec;
    return silentSec > CUT_OFF_AFTER_SEC && silentSec < WORLD_SILENCE_SEC;
  }

  /** Only a hidden page pings without reports, and hiding it is no way out of a fight. */
  notePing(): void {
    if (this.isCutOff) this.reportedSec = -Infinity;
  }

  move({ x, y, z, facing, flying, action, skinId, ...vitals }: WorldRequests['move']): void {
    this.reportedSec = this.state.simTimeSec;
    // The device has not heard of the fall yet, and would take the revived hero back to its killer.
    if (vitals.wounds !== undefined && vitals.wounds < this.woundsAtFall) return;
    const { player, flightLockSec, simTimeSec } = this.state;
    if (x !== this.lastPlace.x || z !== this.lastPlace.z) this.lastDeedSec = simTimeSec;
    this.lastPlace = { x, z };
    this.action = action;
    this.skinId = skinId;
    this.height = y;
    this.followHealth(vitals);
    if (!player.alive) return;
    Object.assign(player, { facing, flying: flying && flightLockSec === 0 });
    placePlayer(player, { x, z });
  }

  private followHealth({ hp, mp = 0, wounds = 0 }: WorldVitals): void {
    const { player } = this.state;
    // What is said during a stasis may be older than the hit that it has undone.
    if (hp === undefined || player.stasisTimer > 0) return;
    const left = Math.min(player.maxHp, hp - Math.max(0, this.wounds - wounds));
    if (player.alive) {
      player.hp = this.fightHealth === undefined ? left : Math.min(player.hp, Math.max(1, left));
      player.mp = Math.max(player.mp, Math.min(player.maxMp, mp));
      if (player.hp <= 0) markPlayerDead(player, UNTIL_DEVICE_REVIVES);
    } else if (player.respawnTimer === UNTIL_DEVICE_REVIVES && hp > 0) {
      player.alive = true;
      player.hp = left;
    }
  }

  /**
   * Called while the player fights in a co-op realm: nothing hurts the hero who only waits here. It is no way out of a
   * fight with another player.
   */
  shelter(): void {
    const { player, simTimeSec } = this.state;
    const isWaiting = simTimeSec - this.lastDeedSec > WAITS_AFTER_SEC;
    if (!isWaiting || this.fightHealth !== undefined) return;
    this.shelterEndSec = simTimeSec + SHELTER_SEC;
    player.invulnTimer = Math.max(player.invulnTimer, SHELTER_SEC);
  }

  get isSheltered(): boolean {
    return this.state.simTimeSec < this.shelterEndSec;
  }

  /**
   * Orders against an opponent in a duel, or a unit that only exists on the player's device, are ignored.
   */
  order(order: Order, givenSec?: number): void {
    const { mobs, visitors } = this.area;
    const { targetId } = order;
    const rival = visitors.get(targetId ?? '');
    const isFoe = rival ? isRival(this, rival) : mobs.some(({ id }) => id === targetId);
    if (targetId && !isFoe) return;
    const { simTimeSec } = this.state;
    this.lastDeedSec = simTimeSec;
    const atSec = givenSec === undefined ? simTimeSec : this.rhythm.next(givenSec, simTimeSec);
    // A long stall delivers many blows, and what was ordered after them counts more.
    if (this.orders.length >= MOST_WAITING_ORDERS) this.orders.shift();
    this.orders.push({ order, atSec });
  }

  /**
   * Returns whether an order was carried out. A dead hero's answer would kill the one who has just revived on the
   * device.
   */
  step(dt: number): boolean {
    const order = this.nextOrder();
    this.state.step({ moveX: STICK_AT_REST.x, moveZ: STICK_AT_REST.z, ...order }, dt);
    // After the order, which may use up an item that the new build no longer has.
    this.sinceBuildSec += dt;
    if (this.wantedBuild && this.sinceBuildSec > LEAST_BUILD_GAP_SEC) {
      this.take(this.wantedBuild);
      this.wantedBuild = undefined;
      this.sinceBuildSec = 0;
    }
    return order !== undefined && this.state.player.alive;
  }

  /**
   * What was valid on the player's device waits for a cooldown that has begun late here, because a stall held up the
   * order before it. Others can be executed meanwhile.
   */
  private nextOrder(): Order | undefined {
    const { simTimeSec, player } = this.state;
    const { cooldowns, spellCooldowns, dodgeCooldown } = player;
    const index = this.orders.findIndex(({ order: { castSkill, castSpellSlot, dodge }, atSec }) => {
      const skillSec = castSkill ? cooldowns[castSkill] : 0;
      const spellSec = castSpellSlot != null ? spellCooldowns[castSpellSlot]! : 0;
      const waitsSec = skillSec + spellSec + (dodge ? dodgeCooldown : 0);
      return simTimeSec >= atSec + (waitsSec > 0 ? LATEST_CAST_SEC : 0);
    });
    return index < 0 ? undefined : this.orders.splice(index, 1)[0]!.order;
  }

  private createState({
    bonuses,
    gains,
    sinValue,
    ...character
  }: Partial<WorldBuild> & Pick<WorldBuild, 'heroId'>): WorldPlayerState {
    const { identity, area } = this;
    const { heroId } = character;
    const save = { heroId, sinValue, roster: { [heroId]: { ...character, region: area.regionId } } };
    const state = new WorldPlayerState({
      playerName: identity.name,
      save,
      gains: new Map(gains && [[heroId, gains]]),
      now: identity.now,
    });
    if (bonuses) state.adoptBonuses(bonuses);
    const { mobs, aoi, bossDamage, casts } = area;
    state.player.id = identity.roleId;
    // All players share the region's mobs, so every state uses the same records. Plants are managed by the
    // area.
    Object.assign(state, { mobs, aoi, bossDamage, gatherNodes: [], isReferee: true });
    state.setOnline(true);
    state.telegraphs = casts.liveWarnings();
    return state;
  }

  // ---------------------------------------------------------------- as the others are told

  toRecord(): WorldPlayerRecord {
    const { player } = this.state;
    const { heroId, level, hp, maxHp, items, bountyGold, killStreak, pkMode, sinValue, x, z } = player;
    return {
      id: this.roleId,
      name: this.identity.name,
      skinId: this.skinId,
      sectId: this.sectId,
      items: items.filter((id) => id !== null),
      y: this.height || player.y,
      facing: player.facing,
      flying: player.flying,
      action: this.action,
      regionId: this.area.regionId,
      channelId: this.area.channelId,
      heroId,
      level,
      hp,
      maxHp,
      bountyGold,
      killStreak,
      pkMode,
      sinValue,
      x,
      z,
    };
  }

  /** The state of the player's own hero after an order. */
  toEffect(): WorldCombatEffect {
    const { player, combat } = this.state;
    const { heroId, spells, items, hp, mp, spellCooldowns, smiteCharges, smiteChargeTimer } = player;
    return {
      heroId,
      spells,
      items,
      hp,
      mp,
      spellCooldowns,
      smiteCharges,
      smiteChargeTimer,
      regionId: this.area.regionId,
      channelId: this.area.channelId,
      itemSlotCooldowns: combat?.state().itemSlotCooldowns ?? [],
      stasisSec: player.stasisTimer,
      shields: this.shields(),
      wounds: this.wounds,
      struckSec:
        this.fightHealth === undefined ? undefined : this.state.simTimeSec - this.state.struckByPlayerAtSec,
    };
  }

  shields(): WorldShield[] {
    const { hero, world } = this.state.combat ?? {};
    return (hero?.shields ?? []).map(({ amount, key, expireAt }) => ({
      amount,
      key,
      // Undefined for shields that do not end.
      remainingSec: Number.isFinite(expireAt) ? expireAt - world!.timeSec : undefined,
    }));
  }
}
