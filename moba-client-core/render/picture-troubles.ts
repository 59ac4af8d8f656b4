/*
 * Holds the title and advice to show when the battle cannot be drawn, looked up by the reason.
 */
import type { TextPair } from '#shared/text/text-pair';

/** Why a view shows nothing. */
export type PictureTrouble = 'no_webgl' | 'context_lost';

/**
 * Each pair has Chinese first, then English. The `Record` type makes a trouble without texts a
 * compile error.
 */
export const PICTURE_TROUBLES: Readonly<Record<PictureTrouble, { title: TextPair; advice: TextPair }>> = {
  no_webgl: {
    title: ['无法绘制战场', "Can't draw the battle"],
    advice: [
      '此浏览器未提供 3D 绘图（WebGL 2）。请开启硬件加速，或换用其他浏览器。',
      'This browser offers no 3D graphics (WebGL 2). Turn on hardware acceleration, or use another browser.',
    ],
  },
  context_lost: {
    title: ['画面中断', 'The picture was lost'],
    advice: [
      '显卡暂时中断了绘图，恢复后会自动继续。',
      'The graphics card has stopped drawing. The game goes on by itself when the picture is back.',
    ],
  },
};
