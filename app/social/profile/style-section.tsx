/*
 * Lets the player change the look and the name of the own profile. Edits go to the model, and the
 * sections read them back from its store, which also holds the renaming flag that opens and closes
 * the rename window. Only the typed name is local, and it is checked with the server after a pause
 * in typing.
 */
import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { RenameWindow } from '#app/account/tab/rename-window.tsx';
import { Wardrobe } from '#app/account/tab/wardrobe.tsx';
import { useIsRunning } from '#app/shell/server-actions';
import { useAnswer } from '#app/shell/use-answer';
import layout from '#app/shell/window-layout.module.css';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Identity } from './profile-parts.tsx';
import type { SectionProps } from './use-own-profile';

const NAME_CHECK_DELAY_MS = 280;

/**
 * Only these two frames get a name here; the keys are frame ids as the wardrobe looks them up.
 */
const FRAME_NAMES = new Map<string, TextPair>([
  ['legendary', ['瑶光典藏', 'Legendary']],
  ['default', ['经典玄铁', 'Classic']],
]);

export function StyleSection({ model }: SectionProps) {
  const { say } = useI18n();
  const { name, looks, titles, renaming } = useStore(model.store);
  // The equipped title is added to the owned ones, so that the wardrobe can offer it even if the
  // list lacks it. The Set drops it again when it is there already.
  return (
    <>
      <div className={layout.bar}>
        <div className={layout.fill}>
          <Identity {...{ name, looks }} />
        </div>
        <Button size="small" glyph="edit" onClick={() => model.store.setState({ renaming: true })}>
          {say('修改道号', 'Change name')}
        </Button>
      </div>
      <Wardrobe
        looks={looks}
        titles={[...new Set([...titles, looks.equippedTitle])]}
        saving={useIsRunning('looks')}
        frameNames={FRAME_NAMES}
        onEdit={(change) => model.editLooks(change)}
        onSave={(change) => model.saveLooks(change)}
      />
      {renaming && <RenameEditor model={model} />}
    </>
  );
}

function RenameEditor({ model }: SectionProps) {
  const { say } = useI18n();
  const { name, renameCards } = useStore(model.store);
  // The editor is mounted only while renaming is true, so each opening starts from the current
  // name.
  const [typed, setTyped] = useState(name);
  // An unchanged name becomes an empty string, which is not checked, so no verdict on the player's
  // own name appears.
  const check = useNameCheck(typed.trim() === name ? '' : typed.trim());
  return (
    <RenameWindow
      typed={typed}
      verdict={check ? { valid: check.valid, message: say(check.messageZh, check.messageEn) } : undefined}
      renaming={useIsRunning('rename')}
      cards={renameCards}
      onType={setTyped}
      onSubmit={() => model.rename(typed)}
      onClose={() => model.store.setState({ renaming: false })}
    />
  );
}

/** Asks the server whether the name is available when the player has stopped typing for a moment. */
function useNameCheck(name: string) {
  const [rested, setRested] = useState('');
  useEffect(() => {
    // Each keystroke clears the timer of the one before, so only a name left alone for 280 ms
    // becomes rested.
    const timer = setTimeout(setRested, NAME_CHECK_DELAY_MS, name);
    return () => clearTimeout(timer);
  }, [name]);
  // Going from "Yun" to "Yuna" makes rested stale in the same render, so asked is empty at once
  // and the old verdict is not asked for the new text.
  const asked = rested === name ? name : '';
  return useAnswer(useCallback(() => asked !== '' && apiClient.checkName('role', asked), [asked]));
}
