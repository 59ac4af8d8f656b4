import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { tryAllyTargetedSkill } from '#core/bots/skills/ally-skills';
import { tryCombo } from '#core/bots/skills/combo';
import { castDirectionalSkill, castPointSkill } from '#core/bots/skills/guarded-casts';
import { getKitSkillRecord, isSkillReady, skillCastRange } from '#core/bots/skills/skills';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { dist, isWithin, pointTowards } from '#core/kernel/geometry';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Skills that strong bots use while they are doing something else. */

// ---------------------------------------------------------------- while retreating

const DASH_SKILL = 0.5;
const COVER_SKILL = 0.8;
/** A pursuer who is this close to being in range justifies a dash. */
const CHASER_MARGIN = 300;
const COVER_RADIUS = 700;

/** A pursued hero dashes away or slows its pursuers with skills. */
export function coverRetreat({ seat, context, canMove }: BrainTurn): boolean {
  const { hero, tier, visibleEnemies } = context;
  if (!seat.retreating || hero.castState || tier.kiteCancelPct < DASH_SKILL) return false;
  const chaser = findNearest(visibleEnemies, hero);
  if (!chaser) return false;
  const isOnHeels = isWithin(hero, chaser, chaser.stats.range + CHASER_MARGIN);
  if (isOnHeels && canMove && dashAway(context, chaser)) return true;
  if (tier.kiteCancelPct < COVER_SKILL || !isWithin(hero, chaser, COVER_RADIUS)) return false;
  return castFromHere(context, chaser);
}

const BASIC_SKILLS: readonly SkillKey[] = ['Q', 'W', 'E'];
const LEAST_GAIN = 150;

/** In the direction in which the hero is running. */
function dashAway({ world, hero, team }: BotActionContext, chaser: Unit): boolean {
  const way = hero.moveWaypoints[0] ?? world.map.fountain[team];
  const lead = dist(hero.x, hero.y, chaser.x, chaser.y);
  for (const slot of BASIC_SKILLS) {
    if (getKitSkillRecord(hero, slot)?.behavior !== 'dash' || !isSkillReady(world, hero, slot)) continue;
    const skill = hero.skills![slot];
    const { targetType } = skill.def;
    if (targetType !== 'direction' && targetType !== 'ground') continue;
    const { x, y } = pointTowards(hero, way, skillCastRange(skill));
    if (dist(x, y, chaser.x, chaser.y) < lead + LEAST_GAIN) continue;
    const cast = targetType === 'direction' ? castDirectionalSkill : castPointSkill;
    if (cast(world, hero, slot, x, y)) return true;
  }
  return false;
}

// ---------------------------------------------------------------- while doing other things

const FREE_SHOT_SKILL = 0.92;

/**
 * The strongest bots use skills on any enemy in range, whatever they are doing. Laners have their own rules
 * for trades.
 */
export function takeFreeShot({ context, focusTarget, order }: BrainTurn): boolean {
  const { hero, tier } = context;
  if (!focusTarget || tier.pokeSpacingSkill < FREE_SHOT_SKILL || hero.castState) return false;
  return order !== 'LANING' && castFromHere(context, focusTarget);
}

function castFromHere(context: BotActionContext, enemy: Unit): boolean {
  return tryCombo({ ...combatContextOf(context, enemy), keepsDistance: true });
}

// ---------------------------------------------------------------- for allies

const SUPPORT_SEC = 0.55;

/** Heals and shields allies outside of fights. */
export function supportAllies({ context, now, focusTarget, mustStay }: BrainTurn): boolean {
  const { world, hero, allies } = context;
  const memory = botMemory(hero);
  if ((focusTarget && !mustStay) || now - memory._lastOocSupportAt < SUPPORT_SEC) return false;
  memory._lastOocSupportAt = now;
  return tryAllyTargetedSkill(world, hero, allies);
}
