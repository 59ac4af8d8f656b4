/*
 * Hands out what a team earns from each objective: gold, buffs, vision, dragon souls and the
 * pioneer eye. Each reward function changes hero or jungle state first and ends with
 * reportObjective, which emits the event for the kill. Team gold goes through payTeam and comes on
 * top of the killer's own reward. The dragon counts and souls stored on the jungle manager are
 * read again by the upkeep and hit effects, which also look up the elder buff by its key.
 */
import { grantGold, grantXp } from '#core/combat/rewards';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { DRAGON_PIT } from '#core/jungle/camp/camps';
import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';
import type { JungleManager } from '#core/jungle/jungle-manager';
import type { MonsterDeath } from '#core/jungle/rewards/monster-rewards';
import { distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { GoldReason, ObjectiveKillEvent, ObjectiveType } from '#core/model/match-events';
import type { DragonElement } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { isHeroOf } from '#core/model/unit-kinds';
import type { StatModifiers } from '#core/model/unit-stats';

// What a team gets for killing the river crab, the dragons, the rift pioneer and the baron.

const SHRINE = { sec: 90, sightRadius: 1500, radius: 520, everySec: 0.25, hasteSec: 1.2, msPct: 0.3 };
const CRAB_VISION_SCORE = 1.5;
const MOST_DRAGON_STACKS = 4;
const ELDER_DAMAGE_MULT = 1.1;
/**
 * The radius limits the search for a substitute holder; a living killer gets the eye at any
 * distance.
 */
const EYE = { radius: 1200, sec: 240 };
/** The baron's buff grows with every minute after its first spawn time. */
const BARON_BONUS = {
  fromMinute: 20,
  lastMinute: 40,
  ad: { base: 24, perMinute: 1.2 },
  ap: { base: 40, perMinute: 2 },
};

/** Leaves an area in the river that gives vision, and speed to the team. */
export function rewardCrab(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { monster, data, killer, timeSec, vision } = death;
  // The shrine appears at the crab's spawn point, not where it happened to die.
  const { spawnX: x, spawnY: y } = data;
  vision.addTempVisionZone({
    team,
    x,
    y,
    radius: SHRINE.sightRadius,
    expireAt: timeSec + SHRINE.sec,
    isTrueSight: false,
    isCrabShrine: true,
  });
  const { lastPrimitives: primitives, lastPrimCtx: primCtx } = jungle;
  // Without a primitive system there is no speed area, but vision, score and event still follow.
  if (primitives && primCtx) {
    primitives.spawnArea(primCtx, {
      ownerId: killer?.id ?? monster.id,
      team,
      key: 'crab_speed_shrine',
      shape: 'circle',
      x,
      y,
      radius: SHRINE.radius,
      durationSec: SHRINE.sec,
      tickIntervalSec: SHRINE.everySec,
      targetFilter: 'ally',
      onTick: (units) => {
        // The callback outlives this call and reads the time from the captured context on each
        // tick, so that object has to be kept current.
        for (const unit of units) if (unit.alive && unit.kind === 'hero') hasten(unit, primCtx.timeSec);
      },
    });
  }
  if (killer?.kind === 'hero') killer.visionScore += CRAB_VISION_SCORE;
  reportObjective(death, team, 'crab');
}

/**
 * One object serves all hastened heroes, so it must not be changed through a buff.
 */
const SHRINE_HASTE: StatModifiers = { msPct: SHRINE.msPct };

/**
 * The area ticks every 0.25 seconds and each tick renews a buff of 1.2 seconds. The speed
 * therefore holds without gaps inside and fades soon after leaving.
 */
function hasten(hero: Unit, now: number): void {
  applyBuff(hero, {
    key: 'crab_shrine_haste',
    sourceId: hero.id,
    now,
    duration: SHRINE.hasteSec,
    modifiers: SHRINE_HASTE,
  });
}

/** Adds the dragon to the team's count. The fourth one grants a soul, after which elder dragons spawn. */
export function rewardDragon(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { data, units, timeSec } = death;
  const { dragonElement: element } = data;
  // A dragon without an element gives nothing: no count, no team gold and no event.
  if (!element) return;
  const { soulAt, elderDelaySec } = JUNGLE_CONFIG.dragons;
  const counts = jungle.teamDragonCounts[team];
  // Both counters rise before the soul check, so the dragon that completes the set counts towards
  // it.
  counts[element]++;
  jungle.teamDragonTotal[team]++;
  let soul: DragonElement | undefined;
  // The null check keeps a team's first soul: later dragons raise the counts but cannot replace
  // it.
  if (jungle.teamDragonTotal[team] >= soulAt && jungle.teamDragonSoul[team] === null) {
    // An element that was locked for the match takes precedence over the team's own counts.
    soul = jungle.lockedSoulElement ?? mostFrequentElement(counts, element);
    jungle.teamDragonSoul[team] = soul;
    jungle.elderModeActive = true;
    const pit = jungle.camps.get(DRAGON_PIT);
    // Replaces the respawn time of the pit, as the death has already been recorded at this point.
    if (pit) pit.respawnAt = timeSec + elderDelaySec;
  }
  payTeam(jungle, death, team, JUNGLE_CONFIG.camps.dragon.teamGold, 'dragon_team');
  for (const hero of units) {
    if (!isHeroOf(hero, team)) continue;
    // A fifth dragon of one element still shows 4 stacks, although the team count goes on to 5.
    markHero(hero, `buff_dragon_${element}`, timeSec, Math.min(MOST_DRAGON_STACKS, counts[element]));
    // Only the cloud soul has a permanent stat here, 10 % speed. The other marks carry no
    // modifiers.
    if (soul) markHero(hero, `buff_dragon_soul_${soul}`, timeSec, 1, soul === 'cloud' ? { msPct: 0.1 } : {});
    hero.dirtyStats = true;
  }
  // The soul field is left out of the event, not set to undefined, when none was granted.
  reportObjective(death, team, 'dragon', { element, ...(soul ? { dragonSoulGranted: soul } : undefined) });
}

/** In a tie, the last element taken wins, then the order of the elements. */
function mostFrequentElement(
  counts: Readonly<Record<DragonElement, number>>,
  last: DragonElement,
): DragonElement {
  let best = last;
  // The strict comparison makes a tie keep the current best: with fire 2 and ocean 2 after an
  // ocean dragon, the result is ocean.
  for (const element of JUNGLE_CONFIG.dragons.elements) if (counts[element] > counts[best]) best = element;
  return best;
}

/** A permanent buff that shows the team's dragons. */
function markHero(hero: Unit, key: string, now: number, stacks: number, modifiers: StatModifiers = {}): void {
  // No duration is passed, and the flag set below keeps the mark when the hero dies.
  applyBuff(hero, { key, sourceId: hero.id, now, modifiers });
  const buff = findBuffByKey(hero, key);
  if (!buff) return;
  // The stacks are overwritten with the team's count, so a hero shows the right number however
  // often the buff was applied before.
  buff.stacks = stacks;
  buff.maxStacks = key.startsWith('buff_dragon_soul_') ? 1 : MOST_DRAGON_STACKS;
  buff.persistThroughDeath = true;
}

export function rewardElderDragon(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { units, timeSec: now } = death;
  const { durationSec: duration } = JUNGLE_CONFIG.buffs.elder;
  payTeam(jungle, death, team, JUNGLE_CONFIG.camps.elder.teamGold, 'elder_team');
  for (const hero of units) {
    // Dead heroes get the team gold above but miss the buff, also after they respawn.
    if (!hero.alive || !isHeroOf(hero, team)) continue;
    const modifiers = { outgoingDamageMult: ELDER_DAMAGE_MULT };
    applyBuff(hero, { key: 'buff_elder', sourceId: hero.id, now, duration, modifiers });
  }
  reportObjective(death, team, 'elder_dragon');
}

/** Gives the pioneer eye to the killer or, if that hero is dead, to the nearest one. */
export function rewardPioneer(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { killer, timeSec } = death;
  payTeam(jungle, death, team, JUNGLE_CONFIG.camps.herald.teamGold, 'pioneer_team');
  const holder = killer?.kind === 'hero' && killer.alive ? killer : nearestHero(death, team);
  if (holder) {
    holder.customState.hasPioneerEye = true;
    // A kill at 500 seconds gives the eye until 740; a late kill is cut off at the baron's first
    // spawn time.
    holder.customState.pioneerEyeExpireAt = Math.min(timeSec + EYE.sec, jungle.mode.baronFirstSpawnSec);
  }
  reportObjective(death, team, 'pioneer');
}

function nearestHero({ monster, units }: MonsterDeath, team: PlayTeam): Unit | undefined {
  let nearest: Unit | undefined;
  // Starts at the squared search radius, so heroes farther than 1200 from the monster are never
  // chosen, and the result is undefined if nobody is closer.
  let nearestSq = EYE.radius * EYE.radius;
  for (const unit of units) {
    if (!unit.alive || !isHeroOf(unit, team)) continue;
    const distanceSq = distSq(monster.x, monster.y, unit.x, unit.y);
    // An equal distance passes, so of two equally near heroes the later one in the list wins.
    if (distanceSq > nearestSq) continue;
    nearest = unit;
    nearestSq = distanceSq;
  }
  return nearest;
}

export function rewardBaron(jungle: JungleManager, death: MonsterDeath, team: PlayTeam): void {
  const { units, events, tick, timeSec: now } = death;
  const { durationSec: duration, ad: mostAd, ap: mostAp } = JUNGLE_CONFIG.buffs.baron;
  const { teamGold, teamXp } = JUNGLE_CONFIG.camps.baron;
  const { fromMinute, lastMinute, ad, ap } = BARON_BONUS;
  // Holds the time between minutes 20 and 40. At 1830 seconds it yields 10.5 minutes, for 24 +
  // 12.6 = 36.6, rounded to 37 attack damage, and 40 + 21 = 61 ability power, unless the
  // configured maximum is lower.
  const minutes = Math.max(0, Math.min(lastMinute, now / 60) - fromMinute);
  const modifiers = {
    ad: Math.min(mostAd, Math.round(ad.base + ad.perMinute * minutes)),
    ap: Math.min(mostAp, Math.round(ap.base + ap.perMinute * minutes)),
  };
  payTeam(jungle, death, team, teamGold, 'baron_team');
  for (const hero of units) {
    if (!hero.alive || !isHeroOf(hero, team)) continue;
    grantXp(hero, teamXp, events, tick, now, jungle.mode.xpMult);
    applyBuff(hero, { key: 'buff_baron', sourceId: hero.id, now, duration, modifiers });
  }
  reportObjective(death, team, 'baron');
}

/** Includes dead heroes. */
function payTeam(
  jungle: JungleManager,
  { units, events, tick, timeSec }: MonsterDeath,
  team: PlayTeam,
  gold: number,
  reason: GoldReason,
): void {
  for (const unit of units) {
    if (isHeroOf(unit, team)) grantGold(unit, gold, reason, events, tick, timeSec, jungle.mode.goldMult);
  }
}

/**
 * The killer's id may belong to a minion or structure, while the team is passed in separately.
 * Spreading undefined adds no key, so the optional fields are missing when they do not apply.
 */
function reportObjective(
  { monster, killer, events, tick, timeSec, sourceKey }: MonsterDeath,
  killerTeam: PlayTeam,
  objectiveType: ObjectiveType,
  dragon?: Pick<ObjectiveKillEvent, 'element' | 'dragonSoulGranted'>,
): void {
  events.emit({
    type: 'ObjectiveKill',
    tick,
    timeSec,
    objectiveType,
    ...dragon,
    killerId: killer?.id ?? null,
    killerTeam,
    objectiveUnitId: monster.id,
    ...(sourceKey === undefined ? undefined : { lethalCauseId: sourceKey }),
    ...(sourceKey === 's_smite' ? { lethalIsSmite: true } : undefined),
  });
}
