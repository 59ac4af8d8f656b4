import { useEffect, useState } from 'react';
import {
  computeWorldHudHeaderLayout,
  type WorldHudHeaderLayout,
} from '#adventure/open-world/hud/header-layout';
import { readSafeAreaInsets, watchUsableArea } from '#client/viewport/safe-area';

export type HeaderPlace = WorldHudHeaderLayout & { width: number; height: number };

/**
 * The layout of the header, updated with the size of the element. Pixels are those of the design, to be
 * converted with `rem`.
 */
export function useWorldHudHeaderLayout(element: HTMLElement | null): HeaderPlace {
  const [place, setPlace] = useState(() => layOut(innerWidth, innerHeight));
  useEffect(() => {
    if (!element) return;
    return watchUsableArea(element, () => setPlace(layOut(element.clientWidth, element.clientHeight)));
  }, [element]);
  return place;
}

function layOut(clientWidth: number, clientHeight: number): HeaderPlace {
  const growth = Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1;
  const { left, top, right } = readSafeAreaInsets();
  const [width, height] = [clientWidth / growth, clientHeight / growth];
  const layout = computeWorldHudHeaderLayout(width, height, left / growth, top / growth, right / growth);
  return { width, height, ...layout };
}
