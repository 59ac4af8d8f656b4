/*
 * Lets the player change the two spells during training. The carried pair is read from the
 * battle's launch data and not copied into state, so the buttons show a new choice once the launch
 * data has changed. What is kept here is which slot is open, shared with the picker through
 * onSlot, and which spell the pointer is over. Swapping and picking both report a complete pair
 * through onChoose.
 */
import { useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { spellCooldownSec, spellWords } from '#app/battle/hud/hud-texts';
import { spellKeyLabels } from '#app/battle/session/training-actions';
import { useSettings } from '#app/settings/settings-model';
import { SPELL_ORDER } from '#catalog/spell-texts';
import { withSpell } from '#shared/lobby/mode-spells';
import { IconButton } from '#ui/controls/button.tsx';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import styles from './training.module.css';

/**
 * Constant so that SpellSlot becomes 0 | 1, which lets the compiler check the indexing of a pair.
 */
const SLOTS = [0, 1] as const;
type SpellSlot = (typeof SLOTS)[number];
type SpellPair = [string, string];

/** Shows the hero's two spells and the list of spells that can replace them. */
export function SpellChoice({
  isMobile,
  onChoose,
}: {
  isMobile: boolean;
  /**
   * Receives both spells in slot order, even if just one of them changes.
   */
  onChoose: (spells: SpellPair) => void;
}) {
  const { say } = useI18n();
  const carried = useBattle((battle) => battle.launch?.spells);
  const keys = spellKeyLabels(useSettings((state) => state.keybinds));
  // Undefined means that the picker is closed. Pressing the button of the open slot closes it
  // again.
  const [openSlot, setOpenSlot] = useState<SpellSlot>();
  // Must stay below the hooks, which React needs to run in the same order on each render.
  if (!carried) return null;
  // Fills an empty slot, so that the code below can rely on two ids.
  const spells: SpellPair = [carried[0] ?? 's_flash', carried[1] ?? 's_flash'];
  return (
    <>
      <div className={styles.row}>
        <b>{say('仙术', 'Spell')}</b>
        <div className={styles.spells}>
          {SLOTS.map((slot) => {
            const { name } = spellWords(spells[slot]);
            return (
              <button
                key={slot}
                type="button"
                aria-expanded={slot === openSlot}
                title={say(
                  `点击切换 [${keys[slot]}] 仙术（当前：${name}）`,
                  `Click to switch [${keys[slot]}] spell (${name})`,
                )}
                onClick={() => setOpenSlot(slot === openSlot ? undefined : slot)}
              >
                {!isMobile && <kbd data-tone={slot === 0 ? 'gold' : 'jade'}>{keys[slot]}</kbd>}
                <SpellIcon spellId={spells[slot]} size={22} />
                <span className={text.oneLine}>{name}</span>
              </button>
            );
          })}
          <button
            type="button"
            title={say(`互换 ${keys.join(' / ')} 仙术槽位`, `Swap ${keys.join(' / ')} spell slots`)}
            onClick={() => onChoose([spells[1], spells[0]])}
          >
            {say('互换', 'Swap')}
          </button>
        </div>
      </div>
      {openSlot !== undefined && (
        <SpellPicker
          slot={openSlot}
          keys={isMobile ? undefined : keys}
          onSlot={setOpenSlot}
          {...{ spells, onChoose }}
        />
      )}
    </>
  );
}

interface SpellPickerProps {
  slot: SpellSlot;
  spells: SpellPair;
  /** Undefined on touch screens, where the slots are numbered instead. */
  keys: SpellPair | undefined;
  /**
   * A slot moves the picker to that slot, and undefined closes it.
   */
  onSlot: (slot: SpellSlot | undefined) => void;
  onChoose: (spells: SpellPair) => void;
}

function SpellPicker({ slot, spells, keys, onSlot, onChoose }: SpellPickerProps) {
  const { say } = useI18n();
  // The spell under the pointer. When the pointer leaves, the description returns to the spell
  // carried in the open slot.
  const [preview, setPreview] = useState<string>();
  // Index 0 becomes S1 without key names. In the list, a spell carried in both slots would get the
  // tag of the first, because indexOf stops there.
  const tagOf = (index: number) => keys?.[index] ?? say(`槽${index + 1}`, `S${index + 1}`);
  const slotName = keys?.[slot] ?? say(`槽${slot + 1}`, `Slot ${slot + 1}`);
  // Cooldowns are asked for the training mode, as this picker belongs to its panel.
  const headline = (id: string) => `${spellWords(id).name} (${spellCooldownSec(id, 'training')}s)`;
  const shown = preview ?? spells[slot];
  // withSpell works out the new pair from the current one. Closing the picker afterwards unmounts
  // it, which drops the preview too.
  const choose = (id: string): void => {
    onChoose(withSpell(spells, slot, id));
    onSlot(undefined);
  };
  return (
    <div className={styles.picker} ref={bringIntoView}>
      <header>
        <b>{say(`切换 [${slotName}] 仙术`, `Select [${slotName}] Spell`)}</b>
        {SLOTS.map((index) => (
          <button
            key={index}
            type="button"
            className={styles.tab}
            aria-pressed={index === slot}
            onClick={() => onSlot(index)}
          >
            {tagOf(index)}
          </button>
        ))}
        <IconButton
          glyph="close"
          label={say('关闭仙术列表', 'Close spell picker')}
          onClick={() => onSlot(undefined)}
        />
      </header>
      <div className={styles.options}>
        {SPELL_ORDER.map((id) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === spells[slot]}
            title={`${headline(id)} — ${spellWords(id).desc}`}
            onPointerEnter={() => setPreview(id)}
            onPointerLeave={() => setPreview(undefined)}
            onClick={() => choose(id)}
          >
            <SpellIcon spellId={id} size={26} />
            <span className={text.oneLine}>{spellWords(id).name}</span>
            {spells.includes(id) && <kbd>{tagOf(spells.indexOf(id))}</kbd>}
          </button>
        ))}
      </div>
      <p>
        <b>{headline(shown)}</b> {spellWords(shown).desc}
      </p>
    </div>
  );
}

/**
 * A ref callback, which React calls with the element on mounting and with null on unmounting. It
 * stands outside the component so that its identity stays the same: a function made during
 * rendering would be called again on each render and scroll whenever the preview changes. With
 * 'nearest', a picker that is already in view does not move.
 */
function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
