/*
 * Runs co-op realms from an open room through a fight that the server steps to a receipt that
 * shares out the reward. Requests find an instance through the account's current membership, and
 * create and join first pass recruit, which leaves any earlier realm and tests the stored hero.
 * From the start of the fight the member list is frozen, because step, settle and describe match
 * members and fighters by index. Polls through stateOf keep a member present and clear out
 * abandoned instances, while step hands absent members' heroes to the server. Once settle has set
 * the receipt, an instance is no longer stepped.
 */
import { randomUUID } from 'node:crypto';
import { migrateStoredCharacter } from '#adventure/world/characters/character-repair';
import { bringIntoScene } from '#adventure/world/characters/character-sandbox';
import { unspentSkillPoints } from '#adventure/world/characters/skill-points';
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { getItemSlotCooldown } from '#core/content/items/slot-cooldown';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { TRINKET_SLOT } from '#core/model/unit-command';
import type {
  CoopRealmInstance,
  CoopRealmMember,
  CoopRealmReceipt,
  CoopRealmState,
  CoopRequests,
  RealmType,
} from '#shared/account-api/world-coop';
import { readRoster } from '../../adventure/rosters';
import type { Adventurer } from '../../adventure/stage-profiles';
import {
  forgoRealmShare,
  keepRealmShares,
  payRealmShares,
  wasRewardClaimed,
} from '../../adventure/world-rewards';
import { Allowance } from '../../frame/allowance';
import { noteFault } from '../../frame/fault-log';
import type { Server } from '../../frame/server';
import { Settling } from '../../frame/settling';
import { neighboursOf } from '../../lobby/neighbours';
import { roleNamed } from '../../roles/roles';
import { areasOf } from '../areas';
import { SteadySteps } from '../steady-steps';
import { type Fighter, RealmFight } from './realm-fight';

interface Member {
  readonly accountId: string;
  readonly playerId: string;
  readonly name: string;
  readonly character: WorldCharacter;
  readonly actions: Allowance;
  /**
   * Steady-clock milliseconds of the last poll or accepted order. Both absence limits are measured
   * from here.
   */
  seenAt: number;
  /** For how much of the fight the server has controlled the hero. */
  awaySec: number;
  /**
   * Highest order number accepted so far. It starts at 0, so a first order needs a higher number.
   */
  lastAckSeq: number;
  /**
   * Only set once a fight exists. Before that, whoever leaves is removed from the list instead.
   */
  hasLeft: boolean;
}

interface Instance {
  readonly instanceId: string;
  readonly realmType: RealmType;
  /**
   * The first member is the leader, so if he leaves an open room, the next in line takes over.
   */
  members: Member[];
  /**
   * Missing while the room is open. Once set, nobody can join and members keep their index.
   */
  fight?: RealmFight;
  /**
   * Stays true once the server has run any hero, even if that player comes back.
   */
  isAssisted: boolean;
  readonly settling: Settling;
  receipt?: CoopRealmReceipt;
}

/**
 * An error code, or undefined if the request succeeded or there was nothing left to do.
 */
type Refusal = string | undefined;

/**
 * Joining checks the upper limit, starting the lower one.
 */
const PARTY = { least: 2, most: 4 };
/** Clients with an open panel send several requests per second. */
const ABSENT_AFTER_MS = 6000;
const FORGOTTEN_AFTER_MS = 60_000;
/**
 * Players who won with the panel closed, or reloaded the page, can still claim the reward during this time.
 */
const REWARD_WAITS_MS = 60 * 60_000;
/**
 * With three stars, the amount per hero is 120 + 3 × 60 = 300. Of this, 70% is the same for all
 * who are eligible, and the rest depends on contribution.
 */
const REWARD = { base: 120, perStar: 60, equalPart: 0.7 };
const SWIFT_SEC = 90;
/**
 * Stands in for a member's cooldowns until there is a fight to read them from.
 */
