/*
 * Turns messages of the world server into changes of the running world, its store, its effects and
 * the save. The callbacks share one open world and read its state when a message arrives, not when
 * they are created. Duels and shared events have functions of their own, which compare the message
 * with the duel in the ring or the event in the store, because the same one can be reported more
 * than once. Health arrives as the amount left, so it replaces the old value.
 */
import { shallow } from 'zustand/shallow';
import { dropInvitation, leaveDuel, settleDuel } from '#adventure/open-world/actions/duels';
import { DUEL_ATTACK_SEC, DUEL_RADIUS } from '#adventure/open-world/duels/active-duel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldSocketCallbacks } from '#adventure/open-world/socket/socket-callbacks';
import { standApart } from '#adventure/visit/stand-apart';
import type { WorldDuel, WorldEventPayout, WorldSharedEvent } from '#adventure/visit/world-messages';
import { worldRegions } from '#adventure/world/catalog/regions';
import { playerStunSec } from '#adventure/world/state/fight/player-fights';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';

const KEPT_CHAT_LINES = 60;
/**
 * Damage from this amount on is shown as a big number: 180 is big, 179 is not.
 */
const HEAVY_HIT = 180;
/**
 * Distance along x at which an opponent is placed if the socket doesn't list him among the visible
 * peers.
 */
const RING_OFFSET_M = 8;
/** A challenge disappears after this time, because the server no longer accepts an answer. */
const INVITATION_MS = 30_000;

