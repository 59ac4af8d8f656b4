/*
 * Turns a hero's hit into burns, slows, healing and area damage, and its ultimate into speed and a
 * shield. applyJungleHitEffects filters by source and target, then passes on to one helper per
 * effect. Cooldowns live in jungle.soulCooldowns under keys that contain the hero's id, so they
 * run separately for each hero and effect. Thunder also keeps hit counters per pair of source and
 * target in jungle.thunderSoulStacks. The area effects draw a marker through showSoul and deal
 * their damage separately in strikeAround.
 */
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield, restoreMana } from '#core/combat/heals-and-shields';
import { levelScaledValue } from '#core/combat/stat-growth';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import type { JungleManager } from '#core/jungle/jungle-manager';
import { distSq } from '#core/kernel/geometry';
import { CC_MASK_UNREACHABLE } from '#core/model/crowd-control';
import type { TargetFilter } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/*
 * Effects triggered by hits and ultimates of heroes with the red buff, the elder buff or a dragon soul. All
 * damage here is marked as a reaction, so it triggers nothing further.
 */

const BURN_SEC = 3.05;
/**
 * The burn base and level part are totals for the whole burn, which burnAndSlow divides by its
 * three ticks.
 */
const RED = { burnBase: 10, burnPerLevel: 4, slowSec: 3, rangedSlowShare: 0.5 };
/**
 * These are amounts per tick, so a full burn deals three times as much.
 */
const ELDER_BURN = { levelOne: 25, level18: 75 };
const OCEAN = {
  cooldownSec: 4,
  againstOthers: 0.3,
  heal: { base: 100, bonusAd: 0.3, ap: 0.2, bonusHp: 0.06 },
  mana: { base: 60, maxMp: 0.03 },
  leastReported: 15,
};
/**
 * The power factor applies to either bonus attack damage or ability power, as the hero's adaptive
 * type decides.
 */
const FIRE = { cooldownSec: 3, radius: 350, markerSec: 0.52, levelOne: 30, level18: 115, power: 0.08 };
const THUNDER = {
  cooldownSec: 12,
  radius: 400,
  markerSec: 0.58,
  levelOne: 70,
  level18: 155,
  hits: 3,
  withinSec: 4,
  slow: { magnitude: 0.4, duration: 1 },
};
const CLOUD = {
  cooldownSec: 40,
  hasteSec: 3,
  msPct: 0.25,
  shieldShare: 0.15,
  shieldSec: 4,
  radius: 260,
  markerSec: 0.48,
};

/** Runs for every hit of every unit, and returns immediately for most. */
export function applyJungleHitEffects(
  jungle: JungleManager,
  source: Unit,
  target: Unit,
  isAutoAttack: boolean,
  now: number,
  damageCtx: DamageCtx,
): void {
  if (source.kind !== 'hero' || source.team === 'neutral') return;
  // The tests go from wide to narrow: the red buff and the ocean soul work on minions and monsters
  // too, while the effects after the second return need an enemy hero.
  const isEnemy = isEnemyUnit(source, target);
  if (isAutoAttack && isEnemy && hasLiveBuff(source, 'buff_red', now)) burnAndSlow(source, target, now);
  const soul = jungle.teamDragonSoul[source.team];
  if (soul === 'ocean' && isEnemy) drinkFromHit(jungle, source, target, now, damageCtx);
  if (!isEnemy || target.kind !== 'hero') return;
  if (hasLiveBuff(source, 'buff_elder', now)) {
    const perSecond = levelScaledValue(ELDER_BURN.levelOne, ELDER_BURN.level18, source.level);
    burn(source, target, `elder_burn_${source.id}`, perSecond, now);
  }
  if (soul === 'fire') blast(jungle, source, target, now, damageCtx);
  else if (soul === 'thunder') countThunder(jungle, source, target, now, damageCtx);
}

/**
 * Neutral monsters count as enemies because their team differs from the source's. Kinds not
 * listed, such as turrets, trigger nothing.
 */
function isEnemyUnit(source: Unit, { team, kind }: Unit): boolean {
  if (team === source.team) return false;
  return kind === 'hero' || kind === 'minion' || kind === 'monster' || kind === 'summon';
}

/**
 * The ticks fall 1, 2 and 3 seconds after the hit. The duration of 3.05 seconds reaches slightly
 * past the last one, so that the buff does not end before it. Callers put the source's id into the
 * key, which keeps the burns of two heroes on one target apart.
 */
