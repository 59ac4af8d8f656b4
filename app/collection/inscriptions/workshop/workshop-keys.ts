/*
 * Handles the workshop's keyboard shortcuts with one listener on the window, which stays until the
 * returned function is called.
 */
import { INSCRIPTION_COLORS } from '#core/catalogs/inscription-catalog';
import { saveWorkshopPages } from './page-saving';
import { selectColor, useWorkshop } from './workshop-model';

/** Ctrl+S saves the pages, and 1 to 3 select a colour. Returns a function that removes the listener. */
export function listenToWorkshopKeys(): () => void {
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}

function onKeyDown(event: KeyboardEvent): void {
  if ((event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 's') {
    // Keeps the browser from opening its own dialog for saving the web page.
    event.preventDefault();
    void saveWorkshopPages();
    return;
  }
  // Key "2" gives index 1. Letters give NaN and "0" gives -1, so color is undefined for them.
  const color = INSCRIPTION_COLORS[Number(event.key) - 1];
  // Digits typed into a field must not change the colour.
  const isTyping = event.target instanceof Element && event.target.matches('input, textarea, select');
  if (color && !isTyping && useWorkshop.getState().tab === 'assembly') selectColor(color);
}
