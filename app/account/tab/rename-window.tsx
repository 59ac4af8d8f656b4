/*
 * Draws the window for a new name and keeps no state of its own. The typed text, the verdict on it
 * and the running request come in as props, and typing, submitting and closing go back out through
 * callbacks.
 */
import { RENAME_PRICE } from '#shared/account-api/roles';
import { Button } from '#ui/controls/button.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { isForInputMethod } from '#ui/controls/input-method';
import { formatNumber, plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import styles from './account-tab.module.css';

interface RenameWindowProps {
  typed: string;
  /** Says whether the name is free, once the server has been asked. */
  verdict?: { valid: boolean; message: string };
  renaming: boolean;
  /** How many rename cards the player has, if that is known. */
  cards?: number;
  onType: (name: string) => void;
  /**
   * Called by the button and by Enter in the text field.
   */
  onSubmit: () => unknown;
  onClose: () => void;
}

export function RenameWindow({
  typed,
  verdict,
  renaming,
  cards,
  onType,
  onSubmit,
  onClose,
}: RenameWindowProps) {
  const { say } = useI18n();
  const submit = (
    <Button variant="gold" waiting={renaming} onClick={onSubmit}>
      {say('确认改名', 'Rename')}
    </Button>
  );
  // An Enter that belongs to an input method only confirms characters, so it must not submit. The
  // field turns to an error only when `valid` is false; without a verdict it shows neither hint
  // nor error.
  return (
    <Window
      size="small"
      title={say('修改道号', 'New name')}
      footer={submit}
      className={styles.rename}
      onClose={onClose}
    >
      <TextField
        autoFocus
        label={say('新道号', 'Name')}
        maxLength={12}
        value={typed}
        hint={verdict?.message}
        error={verdict?.valid === false ? verdict.message : undefined}
        onChange={onType}
        onKeyDown={(event) => event.key === 'Enter' && !isForInputMethod(event.nativeEvent) && onSubmit()}
      />
      <p>
        {say(
          `首次改名免费，之后消耗改名卡或 ${RENAME_PRICE} 金币`,
          `The first rename is free; later ones take a Rename Card or ${formatNumber(RENAME_PRICE)} gold`,
        )}
        {cards !== undefined && say(`（持有改名卡 ×${cards}）`, ` (you have ${plural(cards, 'card')})`)}
      </p>
    </Window>
  );
}
