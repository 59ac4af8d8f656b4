/*
 * Picks one cursor from the input state by running through rules in order of priority: blocking
 * windows, the UI, dragging, armed modes, the screen edge and finally the hovered unit.
 */
import { type CursorKind, edgePanCursorKind } from '#app/battle/input/cursor-set';
import type { PcInputController } from '#app/battle/input/pc-input-controller';

/** The cursor shows what a click would do; the first matching rule counts. */
export function chooseCursor(input: PcInputController): CursorKind {
  const { mouse, hoveredUnit, pointer } = input;
  const { camera, session } = input.engine;
  if (input.isUiBlockingWorld()) return 'default';
  const isUnlocked = !camera.isEffectivelyLocked();
  const pansAtEdge = camera.getMode() === 'pc' && isUnlocked && input.settings.edgePanEnabled;
  const edge = pansAtEdge ? edgePanCursorKind(pointer.nx, pointer.ny) : undefined;
  if (mouse.overUi) return edge ?? 'default';
  if ((mouse.middleDown && isUnlocked) || mouse.leftDragged) return 'pan_drag';
  if (input.pingModeArmed || mouse.wheel) return 'ping';
  if (input.aiming.current) return 'skill_aim';
  // Any team other than the viewer's counts as an enemy here.
  const isEnemy = hoveredUnit !== undefined && hoveredUnit.team !== session.getViewerTeam();
  if (input.attackMoveArmed) return isEnemy ? 'attack_move_enemy' : 'attack_move';
  // Comes after the armed modes, so the pointer keeps its aiming picture at the edge of the
  // screen.
  if (edge) return edge;
  if (isEnemy) return 'hover_enemy';
  if (hoveredUnit && hoveredUnit.id !== session.getLocalHeroId()) return 'hover_ally';
  return input.championsOnly ? 'champ_only' : 'default';
}
