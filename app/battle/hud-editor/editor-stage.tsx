/*
 * Draws the elements on a scaled stage and turns pointer movements into layout edits. A press on
 * an element selects it and records the grip in a ref; moves on the stage convert the pointer to
 * percent, subtract the grip and save through editProfile, and the changed profile comes back as
 * new elements. What is drawn can differ from what is stored: panels replace an element's box,
 * small boxes are enlarged, and places near the edge are pulled inwards, all without touching the
 * layout.
 */
import { type CSSProperties, type PointerEvent, useEffect, useRef } from 'react';
import { findHudElementOverlaps, type HudEditorElement } from '#app/battle/hud-editor/editor-elements';
import { editProfile, useHudEditor } from '#app/battle/hud-editor/editor-model';
import { dragElement, gridStepOf } from '#app/battle/hud-editor/layout-edits';
import { useSelections } from '#app/shell/selections-model';
import { keepFlicksFromPage } from '#client/viewport/touch-surface';
import { mapClientPointToElement } from '#client/viewport/virtual-landscape';
import { clamp } from '#core/kernel/geometry';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import { iconUrl, skillIconThemeKey } from '#ui/icons/icon-keys';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import styles from './hud-editor.module.css';

interface EditorStageProps {
  profile: HudLayoutProfile;
  elements: readonly HudEditorElement[];
  /**
   * Width divided by height of the screen that is being imitated; the style sheet receives it as a
   * variable.
   */
  aspect: number;
}

/** Where the pointer took hold of the element, in percent of the screen. */
interface Drag {
  id: string;
  pointerId: number;
  /**
   * Pointer minus the element's own xPct and yPct. Gripped at 52 with the element at 50, the
   * offset is 2, so a pointer at 60 puts the element at 58 and it does not jump to the pointer.
   */
  offsetXPct: number;
  offsetYPct: number;
}

/**
 * Least drawn size in percent of the stage, so that small elements can still be seen and gripped.
 * A round element 3 wide is drawn 4.6 wide, but the overlap check is given the real 3.
 */
const LEAST_BOX = { circle: { w: 4.6, h: 7.6 }, rect: { w: 5, h: 6.8 } };
const CATEGORY_TONES = { combat: 'gold', utility: 'jade', signal: 'azure', hud: 'plain' };
/**
 * The letter completes the name of the skill icon, whose first part depends on the selected hero.
 * Other elements take a fixed picture from PICTURES, and an id in neither map has none.
 */
const SKILL_KEYS = new Map([
  ['skill_0', 'Q'],
  ['skill_1', 'W'],
  ['skill_2', 'E'],
  ['skill_3', 'R'],
]);
const PICTURES = new Map([
  ['minimap', '/assets/ui/kit/lane_map_5.webp'],
  ['attack', iconUrl('ui', 'hud_attack')],
  ['lasthit', iconUrl('objectives', 'minion')],
  ['tower', iconUrl('objectives', 'tower')],
  ['spell_5', iconUrl('spells', 's_flash')],
  ['spell_4', iconUrl('spells', 's_ignite')],
  ['ward', iconUrl('items', 't_yellow')],
  ['recall', iconUrl('spells', 'act_recall')],
  ['potion', iconUrl('items', 'c_hp')],
]);

