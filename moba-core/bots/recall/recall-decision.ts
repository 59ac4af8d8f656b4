/*
 * Judges whether a bot should go home at this moment and names the reason. `decideRecall` gathers
 * the situation in one `HomeCall`, which `findReason` passes through a chain of checks: first what
 * rules out every recall, then low health or mana, then the reasons that can wait. The first
 * reason that applies wins. Nothing here starts a recall or writes `_lastPlannedRecallAt`, so the
 * pause between planned recalls depends on the callers keeping that time up to date.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio, manaRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { CALM_SEC, disturbs, hasIncomingDamageOverTime } from '#core/bots/recall/recall-safety';
import { priceOfNextBigItem } from '#core/bots/shopping/build-plan';
import { isShoppingWorthwhile } from '#core/bots/shopping/shopping';
import { findSupportItem } from '#core/content/items/support-quest';
import { holdsPioneerEye } from '#core/jungle/epic/siege-pioneer';
import { distSq } from '#core/kernel/geometry';
import { turretThreatRadius } from '#core/lanes/structures/turret-reach';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

export interface RecallDecision {
  /** False if the reason is "none". */
  shouldRecall: boolean;
  /**
   * After "none", the reasons stand in the order in which they are tested. A hero with several
   * reasons reports only the first.
   */
  reason: 'none' | 'low_hp' | 'pre_objective' | 'cheater_recall' | 'gold_breakpoint';
}

/** Input for the reasons to recall. */
interface HomeCall {
  world: BotWorld;
  hero: Unit;
  team: PlayTeam;
  role: SeatRole;
  lane: LaneId;
  profile: BotDifficultyProfile;
  tactical: TacticalMap;
  enemies: readonly Unit[];
  now: number;
  health: number;
}

/** Whether the hero should recall now, and why. */
export function decideRecall(
  world: BotWorld,
  hero: Unit,
  role: SeatRole,
  lane: LaneId,
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  enemies: readonly Unit[],
): RecallDecision {
  // Neutral units have no fountain to return to. The test also narrows `hero.team` to the
  // `PlayTeam` that `HomeCall` requires.
  const reason =
    hero.team === 'neutral'
      ? 'none'
      : findReason({
          world,
          hero,
          team: hero.team,
          role,
          lane,
          profile,
          tactical,
          enemies,
          now: world.timeSec,
          health: healthRatio(hero),
        });
  return { shouldRecall: reason !== 'none', reason };
}

/**
 * Seconds after a planned recall during which only low health or mana can cause another one.
 */
const HOLD_OFF_SEC = 45;
const EXHAUSTED_MANA = 0.08;
const HURT = 0.42;
const MANA_CAUTION = 0.55;

function findReason(call: HomeCall): RecallDecision['reason'] {
  const { hero, profile, now, health } = call;
  // Ranges from 16 % health without caution to 24 % at a caution of 1; a caution of 0.5 gives 20
  // %.
  const lowHealth = 0.16 + 0.08 * profile.retreatCaution;
  // A disturbance rules out even an urgent recall. Low health only reduces the distance that
  // minions must keep.
  if (!hero.alive || hero.channelState || isDisturbed(call, health < lowHealth)) return 'none';
  // Cautious heroes also go home at up to 42 % health once their mana is nearly used up. This does
  // not count as urgent above, so minions must keep the full distance.
  const isSpent = manaRatio(hero) < EXHAUSTED_MANA && health < HURT && profile.retreatCaution >= MANA_CAUTION;
  if (health < lowHealth || isSpent) return 'low_hp';

  // Only the reasons above apply to heroes with a pioneer eye or right after another recall.
  if (holdsPioneerEye(hero, now) || now - botMemory(hero)._lastPlannedRecallAt < HOLD_OFF_SEC) return 'none';
  if (isObjectiveDue(call)) return 'pre_objective';
  if (isCheaterRecall(call)) return 'cheater_recall';
  // Only this reason gives way to a siege or to unfinished work in the lane, because gold can be
  // spent later as well.
  return isRichEnough(call) && !isSieging(call) && mayLeaveLane(call) ? 'gold_breakpoint' : 'none';
}

