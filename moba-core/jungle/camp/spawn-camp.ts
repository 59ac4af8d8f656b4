/*
 * Fills a jungle camp or pit with monsters. The entry point picks a path by camp type: ordinary
 * camps are built from table rows, while the crab, the dragons, the pioneer and the baron have a
 * function of their own that works out scaled stats. These paths end in one shared function, which
 * builds the monster record, has the callbacks create the unit and adds its id to the camp. A call
 * also moves match state forward (the camp's flag, the dragon elements and count, the pioneer
 * count) and may draw from the random stream, so repeating it is not harmless.
 */
import { CAMP_MONSTERS, type CampMonsterRow } from '#core/jungle/camp/camp-table';
import type { JungleCamp } from '#core/jungle/camp/camps';
import { MOST_PIONEERS } from '#core/jungle/camp/camps';
import { DRAGON_ELEMENT_PROFILES, JUNGLE_CONFIG, scaleCampMonsterStats } from '#core/jungle/jungle-config';
import type { JungleManager } from '#core/jungle/jungle-manager';
import { buildMonsterBaseStats } from '#core/jungle/monster/monster-stats';
import { cos, sin } from '#core/kernel/deterministic-math';
import { clamp } from '#core/kernel/geometry';
import type { Xoshiro128Random } from '#core/kernel/random-streams';
import { fixRecordLayout } from '#core/kernel/record-shape';
import type { MonsterData } from '#core/model/monsters';
import type { DragonElement } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { JungleCallbacks } from '#core/model/world-contexts';

/** Dragons and pioneers are scaled to at least this hero level. */
const OBJECTIVE_LEVEL = 6;
/**
 * Upper end of the level clamps below: at most 17 steps above level 1 for the crab, and 12 above
 * level 6 for elemental dragons and pioneers.
 */
const MOST_LEVEL = 18;
/**
 * Caps the attack after its growth over time has been added and rounded.
 */
const MOST_BARON_DAMAGE = 520;

/** Spawns all monsters of a camp or pit. Pits may have none at this time of the match. */
export function spawnCamp(
  jungle: JungleManager,
  camp: JungleCamp,
  timeSec: number,
  rng: Xoshiro128Random,
  callbacks: JungleCallbacks,
): void {
  // Has to be read before the next line sets the flag; otherwise a first spawn would count as a
  // return and be scaled to the heroes' level.
  const isReturning = camp.spawnedOnce;
  // Set even if the baron pit then stays empty.
  camp.spawnedOnce = true;
  const averageLevel = averageHeroLevel(callbacks.getUnits());
  switch (camp.campType) {
    case 'crab':
      spawnCrab(camp, averageLevel, callbacks);
      break;
    case 'dragon':
      // An elder dragon uses no random number and leaves the count of elemental dragons alone.
      if (jungle.elderModeActive) spawnElderDragon(camp, timeSec, callbacks);
      else spawnElementalDragon(jungle, camp, averageLevel, rng, callbacks);
      break;
    case 'baron_pit':
      spawnBaronPit(jungle, camp, averageLevel, timeSec, callbacks);
      break;
    default: {
      // The first monsters of an ordinary camp are level 1 however late they come. Later ones
      // follow the average level, which is passed on unrounded.
      const scale = scaleCampMonsterStats(isReturning ? averageLevel : 1);
      // A camp type without rows in the table spawns nothing instead of failing.
      for (const row of CAMP_MONSTERS[camp.campType] ?? []) spawnRow(camp, row, scale, callbacks);
    }
  }
}

/** Includes dead heroes; 1 when there are none. */
export function averageHeroLevel(units: readonly Unit[]): number {
  // The result can be a fraction: heroes at levels 7 and 8 give 7.5. Callers that need whole
  // levels round it themselves.
  let sum = 0;
  let count = 0;
  for (const unit of units) {
    if (unit.kind !== 'hero') continue;
    sum += unit.level;
    count++;
  }
  // Without the check, a match with no heroes would give 0 / 0, and the NaN would spread into the
  // monsters' stats.
  return count > 0 ? sum / count : 1;
}

// ---------------------------------------------------------------- camps

