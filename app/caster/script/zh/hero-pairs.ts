import type { PairRelation } from '#app/caster/memory/discourse-memory';

/** Keyed by both hero ids in alphabetical order. */
export const HERO_PAIR_LINES = new Map<string, Record<PairRelation, readonly string[]>>(
  Object.entries({
    'pk_jianxian|vagner': {
      rival: ['玄穹断江巨剑撞上玄墨符火界域！玄霄冲阵沉默与瓦格纳火线牵引正面博弈！'],
      ally: ['断江剑宗前排开路、奥术重铸者阵心拉扯，剑火交织让敌方无处可退！'],
    },
    'lyra|pk_jianxian': {
      rival: ['赤霄巨剑直逼织星台！玄霄重剑破风，莱拉星网护阵针锋相对！'],
      ally: ['玄霄冲阵吃满火力、莱拉星佑护盾与展翼紧随护航，这套前排保核太稳了！'],
    },
    'lyra|vagner': {
      rival: ['炉火锁链遇上天琴星线！瓦格纳火圈封路与莱拉织星护盾在团战中见招拆招！'],
      ally: ['瓦格纳位置互换将敌阵拉入阵心，莱拉顺势展翼星网封锁全场！'],
    },
  }),
);