// ---------------------------------------------------------------- safety

const FOUNTAIN_RADIUS_SQ = 1400 * 1400;
const ENEMY_RADIUS_SQ = 1150 * 1150;
const TURRET_MARGIN = 220;
const MINION_RADIUS = 820;
const URGENT_MINION_RADIUS = 620;

/**
 * Whether a recall would be pointless, as at the own fountain, or likely to be interrupted.
 */
function isDisturbed({ world, hero, team, enemies, now }: HomeCall, isUrgent: boolean): boolean {
  const home = world.map.fountain[team];
  if (distSq(hero.x, hero.y, home.x, home.y) <= FOUNTAIN_RADIUS_SQ) return true;
  if (now - hero.lastDamagedAt < CALM_SEC || now - hero.lastHeroDamageTakenAt < CALM_SEC) return true;
  if (hasIncomingDamageOverTime(world, hero, now)) return true;
  if (enemies.some(({ alive, x, y }) => alive && distSq(x, y, hero.x, hero.y) <= ENEMY_RADIUS_SQ))
    return true;
  // Minions, monsters and summoned units count only if the team sees them, so the bot does not
  // react to hidden ones. Turrets count even when they are out of sight.
  const visibleIds = world.vision.getTeamVisibleSet(team);
  const minionRadius = isUrgent ? URGENT_MINION_RADIUS : MINION_RADIUS;
  return world.units.some((unit) => {
    if (!unit.alive || unit.team === team) return false;
    if (unit.kind !== 'turret') return disturbs(unit, hero, minionRadius) && visibleIds.has(unit.id);
    const threat = turretThreatRadius(unit, hero.radius, TURRET_MARGIN);
    return distSq(unit.x, unit.y, hero.x, hero.y) <= threat * threat;
  });
}

// ---------------------------------------------------------------- before an epic monster

const OBJECTIVE_TEMPO = 0.32;
/**
 * From this time on, a hero needs more gold (1300 instead of 900) or less health (below 48 %
 * instead of 52 %) to go home before an epic monster.
 */
const LATE_SEC = 1200;
/**
 * With fewer seconds left than this, the hero would come back too late.
 */
const SOONEST = 28;

/**
 * Whether there is time to recall and return before the next epic monster spawns, if the hero needs
 * something.
 */
function isObjectiveDue(call: HomeCall): boolean {
  const { hero, role, profile, now, health } = call;
  const isSupportEmpty = isSupportItemEmpty(call);
  const needsRest = isSupportEmpty || health < (now < LATE_SEC ? 0.52 : 0.48);
  const hasGold = hero.gold >= (now < LATE_SEC ? 900 : 1300);
  if (profile.macroTempoSkill < OBJECTIVE_TEMPO || (!needsRest && !hasGold)) return false;
  // More gold allows an earlier departure, 68 instead of 58 seconds ahead. An empty support item
  // sets 64 seconds whatever the gold, so a support with 1500 gold gets 64, not 68.
  const richWindow = hero.gold >= 1450 ? 68 : 58;
  const latest = isSupportEmpty ? 64 : richWindow;
  const isBaronDue = isPitDue(call, 'pit_baron', latest);
  // Teleport only replaces the way back to the dragon. A baron that is due sends the top laner
  // home regardless.
  const isDue = isBaronDue || (isPitDue(call, 'pit_dragon', latest) && !canTeleportToDragon(call));
  // A hero that needs rest goes without looking at the shop; one that only has gold must be able
  // to buy something worthwhile.
  return isDue && (needsRest || isShoppingWorthwhile(call.world, hero, role, profile));
}

/**
 * A living monster is not due, nor is one without a known respawn time. With a respawn at 600 and
 * `latest` at 58, the hero may leave from 542 to 572.
 */
