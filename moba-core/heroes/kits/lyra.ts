/*
 * Builds the definition of a hero who throws a splitting projectile, shields allies and roots
 * enemies. Q travels as homing missiles and deals its damage when they arrive, while W, E and R
 * act on units directly at commit. The two area skills collect units by distance first and then
 * let target checks decide what happens to them. The module keeps no state between casts.
 */
import { LYRA } from '#core/heroes/data/heroes/lyra';
import { aimedAtAlly, buildHeroWithKit } from '#core/heroes/kits/hero-kit';
import {
  applyKitCc,
  creditAllySupport,
  giveShield,
  magicOnHit,
  markGround,
  spellDamage,
  strikeWithSkill,
  valueAtRank,
} from '#core/heroes/kits/kit-effects';
import { aimedUnit, isValidAllyHero, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { dist } from '#core/kernel/geometry';
import type { HeroDefinition, SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { skills } = LYRA;

/** A support who shields allies and hits groups of enemies. */
export function buildLyraHeroDef(): HeroDefinition {
  return buildHeroWithKit(LYRA, {
    roles: ['辅助', '法师'],
    passive: magicOnHit(LYRA.passive),
    skills: {
      // The target is tested here and again on commit, since it may have become invalid in
      // between.
      Q: () => ({ canCast: isAimedAtEnemy, onCommit: throwShuttle }),
      W: () => ({
        ...aimedAtAlly(skills.W.range),
        onCommit: tieRibbon,
      }),
      E: () => ({
        groundPointPolicy: 'clamp',
        windupZoneKey: 'lyra_e_warning',
        // A missing position fails too, as Number.isFinite(undefined) is false; so do NaN and
        // infinite coordinates.
        canCast: ({ targetPos }) => Number.isFinite(targetPos?.x) && Number.isFinite(targetPos?.y),
        onCommit: weaveWeb,
      }),
      R: () => ({ windupZoneKey: 'lyra_r_warning', onCommit: spreadWings }),
    },
  });
}

// ---------------------------------------------------------------- Q, shuttle and threads

interface Throw {
  world: World;
  caster: Unit;
  /**
   * Fixed when the shuttle is thrown, so the threads carry the same amount as the shuttle,
   * whatever happens to her stats meanwhile.
   */
  amount: number;
}

function isAimedAtEnemy(ctx: SkillCommitContext): boolean {
  const target = aimedUnit(ctx);
  return !!target && isValidSkillTarget(ctx.caster, target);
}

function throwShuttle(ctx: SkillCommitContext): void {
  const { world, caster, rank, targetId } = ctx;
  if (targetId === undefined || !isAimedAtEnemy(ctx)) return;
  const thrown = { world, caster, amount: spellDamage(skills.Q, rank, caster) };
  const { range, numbers } = skills.Q;
  launch(thrown, {
    key: 'lyra_q_shuttle',
    from: caster,
    targetId,
    maxDist: range + numbers.extraTravel,
    radius: numbers.shuttleRadius,
    // Runs only after a strike that landed, so the threads start from where the unit stands at
    // that moment.
    onStruck: (unit) => splitThreads(thrown, unit),
  });
}

/** The projectile jumps on to the nearest visible enemies, and does not split again from them. */
function splitThreads(thrown: Throw, struck: Unit): void {
  const { world, caster } = thrown;
  const { radius, numbers } = skills.Q;
  const { x, y } = struck;
  const distanceOf = (unit: Unit) => dist(x, y, unit.x, unit.y);
  // Equal distances are settled by the lower id, so the choice does not depend on the order of the
  // unit list: of units 12 and 7, both 300 away, 7 comes first. Filtering makes a new array, so
  // the sort leaves the world's own list untouched.
  const next = world
    .getUnits()
    .filter(
      (unit) =>
        unit !== struck &&
        isValidSkillTarget(caster, unit) &&
        distanceOf(unit) <= radius &&
        world.isUnitVisibleToViewer(caster, unit),
    )
    .sort((a, b) => distanceOf(a) - distanceOf(b) || a.id - b.id);
  // With fewer enemies in reach than threads, fewer fly, and with none, nothing happens. No
  // onStruck is passed on, which is what ends the chain.
  for (const { id } of next.slice(0, numbers.threads)) {
    launch(thrown, {
      key: 'lyra_q_thread',
      from: struck,
      targetId: id,
      maxDist: radius + numbers.extraTravel,
      radius: numbers.threadRadius,
    });
  }
}

function launch(
  { world, caster, amount }: Throw,
  bolt: {
    key: string;
    from: Unit;
    targetId: number;
    maxDist: number;
    radius: number;
    onStruck?: (unit: Unit) => void;
  },
): void {
  const { key, from, targetId, maxDist, radius, onStruck } = bolt;
  world.primitives.spawnMissile(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key,
    kind: 'homing',
    x: from.x,
    y: from.y,
    targetId,
    speed: skills.Q.speed,
    maxDist,
    radius,
    blockable: true,
    targetFilter: 'enemy',
    onHit: (unit) => {
      // Checked again on arrival, because a target that was valid at launch may no longer be so
      // when the missile reaches it.
      if (!isValidSkillTarget(caster, unit)) return;
      const damage = { source: caster, target: unit, amount, damageType: 'magical' } as const;
      if (strikeWithSkill(world, { ...damage, sourceKey: skills.Q.id })) onStruck?.(unit);
    },
  });
}

// ---------------------------------------------------------------- W, ribbon

function tieRibbon(ctx: SkillCommitContext): void {
  const { world, caster, rank } = ctx;
  // No target id means a cast on herself. An id for which no unit is found does not fall back to
  // her: it ends the cast without a shield.
  const ally = ctx.targetId === undefined ? caster : aimedUnit(ctx);
  if (!ally || !isValidAllyHero(caster, ally)) return;
  const { numbers, apRatio } = skills.W;
  const amount = valueAtRank(numbers.shields, rank) + apRatio * caster.stats.ap;
  shieldAlly(world, caster, ally, { key: 'lyra_w_ribbon', amount, duration: numbers.duration });
}

function shieldAlly(
  world: World,
  caster: Unit,
  ally: Unit,
  shield: { key: string; amount: number; duration: number },
): void {
  giveShield(world, caster, shield, ally);
  // Shielding herself earns no support credit.
  if (ally !== caster) creditAllySupport(caster, ally, world.timeSec);
}

// ---------------------------------------------------------------- E, web, and R, tapestry

function weaveWeb(ctx: SkillCommitContext): void {
  // Falls back to her own position if the context has no target point.
  const { x, y } = ctx.targetPos ?? ctx.caster;
  const { radius, rootDuration } = skills.E;
  markGround(ctx, { key: 'lyra_e_web', x, y, radius, durationSec: rootDuration });
  // The list is not filtered by team, so bind has to leave out those who are no valid target.
  for (const unit of unitsWithin(ctx.world, { x, y, radius })) bind(ctx, skills.E, unit);
}

function spreadWings(ctx: SkillCommitContext): void {
  const { world, caster, rank } = ctx;
  const { x, y } = caster;
  const { radius, numbers } = skills.R;
  const { shields, shieldApRatio, duration } = numbers;
  markGround(ctx, { key: 'lyra_r_tapestry', x, y, radius, durationSec: duration });
  const amount = valueAtRank(shields, rank) + shieldApRatio * caster.stats.ap;
  // One pass handles both sides: allied heroes get the shield, and the rest go to bind, which
  // tests them before it deals damage. She is at distance 0 from the centre, so the list holds her
  // as well.
  for (const unit of unitsWithin(world, { x, y, radius })) {
    if (isValidAllyHero(caster, unit)) {
      shieldAlly(world, caster, unit, { key: 'lyra_r_ward', amount, duration });
    } else {
      bind(ctx, skills.R, unit);
    }
  }
}

function unitsWithin(world: World, { x, y, radius }: { x: number; y: number; radius: number }): Unit[] {
  // Measured to the unit's position, not to the edge of its body; exactly on the radius still
  // counts. The result is a new array, so callers can deal damage while they loop over it.
  return world.getUnits().filter((unit) => dist(x, y, unit.x, unit.y) <= radius);
}

function bind(
  { world, caster, rank }: SkillCommitContext,
  skill: typeof skills.E | typeof skills.R,
  unit: Unit,
): void {
  if (!isValidSkillTarget(caster, unit)) return;
  const amount = spellDamage(skill, rank, caster);
  const damage = { source: caster, target: unit, amount, damageType: 'magical', isAoE: true } as const;
  // The damage comes first because the root depends on its outcome: the strike must land and the
  // unit must survive it.
  if (!strikeWithSkill(world, { ...damage, sourceKey: skill.id }) || !unit.alive) return;
  applyKitCc(world, caster, unit, { type: 'root', duration: skill.rootDuration, key: `${skill.id}_root` });
}
