import type { Visitor } from './visitor.ts';

/* Steps that many routes share: from a blank page to the lobby, into a match, and out of it. */

export async function enterOffline(visitor: Visitor): Promise<void> {
  await visitor.open();
  await visitor.press('离线进入', 'Play offline');
  await seeLobby(visitor);
}

export async function enterAsGuest(visitor: Visitor): Promise<void> {
  await visitor.open();
  await visitor.see(/\d+ ms/);
  await visitor.press('游客进入', 'Play as guest');
  await seeLobby(visitor);
}

export function seeLobby(visitor: Visitor): Promise<void> {
  return visitor.see('开始对战', /^Play$/);
}

/** Chooses the mode whose card has these words. */
export async function chooseMode(visitor: Visitor, zh: string, en: string): Promise<void> {
  await visitor.press('开始对战', /^Play$/);
  await visitor.see('对战模式', 'Game modes');
  await visitor.press(zh, en);
  await visitor.press('开始匹配', /^Start$/);
}

/** Starts a mode with other players, including the ready check. */
export async function startMode(visitor: Visitor, zh: string, en: string): Promise<void> {
  await chooseMode(visitor, zh, en);
  await visitor.press('确认出战', 'Accept');
  await visitor.page.getByRole('dialog').waitFor({ state: 'detached' });
}

/** Chooses a hero. The lane step ends by itself. */
export async function lockIn(visitor: Visitor): Promise<void> {
  await visitor.press(/^锁定$/, /^Lock in$/);
  await visitor.page.waitForFunction('window.battle?.getHudSnapshot() && battle.running');
}

/** Surrenders in the menu, which the phone's Back opens, too. This ends a duel at once. */
export async function giveUp(visitor: Visitor): Promise<void> {
  if (visitor.isPhone) await visitor.page.goBack();
  else await visitor.page.keyboard.press('Escape');
  await visitor.press('投降', 'Surrender');
  await visitor.press('确定', 'Confirm');
}

/** Goes through the result of a team match, from the first screen to the scorecard. */
export async function walkResult(visitor: Visitor): Promise<void> {
  await visitor.see('点击屏幕继续', 'anywhere to continue');
  await visitor.stop('result');
  await visitor.press('点击屏幕继续', 'anywhere to continue');
  await visitor.press(/队友都很棒|一键全赞/, 'All Teammates');
  await visitor.stop('honours');
  await visitor.press(/^继续/, /^Continue/);
  await visitor.stop('personal');
  await visitor.press('点击继续', 'Continue to Scorecard');
  await visitor.stop('scorecard');
  await visitor.press('数据', 'Data');
  await visitor.stop('figures');
}