function spawnRow(
  camp: JungleCamp,
  row: CampMonsterRow,
  { hpMult, adMult, xpMult }: ReturnType<typeof scaleCampMonsterStats>,
  callbacks: JungleCallbacks,
): void {
  // Monsters from the table are small unless their row says otherwise. The shared spawn function
  // assumes the opposite, so isLarge has to be passed on explicitly.
  const { name, monsterType, isLarge = false, resistance, leashRadius, gold, xp } = row;
  const f = camp.facing;
  // One monster for each place. Places are offsets relative to the camp's facing, turned into map
  // axes below: with facing 0, a place of [100, 50] ends up at x + 100 and y - 50.
  for (const [forward, side] of row.places) {
    const baseStats = buildMonsterBaseStats(
      Math.round(row.hp * hpMult),
      Math.round(row.ad * adMult),
      resistance,
      resistance,
      row.attackSpeed,
      row.collisionRadius,
      undefined,
      row.range,
      row.windupPct,
    );
    // Experience is scaled along with health and attack, but gold is not. Negative rewards in a
    // row count as 0.
    spawnMonster(camp, name, baseStats, callbacks, {
      monsterType,
      isLarge,
      leashRadius,
      spawnX: camp.x + Math.round(cos(f) * forward + sin(f) * side),
      spawnY: camp.y + Math.round(sin(f) * forward - cos(f) * side),
      goldReward: Math.max(0, gold),
      xpReward: Math.round(Math.max(0, xp) * xpMult),
    });
  }
}

/**
 * Scales with the level from the first spawn on, unlike the ordinary camps. Health and rewards
 * grow, attack does not. An average of 7.5 rounds to 8, which is 7 steps: 1526 more health, 28
 * more gold and 21 more experience.
 */
function spawnCrab(camp: JungleCamp, averageLevel: number, callbacks: JungleCallbacks): void {
  const { hp, ad, attackSpeed, gold, xp } = JUNGLE_CONFIG.camps.crab;
  // One is taken off after the clamp, so level 1 adds nothing and the steps stay within 0 to 17.
  const steps = clamp(Math.round(averageLevel), 1, MOST_LEVEL) - 1;
  const baseStats = buildMonsterBaseStats(Math.round(hp + 218 * steps), ad, 42, 42, attackSpeed, 65, 450);
  spawnMonster(camp, '河道蟹仙', baseStats, callbacks, {
    monsterType: 'crab',
    leashRadius: 1500,
    goldReward: Math.round(gold + 4 * steps),
    xpReward: Math.round(xp + 3 * steps),
  });
}

// ---------------------------------------------------------------- dragon pit

function spawnElementalDragon(
  jungle: JungleManager,
  camp: JungleCamp,
  averageLevel: number,
  rng: Xoshiro128Random,
  callbacks: JungleCallbacks,
): void {
  // The draw comes first because the profile below depends on the element. It also counts this
  // dragon, so it must happen once per spawn.
  const dragonElement = drawElement(jungle, rng);
  const { hp, ad, gold, xp } = JUNGLE_CONFIG.camps.dragon;
  const { attackSpeed, adMult, windupPct } = DRAGON_ELEMENT_PROFILES[dragonElement];
  // An average of 4 gives 0 steps, 9.4 gives 3, and 18 gives 12.
  const steps = clamp(Math.round(averageLevel), OBJECTIVE_LEVEL, MOST_LEVEL) - OBJECTIVE_LEVEL;
  // Growth in attack is added before the element's multiplier, so the multiplier affects it too.
  // Three steps add 1140 health, and 10.5 attack before that multiplier.
  const baseStats = buildMonsterBaseStats(
    Math.round(hp + 380 * steps),
    Math.round((ad + 3.5 * steps) * adMult),
    21,
    30,
    attackSpeed,
    120,
    300,
    320,
    windupPct,
  );
  // The element is stored in the monster's data as well as in its name; the dragon's skills read
  // it from the data.
  spawnMonster(camp, `元素灵龙(${dragonElement})`, baseStats, callbacks, {
    monsterType: 'dragon',
    isEpic: true,
    dragonElement,
    leashRadius: 950,
    goldReward: gold,
    xpReward: Math.round(xp + 15 * steps),
  });
}

