/*
 * Supplies made-up peers that circle fixed points in each region. `buildAmbientPeers` turns the
 * table into peers for one region and channel, and `stepAmbientPeers` then moves those same
 * objects in every frame. Both take the position from `angleAt`, so it follows from the elapsed
 * time alone and no state is kept here. The two functions are linked by index: the peers must stay
 * in the order of the table and belong to the same region.
 */
import { facingTo, placeAt, pointAround } from '#adventure/common/ground-geometry';
import { badgeFields, type WorldPeer } from '#adventure/open-world/socket/peers';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';
import { sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { say } from '#ui/language/i18n';

/* Figures walking in circles, so that a player without others does not feel alone. */

interface AmbientPeer extends ScenePoint {
  /**
   * Only the first part of the peer's id. The channel is appended, as in amb_ty_1_ch2, so the same
   * figure has a different id on each channel.
   */
  id: string;
  name: string;
  heroId: string;
  skinId: string;
  level: number;
  sectId: string;
  /** In metres; x and z are the centre of the circle. */
  radius: number;
  /** Radians per second. */
  speed: number;
  /**
   * Angle in radians at which the figure starts on channel 1.
   */
  phase: number;
  /**
   * Lifts the figure above the ground and selects the 'fly' action instead of 'run'.
   */
  flying: boolean;
}

/**
 * The order within a region matters, because a peer finds its circle again by its index. The index
 * also shifts the sway of flying figures.
 */
const AMBIENT_PEERS: Readonly<Record<RegionId, readonly AmbientPeer[]>> = {
  taoyuan: [
    {
      id: 'amb_ty_1',
      name: '断江剑宗',
      heroId: 'pk_jianxian',
      skinId: 'pk_jianxian_classic',
      level: 14,
      sectId: 'kunlun',
      x: -14,
      z: 8,
      radius: 10,
      speed: 0.36,
      phase: 0.4,
      flying: false,
    },
    {
      id: 'amb_ty_2',
      name: '奥术重铸者',
      heroId: 'vagner',
      skinId: 'vagner_classic',
      level: 11,
      sectId: 'penglai',
      x: 16,
      z: 10,
      radius: 8,
      speed: 0.28,
      phase: 2.1,
      flying: false,
    },
    {
      id: 'amb_ty_3',
      name: '织星者',
      heroId: 'lyra',
      skinId: 'lyra_classic',
      level: 18,
      sectId: 'shushan',
      x: 4,
      z: -20,
      radius: 12,
      speed: 0.4,
      phase: 4,
      flying: true,
    },
  ],
  yujing: [
    {
      id: 'amb_yj_1',
      name: '断江剑宗',
      heroId: 'pk_jianxian',
      skinId: 'pk_jianxian_classic',
      level: 24,
      sectId: 'kunlun',
      x: -16,
      z: 12,
      radius: 9,
      speed: 0.3,
      phase: 0.8,
      flying: false,
    },
    {
      id: 'amb_yj_2',
      name: '织星者',
      heroId: 'lyra',
      skinId: 'lyra_classic',
      level: 28,
      sectId: 'penglai',
      x: 18,
      z: -6,
      radius: 11,
      speed: 0.38,
      phase: 2.7,
      flying: false,
    },
    {
      id: 'amb_yj_3',
      name: '奥术重铸者',
      heroId: 'vagner',
      skinId: 'vagner_classic',
      level: 22,
      sectId: 'shushan',
      x: 0,
      z: -24,
      radius: 13,
      speed: 0.44,
      phase: 4.5,
      flying: false,
    },
  ],
  yunhai: [
    {
      id: 'amb_yh_1',
      name: '奥术重铸者',
      heroId: 'vagner',
      skinId: 'vagner_classic',
      level: 36,
      sectId: 'kunlun',
      x: -16,
      z: 6,
      radius: 12,
      speed: 0.45,
      phase: 0.2,
      flying: true,
    },
    {
      id: 'amb_yh_2',
      name: '织星者',
      heroId: 'lyra',
      skinId: 'lyra_classic',
      level: 39,
      sectId: 'penglai',
      x: 16,
      z: -8,
      radius: 11,
      speed: 0.42,
      phase: 2.3,
      flying: true,
    },
    {
      id: 'amb_yh_3',
      name: '断江剑宗',
      heroId: 'pk_jianxian',
      skinId: 'pk_jianxian_classic',
      level: 42,
      sectId: 'huaguo',
      x: 0,
      z: -28,
      radius: 11,
      speed: 0.4,
      phase: 4.2,
      flying: false,
    },
  ],
  yaoyu: [
    {
      id: 'amb_yy_1',
      name: '断江剑宗',
      heroId: 'pk_jianxian',
      skinId: 'pk_jianxian_classic',
      level: 54,
      sectId: 'kunlun',
      x: -16,
      z: 4,
      radius: 10,
      speed: 0.42,
      phase: 0.9,
      flying: false,
    },
    {
      id: 'amb_yy_2',
      name: '织星者',
      heroId: 'lyra',
      skinId: 'lyra_classic',
      level: 57,
      sectId: 'shushan',
      x: 16,
      z: -6,
      radius: 9,
      speed: 0.36,
      phase: 2.9,
      flying: false,
    },
    {
      id: 'amb_yy_3',
      name: '奥术重铸者',
      heroId: 'vagner',
      skinId: 'vagner_classic',
      level: 60,
      sectId: 'huaguo',
      x: 0,
      z: -30,
      radius: 12,
      speed: 0.48,
      phase: 4.8,
      flying: false,
    },
  ],
};

/**
 * The keys must match the names in the table exactly. A figure without an entry here would have no
 * English name, and the lookup's `!` hides that from the type check.
 */
const ENGLISH_NAMES = new Map([
  ['断江剑宗', 'Rivercleaver'],
  ['奥术重铸者', 'Emberwright'],
  ['织星者', 'Starweaver'],
]);
/**
 * Flying figures move between 3.4 and 4.2 m above the ground. One sway takes 2π / 2.2, or about
 * 2.9 s.
 */
const FLIGHT = { height: 3.8, sway: 0.4, swayRate: 2.2 };
/** Shifts the figures along their circles by channel. */
const CHANNEL_PHASE = 1.1;

/**
 * Places the figures where they are at time 0, without sway, until the first step moves them. The
 * channel becomes part of ids and names, so another channel needs newly built peers.
 */
export function buildAmbientPeers(regionId: RegionId, channelId: number): WorldPeer[] {
  return AMBIENT_PEERS[regionId].map((figure) => {
    const { id, name, heroId, skinId, level, sectId, flying } = figure;
    const angle = angleAt(figure, channelId, 0);
    const { x, z } = pointAround(figure, angle, figure.radius);
    const y = sampleRegionHeight(regionId, x, z) + (flying ? FLIGHT.height : 0);
    // Level 14 gives 800 + 560 = 1360. The figure starts with full health, since maxHp takes the
    // same value.
    const hp = 800 + 40 * level;
    return {
      x,
      y,
      z,
      heroId,
      skinId,
      level,
      flying,
      hp,
      maxHp: hp,
      ...badgeFields(sectId),
      id: `${id}_ch${channelId}`,
      // Read anew whenever it is shown, because the player may change the language.
      get name() {
        // Being a getter, it is lost when a peer is copied by spreading: the copy keeps the name
        // in the language of that moment.
        const known = say(name, ENGLISH_NAMES.get(name)!);
        // Channel 1 shows the plain name. On channel 2 the same figure is called 断江剑宗·2线 or
        // Rivercleaver 2.
        return channelId === 1 ? known : say(`${name}·${channelId}线`, `${known} ${channelId}`);
      },
      pkMode: 'peace',
      sinValue: 0,
      action: flying ? 'fly' : 'run',
      targetX: x,
      targetY: y,
      targetZ: z,
      facing: angle + Math.PI / 2,
      isRealPeer: false,
    };
  });
}

/** Called in every frame with the figures created by `buildAmbientPeers`. */
export function stepAmbientPeers(
  peers: readonly WorldPeer[],
  { regionId, channelId, elapsed }: { regionId: RegionId; channelId: number; elapsed: number },
): void {
  for (const [index, figure] of AMBIENT_PEERS[regionId].entries()) {
    // Relies on a peer for every figure of the region. A list built for another region would be
    // moved onto the wrong circles.
    const peer = peers[index]!;
    const point = pointAround(figure, angleAt(figure, channelId, elapsed), figure.radius);
    // Must come before the peer is moved. It looks from the old position to the new one, and
    // afterwards both would be the same.
    peer.facing = facingTo(peer, point);
    placeAt(peer, point);
    // Starts from the ground at the new position in each frame, so the flight height added below
    // doesn't pile up.
    peer.y = sampleRegionHeight(regionId, peer.x, peer.z);
    // The index shifts the wave, so that several flying figures don't rise and sink together.
    if (peer.flying) peer.y += FLIGHT.height + FLIGHT.sway * sin(elapsed * FLIGHT.swayRate + index);
  }
}

/**
 * Computed from the total time instead of being added up per frame, so a slow frame rate doesn't
 * delay the figures. For amb_ty_1 on channel 2 after 10 s it gives 0.4 + 1.1 + 3.6 = 5.1 radians.
 * The angle may grow beyond a full turn.
 */
function angleAt({ phase, speed }: AmbientPeer, channelId: number, elapsed: number): number {
  return phase + (channelId - 1) * CHANNEL_PHASE + elapsed * speed;
}
