/*
 * Defines a hero with a burning spell on one target, a shield with haste, a ring that hurts on
 * touch, and a pull followed by a teleport. Each commit function works out its amount from rank
 * and stats and hands the rest to the world: the burn lives on as a buff, the ring as an area
 * whose ticks call back into this module. The only changing state kept here is the ring's record
 * of next hit times. In R the order matters, as the pull is centred on the place the caster is
 * about to leave.
 */
import { VAGNER } from '#core/heroes/data/heroes/vagner';
import { buildHeroWithKit } from '#core/heroes/kits/hero-kit';
import { giveBuff } from '#core/heroes/kits/kit-buffs';
import {
  applyKitCc,
  giveShield,
  magicOnHit,
  markGround,
  spellDamage,
  strikeWithSkill,
  valueAtRank,
} from '#core/heroes/kits/kit-effects';
import { aimedUnit, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import { TICK_DT, TIME_SLACK } from '#core/model/basics';
import type { HeroDefinition, SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { skills } = VAGNER;
/** Closer than this to the centre there is no direction in which to pull a unit. */
const MIN_PULL_DIST = 1e-6;

/** A mage who burns his targets, creates a ring of fire, and pulls enemies in while teleporting away. */
export function buildVagnerHeroDef(): HeroDefinition {
  return buildHeroWithKit(VAGNER, {
    roles: ['法师', '坦克'],
    passive: magicOnHit(VAGNER.passive),
    skills: {
      Q: () => ({ onCommit: ignite }),
      W: () => ({
        indicator: { shape: 'selfAoe', radius: VAGNER.collisionRadius },
        onCommit: shieldAndHurry,
      }),
      E: () => ({ onCommit: lightRing }),
      R: () => ({
        targetType: 'direction',
        isMobility: true,
        indicator: { shape: 'selfAoe', radius: skills.R.radius, range: skills.R.range },
        onCommit: swapPlaces,
      }),
    },
  });
}

/**
 * The burn of each caster is a single buff, refreshed by further hits. The hit itself counts as the first
 * tick.
 */
function ignite(ctx: SkillCommitContext): void {
  const { world, caster, rank } = ctx;
  const target = aimedUnit(ctx);
  if (!target || !isValidSkillTarget(caster, target)) return;
  const { id, burnDuration } = skills.Q;
  const amount = spellDamage(skills.Q, rank, caster);
  const hasLanded = strikeWithSkill(world, {
    source: caster,
    target,
    amount,
    damageType: 'magical',
    sourceKey: id,
  });
  // A hit that did not land, or that killed the target, leaves no burn.
  if (!hasLanded || !target.alive) return;
  // The caster's id in the key lets the burns of two casters run side by side. A burnDuration of 4
  // gives the hit now and 3 ticks a second apart, the first one second from now, so 4 portions of
  // damage in all. Each tick repeats the amount of the hit.
  const burn = {
    key: `vagner_q_burn_${caster.id}`,
    duration: burnDuration,
    cleansableSpellDebuff: true,
    dot: {
      interval: 1,
      nextTickAt: world.timeSec + 1,
      remainingTicks: burnDuration - 1,
      damagePerTick: amount,
      damageType: 'magical',
      isAbility: true,
    },
  } as const;
  giveBuff(world, caster, burn, target);
}

function shieldAndHurry({ world, caster, rank }: SkillCommitContext): void {
  const { id, numbers, apRatio, hasteDuration, hasteAmount } = skills.W;
  const amount = valueAtRank(numbers.shields, rank) + apRatio * caster.stats.ap;
  // Shield and haste are given the same duration, so that they end together unless the shield is
  // used up first.
  giveShield(world, caster, { key: id, amount, duration: hasteDuration });
  giveBuff(world, caster, {
    key: 'vagner_w_haste',
    duration: hasteDuration,
    modifiers: { msPct: hasteAmount },
  });
  // Brings the haste into his stats now, without waiting for a later recalculation.
  world.recalcUnitStats(caster);
}

/** Burns units that touch the ring, with a pause between hits; the inside is safe. */
function lightRing({ world, caster, rank }: SkillCommitContext): void {
  // The burning band reaches from radius minus width out to radius: 400 and 60 would give a band
  // from 340 to 400.
  const { radius, width, burnDuration, numbers } = skills.E;
  const amount = spellDamage(skills.E, rank, caster);
  // Maps a unit's id to the earliest time of its next hit. Each cast makes its own map, so two
  // rings do not share the pause between hits.
  const nextHitAt = new Map<number, number>();
  world.primitives.spawnArea(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key: 'vagner_e_zone',
    shape: 'ring',
    x: caster.x,
    y: caster.y,
    dirX: cos(caster.facing),
    dirY: sin(caster.facing),
    radius,
    innerRadius: radius - width,
    durationSec: burnDuration,
    tickIntervalSec: TICK_DT,
    // The area ticks at every TICK_DT, so a unit that steps into the ring is burnt without waiting
    // for a shared beat; the map then spaces the hits for each unit by itself.
    onTick: (units, area) => {
      // The slack keeps a rounding error in the time from delaying a hit by a whole tick.
      const now = world.timeSec + TIME_SLACK;
      if (now >= area.expireAt) return;
      for (const unit of units) {
        if (!isValidSkillTarget(caster, unit) || now < (nextHitAt.get(unit.id) ?? 0)) continue;
        // Set before the damage and whatever its result, so a hit that is fully absorbed uses up
        // the pause too. With an interval of 1, a hit at 10.0 bars the next until 11.0.
        nextHitAt.set(unit.id, world.timeSec + numbers.hitIntervalSec);
        burn(world, caster, unit, amount);
      }
    },
  });
}

function burn(world: World, caster: Unit, unit: Unit, amount: number): void {
  const { id, slowDuration, slowAmount } = skills.E;
  const { postMitigationDamage, triggeredRevive } = world.dealDamage({
    source: caster,
    target: unit,
    amount,
    damageType: 'magical',
    isAbility: true,
    isAoE: true,
    isDoT: true,
    sourceKey: id,
  });
  // No slow for a unit that died, lost nothing after mitigation or was revived by this very hit.
  if (!unit.alive || postMitigationDamage <= 0 || triggeredRevive) return;
  const slow = { duration: slowDuration, magnitude: slowAmount, key: 'vagner_e_slow' };
  applyKitCc(world, caster, unit, { type: 'slow', ...slow });
}

/** Pulls all nearby enemies to the caster's position and teleports the caster away. */
function swapPlaces(ctx: SkillCommitContext): void {
  const { world, caster, rank, angle } = ctx;
  const { radius, range, numbers } = skills.R;
  // Kept from before the teleport, because the search, the pull and the landing point are all
  // measured from here.
  const { x, y } = caster;
  markGround(ctx, { key: 'vagner_r_origin', x, y, radius, durationSec: numbers.originSec });
  const amount = spellDamage(skills.R, rank, caster);
  // Loops over a copy, as damage inside the loop may change the world's list.
  for (const unit of [...world.getUnits()]) {
    if (!isValidSkillTarget(caster, unit) || dist(x, y, unit.x, unit.y) > radius) continue;
    drawTo(world, caster, unit, { x, y, amount });
  }
  // The damage above may have led to his own death, and a dead caster must not teleport.
  if (!caster.alive) return;
  world.primitives.executeBlink(
    world.getPrimCtx(),
    caster,
    x + cos(angle) * range,
    y + sin(angle) * range,
    range,
  );
}

function drawTo(
  world: World,
  caster: Unit,
  unit: Unit,
  { x, y, amount }: { x: number; y: number; amount: number },
): void {
  const { postMitigationDamage, triggeredRevive } = world.dealDamage({
    source: caster,
    target: unit,
    amount,
    damageType: 'magical',
    isAbility: true,
    isAoE: true,
    sourceKey: skills.R.id,
  });
  // Measured after the damage, from where the unit stands now. It is both the length of the pull
  // and the divisor that gives the direction a length of 1: a unit 300 to the right of the centre
  // gets direction (-1, 0) and distance 300, which ends at the centre.
  const distance = dist(x, y, unit.x, unit.y);
  // The last test also keeps the divisions below from dividing by zero.
  if (!unit.alive || postMitigationDamage <= 0 || triggeredRevive || distance < MIN_PULL_DIST) return;
  world.primitives.applyDisplace(world.getPrimCtx(), unit, {
    mode: 'pull',
    dirX: (x - unit.x) / distance,
    dirY: (y - unit.y) / distance,
    distance,
    durationSec: skills.R.numbers.pullSec,
    sourceId: caster.id,
  });
}
