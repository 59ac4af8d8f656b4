/*
 * Paints a single nameplate on a 2D canvas in two independent passes, one for the title with its
 * progress bar and one for the health with everything attached to it. Both draw around the origin,
 * so the caller first translates the canvas to the plate's position and sets centred,
 * middle-aligned text. Colours, fonts and line widths are left changed on the canvas, and the
 * caller has to save and restore them around each pass.
 */
import { clamp01 } from '#core/kernel/geometry';
import { say } from '#ui/language/i18n';

export type NameplateKind = 'player' | 'peer' | 'ally' | 'npc' | 'boss' | 'elite' | 'mob' | 'cauldron';

export interface NameplateEntry {
  id: string;
  worldX: number;
  worldY: number;
  worldZ: number;
  /** Given for those whose health decides a fight: it stays in sight as long as their feet do. */
  feetY?: number;
  kind: NameplateKind;
  name: string;
  badge?: string;
  subtitle?: string;
  /** "?" is displayed in green, all other marks in yellow. */
  questMark?: string;
  isRedName?: boolean;
  /**
   * Without this or a positive `maxHp`, the whole health pass is skipped, including level, target
   * frame and stun notice. Zero still draws an empty bar.
   */
  hp?: number;
  maxHp?: number;
  shield?: number;
  /** Only shown for the player. */
  mp?: number;
  maxMp?: number;
  level?: number;
  isTargeted?: boolean;
  stunned?: boolean;
  /** It takes more damage than usual. */
  isVulnerable?: boolean;
  /** From 0 to 1. */
  progress?: number;
}

type Pen = CanvasRenderingContext2D;

export interface Lettering {
  font: string;
  outline: string;
  outlineWidth: number;
}

const FOE = '#FF4D4D';
const PLAIN_NAME = '#F1F5F9';
/**
 * On a canvas lower than this many pixels, the player's bar shrinks from 112 to 86 pixels.
 */
const LOW_CANVAS = 550;

const LOOKS: Readonly<
  Record<NameplateKind, { name: string; health: string; width: number; height: number; hasTicks?: true }>
> = {
  player: { name: '#F2F6EB', health: '#35D07F', width: 112, height: 8, hasTicks: true },
  boss: { name: '#F0ABFC', health: FOE, width: 104, height: 8, hasTicks: true },
  elite: { name: '#FBBF24', health: FOE, width: 68, height: 6, hasTicks: true },
  mob: { name: PLAIN_NAME, health: FOE, width: 54, height: 6 },
  npc: { name: '#FDE68A', health: FOE, width: 54, height: 6 },
  peer: { name: PLAIN_NAME, health: '#60A5FA', width: 54, height: 6 },
  ally: { name: '#4ADE80', health: '#2AD4BE', width: 54, height: 6 },
  cauldron: { name: PLAIN_NAME, health: '#2AD4BE', width: 54, height: 6 },
};

/**
 * Offsets in pixels from the crown's centre, with y pointing down: the zigzag of three points from
 * left to right, then the base back to the left.
 */
const CROWN = [
  [-6, -4],
  [-3, -0.5],
  [0, -6],
  [3, -0.5],
  [6, -4],
  [4.5, 5],
  [-4.5, 5],
] as const;

/** The page adds the last font, for devices without emoji. */
const FONTS = 'system-ui, sans-serif, Marks';

/** Otherwise the browser would load it for the first notice over a head, and show an empty box until then. */
export async function readyNoticeFont(): Promise<void> {
  // The emoji has to be passed along, because the browser loads only those fonts whose character
  // range covers the given text.
  await document.fonts.load(`14px ${FONTS}`, '🎯');
}

/**
 * `font` holds only weight and size, such as "bold 14px"; the families are appended here.
 */
export function lettering(font: string, outline = 'rgba(4, 9, 18, 0.88)', outlineWidth = 3): Lettering {
  return { font: `${font} ${FONTS}`, outline, outlineWidth };
}

const QUEST_MARK = lettering('bold 22px', 'rgba(0, 0, 0, 0.85)', 4);
const [NAME, BOSS_NAME] = [lettering('600 12px'), lettering('bold 13px')];
const [SUBTITLE, NOTE] = [lettering('10px'), lettering('bold 11px')];

export function setLettering(pen: Pen, { font, outline, outlineWidth }: Lettering, color: string): void {
  pen.font = font;
  pen.strokeStyle = outline;
  pen.lineWidth = outlineWidth;
  pen.fillStyle = color;
}

export function writeOutlined(pen: Pen, text: string, x: number, y: number): void {
  // The outline goes first, so that the fill covers its inner half and the letters keep their full
  // weight.
  pen.strokeText(text, x, y);
  pen.fillText(text, x, y);
}

/** Draws a nameplate around the origin, except for the health. */
export function paintTitle(pen: Pen, plate: NameplateEntry): void {
  const { progress = 0 } = plate;
  paintName(pen, plate);
  if (progress <= 0) return;
  pen.fillStyle = 'rgba(8, 12, 22, 0.82)';
  pen.fillRect(-32, 10, 64, 5);
  pen.fillStyle = '#34D399';
  pen.fillRect(-32, 10, 64 * Math.min(1, progress), 5);
}

