import { describeItem } from '#app/plain-hud/item-words';
import { isZh } from '#app/plain-hud/texts';
import { getItemByNumericId } from '#core/content/catalogs/item-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { StatModifiers } from '#core/model/unit-stats';

/** Pictures of heroes and items until there are painted ones: their own signs on their own colours. */

export function CharacterTile({ heroId, level }: { heroId: string | undefined; level?: number }) {
  const hero = HERO_DATA_TABLE.get(heroId ?? '');
  return (
    <div className="character" style={{ background: hero?.primaryColor ?? '#4b6a5a' }} title={hero?.name}>
      <span>{hero?.name.slice(0, 1) ?? '?'}</span>
      {level !== undefined && <b>{level}</b>}
    </div>
  );
}

export function ItemTile({ numericId, cooldownSec = 0 }: { numericId: number; cooldownSec?: number }) {
  const item = getItemByNumericId(numericId);
  if (!item) return <span className="item empty" />;
  const hue = hueOf(item.stats);
  return (
    <span className="item" style={{ background: `hsl(${hue} 38% 30%)` }} title={describeItem(item)}>
      {isZh ? item.name.slice(0, 2) : initials(item.nameEn ?? item.name)}
      {cooldownSec > 0.05 && <b>{Math.ceil(cooldownSec)}</b>}
    </span>
  );
}

/** Blades are red, magic violet, armour green, everything else amber. */
function hueOf({ ad, ap, armor, mr, hp, as: attackSpeed }: StatModifiers): number {
  if (ap) return 265;
  if (ad || attackSpeed) return 8;
  return armor || mr || hp ? 150 : 42;
}

function initials(name: string): string {
  return name
    .split(/[\s-]+/)
    .map((word) => word[0])
    .join('')
    .slice(0, 3);
}
