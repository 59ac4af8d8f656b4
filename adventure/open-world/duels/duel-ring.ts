import { directionTo, facingTo, groundDistance } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import {
  type ActiveWorldDuel,
  DUEL_ATTACK_SEC,
  type SparringDifficulty,
} from '#adventure/open-world/duels/active-duel';
import { stopActivity } from '#adventure/world/state/activities/activity-end';
import { createMob, placeMob, placePlayer } from '#adventure/world/state/bodies';
import { SLOWED_CHASE } from '#adventure/world/state/fight/local-mobs';
import { playerStunSec } from '#adventure/world/state/fight/player-fights';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WORLD_STEP_SEC, type WorldMob } from '#adventure/world/state/world-records';
import { clamp01 } from '#core/kernel/geometry';

export interface DuelHost {
  world: WorldPlayerState;
  /** The current position of an opponent who is a player. */
  findPeer(peerId: string): { x: number; z: number; facing: number } | undefined;
  /** Reports the player's hit to the server. */
  strike(duelId: string, damage: number, stunSec?: number): void;
  onEnd(hasWon: boolean): void;
}

const TOUGHER_PER_LEVEL = 0.3;
const BLOW = { reach: 2.6, speed: 5.6, share: 0.055 };
const WARNING = { radius: 3.6, cc: 'stun', ccSec: 0.6, color: '#fbbf24' } as const;
const SKILL: Readonly<Record<SparringDifficulty, { warningSec: number; gapSec: number; share: number }>> = {
  normal: { warningSec: 1.25, gapSec: 4.2, share: 0.1 },
  master: { warningSec: 1.05, gapSec: 3.2, share: 0.13 },
  grandmaster: { warningSec: 0.85, gapSec: 2.4, share: 0.16 },
};
/** At this share of health a duel is lost, because nobody dies in it: no hit takes more. */
const YIELDS_AT = SKILL.grandmaster.share;

/** Runs one duel at a time. The opponent is represented by a mob, so that real skills and dodging work. */
export class DuelRing {
  duel: ActiveWorldDuel | null = null;
  /** How long the opponent was still stunned in the last step. */
  private lastStunSec = 0;

  constructor(private readonly host: DuelHost) {}

  begin(duel: ActiveWorldDuel): void {
    this.cancel();
    this.duel = duel;
    const { world } = this.host;
    const { player } = world;
    // An activity may take place outside the ring, and in some, skills have hardly any cooldown.
    stopActivity(world);
    const hp = Math.round(duel.maxHp * (1 + TOUGHER_PER_LEVEL * (player.level - 1)));
    const foe: WorldMob = {
      ...createMob(player.region, {
        id: duel.peerId,
        nameZh: duel.peerName,
        nameEn: duel.peerName,
        modelId: `hero_${duel.peerHeroId}`,
        modelScale: 1.08,
        level: player.level,
        hp,
        ad: 0,
        radius: 0.9,
        attackRange: BLOW.reach,
        moveSpeed: BLOW.speed,
        expReward: 0,
        stoneReward: 0,
        dropMaterial: 'spirit_herb',
        color: '#fde047',
        x: duel.peerX,
        z: duel.peerZ,
      }),
      facing: duel.peerFacing,
      isDuelist: true,
    };
    world.mobs.push(foe);
    world.aoi.upsert(foe);
  }

  /** Called after each step of the world. */
  step(): void {
    const { duel, host } = this;
    if (!duel) return;
    const foe = this.findFoe();
    // The opponent is missing if the player has changed region or hero, which ends the duel.
    if (!foe) {
      this.duel = null;
      return;
    }
    this.keepInside(duel);
    if (duel.isOnline) this.mirrorPeer(duel, foe);
    else this.spar(duel, foe);
    duel.peerX = foe.x;
    duel.peerZ = foe.z;
    duel.peerFacing = foe.facing;
    if (duel.isOnline || (duel.myHp > 0 && duel.peerHp > 0)) return;
    const hasWon = duel.peerHp <= 0;
    this.cancel();
    host.onEnd(hasWon);
  }

  /** Ends the duel without a winner, or with the one chosen by the server. */
  cancel(): void {
    const foe = this.findFoe();
    this.duel = null;
    if (!foe) return;
    const { world } = this.host;
    world.mobs = world.mobs.filter((mob) => mob !== foe);
    world.aoi.remove(foe.id);
  }

