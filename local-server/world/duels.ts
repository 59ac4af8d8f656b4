import { randomUUID } from 'node:crypto';
import type { WorldDuel, WorldPush, WorldRequests } from '#adventure/visit/world-messages';
import { isUntouchable } from '#adventure/world/state/fight/player-damage';
import { playerStunSec } from '#adventure/world/state/fight/player-fights';
import { Allowance } from '../frame/allowance';
import type { AreaPost } from './area';
import type { Visitor } from './visitor';

interface Duel extends WorldDuel {
  sides: readonly [challenger: Visitor, target: Visitor];
  /** By role. */
  readonly limits: Map<string, { strikes: Allowance; stunSec: Allowance }>;
  hpByPlayer: Record<string, number>;
}

const DUEL = { maxHp: 1000, radius: 22, hardestStrike: 260, invitationMs: 30_000, absenceMs: 30_000 };

/**
 * Duels between two players in the same area. Each player's device reports its own hits, which the server
 * limits.
 */
export class Duels {
  private readonly duels = new Map<string, Duel>();

  constructor(private readonly post: Pick<AreaPost, 'report'>) {}

  /** Replaces the player's earlier challenge. An unwanted one looks as if nobody took it up. */
  challenge(challenger: Visitor, { targetId, isUnwanted }: { targetId: string; isUnwanted: boolean }): void {
    const target = challenger.area.visitors.get(targetId);
    if (!target || target === challenger || this.isFighting(challenger)) return;
    // He may just have been challenged by that very player.
    if ([...this.duels.values()].some(({ sides }) => sides.includes(challenger) && sides.includes(target)))
      return;
    this.withdraw(challenger);
    const [a, b] = [challenger.state.player, target.state.player];
    const duel: Duel = {
      duelId: randomUUID(),
      status: 'pending',
      challengerId: challenger.roleId,
      challengerName: challenger.identity.name,
      targetId,
      targetName: target.identity.name,
      centerX: (a.x + b.x) / 2,
      centerZ: (a.z + b.z) / 2,
      radius: DUEL.radius,
      maxHp: DUEL.maxHp,
      hpByPlayer: { [challenger.roleId]: DUEL.maxHp, [targetId]: DUEL.maxHp },
      sides: [challenger, target],
      limits: new Map([challenger, target].map(({ roleId }) => [roleId, createLimits()])),
    };
    if (isUnwanted || this.isFighting(target)) {
      challenger.identity.send({ t: 'world_duel_ended', duel: { ...describe(duel), status: 'ended' } });
      return;
    }
    this.duels.set(duel.duelId, duel);
    challenger.identity.send({ t: 'world_duel_ack', duel: describe(duel) });
    target.identity.send({ t: 'world_duel_invite', duel: describe(duel) });
    setTimeout(() => duel.status === 'pending' && this.end(duel), DUEL.invitationMs).unref();
  }

  /** Each player can only have one open challenge, but be challenged by several others. */
  private withdraw(challenger: Visitor): void {
    for (const duel of this.duels.values())
      if (duel.status === 'pending' && duel.sides[0] === challenger) this.end(duel, undefined, true);
  }

  /** The challenger can only withdraw. */
  respond(visitor: Visitor, { duelId, accept }: { duelId: string; accept: boolean }): void {
    const duel = this.duels.get(duelId);
    if (duel?.status !== 'pending' || !duel.sides.includes(visitor)) return;
    if (accept && visitor === duel.sides[0]) return;
    if (!accept || duel.sides.some((side) => this.isFighting(side))) {
      this.end(duel, undefined, visitor === duel.sides[0]);
      return;
    }
    duel.status = 'active';
    for (const side of duel.sides) this.withdraw(side);
    confront(duel);
  }

