import { TouchHud } from '#client/touch-hud/touch-hud';
import { type HudConfigInput, resolveHudConfig } from '#shared/hud/hud-scene-config';

/** Centre and touch radius of a button, or the box of a panel. */
type NativeControlLayout = Record<string, number[]>;

/** The controls that the shells draw, beside the stick and the cancel zone. */
const CIRCLES: ReadonlySet<string> = new Set([
  ...['attack', 'lasthit', 'tower', 'ward', 'recall', 'potion', 'bag_ward', 'item_6', 'item_7'],
  ...['skill_0', 'skill_1', 'skill_2', 'skill_3', 'spell_4', 'spell_5'],
  ...['levelup_0', 'levelup_1', 'levelup_2', 'levelup_3'],
  ...['ping_attack', 'ping_retreat', 'ping_rally'],
]);
const BOXES: ReadonlySet<string> = new Set(['minimap', 'shopBtn']);
const STICK_RADIUS_DP = 60;
const LEAST_TOUCH_RADIUS_DP = 22;

/** Where the touch HUD of the page would put its controls on the shell's screen, as JSON. */
export function layOutControls(
  screen: Pick<HudConfigInput, 'width' | 'height' | 'sceneMode' | 'safeInsets'>,
): string {
  const { safeInsets, layoutProfile, displayConfig, capabilities } = resolveHudConfig(screen);
  const hud = new TouchHud({
    width: screen.width,
    height: screen.height,
    safeInsets,
    layoutProfile,
    displayConfig,
    sceneCapabilities: capabilities,
  });
  const { joystickDefaultCenter: stick, cancelZone } = hud.layout;
  const { dpScale } = hud.layout.screen;
  const layout: NativeControlLayout = {
    stick: [stick.x, stick.y, STICK_RADIUS_DP * dpScale],
    cancel: [cancelZone.cx, cancelZone.cy, cancelZone.r],
  };
  const scoreboard = hud.getScoreboardBounds();
  if (scoreboard) layout.scoreboard_rect = [scoreboard.x, scoreboard.y, scoreboard.w, scoreboard.h];
  for (const {
    id,
    hitRadiusDp = LEAST_TOUCH_RADIUS_DP,
    hitWidthDp,
    hitHeightDp,
  } of hud.getInteractiveHitTargets()) {
    const center = hud.getControlCenter(id);
    if (!center) continue;
    const { x, y } = center;
    const w = hitWidthDp * dpScale;
    const h = hitHeightDp * dpScale;
    if (BOXES.has(id)) layout[`${id}_rect`] = [x - w / 2, y - h / 2, w, h];
    else if (CIRCLES.has(id)) layout[id] = [x, y, hitRadiusDp * dpScale];
  }
  return JSON.stringify(layout);
}
