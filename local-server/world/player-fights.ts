import { groundDistance } from '#adventure/common/ground-geometry';
import { worldRegions } from '#adventure/world/catalog/regions';
import { isUntouchable, noteHit } from '#adventure/world/state/fight/player-damage';
import { mayAttack, playerStunSec, shadowOfPlayer } from '#adventure/world/state/fight/player-fights';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { Area } from './area';
import type { Visitor } from './visitor';

const REACH = 40;
/** The same stun may seem to end this much later in another step. */
const STUN_SLACK_SEC = 0.1;

/**
 * Fights between players, where the region and the attacker's mode allow them. During the attacker's step,
 * opponents are represented as mobs, so that all skills affect them by the normal rules.
 */
export class PlayerFights {
  constructor(private readonly area: Area) {}

  around<Result>(attacker: Visitor, step: () => Result): Result {
    const { area } = this;
    const rivals = [...area.visitors.values()].filter((other) => isRival(attacker, other));
    if (rivals.length === 0) return step();
    const { state } = attacker;
    const shadows = rivals.map(shadowOf);
    state.mobs = [...area.mobs, ...shadows];
    const result = step();
    state.mobs = area.mobs;
    for (const [index, shadow] of shadows.entries()) {
      area.aoi.remove(shadow.id);
      this.strike(attacker, rivals[index]!, shadow);
    }
    return result;
  }

  private strike(attacker: Visitor, victim: Visitor, shadow: WorldMob): void {
    const { state, identity } = victim;
    const { player } = state;
    const before = player.hp;
    const heardBefore = state.combatEvents.length;
    // A stunned shadow is so in every step, but the victim is stunned once, and not after having dodged it.
    const stunEndSec = state.simTimeSec + shadow.stunTimer;
    const isStunned = shadow.stunTimer > 0 && stunEndSec > victim.stunEndSec + STUN_SLACK_SEC;
    if (isStunned) victim.stunEndSec = stunEndSec;
    const cc = isStunned ? 'stun' : 'none';
    if (isUntouchable(player) || (shadow.hp >= before && cc === 'none')) return;
    state.damagePlayer(before - shadow.hp, { type: 'true' });
    noteHit(state, { byPlayer: true });
    if (isStunned && player.alive) state.stunPlayer(playerStunSec(shadow.stunTimer));
    state.combatEvents.length = heardBefore;
    const lost = before - player.hp;
    const damage = Math.round(lost);
    identity.send({
      t: 'world_pvp_hit',
      attackerId: attacker.roleId,
      targetId: victim.roleId,
      damage,
      cc,
      ccDuration: shadow.stunTimer,
      remainingHp: player.hp,
      maxHp: player.maxHp,
      ...victim.noteWound(lost),
    });
    const { x, z } = player;
    const hits = [{ targetId: victim.roleId, damage }];
    const event = { kind: 'hit', sourceId: attacker.roleId, x, z, hits };
    attacker.identity.send({ t: 'world_combat_vfx', event });
    if (!player.alive) this.settleKill(attacker, victim);
  }

  /** The winner gets the bounty, and the loser immediately revives at the spawn point. */
  private settleKill(killer: Visitor, victim: Visitor): void {
    const { area } = this;
    const { bountyGold } = victim.state.player;
    killer.state.recordPvpKill(bountyGold);
    victim.riseAt(worldRegions[area.regionId].spawnPoint);
    const kill = {
      t: 'world_pvp_kill' as const,
      killerId: killer.roleId,
      killerName: killer.identity.name,
      victimId: victim.roleId,
      victimName: victim.identity.name,
      bountyGold,
      killerStreak: killer.state.player.killStreak,
      killerNewBounty: killer.state.player.bountyGold,
    };
    area.announce(kill, [killer.identity.accountId, victim.identity.accountId]);
  }
}

/** Whether the first player can currently attack the second one. Duels have a health of their own. */
export function isRival(attacker: Visitor, other: Visitor): boolean {
  if (other === attacker || other === attacker.duelist) return false;
  const { player: a } = attacker.state;
  const { player: b } = other.state;
  const isAllowed = mayAttack(attacker.area.regionId, a, b);
  return isAllowed && b.alive && !b.flying && other.hasArrived && groundDistance(a, b) <= REACH;
}

function shadowOf({ roleId: id, identity: { name }, state, area }: Visitor): WorldMob {
  const { x, z, hp, maxHp, level, mobaStats } = state.player;
  const shadow = shadowOfPlayer(area.regionId, { id, name, x, z, hp, maxHp, level });
  return Object.assign(shadow, { armor: mobaStats.armor, mr: mobaStats.mr });
}
