/** The languages of the battle view's own texts. */
export type OverlayLocale = 'zh' | 'en';
