/*
 * Turns the icon tables into a flat list of paintings, each a file path with its SVG text. Table
 * rows name their hues, which subjectOf resolves before a painting style is applied. Buffs and
 * ranks take their colours from catalogs instead, and so build their subjects themselves. Nothing
 * is written to disk here.
 */
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import { RANK_REALM_STYLES } from '#shared/ranks/rank-realms';
import { type IconFolder, resolveItemIconCategory } from '#ui/icons/icon-keys';
import { mix, type Painting } from '../svg.ts';
import { HUES, type Hue, hueOf } from './hues.ts';
import type { IconRow, IconTable } from './icon-row.ts';
import {
  paintDisc,
  paintEmblem,
  paintGem,
  paintMedal,
  paintRank,
  paintSkill,
  paintThing,
  type Subject,
} from './paint-icon.ts';
import { BUFF_GLYPHS } from './tables/buffs.ts';
import {
  BAG,
  INTERFACE,
  MEDALS,
  OBJECTIVES,
  ROLES,
  SOCIAL,
  SOLDIERS,
  WORLD_GOODS,
} from './tables/collection.ts';
import { ITEMS } from './tables/items.ts';
import { RANK_GLYPHS } from './tables/ranks.ts';
import { INSCRIPTIONS, RUNES } from './tables/runes.ts';
import { SKILLS, SPELLS } from './tables/skills.ts';

/**
 * Other categories find no entry, and paintThing then leaves out the frame.
 */
const ITEM_BORDERS: Readonly<Record<string, Hue>> = { epic: HUES.violet, legendary: HUES.gold };

/** Every file in "/assets/icons/", including the minions of the support commander. */
export function paintIcons(): Painting[] {
  // Two tables go to the objectives folder, so their names must differ or two paintings would
  // share a path. The bag passes only the subject on, since paintThing would take the name as its
  // border.
  return [
    ...fromTable('skills', SKILLS, (subject, name) => paintSkill(subject, name.endsWith('_R'))),
    ...fromTable('spells', SPELLS, (subject) => paintSkill(subject, false)),
    ...fromTable('items', ITEMS, (subject, name) =>
      paintThing(subject, ITEM_BORDERS[resolveItemIconCategory(name)]),
    ),
    ...fromTable('runes', RUNES, paintDisc),
    ...fromTable('inscriptions', INSCRIPTIONS, paintGem),
    ...fromTable('bag', { ...BAG, ...WORLD_GOODS }, (subject) => paintThing(subject)),
    ...fromTable('social', SOCIAL, paintEmblem),
    ...fromTable('roles', ROLES, paintEmblem),
    ...fromTable('objectives', OBJECTIVES, paintEmblem),
    ...fromTable('objectives', MEDALS, paintMedal),
    ...fromTable('ui', INTERFACE, paintEmblem),
    ...fromTable('buffs', { dragon_buff: OBJECTIVES.dragon!, baron_buff: OBJECTIVES.baron! }, paintDisc),
    ...soldiers(),
    ...buffs(),
    ...ranks(),
  ];
}

function fromTable(
  folder: IconFolder,
  table: IconTable,
  paint: (subject: Subject, name: string) => string,
): Painting[] {
  return Object.entries(table).map(([name, row]) => icon(folder, name, paint(subjectOf(row), name)));
}

function soldiers(): Painting[] {
  return Object.entries(SOLDIERS).map(([name, row]) => ({
    path: `ui/minion-doctrine/${name}.webp`,
    svg: paintEmblem(subjectOf(row)),
  }));
}

/**
 * A row of two entries uses its material's hue for the ground as well.
 */
function subjectOf([glyph, material, ground = material]: IconRow): Subject {
  return { glyph, material: HUES[material], ground: HUES[ground] };
}

/** Harmful effects have a red ground, whatever their own colour. */
function buffs(): Painting[] {
  // When tables share a name, the later one wins.
  const sources: IconTable = { ...SKILLS, ...SPELLS, ...ITEMS, ...RUNES };
  return BUFF_ICON_CATALOG.flatMap(({ key, color, isDebuff }) => {
    // A buff without an entry is left out. The entry may name a row of another table, whose glyph
    // is then borrowed, or else a glyph directly.
    const named = BUFF_GLYPHS[key];
    if (!named) return [];
    const ground = isDebuff ? HUES.blood : hueOf(color);
    const material = hueOf(mix(color, '#ffffff', 0.4));
    return icon('buffs', key, paintDisc({ glyph: sources[named]?.[0] ?? named, material, ground }));
  });
}

function ranks(): Painting[] {
  // The accent serves as the light tone, and the ground lies 70% of the way from primary to
  // secondary.
  return RANK_REALM_STYLES.map(({ id, accent, primary, secondary, wingCount }) => {
    const ground = hueOf(mix(primary, secondary, 0.7));
    return icon(
      'ranks',
      id,
      paintRank({ glyph: RANK_GLYPHS[id]!, material: [accent, primary, secondary], ground }, wingCount),
    );
  });
}

function icon(folder: IconFolder, name: string, svg: string): Painting {
  return { path: `icons/${folder}/${name}.webp`, svg };
}