function burn(source: Unit, target: Unit, key: string, damagePerTick: number, now: number): void {
  applyBuff(target, {
    key,
    sourceId: source.id,
    now,
    duration: BURN_SEC,
    dot: { interval: 1, nextTickAt: now + 1, damagePerTick, damageType: 'true', remainingTicks: 3 },
  });
}

function burnAndSlow(source: Unit, target: Unit, now: number): void {
  const { level, stats, id: sourceId } = source;
  // At level 11 the total is 10 + 4 * 11 = 54, so each tick deals 18.
  burn(source, target, `red_burn_${sourceId}`, (RED.burnBase + RED.burnPerLevel * level) / 3, now);
  // A ranged hero of level 11 slows by 0.2 * 0.5 = 0.1.
  const full = level >= 11 ? 0.2 : level >= 6 ? 0.15 : 0.1;
  const magnitude = stats.rangeType === 'ranged' ? full * RED.rangedSlowShare : full;
  applyCc(target, { type: 'slow', duration: RED.slowSec, magnitude, sourceId, key: 'red_buff_slow' }, now);
}

// ---------------------------------------------------------------- souls

/** Returns whether an effect is off cooldown, and starts the cooldown if so. */
function takeCooldown(jungle: JungleManager, key: string, seconds: number, now: number): boolean {
  // A key without an entry counts as ready. The end is inclusive: after a start at 100 with 3
  // seconds, a call at 102.9 fails and one at 103 succeeds. Since success already starts the
  // cooldown, callers must test their other conditions first.
  if (now < (jungle.soulCooldowns.get(key) ?? 0)) return false;
  jungle.soulCooldowns.set(key, now + seconds);
  return true;
}

function drinkFromHit(
  jungle: JungleManager,
  source: Unit,
  target: Unit,
  now: number,
  { events, tick }: DamageCtx,
): void {
  // Minions and monsters use up the same cooldown as heroes, although they yield only 0.3 of the
  // effect.
  if (!takeCooldown(jungle, `ocean_hit_${source.id}`, OCEAN.cooldownSec, now)) return;
  const share = target.kind === 'hero' ? 1 : OCEAN.againstOthers;
  const { bonusAd, ap, maxHp, baseHp, maxMp } = source.stats;
  const { heal, mana } = OCEAN;
  // With 100 bonus attack damage, no ability power and 1000 bonus health this is 100 + 30 + 60 =
  // 190, or 47.5 for each of the four ticks when a hero was hit.
  const healed = heal.base + heal.bonusAd * bonusAd + heal.ap * ap + heal.bonusHp * (maxHp - baseHp);
  applyBuff(source, {
    key: 'soul_ocean_regen',
    sourceId: source.id,
    now,
    duration: 4.05,
    hot: { interval: 1, nextTickAt: now + 1, healPerTick: (healed * share) / 4 },
  });
  // The mana arrives at once, unlike the healing. With 1000 maximum mana it is 60 + 30 = 90 from a
  // hero and 27 from other targets.
  const gained = restoreMana(source, (mana.base + mana.maxMp * maxMp) * share);
  // Small gains are still applied, they just emit no event.
  if (gained < OCEAN.leastReported) return;
  events.emit({
    type: 'Heal',
    tick,
    timeSec: now,
    sourceId: source.id,
    targetId: source.id,
    amount: Math.round(gained),
    isMana: true,
  });
}

function blast(jungle: JungleManager, source: Unit, target: Unit, now: number, damageCtx: DamageCtx): void {
  if (!takeCooldown(jungle, `fire_${source.id}`, FIRE.cooldownSec, now)) return;
  const { adaptiveType, bonusAd, ap } = source.stats;
  const power = FIRE.power * (adaptiveType === 'physical' ? bonusAd : ap);
  const amount = levelScaledValue(FIRE.levelOne, FIRE.level18, source.level) + power;
  const { radius, markerSec } = FIRE;
  showSoul(jungle, source, target, `dragon_soul_fire_blast_${source.id}`, radius, markerSec, 'enemy');
  // A mask of 0 spares nobody, because no bit can match it.
  strikeAround(source, target, radius, amount, damageCtx, 0);
}

/**
 * Three hits on the same hero release the burst. Each hit renews the window, so hits at 10, 13 and
 * 16 seconds suffice, and the next count can start at 28.
 */
