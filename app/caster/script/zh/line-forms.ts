import { HERO_CASTER_PROFILES, HERO_COMMENTARY_KITS } from '#catalog/heroes/hero-commentary';
import { MAP_AREA_ZONES } from '#core/map/map-areas';

const PUNCTUATION = /[\s，。！？、：；“”"'—\-…,.!?:;（）()]+/g;

/** Sides, places, times and names. Lines that differ only in these count as the same line. */
const LINE_STEM_FILTER_WORDS =
  `蓝方 红方 上路 中路 下路 河道 野区 龙坑 大龙坑 灵龙坑 高地 正面 战场 这边 那边 刚才 此时 现在
  凌锋 苏九璃 云瑶 素霜 沈秋衡 赤铃 红绡 玄罡 曦凰 吞天 绯莲 太玄 青鸾 孙悟空 杨戬 哪吒 后羿 老君 红孩儿 牛魔王 玉面狐狸
  白骨夫人 沙悟净 猪八戒 大鹏 黄风 银角 羽芙 凝雪 神机 幽瞳 裂穹 青莲 齐天 玄冥 云锦 铁扇 镇元 紫霞 飞刃 娜娜 剑仙
  另一边 上半河道 下半河道 九渊大龙坑 九渊大龙 裂隙先锋 元素灵龙 火灵龙 海灵龙 雷灵龙 云灵龙 山灵龙`.split(
    /\s+/,
  );

/** Longer names come first, so that a shorter name does not match a part of them. */
const NAMES = [
  ...LINE_STEM_FILTER_WORDS,
  ...MAP_AREA_ZONES.flatMap(({ info }) => [info.zh, info.shortZh]),
  ...[...HERO_COMMENTARY_KITS.values()].flatMap(({ nameZh, passiveName, skills }) => [
    ...[nameZh, passiveName],
    ...skills.map(({ name }) => name),
  ]),
  ...[...HERO_CASTER_PROFILES.values()].map(({ epithet }) => epithet),
].sort((a, b) => b.length - a.length);

const CONTEXT = new RegExp(
  [...new Set(NAMES.map((name) => name.replaceAll('.', '\\.'))), PUNCTUATION.source, '\\d+'].join('|'),
  'g',
);

export function normalizeLineText(text: string): string {
  return text.replace(PUNCTUATION, '');
}

export function lineOpener(text: string): string {
  return normalizeLineText(text).slice(0, 4);
}

/** The beginning of a line without names. Team names differ between matches, so they are passed in. */
export function lineStem(text: string, teamNames: readonly string[] = []): string {
  const unsided = teamNames.reduce((rest, name) => rest.replaceAll(name, ''), text);
  return unsided.replace(CONTEXT, '').slice(0, 8);
}
