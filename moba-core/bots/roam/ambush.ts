/*
 * Lets a bot hide in a bush, wait for enemies and strike when one comes close. The first call that
 * finds a good bush stores the ambush in the bot memory, and later calls continue it until prey
 * appears, time runs out or the situation turns bad. The plan is also posted on the team's
 * blackboard, where a retreating ally can use it to lead a pursuer there. A separate estimate
 * tells whether an ambush would be worthwhile, using the same bush search but starting nothing.
 */
import { type AmbushState, botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import type { AmbushBushChoice } from '#core/bots/awareness/places/bushes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { standStill } from '#core/bots/movement/standing';
import { tryCombo } from '#core/bots/skills/combo';
import { controlWardSlot } from '#core/bots/spells/loadout-slots';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { hasReadyTrinket, placeWard, sweep } from '#core/bots/vision/ward-items';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const LEAST_SKILL = 0.24;
const LURKERS: ReadonlySet<BotArchetype> = new Set(['assassin', 'mage', 'support', 'fighter']);

/** Waits in a bush on the enemies' path, removes their vision of it, and attacks whoever comes close. */
export function tryBushAmbush(context: BotActionContext): boolean {
  // A false result leaves the turn free for other actions; true means that the ambush has used it.
  if (!isWaitingInAmbush(context)) return false;
  const ambush = botMemory(context.hero)._ambushState;
  return ambush ? keepAmbush(context, ambush) : layAmbush(context);
}

function isWaitingInAmbush({ hero, role, tier }: BotActionContext): boolean {
  const { archetype, hasHardCc } = getBotHeroProfile(hero.heroId ?? '');
  // Marksmen are excluded first, so neither the jungle role nor hard crowd control can bring them
  // back in.
  if (tier.bushAmbushSkill < LEAST_SKILL || archetype === 'marksman') return false;
  return LURKERS.has(archetype) || role === 'jungle' || hasHardCc;
}

// ---------------------------------------------------------------- waiting in the bush

const GIVE_UP = { health: 0.48, enemies: 3 };
const SPRING = { least: 700, margin: 190 };
const WARD_RANGE_SQ = 650 * 650;
const IN_PLACE_SQ = 145 * 145;
const DENIAL_SKILL = 0.42;

function keepAmbush(context: BotActionContext, ambush: AmbushState): boolean {
  const { world, hero, tier, visibleEnemies, telemetry, moveTo, attackUnit } = context;
  const { x, y, expiresAt } = ambush;
  const isOver = world.timeSec >= expiresAt || healthRatio(hero) < GIVE_UP.health;
  // Three visible enemies end the ambush even if one of them is already within reach, as this
  // comes before the search for prey.
  if (isOver || visibleEnemies.length >= GIVE_UP.enemies) return giveUp(context);

  const prey = findPrey(hero, visibleEnemies);
  if (prey) {
    // The state is cleared before the attack, so the next call does not send the hero back into
    // the bush.
    giveUp(context);
    telemetry.incHero(hero.id, 'ambushesTriggered');
    if (!tryCombo(combatContextOf(context, prey))) attackUnit(prey.id);
    return true;
  }
  const ward = findEnemyWard(context, ambush);
  if (ward) {
    const isInReach = distSq(hero.x, hero.y, ward.x, ward.y) <= WARD_RANGE_SQ;
    // An enemy ward has given the bush away. It is attacked if it is within 650 and no enemy is in
    // sight; otherwise waiting there is pointless.
    if (visibleEnemies.length > 0 || !isInReach) return giveUp(context);
    attackUnit(ward.id);
    return true;
  }
  // Until the hero is within 145 of the chosen spot it keeps walking, and vision is not dealt with
  // yet.
  if (distSq(hero.x, hero.y, x, y) > IN_PLACE_SQ) {
    moveTo(x, y, true);
    return true;
  }
  if (tier.visionControlSkill >= DENIAL_SKILL) denyVision(context, ambush);
  standStill(context);
  return true;
}

/** Always returns false, because the turn can be used for something else. */
function giveUp({ hero }: BotActionContext): false {
  botMemory(hero)._ambushState = undefined;
  return false;
}

/** The first enemy close enough to be attacked from the bush. */
export function findPrey(hero: Unit, enemies: readonly Unit[]): Unit | undefined {
  // A hero with a range of 550 springs at 740, while one with a range of 150 still uses 700.
  const reach = Math.max(SPRING.least, hero.stats.range + SPRING.margin);
  // The order of the list decides, not the distance: with two enemies in reach, the earlier one is
  // returned.
  return enemies.find(
    ({ alive, selectable, x, y }) => alive && selectable && distSq(hero.x, hero.y, x, y) <= reach * reach,
  );
}

const WATCHED_SQ = 420 * 420;

/** A known enemy ward that sees into the bush. */
function findEnemyWard(
  { world, team }: BotActionContext,
  { bushId, x, y }: { bushId: number } & Vec2,
): Unit | undefined {
  // Wards the team cannot see are left out, so the bot does not act on knowledge it should not
  // have.
  const visibleIds = world.vision.getTeamVisibleSet(team);
  return world.units.find(
    (ward) =>
      ward.kind === 'ward' &&
      ward.alive &&
      ward.team !== team &&
      (ward.bushId === bushId || distSq(ward.x, ward.y, x, y) <= WATCHED_SQ) &&
      visibleIds.has(ward.id),
  );
}

const WARDED_SQ = 320 * 320;

/** Uses a control ward or sweep to block the enemy's vision of the bush. */
function denyVision({ world, hero, team, telemetry }: BotActionContext, { bushId, x, y }: AmbushState): void {
  const memory = botMemory(hero);
  // One success is enough for an ambush; layAmbush resets the flag when the next one starts.
  if (memory._ambushVisionDenied) return;
  const slot = controlWardSlot(hero);
  const isWarded = world.units.some(
    (ward) =>
      ward.alive &&
      ward.team === team &&
      ward.wardData?.kind === 'control' &&
      (ward.bushId === bushId || distSq(ward.x, ward.y, x, y) <= WARDED_SQ),
  );
  // An own control ward nearby already does the job, so none is spent.
  if (isWarded) {
    memory._ambushVisionDenied = true;
  } else if (slot >= 0) {
    // The flag takes the result of the attempt, so a failed placement is tried again on a later
    // turn. The sweep below works the same way.
    memory._ambushVisionDenied = placeWard(world, hero, slot, x, y);
    if (memory._ambushVisionDenied) telemetry.incHero(hero.id, 'wardsPlaced');
  } else if (hasReadyTrinket(world, hero, 't_red')) {
    memory._ambushVisionDenied = sweep(world, hero);
  }
}

// ---------------------------------------------------------------- starting an ambush

const FROM_SEC = 240;
const LEAST_HEALTH = 0.62;
const MOST_ENEMIES = 2;
const PAUSE_SEC = 55;
const BUSH_RADIUS = 1350;
const MOST_DANGER = 1.55;
const WAIT_SEC = 3.2;
const LONGEST_SEC = 5.5;

export function isReadyToLurk({
  world: { timeSec: now },
  hero,
  tier,
  visibleEnemies,
}: BotActionContext): boolean {
  // Requires 240 seconds of game time and at least 55 seconds since the last ambush began.
  if (tier.bushAmbushSkill < LEAST_SKILL || now < FROM_SEC || now - botMemory(hero)._lastAmbushAt < PAUSE_SEC)
    return false;
  return healthRatio(hero) >= LEAST_HEALTH && visibleEnemies.length <= MOST_ENEMIES;
}

function layAmbush(context: BotActionContext): boolean {
  const { world, hero, lane, tier, tactical, telemetry, moveTo } = context;
  if (!isReadyToLurk(context)) return false;
  // A skill of 0.5 gives a chance of 45% per attempt, and the cap is 88%. A failed roll does not
  // start the pause of 55 seconds, so the bot may roll again on its next turn.
  if (world.rng.ai.next() > Math.min(0.88, 0.9 * tier.bushAmbushSkill)) return false;

  const bush = findHidingPlace(context);
  if (!bush || !willSomebodyCome(context, bush)) return false;

  const now = world.timeSec;
  const memory = botMemory(hero);
  const { bushId, x, y } = bush;
  const way = dist(hero.x, hero.y, x, y);
  // Time to walk there plus 3.2 seconds of waiting, at most 5.5 in all. At a speed of 350, a way
  // of 350 gives 4.2 seconds, while a way of 900 would give about 5.8 and is cut. The lower bound
  // of 300 keeps a slowed or immobile hero from dividing by a tiny speed or zero.
  const expiresAt = now + Math.min(LONGEST_SEC, way / Math.max(300, hero.stats.ms) + WAIT_SEC);
  memory._ambushState = { bushId, x, y, startedAt: now, expiresAt };
  memory._ambushVisionDenied = false;
  memory._lastAmbushAt = now;
  // Allies read this plan when choosing a refuge. The hero is listed as a participant so that it
  // does not flee to its own ambush.
  tactical.blackboard.ambushPlan = {
    leaderId: hero.id,
    bushId,
    pos: { x, y },
    lane,
    participants: [hero.id],
    createdAt: now,
    expiresAt,
  };
  telemetry.incHero(hero.id, 'ambushesStarted');
  moveTo(x, y, true);
  return true;
}

function findHidingPlace(context: BotActionContext): AmbushBushChoice | undefined {
  const { world, hero, tactical, visibleEnemies } = context;
  const focus = pickFocus(hero, visibleEnemies);
  const bush = tactical.findBestAmbushBush(world, focus.x, focus.y, BUSH_RADIUS);
  // The search is centred on the focus point, which can be shifted away from the hero, so the
  // distance to the hero itself is checked too.
  if (!bush || !isWithin(hero, bush, BUSH_RADIUS)) return undefined;
  const isUnsafe =
    context.isUnsafeUnderEnemyTurret(bush.x, bush.y) || tactical.sampleDanger(bush.x, bush.y) > MOST_DANGER;
  // A bush watched by a known enemy ward is rejected from the start, since keepAmbush would have
  // to deal with that ward at once.
  return isUnsafe || findEnemyWard(context, bush) ? undefined : bush;
}

/**
 * An enemy 1000 away moves the centre of the search 450 towards it. The first living enemy between
 * 520 and 1850 is used, and without one the hero's own position.
 */
const FOCUS = { from: 520, to: 1850, share: 0.45 };

/** A point slightly towards the enemy who may come. */
function pickFocus({ x, y }: Unit, enemies: readonly Unit[]): Vec2 {
  for (const enemy of enemies) {
    const distance = dist(x, y, enemy.x, enemy.y);
    if (!enemy.alive || distance < FOCUS.from || distance > FOCUS.to) continue;
    return { x: x + FOCUS.share * (enemy.x - x), y: y + FOCUS.share * (enemy.y - y) };
  }
  return { x, y };
}

const COMING = { from: 450, to: 1700, stillSpeed: 40, stillRange: 1150, cosine: 0.22 };
const EXPECTED = { skill: 0.45, confidence: 0.48, from: 420, to: 1500 };

/**
 * Accepts a visible enemy on its way or, for more skilled bots, a sufficiently confident
 * prediction of an unseen one between 420 and 1500 from the bush.
 */
function willSomebodyCome({ tier, tactical, visibleEnemies }: BotActionContext, bush: Vec2): boolean {
  if (visibleEnemies.some((enemy) => enemy.alive && isComing(enemy, bush))) return true;
  if (tier.bushAmbushSkill < EXPECTED.skill) return false;
  return tactical.blackboard.fogBelief.predictedEnemies.some(({ x, y, confidence }) => {
    const distance = dist(x, y, bush.x, bush.y);
    return confidence >= EXPECTED.confidence && distance >= EXPECTED.from && distance <= EXPECTED.to;
  });
}

/** Whether the enemy is walking to the bush or already near it. */
function isComing({ x, y, vx, vy }: Unit, bush: Vec2): boolean {
  const distance = dist(x, y, bush.x, bush.y);
  // An enemy closer than 450 is refused, as there would be no time to hide before it arrives.
  if (distance < COMING.from || distance > COMING.to) return false;
  const speed = Math.sqrt(vx * vx + vy * vy);
  // A nearly motionless enemy has no useful direction, so its distance alone decides, with a
  // shorter limit of 1150.
  if (speed < COMING.stillSpeed) return distance <= COMING.stillRange;
  // Compares the cosine without dividing. An enemy 1000 away at speed 300 needs a product of at
  // least 66000, which means approaching the bush at 66 per second or more.
  return (bush.x - x) * vx + (bush.y - y) * vy >= COMING.cosine * speed * distance;
}

// ---------------------------------------------------------------- whether it is worth it

const COMPANY_RANGE = 1850;
/** How far ahead the enemy's path is assumed to be straight, and how close to the bush it must pass. */
const WALK = { sec: 3, passing: 600 };

/**
 * Whether an enemy is about to walk past a bush that the hero can reach first, without being outnumbered
 * there. Has no side effects.
 */
export function isAmbushPromising(context: BotActionContext): boolean {
  const { hero, allies, visibleEnemies } = context;
  // An enemy that sees the hero now would watch it walk into the bush, so the surprise would be
  // lost.
  if (!isWaitingInAmbush(context) || visibleEnemies.some((enemy) => isInViewOf(context, enemy))) return false;
  const bush = findHidingPlace(context);
  if (!bush) return false;
  if (countWithin(visibleEnemies, bush, COMPANY_RANGE) > countWithin(allies, bush, COMPANY_RANGE))
    return false;
  const way = dist(hero.x, hero.y, bush.x, bush.y);
  // The same enemy must meet all three conditions. The last one lets the hero arrive first: with a
  // way of 500, the enemy must be more than 1100 from the bush.
  return visibleEnemies.some(
    (enemy) => isComing(enemy, bush) && willPass(enemy, bush) && !isWithin(enemy, bush, way + WALK.passing),
  );
}

/** As far as the hero can know: enemy wards are not taken into account. */
function isInViewOf({ world, hero }: BotActionContext, enemy: Unit): boolean {
  // A hero standing in a bush counts as unseen here, whatever the enemy's distance.
  if (hero.bushId > 0 || !isWithin(enemy, hero, enemy.visionRadius)) return false;
  return !world.vision.segmentHitsStaticWall(enemy.x, enemy.y, hero.x, hero.y);
}

/**
 * Looks at the enemy's position after 3 seconds. Walking straight at the bush at speed 300, an
 * enemy 1200 away ends up 300 from it and qualifies; one 1700 away is still 800 short and does
 * not.
 */
function willPass({ x, y, vx, vy }: Unit, bush: Vec2): boolean {
  return dist(x + WALK.sec * vx, y + WALK.sec * vy, bush.x, bush.y) <= WALK.passing;
}
