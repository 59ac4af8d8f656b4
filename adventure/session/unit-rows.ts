/*
 * Turns the current state of a session into the rows that native apps draw. A stage takes
 * precedence over the open world, and either one is first reduced to figures in metres, each with
 * a key. The session's poses then convert these figures and derive the animation phase from its
 * time. The poses outlive a single call, so a figure needs the same key in the next frame to keep
 * its number and its running animation.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { type AdventureUnitRow, CLIP, type Figure } from '#adventure/session/unit-poses';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { WorldPlayerRecord } from '#adventure/visit/world-messages';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob } from '#adventure/world/state/world-records';
import { tell, translate } from '#shared/text/translate';

/**
 * Heights above the ground in metres, which rowOf converts to the units of the apps.
 */
const KNOCKED_UP_M = 0.8;
const PICKUP_M = 0.4;
const FLIGHT_M = 5.4;

/** All figures of the scene. The player comes first and always has number 1. */
export function buildUnitRows(session: AdventureSession): AdventureUnitRow[] {
  const { stage, world, socket, poses, time } = session;
  const others = stage ? stageFigures(stage) : world ? worldFigures(world, [...socket.peers.values()]) : [];
  // A new key gets the next free number in rowOf, so the player has to be mapped before the
  // others.
  return [...selfFigure(session), ...others].map((figure) => poses.rowOf(figure, time));
}

/**
 * The clip is chosen by priority: death beats a recall, a recall beats the pose held until
 * `poseUntil`, and that pose beats running. Recalls count on a stage only, altitude in the world
 * only. Without a stage or a world there is no player and hence no figure.
 */
function selfFigure({ stage, world, name, clip, poseUntil, time, running }: AdventureSession): Figure[] {
  const player = stage?.player ?? world?.player;
  if (!player) return [];
  const { x, z, heroId, hp, maxHp, level, facing } = player;
  return [
    {
      x,
      z,
      heroId,
      hp,
      maxHp,
      level,
      facing,
      name,
      ...heroLook(heroId, 240),
      key: 'self',
      clip:
        hp <= 0
          ? CLIP.death
          : stage?.player.recalling
            ? CLIP.recall
            : time < poseUntil
              ? clip
              : running
                ? CLIP.run
                : CLIP.idle,
      altitude: stage ? 0 : world?.player.flightAlt,
    },
  ];
}

/**
 * Dead enemies and allies are left out, so they vanish instead of playing a death animation. Their
 * keys stay in the poses until these are cleared, so no newcomer inherits their numbers.
 */
function stageFigures({ enemies, allies, cauldron, player }: StageRun): Figure[] {
  return [
    ...enemies
      .filter(({ alive }) => alive)
      .map((enemy): Figure => {
        const { id, x, z, hp, maxHp, facing, modelId, modelScale, stunTimer, knockupTimer } = enemy;
        // One metre of slack: an enemy with a range of 5 is shown attacking up to 6 metres from
        // the player and running beyond that. A stun overrides both with the idle clip.
        const isInReach = groundDistance(enemy, player) <= enemy.range + 1;
        return {
          x,
          z,
          hp,
          maxHp,
          facing,
          name: tell(enemy.name, enemy.nameEn),
          kind: 'monster',
          team: 'red',
          key: `mob_${id}`,
          assetId: modelId,
          scale: modelScale * 134,
          clip: stunTimer > 0 ? CLIP.idle : isInReach ? CLIP.attack : CLIP.run,
          altitude: knockupTimer > 0 ? KNOCKED_UP_M : 0,
        };
      }),
    ...allies
      .filter(({ alive }) => alive)
      .map(({ id, x, z, heroId, hp, maxHp, facing, name }) => ({
        x,
        z,
        heroId,
        hp,
        maxHp,
        facing,
        name: translate(name),
        clip: CLIP.run,
        ...heroLook(heroId, 225),
        key: `ally_${id}`,
      })),
    ...(cauldron
      ? [
          {
            x: cauldron.x,
            z: cauldron.z,
            hp: cauldron.hp,
            maxHp: cauldron.maxHp,
            ...({ key: 'cauldron', kind: 'shrine', team: 'blue', name: translate('守护丹炉') } as const),
            assetId: 'fountain_shrine',
            scale: 265,
          },
        ]
      : []),
  ];
}

