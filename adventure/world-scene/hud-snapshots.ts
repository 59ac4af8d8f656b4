/*
 * Builds what the touch HUD draws from either a stage run or the open world. Each builder joins
 * the values that differ between the two with those from `describeHero`, and `snapshotOf` wraps
 * the result in a match with a single blue hero and no units. Nothing is kept between calls, so a
 * snapshot shows the state at the moment it was built.
 */
import type { StageRun } from '#adventure/stage/run/stage-run';
import { isInShopZone } from '#adventure/world/state/fight/live-sandbox';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { TouchHudSnapshot } from '#client/touch-hud/touch-hud-snapshot';
import { getItemNumericId } from '#core/catalogs/item-catalog';
import { SKILL_KEYS } from '#core/model/basics';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

/* Converts an adventure's state for the touch HUD of battles, which uses map units: a hundred per metre. */

const HERO_ID = 1;
/**
 * In metres, compared before the conversion to map units: 3.2 counts as ranged, 3.1 as melee.
 */
const RANGED_FROM_M = 3.2;
const STUN_BIT = 1;

/**
 * Serves two conversions: metres to map units, so 3.2 becomes 320, and fractions to percent, so
 * 0.15 becomes 15.
 */
const hundredfold = (value: number) => Math.round(100 * value);

export function buildStageHudSnapshot(run: StageRun, timeSec: number): TouchHudSnapshot {
  const { player } = run;
  return snapshotOf('stage_arena', timeSec, {
    ...describeHero(run, run.skills, player.itemCooldowns),
    respawnSec: 0,
    ad: player.ad,
    moveSpeed: hundredfold(player.speed),
    cdrPct: hundredfold(player.cdr),
    attackRange: hundredfold(player.attackRange),
    rangeType: player.attackRange >= RANGED_FROM_M ? 'ranged' : 'melee',
    undoDepth: Number(player.canUndo),
    inShopZone: player.inShopZone,
    recalling: player.recalling,
  });
}

export function buildWorldHudSnapshot(world: WorldPlayerState, timeSec: number): TouchHudSnapshot {
  const { player, heroProfile } = world;
  // Without a combat state, attack damage, speed and range come from the player and the profile.
  // The range type depends on the profile alone, so a changed range in a fight does not alter it.
  const combat = world.getCombatState();
  // Cooldowns are looked up by item id here and put in the order of the slots. An empty slot or an
  // item without a cooldown gives 0.
  const itemCooldowns = player.items.map((id) => (id && player.itemCooldowns[id]) || 0);
  return snapshotOf('world', timeSec, {
    ...describeHero(world, heroProfile.skills, itemCooldowns),
    respawnSec: player.respawnTimer,
    ad: combat?.stats.ad ?? player.attackPower,
    moveSpeed: hundredfold(combat?.speed ?? heroProfile.moveSpeedMps),
    cdrPct: hundredfold(player.mobaStats.cdr),
    attackRange: hundredfold(combat?.attackRange ?? heroProfile.attackRangeM),
    rangeType: heroProfile.attackRangeM >= RANGED_FROM_M ? 'ranged' : 'melee',
    undoDepth: 0,
    inShopZone: isInShopZone(world),
    recalling: false,
  });
}

/** The hero's data that is the same for stages and the open world. */
function describeHero(
  adventure: StageRun | WorldPlayerState,
  skills: StageRun['skills'] | WorldPlayerState['heroProfile']['skills'],
  itemCooldowns: readonly number[],
) {
  const { heroId, level, hp, maxHp, mp, maxMp, shield, gold, skillPoints, kills, ...player } =
    adventure.player;
  // If there is no combat state, attack speed reads 1 and the other stats taken from it read 0.
  const stats = adventure.getCombatState()?.stats;
  // Missing spells count as 0, so that there are two entries in any case. The items follow them in
  // `cooldownsSec` and would otherwise move to other positions.
  const spellCooldowns = [player.spellCooldowns[0] ?? 0, player.spellCooldowns[1] ?? 0];
  return {
    heroId,
    level,
    hp,
    maxHp,
    mp,
    maxMp,
    shield,
    gold,
    skillPoints,
    kills,
    entityId: HERO_ID,
    team: 'blue' as const,
    cs: kills,
    deaths: Number(hp <= 0),
    assists: 0,
    wardCount: 0,
    skillLevels: SKILL_KEYS.map((slot) => player.skillRanks[slot]),
    cooldownsSec: [
      ...SKILL_KEYS.map((slot) => Math.max(0, player.cooldowns[slot])),
      ...spellCooldowns,
      ...itemCooldowns,
      0,
    ],
    skillMaxCooldownsSec: [
      ...SKILL_KEYS.map((slot) => Math.max(1, skills[slot].cooldownSec)),
      ...spellCooldowns,
    ],
    skillCosts: SKILL_KEYS.map((slot) => adventure.skillManaCost(slot)),
    skillRanges: SKILL_KEYS.map((slot) => hundredfold(skills[slot].rangeM)),
    ap: stats?.ap ?? 0,
    armor: stats?.armor ?? 0,
    mr: stats?.mr ?? 0,
    attackSpeed: stats?.as ?? 1,
    critPct: hundredfold(stats?.crit ?? 0),
    items: player.items.map((id) => (id ? getItemNumericId(id) : 0)),
    itemSlotBadges: adventure.itemStacks.map((value) =>
      value > 1 ? ({ kind: 'stacks', value } as const) : null,
    ),
    ccFlags: player.stunTimer > 0 ? STUN_BIT : 0,
  };
}

/**
 * The tick is derived from the time at 30 per second, so 2.5 seconds give tick 75. `localHeroId`
 * must equal the `entityId` set in `describeHero`; both use `HERO_ID`.
 */
function snapshotOf(modeId: string, timeSec: number, self: SelfHeroHudDetail): TouchHudSnapshot {
  return {
    tick: Math.round(30 * timeSec),
    matchTimeSec: timeSec,
    modeId,
    isLocalSession: true,
    viewerTeam: 'blue',
    fogViewMode: 'blue',
    localHeroId: HERO_ID,
    cameraMode: 'mobile',
    blueKills: self.kills,
    redKills: 0,
    blueTowers: 0,
    redTowers: 0,
    blueDragons: 0,
    redDragons: 0,
    rttMs: 0,
    fps: 0,
    units: [],
    killFeed: [],
    recommendedItems: [],
    lockedTargetId: null,
    winner: null,
    self,
  };
}