  strike(striker: Visitor, { duelId, damage, stunSec = 0 }: WorldRequests['duel_strike']): void {
    const duel = this.duels.get(duelId);
    const limits = duel?.limits.get(striker.roleId);
    const now = striker.identity.steady();
    if (duel?.status !== 'active' || !limits?.strikes.spend(now)) return;
    const rival = duel.sides.find((side) => side !== striker)!;
    // A beast may have killed the hero, even before the challenge was taken up.
    if (!rival.state.player.alive || !isPresent(rival) || !rival.hasArrived) return;
    // Whoever has gone to a co-op realm is only sheltered from beasts.
    if (isUntouchable(rival.state.player) && !rival.isSheltered) return;
    const left = duel.hpByPlayer[rival.roleId]! - Math.min(damage, DUEL.hardestStrike);
    duel.hpByPlayer[rival.roleId] = Math.max(0, left);
    if (left <= 0) {
      this.end(duel, striker);
      return;
    }
    const heldSec = stunSec > 0 ? playerStunSec(stunSec) : 0;
    const update = describe(duel);
    striker.identity.send({ t: 'world_duel_update', duel: update });
    const stunned = { ...update, stunSec: limits.stunSec.spend(now, heldSec) ? heldSec : 0 };
    rival.identity.send({ t: 'world_duel_update', duel: stunned });
  }

  /**
   * Players who travel on lose the duel. After losing the connection, they have some time to return, and whoever stays
   * away only loses if he was behind.
   */
  leave(visitor: Visitor, { mayReturn }: { mayReturn: boolean }): void {
    for (const duel of this.duels.values()) {
      if (!duel.sides.includes(visitor)) continue;
      const { hpByPlayer } = duel;
      // The rival may also have been away and returned since.
      const findRival = () => duel.sides.find((side) => side !== visitor)!;
      const endUnlessBack = () => {
        if (!this.duels.has(duel.duelId) || !duel.sides.includes(visitor)) return;
        const rival = findRival();
        const isBehind = hpByPlayer[visitor.roleId]! < hpByPlayer[rival.roleId]!;
        this.end(duel, isBehind ? rival : undefined);
      };
      if (duel.status === 'pending') this.end(duel, undefined, visitor === duel.sides[0]);
      else if (mayReturn) setTimeout(endUnlessBack, DUEL.absenceMs).unref();
      else this.end(duel, findRival());
    }
  }

  /** Called for players who arrive, in case they return to a duel. */
  resume(visitor: Visitor): void {
    const { roleId, area } = visitor;
    const duel = [...this.duels.values()].find(({ sides }) => sides.some((side) => side.roleId === roleId));
    if (duel?.status !== 'active') return;
    const [challenger, target] = duel.sides;
    duel.sides = challenger.roleId === roleId ? [visitor, target] : [challenger, visitor];
    const rival = duel.sides.find((side) => side !== visitor)!;
    if (rival.area === area) confront(duel);
    else this.end(duel, rival);
  }

  /**
   * Duels without a winner do not count. Nobody wins who isn't there. Whoever has withdrawn his challenge isn't told: he
   * would read that it wasn't taken up.
   */
  private end(duel: Duel, survivor?: Visitor, isWithdrawn = false): void {
    const winner = survivor && isPresent(survivor) ? survivor : undefined;
    this.duels.delete(duel.duelId);
    if (duel.status === 'active') for (const side of duel.sides) side.duelist = undefined;
    Object.assign(duel, { status: 'ended', winnerId: winner?.roleId });
    const push: WorldPush = { t: 'world_duel_ended', duel: describe(duel) };
    for (const side of duel.sides) {
      const { identity } = side;
      if (isWithdrawn && side === duel.sides[0]) continue;
      if (winner) this.post.report(identity.accountId, push);
      else identity.send(push);
    }
  }

  private isFighting(visitor: Visitor): boolean {
    return [...this.duels.values()].some(
      ({ status, sides }) => status === 'active' && sides.includes(visitor),
    );
  }
}

function isPresent(side: Visitor): boolean {
  return side.area.visitors.get(side.roleId) === side;
}

function confront(duel: Duel): void {
  const [challenger, target] = duel.sides;
  challenger.duelist = target;
  target.duelist = challenger;
  for (const { identity } of duel.sides) identity.send({ t: 'world_duel_started', duel: describe(duel) });
}

/** No hero holds another for nearly half of the time. */
function createLimits() {
  return { strikes: new Allowance(3, 8), stunSec: new Allowance(4, 0.5) };
}

function describe({ sides, limits, ...duel }: Duel): WorldDuel {
  return duel;
}
