/*
 * Shows ready-made builds in two tabs, one with the builds of a chosen hero and one with universal
 * presets. Both tabs draw the same BuildCard, which turns its build into a template of name and
 * rune page and hands it to one of two callbacks. The tab, the chosen hero and the filters are
 * local state, and the pages themselves are changed by whoever supplies the callbacks. Whether a
 * new page gets bound depends on the heroId that travels down through the spread props.
 */
import { type CSSProperties, useState } from 'react';
import { filterHeroes, type HeroRoleFilter, roleFilterOptions } from '#app/collection/heroes/hero-filter';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import { type HeroPresetBuild, heroPresetBuilds } from '#catalog/heroes/hero-preset-builds';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { buildPageName } from '#catalog/heroes/shown-page-name';
import { computeInscriptionPageStats } from '#core/catalogs/inscription-page';
import { getKeystoneRune } from '#core/catalogs/rune-catalog';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import type { RunePagePreset } from '#core/model/runes';
import { presetPageName } from '#shared/inscriptions/inscription-store';
import { translate } from '#shared/text/translate';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { KeystoneIcon } from '#ui/icons/rune-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import { InscriptionLoadoutStrip } from '../badges/loadout-strip.tsx';
import type { PageTemplate } from './page-editing';
import styles from './preset-library.module.css';
import { SearchField } from './search-field.tsx';
import { StatLines } from './stat-lines.tsx';
import frame from './workshop.module.css';

interface PresetLibraryProps {
  selectedHeroId: string;
  onApplyToCurrent: (template: PageTemplate) => void;
  /**
   * The hero is undefined for universal presets, and the new page is then created without a
   * binding.
   */
  onCreateAndBindHero: (heroId: string | undefined, template: PageTemplate) => void;
}

export function InscriptionPresetLibrary(props: PresetLibraryProps) {
  const { say } = useI18n();
  const [tab, setTab] = useState('hero');
  // The prop is only the starting value. A later change of selectedHeroId doesn't move the choice
  // made here, and neither does filtering: the builds of the chosen hero stay visible even when
  // his card is filtered out of the list.
  const [heroId, setHeroId] = useState(props.selectedHeroId);
  const [role, setRole] = useState<HeroRoleFilter>('ALL');
  const [search, setSearch] = useState('');
  // The search looks at names and lanes in both languages, so a hero can be found by his English
  // name while the interface is Chinese.
  const heroes = filterHeroes({ role, search }, ({ nameZh, nameEn, lanesZh, lanesEn }) => [
    nameZh,
    nameEn,
    lanesZh,
    lanesEn,
  ]);
  const tabs = [
    {
      value: 'hero',
      label: say(`英雄专属套装 (${UI_HEROES.length}位英雄)`, `Hero Presets (${UI_HEROES.length})`),
    },
    {
      value: 'universal',
      label: say(
        `通用百搭方案 (${RUNE_PAGE_PRESETS.length}套)`,
        `Universal Archetypes (${RUNE_PAGE_PRESETS.length})`,
      ),
    },
  ];
  // The role filter and the search field exist only in the hero tab, but their values are kept
  // here, so they survive a visit to the other tab.
  return (
    <div className={frame.sheet}>
      <div className={frame.toolbar}>
        <Segmented label={say('方案', 'Presets')} options={tabs} value={tab} onChange={setTab} />
        {tab === 'hero' && (
          <Segmented
            label={say('定位', 'Role')}
            options={roleFilterOptions()}
            value={role}
            onChange={setRole}
          />
        )}
        {tab === 'hero' && (
          <SearchField label={say('搜索英雄...', 'Search hero...')} value={search} onChange={setSearch} />
        )}
      </div>
      {tab === 'hero' ? (
        <div className={styles.byHero}>
          <div className={styles.heroes}>
            <h3
              className={text.soft}
            >{`${say('选择神将', 'Select Hero')} ${heroes.length}/${UI_HEROES.length}`}</h3>
            {heroes.map(({ id, nameZh, nameEn, role }) => (
              <Card key={id} selected={id === heroId} onClick={() => setHeroId(id)}>
                <HeroAvatar heroId={id} size={32} active={id === heroId} />
                <span className={styles.words}>
                  <span className={text.oneLine}>{say(nameZh, nameEn)}</span>
                  <span className={text.faint}>{say(ROLE_NAMES_ZH[role], role)}</span>
                </span>
              </Card>
            ))}
          </div>
          <HeroBuilds {...props} heroId={heroId} />
        </div>
      ) : (
        <div className={styles.builds}>
          {RUNE_PAGE_PRESETS.map((preset) => (
            <BuildCard
              key={preset.id}
              {...props}
              build={preset}
              name={presetPageName(preset)}
              labels={[say('应用到当前页', 'Apply to Page'), say('另存为新页', 'Save Copy')]}
            />
          ))}
        </div>
      )}
    </div>
  );
}