/**
 * The first three dragons have different elements; all later ones share the third one's. Uses one random
 * number for each of the first three and none afterwards.
 */
function drawElement(jungle: JungleManager, rng: Xoshiro128Random): DragonElement {
  const { elements, riftAfter } = JUNGLE_CONFIG.dragons;
  // This is the manager's own array, not a copy, so the push below is what remembers an element
  // for the next dragon.
  const { firstTwoDragonElements: seen } = jungle;
  // Once an element is locked the whole draw is skipped, which leaves the random stream untouched.
  let element = jungle.lockedSoulElement;
  if (!element) {
    const unseen = elements.filter((candidate) => !seen.includes(candidate));
    // Falls back to all elements when none is unseen, so that the draw has something to pick from.
    const candidates = unseen.length > 0 ? unseen : elements;
    // The index has to stay below the length, so this relies on the upper bound of int being
    // exclusive.
    element = candidates[rng.int(0, candidates.length)]!;
    // dragonsSpawned still excludes this dragon. With riftAfter at 3, counts 0 and 1 add to the
    // seen elements and count 2 locks the element.
    if (jungle.dragonsSpawned < riftAfter - 1) seen.push(element);
    else jungle.lockedSoulElement = element;
  }
  // Raised after the comparison above, and for dragons with a locked element too.
  jungle.dragonsSpawned++;
  return element;
}

/**
 * Grows with match time instead of hero level. Health starts 5800 below the configured value and
 * catches up with it at 25 minutes (290 * 20). At 30 minutes it is 1450 above, with 50 extra
 * attack.
 */
function spawnElderDragon(camp: JungleCamp, timeSec: number, callbacks: JungleCallbacks): void {
  const { hp, ad, attackSpeed, gold, xp } = JUNGLE_CONFIG.camps.elder;
  const minutes = timeSec / 60;
  const baseStats = buildMonsterBaseStats(
    Math.round(hp - 5800 + 290 * Math.max(0, minutes - 5)),
    Math.round(ad + 5 * Math.max(0, minutes - 20)),
    120,
    70,
    attackSpeed,
    130,
    300,
    350,
  );
  spawnMonster(camp, '远古巨龙', baseStats, callbacks, {
    monsterType: 'elder_dragon',
    isEpic: true,
    leashRadius: 950,
    goldReward: gold,
    xpReward: xp,
  });
}

// ---------------------------------------------------------------- baron pit

function spawnBaronPit(
  jungle: JungleManager,
  camp: JungleCamp,
  averageLevel: number,
  timeSec: number,
  callbacks: JungleCallbacks,
): void {
  // There are three outcomes: a baron, a pioneer, or an empty pit when the pioneers are used up or
  // their time is over.
  const { baronFirstSpawnSec, pioneerDespawnSec } = jungle.mode;
  // Checked first, so from this second on the baron takes the pit even if a pioneer spawn is left.
  if (timeSec >= baronFirstSpawnSec) spawnBaron(camp, timeSec, callbacks);
  else if (jungle.pioneerSpawnsDone < MOST_PIONEERS && timeSec < pioneerDespawnSec) {
    // Counts spawns, not kills, so a pioneer that nobody slays uses up its turn as well.
    jungle.pioneerSpawnsDone++;
    // A later pioneer replaces the id of the earlier one.
    jungle.pioneerUnitId = spawnPioneer(camp, averageLevel, callbacks).id;
  }
}

/**
 * Returns the unit because the pit has to record its id.
 */
function spawnPioneer(camp: JungleCamp, averageLevel: number, callbacks: JungleCallbacks): Unit {
  const { hp, ad, attackSpeed, gold, xp } = JUNGLE_CONFIG.camps.herald;
  const steps = clamp(Math.round(averageLevel), OBJECTIVE_LEVEL, MOST_LEVEL) - OBJECTIVE_LEVEL;
  // The half point makes the rounded attack rise by 12 and 13 in turn: a configured 100 stays 100
  // at 0 steps, then becomes 112 and 125.
  const baseStats = buildMonsterBaseStats(
    Math.round(hp + 550 * steps),
    Math.round(ad - 0.5 + 12.5 * steps),
    60,
    50,
    attackSpeed,
    120,
    320,
    220,
  );
  return spawnMonster(camp, '裂隙先锋', baseStats, callbacks, {
    monsterType: 'pioneer',
    isEpic: true,
    leashRadius: 920,
    goldReward: gold,
    xpReward: xp,
  });
}