const NO_COOLDOWNS = Array.from({ length: TRINKET_SLOT }, () => 0);

/**
 * Cooperative realms, from the open room to the reward. They are only kept in memory, but their rewards are
 * stored.
 */
export class Realms {
  private readonly instances = new Map<string, Instance>();
  private readonly steps: SteadySteps;

  constructor(private readonly server: Server) {
    this.steps = new SteadySteps(server, (dt) => this.step(dt));
  }

  /**
   * Besides answering the poll, this marks the player as present, which keeps his hero under his
   * own control during a fight.
   */
  stateOf(player: Adventurer): CoopRealmState {
    const { accountId } = player;
    const now = this.server.clock.steady();
    // Runs before the player's own time is refreshed, so whoever polls again after more than a
    // minute has already lost his seat in an open room.
    this.forgetAbandoned(now);
    const own = this.findOwn(accountId);
    const member = own?.members.find((one) => one.accountId === accountId);
    if (member) member.seenAt = now;
    const playerId = member?.playerId ?? roleNamed(player, '').roleId;
    const receiptId = own?.receipt?.receiptId;
    const heroId = member?.character.heroId ?? '';
    return {
      playerId,
      rooms: [...this.instances.values()]
        .filter(({ fight, members }) => !fight && members.length < PARTY.most)
        .filter((instance) => !this.isShunned(instance, playerId))
        .map(({ instanceId, realmType, members }) => ({
          instanceId,
          realmType,
          count: members.length,
          leaderName: members[0]!.name,
        })),
      instance: own && this.describe(own, now),
      claimed: receiptId !== undefined && wasRewardClaimed(player, { kind: 'coop', id: receiptId, heroId }),
    };
  }

  create(player: Adventurer, { realmType, heroId, name }: CoopRequests['create']): Refusal {
    const member = this.recruit(player, { heroId, name });
    if (typeof member === 'string') return member;
    const instanceId = randomUUID();
    const settling = new Settling();
    this.instances.set(instanceId, { instanceId, realmType, members: [member], isAssisted: false, settling });
    return undefined;
  }

  /**
   * Blocked players get the same answer as for a missing room, so the refusal doesn't reveal the
   * block.
   */
  join(player: Adventurer, { instanceId, heroId, name }: CoopRequests['join']): Refusal {
    const instance = this.instances.get(instanceId);
    if (!instance || this.isShunned(instance, roleNamed(player, name).roleId))
      return 'COOP_INSTANCE_NOT_FOUND';
    if (instance.fight) return 'COOP_ALREADY_STARTED';
    // Must come before the check for a full room and before recruit. A repeated request would
    // otherwise be refused, or make the player leave the room he is in.
    if (instance.members.some(({ accountId }) => accountId === player.accountId)) return undefined;
    if (instance.members.length >= PARTY.most) return 'COOP_INSTANCE_FULL';
    const member = this.recruit(player, { heroId, name });
    if (typeof member === 'string') return member;
    instance.members.push(member);
    return undefined;
  }

  leave(player: Adventurer): Refusal {
    const { accountId } = player;
    const instance = this.findOwn(accountId);
    const member = instance?.members.find((one) => one.accountId === accountId);
    if (!instance || !member) return undefined;
    // After the end, leaving gives up the share. This has to happen while the instance still holds
    // the receipt.
    if (instance.receipt) forgoRealmShare(player, instance.receipt.receiptId);
    // During a fight the seat stays in the list, since removing it would shift the others against
    // their fighters.
    if (instance.fight) member.hasLeft = true;
    else instance.members = instance.members.filter((one) => one !== member);
    // Also true for an empty list, so an open room disappears with its last member.
    if (instance.members.every(({ hasLeft }) => hasLeft)) this.instances.delete(instance.instanceId);
    return undefined;
  }

