/*
 * Holds the three windows that open over the workshop: sharing or importing a page, binding
 * heroes, and leaving with unsaved changes. The first two work on the page being shown and hand
 * each change to page-editing at once, so they need no confirm button. The leave dialog is given
 * the way out as a callback and takes it only after the changes have been discarded or saved.
 */
import { useState } from 'react';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { inTime } from '#client/platform/patience';
import { encodeRunePageShareCode } from '#core/content/runes/rune-share-code';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { copyTextToClipboard } from '#ui/files/copy-text';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { keepToastThrough, showToast } from '#ui/layers/toast-store';
import { Window } from '#ui/layers/window.tsx';
import text from '#ui/theme/text.module.css';
import { discardChanges, LONGEST_SAVE_MS, useInscriptions } from '../inscription-model';
import { importShareCode, toggleBoundHero } from './page-editing';
import { saveBeforeLeaving } from './page-saving';
import styles from './workshop.module.css';
import { closeDialog, useCurrentPage } from './workshop-model';

export function ShareDialog() {
  const { say } = useI18n();
  const { name, runePage } = useCurrentPage();
  const [pasted, setPasted] = useState('');
  // Worked out anew on each render, so after an import the field shows the code of the page that
  // replaced the old one.
  const code = encodeRunePageShareCode(runePage, name);
  // Copying can fail, and the toast then asks to select the code by hand. The field helps with
  // that by selecting its whole text on focus.
  const copy = async () => {
    if (await copyTextToClipboard(code)) showToast(say('分享码已复制', 'Share code copied'));
    else
      showToast(say('复制失败，请手动选中复制', "Couldn't copy: select the code by hand"), {
        tone: 'cinnabar',
      });
  };
  return (
    <Window
      title={say('分享 / 导入', 'Share / Import')}
      subtitle={shownPageName(name)}
      className={styles.share}
      onClose={closeDialog}
    >
      <TextField
        readOnly
        label={say('本页分享码', 'Code of this page')}
        value={code}
        onChange={() => {}}
        onFocus={(event) => event.target.select()}
      />
      <Button glyph="copy" onClick={copy}>
        {say('复制', 'Copy')}
      </Button>
      <TextField
        label={say('粘贴分享码，覆盖本页', 'Paste a code to replace this page')}
        placeholder="MW1:..."
        value={pasted}
        onChange={setPasted}
      />
      <Button variant="gold" onClick={() => importShareCode(pasted)}>
        {say('导入', 'Import')}
      </Button>
    </Window>
  );
}

export function BindDialog() {
  const { say } = useI18n();
  // Compared by identity with the pages from the store, so a hero is marked only if his page is
  // this very object.
  const shown = useCurrentPage();
  const pages = useInscriptions(({ store }) => store.pages);
  const name = shownPageName(shown.name);
  const subtitle = say(`所选英雄出战时使用【${name}】`, `The chosen heroes fight with "${name}"`);
  return (
    <Window
      title={say('绑定英雄', 'Bind Heroes')}
      subtitle={subtitle}
      className={styles.bind}
      onClose={closeDialog}
    >
      {UI_HEROES.map(({ id, nameZh, nameEn }) => {
        // Undefined for a hero whom no page lists. His card then says that he follows the default
        // page.
        const bound = pages.find(({ boundHeroIds }) => boundHeroIds.includes(id));
        return (
          <Card key={id} selected={bound === shown} onClick={() => toggleBoundHero(id)}>
            <HeroAvatar heroId={id} size={44} active={bound === shown} />
            <span className={text.oneLine}>{say(nameZh, nameEn)}</span>
            <small>{bound ? shownPageName(bound.name) : say('跟随默认', 'Default page')}</small>
          </Card>
        );
      })}
    </Window>
  );
}

/**
 * The parent decides what leaving means, such as closing the workshop or opening the store.
 */
export function LeaveDialog({ onLeave }: { onLeave: () => void }) {
  const { say } = useI18n();
  // The changes are dropped first, so that nothing is left unsaved by the time the way out is
  // taken.
  const discard = () => {
    discardChanges();
    onLeave();
  };
  // Locks the window and the discard button while the save runs, since discarding at that moment
  // would interfere with it. It isn't set back, because both outcomes end the dialog.
  const [isSaving, setSaving] = useState(false);
  // A refused save gives false, and a rejected one is turned into false, so either closes just
  // this dialog and keeps the player in the workshop with the changes. A successful save has
  // already shown its toast, so the way out is taken through keepToastThrough.
  const save = async () => {
    setSaving(true);
    // Without an answer, the player returns to the workshop.
    if (await inTime(saveBeforeLeaving(), LONGEST_SAVE_MS).catch(() => false)) keepToastThrough(onLeave);
    else closeDialog();
  };
  const buttons = (
    <>
      <Button disabled={isSaving} onClick={discard}>
        {say('放弃修改', 'Discard')}
      </Button>
      <Button variant="gold" onClick={save}>
        {say('保存并离开', 'Save and leave')}
      </Button>
    </>
  );
  return (
    <Window
      title={say('尚未保存', 'Unsaved changes')}
      size="small"
      footer={buttons}
      locked={isSaving}
      onClose={closeDialog}
    >
      {say(
        '铭文页有未保存的修改。铭文的升级与重置已经生效，不受影响。',
        'Your pages have unsaved changes. Upgrades and resets are kept either way.',
      )}
    </Window>
  );
}