/** Applies messages of the world server to the running world. */
export function createServerEvents(open: OpenWorld): WorldSocketCallbacks {
  const { world, scene, view, audio, store } = open;
  // The socket and the player can be in different regions for a while. Dodges and boss impacts
  // reported in that time are dropped, because they belong to the other region.
  const isHere = () => open.socket.regionId === world.player.region;
  const floatAbove = (point: { x: number; y: number; z: number }, height: number, ...text: FloatText) =>
    view.nameplates.pushFloatText(point.x, point.y + height, point.z, ...text);

  return {
    onStatusChange(socket) {
      // Every movement of other players is reported, but usually does not change the panels.
      if (!shallow(socket, store.getState().socket)) store.setState({ socket });
      // Runs for every report, even if the panels were left alone, and counts any mode other than
      // 'online' as offline.
      world.setOnline(socket.mode === 'online');
    },
    onAreaLeft() {
      store.setState({ invitations: [] });
      // Only the server knows who wins. It says so, or that the duel goes on, when the player is back.
      if (open.ring.duel?.isOnline) open.ring.cancel();
    },
    onClaimKey: (claimKey) => world.noteClaimKey(claimKey),
    onOvertaken() {
      // Otherwise the device that saves first would block the other, even if the player continues on that
      // one.
      open.keeper.writer.giveWay();
      open.showPanel('leave');
    },
    onMobsUpdate: (mobs) => world.applyServerMobs(mobs),
    onNodesUpdate: (nodes) => world.applyServerGatherNodes(nodes),
    onPerfectDodge() {
      if (world.onlineAuthoritative && isHere()) world.recordPerfectDodgeExternal();
    },
    onBossResolve(warning, ownHit) {
      if (isHere()) world.applyServerBossImpact(warning, ownHit);
    },
    onCombatEffect: (effect) => world.applyServerCombatEffect(effect),
    onCharacterLoaded() {
      open.link.hero.begin();
      standApart(world, open.socket.getVisiblePeers(), open.socket.turn);
    },

    onCombatVfx(event) {
      // Without an aim, the burst appears at the event's own position. Without hits, the loop
      // below does nothing.
      const { kind, x, z, aimX = x, aimZ = z, color = '#fbbf24', damage = 0, hits = [], targetHp } = event;
      const isSkill = kind === 'skill';
      if (kind === 'mob_hit' && open.socket.isSelf(event.targetId) && targetHp !== undefined) {
        // The check above narrows only the local variable, so it is put back into the copy to give
        // the world a definite number.
        world.applyServerMobImpact({ ...event, targetHp });
        floatAbove({ x, z, y: world.player.y }, 2.3, `-${damage}`, '#FFAD92');
      }
      scene.visuals?.spawnBurst(isSkill ? 'ring' : 'spark', aimX, aimZ, color, isSkill ? 4.5 : 2.2);
      for (const hit of hits) {
        const isStruck = ({ id }: { id: string }) => id === hit.targetId;
        // Targets can be mobs or other players. One that is no longer known here gets neither a
        // flash nor a number.
        const target = world.mobs.find(isStruck) ?? open.socket.getVisiblePeers().find(isStruck);
        if (!target) continue;
        scene.mobs.get(target.id)?.actor.triggerHitFlash();
        floatAbove(target, 2.3, `-${hit.damage}`, isSkill ? '#fde047' : '#f8fafc', hit.damage >= HEAVY_HIT);
      }
    },

    onPvpHit({ remainingHp: targetHp, isRevived, shields, wounds, damage, cc, ccDuration }) {
      const { player } = world;
      // In stasis only the wounds are passed on. The return also skips the shake, the sound, the
      // number and the stun.
      if (player.stasisTimer > 0) {
        world.ignoreServerHit({ wounds });
        return;
      }
      world.applyServerPvpHit({ targetHp, isRevived, shields, wounds });
      open.shake(0.28, 0.22);
      audio?.playHit(true);
      floatAbove(player, 2.1, `-${damage}`, '#fb7185', damage >= HEAVY_HIT);
      // Other kinds of control have no effect here. The duration is converted first: 2 s from the
      // server become about 1.2 s.
      if (cc === 'stun' || cc === 'knockup') world.stunPlayer(playerStunSec(ccDuration));
    },

    // Changes something only if the player is the killer or the victim. The victim returns to the
    // spawn point of the region he is in, and both outcomes are saved.
    onPvpKill({ killerId, killerName, victimId, victimName, bountyGold, killerStreak }) {
      if (open.socket.isSelf(killerId)) {
        world.recordPvpKill(bountyGold);
        audio?.playKill();
        open.notice(
          `⚔ 击杀 ${victimName}！获得赏金 +${bountyGold}G（${killerStreak}连杀）`,
          `Eliminated ${victimName}! +${bountyGold}G Bounty`,
        );
        open.save();
      } else if (open.socket.isSelf(victimId)) {
        const { region } = world.player;
        const { x, z } = worldRegions[region].spawnPoint;
        leaveDuel(open);
        world.recordPvpDeath();
        world.teleportTo(region, x, z);
        open.controls.letGo();
        open.notice(`💀 被 ${killerName} 击败，已返回圣坛泉水！`, `Defeated by ${killerName}`);
        open.save();
      }
    },

    onChat(line) {
      // The server's clock may differ from this one, which tells how long the message is news.
      const message = { ...line, region: world.player.region, timestampMs: Date.now() };
      // Keeps the last 59 lines and adds the new one, which makes 60. A shorter list is kept
      // whole.
      world.chatMessages = [...world.chatMessages.slice(1 - KEPT_CHAT_LINES), message];
    },
    onChatRefused: () =>
      open.notice('发言太快，这句没有发出', "You're typing too fast. That message wasn't sent."),
    onDuelUpdate: (duel) => followDuel(open, duel),
    onSharedEventUpdate: (event, payouts) => followSharedEvent(open, event, payouts),
  };
}

/**
 * These are the trailing arguments of `pushFloatText`, so that `floatAbove` can hand them on
 * unchanged.
 */
type FloatText = [text: string, color: string, isBig?: boolean];

/**
 * Follows one duel through its states. A message describes both sides, so the player's role
 * decides which fields are his own. Every case leaves the switch by a break rather than a return,
 * because the panels must be published at the end.
 */