function isPitDue({ world, now }: HomeCall, pitId: string, latest: number): boolean {
  const pit = world.jungle.getCampAliveMap().get(pitId);
  if (!pit) return false;
  if (pit.alive || pit.respawnAt === undefined) return false;
  const wait = pit.respawnAt - now;
  return wait >= SOONEST && wait <= latest;
}

const TELEPORT_UNTIL_SEC = 840;

/** The top laner stays in its lane and joins by Teleport. */
function canTeleportToDragon({ hero, role, now }: HomeCall): boolean {
  if (role !== 'top' || now >= TELEPORT_UNTIL_SEC) return false;
  // A cooldown of up to 2 seconds counts as ready, since the monster is still at least 28 seconds
  // away.
  return hero.spells?.some((spell) => spell.spellId === 's_tp' && spell.cooldownRemaining <= 2) ?? false;
}

/**
 * False without a support item. Bots with good vision control already count one remaining charge
 * as empty; a missing charge count is taken as 0.
 */
function isSupportItemEmpty({ hero, role, profile }: HomeCall): boolean {
  const item = role === 'support' ? findSupportItem(hero) : undefined;
  return item !== undefined && (item.charges ?? 0) <= (profile.visionControlSkill >= 0.55 ? 1 : 0);
}

// ---------------------------------------------------------------- the first recall

/** After pushing the first large wave into the enemy turret, a laner can recall without losing gold. */
function isCheaterRecall({ hero, role, lane, profile, tactical, now, health }: HomeCall): boolean {
  if (role !== 'top' && role !== 'mid') return false;
  if (profile.economyDiscipline < 0.65 || profile.waveControlSkill < 0.6) return false;
  if (now < 180 || now > 255 || hero.deaths > 0 || hero.gold < 450 || health < 0.45) return false;
  const { waveState, pushDepth, enemyMinions } = tactical.getWave(lane);
  // Without a crash, a wave deep in enemy territory is enough if at most one enemy minion is left
  // to push it back.
  return waveState === 'crashing_enemy_tower' || (pushDepth >= 0.24 && enemyMinions <= 1);
}

// ---------------------------------------------------------------- gold

const DISCIPLINED = 0.65;

/**
 * Either a large sum is enough whatever it buys, or a smaller one that covers the next big item. A
 * disciplined mid laner with 900 gold goes home for an item costing 900, but for one costing 1200
 * it waits until it has 1200.
 */
function isRichEnough(call: HomeCall): boolean {
  const { world, hero, role, profile, now } = call;
  // Comes first because essence is not bought with gold: neither the gold limits nor the shop
  // check below apply to it.
  if (hasEssenceToSpend(call)) return true;
  if (now < 165 || hero.totalGoldEarned <= 0) return false;
  const isDisciplined = profile.economyDiscipline >= DISCIPLINED;
  const disciplinedGold = role === 'support' ? 1400 : 1300;
  const isRich =
    hero.gold >= (isDisciplined ? disciplinedGold : 1650) ||
    (hero.gold >= (isDisciplined ? 850 : 1200) &&
      hero.gold >= priceOfNextBigItem(world, hero, role, profile, true));
  return isRich && isShoppingWorthwhile(world, hero, role, profile);
}

/** Essence alone is no reason to leave the carry more often than this. */
const ESSENCE_TRIP_SEC = 180;

/** Only the team's commander can spend essence, and no bot goes home for that of an absent player. */
function hasEssenceToSpend({ world, hero, team, role, profile, now }: HomeCall): boolean {
  const { economyDiscipline } = profile;
  if (role !== 'support' || now < 240 || economyDiscipline < 0.45) return false;
  const { spiritEssence, fallbackToDefault, lastBotDecisionAt } = world.minionDoctrine.teams[team];
  // Essence is also spent after a death or a retreat.
  const lastTripAt = Math.max(botMemory(hero)._lastPlannedRecallAt, lastBotDecisionAt);
  if (now - lastTripAt < ESSENCE_TRIP_SEC) return false;
  const isCommander = world.minionDoctrine.canHeroCommand(hero, false) && !fallbackToDefault;
  // More disciplined supports go home for a smaller amount: 250 essence from a discipline of 0.7,
  // otherwise 320.
  return isCommander && spiritEssence >= (economyDiscipline >= 0.7 ? 250 : 320);
}