  start({ accountId }: Adventurer, { instanceId }: CoopRequests['start']): Refusal {
    const instance = this.findOwn(accountId);
    if (instance?.instanceId !== instanceId) return 'COOP_INSTANCE_NOT_FOUND';
    const { members, realmType, fight } = instance;
    const now = this.server.clock.steady();
    // A repeated start is accepted quietly and doesn't replace the running fight.
    if (fight) return undefined;
    if (members[0]!.accountId !== accountId) return 'COOP_LEADER_ONLY';
    if (members.length < PARTY.least) return 'COOP_REQUIRES_2_TO_4_PLAYERS';
    // The leader is exempt, as his own request shows that he is there.
    if (members.some((member) => member.accountId !== accountId && isAbsent(member, now)))
      return 'COOP_MEMBER_OFFLINE';
    instance.fight = new RealmFight(realmType, members);
    this.steps.start();
    return undefined;
  }

  act({ accountId }: Adventurer, { instanceId, clientSeq, ...action }: CoopRequests['action']): Refusal {
    const instance = this.findOwn(accountId);
    const member = instance?.members.find((one) => one.accountId === accountId);
    // Without a fight there is no fighter, so orders sent from an open room are refused below.
    const fighter = instance?.fight?.fighters.find(({ playerId }) => playerId === member?.playerId);
    if (!instance || !member || !fighter || instance.instanceId !== instanceId)
      return 'COOP_INSTANCE_NOT_FOUND';
    // On a slow connection, players learn of the end later, and their reward is still waiting.
    if (instance.receipt) return undefined;
    const now = this.server.clock.steady();
    // An order whose reply was lost is sent again, but must not be executed twice.
    if (clientSeq <= member.lastAckSeq) return undefined;
    // Checked before the number is stored, so an order refused here can be sent again under the
    // same number.
    if (!member.actions.spend(now)) return 'COOP_RATE_LIMIT';
    member.seenAt = now;
    // Stored before the order is carried out, so even an order that the fight refuses uses up its
    // number.
    member.lastAckSeq = clientSeq;
    return instance.fight!.act(fighter, action);
  }

  /** Returns the player with the saved hero, or the reason why the player cannot join. */
  private recruit(player: Adventurer, { heroId, name }: { heroId: string; name: string }): Member | string {
    // Keeps each account in one realm at a time. The earlier seat is given up even if the hero is
    // then refused.
    this.leave(player);
    const stored = readRoster(player).roster[heroId];
    if (!stored || !HERO_DATA_TABLE.has(heroId)) return 'COOP_INVALID_HERO';
    const { clock } = this.server;
    const { character } = migrateStoredCharacter(stored, heroId, clock.now());
    try {
      // A trial run whose result is dropped. It finds builds that cannot be brought into a scene
      // now, before the fight needs them.
      bringIntoScene(character, { arena: { id: 'coop_check', halfExtentM: 8 } }, { x: 0, z: 0 });
    } catch (error) {
      // Only a RangeError counts as a bad build. Anything else is passed on to the caller.
      if (error instanceof RangeError) return 'COOP_INVALID_BUILD';
      throw error;
    }
    const role = roleNamed(player, name);
    return {
      character,
      lastAckSeq: 0,
      hasLeft: false,
      seenAt: clock.steady(),
      awaySec: 0,
      accountId: player.accountId,
      playerId: role.roleId,
      name: role.name,
      actions: new Allowance(12, 8),
    };
  }

  /** Whether the player and the party's leader have blocked each other. */
  private isShunned({ members }: Instance, playerId: string): boolean {
    // Blocks between ordinary members don't matter. The list is never empty here, because rooms
    // without members are deleted at once.
    return neighboursOf(this.server).isBlocked(playerId, members[0]!.playerId);
  }

  /**
   * Skips realms the player has left, so he can join another while the old fight goes on without
   * him.
   */
  private findOwn(accountId: string): Instance | undefined {
    return [...this.instances.values()].find(({ members }) =>
      members.some((member) => member.accountId === accountId && !member.hasLeft),
    );
  }

