/*
 * Mounts the kit as a page of its own, with one sheet visible at a time. KitPage holds the name of
 * the chosen sheet, the tabs change it, and the name selects the component to render from SHEETS.
 * The language button sits beside the tabs and acts on the whole interface.
 */
import { StrictMode, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { IconButton } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { setLocale } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { UiRoot } from '#ui/layers/ui-root.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import { Controls } from './controls.tsx';
import { Icons } from './icons.tsx';
import styles from './kit.module.css';
import { Lanes, Layers } from './layers.tsx';
import { Lists } from './lists.tsx';
import { Ornaments } from './ornaments.tsx';

/* The whole kit in all states: `npm run dev`, then /tools/kit/. In a portrait window it is shown rotated. */

const SHEETS = { Controls, Lists, Ornaments, Icons, Layers, Lanes };
/**
 * The order of the keys in SHEETS is the order of the tabs, and the first one opens at the start.
 * The names are also the tab labels, by which photograph.ts finds the tabs.
 */
const NAMES = Object.keys(SHEETS) as (keyof typeof SHEETS)[];

function KitPage() {
  const { say } = useI18n();
  const [name, setName] = useState(NAMES[0]!);
  // The capital letter matters: JSX would take a lower-case name for an HTML element. Another
  // sheet is another component type, so switching unmounts the old sheet and drops its state.
  const Sheet = SHEETS[name];
  // The language button lets say choose the locale to switch to: the Chinese text comes first in
  // its calls, so in Chinese it yields "en-US", and in English "zh-CN".
  const tools = (
    <>
      <Tabs
        label="Sheets"
        options={NAMES.map((value) => ({ value, label: value }))}
        value={name}
        onChange={setName}
      />
      <IconButton glyph="globe" label="Language" onClick={() => setLocale(say('en-US', 'zh-CN'))} />
    </>
  );
  // The window's proportions are read during render, and nothing here listens for a resize.
  return (
    <UiRoot turned={innerHeight > innerWidth}>
      <Screen title={say('百宝阁', 'Kit')} tools={tools} backdrop={<Backdrop />} className={styles.sheet}>
        <Sheet />
      </Screen>
    </UiRoot>
  );
}

createRoot(document.getElementById('app')!).render(
  <StrictMode>
    <KitPage />
  </StrictMode>,
);
