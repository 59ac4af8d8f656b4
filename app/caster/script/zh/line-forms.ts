const PUNCTUATION = /[\s，。！？、：；“”"'—\-…,.!?:;（）()]+/g;

/** Sides, places, times and names. Lines that differ only in these count as the same line. */
const LINE_STEM_FILTER_WORDS =
  `蓝方 红方 上路 中路 下路 河道 野区 龙坑 大龙坑 灵龙坑 高地 正面 战场 这边 那边 刚才 此时 现在
  凌锋 苏九璃 云瑶 素霜 沈秋衡 赤铃 红绡 玄罡 曦凰 吞天 绯莲 太玄 青鸾 孙悟空 杨戬 哪吒 后羿 老君 红孩儿 牛魔王 玉面狐狸
  白骨夫人 沙悟净 猪八戒 大鹏 黄风 银角 羽芙 凝雪 神机 幽瞳 裂穹 青莲 齐天 玄冥 云锦 铁扇 镇元 紫霞 飞刃 娜娜 剑仙`.split(
    /\s+/,
  );

const CONTEXT = new RegExp([PUNCTUATION.source, '\\d+', ...LINE_STEM_FILTER_WORDS].join('|'), 'g');

export function normalizeLineText(text: string): string {
  return text.replace(PUNCTUATION, '');
}

export function lineOpener(text: string): string {
  return normalizeLineText(text).slice(0, 4);
}

export function lineStem(text: string): string {
  return text.replace(CONTEXT, '').slice(0, 8);
}
