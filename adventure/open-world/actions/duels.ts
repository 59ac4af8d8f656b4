/*
 * Starts, leaves and settles duels, and handles invitations and the player's PK mode. A challenge
 * to a real player goes to the server while the visit is online; any other challenge, like a
 * summons of a sparring master, ends in `beginHere`, which prepares the hero and hands the duel to
 * the shared `ring`. Whatever takes the hero elsewhere has to pass through `leaveDuel` first. A
 * duel run on this device finishes in `settleDuel`, which records, announces and saves the result.
 */
import { placeAt } from '#adventure/common/ground-geometry';
import { keepChange } from '#adventure/open-world/actions/changes';
import { mustRiseFirst } from '#adventure/open-world/actions/interaction';
import {
  type ActiveWorldDuel,
  DUEL_ATTACK_SEC,
  DUEL_RADIUS,
  SPARRING_MASTER_ID,
  type SparringDifficulty,
  sparringMasters,
} from '#adventure/open-world/duels/active-duel';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldPeer } from '#adventure/open-world/socket/peers';
import type { PkMode } from '#adventure/world/state/world-records';
import type { ScenePoint } from '#core/sessions/arena-scene';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';

/**
 * Distance of each fighter from the centre, so the two start 14 m apart along the x axis.
 */
const STANCE_M = 7;
/**
 * Health of both sides in a local duel against a peer, whatever the hero's real health is.
 */
const PEER_HP = 1000;

/** Duels between two players run on the server; those with a computer-controlled opponent run here. */
export function challengeWorldPeer(open: OpenWorld, peer: WorldPeer): void {
  const { world, socket } = open;
  if (mustRiseFirst(open)) return;
  open.closePeerMenu();
  if (peer.isRealPeer && socket.getStatus().mode === 'online') {
    socket.sendDuelChallenge(peer.id);
    open.notice(`⚔ 已向 ${peer.name} 发出 3D 结界切磋战书！`, `Duel invite sent to ${peer.name}`);
    return;
  }
  const { player } = world;
  // The ring opens halfway between the two. With the player at x = 0 and the peer at x = 10, the
  // centre is 5, the hero is put at -2 and the opponent at 12.
  const centre = { x: (player.x + peer.x) / 2, z: (player.z + peer.z) / 2 };
  beginHere(open, centre, {
    duelId: `local_duel_${Date.now()}`,
    peerId: peer.id,
    peerName: peer.name,
    peerHeroId: peer.heroId,
    maxHp: PEER_HP,
    aiAttackCd: DUEL_ATTACK_SEC.peer,
  });
  open.notice(
    `⚔ 3D 金色结界已展开！使用技能与闪避击败 ${peer.name}！`,
    `3D Duel Ring Active vs ${peer.name}!`,
  );
}

export function summonSparringMaster(open: OpenWorld, difficulty: SparringDifficulty): void {
  if (mustRiseFirst(open)) return;
  const { name, nameEn, heroId, hp } = sparringMasters[difficulty];
  const { x, z } = open.world.player;
  beginHere(
    open,
    { x, z: z - 4 },
    {
      duelId: `ai_sparring_${Date.now()}`,
      peerId: SPARRING_MASTER_ID,
      peerName: say(name, nameEn),
      peerHeroId: heroId,
      maxHp: hp,
      aiAttackCd: DUEL_ATTACK_SEC.sparring,
      aiDifficulty: difficulty,
      aiTelegraphCd: 2.4,
    },
  );
  open.notice(
    `⚔ 无双陪练【${name}】已降临 22m 金色结界！注意躲红圈触发极限闪避！`,
    'AI Sparring Master entered the 3D Duel Ring!',
  );
}

/**
 * The required fields tell who the opponent is, how much health both sides get and how soon he
 * strikes. The optional ones allow extras such as the difficulty of a sparring master. Positions,
 * ring size and starting health are filled in here.
 */
