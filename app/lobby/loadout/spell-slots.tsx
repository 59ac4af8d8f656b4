/*
 * Shows the player's spells as cards and lets one of them be replaced in a window. A press on a
 * card stores its index, which opens the picker for that slot. The picker keeps its own candidate
 * until it is confirmed; then the whole new list goes through `useEarlyChoice` to the parent's
 * `onChange`.
 */
import { useState } from 'react';
import { allowedSpells, SPELL_TIPS_ZH } from '#app/shell/spell-choice';
import { useSkillGuide } from '#app/shell/use-skill-guide';
import { SPELL_INFO } from '#catalog/spell-texts';
import { withSpell } from '#shared/lobby/mode-spells';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { useEarlyChoice } from '#ui/controls/use-early-choice';
import { SpellBadge } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './loadout.module.css';

interface SpellSlotsProps {
  modeId: string;
  spells: readonly string[];
  /**
   * Gets the full list of spells, not just the changed one.
   */
  onChange: (spells: string[]) => unknown;
}

/** Shows the two summoner spells. A press on one opens the choice. */
export function SpellSlots({ modeId, spells: told, onChange }: SpellSlotsProps) {
  const { say } = useI18n();
  // Undefined means that the picker is closed. The first slot is 0, so a plain truth test would
  // never open it.
  const [slot, setSlot] = useState<number>();
  const close = () => setSlot(undefined);
  // On a bad line, the draft may tell of the first choice only after the second one, which would undo it.
  const [spells, choose] = useEarlyChoice(told, (choice) => onChange([...choice]));
  return (
    <>
      {spells.map((spellId, index) => (
        <Card
          key={spellId}
          className={styles.slot}
          aria-label={say(`灵技 ${index + 1}`, `Spell ${index + 1}`)}
          onClick={() => setSlot(index)}
        >
          <SpellBadge spellId={spellId} size={40} />
        </Card>
      ))}
      {slot !== undefined && (
        <SpellPicker
          allowed={allowedSpells(modeId)}
          held={spells[slot]!}
          onClose={close}
          onConfirm={(spellId) => {
            // Builds on the list shown here rather than on `told`, which may still lack the
            // previous choice.
            choose(withSpell(spells, slot, spellId));
            close();
          }}
        />
      )}
    </>
  );
}

interface SpellPickerProps {
  /**
   * Needs at least one entry, each with its texts in `SPELL_INFO`, because the first may become
   * the candidate and its texts are read without a check.
   */
  allowed: string[];
  held: string;
  onConfirm: (spellId: string) => void;
  onClose: () => void;
}

function SpellPicker({ allowed, held, onConfirm, onClose }: SpellPickerProps) {
  const { say, translate, zh } = useI18n();
  const tell = useSkillGuide();
  // A held spell that the mode does not allow gives way to the first allowed one: with a and b
  // allowed and c held, the picker starts at a. Closing unmounts the picker, so an unconfirmed
  // candidate is forgotten.
  const [candidate, setCandidate] = useState(allowed.includes(held) ? held : allowed[0]!);
  const { nameZh, nameEn, descZh, descEn } = SPELL_INFO.get(candidate)!;
  const confirm = (
    <Button variant="gold" onClick={() => onConfirm(candidate)}>
      {say('确定', 'Confirm')}
    </Button>
  );
  return (
    <Window
      title={say('选择灵技', 'Choose a spell')}
      footer={confirm}
      className={styles.picker}
      onClose={onClose}
    >
      <div className={styles.spells}>
        {allowed.map((id) => (
          <Card key={id} selected={id === candidate} onClick={() => setCandidate(id)}>
            <SpellBadge spellId={id} size={40} />
            {SPELL_INFO.get(id)![zh ? 'nameZh' : 'nameEn']}
          </Card>
        ))}
      </div>
      <Panel inset title={say(nameZh, nameEn)}>
        <p>{say(descZh, descEn)}</p>
        <p className={text.soft}>{tell(translate(SPELL_TIPS_ZH.get(candidate) ?? ''))}</p>
      </Panel>
    </Window>
  );
}