/**
 * Typed as a full record, so a new aggro state does not compile until it has a clip.
 */
const MOB_CLIPS: Record<WorldMob['aggroState'], number> = {
  idle: CLIP.idle,
  chase: CLIP.run,
  attack: CLIP.attack,
  cast: CLIP.attack,
  return: CLIP.run,
};

/**
 * Figures without hp, level or clip, such as gather nodes, get the defaults of rowOf: 1 of 1 hp,
 * level 1 and idle. The prefixes of the keys keep a mob and a node with the same id apart.
 */
function worldFigures(
  { mobs, gatherNodes, pickups, player }: WorldPlayerState,
  peers: readonly WorldPlayerRecord[],
): Figure[] {
  // Without the const assertion, team would widen to string and no longer fit a Figure.
  const neutral = (kind: 'npc' | 'gather' | 'pickup') => ({ kind, team: 'neutral' }) as const;
  return [
    ...mobs
      .filter(({ alive }) => alive)
      .map((mob): Figure => {
        const { id, x, z, hp, maxHp, level, facing, modelId, modelScale } = mob;
        return {
          x,
          z,
          hp,
          maxHp,
          level,
          facing,
          name: tell(mob.nameZh, mob.nameEn),
          kind: 'monster',
          team: 'red',
          key: `mob_${id}`,
          assetId: modelId,
          scale: modelScale * 145,
          clip: mob.stunTimer > 0 ? CLIP.idle : MOB_CLIPS[mob.aggroState],
          altitude: mob.knockupTimer > 0 ? KNOCKED_UP_M : 0,
        };
      }),
    ...worldRegions[player.region].npcs.map(({ id, x, z, facing, nameZh, modelId, modelScale }) => ({
      x,
      z,
      facing,
      name: translate(nameZh),
      key: `npc_${id}`,
      assetId: modelId,
      scale: modelScale * 166,
      ...neutral('npc'),
    })),
    ...gatherNodes
      .filter(({ available }) => available)
      .map(({ id, x, z, nameZh, modelId }) => ({
        x,
        z,
        name: translate(nameZh),
        key: `node_${id}`,
        assetId: modelId,
        scale: 108,
        ...neutral('gather'),
      })),
    ...peers.map(peerFigure),
    ...pickups.map(({ id, x, z }) => ({
      x,
      z,
      key: `orb_${id}`,
      assetId: 'prop_spirit_fruit_orb',
      scale: 85,
      altitude: PICKUP_M,
      ...neutral('pickup'),
    })),
  ];
}

/**
 * Any other action, or none, falls back to idle in peerFigure.
 */
const PEER_CLIPS: ReadonlyMap<string | undefined, number> = new Map([
  ['run', CLIP.run],
  ['cast', CLIP.skill],
  ['attack', CLIP.attack],
]);

/**
 * `flying` is a mere flag here, so flying peers share one height, whereas the player has an
 * altitude of his own.
 */
function peerFigure(peer: WorldPlayerRecord): Figure {
  const { id, x, z, heroId = '', hp, maxHp, level, facing, name, action, flying } = peer;
  return {
    x,
    z,
    heroId,
    hp,
    maxHp,
    level,
    facing,
    name,
    ...heroLook(heroId, 230),
    key: `peer_${id}`,
    clip: PEER_CLIPS.get(action) ?? CLIP.idle,
    altitude: flying ? FLIGHT_M : 0,
  };
}

function heroLook(heroId: string, scale: number) {
  return { kind: 'hero', team: 'blue', assetId: `hero_${heroId}`, scale } as const;
}