/** A small picture of the screen on which elements can be dragged. */
export function EditorStage({ profile, elements, aspect }: EditorStageProps) {
  const { selectedId, snapsToGrid } = useHudEditor();
  const stage = useRef<HTMLDivElement>(null);
  // A ref, because the handlers need the grip at once and a change to it has nothing to redraw.
  const drag = useRef<Drag | null>(null);
  // Runs once, after the stage exists. Whatever the call returns is handed to React as the
  // cleanup.
  useEffect(() => keepFlicksFromPage(stage.current!), []);
  // Until it is moved itself, the bag belongs to the skills' panel.
  const hasBag = elements.some(({ id, panel }) => id === 'skillbar' && panel);
  // A bag without a panel of its own is left out of the check as long as the skills' panel stands
  // in for it; otherwise it would be compared at a place where it is not drawn.
  const apart = elements.filter(({ id, panel }) => id !== 'itembar' || !hasBag || panel);
  // The check returns pairs of ids. Flattened into a set, the pair attack and tower marks both of
  // them.
  const crowded = new Set(findHudElementOverlaps(apart.map(asDrawn)).flat());

  // The event must not reach the stage, whose own handler would clear the selection that is made
  // here.
  const take = (event: PointerEvent, { id, xPct, yPct }: HudEditorElement) => {
    event.stopPropagation();
    const { x, y } = percentOf(stage.current!, event);
    drag.current = {
      id,
      pointerId: event.pointerId,
      offsetXPct: x - xPct,
      offsetYPct: y - yPct,
    };
    useHudEditor.setState({ selectedId: id });
    try {
      // The stage takes the capture rather than the button, since the stage has the move and drop
      // handlers. They then still receive the pointer when it leaves the stage.
      stage.current!.setPointerCapture(event.pointerId);
    } catch {
      // Without pointer capture, the drag continues as long as the pointer stays on the stage.
    }
  };
  // A second finger has another pointerId and is ignored. The place is computed from the pointer
  // each time, not added to the last place, so snapping errors do not build up during a drag.
  const move = (event: PointerEvent) => {
    const held = drag.current;
    const element = elements.find(({ id }) => id === held?.id);
    if (!element || held?.pointerId !== event.pointerId) return;
    const { x, y } = percentOf(stage.current!, event);
    const place = { xPct: x - held.offsetXPct, yPct: y - held.offsetYPct, snaps: snapsToGrid };
    editProfile((current) => dragElement(current, element, place));
  };
  // The last move has already saved the place, so this just ends the drag, also when the browser
  // cancels the pointer.
  const drop = ({ pointerId }: PointerEvent) => {
    if (drag.current?.pointerId === pointerId) drag.current = null;
  };
  return (
    <div
      ref={stage}
      className={styles.stage}
      style={{ '--aspect': aspect, '--step': `${2 * gridStepOf(profile)}%` } as CSSProperties}
      data-grid={snapsToGrid}
      onPointerDown={() => useHudEditor.setState({ selectedId: null })}
      onPointerMove={move}
      onPointerUp={drop}
      onPointerCancel={drop}
    >
      <Picture src="/assets/ui/kit/backdrop_night.webp" className={styles.scenery} />
      {elements.map((element) => (
        <StageElement
          key={element.id}
          element={element}
          isSelected={element.id === selectedId}
          isCrowded={crowded.has(element.id)}
          onTake={take}
        />
      ))}
    </div>
  );
}

/**
 * The panel's values win over the element's own; without a panel the spread adds nothing.
 */
function asDrawn(element: HudEditorElement): HudEditorElement {
  return { ...element, ...element.panel };
}

/**
 * A point at 160 on a stage 640 wide gives 25. The lower limit of 1 avoids a division by zero
 * while the stage has no size.
 */
function percentOf(stage: HTMLElement, { clientX, clientY }: PointerEvent) {
  const { x, y } = mapClientPointToElement(stage, clientX, clientY);
  return { x: (100 * x) / Math.max(1, stage.clientWidth), y: (100 * y) / Math.max(1, stage.clientHeight) };
}

interface StageElementProps {
  element: HudEditorElement;
  isSelected: boolean;
  isCrowded: boolean;
  onTake: (event: PointerEvent, element: HudEditorElement) => void;
}

function StageElement({ element, isSelected, isCrowded, onTake }: StageElementProps) {
  const { say } = useI18n();
  const heroId = useSelections((selections) => selections.heroId);
  const { id, shape, scale } = element;
  const { xPct, yPct, wPct, hPct } = asDrawn(element);
  const label = say(element.labelZh, element.labelEn);
  const skillKey = SKILL_KEYS.get(id);
  const picture = skillKey ? iconUrl('skills', `${skillIconThemeKey(heroId)}_${skillKey}`) : PICTURES.get(id);
  // Keeps an element at 99 reachable by drawing it at 97.5; the stored place stays 99. Hidden
  // elements are drawn faintly instead of left out, or they could not be selected and shown again.
  const place = {
    left: `${clamp(xPct, 2.5, 97.5)}%`,
    top: `${clamp(yPct, 2.5, 97.5)}%`,
    width: `${Math.max(LEAST_BOX[shape].w, wPct)}%`,
    height: `${Math.max(LEAST_BOX[shape].h, hPct)}%`,
    opacity: element.visible ? element.opacity : 0.35,
  };
  // Selecting on focus lets the keyboard reach the sliders of an element too. The scale is written
  // out only if it differs from 1 and the box is at least 6 by 9 percent.
  return (
    <button
      type="button"
      className={styles.element}
      style={place}
      title={label}
      aria-label={label}
      aria-pressed={isSelected}
      data-id={id}
      data-shape={shape}
      data-tone={isCrowded ? 'cinnabar' : CATEGORY_TONES[element.category]}
      onPointerDown={(event) => onTake(event, element)}
      onFocus={() => useHudEditor.setState({ selectedId: id })}
    >
      <span className={styles.face} data-customized={element.customized}>
        <Picture src={picture} />
      </span>
      <span className={styles.name}>{say(element.shortZh, element.shortEn)}</span>
      {wPct >= 6 && hPct >= 9 && scale !== 1 && (
        <span className={styles.name}>{Math.round(100 * scale)}%</span>
      )}
    </button>
  );
}