  /**
   * Returns whether any fight was still without a receipt, which includes fights that are over but
   * not yet settled.
   */
  private step(dt: number): boolean {
    const now = this.server.clock.steady();
    const { visitors } = areasOf(this.server);
    let isFighting = false;
    for (const instance of this.instances.values()) {
      const { fight, members, receipt } = instance;
      if (!fight || receipt) continue;
      isFighting = true;
      for (const [index, fighter] of fight.fighters.entries()) {
        const member = members[index]!;
        // Set anew on every step, so a returning player regains control with the next one.
        fighter.isRunByServer = isAbsent(member, now);
        instance.isAssisted ||= fighter.isRunByServer;
        // Time spent waiting for the settlement doesn't count as absence.
        if (fighter.isRunByServer && !fight.outcome) member.awaySec += dt;
        // Players who control their own hero in the realm have their hero in the open world
        // sheltered meanwhile.
        if (!fighter.isRunByServer)
          visitors.find(({ identity }) => identity.accountId === member.accountId)?.shelter();
      }
      try {
        if (!fight.outcome) fight.step(dt);
        // Checked right after the step, so a fight can be settled in the step that decides it.
        // After that, waitUntil holds back further attempts.
        if (fight.outcome && now >= instance.settling.waitUntil) this.settle(instance, fight, now);
      } catch (error) {
        noteFault('realm', error);
        // A fault only ends this instance, and the loop goes on with the others.
        this.instances.delete(instance.instanceId);
      }
    }
    return isFighting;
  }

  private settle(instance: Instance, fight: RealmFight, now: number): void {
    const { elapsedSec, fighters } = fight;
    const { isAssisted: assistedRun, members } = instance;
    const victory = fight.outcome === 'won';
    const allLive = fight.living.length === fighters.length;
    // A victory gives one star, plus one if all heroes live and one for at most 90 seconds.
    // Winning in 80 seconds with one hero dead gives 1 + 0 + 1 = 2.
    const stars = victory ? 1 + Number(allLive) + Number(elapsedSec <= SWIFT_SEC) : 0;
    // The 1 avoids dividing by zero if nobody contributed. Everyone's share is then 0, which
    // leaves the equal part.
    const total = fighters.reduce((sum, { contribution }) => sum + contribution, 0) || 1;
    const stonesFor = ({ contribution }: Fighter) => {
      // An average contribution gives 1. With 300 and 100 from two fighters, the shares are 1.5
      // and 0.5, so at three stars they get 300 × 1.15 = 345 and 300 × 0.85 = 255.
      const share = (contribution / total) * fighters.length;
      return Math.round(
        (REWARD.base + REWARD.perStar * stars) * (REWARD.equalPart + (1 - REWARD.equalPart) * share),
      );
    };
    const receipt: CoopRealmReceipt = {
      receiptId: randomUUID(),
      victory,
      stars,
      elapsedSec,
      assistedRun,
      members: fighters.map((fighter, index) => {
        const { awaySec, hasLeft } = members[index]!;
        // Being away for exactly half of the fight is still allowed: 50 of 100 seconds passes, 51
        // doesn't.
        const rewardEligible = victory && !hasLeft && awaySec <= elapsedSec / 2;
        return {
          playerId: fighter.playerId,
          contributionScore: Math.round(fighter.contribution),
          rewardSpiritStones: rewardEligible ? stonesFor(fighter) : 0,
          rewardEligible,
        };
      }),
    };
    const shares = receipt.members.flatMap(({ rewardSpiritStones: stones, rewardEligible }, index) => {
      const { accountId, character } = members[index]!;
      return rewardEligible ? [{ accountId, heroId: character.heroId, stones }] : [];
    });
    // The callback returns the receipt only after the shares have been kept, so players don't see
    // a reward that wasn't stored.
    instance.receipt = instance.settling.attempt('realm', now, () => {
      keepRealmShares(this.server, receipt.receiptId, shares);
      return receipt;
    });
  }

