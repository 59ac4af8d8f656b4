/*
 * Shows details of the selected unit: face or emblem, name, relation to the viewer, health,
 * resource, stats, items and status tags. TargetPanel finds the unit in the snapshot and passes it
 * to describeTarget, which does all the deciding and returns plain values for display. Parts that
 * do not apply to a unit come back as false or undefined, and the panel leaves them out.
 */
import { estimateScoreboardStats, exactStats, turretStats } from '#app/battle/hud/hero-estimates';
import { unitName } from '#app/battle/hud/hud-texts';
import {
  Gauge,
  HeroFace,
  healthShares,
  healthText,
  ItemSocket,
  StatusTags,
  shareOf,
} from '#app/battle/hud/pieces.tsx';
import { useHud } from '#app/battle/hud/use-hud';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { epicKindOf } from '#shared/wire/template-visuals';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import styles from './unit-frames.module.css';

const RELATIONS = {
  ally: { zh: '友方', en: 'Ally', tone: 'jade' },
  neutral: { zh: '中立', en: 'Neutral', tone: 'gold' },
  enemy: { zh: '敌方', en: 'Enemy', tone: 'cinnabar' },
} as const;
/**
 * Kinds that are missing here, such as minions, get the minion emblem in describeTarget.
 */
const EMBLEMS: Partial<Record<InterpolatedUnit['kind'], string>> = {
  turret: 'tower',
  inhibitor: 'inhibitor',
  nexus: 'nexus',
  ward: 'ward',
  monster: 'lane_jungle',
};
const STAT_SIGNS = [
  ['ad', '攻', 'AD'],
  ['ap', '法', 'AP'],
  ['armor', '甲', 'AR'],
  ['mr', '抗', 'MR'],
  ['ms', '速', 'MS'],
] as const;
const MOST_TAGS = 5;

/** Shows the unit selected by a click. */
export function TargetPanel() {
  const { say } = useI18n();
  const target = useHud((hud) => {
    const unit = hud.units.find(({ id }) => id === hud.selectedTargetId);
    // The panel disappears when nothing is selected, and also when the selected unit is no longer
    // in the snapshot.
    return unit && describeTarget(unit, hud);
  });
  if (!target) return null;
  // The items decide between a hero's face and an emblem. They are false for anything but a hero,
  // while a hero with an empty inventory still has an array, and so keeps the face and gets the
  // note about having no items.
  const { heroId, level, alive, stats, items, resource } = target;
  const { zh, en, tone } = RELATIONS[target.relation];
  return (
    <section className={styles.target} data-tone={tone} aria-label={say('目标', 'Target')}>
      {items ? (
        <HeroFace size={46} {...{ heroId, level, alive }} />
      ) : (
        <span className={styles.emblem} data-dead={!alive}>
          <ObjectiveIcon kind={target.emblem} size={36} />
        </span>
      )}
      <div className={styles.beside}>
        <p className={styles.line}>
          <b className={text.oneLine}>{target.name}</b>
          <span>{target.score}</span>
          <Badge tone={tone}>{say(zh, en)}</Badge>
        </p>
        <Gauge
          {...target.health}
          kind={target.relation === 'ally' ? 'health' : 'hostile'}
          className={styles.health}
        >
          {target.healthText}
        </Gauge>
        {resource && <Gauge {...resource} className={styles.resource} />}
      </div>
      {stats && (
        <p className={styles.stats}>
          {STAT_SIGNS.map(([stat, signZh, signEn]) => (
            <span key={stat}>
              <small>{say(signZh, signEn)}</small> {stats[stat]}
            </span>
          ))}
        </p>
      )}
      {items && (
        <p className={styles.row}>
          {items.map(getItemByNumericId).map((item, slot) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a slot is its place
            <ItemSocket key={slot} item={item} title={item && itemName(item)} />
          ))}
          {!items.some(Boolean) && <span className={text.faint}>{say('无装备', 'No items')}</span>}
        </p>
      )}
      <p className={styles.row}>
        <StatusTags ccFlags={target.ccFlags} most={MOST_TAGS} />
      </p>
    </section>
  );
}

function describeTarget(unit: InterpolatedUnit, hud: HudSnapshot) {
  const { viewerTeam, self } = hud;
  const { kind, team, heroId, level, alive, ccFlags, resourceType } = unit;
  const isHero = kind === 'hero';
  // Exact numbers exist for the viewer's own hero and for units that carry a hero detail. With
  // either of them, guessed is not called.
  const detail = self?.entityId === unit.id ? self : unit.heroDetail;
  // A turret's stats are worked out from the unit and the snapshot, a hero's are estimated from
  // the unit. Other kinds return undefined, which removes the row of stats.
  const guessed = () => {
    if (kind === 'turret') return turretStats(unit, hud);
    // Nothing is known of a practice dummy.
    return isHero && heroId ? estimateScoreboardStats(unit) : undefined;
  };
  // Both tests are needed: a unit may have no pool at all, or be marked as using no resource.
  // Either way the second gauge is left out.
  const hasResource = unit.maxMp > 0 && resourceType !== 'none';
  // An epic monster uses its own emblem before the general one for monsters. The viewer's team is
  // compared first, so any unit that is neither on it nor neutral counts as an enemy. A resource
  // other than energy is drawn as mana here, and the score is built for heroes alone.
  return {
    heroId,
    level,
    alive,
    ccFlags,
    name: unitName(unit.name),
    emblem: (kind === 'monster' && epicKindOf(unit.templateIdx)) || (EMBLEMS[kind] ?? 'minion'),
    relation: team === viewerTeam ? 'ally' : team === 'neutral' ? 'neutral' : 'enemy',
    health: { ...healthShares(unit), extraKind: unit.shieldType },
    healthText: healthText(unit),
    resource: hasResource && {
      share: shareOf(unit.mp, unit.maxMp),
      kind: resourceType === 'energy' ? 'energy' : 'mana',
    },
    score: isHero && `${unit.kills}/${unit.deaths}/${unit.assists} · ${unit.cs}CS`,
    stats: detail ? exactStats(detail) : guessed(),
    items: isHero && unit.items.slice(0, INVENTORY_SLOT_COUNT),
  } as const;
}