const SIEGE_RADIUS_SQ = 1650 * 1650;
const SIEGE_WAVE_RADIUS_SQ = 900 * 900;
const CRUMBLING = 0.65;

/** Heroes attacking a structure that may soon fall stay there. */
function isSieging({ world, hero, team, enemies }: HomeCall): boolean {
  return world.allStructures.some((structure) => {
    if (!structure.alive || structure.team === team) return false;
    if (distSq(structure.x, structure.y, hero.x, hero.y) > SIEGE_RADIUS_SQ) return false;
    // Structures other than turrets hold the hero at any health, turrets only below 65 %.
    if (structure.kind !== 'turret' || healthRatio(structure) < CRUMBLING) return true;
    // A healthier turret is worth staying for only while no enemies are listed and an own wave is
    // there to take its shots.
    return enemies.length === 0 && hasOwnWaveAt(world, team, structure);
  });
}

function hasOwnWaveAt({ units }: World, team: PlayTeam, { x, y }: Unit): boolean {
  return units.some(
    (unit) =>
      unit.alive &&
      unit.team === team &&
      (unit.kind === 'minion' || unit.kind === 'summon') &&
      distSq(unit.x, unit.y, x, y) <= SIEGE_WAVE_RADIUS_SQ,
  );
}

const WARD_RADIUS_SQ = 750 * 750;
const CAMP_RADIUS_SQ = 950 * 950;
const LANE_CARE = 0.42;
const BUSY_RADIUS_SQ = 1200 * 1200;

/**
 * Heroes do not leave unfinished work, or a wave that the enemy turret would destroy, unless they have a
 * lot of gold.
 */
function mayLeaveLane(call: HomeCall): boolean {
  const { world, hero, team, role, lane, profile, tactical } = call;
  const visibleIds = world.vision.getTeamVisibleSet(team);
  // Work is a visible ward within 750 or, for junglers, a visible monster within 950. Even a lot
  // of gold does not override it.
  const hasWork = world.units.some((unit) => {
    if (!unit.alive || unit.team === team) return false;
    const isWard = unit.kind === 'ward' && distSq(unit.x, unit.y, hero.x, hero.y) <= WARD_RADIUS_SQ;
    const isPrey =
      role === 'jungle' &&
      unit.monsterData !== undefined &&
      distSq(unit.x, unit.y, hero.x, hero.y) <= CAMP_RADIUS_SQ;
    return (isWard || isPrey) && visibleIds.has(unit.id);
  });
  if (hasWork) return false;
  // Junglers have no wave to look after, and undisciplined bots do not care about theirs.
  if (role === 'jungle' || profile.economyDiscipline < LANE_CARE) return true;
  if (hero.gold >= (role === 'support' ? 1650 : 1950)) return true;
  const { enemyMinions, frontlineX, frontlineY, pushDepth, waveState } = tactical.getWave(lane);
  // The front must be near as well: a wave that meets far from the hero does not keep it busy.
  const isBusy = enemyMinions >= 2 && distSq(frontlineX, frontlineY, hero.x, hero.y) <= BUSY_RADIUS_SQ;
  if (isBusy) return false;
  // With three enemy minions far away and a push depth of 0.02, the hero stays until it has 1600
  // gold. With at most one enemy minion it may leave at once.
  return pushDepth >= 0.04 || waveState === 'crashing_enemy_tower' || enemyMinions <= 1 || hero.gold >= 1600;
}
