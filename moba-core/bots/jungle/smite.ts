/*
 * Decides whether a bot spends a Smite charge this turn, and on what. `trySmite` gathers the
 * circumstances once into a `Smite` record, offers it the visible large and epic monsters, and
 * turns to minions and summoned units only if no monster settled the matter. Without a usable slot
 * it tries to finish a weak epic monster with a skill instead. What must outlast a turn is kept as
 * marks on the monster, one per hero: the reaction delay and the moment its health first came
 * within Smite's damage.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { heroMark } from '#core/bots/awareness/bot-memory';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { planBuffHandoff } from '#core/bots/jungle/buff-handoff';
import { isPlayersCamp } from '#core/bots/jungle/camp-queries';
import { castWaveClearSkill } from '#core/bots/lane/wave-clear';
import { isEpicObjectiveSoon } from '#core/bots/objectives/objective-timers';
import { flashSlot, isReady, smiteCharges, smiteSlot } from '#core/bots/spells/loadout-slots';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getSmiteDamage } from '#core/content/spells/spell-cooldowns';
import { isSmiteTarget } from '#core/content/spells/spell-targets';
import { dist, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { MonsterData } from '#core/model/monsters';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Measured from centre to edge. */
const REACH = 500;

/** A ready Smite, and the circumstances of its use. */
interface Smite {
  readonly world: BotWorld;
  readonly hero: Unit;
  readonly profile: BotDifficultyProfile;
  readonly tactical: TacticalMap;
  readonly telemetry: AiTelemetry | undefined;
  /**
   * If undefined, no buff is handed over and no lane counts as a player's.
   */
  readonly allies: readonly Unit[] | undefined;
  readonly humanAllyIds: ReadonlySet<number> | undefined;
  readonly slot: number;
  readonly charges: number;
  readonly damage: number;
  /** Whether the last charge is reserved for an epic monster. */
  readonly isSaved: boolean;
  /** Whether an enemy hero could take a monster that the bot leaves alone. */
  readonly isContested: boolean;
  /**
   * Undefined for a neutral hero, for whom every unit then counts as seen.
   */
  readonly visibleIds: ReadonlySet<number> | undefined;
}

/** Runs `trySmite` with a bot's turn context. */
export function smiteIfDue(context: BotActionContext): boolean {
  const { world, hero, tier, tactical, telemetry, allies, humanAllyIds } = context;
  return trySmite(world, hero, tier, tactical, telemetry, allies, humanAllyIds);
}

/**
 * Uses Smite on a target that it would kill, with a delay that depends on the bot's difficulty. Returns
 * whether that used the turn.
 */
export function trySmite(
  world: BotWorld,
  hero: Unit,
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
  telemetry?: AiTelemetry,
  allies?: readonly Unit[],
  humanAllyIds?: ReadonlySet<number>,
): boolean {
  const visibleIds = hero.team === 'neutral' ? undefined : world.vision.getTeamVisibleSet(hero.team);
  const slot = smiteSlot(hero);
  if (slot < 0) return finishWithSkill(world, hero, profile, visibleIds);
  const charges = smiteCharges(hero);
  // These values hold for the whole turn. For example, a gank skill of 0.6 with one charge left
  // and an epic monster due soon sets `isSaved`; a second charge would clear it.
  const smite: Smite = {
    world,
    hero,
    profile,
    tactical,
    telemetry,
    allies,
    humanAllyIds,
    slot,
    charges,
    damage: getSmiteDamage(hero.level),
    isSaved: profile.gankSkill >= SAVING_SKILL && charges < 2 && isEpicObjectiveSoon(world),
    isContested: hasEnemyHeroNear(world, hero, visibleIds),
    visibleIds,
  };
  // The first monster in the order of `world.units` that gets an answer decides the turn, not the
  // nearest or the most valuable one.
  for (const unit of world.units) {
    if (unit.kind !== 'monster' || !unit.alive || !unit.monsterData || !isSeen(unit, visibleIds)) continue;
    const { isLarge, isEpic } = unit.monsterData;
    if ((!isLarge && !isEpic) || !isSeenByHero(smite, unit)) continue;
    const hasActed = considerMonster(smite, unit, unit.monsterData);
    // False is an answer too: it ends the search, so no minion is smitten after a monster for
    // which the attempt failed.
    if (hasActed !== undefined) return hasActed;
  }
  return smiteMinionOrSummon(smite);
}

const SAVING_SKILL = 0.55;
const CONTEST_RADIUS_SQ = 850 * 850;

/**
 * The distance is taken from the hero, not from the monster, so one result serves all targets of
 * the turn.
 */
function hasEnemyHeroNear(
  { heroes }: World,
  { team, x, y }: Unit,
  visibleIds: ReadonlySet<number> | undefined,
): boolean {
  for (const enemy of heroes) {
    if (!enemy.alive || enemy.team === team || !isSeen(enemy, visibleIds)) continue;
    if (distSq(x, y, enemy.x, enemy.y) <= CONTEST_RADIUS_SQ) return true;
  }
  return false;
}

