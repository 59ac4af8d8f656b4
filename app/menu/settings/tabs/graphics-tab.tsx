/*
 * Shows the graphics presets as cards, then the single picture settings and the minion skins.
 * Choosing a card applies the preset's patch to the settings and passes its id to the preferences
 * in the same call. Both are read back on the next render to decide which card is marked.
 */
import { useStore } from 'zustand';
import {
  currentGraphicsPreset,
  GRAPHICS_PRESETS,
  type GraphicsPreset,
} from '#app/menu/settings/graphics-presets';
import { Fields, type SettingsTabProps } from '#app/menu/settings/setting-controls.tsx';
import { PICTURE } from '#app/menu/settings/setting-fields';
import styles from '#app/menu/settings/settings.module.css';
import { Card } from '#ui/controls/card.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import { MinionSkinPicker } from './minion-skin-picker.tsx';

export function GraphicsTab(tab: SettingsTabProps) {
  const { editor, host } = tab;
  const chosenId = useStore(editor.store, ({ prefs }) => prefs.graphicsPreset);
  // The stored id alone doesn't decide, as the settings themselves are passed too. Cards compare
  // with === below, so the result must be an element of GRAPHICS_PRESETS; an equal copy would
  // leave every card unmarked.
  const current = currentGraphicsPreset(chosenId, host.settings);
  return (
    <>
      <div className={styles.presets}>
        {GRAPHICS_PRESETS.map((preset) => (
          <GraphicsPresetCard
            key={preset.id}
            preset={preset}
            selected={preset === current}
            onChoose={() => editor.applySettingsChange(preset.patch, { graphicsPreset: preset.id })}
          />
        ))}
      </div>
      <Fields group={PICTURE} {...tab} />
      <MinionSkinPicker />
    </>
  );
}

function GraphicsPresetCard({
  preset,
  selected,
  onChoose,
}: {
  preset: GraphicsPreset;
  selected: boolean;
  onChoose: () => void;
}) {
  const { say } = useI18n();
  // The order of the three factors matters, as they are taken by place: [1.1, 1, 1.2] becomes
  // brightness(1.1) contrast(1) saturate(1.2). The filter lies on the sample picture only, so the
  // card's texts and ribbon keep their colours.
  const [brightness, contrast, saturation] = preset.filter;
  return (
    <Card selected={selected} className={styles.preset} title={say(...preset.fxTier)} onClick={onChoose}>
      <span
        className={styles.sample}
        style={{ filter: `brightness(${brightness}) contrast(${contrast}) saturate(${saturation})` }}
      >
        <Picture src="/assets/ui/modes/mode_5v5.webp" />
      </span>
      {preset.recommended && (
        <Badge tone="gold" className={styles.ribbon}>
          {say('推荐', 'REC')}
        </Badge>
      )}
      <strong>
        {selected && <LineGlyphIcon name="check" size={14} />}
        {say(...preset.name)}
      </strong>
      <span className={text.faint}>{say(...preset.sub)}</span>
    </Card>
  );
}
