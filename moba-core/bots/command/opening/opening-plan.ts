/*
 * Chooses the team's opening at random, weighted by its roster and its tempo skill. One number
 * from the bots' stream, mixed with the match seed and a team salt, seeds a private generator that
 * supplies all further rolls. The choices build on each other: first the kind, then its variant,
 * then the focus side, and from these the jungler's first camp. The returned plan is mutable, and
 * later opening code changes its start camp or cancels its invasion.
 */
import { laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import type { OpeningKind, OpeningPlan, OpeningVariant } from '#core/bots/command/team-plan';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { splitMix32Next } from '#core/kernel/hashing';
import type { PlayTeam } from '#core/model/basics';
import type { MapCampSite } from '#core/model/map-layout';
import type { TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Different salts give the two teams different seeds even if their draws are equal.
 */
const TEAM_SALT: Readonly<Record<PlayTeam, number>> = { blue: 2654435769, red: 2246822507 };
const WORD = 4294967296;

/**
 * Randomly chooses what the team does before the first wave. Uses one random number of the bots' stream.
 */
export function initOpeningPlan(
  world: World,
  team: PlayTeam,
  roster: readonly Unit[],
  tempoSkill: number,
  telemetry?: TelemetrySink,
): OpeningPlan {
  // Exactly one draw, whatever is chosen below. Any further draw here would shift the random
  // numbers of all later users of this stream.
  const draw = Math.floor(world.rng.ai.next() * 1000000);
  const seed = ((world.rng.seed ^ TEAM_SALT[team]) + draw) >>> 0;
  const rolls = { state: seed };
  // The order of the four rolls matters: swapping them changes the opening that a given seed
  // produces. All are taken up front, even when a later choice ignores its roll.
  const kindRoll = splitMix32Next(rolls) / WORD;
  const variantRoll = splitMix32Next(rolls) / WORD;
  const focusRoll = splitMix32Next(rolls) / WORD;
  const sideRoll = splitMix32Next(rolls) / WORD;

  const talents = countTalents(roster);
  const kind = pickKind(kindRoll, talents, roster.length, tempoSkill);
  const variant = pickVariant(kind, variantRoll, talents, tempoSkill);
  const focusSide = pickFocusSide(variant, focusRoll);
  const startsAtFocus = kind === 'lv1_invade' || variant === 'strongside_tilt';
  // Invasions and the strong-side variant start on the focus side; otherwise the jungler starts at
  // the bottom in 55 percent of cases.
  const jgStartSide = startsAtFocus ? focusSide : sideRoll < 0.55 ? 'bot' : 'top';
  const jgStartBuff = buffAt(findBuffCamp(world, team, jgStartSide));
  telemetry?.log(
    world.timeSec,
    'commander',
    `Lv1 opening: ${kind}/${variant} (${focusSide}, jg=${jgStartBuff})`,
    { team, data: { kind, variant, focusSide, jgStartSide, jgStartBuff, lv1CcCount: talents.cc } },
  );
  // Takes 16 bits of the seed, a number from 0 to 65535. It stays fixed for the whole opening, so
  // choices derived from it do not flicker between decisions.
  const variantSalt = (seed >>> 4) & 65535;
  return { kind, variant, focusSide, jgStartSide, jgStartBuff, variantSalt, invadeAborted: false };
}

/** The team's red or blue camp on one side of the map. */
export function findBuffCamp(world: World, team: PlayTeam, side: 'top' | 'bot'): MapCampSite | undefined {
  for (const camp of world.map.camps) {
    if (camp.team !== team || (camp.campType !== 'red' && camp.campType !== 'blue')) continue;
    if (laneSideOfPoint(camp.pos.x, camp.pos.y, 0) === side) return camp;
  }
  return undefined;
}

/**
 * A missing camp counts as red.
 */
export function buffAt(camp: MapCampSite | undefined): 'red' | 'blue' {
  return camp?.campType === 'blue' ? 'blue' : 'red';
}

/** Strengths of a team that decide whether it can fight at level 1. */
interface Talents {
  /** Number of heroes who can stun or catch an enemy. */
  cc: number;
  ranged: number;
  hasEngageSupport: boolean;
  hasBruiser: boolean;
}

function countTalents(roster: readonly Unit[]): Talents {
  const talents: Talents = { cc: 0, ranged: 0, hasEngageSupport: false, hasBruiser: false };
  for (const { heroId } of roster) {
    const { archetype, hasHardCc, isEngage } = getBotHeroProfile(heroId ?? '');
    // A hero with both hard crowd control and engage counts once.
    if (hasHardCc || isEngage) talents.cc++;
    if (archetype === 'marksman' || archetype === 'mage') talents.ranged++;
    if (archetype === 'support' && isEngage) talents.hasEngageSupport = true;
    if (archetype === 'fighter' || archetype === 'assassin') talents.hasBruiser = true;
  }
  return talents;
}

/**
 * Splits the roll into consecutive bands. With three cc heroes, two ranged ones, a roster of five
 * and tempo skill 0.5, rolls below 0.12 invade, those below 0.26 take lane priority and the rest
 * guard.
 */
function pickKind(roll: number, talents: Talents, rosterSize: number, tempoSkill: number): OpeningKind {
  const mayInvade = tempoSkill >= 0.45 && rosterSize >= 4 && talents.cc >= 2;
  const invade = !mayInvade ? 0 : talents.cc >= 4 ? 0.16 : talents.cc === 3 ? 0.12 : 0.08;
  const isLaneStrong = tempoSkill >= 0.32 && (talents.ranged >= 2 || talents.hasEngageSupport);
  if (roll < invade) return 'lv1_invade';
  return roll < invade + (isLaneStrong ? 0.14 : 0.08) ? 'lv1_lane_prio' : 'lv1_guard';
}

/**
 * The roll is reused with different limits for each kind. A lane-priority team without a bruiser
 * always takes the bottom bush. Guards with a tempo skill of 0.34 or more choose among four
 * variants with chances of 28, 26, 24 and 22 percent; weaker ones between two equal ones.
 */
function pickVariant(
  kind: OpeningKind,
  roll: number,
  { hasBruiser }: Talents,
  tempoSkill: number,
): OpeningVariant {
  if (kind === 'lv1_invade') return roll < 0.52 ? 'early_pincer' : 'late_invade';
  if (kind === 'lv1_lane_prio') return hasBruiser && roll >= 0.58 ? 'top_brush_cheese' : 'bot_brush_cheese';
  if (tempoSkill < 0.34) return roll < 0.5 ? 'standard_fan' : 'river_wall';
  if (roll < 0.28) return 'standard_fan';
  if (roll < 0.54) return 'river_wall';
  return roll < 0.78 ? 'strongside_tilt' : 'raptor_track';
}

/**
 * The two cheese variants fix their side; all others go to the bottom in 54 percent of cases.
 */
function pickFocusSide(variant: OpeningVariant, roll: number): 'top' | 'bot' {
  if (variant === 'top_brush_cheese') return 'top';
  return variant === 'bot_brush_cheese' || roll < 0.54 ? 'bot' : 'top';
}