/**
 * Lists the builds of one hero. Its props include heroId, and spreading them into each BuildCard
 * is what makes the second button bind the new page to this hero.
 */
function HeroBuilds(props: PresetLibraryProps & { heroId: string }) {
  const { say } = useI18n();
  const hero = getUiHero(props.heroId);
  const { id, nameZh, nameEn, role, lanesZh } = hero;
  return (
    <div className={styles.builds}>
      <header className={styles.hero}>
        <HeroAvatar heroId={id} size={46} active />
        <div>
          <h3 className={text.lettering}>
            {say(`${nameZh} · 精选三系铭文方案`, `${nameEn} Recommended Builds`)}
          </h3>
          <Badge tone="gold">{say(`${ROLE_NAMES_ZH[role]} · ${lanesZh}`, role)}</Badge>
          <p className={text.faint}>
            {say(
              '三套流派横向对比 · 一键套用自动适配最高铭文等级，并支持新建专属铭文页直接绑定该英雄',
              'Compare 3 curated builds side by side — auto-fits highest owned levels.',
            )}
          </p>
        </div>
      </header>
      {heroPresetBuilds(id).map((build) => (
        <BuildCard
          key={build.id}
          {...props}
          build={build}
          name={buildPageName(hero, build)}
          labels={[say('应用当前页', 'Apply Here'), say('新页并绑定', 'New & Bind')]}
        />
      ))}
    </div>
  );
}

/**
 * Extends the library's props so that a card can take them all by spreading. The two callbacks and
 * heroId are used, and selectedHeroId is left unread.
 */
interface BuildCardProps extends PresetLibraryProps {
  /**
   * The two kinds of build share their texts, accent and rune page, but only some have a source.
   * The card therefore tests for sourceZh with "in", which also narrows the type.
   */
  build: HeroPresetBuild | RunePagePreset;
  /** Name of a page created from this preset. */
  name: string;
  /**
   * Set in the hero tab only. It is passed on with the create button and makes the keystone icon
   * slightly larger, 18 instead of 16.
   */
  heroId?: string;
  /**
   * Button texts in a fixed order, since the card reads them by position: index 0 applies to the
   * current page, index 1 creates a new one.
   */
  labels: [apply: string, create: string];
}

/**
 * Both buttons hand over the same template, so a page that is overwritten and a page that is
 * created get the same name and runes. The statistics are computed from the inscriptions alone and
 * cut to six lines.
 */
function BuildCard({ build, name, heroId, labels, onApplyToCurrent, onCreateAndBindHero }: BuildCardProps) {
  const { say } = useI18n();
  // Applied to the description after the language has been chosen, because it rewrites one
  // finished text and not a pair.
  const tell = useSkillGuide();
  const { accent, runePage } = build;
  // The accent goes to the stylesheet as a custom property. The cast is needed because
  // CSSProperties has no entry for such names. A keystone that the catalog doesn't know shows an
  // empty name instead of failing.
  return (
    <article className={styles.build} style={{ '--accent': accent } as CSSProperties}>
      <p className={styles.marks}>
        <Badge className={styles.tag}>{say(build.tagZh, build.tagEn)}</Badge>
        {'sourceZh' in build && say(build.sourceZh, build.sourceEn)}
        <span className={styles.keystone}>
          <KeystoneIcon keystoneId={runePage.keystone} size={heroId ? 18 : 16} />
          {translate(getKeystoneRune(runePage.keystone)?.name ?? '')}
        </span>
      </p>
      <h4>{say(build.nameZh, build.nameEn)}</h4>
      <p className={text.faint}>{tell(say(build.descZh, build.descEn))}</p>
      <InscriptionLoadoutStrip matrix={runePage.inscriptions} compact className={styles.strip} />
      <StatLines stats={computeInscriptionPageStats(runePage.inscriptions)} layout="grid" limit={6} />
      <footer>
        <Button size="small" variant="jade" onClick={() => onApplyToCurrent({ name, runePage })}>
          {labels[0]}
        </Button>
        <Button size="small" onClick={() => onCreateAndBindHero(heroId, { name, runePage })}>
          {labels[1]}
        </Button>
      </footer>
    </article>
  );
}
