/*
 * Renders the preset library and the attribute panel to static markup once per control mode and
 * checks the wording about keys and hovering.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it, vi } from 'vitest';
import { InscriptionAttributePanel } from './attribute-panel.tsx';
import { InscriptionPresetLibrary } from './preset-library.tsx';

const device = { controlMode: 'pc' };
// Vitest hoists this above the imports, so the factory may read device only inside useViewport,
// which runs at render time.
vi.mock('#app/shell/viewport-model', () => ({
  useViewport: (select: (viewport: typeof device) => unknown) => select(device),
}));

const nothing = () => {};
const HERO = 'pk_jianxian';

it.each([
  ['pc', ['放大 Q 破风重剑', '悬停']],
  ['mobile', ['放大 1技能 破风重剑']],
])('asks for keys and a mouse only where they are: %s', (controlMode, said) => {
  Object.assign(device, { controlMode });
  const shown = renderToStaticMarkup(
    <>
      <InscriptionPresetLibrary
        selectedHeroId={HERO}
        onApplyToCurrent={nothing}
        onCreateAndBindHero={nothing}
      />
      <InscriptionAttributePanel
        matrix={{ red: [], blue: [], green: [] }}
        shards={[]}
        previewHeroId={HERO}
        onChangePreviewHero={nothing}
        hoverDelta={null}
      />
    </>,
  );
  // The whole list is compared, so an extra mention of hovering (悬停) on mobile fails too.
  expect(shown.match(/放大 \S+ 破风重剑|悬停/g)).toEqual(said);
});