function beginHere(
  open: OpenWorld,
  centre: ScenePoint,
  duel: Pick<ActiveWorldDuel, 'duelId' | 'peerId' | 'peerName' | 'peerHeroId' | 'maxHp' | 'aiAttackCd'> &
    Partial<ActiveWorldDuel>,
): void {
  const { world, ring, controls } = open;
  const { player } = world;
  // Comes before everything else: a former duel must be over before the hero is moved and
  // `ring.begin` sets up the next one.
  leaveDuel(open);
  open.closePanel();
  // Drops earlier orders, which might otherwise walk the hero out of his starting place.
  controls.letGo();
  player.flying = false;
  // Otherwise, a badly wounded player would lose at once, and with the duel the winning streak.
  player.hp = player.maxHp;
  placeAt(player, { x: centre.x - STANCE_M, z: centre.z });
  // The fields after the spread win over those of the caller, so a duel begun here always starts
  // offline and with both sides at `maxHp`.
  ring.begin({
    ...duel,
    centerX: centre.x,
    centerZ: centre.z,
    radius: DUEL_RADIUS,
    myHp: duel.maxHp,
    peerHp: duel.maxHp,
    isOnline: false,
    peerX: centre.x + STANCE_M,
    peerZ: centre.z,
    peerFacing: -Math.PI / 2,
  });
  controls.select(duel.peerId);
  open.publish();
}

/** Must be called before the player does anything outside the ring, which would hold the hero back. */
export function leaveDuel({ ring, link }: OpenWorld): void {
  // On the server, only players who leave the area have given up.
  if (ring.duel?.isOnline) link.follow();
  else ring.cancel();
}

/** Called when a duel that runs on this device has ended. */
export function settleDuel(open: OpenWorld, hasWon: boolean): void {
  const { world, audio } = open;
  const { player } = world;
  world.recordDuelResult(hasWon);
  // A hero who has fallen in the world is not healed here: he still has to rise, and health alone
  // would not make him alive.
  if (player.alive) player.hp = player.maxHp;
  open.controls.halt();
  audio?.playVictory(hasWon);
  if (hasWon) open.notice('🏆 结界切磋获胜！道心精进！', 'Duel Victory!');
  else open.notice('切磋惜败，再接再厉！', 'Duel Defeat!');
  // Comes last, so that both the recorded result and the restored health are published and saved.
  keepChange(open);
}

export function answerInvitation(open: OpenWorld, duelId: string, isAccepted: boolean): void {
  // Only accepting needs a living hero; a fallen one may still decline. If accepting is refused
  // here, the invitation stays in the list and can be answered later.
  if (isAccepted && mustRiseFirst(open)) return;
  open.socket.sendDuelRespond(duelId, isAccepted);
  dropInvitation(open, duelId);
}

export function dropInvitation({ store }: OpenWorld, duelId: string): void {
  // Builds a new array instead of changing the old one. An unknown id removes nothing.
  store.setState(({ invitations }) => ({
    invitations: invitations.filter((invitation) => invitation.duelId !== duelId),
  }));
}

/**
 * One press moves one mode on: peace, karma, free, then peace again.
 */
const NEXT_PK_MODE: Readonly<Record<PkMode, PkMode>> = { peace: 'karma', karma: 'free', free: 'peace' };
const PK_NOTICES: Readonly<Record<PkMode, TextPair>> = {
  peace: ['🕊 和平模式（不伤友军）', 'Peace Mode'],
  karma: ['⚖ 善恶模式（可惩红名恶徒）', 'Karma Mode'],
  free: ['🔥 自由切磋/红名模式', 'Free PvP Mode'],
};

export function cyclePkMode(open: OpenWorld): void {
  const mode = NEXT_PK_MODE[open.world.player.pkMode];
  open.world.setPkMode(mode);
  // The server is told as well as the local world, so that both go by the same mode.
  open.socket.sendPkMode(mode);
  open.publish();
  open.notice(...PK_NOTICES[mode]);
}