/**
 * Grows with match time, not hero level. Health equals the configured value at 20 minutes, when
 * attack starts to rise as well. At 25 minutes that makes 900 more health and 50 more attack, as
 * long as the cap allows it.
 */
function spawnBaron(camp: JungleCamp, timeSec: number, callbacks: JungleCallbacks): void {
  const { hp, ad, attackSpeed, gold, xp } = JUNGLE_CONFIG.camps.baron;
  const minutes = timeSec / 60;
  const baseStats = buildMonsterBaseStats(
    Math.round(hp - 3600 + 180 * minutes),
    Math.min(MOST_BARON_DAMAGE, Math.round(ad + 10 * Math.max(0, minutes - 20))),
    120,
    70,
    attackSpeed,
    150,
    0,
    700,
  );
  spawnMonster(camp, '九渊大龙', baseStats, callbacks, {
    monsterType: 'baron',
    isEpic: true,
    leashRadius: 900,
    goldReward: gold,
    xpReward: xp,
  });
}

// ---------------------------------------------------------------- shared by all

type SpawnFields = Pick<MonsterData, 'monsterType' | 'leashRadius' | 'goldReward' | 'xpReward'> &
  Partial<Pick<MonsterData, 'isLarge' | 'isEpic' | 'spawnX' | 'spawnY' | 'dragonElement'>>;

/** Creates a large, passive monster in the middle of its camp, unless the fields say otherwise. */
function spawnMonster(
  camp: JungleCamp,
  name: string,
  baseStats: UnitBaseStats,
  callbacks: JungleCallbacks,
  fields: SpawnFields,
): Unit {
  // The same position serves as the monster's stored spawn point and as the place where the unit
  // appears, so the two agree from the start.
  const { monsterType, spawnX = camp.x, spawnY = camp.y } = fields;
  // Fields without a value are still written out as undefined, so all monsters' records have the
  // same keys in the same order. The threat table is new for each monster and must not be shared.
  const monsterData: MonsterData = {
    campId: camp.campId,
    monsterType,
    isLarge: fields.isLarge ?? true,
    isEpic: fields.isEpic ?? false,
    leashRadius: fields.leashRadius,
    goldReward: fields.goldReward,
    xpReward: fields.xpReward,
    dragonElement: fields.dragonElement,
    spawnX,
    spawnY,
    campX: camp.x,
    campY: camp.y,
    spawnFacing: camp.facing,
    aggroTargetId: null,
    lastDamagedByHeroAt: -999,
    resetting: false,
    resetUntargetableUntil: 0,
    skillTimer1: monsterType === 'blue_main' || monsterType === 'red_main' ? 7 : 6,
    skillTimer2: 6,
    skillTimer3: 5,
    patience: 100,
    threatTable: new Map(),
    phase: 1,
    wakeRoarDone: false,
    attackCount: 0,
    eyeOpenUntil: -999,
    eyeCooldownUntil: 0,
    crabPatrolDir: 1,
    lastAttackerId: null,
    aggroSwitchCount: 0,
    lastAttackDealtAt: -999,
    resetPhase: 'none',
    lastTargetSwitchAt: undefined,
    patienceGraceUntil: undefined,
    inCampSince: undefined,
    softResetUntil: undefined,
    animAction: undefined,
    animActionUntil: undefined,
  };
  fixRecordLayout(monsterData, ['phase', 'attackCount', 'aggroSwitchCount', 'crabPatrolDir']);
  const monster = callbacks.spawnMonsterUnit({ name, x: spawnX, y: spawnY, baseStats, monsterData });
  // The facing is not among the values given to the callback, so it is set on the finished unit.
  monster.facing = camp.facing;
  // The id exists only once the unit does. A camp with several places collects one id per monster
  // here.
  camp.aliveIds.add(monster.id);
  return monster;
}