function isSeen({ id }: Unit, visibleIds: ReadonlySet<number> | undefined): boolean {
  return visibleIds === undefined || visibleIds.has(id);
}

/**
 * Sight shared by the team is not enough while the hero is nearsighted; then the hero must see the
 * monster itself.
 */
function isSeenByHero({ world, hero }: Smite, monster: Unit): boolean {
  if (!hasCc(hero, 'nearsight')) return true;
  const { vision, units, timeSec, getUnit } = world;
  return vision.canSpecificViewerSeeUnit(hero, monster, units, timeSec, getUnit);
}

// ---------------------------------------------------------------- without a smite

const FINISH_SKILL = 0.75;
/**
 * Both health limits must hold. With 5000 maximum health the share decides, at 550; with 10000 the
 * fixed limit of 900 does.
 */
const FINISH = { share: 0.11, health: 900, range: 820 };

/** Uses a skill to finish an epic monster that is nearly dead. */
function finishWithSkill(
  world: World,
  hero: Unit,
  { objectiveSetupSkill }: BotDifficultyProfile,
  visibleIds: ReadonlySet<number> | undefined,
): boolean {
  if (objectiveSetupSkill < FINISH_SKILL || !hero.skills || !isLearnedAndReady(hero.skills.Q)) return false;
  for (const unit of world.units) {
    if (!unit.monsterData?.isEpic || !unit.alive || !isSeen(unit, visibleIds)) continue;
    if (unit.hp > FINISH.health || healthRatio(unit) > FINISH.share) continue;
    if (distSq(hero.x, hero.y, unit.x, unit.y) > FINISH.range * FINISH.range) continue;
    // A cast that fails does not end the search, so another epic monster may still be tried.
    if (castWaveClearSkill(world, hero, unit)) return true;
  }
  return false;
}

function isLearnedAndReady(skill: SkillSlotState): boolean {
  return skill.rank > 0 && isReady(skill);
}

// ---------------------------------------------------------------- monsters

const DELAY_SHARE = 0.85;
const RESCUE_HEALTH = 0.26;
/** Minimum damage per second that a monster is assumed to take. */
const LEAST_FALL = 120;

/** Returns whether the monster used up the turn; undefined lets the caller check the next one. */
function considerMonster(smite: Smite, monster: Unit, data: MonsterData): boolean | undefined {
  const { world, hero, profile, tactical, damage } = smite;
  const { isEpic } = data;
  // Must come before the check of the reach, which would drop a monster that only Flash can bring
  // into range.
  if (isEpic && stealAcrossGap(smite, monster)) return true;
  const reach = REACH + monster.radius;
  if (distSq(hero.x, hero.y, monster.x, monster.y) > reach * reach || isLeftAlone(smite, monster, isEpic)) {
    return undefined;
  }
  const now = world.timeSec;
  // The longest delay, if the random factor stays below 1: an error of 200 ms gives 0.17 s.
  const reactionSec = (profile.smiteErrorMs / 1000) * DELAY_SHARE;
  // Drawn once per monster and hero. A new draw every turn would let one low number end the wait
  // early.
  const delay = heroMark(monster, '_smiteDelay_', hero.id, () =>
    Math.max(0, reactionSec * world.rng.ai.next()),
  );
  // Monsters slightly above Smite's damage are first hit with a skill. Health is read again
  // afterwards, so the charge is kept if the skill has not brought the monster low enough yet or
  // has already killed it.
  if (isEpic && profile.gankSkill >= OPENER_SKILL) {
    const opener = findOpener(hero);
    if (opener && monster.hp > damage && monster.hp <= damage + estimateBurst(hero, opener)) {
      castWaveClearSkill(world, hero, monster, true);
      return monster.alive && monster.hp <= damage && castSmite(smite, monster);
    }
  }
  if (monster.hp > damage) {
    // Above the killing range a charge is only spent to save a hero below 26% health from the
    // monster that is attacking it; epic monsters are excluded.
    const isRescue = !isEpic && healthRatio(hero) < RESCUE_HEALTH && data.aggroTargetId === hero.id;
    return isRescue ? castSmite(smite, monster) : undefined;
  }
  // The mark keeps the first moment within killing range, so later turns measure the wait from
  // there.
  const crossedAt = heroMark(monster, '_smiteCrossedAt_', hero.id, () => now);
  const bossDps = isEpic ? (tactical.blackboard.bossDps.get(monster.id)?.emaDps ?? 0) : 0;
  // Waiting is cut short if the monster could die before the delay is over. With 600 damage, a
  // delay of 0.1 s and a boss losing 1000 health per second, Smite is due at once from 500 health
  // down.
  const isDue = now - crossedAt >= delay || monster.hp <= damage - Math.max(bossDps, LEAST_FALL) * delay;
  return isDue ? castSmite(smite, monster) : undefined;
}

const NEEDY_HEALTH = 0.3;

/**
 * Whether Smite is saved for something better or the monster left to an ally. Nothing is left to enemies.
 */