export function paintHealth(pen: Pen, plate: NameplateEntry, canvasHeight: number): void {
  const { kind, hp, maxHp = 0 } = plate;
  if (maxHp > 0 && hp !== undefined)
    paintBars(pen, plate, kind === 'player' && canvasHeight < LOW_CANVAS ? 86 : LOOKS[kind].width);
}

function paintName(pen: Pen, { kind, name, badge, subtitle, questMark, isRedName }: NameplateEntry): void {
  if (questMark) {
    setLettering(pen, QUEST_MARK, questMark === '?' ? '#34D399' : '#FACC15');
    writeOutlined(pen, questMark, 0, -42);
  }
  setLettering(pen, kind === 'boss' ? BOSS_NAME : NAME, isRedName ? '#F87171' : LOOKS[kind].name);
  const title = badge ? `${badge} ${name}` : name;
  writeOutlined(pen, title, 0, -11);
  // The title is centred, so its left end lies half its width from the origin: at 80 pixels, the
  // crown's centre is at -51. This must run before the subtitle changes the font, and the crown's
  // stroke reuses the name's outline.
  if (kind === 'boss') paintCrown(pen, -pen.measureText(title).width / 2 - 11, -11.5);
  if (!subtitle) return;
  setLettering(pen, SUBTITLE, '#DBEAFE');
  writeOutlined(pen, subtitle, 0, -27);
}

/** Drawn as a shape, because some devices have no character for it. */
function paintCrown(pen: Pen, x: number, y: number): void {
  pen.beginPath();
  for (const [dx, dy] of CROWN) pen.lineTo(x + dx, y + dy);
  pen.closePath();
  pen.stroke();
  pen.fillStyle = '#FBBF24';
  pen.fill();
}

const BAR_TOP = -3;
const MANA_HEIGHT = 3;

function paintBars(pen: Pen, plate: NameplateEntry, width: number): void {
  const { kind, maxHp = 0, mp = 0, maxMp = 0, level } = plate;
  const { height, health, hasTicks } = LOOKS[kind];
  const hp = Math.max(0, plate.hp ?? 0);
  const shield = Math.max(0, plate.shield ?? 0);
  // A shield that exceeds the missing health stretches the scale instead of running over the end.
  // With 80 of 100 health and a shield of 40, the total is 120, and a bar of 112 pixels splits
  // into 75 and 37. The 1 rules out a division by zero.
  const total = Math.max(maxHp, hp + shield, 1);
  const left = -width / 2;
  const filled = Math.round((width * hp) / total);
  const hasMana = kind === 'player' && maxMp > 0;
  const wholeHeight = height + (hasMana ? MANA_HEIGHT + 1 : 0);

  pen.fillStyle = 'rgba(18, 22, 29, 0.92)';
  pen.fillRect(left - 1.5, BAR_TOP - 1.5, width + 3, wholeHeight + 3);
  pen.fillStyle = kind === 'peer' && plate.isRedName ? FOE : health;
  pen.fillRect(left, BAR_TOP, filled, height);
  pen.fillStyle = '#E8EFF6';
  // Both parts may round up: 25 health and 75 shield on 54 pixels give 14 and 41, one too many.
  // The shield is therefore cut to the 40 that remain.
  pen.fillRect(
    left + filled,
    BAR_TOP,
    Math.min(width - filled, Math.round((width * shield) / total)),
    height,
  );

  // One tick stands for 100 points, until 1200 or more would crowd the bar; from there on it is
  // divided into twelve equal parts. A total of 500 on 112 pixels puts the ticks 22.4 pixels
  // apart.
  const ticks = hasTicks ? Math.min(12, Math.floor(total / 100)) : 0;
  const gap = ticks === 12 ? width / 12 : (width * 100) / total;
  pen.fillStyle = 'rgba(4, 16, 20, 0.6)';
  // Ticks stop just short of the end of the health, so none fall on the shield or the empty part.
  // Each fifth one spans the full height.
  for (let k = 1; k <= ticks && k * gap < filled - 1; k += 1)
    pen.fillRect(left + k * gap, BAR_TOP, 1, k % 5 === 0 ? height : 0.56 * height);

  if (hasMana) {
    pen.fillStyle = '#318FE4';
    pen.fillRect(left, BAR_TOP + height + 1, width * clamp01(mp / maxMp), MANA_HEIGHT);
  }
  // A level of 0 counts as not given.
  if (kind === 'player' && level) paintLevel(pen, level, left - 8, BAR_TOP + wholeHeight / 2);
  if (plate.isTargeted) {
    pen.strokeStyle = '#FACC15';
    pen.lineWidth = 1.5;
    // Frames only the health bar, not the mana below it.
    pen.strokeRect(left - 2, BAR_TOP - 2, width + 4, height + 4);
  }
  if (!plate.stunned) return;
  setLettering(pen, NOTE, '#FDE047');
  writeOutlined(pen, say(plate.isVulnerable ? '破防眩晕!' : '眩晕!', 'Stunned!'), 0, BAR_TOP - 24);
}

function paintLevel(pen: Pen, level: number, x: number, y: number): void {
  pen.beginPath();
  pen.arc(x, y, 9, 0, 2 * Math.PI);
  pen.fillStyle = '#112C32';
  pen.fill();
  pen.strokeStyle = '#D8B970';
  pen.lineWidth = 1.3;
  pen.stroke();
  // Comes after the ring is stroked, because it replaces the stroke colour and line width.
  setLettering(pen, NOTE, '#FFE6A6');
  pen.fillText(String(level), x, y);
}
