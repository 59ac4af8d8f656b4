/*
 * Draws the icon sheet of the kit: one panel of icon components, then one panel for each folder of
 * picture files. The list of files is built once, when the module loads, and Icons filters it by
 * folder as it renders. The first panel also passes ids such as "unknown", to show what a
 * component draws when it has no picture.
 */
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import type { IconFolder } from '#ui/icons/icon-keys';
import { SPELL_ICON_PALETTES } from '#ui/icons/icon-palettes';
import { IconPlate } from '#ui/icons/icon-plate.tsx';
import { Icon, LaneIcon, MedalIcon, ObjectiveIcon } from '#ui/icons/icons.tsx';
import { ItemIcon, SkillIcon, SpellBadge } from '#ui/icons/layered-icons.tsx';
import { drawSpellGlyph } from '#ui/icons/plate-glyphs.tsx';
import { KeystoneIcon, RuneMinorIcon, RuneShardIcon, RuneTreeIcon } from '#ui/icons/rune-icons.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { square } from '#ui/theme/rem';
import styles from './kit.module.css';

/**
 * Just the keys of the glob are used, so the pictures are not imported here; Icon gets a folder
 * and a name instead. The pattern matches exactly one folder level.
 */
const FILES = Object.keys(import.meta.glob('/public/assets/icons/*/*.webp')).map((path) => {
  // Splitting at slashes and dots makes "/public/assets/icons/ui/menu_store.webp" end in "ui",
  // "menu_store", "webp", and the extension is dropped. A further dot in a file name would shift
  // these parts.
  const [folder, name] = path.split(/[/.]/).slice(-3);
  return { folder: folder as IconFolder, name: name! };
});

export function Icons() {
  // The Set keeps one entry for each folder in the order of the files, and toReversed then puts
  // the last folder first.
  return (
    <>
      <Panel title="Components, and what stands in for a missing picture" className={styles.wide}>
        <div className={styles.flow}>
          <SkillIcon heroId="lyra" slot="R" size={48} />
          <SpellBadge spellId="s_mark" shape="circle" />
          <KeystoneIcon keystoneId="r_k_comet" />
          <RuneTreeIcon treeId="panshi" />
          <RuneShardIcon shardId="as" />
          <LaneIcon lane="adc" />
          <RuneMinorIcon minorId="unknown" />
          <MedalIcon kind="unknown" />
          <ObjectiveIcon kind="unknown" />
          <SkillIcon heroId="lyra" slot="R2" size={48} />
          {['i_boot_', 'c_', 'i_'].map((itemId) => (
            <ItemIcon key={itemId} itemId={itemId} size={48} />
          ))}
          {[...SUMMONER_SPELLS.keys()].map((id) => (
            <span key={id} style={square(40)}>
              <IconPlate id={id} palette={SPELL_ICON_PALETTES.get(id)!} ornate dashedRing>
                {drawSpellGlyph(id, id)}
              </IconPlate>
            </span>
          ))}
        </div>
      </Panel>
      {[...new Set(FILES.map(({ folder }) => folder))].toReversed().map((folder) => (
        <Panel key={folder} title={folder} className={styles.wide}>
          <div className={styles.flow}>
            {FILES.filter((file) => file.folder === folder).map((file) => (
              <Icon key={file.name} {...file} title={file.name} size={48} />
            ))}
          </div>
        </Panel>
      ))}
    </>
  );
}
