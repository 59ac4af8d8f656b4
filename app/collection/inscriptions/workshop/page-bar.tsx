import type { ReactNode } from 'react';
import { shownPageName } from '#catalog/heroes/shown-page-name';
import { IconButton } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { say } from '#ui/language/i18n';
import styles from './assembly.module.css';
import { renameCurrentPage } from './page-editing';
import { showDialog, useCurrentPage } from './workshop-model';

/** Shows which page is being changed. On small screens, where the list of pages is missing, it also opens it. */
export function PageBar({ children }: { children?: ReactNode }) {
  const { name } = useCurrentPage();
  return (
    <div className={styles.bar}>
      <IconButton
        glyph="menu"
        className={styles.whenShort}
        label={say('铭文方案', 'Pages')}
        onClick={() => showDialog('pages')}
      />
      <TextField
        hideLabel
        glyph="edit"
        className={styles.grows}
        label={say('铭文页名称', 'Page name')}
        value={shownPageName(name)}
        onChange={renameCurrentPage}
      />
      {children}
    </div>
  );
}
