/*
 * Lets the player view and change the build plans of a hero. The plans live in the model, not in
 * this view: choosing a plan, opening a slot and picking an item all write to the model's state,
 * and the view redraws from it. Picking an item changes the plan as an unsaved edit, which lasts
 * until the player saves or discards it. Below the slots stands the recommended loadout of the
 * same hero.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import layout from '#app/collection/prep/prep.module.css';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { formatItemEffectLines, formatItemStatLines } from '#catalog/item-texts';
import { getItemDef, ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { BUILD_SLOTS } from '#shared/account-api/collection';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import type { BuildPlans } from './build-plans';
import styles from './heroes.module.css';
import { RecommendedLoadout } from './recommended-loadout.tsx';

/**
 * Filtered once when the module loads, since the catalog is the same for every hero and slot.
 * Items of other categories can't be picked here.
 */
const BUILD_ITEM_POOL = ITEM_CATALOG.filter(({ category }) =>
  ['legendary', 'boots', 'epic'].includes(category),
);
/**
 * The slot numbers from 0 to BUILD_SLOTS - 1. Cards are drawn from these and not from the plan's
 * items, so that unfilled slots can be clicked as well.
 */
const SLOTS = Array.from({ length: BUILD_SLOTS }, (_, slot) => slot);

export function BuildPlansView({ hero, plans: model }: { hero: UiHeroRecord; plans: BuildPlans }) {
  const { say, translate } = useI18n();
  // Reads the whole state, so every change in the model redraws this view.
  const { plans, planIndex, isEdited, savingBuilds, editedSlot } = useStore(model);
  // Called without a number it closes the picker. Slot 0 is a valid slot, which is why the
  // picker's condition below compares with undefined instead of testing for a truthy value.
  const editSlot = (editedSlot?: number) => model.setState({ editedSlot });
  // The index starts at 0 and is changed here only to positions taken from the list of plans, so a
  // plan exists for it.
  const { items } = plans[planIndex]!;
  return (
    <div className={layout.page}>
      <Heading tools={isEdited && <UnsavedMark onDiscard={() => model.discardEdits()} />}>
        {say('出装方案', 'Build plans')}
      </Heading>
      <div className={layout.line}>
        <Select
          label={say('方案', 'Plan')}
          hideLabel
          className={layout.grow}
          options={plans.map(({ name }, value) => ({ value, label: translate(name) }))}
          value={planIndex}
          onChange={(planIndex) => model.setState({ planIndex })}
        />
        <Button variant="gold" onClick={() => void model.saveBuildPlans()}>
          {savingBuilds ? say('保存中…', 'Saving…') : say('保存方案', 'Save')}
        </Button>
      </div>
      <div className={styles.items}>
        {SLOTS.map((slot) => {
          // A plan may hold fewer items than there are slots. With two items, slots 0 and 1 show
          // them and the others look up the empty id and show a plus. An item picked for slot 4
          // then lands in slot 2, because the model closes gaps.
          const item = getItemDef(items[slot] ?? '');
          return (
            <Card
              key={slot}
              className={styles.slot}
              aria-label={say(`第 ${slot + 1} 件装备`, `Item ${slot + 1}`)}
              title={item && itemName(item)}
              onClick={() => editSlot(slot)}
            >
              {item ? (
                <ItemIcon itemId={item.id} category={item.category} size={40} />
              ) : (
                <LineGlyphIcon name="plus" size={24} />
              )}
              <span className={text.oneLine}>{item && itemName(item)}</span>
            </Card>
          );
        })}
      </div>
      <RecommendedLoadout hero={hero} />
      {editedSlot !== undefined && (
        <ItemPicker
          chosenId={items[editedSlot]}
          onPick={(itemId) => model.setBuildPlanItem(editedSlot, itemId)}
          onClose={() => editSlot()}
        />
      )}
    </div>
  );
}

/**
 * Drawn only while there are unsaved edits. Confirming doesn't reset isAsking: the dialog vanishes
 * together with this mark once isEdited is false.
 */
function UnsavedMark({ onDiscard }: { onDiscard: () => void }) {
  const { say } = useI18n();
  const [isAsking, setAsking] = useState(false);
  const title = say('放弃修改', 'Discard');
  return (
    <>
      <Badge tone="cinnabar">{say('未保存', 'Unsaved')}</Badge>
      <Button size="small" onClick={() => setAsking(true)}>
        {title}
      </Button>
      {isAsking && (
        <ConfirmDialog title={title} danger onConfirm={onDiscard} onCancel={() => setAsking(false)}>
          {say('五套方案将恢复为上次保存的内容。', 'All five plans go back to what you saved last.')}
        </ConfirmDialog>
      )}
    </>
  );
}

function ItemPicker({
  chosenId,
  onPick,
  onClose,
}: {
  /**
   * Undefined if the slot that was clicked has no item yet. No card is then marked as selected.
   */
  chosenId: string | undefined;
  /**
   * An empty id removes the item. The model clears editedSlot before anything else, so each pick
   * also closes the window, even a pick of the item that is already there.
   */
  onPick: (itemId: string) => void;
  onClose: () => void;
}) {
  const { say, zh } = useI18n();
  // Offered only for a filled slot, as there is nothing to take out of an empty one.
  const remove = chosenId && (
    <Button size="small" glyph="trash" onClick={() => onPick('')}>
      {say('卸下', 'Remove')}
    </Button>
  );
  return (
    <Window
      size="large"
      title={say('选择装备', 'Choose an item')}
      tools={remove}
      className={styles.pool}
      onClose={onClose}
    >
      {BUILD_ITEM_POOL.map((item) => (
        <Tooltip key={item.id} content={formatItemEffectLines(item, zh).join('\n')}>
          <Card selected={item.id === chosenId} className={layout.line} onClick={() => onPick(item.id)}>
            <ItemIcon itemId={item.id} category={item.category} size={40} />
            <span className={layout.grow}>
              {itemName(item)}
              <small className={classNames(text.faint, layout.wrap)}>
                {[say(`${item.cost} 金`, `${item.cost}g`), ...formatItemStatLines(item, zh)].map((fact) => (
                  <span key={fact}>{fact}</span>
                ))}
              </small>
            </span>
          </Card>
        </Tooltip>
      ))}
    </Window>
  );
}
