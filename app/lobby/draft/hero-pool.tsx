/*
 * Shows the heroes to choose from as a list of tiles, below a row of filters. Filter and selection
 * belong to the caller: the pool reports clicks and filter changes, and looks different only once
 * new props arrive. For each hero that passes the filter, the caller's tileOf decides whether the
 * tile is hidden, disabled, blocked or marked. The filter row and the empty notice are exported,
 * so they also work without the pool.
 */
import type { ReactNode } from 'react';
import { filterHeroes, type HeroFilter, roleFilterOptions } from '#app/collection/heroes/hero-filter';
import { heroPortraitUrl } from '#catalog/heroes/hero-art';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { appAudio } from '#client/interface-audio/app-audio';
import { Card } from '#ui/controls/card.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './hero-pool.module.css';

export interface HeroTile {
  /**
   * Hidden tiles are taken out before the list gets its items, so a pool with nothing but hidden
   * heroes has an empty list.
   */
  hidden?: boolean;
  disabled?: boolean;
  /** Why the player cannot take the hero: a word over the portrait and a full explanation. */
  blockReason?: { overlay: string; tooltip: string };
  /**
   * Each text is also the React key of its badge, so a tile must not carry the same text twice.
   */
  badges?: readonly string[];
}

interface HeroPoolProps {
  filter: HeroFilter;
  onFilter: (filter: HeroFilter) => void;
  selectedId: string | undefined;
  /**
   * Called while rendering, for each hero that passes the filter, so it must not change state.
   */
  tileOf: (heroId: string) => HeroTile;
  onSelect: (heroId: string) => void;
  /** Called on a double tap. */
  onConfirm: (heroId: string) => void;
  /** Shown beside the search field. */
  tools?: ReactNode;
}

export function playTileClick(): void {
  appAudio.playSfx('ui_click', 0.48);
}

/**
 * The tooltip gives the block reason if there is one, otherwise name and class. A portrait that
 * cannot be shown gives way to the one in the hero's record, and that one to the icon of the role.
 */
export function HeroPool(props: HeroPoolProps) {
  const { filter, onFilter, selectedId, tileOf, onSelect, onConfirm, tools } = props;
  const { say } = useI18n();
  const tiles = filterHeroes(filter).map((hero) => ({ hero, ...tileOf(hero.id) }));
  return (
    <>
      <HeroFilters filter={filter} onChange={onFilter}>
        {tools}
      </HeroFilters>
      <List
        items={tiles.filter(({ hidden }) => !hidden)}
        keyOf={({ hero }) => hero.id}
        empty={<NoHeroes />}
        className={styles.pool}
      >
        {({ hero, disabled, blockReason, badges }) => (
          <Card
            className={styles.tile}
            selected={hero.id === selectedId}
            disabled={disabled}
            title={
              blockReason?.tooltip ??
              say(`${hero.nameZh} · ${ROLE_NAMES_ZH[hero.role]}`, `${hero.nameEn} · ${hero.role}`)
            }
            onClick={() => onSelect(hero.id)}
            onDoubleClick={() => onConfirm(hero.id)}
          >
            <span className={styles.art} style={{ backgroundColor: hero.secondaryColor }}>
              <Picture
                src={heroPortraitUrl(hero.id)}
                fallback={
                  <Picture
                    src={hero.portraitUrl}
                    fallback={<Icon folder="roles" name={hero.role} size={36} />}
                  />
                }
              />
            </span>
            <span className={text.oneLine}>{say(hero.nameZh, hero.nameEn)}</span>
            {blockReason && <strong className={styles.overlay}>{blockReason.overlay}</strong>}
            <span className={styles.badges}>
              {badges?.map((badge) => (
                <Badge key={badge} tone="jade">
                  {badge}
                </Badge>
              ))}
            </span>
          </Card>
        )}
      </List>
    </>
  );
}

export function HeroFilters(props: {
  filter: HeroFilter;
  /**
   * Receives a whole new filter in which one field has changed: choosing Tank in { role: 'Mage',
   * search: 'a' } gives { role: 'Tank', search: 'a' }.
   */
  onChange: (filter: HeroFilter) => void;
  /**
   * False only hides the field. A search text that is already in the filter stays there.
   */
  hasSearch?: boolean;
  children?: ReactNode;
}) {
  const { filter, onChange, hasSearch = true, children } = props;
  const { say } = useI18n();
  const label = say('搜索英雄', 'Search heroes');
  return (
    <div className={styles.filters}>
      <Tabs
        label={say('职业', 'Role')}
        className={styles.roles}
        options={roleFilterOptions()}
        value={filter.role}
        onChange={(role) => onChange({ ...filter, role })}
      />
      {hasSearch && (
        <TextField
          label={label}
          hideLabel
          placeholder={label}
          glyph="search"
          className={styles.search}
          value={filter.search}
          onChange={(search) => onChange({ ...filter, search })}
        />
      )}
      {children}
    </div>
  );
}

export function NoHeroes() {
  const { say } = useI18n();
  return <Empty glyph="search" title={say('没有符合条件的英雄', 'No matching heroes')} />;
}
