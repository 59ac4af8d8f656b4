import type { Locale } from '#shared/text/locale';

export interface VisitorKind {
  viewport: { width: number; height: number };
  isPhone: boolean;
  /** Kept clear on the left and the right, because the screen may be held either way round. */
  notchPx?: number;
  locale: Locale;
}

const SHAPES = {
  desktop: { viewport: { width: 1280, height: 720 }, isPhone: false },
  /** A browser's window on a common laptop. */
  laptop: { viewport: { width: 1366, height: 625 }, isPhone: false },
  phone: { viewport: { width: 844, height: 390 }, isPhone: true },
  wide: { viewport: { width: 1920, height: 1080 }, isPhone: false },
  notched: { viewport: { width: 740, height: 360 }, isPhone: true, notchPx: 44 },
  small: { viewport: { width: 667, height: 375 }, isPhone: true },
  narrow: { viewport: { width: 1024, height: 768 }, isPhone: false },
  tablet: { viewport: { width: 1024, height: 768 }, isPhone: true },
  upright: { viewport: { width: 390, height: 844 }, isPhone: true },
};

/** Visitors by device and language, such as "phone-zh". */
export const VISITOR_KINDS: ReadonlyMap<string, VisitorKind> = new Map(
  Object.entries(SHAPES).flatMap(([name, shape]): [string, VisitorKind][] => [
    [`${name}-zh`, { ...shape, locale: 'zh-CN' }],
    [`${name}-en`, { ...shape, locale: 'en-US' }],
  ]),
);

export const USUAL_VISITORS = ['desktop-zh', 'desktop-en', 'phone-zh', 'phone-en'];