  private findFoe(): WorldMob | undefined {
    return this.host.world.mobs.find(({ id, isDuelist }) => isDuelist && id === this.duel?.peerId);
  }

  private keepInside({ centerX, centerZ, radius }: ActiveWorldDuel): void {
    const { player } = this.host.world;
    const centre = { x: centerX, z: centerZ };
    if (groundDistance(centre, player) <= radius) return;
    const { x, z } = directionTo(centre, player);
    placePlayer(player, { x: centerX + x * radius, z: centerZ + z * radius });
  }

  /** The server calculates health; this only measures the damage dealt, and reports each stun once. */
  private mirrorPeer(duel: ActiveWorldDuel, foe: WorldMob): void {
    const { world, findPeer, strike } = this.host;
    const lost = foe.maxHp - foe.hp;
    const stunSec = foe.stunTimer > this.lastStunSec ? foe.stunTimer : undefined;
    this.lastStunSec = foe.stunTimer;
    duel.peerStunSec = stunSec ? playerStunSec(stunSec) : countDown(duel.peerStunSec ?? 0, WORLD_STEP_SEC);
    if (lost > 0 || stunSec) strike(duel.duelId, (duel.maxHp * lost) / foe.maxHp, stunSec);
    foe.hp = foe.maxHp;
    foe.alive = true;
    const peer = findPeer(duel.peerId);
    if (!peer) return;
    foe.facing = peer.facing;
    placeMob(world, foe, peer);
  }

  private spar(duel: ActiveWorldDuel, foe: WorldMob): void {
    const { world } = this.host;
    const { player } = world;
    duel.peerHp = foe.alive ? (duel.maxHp * foe.hp) / foe.maxHp : 0;
    const vigour = player.alive ? player.hp / player.maxHp : 0;
    duel.myHp = duel.maxHp * clamp01((vigour - YIELDS_AT) / (1 - YIELDS_AT));
    if (!foe.alive || foe.stunTimer > 0 || foe.knockupTimer > 0) return;
    foe.facing = facingTo(foe, player);
    const gap = groundDistance(foe, player);
    const isFar = gap > BLOW.reach;
    if (isFar) {
      foe.aggroState = 'chase';
      const { x, z } = directionTo(foe, player);
      const stride = foe.moveSpeed * (foe.slowTimer > 0 ? SLOWED_CHASE : 1) * WORLD_STEP_SEC;
      placeMob(world, foe, { x: foe.x + x * stride, z: foe.z + z * stride });
    }
    duel.aiAttackCd -= WORLD_STEP_SEC;
    if (!isFar && duel.aiAttackCd <= 0) {
      duel.aiAttackCd = duel.aiDifficulty ? DUEL_ATTACK_SEC.sparring : DUEL_ATTACK_SEC.peer;
      foe.attackCooldown = duel.aiAttackCd;
      foe.aggroState = 'attack';
      world.damagePlayer(BLOW.share * player.maxHp, { sourceId: foe.id });
    }
    if (duel.aiDifficulty) this.warn(duel, foe, SKILL[duel.aiDifficulty]);
  }

  private warn(duel: ActiveWorldDuel, foe: WorldMob, skill: (typeof SKILL)[SparringDifficulty]): void {
    const { world } = this.host;
    const { player } = world;
    duel.aiTelegraphCd = (duel.aiTelegraphCd ?? 0) - WORLD_STEP_SEC;
    if (duel.aiTelegraphCd > 0) return;
    duel.aiTelegraphCd = skill.gapSec;
    foe.aggroState = 'cast';
    world.telegraphs.push({
      id: world.nextId('duel'),
      sourceId: foe.id,
      fromPlayer: false,
      shape: 'circle',
      x: player.x,
      y: player.groundY,
      z: player.z,
      dirX: 0,
      dirZ: 1,
      radius: WARNING.radius,
      length: 0,
      angleRad: 2 * Math.PI,
      elapsed: 0,
      duration: skill.warningSec,
      damage: Math.round(skill.share * player.maxHp),
      cc: WARNING.cc,
      ccDuration: WARNING.ccSec,
      color: WARNING.color,
    });
  }
}
