/*
 * Puts inscriptions into the slots of the current page and takes them out again. Each action reads
 * the current matrix, builds a changed copy and writes it back through setCurrentInscriptions, so
 * the stored matrix is never altered in place. Levels aren't chosen by the caller: they follow
 * from the inventory and from the copies already in the column. The selected slot is kept in step,
 * moving on after equipping and being dropped when its slot is cleared.
 */
import {
  getInscription,
  INSCRIPTION_COLOR_INFO,
  INSCRIPTION_SLOTS_PER_COLOR as SLOTS,
} from '#core/catalogs/inscription-catalog';
import { createEmptyInscriptionPage } from '#core/catalogs/inscription-page';
import {
  applyInscriptionInventoryToPage,
  getOwnedInscriptionLevel,
} from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionColor, InscriptionPage } from '#core/model/inscriptions';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import {
  clearSelection,
  currentMatrix,
  currentPage,
  currentStore,
  isSameSlot,
  setCurrentRunePage,
  useWorkshop,
} from './workshop-model';

const SMALL_BATCH = 5;

type Column = InscriptionPage[InscriptionColor];

/** Uses the selected slot if its colour fits, otherwise the first empty slot, otherwise the last one. */
export function equipInscription(id: string): void {
  const color = getInscription(id)?.color;
  if (!color) return;
  const column = currentMatrix()[color];
  const { selectedSlot } = useWorkshop.getState();
  // A selection in another colour doesn't count, and it is left as it is.
  const chosen = selectedSlot?.color === color ? selectedSlot.index : undefined;
  // The index can be 0, so the fallbacks need ?? and not ||. With a full column and no fitting
  // selection, slot 9 is overwritten.
  const filled = fillSlots(color, [chosen ?? firstEmpty(column) ?? SLOTS - 1], id);
  if (chosen === undefined) return;
  // Moves the selection to the next gap, so that repeated clicks fill the column. It ends when no
  // slot is empty.
  const index = firstEmpty(filled);
  useWorkshop.setState({ selectedSlot: index === undefined ? null : { color, index } });
}

/**
 * A count of ten fills all slots of the colour. Any other count places five copies, first in empty slots,
 * then over other inscriptions, starting with the last slot.
 */
export function batchEquipInscription(id: string, count: number): void {
  const inscription = getInscription(id);
  if (!inscription) return;
  const { color, nameZh, nameEn } = inscription;
  const column = currentMatrix()[color];
  const all = [...column.keys()];
  const empty = all.filter((index) => !column[index]);
  // Slots that already hold this inscription are left out, so no copy is placed over its own kind.
  const others = all.filter((index) => column[index] && column[index].id !== id).reverse();
  // With slots 7 to 9 empty and copies in 0 and 1, the order is 7, 8, 9, 6, 5. Fewer than five
  // places remain if not enough slots qualify, so the toast counts the places and not the request.
  const places = count === SLOTS ? all : [...empty, ...others].slice(0, SMALL_BATCH);
  fillSlots(color, places, id);
  clearSelection();
  showToast(
    count === SLOTS
      ? say(`已一键填满 10 枚【${nameZh}】`, `Filled 10× ${nameEn}`)
      : say(`已批量装配 ${places.length} 枚【${nameZh}】`, `Equipped ${places.length}× ${nameEn}`),
  );
}

export function clearInscriptionSlot(color: InscriptionColor, index: number): void {
  const matrix = currentMatrix();
  // Also catches index -1, which removeInscriptionCopy passes when there is no copy. Without this
  // check, with(-1) would count from the end and clear the last slot.
  if (!matrix[color][index]) return;
  const cleared = { ...matrix, [color]: matrix[color].with(index, null) };
  // The copies that are left move up to the best levels.
  setCurrentInscriptions(applyInscriptionInventoryToPage(cleared, currentStore().inventory));
  if (isSameSlot(useWorkshop.getState().selectedSlot, { color, index })) clearSelection();
}

export function removeInscriptionCopy(id: string): void {
  const color = getInscription(id)?.color;
  if (color)
    clearInscriptionSlot(
      color,
      currentMatrix()
        [color].map((slot) => slot?.id)
        .lastIndexOf(id),
    );
}

export function clearInscriptionSlots(target: InscriptionColor | 'all'): void {
  const empty = createEmptyInscriptionPage();
  clearSelection();
  if (target === 'all') {
    setCurrentInscriptions(empty);
    showToast(say('已清空当前铭文页全部 30 个槽位', 'Cleared all 30 slots'));
    return;
  }
  const { nameZh, nameEn } = INSCRIPTION_COLOR_INFO[target];
  setCurrentInscriptions({ ...currentMatrix(), [target]: empty[target] });
  showToast(say(`已清空【${nameZh}】槽位`, `Cleared ${nameEn} slots`));
}

export function countInscriptionCopies(column: Column, id: string): number {
  return column.filter((slot) => slot?.id === id).length;
}

/**
 * Turns the -1 of indexOf into undefined, so that callers can use ??.
 */
function firstEmpty(column: Column): number | undefined {
  return column.includes(null) ? column.indexOf(null) : undefined;
}

/** Each new copy has the level of the best owned one that isn't in the column yet. */
function fillSlots(color: InscriptionColor, places: readonly number[], id: string): Column {
  const matrix = currentMatrix();
  const { inventory } = currentStore();
  const column = [...matrix[color]];
  // Counts the copies that stay, leaving out those about to be overwritten. With copies in slots 0
  // and 1, filling slot 5 starts at rank 2, but replacing slot 1 starts at rank 1.
  let used = column.filter((slot, index) => slot?.id === id && !places.includes(index)).length;
  for (const index of places) column[index] = { id, level: getOwnedInscriptionLevel(inventory, id, used++) };
  setCurrentInscriptions({ ...matrix, [color]: column });
  return column;
}

function setCurrentInscriptions(inscriptions: InscriptionPage): void {
  setCurrentRunePage({ ...currentPage().runePage, inscriptions });
}
