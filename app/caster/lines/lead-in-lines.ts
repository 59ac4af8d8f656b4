import { bank } from '#app/caster/lines/bank';

/** Said a few seconds before a play of a delayed broadcast. They point, and give nothing away. */
export const LEAD_IN_LINES = {
  closing: bank<'hero' | 'victim' | 'zone'>(
    (c) => `看${c.zone}！${c.hero}和${c.victim}！`,
    (c) => `${c.victim}这个位置，${c.hero}够得着！`,
    (c) => `别眨眼，${c.hero}离${c.victim}很近了！`,
    (c) => `${c.zone}要出事，${c.victim}当心！`,
    (c) => `${c.hero}有想法，目标是${c.victim}！`,
    (c) => `${c.zone}，${c.victim}走得掉吗？`,
  ),
  stalking: bank<'hero' | 'victim' | 'zone'>(
    (c) => `留意${c.hero}，${c.victim}还在${c.zone}！`,
    (c) => `${c.victim}在${c.zone}，可${c.hero}在哪儿？`,
    (c) => `盯住${c.zone}，${c.victim}未必安全！`,
  ),
  assault: bank<'team'>(
    (c) => `${c.team}还在往前，这是冲着水晶去的！`,
    (c) => `看${c.team}的走向，他们想进家门！`,
    (c) => `${c.team}不打算回头了！`,
  ),
};
