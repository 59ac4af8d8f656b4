/*
 * On a phone that is held upright, the whole app is drawn rotated clockwise by a quarter turn. All code that
 * measures the page or reads pointer positions must use these functions.
 */
import { isTouchDevice } from '#client/viewport/device-kind';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

let isTurned = false;
let asksToTurn = false;

export function setVirtualLandscapeActive(active: boolean): void {
  isTurned = active;
}

export function isVirtualLandscapeActive(): boolean {
  return isTurned;
}

/** Whether the app asks the player to turn the device. That hides the game, so a game without opponents waits. */
export function isLandscapePromptShown(): boolean {
  return asksToTurn;
}

export function setLandscapePromptShown(isShown: boolean): void {
  asksToTurn = isShown;
}

/** A nearly square viewport counts as landscape. */
export function isPortraitViewport(width: number, height: number): boolean {
  return height > width + 2;
}

interface LandscapeQuestion {
  width: number;
  height: number;
  isTouchDevice?: boolean;
  controlPref?: string;
  virtualLandscape?: boolean;
}

export function shouldShowLandscapePrompt(question: LandscapeQuestion): boolean {
  const { width, height, controlPref, virtualLandscape } = question;
  if (!isPortraitViewport(width, height) || virtualLandscape) return false;
  return (question.isTouchDevice ?? isTouchDevice({ width, height })) || controlPref === 'mobile';
}

/** The size of the viewport from the app's point of view. */
export function getLogicalViewportSize(
  width: number = globalThis.innerWidth ?? 1280,
  height: number = globalThis.innerHeight ?? 720,
  active = isTurned,
): { width: number; height: number } {
  return active && isPortraitViewport(width, height) ? { width: height, height: width } : { width, height };
}

/** An element's box on the screen, and its own size before the rotation. */
type ElementBox = Pick<DOMRect, 'left' | 'top' | 'right' | 'width' | 'height'> &
  Partial<Pick<Element, 'clientWidth' | 'clientHeight'>>;

/**
 * Converts a point of the screen to the element's own pixels. In a rotated app, the element's top edge is
 * along the right edge of the screen.
 */
export function mapClientPointToRect(
  rect: ElementBox,
  clientX: number,
  clientY: number,
  active = isTurned,
): Vec2 {
  if (!active) return { x: clientX - rect.left, y: clientY - rect.top };
  const width = Math.max(1, rect.width);
  const height = Math.max(1, rect.height);
  const ownWidth = rect.clientWidth || height;
  const ownHeight = rect.clientHeight || width;
  return {
    x: clamp(((clientY - rect.top) / height) * ownWidth, 0, ownWidth),
    y: clamp(((rect.right - clientX) / width) * ownHeight, 0, ownHeight),
  };
}

export function mapClientPointToElement(
  element: Element,
  clientX: number,
  clientY: number,
  active = isTurned,
): Vec2 {
  const { left, top, right, width, height } = element.getBoundingClientRect();
  const { clientWidth, clientHeight } = element;
  return mapClientPointToRect(
    { left, top, right, width, height, clientWidth, clientHeight },
    clientX,
    clientY,
    active,
  );
}
