/*
 * Draws the list of saved inscription pages in the workshop, with buttons to create, share, bind,
 * duplicate and delete them. The store supplies the pages, the limit and the default page, while
 * the workshop model says which page is being shown. The list works out each card's flags from
 * these, so a card needs nothing but its props. Clicks go to the functions of page-editing and
 * workshop-model, and the list keeps no state of its own.
 */
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { INSCRIPTION_COLOR_INFO, INSCRIPTION_COLORS } from '#core/catalogs/inscription-catalog';
import { countInscriptionSlots, sumInscriptionLevels } from '#core/catalogs/inscription-page';
import type { SavedRunePage } from '#shared/inscriptions/inscription-store';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import text from '#ui/theme/text.module.css';
import { InscriptionLevelMedallion } from '../badges/level-medallion.tsx';
import { useInscriptions } from '../inscription-model';
import { createInscriptionPage, deleteInscriptionPage, duplicateInscriptionPage } from './page-editing';
import styles from './page-list.module.css';
import { selectPage, showDialog, useCurrentPage } from './workshop-model';

/**
 * Avatars that fit on a card. Further bound heroes are only counted, as "+2" for seven of them.
 */
const SHOWN_HEROES = 5;

export function InscriptionPageList() {
  const { say } = useI18n();
  const { pages, maxPages, activePageId } = useInscriptions(({ store }) => store);
  // The cards compare this with the store's pages by identity, not by id, so it must be the very
  // object held in pages.
  const shown = useCurrentPage();
  // createInscriptionPage is wrapped in an arrow so that nothing from the click reaches it: its
  // argument is a template, as the preset tab passes one.
  return (
    <div className={styles.list}>
      <header>
        <h3 className={text.soft}>
          {say(`铭文方案 (${pages.length}/${maxPages})`, `Pages (${pages.length}/${maxPages})`)}
        </h3>
        <Button size="small" glyph="plus" onClick={() => createInscriptionPage()}>
          {say('新建', 'New')}
        </Button>
      </header>
      <ul>
        {pages.map((page) => (
          <PageCard
            key={page.id}
            page={page}
            isShown={page === shown}
            isActive={page.id === activePageId}
            isOnly={pages.length === 1}
          />
        ))}
      </ul>
      <footer>
        <Button size="small" onClick={() => showDialog('share')}>
          {say('分享/导入', 'Share')}
        </Button>
        <Button size="small" onClick={() => showDialog('bind')}>
          {say('绑定英雄', 'Bind')}
        </Button>
      </footer>
    </div>
  );
}

interface PageCardProps {
  page: SavedRunePage;
  isShown: boolean;
  isActive: boolean;
  /**
   * Hides the delete button, so that the last page can't be removed from here.
   */
  isOnly: boolean;
}

function PageCard({ page, isShown, isActive, isOnly }: PageCardProps) {
  const { say } = useI18n();
  const { id, name, runePage, boundHeroIds } = page;
  const counts = countInscriptionSlots(runePage.inscriptions);
  // Negative or zero while all avatars fit, for example 3 - 5 = -2, which is why the suffix is
  // drawn only above zero.
  const unseen = boundHeroIds.length - SHOWN_HEROES;
  // A card that isn't shown has its lower row only if heroes are bound to it. The shown card has
  // it in any case, because the row also holds the copy and delete buttons.
  return (
    <li ref={isShown ? bringIntoView : undefined} className={styles.page} data-shown={isShown}>
      <button type="button" className={styles.face} aria-pressed={isShown} onClick={() => selectPage(id)}>
        <InscriptionLevelMedallion level={sumInscriptionLevels(runePage.inscriptions)} size={30} />
        <span className={styles.words}>
          {shownPageName(name)}
          <span className={styles.counts}>
            {INSCRIPTION_COLORS.map((color) => {
              const { shortZh, primary } = INSCRIPTION_COLOR_INFO[color];
              return (
                <span key={color} style={{ color: primary }}>
                  {say(shortZh, color.charAt(0).toUpperCase()) + counts[color]}
                </span>
              );
            })}
          </span>
        </span>
        {isActive && <Badge tone="jade">{say('默认', 'ON')}</Badge>}
      </button>
      {(isShown || boundHeroIds.length > 0) && (
        <div className={styles.heroes}>
          <span className={text.faint}>
            {boundHeroIds.slice(0, SHOWN_HEROES).map((heroId) => (
              <HeroAvatar key={heroId} heroId={heroId} size={18} frame="gold" />
            ))}
            {unseen > 0 && `+${unseen}`}
            {boundHeroIds.length === 0 && say('未绑定英雄', 'Unbound')}
          </span>
          {isShown && (
            <IconButton
              glyph="copy"
              label={say('复制此页', 'Duplicate')}
              onClick={duplicateInscriptionPage}
            />
          )}
          {isShown && !isOnly && (
            <IconButton
              glyph="trash"
              label={say('删除此页', 'Delete')}
              onClick={() => deleteInscriptionPage(id)}
            />
          )}
        </div>
      )}
    </li>
  );
}

/**
 * Being defined outside the component, this ref callback keeps its identity, so React calls it
 * when a card becomes the shown one and not on each render. An inline function would scroll the
 * list again with every update. React passes null when it detaches the ref, hence the optional
 * call, and "nearest" leaves a card alone that is already in view.
 */
function bringIntoView(card: HTMLElement | null): void {
  card?.scrollIntoView({ block: 'nearest' });
}