function followDuel(open: OpenWorld, duel: WorldDuel): void {
  const { world, socket, ring, store } = open;
  const { player } = world;
  const isChallenger = socket.isSelf(duel.challengerId);
  switch (duel.status) {
    case 'pending':
      // The challenger only remembers the id. The invitation and its timer exist only for the one
      // who was challenged.
      if (isChallenger) {
        open.challengeId = duel.duelId;
        break;
      }
      store.setState(({ invitations }) => ({ invitations: [...invitations, duel] }));
      // The timer goes on after an answer, so the id may have left the list by then. It removes by
      // id, which spares later challenges.
      setTimeout(dropInvitation, INVITATION_MS, open, duel.duelId);
      open.notice(
        `⚔ ${duel.challengerName} 向你发起了 3D 结界切磋！`,
        `${duel.challengerName} challenged you to a 3D duel!`,
      );
      break;
    case 'active': {
      // If the player was challenged, his id is targetId: with hpByPlayer { self: 900, other: 400
      // } he gets myHp 900 and peerHp 400.
      const [myId, peerId, peerName] = isChallenger
        ? [duel.challengerId, duel.targetId, duel.targetName]
        : [duel.targetId, duel.challengerId, duel.challengerName];
      const { maxHp, hpByPlayer } = duel;
      // Only a missing entry counts as full health. A reported 0 stays 0.
      const health = { myHp: hpByPlayer[myId] ?? maxHp, peerHp: hpByPlayer[peerId] ?? maxHp };
      dropInvitation(open, duel.duelId);
      // Further messages about the running duel update it in place. Starting it again would reset
      // the positions and the attack timer.
      if (ring.duel?.duelId === duel.duelId) {
        Object.assign(ring.duel, health);
        if (duel.stunSec) world.stunPlayer(duel.stunSec);
        break;
      }
      const peer = socket.getVisiblePeers().find(({ id }) => id === peerId);
      ring.begin({
        duelId: duel.duelId,
        peerId,
        peerName,
        maxHp,
        ...health,
        peerHeroId: peer?.heroId ?? DEFAULT_HERO_ID,
        centerX: duel.centerX ?? player.x,
        centerZ: duel.centerZ ?? player.z,
        radius: duel.radius ?? DUEL_RADIUS,
        isOnline: true,
        peerX: peer?.x ?? player.x + RING_OFFSET_M,
        peerZ: peer?.z ?? player.z,
        peerFacing: 0,
        aiAttackCd: DUEL_ATTACK_SEC.peer,
      });
      // Otherwise, whoever was challenged would strike at the nearest beast.
      open.controls.select(peerId);
      break;
    }
    case 'ended':
      dropInvitation(open, duel.duelId);
      // Without a winner and without this duel in the ring, the challenge counts as not taken up.
      // Only the challenger is told.
      if (!duel.winnerId && ring.duel?.duelId !== duel.duelId) {
        if (isChallenger)
          open.notice(`${duel.targetName} 未应战`, `${duel.targetName} did not take up your challenge`);
        break;
      }
      // The player may have begun another one since.
      if (ring.duel?.duelId === duel.duelId) ring.cancel();
      // Doesn't depend on the ring, because leaving the area cancels an online duel there while
      // the result can still arrive later.
      if (duel.winnerId) settleDuel(open, socket.isSelf(duel.winnerId));
      else open.notice('切磋已中止，不分胜负', 'The duel ended without a winner');
      break;
  }
  open.publish();
}

/**
 * Keeps the store in step with the event of all players and pays the player's share once it is
 * completed. An active event returns early, so payouts count only afterwards.
 */
function followSharedEvent(
  open: OpenWorld,
  event: WorldSharedEvent | undefined,
  payouts: WorldEventPayout[] = [],
): void {
  const { world, store, audio, socket } = open;
  const { player } = world;
  const running = store.getState().sharedEvent;
  if (event?.status === 'active') {
    store.setState({ sharedEvent: event });
    // Repeated reports of the same event stay silent, and so does the player's own event.
    if (event.eventId !== running?.eventId && event.starterName !== player.name)
      open.notice(
        `🌐 同线道友 ${event.starterName} 开启了全线共斗奇遇！点击上方立即支援！`,
        `${event.starterName} started a Shared Realm Event!`,
      );
    return;
  }
  // What is told on arrival may be about an earlier event.
  if (!event || event.eventId === running?.eventId) store.setState({ sharedEvent: null });
  // The id decides if the payout has one. The name is only a fallback, since another player may
  // have the same.
  const share = payouts.find(({ name, playerId }) =>
    playerId ? socket.isSelf(playerId) : name === player.name,
  );
  if (event?.status !== 'completed' || !share) return;
  player.spiritStones += share.stones;
  audio?.playVictory(true);
  open.notice(
    `🏆 全线共斗告捷！斩获共斗分红 +${share.stones} 灵石！`,
    `Shared Realm Event Victory! +${share.stones} Stones!`,
  );
  open.save();
}