function countThunder(
  jungle: JungleManager,
  source: Unit,
  target: Unit,
  now: number,
  damageCtx: DamageCtx,
): void {
  const cooldownKey = `thunder_${source.id}`;
  // Only reads the cooldown, as takeCooldown would start it on the first hit already. Hits during
  // the cooldown are not counted.
  if (now < (jungle.soulCooldowns.get(cooldownKey) ?? 0)) return;
  const { thunderSoulStacks } = jungle;
  const key = `${source.id}_${target.id}`;
  const counter = thunderSoulStacks.get(key);
  // A counter that ran out is not removed but starts again at 1 with this hit.
  const stacks = counter && now <= counter.expireAt ? counter.stacks + 1 : 1;
  if (stacks < THUNDER.hits) {
    thunderSoulStacks.set(key, { stacks, expireAt: now + THUNDER.withinSec });
    return;
  }
  // Without the deletion, the first hit after the cooldown could continue from an old count.
  thunderSoulStacks.delete(key);
  jungle.soulCooldowns.set(cooldownKey, now + THUNDER.cooldownSec);
  const { radius, markerSec, levelOne, level18, slow } = THUNDER;
  showSoul(jungle, source, target, `dragon_soul_thunder_burst_${source.id}`, radius, markerSec, 'enemy');
  const amount = levelScaledValue(levelOne, level18, source.level);
  strikeAround(source, target, radius, amount, damageCtx, CC_MASK_UNREACHABLE, (hero) => {
    applyCc(hero, { type: 'slow', ...slow, sourceId: source.id, key: 'soul_thunder' }, now);
  });
}

/** Magic damage to all living enemy heroes around the target's current position. */
function strikeAround(
  source: Unit,
  { x, y }: Unit,
  radius: number,
  amount: number,
  damageCtx: DamageCtx,
  sparedMask: number,
  onHit?: (hero: Unit) => void,
): void {
  for (const unit of damageCtx.units) {
    if (unit.kind !== 'hero' || !unit.alive || unit.team === source.team) continue;
    // Comparing squared distances avoids a square root. A hero exactly on the edge is still hit.
    if ((unit.ccMask & sparedMask) !== 0 || distSq(x, y, unit.x, unit.y) > radius * radius) continue;
    applyDamage(damageCtx, {
      source,
      target: unit,
      amount,
      damageType: 'magical',
      isAoE: true,
      isProc: true,
      canCrit: false,
    });
    // The damage may have killed the hero, and the dead get no follow-up effect such as the slow.
    if (unit.alive) onHit?.(unit);
  }
}

/** The cloud soul gives speed and a shield when the hero uses its ultimate. */
export function applyCloudSoul(jungle: JungleManager, hero: Unit, now: number): void {
  if (hero.kind !== 'hero' || hero.team === 'neutral' || jungle.teamDragonSoul[hero.team] !== 'cloud') return;
  // Comes after the soul check, so that an ultimate without the cloud soul starts no cooldown.
  if (!takeCooldown(jungle, `cloud_${hero.id}`, CLOUD.cooldownSec, now)) return;
  const { hasteSec: duration, msPct, shieldShare, shieldSec, radius, markerSec } = CLOUD;
  applyBuff(hero, { key: 'soul_cloud_ms', sourceId: hero.id, now, duration, modifiers: { msPct } });
  const shield = shieldShare * hero.stats.maxHp;
  // This function receives no damage context, so it uses the one stored on the jungle manager.
  addShield(hero, hero, 'universal', shield, shieldSec, now, 'soul_cloud_shield', jungle.lastDamageCtx);
  showSoul(jungle, hero, hero, `dragon_soul_cloud_burst_${hero.id}`, radius, markerSec, 'ally');
}

/** Shows the position and radius of a soul effect; has no effect itself. */
function showSoul(
  { lastPrimitives, lastPrimCtx }: JungleManager,
  owner: Unit,
  { x, y }: Unit,
  key: string,
  radius: number,
  durationSec: number,
  targetFilter: TargetFilter,
): void {
  // Without a stored primitive system the marker is skipped, while damage, slow and shield work as
  // usual.
  if (!lastPrimitives || !lastPrimCtx || owner.team === 'neutral') return;
  lastPrimitives.spawnArea(lastPrimCtx, {
    ownerId: owner.id,
    team: owner.team,
    key,
    shape: 'circle',
    x,
    y,
    radius,
    durationSec,
    tickIntervalSec: 1,
    targetFilter,
  });
}
