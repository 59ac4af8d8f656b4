import { absorbDamageWithShields, addShield } from '#core/combat/heals-and-shields';
import { addBuffEntry, holdsItem } from '#core/combat/unit-loadout';
import type { DamageRequest, ShieldAbsorbDetail, ShieldType } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';

interface LifelineItem {
  itemId: string;
  /** Shown by the combat inspector. */
  label: string;
  /** Triggers only on magical damage, and its shield absorbs only that. */
  isMagical: boolean;
  shieldAmount: (hero: Unit) => number;
  shieldSec: number;
  buff?: { durationSec: number; modifiers: StatModifiers };
  isCharged?: (hero: Unit) => boolean;
}

/** If a hero holds several, the first one that matches the damage triggers. */
const LIFELINE_ITEMS: readonly LifelineItem[] = [
  {
    itemId: 'i_lifeline',
    label: '救主灵刃·血手护盾',
    isMagical: false,
    shieldAmount: ({ stats }) => Math.max(100, 0.6 * Math.max(0, stats.maxHp - stats.baseHp)),
    shieldSec: 4.5,
    buff: { durationSec: 4.5, modifiers: { tenacity: 0.25 } },
  },
  {
    itemId: 'i_maw',
    label: '救主灵刃·魔抗护盾',
    isMagical: true,
    shieldAmount: ({ stats }) => 200 + 1.5 * stats.bonusAd,
    shieldSec: 4,
    buff: { durationSec: 4, modifiers: { omnivamp: 0.1 } },
  },
  {
    itemId: 'i_seraph',
    label: '救主灵刃·炽天使护盾',
    isMagical: false,
    shieldAmount: (hero) => 200 + 0.2 * hero.mp,
    shieldSec: 3,
    isCharged: (hero) => hero.tearManaStacks >= 360,
  },
  {
    itemId: 'i_hexdrinker',
    label: '救主灵刃·魔饮护盾',
    isMagical: true,
    shieldAmount: (hero) => 110 + 10 * hero.level,
    shieldSec: 3,
  },
];

/** Health share below which a hit triggers the items. */
const THRESHOLD = 0.3;
const COOLDOWN_SEC = 60;
const SHIELD_KEY = 'i_lifeline_shield';
const BUFF_KEY = 'i_lifeline_buff';
const BUFF_ID_OFFSET = 585000;

/**
 * Triggers the hero's emergency shield that matches this hit. Returns the item's label, or undefined when
 * none triggers.
 */
export function fireLifeline(ctx: DamageCtx, request: DamageRequest, remaining: number): string | undefined {
  const { target: hero } = request;
  const isCalled =
    remaining > 0 &&
    hero.kind === 'hero' &&
    hero.lifelineCooldown <= 0 &&
    !request.isFountainLaser &&
    hero.hp - remaining < THRESHOLD * hero.stats.maxHp;
  if (!isCalled) return undefined;
  for (let i = 0; i < LIFELINE_ITEMS.length; i++) {
    const item = LIFELINE_ITEMS[i]!;
    if (item.isMagical && request.damageType !== 'magical') continue;
    if (!holdsItem(hero, item.itemId) || item.isCharged?.(hero) === false) continue;
    hero.lifelineCooldown = COOLDOWN_SEC;
    const type: ShieldType = item.isMagical ? 'magic' : 'universal';
    addShield(hero, hero, type, item.shieldAmount(hero), item.shieldSec, ctx.timeSec, SHIELD_KEY, ctx);
    if (item.buff) addLifelineBuff(hero, item.buff, ctx.timeSec);
    return item.label;
  }
  return undefined;
}

/**
 * The new shield absorbs only the part of the hit that would take health below the threshold. Returns the
 * amount absorbed.
 */
export function absorbBelowThreshold(
  ctx: DamageCtx,
  request: DamageRequest,
  remaining: number,
  details: ShieldAbsorbDetail[] | null,
): number {
  const { target: hero, damageType } = request;
  const headroom = Math.max(0, hero.hp - THRESHOLD * hero.stats.maxHp);
  const excess = Math.max(0, remaining - headroom);
  if (!(excess > 0)) return 0;
  return absorbDamageWithShields(hero, excess, damageType, ctx, details, true).absorbed;
}

function addLifelineBuff(hero: Unit, buff: NonNullable<LifelineItem['buff']>, now: number): void {
  addBuffEntry(hero, {
    id: BUFF_ID_OFFSET + hero.ids.nextRecordId++,
    key: BUFF_KEY,
    sourceId: hero.id,
    appliedAt: now,
    expireAt: now + buff.durationSec,
    stacks: 1,
    maxStacks: 1,
    modifiers: buff.modifiers,
  });
  hero.dirtyStats = true;
}