function isLeftAlone(smite: Smite, monster: Unit, isEpic: boolean): boolean {
  const { world, hero, tactical, allies, humanAllyIds, isSaved, isContested } = smite;
  // Has to stay first, since a contested monster overrides every reason below, including a saved
  // charge.
  if (isContested) return false;
  // A hero at 30% health or less may use even the saved charge.
  if (!isEpic && isSaved && healthRatio(hero) > NEEDY_HEALTH) return true;
  if (!isEpic && isPlayersCamp(world, hero.team as PlayTeam, monster.monsterData!.campId)) return true;
  return (
    allies !== undefined && planBuffHandoff(world, hero, monster, allies, humanAllyIds, tactical) !== null
  );
}

function castSmite({ world, hero, telemetry, slot }: Smite, target: Unit): boolean {
  const order = { type: 'Cast', slot, targetKind: 'unit', targetId: target.id } as const;
  const { ok } = world.applyUnitCommand(hero, order);
  // Counted only when the world accepted the order, so refused casts do not distort the
  // statistics.
  if (ok) telemetry?.incHero(hero.id, 'smitesUsed');
  return ok;
}

const STEAL = { gankSkill: 0.8, flashSkill: 0.45, reach: 850, health: 1.02, flash: 400, landing: 180 };

/** Uses Flash to get to an epic monster that enemies are about to kill, and smites it. */
function stealAcrossGap(smite: Smite, monster: Unit): boolean {
  const { world, hero, profile, damage, isContested } = smite;
  // Only skilled bots take the risk, and only with a visible enemy hero near.
  if (!isContested || profile.gankSkill < STEAL.gankSkill || profile.dodgeFlashProb < STEAL.flashSkill) {
    return false;
  }
  const distance = dist(hero.x, hero.y, monster.x, monster.y);
  if (distance <= REACH + monster.radius || distance > STEAL.reach + monster.radius) return false;
  // The monster may have 2% more health than Smite deals, as others are expected to be hitting it.
  const slot = monster.hp <= STEAL.health * damage ? flashSlot(hero) : -1;
  if (slot < 0) return false;
  // Flash covers at most 400 and stops 180 short of the monster's centre: from 700 away it moves
  // 400, from 550 only 370.
  const { x, y } = pointTowards(hero, monster, Math.min(STEAL.flash, distance - STEAL.landing));
  if (!world.applyUnitCommand(hero, { type: 'Cast', slot, targetKind: 'point', x, y }).ok) return false;
  // The result is ignored because Flash has already used the turn, even if the smite is refused.
  castSmite(smite, monster);
  return true;
}

// ---------------------------------------------------------------- using a skill before Smite

const OPENER_SKILL = 0.6;

/**
 * Q is preferred; E serves only while Q is not learned or not ready.
 */
function findOpener({ skills }: Unit): SkillSlotState | undefined {
  if (!skills) return undefined;
  if (isLearnedAndReady(skills.Q)) return skills.Q;
  return isLearnedAndReady(skills.E) ? skills.E : undefined;
}

/**
 * A rough estimate, the same for every hero and rounded to the nearest whole number. Rank 3 with
 * 100 attack damage and no ability power gives 70 + 105 + 85 = 260.
 */
function estimateBurst({ stats }: Unit, { rank }: SkillSlotState): number {
  return Math.floor(70 + 35 * rank + 0.85 * stats.ad + 0.55 * stats.ap + 0.5);
}

// ---------------------------------------------------------------- minions and summoned units

const SPARE_CHARGE_SEC = 60;

function smiteMinionOrSummon(smite: Smite): boolean {
  const { world, hero, charges, damage, isSaved, visibleIds } = smite;
  // Here a single charge is kept for an epic monster due within a minute, whatever the bot's
  // skill.
  if (isSaved || (charges < 2 && isEpicObjectiveSoon(world, SPARE_CHARGE_SEC))) return false;
  const isGuest = isInPlayersLane(smite);
  for (const unit of world.units) {
    // River plants and fruit are also summoned units, but neutral.
    if ((unit.kind !== 'minion' && unit.kind !== 'summon') || unit.team === 'neutral') continue;
    if (!unit.alive || !unit.selectable || unit.hp > damage) continue;
    const reach = REACH + unit.radius;
    if (distSq(hero.x, hero.y, unit.x, unit.y) > reach * reach || !isSeen(unit, visibleIds)) continue;
    // In a player's lane only minions are spared; summoned units may still be smitten.
    if (unit.kind === 'minion' && isGuest) continue;
    if (isSmiteTarget(hero, unit)) return castSmite(smite, unit);
  }
  return false;
}

const LANER_RADIUS = 1250;

/** In the early game, the last hits of a lane belong to the player there. */
function isInPlayersLane({ world, hero, allies, humanAllyIds }: Smite): boolean {
  if (!isLaningPhase(world) || !allies) return false;
  return allies.some(
    (ally) => ally.alive && humanAllyIds?.has(ally.id) && isWithin(ally, hero, LANER_RADIUS),
  );
}
