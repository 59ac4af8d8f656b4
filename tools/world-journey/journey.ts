/*
 * Plays quests and activities one leg at a time through a Traveller, which holds the current
 * world. A leg prepares the hero, plays until the goal is reached and gives its outcome; then the
 * world is serialized, rebuilt and compared. Since the rebuild replaces the traveller's world, the
 * play functions read it afresh when they start. A timeout or a difference throws, and then no
 * legs are returned.
 */
import { isDeepStrictEqual } from 'node:util';
import { type ActivityId, worldActivities } from '#adventure/world/catalog/activities';
import { regionStartQuests, type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { DEFAULT_REGION } from '#adventure/world/catalog/region-records';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldSave } from '#adventure/world/state/world-save';
import type { Traveller } from './traveller';

export interface JourneyLeg {
  errand: string;
  seconds: number;
  level: number;
  deaths: number;
  outcome: string;
}

/**
 * Completes all quests of all regions and then each kind of activity, saving and loading the game after each.
 */
export function travelTheWorld(traveller: Traveller): JourneyLeg[] {
  const leg = (errand: string, play: () => string): JourneyLeg => {
    const outcome = play();
    // Taken before the reload swaps the world, so the row describes the hero who played this leg.
    const { simTimeSec, player } = traveller.world;
    const [before, after] = traveller.reload().map(lastingPart);
    if (!isDeepStrictEqual(before, after))
      throw new Error(`The save after ${errand} did not come back as it was`);
    return { errand, seconds: Math.round(simTimeSec), level: player.level, deaths: player.deaths, outcome };
  };
  return [
    ...[...worldQuests.values()].map((quest) => leg(quest.id, () => playQuest(traveller, quest))),
    ...worldActivities.map(({ id }) => leg(id, () => playActivity(traveller, id))),
  ];
}

function playQuest(traveller: Traveller, quest: WorldQuest): string {
  const { world } = traveller;
  if (world.player.region !== quest.region) {
    world.enterRegion(quest.region);
    // Runs only on a change of region; a quest where the hero already stands accepts nothing here.
    world.acceptQuest(regionStartQuests[quest.region]);
  }
  prepare(world);
  // A boss quest wants world bosses, the other kinds want ordinary mobs. Whoever attacks is still
  // fought first, whatever this says.
  const isPrey = (mob: WorldMob) => !mob.isElite && mob.isWorldBoss === (quest.kind === 'boss');
  traveller.playUntil(
    quest.id,
    () => world.quests[quest.id]?.completed === true,
    () => (quest.kind === 'gather' ? traveller.gather(quest.targetMaterial) : traveller.hunt(isPrey)),
  );
  return world.claimQuestReward(quest.id) ? 'claimed' : 'refused';
}

function playActivity(traveller: Traveller, id: ActivityId): string {
  const { world } = traveller;
  world.enterRegion(DEFAULT_REGION);
  prepare(world);
  world.startActivity(id);
  // These two are played by running to pickups, the others by hunting mobs that carry the
  // activity's tag.
  const isRace = id === 'bullet_hell' || id === 'sky_chest';
  // On foot, because taking off and landing again would let a fleeing monster escape.
  const hunt = () => ({
    ...traveller.hunt(({ activityTag }) => activityTag === id),
    toggleFlight: world.player.flying,
  });
  traveller.playUntil(
    id,
    () => world.activity === null,
    () => (isRace ? traveller.collect() : hunt()),
  );
  const { rank, score, detailZh } = world.lastActivitySummary!;
  return `${rank} ${score} ${detailZh}`;
}

/** What a player does in the menus before setting out. */
function prepare(world: WorldPlayerState): void {
  world.applyPresetSmartBuy(0);
  if (!world.equipArtifact('frost_sword')) world.craftRecipe('frost_sword');
  if (world.craftRecipe('qi_elixir')) world.useElixir('qi_elixir');
  for (const { id } of world.bounties) world.claimDailyBounty(id);
}

/** The save without position and timers, which may be rounded when loading. */
function lastingPart({ x: _x, z: _z, roster, ...save }: WorldSave) {
  // Gold is compared in whole pieces, so 120.7 before and 120 after count as equal.
  const heroes = Object.values(roster).map(({ level, exp, gold, items, skillRanks, quests }) => ({
    level,
    exp,
    gold: Math.floor(gold),
    items,
    skillRanks,
    quests,
  }));
  // JSON drops keys that are undefined. The strict comparison would otherwise tell them from
  // absent keys, and only the first save has been through JSON already.
  return JSON.parse(JSON.stringify({ ...save, heroes }));
}