  private forgetAbandoned(now: number): void {
    for (const instance of this.instances.values()) {
      const { instanceId, fight, receipt } = instance;
      // An undecided or lost fight is dropped as soon as an open room would be.
      const patienceMs = fight?.outcome === 'won' ? REWARD_WAITS_MS : FORGOTTEN_AFTER_MS;
      const isForgotten = (member: Member) => member.hasLeft || now - member.seenAt > patienceMs;
      // Only open rooms lose single members. A fight keeps all seats until every member is gone.
      if (!fight) instance.members = instance.members.filter((member) => !isForgotten(member));
      if (!instance.members.every(isForgotten)) continue;
      this.instances.delete(instanceId);
      // Nobody is left to claim in person, so the kept shares are paid out now.
      if (receipt) payRealmShares(this.server, receipt.receiptId);
    }
  }

  /**
   * The objectives of the fight overwrite the zeros listed before them, which therefore only show
   * in an open room.
   */
  private describe(instance: Instance, now: number): CoopRealmInstance {
    const { instanceId, realmType, members, fight, receipt, isAssisted: assistedRun } = instance;
    return {
      instanceId,
      realmType,
      receipt,
      assistedRun,
      status: receipt ? 'over' : fight ? 'active' : 'lobby',
      leaderId: members[0]!.playerId,
      members: members.map((member, index) => {
        // After the end, only devices with an open panel still ask, so nobody can be called offline.
        const connected = receipt !== undefined || !isAbsent(member, now);
        return describeMember(member, fight?.fighters[index], connected);
      }),
      elapsedSec: fight?.elapsedSec ?? 0,
      cauldronHp: 0,
      cauldronMaxHp: 0,
      mediumCarrierId: null,
      arraySealHp: 0,
      shackledPlayerId: null,
      shackleRemainSec: 0,
      bossChanneling: false,
      ...fight?.objectives,
      northGateThreat: fight?.hpOf('north') ?? 0,
      southGateThreat: fight?.hpOf('south') ?? 0,
      shackleHp: fight?.hpOf('shackle') ?? 0,
      bossHp: fight?.hpOf('boss') ?? 0,
    };
  }
}

function isAbsent({ hasLeft, seenAt }: Member, now: number): boolean {
  return hasLeft || now - seenAt > ABSENT_AFTER_MS;
}

/**
 * Without a fight, health and position are 0 and the hero counts as alive. Cooldowns come in a
 * fixed order: skills, two spells, then item slots, with 0 for an empty slot.
 */
function describeMember(member: Member, fighter: Fighter | undefined, connected: boolean): CoopRealmMember {
  const { playerId, name, character, lastAckSeq } = member;
  const { heroId, level, items, skillRanks, spells } = character;
  const state = fighter?.sandbox.state();
  const hero = fighter?.sandbox.hero;
  return {
    playerId,
    name,
    heroId,
    level,
    items,
    skillRanks,
    spells,
    lastAckSeq,
    hp: 0,
    maxHp: 0,
    mp: 0,
    maxMp: 0,
    x: 0,
    z: 0,
    alive: true,
    skillPoints: unspentSkillPoints(character),
    ...(state && {
      hp: state.hp,
      maxHp: state.maxHp,
      mp: state.mp,
      maxMp: state.maxMp,
      alive: state.alive,
      x: state.x,
      z: state.z,
    }),
    connected,
    aiTakeover: fighter?.isRunByServer ?? false,
    cooldowns:
      state && hero
        ? [
            ...SKILL_KEYS.map((key) => state.cooldowns[key]),
            ...[0, 1].map((index) => state.spellCooldowns[index] ?? 0),
            ...items.map((_, slot) => (hero.inventory[slot] ? getItemSlotCooldown(hero, slot) : 0)),
          ]
        : NO_COOLDOWNS,
  };
}

function createRealms(server: Server): Realms {
  return new Realms(server);
}

export function realmsOf(server: Server): Realms {
  return server.state(createRealms);
}
