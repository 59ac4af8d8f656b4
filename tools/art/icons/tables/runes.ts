/*
 * Gives runes, stat shards and inscriptions their glyphs and colours, as rows of a glyph, a colour
 * for it and a colour for the ground. The last entry works as a group mark: it stays the same from
 * a `tree_` row through the `r_k_` and `r_m_` rows below it, for example 'blood' from `tree_duopo`
 * to `r_m_bounty`. The `shard_` rows belong to no tree and share 'night'. A rune that moves to
 * another tree therefore needs a new last entry as well as a new place.
 */
import type { IconTable } from '../icon-row.ts';

/** The ground has the colour of the rune's tree. */
export const RUNES: IconTable = {
  tree_pojun: ['crossed-swords', 'gold', 'amber'],
  r_k_conq: ['swords-power', 'gold', 'amber'],
  r_k_tempo: ['dervish-swords', 'pearl', 'amber'],
  r_m_triumph: ['laurels', 'gold', 'amber'],
  r_m_legend: ['winged-sword', 'gold', 'amber'],
  r_m_coup: ['deadly-strike', 'gold', 'amber'],
  r_m_calm: ['inner-self', 'gold', 'amber'],

  tree_duopo: ['oni', 'rose', 'blood'],
  r_k_shock: ['lightning-trio', 'gold', 'blood'],
  r_k_soul: ['reaper-scythe', 'rose', 'blood'],
  r_m_taste: ['chalice-drops', 'rose', 'blood'],
  r_m_eye: ['bleeding-eye', 'rose', 'blood'],
  r_m_impact: ['broken-bone', 'rose', 'blood'],
  r_m_bounty: ['two-coins', 'rose', 'blood'],

  tree_xuanshu: ['yin-yang', 'frost', 'violet'],
  r_k_comet: ['comet-spark', 'frost', 'violet'],
  r_k_aery: ['heron', 'pearl', 'violet'],
  r_m_flow: ['water-splash', 'frost', 'violet'],
  r_m_focus: ['third-eye', 'frost', 'violet'],
  r_m_storm: ['lightning-storm', 'frost', 'violet'],

  tree_panshi: ['peaks', 'leaf', 'jade'],
  r_k_grasp: ['fist', 'leaf', 'jade'],
  r_m_bone: ['ribcage', 'leaf', 'jade'],
  r_m_grow: ['curling-vines', 'leaf', 'jade'],
  r_m_revive: ['sprout', 'leaf', 'jade'],
  r_m_flinch: ['turtle-shell', 'leaf', 'jade'],

  tree_lingxi: ['rhinoceros-horn', 'frost', 'azure'],
  r_k_glacial: ['frozen-orb', 'frost', 'azure'],
  r_m_boots: ['winged-leg', 'frost', 'azure'],
  r_m_biscuit: ['dumpling-bao', 'frost', 'azure'],
  r_m_insight: ['astrolabe', 'frost', 'azure'],

  shard_adaptive: ['round-star', 'violet', 'night'],
  shard_as: ['fast-arrow', 'gold', 'night'],
  shard_cdr: ['sands-of-time', 'pearl', 'night'],
  shard_armor: ['shield', 'amber', 'night'],
  shard_mr: ['bolt-shield', 'frost', 'night'],
  shard_hp: ['hearts', 'leaf', 'night'],
};

/**
 * Three groups of eight, and within a group both colours are constant: 'gold' on 'blood' for
 * `ins_r_`, 'pearl' on 'azure' for `ins_b_`, 'pearl' on 'jade' for `ins_g_`. Inside a group only
 * the glyph separates two inscriptions, so it must not repeat there. The second and third groups
 * differ in the ground alone, which makes that last entry essential.
 */
export const INSCRIPTIONS: IconTable = {
  ins_r_posha: ['pointy-sword', 'gold', 'blood'],
  ins_r_chiyue: ['moon', 'gold', 'blood'],
  ins_r_yanhuo: ['small-fire', 'gold', 'blood'],
  ins_r_wuji: ['prism', 'gold', 'blood'],
  ins_r_chengfeng: ['spear-feather', 'gold', 'blood'],
  ins_r_xuanyan: ['unstable-orb', 'gold', 'blood'],
  ins_r_zhenming: ['stone-tower', 'gold', 'blood'],
  ins_r_taiqing: ['lotus-flower', 'gold', 'blood'],

  ins_b_zhuifeng: ['whirlwind', 'pearl', 'azure'],
  ins_b_taying: ['footsteps', 'pearl', 'azure'],
  ins_b_shixue: ['fangs', 'pearl', 'azure'],
  ins_b_runyuan: ['droplets', 'pearl', 'azure'],
  ins_b_lunzhuan: ['cycle', 'pearl', 'azure'],
  ins_b_jiling: ['jeweled-chalice', 'pearl', 'azure'],
  ins_b_changqing: ['bonsai-tree', 'pearl', 'azure'],
  ins_b_jingxin: ['ringing-bell', 'pearl', 'azure'],

  ins_g_ruisun: ['bird-claw', 'pearl', 'jade'],
  ins_g_lingmou: ['eye-of-horus', 'pearl', 'jade'],
  ins_g_xuankong: ['eclipse-flare', 'pearl', 'jade'],
  ins_g_chengming: ['hourglass', 'pearl', 'jade'],
  ins_g_lingwen: ['scroll-unfurled', 'pearl', 'jade'],
  ins_g_qiankun: ['scales', 'pearl', 'jade'],
  ins_g_jingang: ['bordered-shield', 'pearl', 'jade'],
  ins_g_lingdun: ['surrounded-shield', 'pearl', 'jade'],
};
