/*
 * Arranges who gets the buff of a blue or red camp. offerBuff writes a short-lived plan to the
 * team's blackboard, takeBuffHandoff sends the named recipient to the camp, and planBuffHandoff
 * tells the jungler for whom to leave the monster. That last step also works without a plan, by
 * looking for a suitable ally nearby. The plan is the only state they share, and it ends by
 * expiring or when the recipient finds nothing left to take.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { type BuffHandoffPlan, liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { isCampKnownAlive } from '#core/bots/jungle/jungle-camps';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import type { BotArchetype } from '#core/heroes/profiles/bot-hero-profile';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The blue buff is meant for mages, the red one for marksmen, and both for human players who want them. */

type BuffType = BuffHandoffPlan['buffType'];

const ARCHETYPES: Readonly<Record<BuffType, BotArchetype>> = { blue: 'mage', red: 'marksman' };
/**
 * Game time in seconds from which bots and human players are considered.
 */
const FROM_SEC = { bots: 360, people: 150 };

/**
 * A unit without a hero id is looked up with an empty one.
 */
function wantsBuff({ heroId = '' }: Unit, buffType: BuffType): boolean {
  return getBotHeroProfile(heroId).archetype === ARCHETYPES[buffType];
}

function hasBuff(hero: Unit, buffType: BuffType, now: number): boolean {
  return hasLiveBuff(hero, `buff_${buffType}`, now);
}

const AT_BUFF = 650;
const NEAR_BUFF_SQ = 860 * 860;

/** The ally to whom the jungler should leave a monster's buff. */
export function planBuffHandoff(
  world: World,
  jungler: Unit,
  monster: Unit,
  allies: readonly Unit[],
  humanAllyIds?: ReadonlySet<number>,
  tactical?: TacticalMap,
): Unit | null {
  const buffType = buffOf(monster);
  if (!buffType || jungler.team === 'neutral') return null;
  // The monster data must exist here, because buffOf only names a buff for a unit that has it.
  const { campId } = monster.monsterData!;
  const camp = world.map.camps.find(({ id }) => id === campId);
  // Buffs of a known camp that is not the jungler's own are never left to anyone.
  if (camp && camp.team !== jungler.team) return null;

  const now = world.timeSec;
  const plan = liveNote(tactical?.blackboard.buffHandoff, now);
  // A promised recipient comes first, but only if it is alive and within 650 units. Otherwise the
  // search below decides.
  if (plan?.campId === campId && plan.recipientId !== jungler.id) {
    const recipient = world.getUnit(plan.recipientId);
    if (recipient?.alive && isWithin(recipient, monster, AT_BUFF)) return recipient;
  }
  // The first suitable ally in list order wins, not the nearest one.
  for (const ally of allies) {
    if (!ally.alive || ally === jungler) continue;
    if (distSq(ally.x, ally.y, monster.x, monster.y) > NEAR_BUFF_SQ) continue;
    const isHitting = ally.autoAttack.targetId === monster.id;
    // A human player gets the buff from 150 seconds on, or earlier by already attacking the
    // monster.
    if (humanAllyIds?.has(ally.id) && (now >= FROM_SEC.people || isHitting)) return ally;
    if (now >= FROM_SEC.bots && wantsBuff(ally, buffType) && !hasBuff(ally, buffType, now)) return ally;
  }
  return null;
}

function buffOf({ monsterData }: Unit): BuffType | undefined {
  if (monsterData?.monsterType === 'blue_main') return 'blue';
  return monsterData?.monsterType === 'red_main' ? 'red' : undefined;
}

const CALLING_TEMPO_SKILL = 0.45;
const RECIPIENT_HEALTH = 0.45;
const RECIPIENT_RANGE = 3200;
const PERSON_BONUS = 600;
const HANDOFF_SEC = 15;

/** Tells the ally who needs the buff to come to the camp. */
export function offerBuff(context: BotActionContext, { id, team, campType, pos }: MapCampSite): void {
  const { world, hero, tier, tactical, allies, humanAllyIds } = context;
  const now = world.timeSec;
  // The offer is limited to the team's own camps and to bots with enough sense of tempo.
  if (now < FROM_SEC.bots || tier.macroTempoSkill < CALLING_TEMPO_SKILL || team !== hero.team) return;
  // A live plan is not replaced, so an ally on its way keeps its claim.
  if ((campType !== 'blue' && campType !== 'red') || liveNote(tactical.blackboard.buffHandoff, now)) return;
  let recipient: Unit | undefined;
  let least = RECIPIENT_RANGE;
  for (const ally of allies) {
    if (!ally.alive || ally === hero || healthRatio(ally) < RECIPIENT_HEALTH) continue;
    const isPerson = humanAllyIds.has(ally.id);
    // Human players are asked whatever their archetype, but nobody who still has the buff is.
    if ((!isPerson && !wantsBuff(ally, campType)) || hasBuff(ally, campType, now)) continue;
    // A person 3500 units away counts as 2900 and so beats a bot at 3000. The bonus also stretches
    // the farthest allowed distance to just under 3800.
    const way = dist(ally.x, ally.y, pos.x, pos.y) - (isPerson ? PERSON_BONUS : 0);
    if (way >= least) continue;
    recipient = ally;
    least = way;
  }
  if (!recipient) return;
  // The position is copied, so the plan does not share the camp's own object.
  tactical.blackboard.buffHandoff = {
    campId: id,
    buffType: campType,
    pos: { x: pos.x, y: pos.y },
    junglerId: hero.id,
    recipientId: recipient.id,
    createdAt: now,
    expiresAt: now + HANDOFF_SEC,
  };
}

// ---------------------------------------------------------------- taking it

const STRIKE_RANGE_SQ = 620 * 620;

/** Walks to a buff that the jungler leaves to this hero, and takes it. */
export function takeBuffHandoff({
  world,
  hero,
  team,
  tactical,
  moveTo,
  attackUnit,
}: BotActionContext): boolean {
  const { blackboard } = tactical;
  const plan = liveNote(blackboard.buffHandoff, world.timeSec);
  // Everyone but the named recipient leaves the plan untouched.
  if (plan?.recipientId !== hero.id) return false;
  const { campId, pos } = plan;
  if (isCampKnownAlive(world, team, campId)) {
    // The hero walks until it is within 620 units and only then looks for the monster.
    if (distSq(hero.x, hero.y, pos.x, pos.y) > STRIKE_RANGE_SQ) {
      moveTo(pos.x, pos.y);
      return true;
    }
    // Smaller monsters of the same camp are passed over, since buffOf names no buff for them.
    const buff = world.units.find(
      (unit) => unit.alive && unit.monsterData?.campId === campId && buffOf(unit) !== undefined,
    );
    if (buff) {
      attackUnit(buff.id);
      return true;
    }
  }
  // The camp is not known to be alive or its buff monster was not found, so the plan is dropped
  // and a new offer becomes possible.
  blackboard.buffHandoff = null;
  return false;
}
