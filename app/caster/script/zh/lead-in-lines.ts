import { bank } from '#app/caster/script/bank';

/**
 * Said a few seconds before something happens in a delayed broadcast. The lines direct attention and must not
 * give anything away.
 */
export const LEAD_IN_LINES = {
  closing: bank<'hero' | 'victim' | 'zone'>(
    (c) => `看${c.zone}！${c.hero}和${c.victim}！`,
    (c) => `${c.victim}这个位置，${c.hero}够得着！`,
    (c) => `别眨眼，${c.hero}离${c.victim}很近了！`,
    (c) => `${c.zone}要出事，${c.victim}当心！`,
    (c) => `${c.hero}有想法，目标是${c.victim}！`,
    (c) => `${c.zone}，${c.victim}走得掉吗？`,
    (c) => `镜头跟上${c.hero}，${c.victim}就在前面！`,
    (c) => `${c.victim}还没退，${c.hero}会放过吗？`,
    (c) => `${c.hero}贴上来了，${c.zone}有戏！`,
    (c) => `这个距离，${c.victim}得想想后路了！`,
    (c) => `先别看别处，${c.zone}有${c.hero}！`,
    (c) => `${c.hero}对${c.victim}，谁先动？`,
  ),
  stalking: bank<'hero' | 'victim' | 'zone'>(
    (c) => `留意${c.hero}，${c.victim}还在${c.zone}！`,
    (c) => `${c.victim}在${c.zone}，可${c.hero}在哪儿？`,
    (c) => `盯住${c.zone}，${c.victim}未必安全！`,
    (c) => `${c.hero}不在${c.victim}的视线里，这就值得看！`,
    (c) => `镜头先给${c.victim}，${c.zone}不太平！`,
  ),
  assault: bank<'team'>(
    (c) => `${c.team}还在往前，这是冲着水晶去的！`,
    (c) => `看${c.team}的走向，他们想进家门！`,
    (c) => `${c.team}不打算回头了！`,
  ),
};
